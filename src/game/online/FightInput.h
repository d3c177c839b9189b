#pragma once
#include "engine/math/Vec.h"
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

    // Returns the running fight's, or null.
    static std::shared_ptr<FightInput> Get();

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
} // namespace Online
