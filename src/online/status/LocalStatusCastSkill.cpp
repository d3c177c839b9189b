/*
 * Carries skill casts from an online client to the server and plays them on both sides. On the
 * client, Update leads to Predict, which casts at once, numbers the cast and queues it for Write.
 * On the server, Reader skips numbers it has already handled and gives the rest to Execute, which
 * casts again and publishes the outcome in the player's PlayerStatus. Outside an online client,
 * Update calls Cast directly. The gates move_sync and main_sync keep a client from predicting
 * another cast until they are reopened.
 */
#include "camera/fight/FightingCamera.h"
#include "combat/damage/DamageCompent.h"
#include "combat/girls/SchoolPlayerController.h"
#include "config/records/Skills.h"
#include "fight/level/Fight.h"
#include "fight/level/GameMode.h"
#include "fight/squad/PlayerFightingData.h"
#include "fight/squad/TeamFighting.h"
#include "fight/squad/TeamMember.h"
#include "online/FightConfig.h"
#include "online/link/Complaints.h"
#include "online/room/RoomPlayer.h"
#include "online/status/Entries.h"
#include "online/status/LocalStatus.h"
#include "online/status/PlayerStatus.h"
#include "online/units/DamageStatus.h"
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

LocalStatusCastSkill::SkillInfo ReadCast(MemReader& reader) {
    // Braced initialisers run in the order written, so this order is the order on the wire and
    // must match Write.
    return {.dir = reader.ReadVec2(),
            .skillId = reader.ReadInt(),
            .level = reader.ReadInt(),
            .range = reader.ReadFloat(),
            .moveDir = reader.ReadVec2(),
            .girlIdx = reader.ReadInt(),
            .syncVersion = reader.ReadInt()};
}

// The girl herself checks that the skill is hers and has cooled down.
bool IsPlausible(const LocalStatusCastSkill::SkillInfo& cast, SchoolPlayerController& girl) {
    // One infinite or NaN part makes the whole sum non-finite, so a single test covers all five
    // floats.
    if (!std::isfinite(cast.dir.Length() + cast.moveDir.Length() + cast.range)) return false;
    return cast.skillId != TeamFighting::MoveSkillId || girl.CheckSkillUseCount(cast.skillId);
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
    // No player means the local one; Execute passes the sender instead.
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
    // Loops over a copy of the list, so a cast that changes the team's members cannot invalidate
    // the iteration.
    for (const auto& girl : std::vector(team.members)) {
        // castBy stands last in the chain, so it runs only for girls who passed the other tests. A
        // girl whose cast fails is skipped like the rest.
        if (girl->IsPet() || girl->data->IsAssist || !girl->CanControllerPlayer() || !castBy(*girl)) continue;
        // The last girl to cast wins: if those with index 1 and 3 both do, Move_Girl ends as 3.
        team.Move_Girl = girl->data->Index;
        hasCast = true;
    }
    // Runs even when nobody has cast; hasCast tells the leader which case it is.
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
    // A reference, so clearing it shuts the real gate: one for the whole squad for the move skill,
    // one per girl for other skills. The tests below return before that, so a cast refused by them
    // leaves the gate open.
    bool& isGateOpen = isMoveSkill ? team->move_sync : girl->main_sync;
    if (!isGateOpen || girl->playerController->IsSkill() || !girl->playerController->CheckSkillUseCount(cast.skillId))
        return;
    isGateOpen = false;
    if (!Cast(cast.skillId, cast.dir, cast.level, cast.range, cast.moveDir, cast.girlIdx, nullptr)) return;

    // The local cast above took the directions of the controls; the queued copy carries world x
    // and z. With neither aim nor stick in use, the move direction follows the skill's.
    cast.dir = InWorld(cast.dir);
    cast.moveDir = IsAimingOrWalking() ? InWorld(cast.moveDir) : cast.dir;
    // The next number after the girl's current one: at 4 this cast becomes 5, and the server skips
    // a second copy of 5.
    cast.syncVersion = 1 + (isMoveSkill ? girl->move_syncVersion() : girl->main_syncVersion());
    if (isMoveSkill)
        girl->SetMoveSyncVersion(cast.syncVersion);
    else
        girl->SetMainSyncVersion(cast.syncVersion);

    // The version must rise first, because the queued entry takes the new value.
    UpdateVersion();
    cast.Version = Version;
    skillList.push_back(cast);
}

std::uint32_t LocalStatusCastSkill::VersionOfBody() const { return LastVersionThatFits(*this, skillList); }

void LocalStatusCastSkill::Write(MemWrite& write) {
    // Dropping comes before writing, so acknowledged casts take no room in the message.
    DropAcknowledgedEntries(Owner(), skillList);
    WritePendingEntries(write, Owner(), skillList, [&write](const SkillInfo& cast) {
        write.WriteVec2(cast.dir);
        write.WriteInt(cast.skillId);
        write.WriteInt(cast.level);
        write.WriteFloat(cast.range);
        write.WriteVec2(cast.moveDir);
        write.WriteInt(cast.girlIdx);
        write.WriteInt(cast.syncVersion);
    });
}

void LocalStatusCastSkill::Reader(MemReader& reader) {
    // The sum of the fields in ReadCast: 8 + 4 + 4 + 4 + 8 + 4 + 4 bytes. It must change along
    // with them.
    constexpr int EntryBytes = 36;

    const int announced = reader.ReadByte();
    // The announced count is capped by the bytes present: 5 announced with 80 bytes left gives 80
    // / 36 = 2 casts.
    for (int count = std::min(announced, reader.GetRemainderLength() / EntryBytes); count > 0; --count) {
        const SkillInfo cast = ReadCast(reader);
        const auto girl = Player().team->GetMember(cast.girlIdx);
        if (!girl) {
            Complain("player {0} has no girl {1} to cast a skill", Player().index, cast.girlIdx);
            // Gives up the whole body, so casts after this one are not read either.
            return;
        }

        // Move casts share one counter; other skills count per girl. With 4 executed, a cast
        // numbered 4 is skipped and 5 goes on.
        int& executed = cast.skillId == TeamFighting::MoveSkillId ? executedMoves : executedCasts[cast.girlIdx];
        if (cast.syncVersion <= executed) continue;
        // Marked before the cast is tried, so a refused cast is not tried again when the client
        // repeats it.
        executed = cast.syncVersion;
        Execute(cast, *girl);
    }
}

// An open gate makes the server report the cool-down even at zero, which reopens the client's gate after a refusal.
void LocalStatusCastSkill::Execute(SkillInfo cast, Game::TeamMember& girl) {
    RoomPlayer& player = Player();
    const bool hasCast =
        IsPlausible(cast, *girl.playerController) &&
        Cast(cast.skillId, cast.dir, cast.level, cast.range, cast.moveDir, cast.girlIdx, player.shared_from_this());

    if (cast.skillId == TeamFighting::MoveSkillId) {
        player.team->move_sync = !hasCast;
        girl.SetMoveSyncVersion(cast.syncVersion);
    } else {
        girl.main_sync = !hasCast;
        // The maximum keeps the girl's number from going back if it is already higher than the one
        // sent.
        girl.SetMainSyncVersion(std::max(girl.main_syncVersion(), cast.syncVersion));
        if (hasCast) {
            // The girl's own level replaces the one the client sent, so the published result shows
            // what was really cast.
            cast.level = girl.playerController->tacticsSkillLevel;
            OnTeamBattleCastSkillSuccess(player);
        }
    }

    // The other clients show the cast as the server has made it.
    if (hasCast) cast.range = std::min(cast.range, Game::FightSkillAim::GetCfg(cast.skillId)->Radius());
    // Refused casts are published too, with hasCast false.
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

// Also forgets which numbers were executed, so a cast numbered 1 is accepted again.
void LocalStatusCastSkill::Reset() {
    skillList.clear();
    executedCasts.clear();
    executedMoves = 0;
}
} // namespace Online
