/*
 * Counts what happens in a level in two shared records, `kept` and `running`, and answers queries
 * from them. Init clears both and hooks the kill event; Destroy unhooks it and clears only
 * `running`, so the counts in `kept` stay readable until the next Init. A unit's death arrives
 * through that event and is spread over the kill counters, the fight statistics and the sounds,
 * while other happenings are reported by direct calls. The hit points left are snapshots, so their
 * setters must run before their getters mean anything.
 */
#include "game/fight/results/LevelAchieve.h"
#include "core/Capped.h"
#include "core/events/GameEvent.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/LevelChallenge.h"
#include "game/fight/monsters/Destructibles.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelCounters.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/sound/LevelSound.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/items/kinds/CharacterCard.h"

REGISTER(Game::LevelAchieve)

namespace Game {
namespace {
using AIData::EAICharType;
using LevelCounters::CountOf;
using LevelCounters::kept;
using LevelCounters::running;

// Lets two kinds of state share one map: with `isState` false, 2 becomes key 13, while a special
// state keeps its own number. ForbiddenWeapon is the exception and has a key of its own.
int StateKey(int state, bool isState) {
    constexpr int DotKeyOffset = 11;
    if (!isState) return state + DotKeyOffset;
    return state == static_cast<int>(emSpecialState::ForbiddenWeapon) ? LevelAchieve::ForbiddenWeaponKey : state;
}

// Relies on the order of the enumerators: one inserted between SQ and TSL would count as well.
bool IsGirlsWeapon(int weaponType) {
    using enum emWeaponType;
    const auto type = static_cast<emWeaponType>(weaponType);
    return (type >= SQ && type <= TSL) || type == HJT;
}

// The caller has checked that `killer` isn't null, but it may lack a damage component; its weapon
// type is then 0, and the last boss weapon is left as it was.
void CountMonsterKill(const Engine::Ref<SchoolAIController>& monster, const Engine::Ref<SchoolBaseController>& killer) {
    const auto com = killer->DamageCom();
    const int weaponType = com ? static_cast<int>(com->currWeaponType) : 0;
    if (monster->charType == EAICharType::EACT_Boss && weaponType != 0) kept.bossKillWeapon = weaponType;

    LevelAchieve::SetKillCount(weaponType);
    LevelAchieve::SetKillMonsterCount(monster->charType, monster->TemplateId);
    if (com) LevelAchieve::SetAttributeKillCount(com->myAttributeType);
    // The killer's PlayerController may be null; both SetProKillCount and OnKillMonster accept
    // that.
    LevelAchieve::SetProKillCount(killer->PlayerController.Get());
    LevelAchieve::SetChallengeMonPoint(monster->TemplateId);
    if (const auto statistics = DamageStatistic::Ins()) statistics->OnKillMonster(killer->PlayerController.Get());

    // Destructibles have passed through all the counters above as well; only here are they told
    // apart, and they make no call to LevelSound.
    if (monster.As<SchoolDestructibleController>())
        ++running.destructibleKills;
    else
        LevelSound::Ins().KillMonster(killer, monster);
}

// Gives null for a missing argument as well as for one of another type, so the handler needs only
// null checks.
Engine::Ref<SchoolBaseController> UnitAt(const EventArguments& arguments, std::size_t place) {
    using Unit = Engine::Ref<SchoolBaseController>;
    const bool isUnit = place < arguments.size() && arguments[place].CanBe(Engine::TypeOf<Unit>());
    return isUnit ? arguments[place].As<Unit>() : nullptr;
}

// The event carries the dead unit and its killer.
void OnNpcDeath(const EventArguments& arguments) {
    const auto dead = UnitAt(arguments, 0), killer = UnitAt(arguments, 1);
    // A dead unit with a PlayerController is left out here; deaths of girls are counted through
    // OnPlayerDeath.
    if (!dead || !killer || dead->PlayerController) return;

    if (const auto monster = dead.As<SchoolAIController>()) CountMonsterKill(monster, killer);
    // Appending deaths as they happen keeps them in the time order that LongestBurst needs. Units
    // that aren't a SchoolAIController are included.
    running.deaths.push_back({Engine::Time::Now()});
}

// Hit points below zero count as zero, so that a dead unit can't lower the sum of the others.
template <class Counts>
std::int64_t SumHitPoints(Counts counts) {
    std::int64_t sum = 0;
    for (const auto& unit : DamageCompentList::Instance().ComList)
        if (counts(*unit)) sum += std::max(unit->currHitPoint(), 0);
    return sum;
}
} // namespace

void LevelAchieve::Init() {
    // Removes the handler before it is added below, so a repeated Init doesn't count each kill
    // twice.
    Destroy();
    kept = {};
    GlobalEvent::AddLuaEvent(eEventName::OnNotifyKill, OnNpcDeath);
}

void LevelAchieve::Destroy() {
    running = {};
    LowestShieldRate = 1;
    GlobalEvent::RemoveLuaEvent(eEventName::OnNotifyKill, OnNpcDeath);
}

void LevelAchieve::OnUseTacticalSkill() { ++kept.tacticalCasts; }

void LevelAchieve::OnUseSkill(int Energy) { ++running.castsByEnergy[Energy]; }

void LevelAchieve::OnRecoveredBloodCount(int nAdd) { AddCapped(kept.recoveredHitPoints, nAdd); }

void LevelAchieve::TakeSpecialState(int state, bool isState) { ++running.girlStates[StateKey(state, isState)]; }

// A boss's state goes into both maps, so the monster counts include the bosses.
void LevelAchieve::StatisticalBossState(int type, bool isState, bool isBoss) {
    ++running.monsterStates[StateKey(type, isState)];
    if (isBoss) ++running.bossStates[StateKey(type, isState)];
}

// A break without a known unit still counts in the total, but not as a boss's.
void LevelAchieve::OnBreakDown(SchoolBaseController* con) {
    ++running.breaks;
    if (con && con->DamageCom() && con->DamageCom()->MonsterType == emMonsterType::Boss) ++kept.bossBreaks;
}

void LevelAchieve::OnPickHp(float hp) { running.pickedHealth += hp; }

void LevelAchieve::AddBossPickDrop() { ++kept.dropsLost; }

void LevelAchieve::OnPlayerDeath() { ++running.girlDeaths; }

// Replaces the former value instead of adding to it.
void LevelAchieve::CauseDamage(int causeDmg) { running.watchedDamage = causeDmg; }

void LevelAchieve::OnUpdateMaxKill(int n) { kept.longestStreak = std::max(kept.longestStreak, n); }

void LevelAchieve::KillMonsterBySkill() { ++running.skillKills; }

void LevelAchieve::KillBoss() { ++kept.bossKills; }

void LevelAchieve::KillElite() { ++kept.eliteKills; }

void LevelAchieve::KillMonsterByAnyway() { ++kept.monsterKills; }

void LevelAchieve::SetKillCount(int weaponType) {
    if (IsGirlsWeapon(weaponType)) ++kept.killsByWeapon[weaponType];
}

// The template is counted even if its attribute is unknown and CountByAttribute adds nothing.
void LevelAchieve::SetKillMonsterCount(EAICharType type, int templateId) {
    Kills::CountByAttribute(kept.killsOfAttribute, templateId, type == EAICharType::EACT_Boss);
    ++running.killsOfTemplate[templateId];
}

// `type` is the killer's attribute, whereas `killsOfAttribute` goes by the monster's.
void LevelAchieve::SetAttributeKillCount(emAttributeType type) { ++running.killsByAttribute[static_cast<int>(type)]; }

void LevelAchieve::SetProKillCount(SchoolPlayerController* con) {
    if (con && con->fightingData && con->fightingData->mainCard)
        ++running.killsByProfession[con->fightingData->mainCard->RoleType()];
}

// The score stops at MaxScore: 5 points short of it, a monster worth 8 adds only 5. Once it is
// full, no more points are looked up.
void LevelAchieve::SetChallengeMonPoint(int monId) {
    if (kept.challengePoints < LevelChallenge::MaxScore)
        kept.challengePoints =
            std::min(kept.challengePoints + LevelChallenge::GetMonPoint(monId), LevelChallenge::MaxScore);
}

void LevelAchieve::AddMonsterTotalHP(int hp) { kept.monsterHitPoints += hp; }

void LevelAchieve::AddBossTotalHP(int hp) { kept.bossHitPoints += hp; }

// Unsigned arithmetic wraps, so a negative `hp` still subtracts: -10 on 100 leaves 90.
void LevelAchieve::AddHostageTotalHP(int hp) { kept.hostageHitPoints += static_cast<std::uint32_t>(hp); }

// Sums the units listed at this moment; later damage doesn't show until it is called again.
void LevelAchieve::SetBossLeftHp() {
    kept.bossHitPointsLeft =
        SumHitPoints([](const DamageCompent& unit) { return unit.MonsterType == emMonsterType::Boss; });
}

// Takes every listed unit without a filter, bosses included.
void LevelAchieve::SetMonsterLeftHp() {
    kept.hitPointsLeft = SumHitPoints([](const DamageCompent&) { return true; });
}

void LevelAchieve::SetPassWave(int wave) { running.passedWave = wave; }

// Keeps the caller's list rather than a copy, so later changes to it show in GetEachWaveEnemy,
// which does return a copy.
void LevelAchieve::SetEachWaveEnemy(const std::shared_ptr<std::vector<int>>& each) { running.enemiesByWave = each; }

// Both counts and reads: -1 adds a dash, if there is a local team and the level hasn't ended, and
// any other value only returns the count.
float LevelAchieve::DashSkillCount(int i) {
    if (i == -1 && GetLocalTeam() && !GameMode::IsEnd()) ++running.dashes;
    return static_cast<float>(running.dashes);
}

int LevelAchieve::AllDamage() { return LevelLog::players ? LevelLog::players->TotalHpDamage() : 0; }

int LevelAchieve::AllShieldDamage() { return LevelLog::players ? LevelLog::players->TotalShieldDamage() : 0; }

// Capped at the wanted number, so 7 kills with a `Max` of 5 give 5.
int LevelAchieve::GetKillMonsterBySkill(int Max) { return std::min(running.skillKills, Max); }

int LevelAchieve::GetKillCount(int weaponType) { return CountOf(kept.killsByWeapon, weaponType); }

int LevelAchieve::GetAttributeKillCount(emAttributeType type) {
    return CountOf(running.killsByAttribute, static_cast<int>(type));
}

int LevelAchieve::GetProKillCount(int type) { return CountOf(running.killsByProfession, type); }

std::array<int, 20> LevelAchieve::GetKillMonsterCount() { return kept.killsOfAttribute; }

// The first kill of a burst isn't counted: deaths at 1, 2, 3 and 9 seconds with a `delta` of 2
// give 2.
int LevelAchieve::GetKillCountByTime(float delta) { return Kills::LongestBurst(running.deaths, delta); }

int LevelAchieve::GetMaxKill() { return kept.longestStreak; }

int LevelAchieve::GetKillBossCount() { return kept.bossKills; }

int LevelAchieve::GetKillEliteCount() { return kept.eliteKills; }

int LevelAchieve::GetAWKillMonsterCount() { return kept.monsterKills; }

int LevelAchieve::GetChallengeMonPoint() { return kept.challengePoints; }

std::uint32_t LevelAchieve::GetHostageTotalHp() { return kept.hostageHitPoints; }

std::int64_t LevelAchieve::GetMonsterTotalHP() { return kept.monsterHitPoints; }

std::int64_t LevelAchieve::GetMonsertLeftHp() { return kept.hitPointsLeft; }

std::int64_t LevelAchieve::GetBossTotalHP() { return kept.bossHitPoints; }

std::int64_t LevelAchieve::GetBossLeftHp() { return kept.bossHitPointsLeft; }

int LevelAchieve::GetPassWave() { return running.passedWave; }

// Nothing means that no list has been set, which differs from a list without waves.
std::optional<std::vector<int>> LevelAchieve::GetEachWaveEnemy() {
    return running.enemiesByWave ? std::optional(*running.enemiesByWave) : std::nullopt;
}

int LevelAchieve::GetBreakDown() { return running.breaks; }

int LevelAchieve::GetBossBreakDown() { return kept.bossBreaks; }

float LevelAchieve::GetPickHp() { return running.pickedHealth; }

int LevelAchieve::GetCauseDmg() { return running.watchedDamage; }

int LevelAchieve::GetPlayerDeath() { return running.girlDeaths; }

float LevelAchieve::GetLevelLeftTime() { return GameMode::instance ? GameMode::instance->GameleftTime() : 0; }

// `type` is a key as made by StateKey, not always the plain state number; the same holds for
// GetSpecifiedMonState.
int LevelAchieve::GetSpecifiedBossState(int type) { return CountOf(running.bossStates, type); }

int LevelAchieve::GetSpecifiedMonState(int type) { return CountOf(running.monsterStates, type); }
} // namespace Game
