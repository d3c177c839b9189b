#pragma once
#include "engine/math/Rotation.h"
#include "game/online/commands/Command.h"

// The commands that act on a unit of the running fight. Everyday casts travel as status records instead.
namespace Online {
// One press of a skill button.
struct SkillCastRequest {
    int skillId = 0;
    int level = 0;
    Engine::Vec2 aimDirection;
    float range = 0;
    Engine::Vec2 moveDirection;
    int girlIndex = 0; // her place in the squad; all girls cast the move skill
};

struct MessageCastSkill {
    // The room server casts at once, for `player`.
    static void SendToServer(const SkillCastRequest& cast, RoomPlayer& player);
    // Casts for the player's squad. The room server has its clients replay each cast that succeeds.
    static void CastSkill(RoomPlayer& player, const SkillCastRequest& cast);
    // The room server accepts only a skill that the girl has ready, and casts it at the level that it knows.
    static bool Process(RoomPlayer& player, MemReader& reader);
};

struct MessageNotifyCastSkill {
    static void SendToVisiblePlayer(const RoomPlayer& caster, const SkillCastRequest& cast, Engine::Vec3 forward);
    static void SendToClient(RoomPlayer& player, const RoomPlayer& caster, const SkillCastRequest& cast,
                             Engine::Vec3 forward);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Tells a client which of its girls reloads after how many seconds.
struct MessageNotifyReload {
    static void SendToClient(RoomPlayer& player, float NextReloadTime, int memberIndex);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Puts a monster's machine into the state that it has on the room server.
struct MessageNotifyFixAI {
    static void SendToAllPlayer(int unitIndex, int stateId, int randomOffset, Engine::Vec3 position,
                                Engine::Rotation rotation);
    static void SendToClient(RoomPlayer& player, int unitIndex, int stateId, int randomOffset, Engine::Vec3 position,
                             Engine::Rotation rotation);
    static bool Process(RoomPlayer& player, MemReader& reader);
};
} // namespace Online
