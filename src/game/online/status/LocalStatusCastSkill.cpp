#include "engine/time/Time.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Skills.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/AimArea.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/online/FightConfig.h"
#include "game/online/link/Complaints.h"
#include "game/online/link/Plausible.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/Entries.h"
#include "game/online/status/LocalStatus.h"
#include "game/online/status/PlayerStatus.h"
#include "game/online/units/DamageStatus.h"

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

LocalStatusCastSkill::SkillInfo ReadCast(MemReader& reader) {
    return {.dir = reader.ReadVec2(),
            .skillId = reader.ReadInt(),
            .level = reader.ReadInt(),
            .range = reader.ReadFloat(),
            .moveDir = reader.ReadVec2(),
            .girlIdx = reader.ReadInt(),
            .syncVersion = Plausible(reader.ReadInt())};
}

// The aim is relayed to every client, so this limits it to what the controls can give. Returns false, and clears it, if
// it is not made of numbers.
bool LimitAim(LocalStatusCastSkill::SkillInfo& cast) {
    if (!std::isfinite(cast.dir.Length() + cast.moveDir.Length() + cast.range)) {
        cast.dir = {};
        cast.moveDir = {};
        cast.range = 0;
        return false;
    }

    if (cast.dir.Length() > 1) cast.dir = cast.dir.Normalized();
    return true;
}

// The squad's charges are its leader's: a girl who lies down never spends hers.
bool CanDash(const TeamFighting& squad) {
    return squad.leader && squad.leader->playerController->CheckSkillUseCount(TeamFighting::MoveSkillId);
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
    const auto aimCfg = Game::FightSkillAim::GetCfg(skillId, /*isLogError=*/!FightConfig::IsServer());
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

std::uint32_t LocalStatusCastSkill::VersionOfBody(std::uint32_t acknowledged) const {
    return LastVersionThatFits(*this, acknowledged, skillList);
}

void LocalStatusCastSkill::WriteSince(std::uint32_t acknowledged, MemWrite& write) {
    DropAcknowledgedEntries(acknowledged, skillList);
    WritePendingEntries(write, acknowledged, skillList, [&write](const SkillInfo& cast) {
        write.WriteVec2(cast.dir);
        write.WriteInt(cast.skillId);
        write.WriteInt(cast.level);
        write.WriteFloat(cast.range);
        write.WriteVec2(cast.moveDir);
        write.WriteInt(cast.girlIdx);
        write.WriteInt(cast.syncVersion);
    });
}

void LocalStatusCastSkill::Read(MemReader& reader) {
    constexpr int EntryBytes = 36;

    const int announced = reader.ReadByte();
    for (int count = std::min(announced, reader.GetRemainderLength() / EntryBytes); count > 0; --count) {
        const SkillInfo cast = ReadCast(reader);
        const auto girl = Player().team->GetMember(cast.girlIdx);
        if (!girl) {
            Complain("player {0} has no girl {1} to cast a skill", Player().index, cast.girlIdx);
            return;
        }
        Admit(cast, *girl);
    }
}

// A client waits for the answer before it casts again, so a gate takes one request in a step. Further ones only move
// the counter: their results would flood every client.
void LocalStatusCastSkill::Admit(const SkillInfo& cast, Game::TeamMember& girl) {
    const bool isMoveSkill = cast.skillId == TeamFighting::MoveSkillId;
    LastRequest& last = isMoveSkill ? lastMove : lastCasts[cast.girlIdx];
    if (cast.syncVersion <= last.syncVersion) return;

    last.syncVersion = cast.syncVersion;
    if (isMoveSkill)
        girl.SetMoveSyncVersion(cast.syncVersion);
    else
        girl.SetMainSyncVersion(std::max(girl.main_syncVersion(), cast.syncVersion));

    if (std::exchange(last.stepTime, Time::StepNow()) != Time::StepNow()) Execute(cast, girl);
}

// The girl herself checks that the skill is hers and has cooled down.
void LocalStatusCastSkill::Execute(SkillInfo cast, Game::TeamMember& girl) {
    RoomPlayer& player = Player();
    TeamFighting& squad = *player.team;
    const bool isMoveSkill = cast.skillId == TeamFighting::MoveSkillId;
    const bool hasCast =
        LimitAim(cast) && (!isMoveSkill || CanDash(squad)) &&
        Cast(cast.skillId, cast.dir, cast.level, cast.range, cast.moveDir, cast.girlIdx, player.shared_from_this());

    // An open gate makes the server report the cool-down even at zero, which reopens the client's after a refusal.
    bool& isGateOpen = isMoveSkill ? squad.move_sync : girl.main_sync;
    isGateOpen = !hasCast;

    // The other clients show the cast as the server has made it.
    if (hasCast) {
        cast.level = isMoveSkill ? squad.TeamMoveSkill->skillLevel : girl.playerController->tacticsSkillLevel;
        cast.range = std::min(cast.range, Game::FightSkillAim::GetCfg(cast.skillId)->Radius());
        if (!isMoveSkill) OnTeamBattleCastSkillSuccess(player);
    }
    player.playerStatus->PlayerServerCastSkillResult().Update(cast.skillId, cast.level, cast.dir, cast.range,
                                                              cast.moveDir, cast.girlIdx, hasCast, /*IsAuto=*/false);
}

// A skill that was picked up in a team fight can be cast once.
void LocalStatusCastSkill::OnTeamBattleCastSkillSuccess(const RoomPlayer& player) {
    if (!FightConfig::isTeamFight() || !player.team->leader) return;

    DamageStatusSkills& skills = player.team->leader->playerController->DamageCom()->damageStatus->DamageStatusSkills();
    skills.Clear();
    skills.Add(0);
}

void LocalStatusCastSkill::Reset() {
    skillList.clear();
    lastCasts.clear();
    lastMove = {};
}
} // namespace Online
