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
    int CanInterrupted = 0;                      // not 0: later lines don't wait for it
    int IsStateLoop = 0;                         // without effect
    float StateLoopInterval = 0;                 // after which the line may be said again before all others were
    float AudioCD = 0;                           // for the same girl
    std::vector<int> Ignore;                     // girls who keep silent in the first level

    // The lines of one situation. They take turns: none comes again before all others were said.
    class StateInfo {
      public:
        const std::vector<Row>& Info() const { return infos; }

        // Returns true if a draw from 0 to 100 is within the team's chance and the situation has cooled down.
        bool CanTriggerRandom(float paramRandomTrigger, int playerNum) const;
        // Marks a line as said.
        void TriggerAudio(PlayerAudioInfo& info);
        // Begins a new round, in which every line may come again.
        void ResetTriggerData();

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
    // Returns null for a situation without lines.
    static std::shared_ptr<StateInfo> GetPlayerAudioInfos(int curState);
    static std::vector<std::string> GetAudioList(int state, int girlId);

    // Returns true if the line has been said in this round, and not too long ago.
    bool Triggered() const;
    // Returns the sound event; empty while the girl may not say it again yet.
    std::string GetAudioPath(int girlIdx, bool isSetCD);

    DESCRIBE(PlayerAudioInfo, (), State, TriggerProbability, TriggerCD, CallProbability, AudioPath, OverrideAudioPaths,
             CanInterrupted, IsStateLoop, StateLoopInterval, AudioCD, Ignore)

  private:
    void ParseTriggerProb();
    void ParseOverrideAudioPath();

    int defaultChance = 0;
    Engine::OrderedMap<int, int> chances;      // by size of the team
    Engine::OrderedMap<int, std::string> own;  // lines of single girls
    Engine::OrderedMap<int, float> silentTill; // by girl
    bool triggered = false;
    float lastTime = 0;
};
} // namespace Game
