/*
 * Turns the kills of a team fight into streaks, scores, a winner, ranks and history entries. Init
 * makes the records that every later step looks up or walks, so it has to run first. On the room
 * server OnServerKill changes the counters, while a repeating timer adds survival time, fetches
 * damage totals and recomputes each score from scratch. Deciding the winner sets the flags for
 * victory and best player before a last computation, and ranking then relies on the totals left by
 * it. Client calls go out to Lua or callbacks and bring the player's choice back. The list of past
 * fights is static, so it belongs to no single fight.
 */
#include "game/online/team/KillData.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/time/Date.h"
#include "engine/time/Time.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/RoomStatus.h"
#include "game/online/team/GrowUpData.h"
#include "game/online/team/TeamFightConfig.h"
#include "game/online/team/TeamStages.h"
#include "protocol/datadef/Records.h"
#include "protocol/gsproto/FightHistory.h"
#include "protocol/pvpproto/Loadout.h"

namespace Online {
using namespace Engine;
using Game::Fight;
using Game::Timer;

namespace {
// This is both the period of the timer and the time that each tick adds to a life, so survival
// times stay in seconds only while the two agree.
constexpr float ScorePeriodSeconds = 0.5f;
// Lets an int hold the ratio with four decimals: 5 kills and 2 deaths give 2.5, stored as 25000.
constexpr float KdValueScale = 10000;
// A ratio of 10 earns cfg_kd_score once, and 2.5 earns a quarter of it. The ratio isn't capped, so
// 20 earns it twice.
constexpr float KdScoreScale = 0.1f;
constexpr int DefaultGirlId = 6;
constexpr int DefaultHeadframe = 1;
constexpr int NoTeam = 0;

// No deaths count as one, which avoids a division by zero: 4 kills give 4 with no death and with
// one.
float KillRatio(const KillData::Data& data) {
    return static_cast<float>(data.killCount) / static_cast<float>(std::max<int>(1, data.deathCount));
}

// Has to follow each change of the counters, because UpdateMvp compares the stored value and its
// time, not the counters.
void UpdateKillRatio(KillData::Data& data) {
    data.kdValue = Cut(KillRatio(data) * KdValueScale);
    data.kdTime = Time::Now();
}

// The current run grows before killMax is compared with it, so a record run includes this kill.
// The run ends in OnServerKill, when this player dies.
void CountKill(KillData::Data& killer) {
    ++killer.curKillMax;
    ++killer.killCount;
    killer.OnKill();
    killer.killMax = std::max<int>(killer.killMax, killer.curKillMax);
    UpdateKillRatio(killer);
}

void CountDeath(KillData::Data& victim) {
    ++victim.curDeathMax;
    ++victim.deathCount;
    victim.deathMax = std::max<int>(victim.deathMax, victim.curDeathMax);
    UpdateKillRatio(victim);
}

// Derives everything from the counters and flags without adding to earlier scores, so it can run
// any number of times. Damage, maxSurvivalTime, success and isMVP must be up to date before the
// call.
void ComputeScores(KillData::Data& data) {
    using Rules = TeamFightConfig;
    // Damage beyond cfg_damage_max earns nothing, though the record keeps the full amount.
    const auto countedDamage = static_cast<float>(std::min(Rules::cfg_damage_max, data.damage));

    data.killScore = Rules::cfg_kill_score * data.killCount;
    data.damageScore = Cut(Rules::cfg_damage_score_per * countedDamage);
    // Points from a capture point are added here, outside the limit that UpdateScore puts on
    // survival time.
    data.survivalScore = data.PointScore + Cut(Rules::cfg_survival_score * static_cast<float>(data.maxSurvivalTime));
    data.kdScore = Cut(KillRatio(data) * KdScoreScale * static_cast<float>(Rules::cfg_kd_score));
    data.mvpScore = data.isMVP ? Rules::cfg_mvp_score : 0;
    data.winScore = data.success ? Rules::cfg_win_score : 0;
    data.killMaxScore = Rules::GetKillMaxScore(data.killMax);
    data.totalScore = data.killScore + data.damageScore + data.survivalScore + data.kdScore + data.winScore +
                      data.killMaxScore + data.mvpScore;
}

// Needs an entry that already has its achieve part, which is dereferenced below. The total goes
// into both score and totalScore, and the longest run of kills into kill_c.
void WriteResults(const KillData::Data& data, datadef::TeamFightHistory& entry) {
    entry.set_kill(data.killCount);
    entry.set_score(data.totalScore);
    entry.set_success(data.success);
    entry.set_damage(data.damage);
    entry.set_rank(data.rank);

    entry.set_killScore(data.killScore);
    entry.set_damageScore(data.damageScore);
    entry.set_survivalScore(data.survivalScore);
    entry.set_kdScore(data.kdScore);
    entry.set_killMaxScore(data.killMaxScore);
    entry.set_mvpScore(data.mvpScore);
    entry.set_winScore(data.winScore);
    entry.set_totalScore(data.totalScore);

    datadef::TeamFightAchieve& achieve = *entry.achieve();
    achieve.set_kill_count_sq(data.kill_count_sq);
    achieve.set_kill_count_bq(data.kill_count_bq);
    achieve.set_kill_count_sdq(data.kill_count_sdq);
    achieve.set_kill_count_tsl(data.kill_count_tsl);
    achieve.set_kill_count_jjq(data.kill_count_jjq);
    achieve.set_kill_c(data.killMax);
    achieve.set_isWin(data.success);
    achieve.set_isMVP(data.isMVP);
}

int LocalTeamId() {
    const auto player = Fight::GetLocalPlayer();
    return player ? player->teamId : NoTeam;
}
} // namespace

// A field or method added to Data has to be listed here as well to be described.
template <class Reader>
void KillData::Data::DescribeMembers(Reader& d) {
    MEMBERS(Data, player, startTime, Enter, CheckTime, StayTime, PointScore, killCount, deathCount, curKillMax,
            curDeathMax, killMax, deathMax, kdValue, kdTime, damage, curSurvivalTime, maxSurvivalTime,
            pre_take_damage_time, kill_count_sq, kill_count_sdq, kill_count_jjq, kill_count_bq, kill_count_tsl)
    MEMBERS(Data, success, isMVP, rank, killScore, damageScore, survivalScore, kdScore, killMaxScore, mvpScore,
            winScore, totalScore, OnKill, OnTakeDamage, GetSoulution, GetGirlId, GetHeadframe, ToHistory)
}

// SetWinner, Current and OnChickenHisUpdate are not in these lists, so they are not described
// along with the others.
template <class Reader>
void KillData::DescribeMembers(Reader& d) {
    MEMBERS(KillData, players, MaxCount, lastKillTime, onUpdate, onShowMsg, onLevelUp, localGrowUpData)
    MEMBERS(KillData, Init, BeginTimer, OnServerKill, IsGameOver, UpdateSuccess, UpdateMvp, UpdateScore,
            UpdateScoreRank, GetTeamKillCount, GetMyTeamKillCount, GetEnemyTeamKillCount, GetPlayerCount, GetPlayerData,
            GetPlayerName, OnTakeDamage, SetData, OnClientKill, OnChange, OnLevelUp, OnSelect)
    MEMBERS(KillData, NewHistoryList, GetAllHistoryInfo, GetLastHistoryInfo, Clear)
}

REGISTER(KillData, KillData::Data)

// ---- One player

KillData::Data::Data(std::shared_ptr<RoomPlayer> owner) : player(std::move(owner)) {
    // The stamp is the local time at which the record is made, without a year. Month and day are
    // not padded: 5 March, 07:04:09 becomes 3_5_07_04_09.
    const Date now = Date::Local();
    startTime =
        Text::Format("{0}_{1}_{2:D2}_{3:D2}_{4:D2}", now.Month(), now.Day(), now.Hour(), now.Minute(), now.Second());
}

// The kill goes to the weapon held at this moment. Without a leader or a weapon no kind is
// counted, but CountKill has already raised killCount, so the five counters can add up to less
// than it.
void KillData::Data::OnKill() {
    const auto& leader = player->team->leader;
    const auto weapon = leader ? leader->playerController->CurrWeapon() : nullptr;
    if (!weapon) return;

    using enum emWeaponType;
    // Pairs each kind with the member that counts it. A kind that is missing here leaves all five
    // counters unchanged.
    constexpr std::pair<emWeaponType, int Data::*> Counters[] = {{SQ, &Data::kill_count_sq},
                                                                 {SDQ, &Data::kill_count_sdq},
                                                                 {JJQ, &Data::kill_count_jjq},
                                                                 {BQ, &Data::kill_count_bq},
                                                                 {TSL, &Data::kill_count_tsl}};
    for (const auto& [type, counter] : Counters)
        if (type == weapon->WeaponType()) ++(this->*counter);
}

void KillData::Data::OnTakeDamage() { pre_take_damage_time = Time::Now(); }

std::shared_ptr<pvpproto::EquipSolution> KillData::Data::GetSoulution() const {
    return player->playerInfo ? player->playerInfo->solution() : nullptr;
}

// The main card of the first group comes first, then the girl named by the loadout, then the
// default. The default also serves a player without a loadout.
int KillData::Data::GetGirlId() const {
    const auto solution = GetSoulution();
    if (!solution) return DefaultGirlId;

    const auto group = solution->groups_size() > 0 ? solution->groups(0) : nullptr;
    if (group && group->maincard()) return static_cast<int>(group->maincard()->d());
    return solution->girl() > 0 ? solution->girl() : DefaultGirlId;
}

int KillData::Data::GetHeadframe() const {
    const auto solution = GetSoulution();
    return solution && solution->headframe() > 0 ? solution->headframe() : DefaultHeadframe;
}

KillData::History KillData::Data::ToHistory(bool ok) const {
    const auto entry = std::make_shared<datadef::TeamFightHistory>();
    // Has to come before WriteResults, which writes through this pointer. Without `ok` the part is
    // still there, but unfilled.
    entry->set_achieve(std::make_shared<datadef::TeamFightAchieve>());
    entry->set_startTime(startTime);
    if (ok) WriteResults(*this, *entry);

    // The card is recorded even without `ok`, so an entry without results can still show whom she
    // played. A missing group or card leaves these fields unset.
    const auto group = player->team->GetMemberCardGroup(0);
    if (const auto card = group ? group->MainCharacterCard : nullptr) {
        entry->set_g(card->G());
        entry->set_d(card->D());
        entry->set_p(card->P());
        entry->set_l(card->L());
    }
    return entry;
}

// ---- The room server

KillData& KillData::Current() {
    // Only the room is tested: a fight must exist before the call, and its room must have its
    // killData.
    if (!Fight::Ins->room) throw Error("there are no team-fight scores without a room");
    return *Fight::Ins->room->killData;
}

void KillData::Init(const BaseRoom& room) {
    MaxCount = TeamFightConfig::team_kill_count;
    players.clear();
    // Should two players share an index, the later one replaces the earlier.
    for (const auto& player : room.players) players.insert_or_assign(player->index, std::make_shared<Data>(player));
}

void KillData::BeginTimer() {
    // This runs on every peer, while the timer below is for the room server alone. A map without
    // such a child is left as it is.
    if (const auto barrier = Game::Map::current ? Game::Map::current->Object()->Child("Block") : nullptr)
        barrier->SetActive(false);

    // A scoreTimer of 0 means that none is running, so a second call doesn't start another timer
    // that would count survival time twice.
    if (FightConfig::IsServer() && scoreTimer == 0)
        scoreTimer = Timer::Add(0, ScorePeriodSeconds, {weak_from_this(), &KillData::OnScoreTimer});
}

void KillData::OnScoreTimer() {
    // The exchange clears the id while handing it to Delete, which lets BeginTimer start a timer
    // again.
    if (Game::GameMode::IsEnd())
        Timer::Delete(std::exchange(scoreTimer, 0));
    else
        UpdateScore(ScorePeriodSeconds);
}

void KillData::OnServerKill(const std::shared_ptr<RoomPlayer>& killer, const std::shared_ptr<RoomPlayer>& victim) {
    const auto winner = killer ? GetPlayerData(killer->index) : nullptr;
    const auto loser = victim ? GetPlayerData(victim->index) : nullptr;
    // Both records must exist before anything changes, so that a kill is counted for both players
    // or for neither.
    if (!winner || !loser || Game::GameMode::IsEnd()) return;

    killer->AddExp(FightConfig::AddExpByKill);
    // UpdateSuccess settles a draw with this time.
    lastKillTime[TeamSlot(killer->teamId)] = Time::Now();
    CountKill(*winner);
    CountDeath(*loser);
    // Goes out before the resets below, because it carries the run that this death ends: a victim
    // with 3 kills in a row is reported with 3, and only then set to 0.
    Fight::Ins->room->roomStatus->RoomStatusMsg().Send(killer->index, winner->curKillMax, victim->index,
                                                       loser->curDeathMax, loser->curKillMax);

    winner->curDeathMax = 0;
    loser->curSurvivalTime = 0;
    loser->curKillMax = 0;
    // The sum of both teams already includes this kill, so the first kill of a fight passes 1.
    if (const auto stage = BattleTeamFightingStage::Current())
        stage->TryDropSkill(static_cast<std::uint16_t>(GetTeamKillCount(1) + GetTeamKillCount(2)));
}

bool KillData::IsGameOver() const { return GetTeamKillCount(1) >= MaxCount || GetTeamKillCount(2) >= MaxCount; }

// With equal kills, the team whose last kill is older reached the count first. At 8 to 8, with
// last kills at 80 s for team 1 and 95 s for team 2, team 1 wins. Equal times go to team 2, and a
// fight without kills has no winner.
void KillData::UpdateSuccess() {
    const int first = GetTeamKillCount(1);
    const int second = GetTeamKillCount(2);
    if (first != second)
        SetWinner(first > second ? 1 : 2);
    else if (first == 0)
        SetWinner(NoTeam);
    else
        SetWinner(lastKillTime[0] < lastKillTime[1] ? 1 : 2);
}

void KillData::SetWinner(int teamId) {
    // The flags are cleared for everyone first, since UpdateMvp only sets them. A repeated call
    // would otherwise leave the earlier best players marked.
    for (const auto& [index, data] : players) {
        data->success = teamId != NoTeam && data->player->teamId == teamId;
        data->isMVP = false;
    }
    UpdateMvp(1);
    UpdateMvp(2);
    // Comes last because the scores for winning and for the best player read the flags set above.
    // The interval of 0 recomputes them without lengthening a life.
    UpdateScore(0);
}

void KillData::UpdateMvp(int teamId) {
    Data* best = nullptr;
    for (const auto& [index, data] : players) {
        // Skips the team that was passed in, so UpdateMvp(1) marks someone of team 2. A value of 0
        // means no kills, and such a player can't be best.
        if (data->player->teamId == teamId || data->kdValue <= 0) continue;

        // Of two equal ratios the one with the earlier kdTime wins. If the times are equal too,
        // the player met first stays.
        if (!best || data->kdValue > best->kdValue || (data->kdValue == best->kdValue && data->kdTime < best->kdTime))
            best = data.get();
    }
    if (best) best->isMVP = true;
}

// Publishing uses shared_from_this, so the KillData must be owned by a shared_ptr.
void KillData::UpdateScore(float interval) {
    const auto statistics = Game::DamageStatistic::Ins();
    for (const auto& [index, data] : players) {
        data->curSurvivalTime += interval;
        // The longest life so far is kept in whole seconds. The limit is applied last, so the
        // result never exceeds it, while curSurvivalTime itself runs on until a death.
        data->maxSurvivalTime = std::min(std::max(data->maxSurvivalTime, Cut(data->curSurvivalTime)),
                                         TeamFightConfig::cfg_max_valid_surivival_time);
        // Replaces the value, including what OnTakeDamage has added since the last update. Without
        // statistics the old value stays.
        if (statistics) data->damage = statistics->GetTotalDamage(index);
        ComputeScores(*data);
    }
    const auto& fight = Fight::Ins;
    if (fight && fight->room && fight->room->roomStatus)
        fight->room->roomStatus->RoomStatusKillInfo().Update(shared_from_this());
}

// Call it after the scores are final, as it recomputes none. Equal totals keep the order of the
// map and still get different ranks: 50, 50 and 30 become 1, 2 and 3.
void KillData::UpdateScoreRank() {
    std::vector<Data*> ranking;
    for (const auto& [index, data] : players) ranking.push_back(data.get());
    std::ranges::stable_sort(ranking, std::greater(), &Data::totalScore);

    int rank = 0;
    for (Data* data : ranking) data->rank = ++rank;
}

// ---- Every peer

int KillData::GetTeamKillCount(int teamId) const {
    int kills = 0;
    for (const auto& [index, data] : players)
        if (data->player->teamId == teamId) kills += data->killCount;
    return kills;
}

int KillData::GetMyTeamKillCount() const { return GetTeamKillCount(LocalTeamId()); }

// Anyone who isn't in team 1 gets the kills of team 1, and so does a peer without a local player.
int KillData::GetEnemyTeamKillCount() const { return GetTeamKillCount(LocalTeamId() == 1 ? 2 : 1); }

std::shared_ptr<KillData::Data> KillData::GetPlayerData(int index) const {
    // The range is tested before the cast, since 256 would otherwise become 0 and return another
    // player's record.
    return std::in_range<std::uint8_t>(index) ? players.Get(static_cast<std::uint8_t>(index)) : nullptr;
}

std::optional<std::string> KillData::GetPlayerName(int index) const {
    const auto data = GetPlayerData(index);
    if (!data) return std::nullopt;
    return data->player->Name;
}

void KillData::OnTakeDamage(const RoomPlayer& player, int damage) {
    if (const auto data = GetPlayerData(player.index)) data->damage += damage;
}

// Sets just the two counters. Runs, kdValue and kdTime stay as they were, while kdScore follows at
// the next UpdateScore because it is computed from the counters.
void KillData::SetData(std::uint8_t index, std::uint8_t kills, std::uint8_t deaths) {
    const auto data = GetPlayerData(index);
    if (!data) return;

    data->killCount = kills;
    data->deathCount = deaths;
}

// ---- The screen

void KillData::OnClientKill(std::uint8_t killer, std::uint8_t killerStreak, std::uint8_t victim,
                            std::uint8_t victimDeaths, std::uint8_t victimStreak) {
    // Only shows the kill and changes no record. victimStreak is the run that this death has
    // ended.
    Game::Lua::Call("UI.Call", "UI_KillInfo", "OnKill", killer, killerStreak, victim, victimDeaths, victimStreak);
}

void KillData::OnChange() {
    // Each call adds a timer of its own, so two records within the delay refresh the screen twice.
    Timer::Add(ScreenRefreshDelay, {weak_from_this(), [this] { onUpdate(); }});
}

void KillData::OnLevelUp(std::shared_ptr<GrowUpData> data, int level) {
    // Stored before the callback, so that a listener already finds the offers of this level in
    // localGrowUpData.
    localGrowUpData = std::move(data);
    onLevelUp(level);
}

void KillData::OnSelect(int level, int choice) {
    const auto player = Fight::GetLocalPlayer();
    // The cast gives null for a growth of another kind, such as GrowUpServer, and the choice is
    // then ignored. So is a level that doesn't fit into a byte.
    const auto growth = player ? std::dynamic_pointer_cast<GrowUpClient>(player->growUpData) : nullptr;
    if (growth && std::in_range<std::uint8_t>(level)) growth->OnClientSelect(static_cast<std::uint8_t>(level), choice);
}

// ---- The history

std::vector<KillData::History> KillData::history;

void KillData::OnChickenHisUpdate(std::uint16_t code, const gsproto::TeamFightRepoUpdateNtf& message) {
    // A message replaces the whole list. A nonzero code or an empty message keeps the previous
    // one, so only Clear empties it.
    if (code == 0 && message.history_size() > 0) history = message.history();
}

std::vector<KillData::History> KillData::NewHistoryList() { return {}; }

// Overwrites whatever the list held. The entries themselves are shared with the history, not
// copied.
void KillData::GetAllHistoryInfo(std::vector<History>& list) { list = history; }

KillData::History KillData::GetLastHistoryInfo() { return history.empty() ? nullptr : history.back(); }

void KillData::Clear() { history.clear(); }
} // namespace Online
