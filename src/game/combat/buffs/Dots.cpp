/*
 * Keeps one unit's timed damage and deals it in beats. AddDot works out the damage of a beat once,
 * with a Strike, and stores it; TakeHold then shows and counts an entry that is new. Step has to
 * run once a tick: it counts down, deals the beats that are due, then hides and erases what has
 * run out.
 */
#include "game/combat/buffs/Dots.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/Strike.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/online/room/RoomPlayer.h"

namespace Game {
namespace {
constexpr int TicksPerBeat = 20;

// The kind of value 1 reads index 0; a kind of 0 would wrap round to a huge index.
std::size_t LookOf(emDOTstate kind) { return static_cast<std::size_t>(kind) - 1; }

// Counts on the results from Dot_Bleeding on standing in the order of the kinds: kind 3 gives
// Dot_Bleeding + 2.
emAtcResult ResultOf(emDOTstate kind) {
    return static_cast<emAtcResult>(static_cast<int>(emAtcResult::Dot_Bleeding) + static_cast<int>(LookOf(kind)));
}
} // namespace

void Dots::AddDot(emDOTstate kind, int ticks, float power, DamageCompent& launcher, const FightSkillMagic& skill) {
    if (ticks < 1 || unit.IsDead()) return;

    // The launcher is no part of the key: a second unit with the same skill takes over the entry.
    const auto isSame = [&](const Dot& dot) { return dot.kind == kind && dot.skillId == skill.SkillId; };
    const auto found = std::ranges::find_if(dots, isSame);
    const bool isNew = found == dots.end();

    Dot& dot =
        isNew ? dots.emplace_back(Dot{.kind = kind, .skillId = skill.SkillId, .ticksToBeat = TicksPerBeat}) : *found;
    dot.skillLevel = skill.Level;
    dot.launcher = launcher.weak_from_this();
    dot.damage = Strike(launcher, unit, skill, power).Damage(/*isCritical=*/false);
    dot.ticksLeft = ticks;
    if (isNew) TakeHold(dot, launcher);
}

void Dots::TakeHold(const Dot& dot, const DamageCompent& launcher) const {
    const DamageConfig& config = *DamageConfig::Instance;
    const int kind = static_cast<int>(dot.kind);

    unit.Controller->RemoveFromDicFloating(dot.skillId);
    unit.Controller->AddDotFloatingInfo(launcher.Controller, kind, dot.skillId);
    if (const std::string& effect = config.DotEffect[LookOf(dot.kind)]; !effect.empty())
        unit.Controller->AddShowEffect(effect, config.DotPosition[LookOf(dot.kind)]);

    if (unit.IsMonster())
        LevelAchieve::StatisticalBossState(kind, /*isState=*/false, unit.MonsterType == emMonsterType::Boss);
    if (unit.PlayerController) LevelAchieve::TakeSpecialState(kind, /*isState=*/false);
    if (const auto player = unit.roomPlayer.lock()) ++player->dotTime[kind];
}

void Dots::HideEffect(const Dot& dot) const {
    const std::string& effect = DamageConfig::Instance->DotEffect[LookOf(dot.kind)];
    if (unit.Controller && !effect.empty()) unit.Controller->RemoveShowEffect(effect);
}

void Dots::Step() {
    for (Dot& dot : dots) {
        --dot.ticksLeft;
        --dot.ticksToBeat;
    }

    // A beat may add and clear entries, so the search starts anew.
    for (auto due = std::ranges::find(dots, 0, &Dot::ticksToBeat); due != dots.end();
         due = std::ranges::find(dots, 0, &Dot::ticksToBeat)) {
        // Reset before the damage, which may move or clear the vector; an entry left at 0 would
        // also be found again without end.
        due->ticksToBeat = TicksPerBeat;

        const Dot dot = *due;
        // Once the launcher is gone, lock() yields null and the beat still lands.
        unit.DoTakeDamage(dot.launcher.lock().get(), dot.skillId, ResultOf(dot.kind), dot.damage, std::nullopt,
                          /*serverCall=*/false, emDamageAnim::Null, std::nullopt, /*breakDamage=*/0, dot.skillLevel);
    }

    // Entries end after the beats, so a new one of 40 ticks beats twice, the second time on its
    // last tick, and one of 30 ticks beats once.
    for (const Dot& dot : dots)
        if (dot.ticksLeft < 1) HideEffect(dot);
    std::erase_if(dots, [](const Dot& dot) { return dot.ticksLeft < 1; });
}

void Dots::Clear() {
    for (const Dot& dot : dots) HideEffect(dot);
    dots.clear();
}
} // namespace Game
