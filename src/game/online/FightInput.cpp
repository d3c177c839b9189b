/*
 * Passes joystick and skill events on to the local player's status records, where each kind of
 * input has its own. The constructor subscribes static handlers, which look the player up anew at
 * each event, so they hold no pointer to this object or to a player. On the room server, skill
 * events take another path: they cast directly and record the result.
 */
#include "game/online/FightInput.h"
#include "game/camera/FightingCamera.h"
#include "game/fight/level/Fight.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/LocalStatus.h"
#include "game/online/status/PlayerStatus.h"

namespace Online {
using namespace Engine;
using Game::Fight, Game::FightingCamera, Game::FightSkillAim;

namespace {
// Returns the local player if she can give input.
std::shared_ptr<RoomPlayer> LocalPlayer() {
    auto player = Fight::GetLocalPlayer();
    return player && player->localStatus ? player : nullptr;
}
} // namespace

FightInput::FightInput() {
    FightingCamera::On_JoystickMove.Add(&SetMoveDirection);
    FightingCamera::On_JoystickAttackStart.Add(&SetAttackStart);
    FightingCamera::On_JoystickAttackEnd.Add(&SetAttackEnd);
    FightSkillAim::On_JoystickCastSkill.Add(&SetCastSkillInfo);
}

std::shared_ptr<FightInput> FightInput::Get() { return Fight::Ins->fightInput; }

void FightInput::Destroy() {
    // Makes a second call harmless: the handlers are removed once.
    if (!std::exchange(isListening, false)) return;
    FightingCamera::On_JoystickMove.Remove(&SetMoveDirection);
    FightingCamera::On_JoystickAttackStart.Remove(&SetAttackStart);
    FightingCamera::On_JoystickAttackEnd.Remove(&SetAttackEnd);
    FightSkillAim::On_JoystickCastSkill.Remove(&SetCastSkillInfo);
}

void FightInput::SetMoveDirection(Vec3 direction) {
    const auto player = LocalPlayer();
    if (!player) return;

    // The direction is kept twice, on the player herself and in her input record, and both have to
    // change together.
    player->clientMoveDir = direction;
    player->localStatus->LocalMoveDir().Update(direction);
}

void FightInput::SetAttackStart(Vec3 direction) {
    if (const auto player = LocalPlayer()) player->localStatus->LocalAttackDir().Update(direction, /*attacking=*/true);
}

// The release ignores the stick's last direction and records a zero one, with the attack flag off.
void FightInput::SetAttackEnd(Vec3) {
    if (const auto player = LocalPlayer()) player->localStatus->LocalAttackDir().Update({}, /*attacking=*/false);
}

void FightInput::SetCastSkillInfo(int skillId, int level, Vec2 dir, float range, std::shared_ptr<SkillAimCfg>,
                                  Vec2 moveDir, int girlIndex, std::shared_ptr<RoomPlayer> player) {
    // A client ignores `player` and merely records the request for its own player. Note the
    // argument order: Update takes the direction before the skill's id here, but after the id and
    // level in the server's result below.
    if (!FightConfig::IsServer()) {
        if (const auto local = LocalPlayer())
            local->localStatus->LocalCastSkill().Update(dir, skillId, level, range, moveDir, girlIndex);
        return;
    }

    // A missing player or a refused cast records nothing, so the result below can state success
    // outright.
    if (!player || !LocalStatusCastSkill::Cast(skillId, dir, level, range, moveDir, girlIndex, player)) return;
    player->playerStatus->PlayerServerCastSkillResult().Update(skillId, level, dir, range, moveDir, girlIndex,
                                                               /*bSuccess=*/true, /*IsAuto=*/true);
}
} // namespace Online
