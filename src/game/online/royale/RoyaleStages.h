#pragma once
#include "engine/routine/Routine.h"
#include "game/config/records/Online.h"
#include "game/online/room/StageMgr.h"
#include <map>

class SchoolBaseController;
class SchoolPlayerController;

namespace Game {
class DamageCompent;
}

// The stages of a battle royale. The room server decides; clients enter them only for what they show.
namespace Online {
// The players wait while the room server loads what the level needs.
class SquareStage : public BaseStage {
  public:
    static inline std::uint64_t ECMusicId = 0; // the playing id of the match's music

    ~SquareStage() override;

    void OnEnter() override;
    void OnBeginPlay() override;
    void OnUpdate() override;
    void JoinPlayer(RoomPlayer& player) override;
    void OnQuit() override;

    // Puts a squad back just above its waiting point.
    void ResetPlayerPosition(RoomPlayer& player) const;

    bool IsServerPreLoadOver = false;

  private:
    Engine::Routine BeginPreLoad(int waitSeconds);
    Engine::Routine CheckTime(int waitSeconds);
    void CheckPlayerPositionSafe() const;

    std::map<int, Engine::Vec3> dicPlayerBeginPosition; // by room index
    float lastCheckTime = 0;                            // battle time
    std::vector<Engine::RoutineHandle> routines;
};

// Moves every squad to a birth point, and passes on.
class BirthStage : public BaseStage {
  public:
    void OnEnter() override;
    void JoinPlayer(RoomPlayer& player) override;
};

// The fight: the safe circle shrinks and hurts those outside, until at most one player is left.
class BattleGroundChangeStage : public BaseStage, public std::enable_shared_from_this<BattleGroundChangeStage> {
  public:
    using GroundInfo = BattleGroundChangeStageGroundInfo;

    // Returns the row of the circle's schedule that it is waiting for or shrinking to; 1 at first.
    static int GetGroundTimeIndex() { return groundTimeIndex; }

    BattleGroundChangeStage() { groundTimeIndex = 1; }

    void OnEnter() override;
    void OnUpdate() override;

    // Tells all clients of a kill, by a player or by the poison.
    void ChickenKillManager(const Engine::Ref<SchoolBaseController>& killer,
                            const Engine::Ref<SchoolPlayerController>& victim);

    std::vector<GroundInfo> InfoList; // the circle's schedule, once the room server has stepped the stage

  private:
    static inline int groundTimeIndex = 1;

    void InitGroundInfo();
    void UpdateCircle();
    void HurtIfOutside(RoomPlayer& player) const;
    void CheckGameOver();

    GroundInfo nowInfo;                                // the row whose damage applies
    std::shared_ptr<Game::DamageCompent> circleDamage; // the attacker of those outside
};

// Ends the loot and the room server's level.
class ChickenGameOverStage : public BaseStage {
  public:
    void OnEnter() override;
};
} // namespace Online
