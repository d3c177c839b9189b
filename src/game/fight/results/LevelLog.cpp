/*
 * Keeps a record of what each player and each of her girls did in a level: damage, healing, casts,
 * kills, time in the field and frame rates. Init creates the log and its rows, the On... methods
 * add to them during the fight, GameEnd writes the outcome, and Destroy drops it all. Every write
 * looks up its row first and does nothing if there is none, so events outside a level are lost
 * without an error. Of the figures read back, some belong to the first player alone and others are
 * summed over all players.
 */
#include "game/fight/results/LevelLog.h"
#include "core/Capped.h"
#include "core/Logger.h"
#include "engine/device/Device.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/results/Kills.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"

REGISTER(Game::LevelLog)
REGISTER_AS(Game::LevelLog::GirlInfo, "Game.LevelLog.GirlInfo")

namespace Game {
namespace {
using PlayerRow = PlayerList::player;
using GirlRow = LevelLog::GirlInfo;

// These return null if there is no such record.
PlayerRow* PlayerAt(PlayerNumber number) {
    // Player numbers start at 1 and rows at 0, so number 1 reads row 0. Both the log and the list
    // must exist: the list alone, as it is before the first Init, is not enough.
    return LevelLog::Ins && LevelLog::players ? LevelLog::players->Item(number - 1).get() : nullptr;
}

PlayerRow* FirstPlayer() { return PlayerAt(1); }

// Accepts a null player, so the result of PlayerAt can be passed on unchecked.
GirlRow* GirlAt(PlayerRow* player, int slot) {
    return player && slot >= 0 && slot < std::ssize(player->girls) ? player->girls[slot].get() : nullptr;
}

// Adds to a counter that a player and each of her girls have.
void Count(PlayerNumber number, int slot, int PlayerRow::*total, int GirlRow::*own, int value) {
    // The player's total grows even if `slot` names no girl, so it can exceed the sum over her
    // girls.
    PlayerRow* player = PlayerAt(number);
    if (player) AddCapped(player->*total, value);
    if (GirlRow* girl = GirlAt(player, slot)) AddCapped(girl->*own, value);
}

// Returns a field or a figure of the first player.
template <class Member>
auto OfFirstPlayer(Member member) -> std::decay_t<std::invoke_result_t<Member, PlayerRow&>> {
    // Returns a copy, and a default value such as 0 or an empty string if there is no first
    // player. std::invoke lets `member` be a pointer to a field or a callable.
    PlayerRow* player = FirstPlayer();
    if (!player) return {};
    return std::invoke(member, *player);
}

template <class T>
void SetOfFirstPlayer(T PlayerRow::*field, const T& value) {
    if (PlayerRow* player = FirstPlayer()) player->*field = value;
}

// Needs only the list, not the log itself.
int SumOf(int PlayerRow::*counter) { return LevelLog::players ? LevelLog::players->Sum(counter) : 0; }

float BattleSeconds() { return GameMode::instance ? GameMode::instance->GameUsedTime() : 0; }

// Folds the end reasons into four results: won, left, lost and out of time. A dead NPC, a dead
// player and a plain failure all count as lost.
int CompleteTypeOf(emGameEndType reason) {
    using enum emGameEndType;
    switch (reason) {
    case GET_Success:
        return 1;
    case GET_EXIT:
        return 2;
    case GET_NpcDied:
    case GET_PlayerDied:
    case GET_Fail:
        return 3;
    case GET_TimeOver:
        return 4;
    default:
        // An unexpected reason is logged and recorded as 0, so the end of the level still goes on.
        Logger::Error("invalid game end reason: {0}", reason);
        return 0;
    }
}
} // namespace

std::shared_ptr<PlayerList> LevelLog::players = std::make_shared<PlayerList>();

void LevelLog::Init() {
    // Makes repeated calls harmless. SwitchGirl, SetLevelType and SetLevelId rely on this when
    // they call Init themselves.
    if (Ins) return;

    // Must come before FirstPlayer is used below, because PlayerAt finds no row while there is no
    // log.
    Ins = std::make_shared<LevelLog>();
    players = std::make_shared<PlayerList>();
    players->init();
    if (Online::FightConfig::IsServer())
        severInit();
    else if (PlayerRow* player = FirstPlayer())
        std::generate_n(std::back_inserter(player->girls), GetGirlCount(), [] { return std::make_shared<GirlRow>(); });
}

// Fills the girls of every player from the fight data in the room. Old rows are cleared first, so
// a second call does not double them.
void LevelLog::severInit() {
    if (!Online::FightConfig::IsServer() || !players) return;

    for (int entry = 0; entry < players->size(); ++entry) {
        const auto record = players->Item(entry);
        const auto player = record ? record->roomPlayer.lock() : nullptr;
        // A row whose room player no longer exists keeps the girls it has.
        if (!player) continue;

        record->girls.clear();
        for (const auto& data : player->fightData) {
            // A row is added even for missing data, so that a girl's place in the list stays equal
            // to her place in fightData.
            record->girls.push_back(std::make_shared<GirlRow>());
            if (data) InitFightingData(static_cast<int>(record->girls.size()) - 1, data->card, entry);
        }
    }
}

// With the list gone too, the getters fall back to 0 or empty values until the next Init makes a
// new one.
void LevelLog::Destroy() {
    Ins = nullptr;
    players = nullptr;
}

bool LevelLog::HasData() { return players && players->size() > 0; }

void LevelLog::GameEnd(emGameEndType reason) {
    if (!Ins) return;

    SetOfFirstPlayer(&PlayerRow::CompleteType, CompleteTypeOf(reason));
    if (const auto squad = Fight::GetLocalTeam()) {
        for (const auto& member : squad->members) {
            // The row is found by the girl's own Index, not by her place among the members.
            GirlRow* girl = member && member->data ? GirlAt(FirstPlayer(), member->data->Index) : nullptr;
            if (!girl) continue;

            girl->IsDead = member->IsDead() ? 1 : 0;
            // Stored counting from 1, so slot 0 becomes 1.
            girl->RoleBlank = member->data->Index + 1;
        }
    }
    // SwitchGirl adds time only when a girl leaves the field. The last girl never leaves, so her
    // time is added here.
    AddRoleTime(Ins->curGirlIdx);
}

// Adds the whole seconds since the last call and starts the next span. With beginTime 40 and a
// level time of 65, the girl gets 25 and beginTime becomes 65. The span restarts even if the slot
// has no row. The caller must make sure that the log exists.
void LevelLog::AddRoleTime(int slot) {
    if (GirlRow* girl = GirlAt(FirstPlayer(), slot)) girl->RoleTime += LevelTime() - Ins->beginTime;
    Ins->beginTime = LevelTime();
}

void LevelLog::SwitchGirl(int fromIdx, int toIdx) {
    Init();
    Ins->curGirlIdx = toIdx;
    // A negative `fromIdx` means that no girl leaves the field, so neither time nor a switch is
    // counted.
    if (fromIdx < 0) return;

    AddRoleTime(fromIdx);
    // The switch is credited to the girl who comes in, not to the one who leaves.
    if (GirlRow* girl = GirlAt(FirstPlayer(), toIdx)) ++girl->SwitchTimes;
}

void LevelLog::OnDamage(PlayerNumber playerIndex, int value, int girlindex) {
    Count(playerIndex, girlindex, &PlayerRow::TotalDamage, &GirlRow::TotalDamage, value);
}

void LevelLog::OnHurt(PlayerNumber playerIndex, int HpDamage, int ShieldDamage, int girlindex) {
    // The hurt total joins both kinds: 30 to health and 20 to the shield add 50. The split is kept
    // for the player only, not for each girl.
    Count(playerIndex, girlindex, &PlayerRow::TotalHurt, &GirlRow::TotalHurt, HpDamage + ShieldDamage);
    if (PlayerRow* player = PlayerAt(playerIndex)) {
        AddCapped(player->TotalHpDamage, HpDamage);
        AddCapped(player->TotalShieldDamage, ShieldDamage);
    }
}

void LevelLog::OnHeal(PlayerNumber playerIndex, int value, int girlindex) {
    Count(playerIndex, girlindex, &PlayerRow::TotalHeal, &GirlRow::TotalHeal, value);
}

// Each recovery goes to exactly one pair of counters, so the two totals never overlap.
void LevelLog::OnShieldRecover(PlayerNumber playerIndex, int value, int girlindex, bool isAuto) {
    if (isAuto)
        Count(playerIndex, girlindex, &PlayerRow::TotalAuShield, &GirlRow::TotalAuShield, value);
    else
        Count(playerIndex, girlindex, &PlayerRow::TotalSkShield, &GirlRow::TotalSkShield, value);
}

// Finds out which of the girl's slots holds skill `id` and counts a cast for that slot and for the
// player. An id that no slot holds is not counted.
void LevelLog::OnUseSkill(PlayerNumber playerIndex, int id, int idx) {
    struct Slot {
        int GirlRow::*skill;
        int GirlRow::*casts;
        int PlayerRow::*total;
    };

    // Tested apart from the other slots, so an id held both here and in the list counts in both,
    // and twice in the player's SkillCast.
    static constexpr Slot Dash{&GirlRow::displacementSkillID, &GirlRow::displacementSkillCast, &PlayerRow::SkillCast};
    static constexpr Slot Slots[] = {
        {&GirlRow::SkillId_1, &GirlRow::SkillCast_1, &PlayerRow::SkillCast},
        {&GirlRow::SkillId_2, &GirlRow::SkillCast_2, &PlayerRow::SkillCast},
        {&GirlRow::UltimateSkillId_1, &GirlRow::UltimateSkillCast_1, &PlayerRow::UltimateSkillCast},
        {&GirlRow::UltimateSkillId_2, &GirlRow::UltimateSkillCast_2, &PlayerRow::UltimateSkillCast},
        {&GirlRow::UltimateSkillId_3, &GirlRow::UltimateSkillCast_3, &PlayerRow::UltimateSkillCast},
        {&GirlRow::UltimateSkillId_4, &GirlRow::UltimateSkillCast_4, &PlayerRow::UltimateSkillCast},
    };

    const GirlRow* girl = GirlAt(PlayerAt(playerIndex), idx);
    // Unlike the counters above, nothing is added to the player either, since the kind of skill is
    // known only from the girl's row.
    if (!girl) return;

    const auto holdsSkill = [&](const Slot& slot) { return girl->*slot.skill == id; };
    if (holdsSkill(Dash)) Count(playerIndex, idx, Dash.total, Dash.casts, 1);
    // Only the first matching slot counts, even if two hold the same id.
    if (const auto slot = std::ranges::find_if(Slots, holdsSkill); slot != std::end(Slots))
        Count(playerIndex, idx, slot->total, slot->casts, 1);
}

void LevelLog::OnKillMonster(PlayerNumber playerIdx, const DamageCompent& com) {
    PlayerRow* player = PlayerAt(playerIdx);
    if (!player) return;

    const bool isBoss = com.MonsterType == emMonsterType::Boss;
    ++player->totalKillMonster;
    if (Kills::IsElite(com.MonsterType)) ++player->killElite;
    if (isBoss) ++player->killBoss;
    Kills::CountByAttribute(player->killMonster, com.MonsterTemplateId(), isBoss);
    // Kills are appended as they happen, so the list stays in order of time.
    player->killLst.push_back({com.Index, Engine::Time::Now()});
}

void LevelLog::OnBreakDown(PlayerNumber playerIdx) {
    if (PlayerRow* player = PlayerAt(playerIdx)) ++player->breakDown;
}

void LevelLog::OnPickHp(PlayerNumber playerIdx, float hp) {
    if (PlayerRow* player = PlayerAt(playerIdx)) player->pickHpValue += hp;
}

void LevelLog::OnPlayerDeath(PlayerNumber playerIdx) {
    if (PlayerRow* player = PlayerAt(playerIdx)) ++player->playerDeath;
}

void LevelLog::OnUpdateMaxKill(PlayerNumber playerIdx, int n) {
    // Keeps the highest value reported, so a lower one later changes nothing.
    if (PlayerRow* player = PlayerAt(playerIdx)) player->killNum = std::max(player->killNum, n);
}

void LevelLog::OnUpdateFps(int count) {
    // Each end belongs to the next bucket: 5 falls in bucket 0, 6 in bucket 1, 31 in bucket 3, and
    // 32 or more in bucket 4.
    static constexpr int BucketEnds[] = {6, 16, 26, 32};

    PlayerRow* player = FirstPlayer();
    if (!player || !Fight::GetLocalTeam()) return;

    player->lstFps.resize(std::size(BucketEnds) + 1); // scripts may have replaced the list
    ++player->lstFps[std::ranges::upper_bound(BucketEnds, count) - BucketEnds];
    player->totalFrame += count;
    // Counts samples: one for each call, so totalFrame divided by totalTime is the mean.
    ++player->totalTime;
}

// This time is not kept in a player's row, so unlike the two below it is not lost when there is no
// row yet.
void LevelLog::BeginLoading() { timeBeginLoading = Engine::Time::Now(); }

void LevelLog::OnSceneLoadingEnd() { SetOfFirstPlayer(&PlayerRow::timeSceneLoadingEnd, Engine::Time::Now()); }

void LevelLog::OnPreloadEnd() { SetOfFirstPlayer(&PlayerRow::timePreloadLoadingEnd, Engine::Time::Now()); }

std::shared_ptr<GirlRow> LevelLog::GetGirl(int idx) {
    const GirlRow* girl = GirlAt(FirstPlayer(), idx);
    // Blank rows, whose main card has no level, are treated as no girl. The result shares the row
    // with the log, so changes to it show up there.
    return girl && girl->MainCardLevel > 0 ? FirstPlayer()->girls[idx] : nullptr;
}

int LevelLog::GetGirlCount() { return SingleFighting::MaxFightingDataCount(); }

int LevelLog::GetPlayerBreakDownTimes() { return SumOf(&PlayerRow::breakDown); }

// Cuts off the fraction: 59.9 seconds give 59. Without a game mode it is 0.
int LevelLog::LevelTime() { return static_cast<int>(BattleSeconds()); }

int LevelLog::LevelType() { return OfFirstPlayer(&PlayerRow::LevelType); }

void LevelLog::SetLevelType(int type) {
    // Creates the log if need be; otherwise a type set before the first event would be lost.
    Init();
    SetOfFirstPlayer(&PlayerRow::LevelType, type);
}

std::string LevelLog::LevelId() { return OfFirstPlayer(&PlayerRow::LevelId); }

void LevelLog::SetLevelId(const std::string& id) {
    // Needed for the same reason as in SetLevelType.
    Init();
    SetOfFirstPlayer(&PlayerRow::LevelId, id);
}

int LevelLog::CompleteType() const { return OfFirstPlayer(&PlayerRow::CompleteType); }

int LevelLog::TotalDamage() const { return OfFirstPlayer(&PlayerRow::TotalDamage); }

void LevelLog::SetTotalDamage(int value) { SetOfFirstPlayer(&PlayerRow::TotalDamage, value); }

int LevelLog::TotalHpDamage() const { return OfFirstPlayer(&PlayerRow::TotalHpDamage); }

void LevelLog::SetTotalHpDamage(int value) { SetOfFirstPlayer(&PlayerRow::TotalHpDamage, value); }

int LevelLog::TotalShieldDamage() const { return OfFirstPlayer(&PlayerRow::TotalShieldDamage); }

void LevelLog::SetTotalShieldDamage(int value) { SetOfFirstPlayer(&PlayerRow::TotalShieldDamage, value); }

// Sets the first player's share only. TotalHurt sums over all players, so with several it can
// return more than was set here.
void LevelLog::SetTotalHurt(int value) { SetOfFirstPlayer(&PlayerRow::TotalHurt, value); }

int LevelLog::BattleGroupId() const { return OfFirstPlayer(&PlayerRow::BattleGroupId); }

int LevelLog::SemiDuration() const { return OfFirstPlayer(&PlayerRow::SemiDuration); }

int LevelLog::AutoDuration() const { return OfFirstPlayer(&PlayerRow::AutoDuration); }

int LevelLog::GraphicsSetting() const { return OfFirstPlayer(&PlayerRow::GraphicsSetting); }

// Takes the figure from the first member of the squad, and 0 if there is no squad or that place is
// empty.
int LevelLog::MyPower() const {
    const auto squad = Fight::GetLocalTeam();
    const auto first = squad && !squad->members.empty() ? squad->members.front() : nullptr;
    return first && first->data ? first->data->ZDL : 0;
}

std::string LevelLog::SystemHardware() const { return Engine::Device::Facts().model; }

// Hands out a copy; changes reach the log only through SetLstFps.
std::vector<int> LevelLog::lstFps() const { return OfFirstPlayer(&PlayerRow::lstFps); }

void LevelLog::SetLstFps(const std::vector<int>& value) { SetOfFirstPlayer(&PlayerRow::lstFps, value); }

std::string LevelLog::MeanFPS() const { return OfFirstPlayer(&PlayerRow::MeanFPS); }

std::string LevelLog::LoadTime() const { return OfFirstPlayer(&PlayerRow::LoadTime); }

// From here on the figures are summed over all players, while TotalDamage and its neighbours above
// tell of the first player alone.
int LevelLog::TotalHurt() const { return SumOf(&PlayerRow::TotalHurt); }

int LevelLog::TotalHeal() const { return SumOf(&PlayerRow::TotalHeal); }

int LevelLog::TotalAuShield() const { return SumOf(&PlayerRow::TotalAuShield); }

int LevelLog::TotalSkShield() const { return SumOf(&PlayerRow::TotalSkShield); }

int LevelLog::SkillCast() const { return SumOf(&PlayerRow::SkillCast); }

int LevelLog::UltimateSkillCast() const { return SumOf(&PlayerRow::UltimateSkillCast); }
} // namespace Game
