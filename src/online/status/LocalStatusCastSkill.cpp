#include "camera/fight/FightingCamera.h"
#include "combat/girls/SchoolPlayerController.h"
#include "fight/level/Fight.h"
#include "fight/level/GameMode.h"
#include "fight/squad/PlayerFightingData.h"
#include "fight/squad/TeamFighting.h"
#include "fight/squad/TeamMember.h"
#include "online/FightConfig.h"
#include "online/room/RoomPlayer.h"
#include "online/status/LocalStatus.h"
#include "ui/controls/AimArea.h"
#include "ui/controls/FightJoystick.h"
#include "ui/controls/FightSkillAim.h"

namespace Online {
using namespace Engine;
using Game::TeamFighting;

namespace {
// Turns a direction of the controls into the world's x and z.
Vec2 InWorld(Vec2 input) {
    const Vec3 world = Game::GameMode::instance->fightCamera->GetRealDirection(input);
    return {world.x, world.z};
}

bool IsAimingOrWalking() {
    return Game::AimArea::AimScreenDir().Normalized() != Vec2() ||
           Game::FightJoystick::GetMoveOffset().Normalized() != Vec2();
}
} // namespace

void LocalStatusCastSkill::Update(Vec2 dir, int skillId, int level, float range, Vec2 moveDir, int girlIdx) {
    if (FightConfig::IsOnlineClient())
        Predict(
            {.dir = dir, .skillId = skillId, .level = level, .range = range, .moveDir = moveDir, .girlIdx = girlIdx});
    else
        Cast(skillId, dir, level, range, moveDir, girlIdx, nullptr);
}

bool LocalStatusCastSkill::Cast(int skillId, Vec2 dir, int level, float range, Vec2 moveDir, int girlIdx,
                                std::shared_ptr<RoomPlayer> player) {
    if (!player) player = Game::Fight::GetLocalPlayer();
    const auto aimCfg = Game::FightSkillAim::GetCfg(skillId);
    if (!player || !aimCfg) return false;

    TeamFighting& team = *player->team;
    const auto castBy = [&](const Game::TeamMember& girl) {
        return girl.playerController->StartTacticsSkill(skillId, level, dir, range, aimCfg, moveDir, girlIdx);
    };
    if (skillId != TeamFighting::MoveSkillId) {
        const auto girl = team.GetMember(girlIdx);
        return girl && castBy(*girl);
    }

    bool hasCast = false;
    for (const auto& girl : std::vector(team.members)) {
        if (girl->IsPet() || girl->data->IsAssist || !girl->CanControllerPlayer() || !castBy(*girl)) continue;
        team.Move_Girl = girl->data->Index;
        hasCast = true;
    }
    if (team.leader)
        team.leader->playerController->EnterCD(hasCast, skillId, girlIdx, /*isLocal=*/true, /*isMoveSkill=*/true);
    return hasCast;
}

// A prediction that fails leaves the gate shut, until the server's next report of the cool-down.
void LocalStatusCastSkill::Predict(SkillInfo cast) {
    const auto team = Game::Fight::GetLocalTeam();
    const auto girl = team ? team->GetMember(cast.girlIdx) : nullptr;
    if (!girl) return;

    const bool isMoveSkill = cast.skillId == TeamFighting::MoveSkillId;
    bool& isGateOpen = isMoveSkill ? team->move_sync : girl->main_sync;
    if (!isGateOpen || girl->playerController->IsSkill() || !girl->playerController->CheckSkillUseCount(cast.skillId))
        return;
    isGateOpen = false;
    if (!Cast(cast.skillId, cast.dir, cast.level, cast.range, cast.moveDir, cast.girlIdx, nullptr)) return;

    cast.dir = InWorld(cast.dir);
    cast.moveDir = IsAimingOrWalking() ? InWorld(cast.moveDir) : cast.dir;
    cast.syncVersion = 1 + (isMoveSkill ? girl->move_syncVersion() : girl->main_syncVersion());
    if (isMoveSkill)
        girl->SetMoveSyncVersion(cast.syncVersion);
    else
        girl->SetMainSyncVersion(cast.syncVersion);

    UpdateVersion();
    cast.Version = Version;
    skillList.push_back(cast);
}

void LocalStatusCastSkill::RemoveHasSyncSkill() {
    while (!skillList.empty() && skillList.front().Version <= Owner().SyncVersion) skillList.pop_front();
}
} // namespace Online
