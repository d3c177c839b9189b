#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
// A line that girls may say in a situation: Feature/PlayerAudioInfoList.txt. Times are seconds of game time.
class PlayerAudioInfo {
  public:
    using Row = std::shared_ptr<PlayerAudioInfo>;

    int State = 0;                                    // the situation
    std::vector<std::vector<int>> TriggerProbability; // [chance] or [size of the team, chance], in per cent
    float TriggerCD = 0;                              // between two lines of the situation
    int CallProbability = 0;                          // weight among the situation's lines
    std::string AudioPath;
    std::vector<std::string> OverrideAudioPaths; // pairs of a girl and her own line
    int CanInterrupted = 0, IsStateLoop = 0;
    float StateLoopInterval = 0; // after which the line may be said again before all others were
    float AudioCD = 0;           // for the same girl
    std::vector<int> Ignore;     // girls who keep silent in the first level

    // The lines of one situation. They take turns: none comes again before all others were said.
    class StateInfo {
      public:
        const std::vector<Row>& Info() const { return infos; }

        bool CanTriggerRandom(float paramRandomTrigger, int playerNum) const; // a draw from 0 to 100
        void TriggerAudio(PlayerAudioInfo& info);                             // it is being said

      private:
        friend PlayerAudioInfo;
        std::vector<Row> infos;
        float triggerTime = -1;
        int triggerNum = 0;
    };

    static void Init(const std::vector<Row>& rows);
    static void Clear();
    // Returns a number from 0 to below 1. Voices have a generator of their own: how often they draw depends on the
    // sound device, and the course of a fight must not.
    static float Draw();
    static std::shared_ptr<StateInfo> GetPlayerAudioInfos(int curState); // or none
    static std::vector<std::string> GetAudioList(int state, int girlId);

    bool Triggered() const;
    // The sound event; empty while the girl may not say it again yet.
    std::string GetAudioPath(int girlIdx, bool isSetCD);

    DESCRIBE(PlayerAudioInfo, (), State, TriggerProbability, TriggerCD, CallProbability, AudioPath, OverrideAudioPaths,
             CanInterrupted, IsStateLoop, StateLoopInterval, AudioCD, Ignore)

  private:
    void Parse();

    int defaultChance = 0;
    Engine::OrderedMap<int, int> chances;      // by size of the team
    Engine::OrderedMap<int, std::string> own;  // lines of single girls
    Engine::OrderedMap<int, float> silentTill; // by girl
    bool triggered = false;
    float lastTime = 0;
};
} // namespace Game
