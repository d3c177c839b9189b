// The room server's answers to casts: their results, and the cool-downs that reopen a client's gates.
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/online/link/Plausible.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/Entries.h"
#include "game/online/status/PlayerStatus.h"

namespace Online {
using namespace Engine;
using Game::GameMode, Game::TeamFighting, Game::UI_Fight;
using SkillResult = PlayerStatusCastSkillResult::SkillResult;

namespace {
SkillResult ReadResult(MemReader& reader) {
    // Initialisers in braces run from left to right, so the fields are read in the order written
    // here, which must match WriteSince. Version and EndTime are not sent and keep their defaults,
    // so two copies of one result compare equal in CountRepeated.
    return {.dir = Plausible(reader.ReadVec2()),
            .skillId = reader.ReadInt(),
            .level = PlausibleLevel(reader.ReadInt()),
            .range = PlausibleLength(reader.ReadFloat()),
            .moveDir = Plausible(reader.ReadVec2()),
            .girlIdx = reader.ReadInt(),
            .IsSuccess = reader.ReadBool(),
            .IsAuto = reader.ReadBool()};
}

// Results carry no number, and are repeated with later ones until the server has the acknowledgement. Returns how many
// at the start of a newer body are the end of the one before. Its last result is always new.
std::size_t CountRepeated(std::span<const SkillResult> before, std::span<const SkillResult> newer) {
    // Without this the size minus one below would wrap round to a huge number.
    if (newer.empty()) return 0;

    // Tries the longest overlap first and shrinks it until the end of one body matches the start
    // of the other. At 0 both spans are empty and equal, so the loop ends. With [A, B] before and
    // [B, C] now it starts at 1, B matches B, and only C is new.
    std::size_t count = std::min(before.size(), newer.size() - 1);
    while (!std::ranges::equal(before.last(count), newer.first(count))) --count;
    return count;
}
} // namespace

void PlayerStatusCastSkillResult::Update(int skillId, int level, Vec2 dir, float range, Vec2 moveDir, int girlIdx,
                                         bool bSuccess, bool IsAuto) {
    // Comes first, so that the entry carries the new version and counts as unacknowledged.
    UpdateVersion();
    Results.push_back({.Version = Version,
                       .dir = dir,
                       .skillId = skillId,
                       .level = level,
                       .range = range,
                       .moveDir = moveDir,
                       .girlIdx = girlIdx,
                       .IsSuccess = bSuccess,
                       .IsAuto = IsAuto,
                       .EndTime = GameMode::GameTime + EventLifeSeconds});
    DropExpiredEntries(Results, GameMode::GameTime);
}

// A result stays until it expires, since other receivers may still lack what this one has acknowledged.
void PlayerStatusCastSkillResult::WriteSince(std::uint32_t acknowledged, MemWrite& write) {
    // Done before writing, so a receiver that lags far behind does not get casts that are long
    // over.
    DropExpiredEntries(Results, GameMode::GameTime);
    WritePendingEntries(write, acknowledged, Results, [&write](const SkillResult& result) {
        write.WriteVec2(result.dir);
        write.WriteInt(result.skillId);
        write.WriteInt(result.level);
        write.WriteFloat(result.range);
        write.WriteVec2(result.moveDir);
        write.WriteInt(result.girlIdx);
        write.WriteBool(result.IsSuccess);
        write.WriteBool(result.IsAuto);
    });
}

void PlayerStatusCastSkillResult::Read(MemReader& reader) {
    // The last body is set aside to compare with the new one. If more than EventLifeSeconds of
    // battle time lie between them, its results have expired on the server, and one that looks the
    // same now is a new cast, so nothing may count as repeated.
    std::vector<SkillResult> before = std::exchange(Results, {});
    if (GameMode::GameTime - std::exchange(lastReadTime, GameMode::GameTime) > EventLifeSeconds) before.clear();

    for (int count = reader.ReadByte(); count > 0; --count) Results.push_back(ReadResult(reader));
    for (const SkillResult& result : std::span(Results).subspan(CountRepeated(before, Results))) Apply(result);
}

// The local squad has made its own casts already, as predictions.
void PlayerStatusCastSkillResult::Apply(const SkillResult& result) const {
    const bool isLocal = Player().IsLocalPlayer();
    // A success is played for remote players, and for the local one only if the server started the
    // cast. A refusal concerns the local player alone, as her client is the one with a prediction
    // to undo.
    if (result.IsSuccess && (result.IsAuto || !isLocal)) CastSkill(result);
    if (!result.IsSuccess && isLocal) CancelCast(result);
}

void PlayerStatusCastSkillResult::CastSkill(const SkillResult& result) const {
    TeamFighting& squad = *Player().team;
    const auto aimCfg = Game::FightSkillAim::GetCfg(result.skillId);
    const auto castBy = [&](const Game::TeamMember& girl) {
        return girl.playerController->RealCastSkill(result.skillId, result.level, result.dir, result.range, aimCfg,
                                                    result.moveDir, result.girlIdx, /*isLocalCast=*/true,
                                                    /*notDealDir=*/true);
    };
    if (result.skillId != TeamFighting::MoveSkillId) {
        if (const auto girl = squad.GetMember(result.girlIdx)) castBy(*girl);
        return;
    }

    bool hasCast = false;
    // The loop runs over a copy, so a cast that changes squad.members does not disturb it. The
    // dead are passed over, and Move_Girl ends up as the last girl whose cast went through.
    for (const auto& girl : std::vector(squad.members)) {
        if (girl->playerController->isDealDead || !castBy(*girl)) continue;
        squad.Move_Girl = girl->data->Index;
        hasCast = true;
    }
    // The cool-down of the move skill is entered once, through the leader, who is told whether
    // anyone has cast.
    if (squad.leader)
        squad.leader->playerController->EnterCD(hasCast, result.skillId, result.girlIdx, /*isLocal=*/true,
                                                /*isMoveSkill=*/true);
}

// Gives the button its use back.
void PlayerStatusCastSkillResult::CancelCast(const SkillResult& result) const {
    const bool isMoveSkill = result.skillId == TeamFighting::MoveSkillId;
    const int place = isMoveSkill ? UI_Fight::MoveSkillIndex : result.girlIdx;
    const auto buttons = UI_Fight::GetSkills();
    // The place may come from the network, hence the check at both ends. The signed std::ssize
    // keeps a negative one from being compared as a large number.
    const auto button = place >= 0 && place < std::ssize(buttons) ? buttons[place] : nullptr;
    if (button && button->skill) {
        // The move skill gets its use back but keeps its cool-down.
        if (!isMoveSkill) button->skill->curCD = 0;
        ++button->skill->currUseCount;
    }

    if (const auto& leader = Player().team->leader) leader->playerController->OnlineRecoveryNormalState();
}

void PlayerStatusCastSkillResult::Reset() {
    // With no earlier body to compare, each result of the next one counts as new.
    Results.clear();
    lastReadTime = 0;
}

void PlayerStatusCD::Update(int skillId, float skillCd, int girlIdx, int syncVersion, int currUseCount) {
    UpdateVersion();

    // Each pair of skill and girl has one entry, overwritten in place under the new version. A
    // receiver that missed several updates gets just the latest, and repeated casts do not make
    // the list grow.
    const auto known = std::ranges::find_if(
        DicInfo, [&](const CDInfo& info) { return info.skillId == skillId && info.girlIdx == girlIdx; });
    CDInfo& entry = known != DicInfo.end() ? *known : DicInfo.emplace_back();
    entry = {.Version = Version,
             .skillId = skillId,
             .skillCD = skillCd,
             .currUseCount = currUseCount,
             .girlIdx = girlIdx,
             .syncVersion = syncVersion};
}

void PlayerStatusCD::WriteSince(std::uint32_t acknowledged, MemWrite& write) {
    WritePendingEntries(write, acknowledged, DicInfo, [&write](const CDInfo& info) {
        write.WriteInt(info.skillId);
        write.WriteFloat(info.skillCD);
        write.WriteInt(info.currUseCount);
        write.WriteInt(info.girlIdx);
        write.WriteInt(info.syncVersion);
    });
}

// An entry with a lower counter than the girl's is from before her latest prediction, and leaves her gate shut.
void PlayerStatusCD::Read(MemReader& reader) {
    TeamFighting& squad = *Player().team;
    for (int count = reader.ReadByte(); count > 0; --count) {
        const CDInfo info{.skillId = reader.ReadInt(),
                          .skillCD = Plausible(reader.ReadFloat()),
                          .currUseCount = Plausible(reader.ReadInt()),
                          .girlIdx = reader.ReadInt(),
                          .syncVersion = Plausible(reader.ReadInt())};
        const auto girl = squad.GetMember(info.girlIdx);
        if (!girl) return;

        const bool isMoveSkill = info.skillId == TeamFighting::MoveSkillId;
        // An equal counter passes: with the girl at 2, an entry with 1 is skipped and one with 2
        // opens the gate. The move skill and the main skill are counted separately.
        if (info.syncVersion < (isMoveSkill ? girl->move_syncVersion() : girl->main_syncVersion())) continue;

        if (isMoveSkill) {
            girl->SetMoveSyncVersion(info.syncVersion);
            squad.move_sync = true;
        } else {
            girl->SetMainSyncVersion(info.syncVersion);
            girl->main_sync = true;
        }
        // Counters and gates follow the server for remote squads too, but the cool-down values are
        // set for the local one alone.
        if (Player().IsLocalPlayer()) SetCdInfo(info);
    }
}

void PlayerStatusCD::SetCdInfo(const CDInfo& info) const {
    const TeamFighting& squad = *Player().team;
    if (info.skillId == TeamFighting::MoveSkillId) {
        for (const auto& girl : squad.members) girl->playerController->SetMoveSkillCD(info.currUseCount, info.skillCD);
        return;
    }

    // Read has already found this girl. The values are set only if her tacticalSkill1 is the skill
    // they were sent for.
    const auto girl = squad.GetMember(info.girlIdx);
    if (const auto& skill = girl->data->tacticalSkill1; skill && skill->skillId == info.skillId)
        girl->playerController->SetSkillInfo(info.skillCD, info.currUseCount);
}
} // namespace Online
