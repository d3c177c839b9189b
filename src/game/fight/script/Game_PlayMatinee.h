#pragma once
#include "game/fight/script/Game_Base.h"
#include <memory>

namespace Engine {
class CutScene;
}

namespace Game {
struct SkipCalls;
}

// Plays a cut-scene of the level, with the players' parts of the screen hidden. Online it is skipped only when every
// human player has asked for that.
class Game_PlayMatinee final : public Game_Base {
  public:
    Engine::Ref<Engine::CutScene> sequence; // when null, the child `sequenceCG` of the object `CG`
    std::string CG = "CG";
    std::string sequenceCG;
    bool isHideMainCamera = false;
    bool isCullMainCamera = true;
    bool bHideSkipMovieMenu = false;
    bool isPauseBGMusicInBegin = false;
    bool isResumeBGMusicInEnd = false;
    float transitionPreTime = 1;    // the share of its length at which it counts as over
    std::vector<int> FreeBossSkill; // the bosses' bullets and all patterns of these skills are removed first
    bool isDestroyDrop = false;
    bool isHideGirl = false; // not only their bars

    // The boss's introduction at the end. The level gets `eventName` after it.
    bool needOpenBossDescripte = false;
    std::string BossIcon;
    std::string BossName;
    std::string Descripte1;
    std::string Descripte2;
    std::string eventName;

    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;
    void FinishAction() override;
    // On the room server, counts one vote for skipping. On a client, votes, or with `sCall` obeys the server's skip.
    // Does nothing unless the cut-scene is playing.
    void OnlineSkip(bool sCall);

    DESCRIBE(Game_PlayMatinee, (Game_Base), sequence, CG, sequenceCG, isHideMainCamera, isCullMainCamera,
             bHideSkipMovieMenu, isPauseBGMusicInBegin, isResumeBGMusicInEnd, transitionPreTime, needOpenBossDescripte,
             BossIcon, BossName, Descripte1, Descripte2, eventName, FreeBossSkill, isDestroyDrop, isHideGirl)

  private:
    void ShowPlayers(bool show);
    void RemoveBossBullets() const;
    void SequenceEndCall();
    void SkipIfAgreed();
    int StateId() const;

    bool isPlaying = false;
    int skipNum = 0;                            // the votes of human players
    std::shared_ptr<Game::SkipCalls> skipCalls; // only online
    std::vector<Engine::Ref<Engine::SceneObject>> hidden;
};
