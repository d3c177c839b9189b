// The star conditions of a level, and the names that their texts use.
#include "game/config/settings/Localization.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/results/LevelCounters.h"

namespace Game {
namespace {
using LevelCounters::CountOf;
using LevelCounters::kept;
using LevelCounters::running;

// The numbers are those of the level tables.
enum class Star {
    Win = 1,
    WinWithin,
    FewerDead,
    OnlyWeaponFired,
    Destructibles,
    // Names without a number count on from the one before, so MoreKills is 8 and Hostages is 11. A
    // name put in between would shift those after it away from the level tables.
    Streak = 7,
    MoreKills,
    FewerKills,
    HostageHealth,
    Hostages,
    FewerPassed,
    HealthAtWin = 14,
    KillsByWeapon = 17,
    BossByWeapon,
    LowestHealth = 20,
    AllCarry,
    DeadAtMost,
    LowestShield,
    AllOfAttribute,
    CostlyCasts,
    NeverInState,
    Suit,
    SkillKills,
    DashesAtMost,
    PetAlive,
    PetHealth,
    BossBreaks,
    BossStates,
    StatesAtMost,
    TacticalCasts = 36,
    Healed = 39,
    FewerDropsLost,
    KillsOfAtMost,
    KillsOf,
    OneCarries,
    NoneCarries,
    NoneOfAttribute,
    AllOfProfession,
    NoneOfProfession,
    MonsterStates,
    Breaks,
    KillsByAttribute,
    KillsByProfession,
};

// A cast at exactly `energy` does not count. With 3 casts at 20, 2 at 30 and 4 at 50, the result
// for 30 is 4.
int CastsAbove(int energy) {
    int casts = 0;
    for (const auto& [cost, count] : running.castsByEnergy)
        if (cost > energy) casts += count;
    return casts;
}

// Returns the text of `prefix` followed by the name at place `id`.
std::string NameOf(std::string_view prefix, std::span<const std::string_view> names, int id) {
    // The range must be tested before the name is read. An empty name marks a number without a
    // text.
    if (id < 0 || id >= std::ssize(names) || names[id].empty()) return {};
    return Localization::Get(std::string(prefix).append(names[id]));
}
} // namespace

bool LevelAchieve::IsReachStarGold(int id, int arg1, int arg2, int) {
    const auto mode = GameMode::instance;
    // Without a game mode no condition holds, not even those that need only the counters.
    if (!mode) return false;

    const auto limit = static_cast<float>(arg1);
    switch (static_cast<Star>(id)) {
    case Star::Win:
        return mode->Successed();
    case Star::WinWithin:
        // A win at exactly the limit still counts.
        return mode->Successed() && mode->GameUsedTime() <= limit;
    case Star::FewerDead:
        // Strictly fewer, unlike DeadAtMost: with `arg1` 1 nobody may have died here, while
        // DeadAtMost allows one death.
        return SingleFighting::Ins->PlayerDeadCount() < arg1;
    case Star::OnlyWeaponFired:
        // Also holds while nobody has attacked at all.
        return !WeaponEverFire(arg1);
    case Star::Destructibles:
        return running.destructibleKills >= arg1;
    case Star::Streak:
        return kept.longestStreak >= arg1;
    case Star::MoreKills:
        return kept.monsterKills > arg1;
    case Star::FewerKills:
        return kept.monsterKills < arg1;
    case Star::HostageHealth:
        // The health is in thousandths and the argument in percent, so 50 asks for at least 500. A
        // level without hostages gives 1000 and passes up to 100.
        return GetHostageHpper() >= limit * 10;
    case Star::Hostages:
        return GetHostage() >= arg1;
    case Star::FewerPassed:
        return mode->PassEnemyCount < arg1;
    case Star::HealthAtWin:
        // The stored health is a fraction: 0.5 becomes 50 and meets an argument of 50.
        return mode->SuccessGirlHPPer * 100 >= limit;
    case Star::KillsByWeapon:
        return GetKillCount(arg1) >= arg2;
    case Star::BossByWeapon:
        return kept.bossKillWeapon == arg1;
    case Star::LowestHealth:
        return running.lowestGirlHealth * 100 >= limit;
    case Star::AllCarry:
        return IsAllHaveWeapon(arg1);
    case Star::DeadAtMost:
        return SingleFighting::Ins->PlayerDeadCount() <= arg1;
    case Star::LowestShield:
        // Strictly above the limit, unlike LowestHealth. With `arg1` 0 the shield must never have
        // been down to nothing.
        return LowestShieldRate * 100 > limit;
    case Star::AllOfAttribute:
        return AllIsAttributeType(arg1);
    case Star::CostlyCasts:
        // The arguments are swapped against most conditions: `arg2` is the energy to exceed,
        // `arg1` the number of casts.
        return CastsAbove(arg2) >= arg1;
    case Star::NeverInState:
        // A state that was never counted has no entry, and CountOf gives 0 for it.
        return CountOf(running.girlStates, arg1) == 0;
    case Star::Suit:
        return CheckGirlSuit(arg1, arg2);
    case Star::SkillKills:
        return running.skillKills >= arg1;
    case Star::DashesAtMost:
        return running.dashes <= arg1;
    case Star::PetAlive:
        return AlivePet();
    case Star::PetHealth:
        return PetHPRate() >= limit * 10;
    case Star::BossBreaks:
        return kept.bossBreaks >= arg1;
    case Star::BossStates:
        return GetSpecifiedBossState(arg1) >= arg2;
    case Star::StatesAtMost:
        // A negative `arg2` is taken as 0, since no count could be at or below it.
        return CountOf(running.girlStates, arg1) <= std::max(arg2, 0);
    case Star::TacticalCasts:
        return kept.tacticalCasts >= arg1;
    case Star::Healed:
        return kept.recoveredHitPoints >= arg1;
    case Star::FewerDropsLost:
        return kept.dropsLost < arg1;
    case Star::KillsOfAtMost:
        // Here and in KillsOf, `arg2` names the monster template and `arg1` is the number of
        // kills.
        return CountOf(running.killsOfTemplate, arg2) <= arg1;
    case Star::KillsOf:
        return CountOf(running.killsOfTemplate, arg2) >= arg1;
    case Star::OneCarries:
        return IsHaveWeapon(arg1);
    case Star::NoneCarries:
        return !IsHaveWeapon(arg1);
    case Star::NoneOfAttribute:
        return !IsAttributeType(arg1);
    case Star::AllOfProfession:
        return AllIsProType(arg1);
    case Star::NoneOfProfession:
        return !IsProType(arg1);
    case Star::MonsterStates:
        return GetSpecifiedMonState(arg1) >= arg2;
    case Star::Breaks:
        return running.breaks >= arg1;
    case Star::KillsByAttribute:
        return CountOf(running.killsByAttribute, arg1) >= arg2;
    case Star::KillsByProfession:
        return GetProKillCount(arg1) >= arg2;
    }
    // Numbers that have no name in Star, such as 6 or 13, end up here and never hold.
    return false;
}

// The place in the list is the id: 1 looks up "ui.itemsort.weapon_sq", while 0 has no name and
// gives an empty text.
std::string LevelAchieve::CheckDes(int id) {
    static constexpr std::string_view Names[] = {"", "sq", "bq", "sdq", "jjq", "tsl"};
    return NameOf("ui.itemsort.weapon_", Names, id);
}

std::string LevelAchieve::CheckAttributeType(int id) {
    static constexpr std::string_view Names[] = {"attributebio", "attributemech", "attributepsi", "assimilate",
                                                 "clean"};
    return NameOf("ui.itemsort.", Names, id);
}

// The order must follow the state keys, with damage over time from place 12 on.
// ForbiddenWeaponKey, 17, lies past the 16 names and gives an empty text.
std::string LevelAchieve::CheckSpecialState(int id) {
    static constexpr std::string_view Names[] = {
        "Frozen", "Paralysis",   "Stun",           "Lock",     "Chaos",    "Blind",   "Weak",      "Fragile",
        "Slow",   "ForbiddenHP", "ForbiddenSkill", "Overload", "Bleeding", "Burning", "Poisoning", "Pollute"};
    return NameOf("ui.State.", Names, id);
}

// The first five ids are one below their names, so 0 looks up "ui.Rune.Rune1". From 7 on, id and
// name agree. The empty places keep the later names where they belong and must stay.
std::string LevelAchieve::CheckSuit(int id) {
    static constexpr std::string_view Names[] = {"1", "2", "3",  "4", "5", "", "",   "7",  "8",
                                                 "9", "",  "11", "",  "",  "", "15", "16", "17"};
    return NameOf("ui.Rune.Rune", Names, id);
}
} // namespace Game
