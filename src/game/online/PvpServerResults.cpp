// What the room server tells its manager about a finished fight.
#include "engine/io/Log.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/ChickenData.h"
#include "game/config/records/Online.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/net/Net.h"
#include "game/online/FightConfig.h"
#include "game/online/FightInterface.h"
#include "game/online/PvpServer.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomData.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "game/online/team/KillData.h"
#include "protocol/pvpproto/Ids.h"
#include "protocol/pvpproto/Room.h"

namespace Online {
using Game::Fight, Game::GameMode, Game::LevelAchieve, Game::LevelLog;

namespace {
constexpr float GraceSeconds = 7; // a player who was heard so lately still counts as present
constexpr int ReportedSpecialStates = 13;
constexpr int AttributeTypes = 5;
constexpr int AnyMemberBits = 10; // where the bits for "one of the girls" begin
// Rates are sent as parts of ten thousand, so 2500 means a quarter.
constexpr float WholeRate = 10000;

// Changes the stored status and not just a result, so it has to run before anything that reads the
// status for a report. A player last heard 6.9 s ago is online again afterwards; at 7.1 s she
// stays offline.
void GrantGrace(RoomPlayer& player) {
    if (player.onlineState() == OnlineState::Offline && GameMode::GameTime - player.LastRecvMsgTime <= GraceSeconds)
        player.playerStatus->PlayerServerOnline().Update(OnlineState::Online);
}

// Only Online counts, so a player who is still loading has not stayed. Callers grant the grace
// first, or a short silence would count as leaving.
bool HasStayed(const RoomPlayer& player) { return player.onlineState() == OnlineState::Online && !player.isGiveUp; }

// The fraction is cut off, and an empty whole gives 0 instead of a division by zero.
int RateOf(float part, float whole) { return whole == 0 ? 0 : static_cast<int>(part / whole * WholeRate); }

// ---- Battle royale

std::shared_ptr<datadef::ChickenAchieve> RoyaleFeats(RoomPlayer& player, const SchoolPlayerController& leader) {
    auto feats = std::make_shared<datadef::ChickenAchieve>();
    feats->set_rank(player.rank);
    feats->set_skillUseCount(player.skillUseCount);
    feats->set_killByBQ(player.killByBQ);
    feats->set_killByJJQ(player.killByJJQ);
    feats->set_killByLDQ(player.killByLDQ);
    feats->set_killBySDQ(player.killBySDQ);
    feats->set_killBySQ(player.killBySQ);
    feats->set_healCount(player.healCount);
    feats->set_ammoCount(leader.GetBulletNumber());
    feats->set_hitPoint(leader.DamageCom()->currHitPoint());
    // The log is optional; without one, the field stays unset and the other feats are still
    // reported.
    if (const auto log = LevelLog::GetECGameEndLog(player)) feats->set_log(*log);
    return feats;
}

std::shared_ptr<datadef::ChickenHistory> RoyaleHistory(const RoomPlayer& player, const SchoolPlayerController& leader) {
    auto history = std::make_shared<datadef::ChickenHistory>();
    // The leader must have her record by now, since the whole history is built from it.
    const auto& record = *leader.chickenRecordData;
    history->set_startTime(record.startTime);
    history->set_rank(record.rank);
    history->set_kill(record.killedPeopleNum);
    history->set_damage(record.damageNum);
    history->set_score(record.totalScore);
    history->set_nickName(record.title);

    const auto level = LevelKey::Of(FightConfig::MapId);
    history->set_levelid(level.id);
    history->set_diffid(level.difficulty);
    // Success is true for whatever rank she reached. What depends on her is the reward, which
    // needs her to be still there when the report is made.
    history->set_success(true);
    history->set_reward(HasStayed(player));
    history->set_rescueTimes(player.RescueTimes);
    if (const auto& loadout = player.playerInfo->solution()) history->set_solutionId(loadout->solutionId());

    // The squad must have a first member, but her card group or its main card may be missing. The
    // four card fields then stay unset.
    const auto& group = player.team->members.front()->data->card;
    if (const auto card = group ? group->MainCharacterCard : nullptr) {
        history->set_g(card->G());
        history->set_d(card->D());
        history->set_p(card->P());
        history->set_l(card->L());
    }
    return history;
}

// ---- The other modes

std::shared_ptr<datadef::PvpNormalAchieve> Feats(const RoomPlayer& player) {
    auto feats = std::make_shared<datadef::PvpNormalAchieve>();
    // Players count from 1 and the list from 0, so player 2 has item 1. Without a list or an
    // entry, the fields in this block keep their defaults, and those after it are filled all the
    // same.
    if (const auto log = LevelLog::players ? LevelLog::players->Item(player.index - 1) : nullptr) {
        feats->set_breakTimes(log->breakDown);
        feats->set_pickHpValue(log->pickHpValue);
        feats->set_playerDeath(log->playerDeath);
        feats->set_killCountInSecond(log->killCount());
        feats->set_maxKillCount(log->killNum);
        feats->set_totalKillCount(log->totalKillMonster);
        feats->set_killEliteCount(log->killElite);
        feats->set_killBossCount(log->killBoss);
        for (const int kills : log->killMonster) feats->add_killCount(kills);
    }

    feats->set_mapId(FightConfig::MapId);
    feats->set_score(player.Score());
    feats->set_passTime(GameMode::instance->GameUsedTime());
    // These are the humans of the whole room and not just this player, so with two humans both
    // reports carry both ids.
    for (const auto& entry : RoomData::players)
        if (!entry->isRobot) feats->add_playersRoleId(static_cast<std::uint32_t>(entry->info->roleId()));

    // The list is filled up with zeros to 13 entries: twelve counts get one zero after them. The
    // loop only adds, so a longer array would go out whole.
    for (const int times : player.specialStateTime) feats->add_specialStateTime(times);
    while (feats->specialStateTime_size() < ReportedSpecialStates) feats->add_specialStateTime(0);
    for (const int times : player.dotTime) feats->add_dotTime(times);
    return feats;
}

// Bits 0 to 4 tell which types the whole squad shares, and bits 10 to 14 which types at least one
// girl has. If both checks hold for type 2 alone, the result is 4 + 4096 = 4100.
int AttributeBits(Game::TeamFighting& team) {
    int bits = 0;
    for (int type = 0; type < AttributeTypes; ++type) {
        if (LevelAchieve::AllIsAttributeType(type, &team)) bits |= 1 << type;
        if (LevelAchieve::IsAttributeType(type, &team)) bits |= 1 << (AnyMemberBits + type);
    }
    return bits;
}

// Mixes her own counts with totals of the room: deathCount, bossHealTimes and killMonsterNum are
// static in RoomPlayer, so these read the same for whichever player is reported.
std::shared_ptr<datadef::_3P9CAchieve> SquadFeats(const RoomPlayer& player) {
    auto feats = std::make_shared<datadef::_3P9CAchieve>();
    feats->set_helpTimes(player.RescueTimes);
    feats->set_deathCount(RoomPlayer::deathCount);
    feats->set_healCount(player.healCount);
    feats->set_flyTImes(player.flyTimes);
    feats->set_bossHealTimes(RoomPlayer::bossHealTimes);
    feats->set_reviveTimes(player.PayReviveTimes);
    feats->set_delayTime(static_cast<int>(player.delayTime));
    // The map is flattened into one list of pairs, so 11 kills of monster 101 become the entries
    // 101 and 11. Both additions belong together, or all later pairs would shift.
    for (const auto& [monster, kills] : RoomPlayer::killMonsterNum) {
        feats->add_killMonsterNum(monster);
        feats->add_killMonsterNum(kills);
    }
    feats->set_teamAttributeType(AttributeBits(*player.team));
    feats->set_moveSkillNum(player.moveSkillUseCount);
    feats->set_bBreakShield(player.bBreakShield);
    return feats;
}

// What is left of a squad counts only if it has never been down.
int LeftHealthRate() {
    float left = 0;
    float full = 0;
    for (const auto& player : Fight::Players()) {
        const Game::TeamFighting& team = *player->team;
        // Each squad adds to the full amount, robots' squads too, and one that has been down
        // merely adds nothing to what is left. It thereby lowers the rate: if two of four squads
        // with 1000 points each have been down and the others have 500 left, the rate is 1000 /
        // 4000, sent as 2500.
        full += static_cast<float>(team.maxTeamHp + team.maxShield);
        if (player->PayReviveTimes == 0 && player->BeRescuedTimes == 0)
            left += static_cast<float>(team.currTeamHp) + team.currShield();
    }
    return RateOf(left, full);
}

std::shared_ptr<datadef::PlayerInfo> Portrait(const RoomData::PlayerData& entry) {
    auto portrait = std::make_shared<datadef::PlayerInfo>();
    portrait->set_roleId(entry.info->roleId());
    portrait->set_name(entry.info->name());
    portrait->set_headframe(entry.GetHeadFrame());
    portrait->set_girl(entry.GetGirl());
    portrait->set_level(static_cast<int>(entry.info->level()));
    return portrait;
}

std::shared_ptr<datadef::RescueOperationResult> RescueResult(const RoomPlayer& player) {
    auto result = std::make_shared<datadef::RescueOperationResult>();
    const auto level = LevelKey::Of(FightConfig::MapId);
    result->set_levelId(level.id);
    result->set_diff(level.difficulty);
    // A level of 100 s that has run for 30 s leaves 70. Without a row for the level, the field
    // stays unset.
    if (const auto row = FightConfig::GetCurrentInfo())
        result->set_leftTime(static_cast<int>(static_cast<float>(row->LevelTime) - GameMode::instance->GameUsedTime()));

    // The portraits are the same for the whole room, so they travel once, in the first player's
    // report, robots included. The other reports leave the list empty.
    if (player.index == 1)
        for (const auto& entry : RoomData::players) result->add_playerInfos(Portrait(*entry));
    result->set_playerLeftHpRate(LeftHealthRate());
    result->set_npcLeftHpRate(RateOf(static_cast<float>(LevelAchieve::GetHostageLeftHP()),
                                     static_cast<float>(LevelAchieve::GetHostageTotalHp())));
    return result;
}

std::shared_ptr<datadef::PvpResult> ResultOf(RoomPlayer& player) {
    auto result = std::make_shared<datadef::PvpResult>();
    // A battle royale fills two parts of its own and returns early. The other modes share the
    // normal feats and add one of two further parts, chosen by the room's type.
    if (FightConfig::isEC()) {
        const SchoolPlayerController& leader = *player.team->leader->playerController;
        result->set_chickenAchieve(RoyaleFeats(player, leader));
        // Has to come before RoyaleHistory, which asks HasStayed whether she gets the reward. The
        // feats above don't read her status.
        GrantGrace(player);
        result->set_chickenHistory(RoyaleHistory(player, leader));
        return result;
    }

    result->set_normalAchieve(Feats(player));
    if (FightConfig::RoomType == emRoomType::Type3P9C)
        result->set__3p9cAchieve(SquadFeats(player));
    else
        result->set_roRestlt(RescueResult(player));
    return result;
}

std::shared_ptr<pvpproto::PlayerFightResultInfo> OutcomeOf(RoomPlayer& player, int robots) {
    auto outcome = std::make_shared<pvpproto::PlayerFightResultInfo>();
    outcome->set_ret(HasStayed(player));
    outcome->set_isTeamFight(FightConfig::isTeamFight());
    outcome->set_players(player.playerInfo);
    outcome->set_rescueTimes(player.RescueTimes);
    outcome->set_robotNum(robots);

    // Outside a team fight this stays null, and the null then selects the log of the other modes.
    const auto kills = FightConfig::isTeamFight() ? Fight::Ins->room->killData->GetPlayerData(player.index) : nullptr;
    Engine::Log::Guard("the result log", [&] {
        // A team fight without data for this player gets no log at all. Otherwise the null would
        // pick the log of the other modes in the next line.
        if (FightConfig::isTeamFight() && !kills) return;
        const auto log = kills ? LevelLog::GameTeamBattleLog(kills, player) : LevelLog::GetGameEndLog(player);
        if (log) outcome->set_log(*log);
    });
    if (kills) outcome->set_teamHistory(kills->ToHistory(HasStayed(player)));
    return outcome;
}
} // namespace

void PvpServer::NotifyPvpResult(RoomPlayer& player) {
    if (!Ins || player.isRobot) return;

    pvpproto::VantroNotifyPvpResultInfo report;
    report.set_roomId(FightConfig::RoomId);
    report.set_roleId(player.RoleId());
    report.set_result(ResultOf(player));
    UNet::Net::Send(pvpproto::CMD_NOTIFY_PVP_RESULT, report);
}

void PvpServer::NotifyFightResultAndCreateRoom(bool success) {
    if (!Ins || !FightConfig::IsServer() || !FightConfig::isFromEntry()) return;

    const auto result = std::make_shared<pvpproto::VantroNotifyMgrFightResult>();
    const auto level = LevelKey::Of(FightConfig::MapId);
    result->set_levelId(level.id);
    result->set_diffId(level.difficulty);
    result->set_success(success);
    result->set_roomId(FightConfig::RoomId);

    const auto players = Fight::Players();
    // The grace is settled for the whole room before the first outcome is built, because both the
    // outcomes and the request for a new room read the status. Those who gave up are passed over,
    // so that a recent message doesn't bring them back online.
    for (const auto& player : players)
        if (!player->isRobot && !player->isGiveUp) GrantGrace(*player);
    Fight::Ins->room->killData->UpdateScoreRank();

    // Counted once for the room, since each outcome carries the same number.
    const auto robots = static_cast<int>(std::ranges::count(players, true, &RoomPlayer::isRobot));
    for (const auto& player : players)
        if (!player->isRobot) result->add_players(OutcomeOf(*player, robots));
    // In a room of robots alone there is nobody to report on, and then no new room is asked for
    // either.
    if (result->players().empty()) return;

    pvpproto::VantroNotifyMgrFightResultAndCreateRoom report;
    report.set_Result(result);
    report.set_CreateReq(ApplyCreateRoomOnGameSuccess());
    report.set_roomId(FightConfig::RoomId);
    UNet::Net::Send(pvpproto::CMD_VANTRO_NOTIFY_MGR_FIGHT_RESULT_AND_APPLY_CREATE_ROOM, report);
}

std::shared_ptr<pvpproto::VantroApplyCreateRoom> PvpServer::ApplyCreateRoomOnGameSuccess() {
    auto request = std::make_shared<pvpproto::VantroApplyCreateRoom>();
    const auto row = FightConfig::GetCurrentInfo();
    // The result is an empty request and never null, so the caller can put it into its report as
    // it is. For a team fight this is the usual way out.
    if (!row || !FightConfig::IsServer() || !FightConfig::isFromEntry() || FightConfig::isTeamFight()) return request;

    request->set_mapid(FightInterface::LevelIdxToMapId(row->Id, row->Diff));
    request->set_isPublic(FightConfig::IsPublic);
    for (const auto& player : Fight::Players()) {
        // Asks for Offline and not for HasStayed, so a player who is still loading keeps her seat
        // although her outcome says that she has not stayed.
        if (player->onlineState() == OnlineState::Offline || player->isGiveUp) continue;
        // Robots move on to the next room as well, except after a battle royale.
        if (!FightConfig::isEC() || !player->isRobot) request->add_players(player->playerInfo);
    }
    return request;
}
} // namespace Online
