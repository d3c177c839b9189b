#pragma once
#include "engine/math/Vec.h"
#include "engine/routine/Callback.h"
#include <cstdint>
#include <memory>

struct SkillAimCfg;

namespace Online {
class RoomPlayer;

// Turns the joysticks and skill buttons into the local player's input records, from its construction until Destroy.
class FightInput {
  public:
    FightInput();
    FightInput(const FightInput&) = delete;
    FightInput& operator=(const FightInput&) = delete;

    // Stops listening.
    void Destroy();

    // Directions are in the world and zero on release. Without a local player these do nothing.
    static void SetMoveDirection(Engine::Vec3 direction);
    static void SetAttackStart(Engine::Vec3 direction);
    static void SetAttackEnd(Engine::Vec3 direction);
    // A client casts for the local player; the room server casts for `player`.
    static void SetCastSkillInfo(int skillId, int level, Engine::Vec2 dir, float range,
                                 std::shared_ptr<SkillAimCfg> aimCfg, Engine::Vec2 moveDir, int girlIndex,
                                 std::shared_ptr<RoomPlayer> player);

  private:
    bool isListening = true;
};

// What scripts know of the fight.
class FightInterface {
  public:
    // Returns true if each player brings one girl instead of a squad.
    static bool IsOneGirl();
    static void SetLoadingEnd();
    static bool IsInit();
    static void SetFightStartCall(const Engine::Callback<void(int)>& call);
    static std::uint32_t LevelIdxToMapId(int levelId, int difficulty);
    static void MapIdToLevelIdx(std::uint32_t mapId, int& levelId, int& difficulty);
    static void CheckUIStatus();

    DESCRIBE(FightInterface, (), IsOneGirl, SetLoadingEnd, IsInit, SetFightStartCall, LevelIdxToMapId, MapIdToLevelIdx,
             CheckUIStatus)
};
} // namespace Online
