/*
 * Keeps the timed special states of a unit, from the chance to apply one to the immunity after it.
 * AddSpecialState draws the chance and checks immunity, DoAddSpecialState checks who may decide,
 * and SpecialStates::Add starts or lengthens the state. Step counts the time down and calls End,
 * which frees the unit through its controller. A state runs while its RestFrame is above zero, and
 * running must match the number of such states, because the loops stop early on it. Voodoo is kept
 * apart, with its own flag and end time.
 */
#include "game/combat/buffs/SpecialStates.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"

namespace Game {
namespace {
using enum emSpecialState;

// Absorbs float rounding, so that a state doesn't last one more step for a tiny remainder.
constexpr float StateSlackSeconds = 0.001f;

// The states that take control of a unit, the strongest first.
struct ControlState {
    emSpecialState type;
    bool (SchoolBaseController::*begin)();
    void (SchoolBaseController::*end)();
};

// The order is the rule: TakeControl compares strength by position in this table alone.
constexpr ControlState ControlStates[] = {
    {Frozen, &SchoolBaseController::Frozen, &SchoolBaseController::RemoveFrozen},
    {Paralysis, &SchoolBaseController::Paralysis, &SchoolBaseController::RemoveParalysis},
    {Stun, &SchoolBaseController::Stun, &SchoolBaseController::RemoveStun},
    {Chaos, &SchoolBaseController::Chaos, &SchoolBaseController::RemoveChaos},
};

const ControlState* FindControlState(emSpecialState type) {
    const auto found = std::ranges::find(ControlStates, type, &ControlState::type);
    return found == std::end(ControlStates) ? nullptr : found;
}

bool IsState(int index) { return index >= 0 && index < SpecialStateCount; }

bool IsState(emSpecialState type) { return IsState(static_cast<int>(type)); }

// An online client's special states are the server's to decide.
bool MayChange(emSpecialState type, bool serverCall) {
    return IsState(type) && (serverCall || !Online::FightConfig::IsOnlineClient());
}

// A state without an entry in the table gives no immunity time.
float SafeSecondsAfter(emSpecialState type) {
    const std::vector<int>& ticks = DamageConfig::Instance->AntiSafeTime;
    const auto index = static_cast<std::size_t>(type);
    return index < ticks.size() ? SchoolTools::Int2Time(ticks[index]) : 0;
}
} // namespace

bool SpecialStates::IsImmune(emSpecialState type) const {
    // Super armor covers the types up to Chaos, so this depends on the order of the enum. The
    // other types are blocked only by their own immunity time.
    return (type <= Chaos && unit.bAniSuperArmor) || Engine::Time::Now() + StateSlackSeconds < (*this)[type].safeUntil;
}

// Neither chance nor immunity is checked here, so a caller that comes straight through
// DoAddSpecialState skips both.
void SpecialStates::Add(emSpecialState type, float seconds, const DamageCompent* launcher, int skillId) {
    // Times don't add up: with 3 seconds left, 2 more are ignored and 5 make it 5, not 8. The
    // negated test also rejects NaN.
    if (!(seconds > 0) || unit.IsDead() || seconds <= At(type).RestFrame) return;
    // A state that already runs has control, so lengthening it doesn't ask the controller again.
    if (At(type).RestFrame <= 0 && !TakeControl(type)) return;

    State& state = At(type);
    // Read after TakeControl has called the controller, so that a state started meanwhile isn't
    // counted twice in running.
    const bool isNew = state.RestFrame <= 0;
    state.RestFrame = seconds;
    state.totalTime = seconds;
    state.skillId = skillId;
    state.launcherId = launcher ? launcher->Index : 0;
    // A longer time replaces the skill and launcher too, but the effect, the floating text and the
    // tallies belong to the start alone.
    if (!isNew) return;

    ++running;
    ShowEffect(type);
    if (unit.Controller) unit.Controller->AddSpstFloatingInfo(launcher ? launcher->Controller : nullptr, type, skillId);
    Count(type, launcher, skillId);
}

// Returns false if a stronger state holds the unit, or the controller refuses. It ends the weaker states on its side;
// here their times end.
bool SpecialStates::TakeControl(emSpecialState type) {
    const ControlState* control = FindControlState(type);
    if (!control) return true;
    // For Stun this looks at Frozen and Paralysis, which stand before it; the loop below then
    // stops Chaos, which stands after it.
    for (const ControlState& stronger : std::span(std::begin(ControlStates), control))
        if (At(stronger.type).RestFrame > 0) return false;
    // The weaker states are stopped only once the controller has agreed, so a refusal leaves them
    // running.
    if (!((*unit.Controller).*control->begin)()) return false;

    for (const ControlState& weaker : std::span(control + 1, std::end(ControlStates))) Stop(weaker.type);
    return true;
}

// Returns false if the state wasn't running.
bool SpecialStates::Stop(emSpecialState type) {
    State& state = At(type);
    if (state.RestFrame <= 0) return false;

    --running;
    state.RestFrame = 0;
    // Immunity counts from the end of the state, whether it ran out, was removed or gave way to a
    // stronger one.
    state.safeUntil = Engine::Time::Now() + SafeSecondsAfter(type);
    HideEffect(type);
    return true;
}

void SpecialStates::End(emSpecialState type) {
    // The time is already zero when the controller is told, so a nested End for the same state
    // returns here.
    if (!Stop(type) || !unit.Controller) return;
    if (const ControlState* control = FindControlState(type)) ((*unit.Controller).*control->end)();
}

void SpecialStates::EndAll() {
    for (int index = 0; index < SpecialStateCount && running > 0; ++index) End(static_cast<emSpecialState>(index));
}

void SpecialStates::Step(float seconds) {
    for (int index = 0; index < SpecialStateCount && running > 0; ++index) {
        const auto type = static_cast<emSpecialState>(index);
        State& state = At(type);
        if (state.RestFrame <= 0) continue;

        // Reports the length of this step before the state can end. Count reports the start with a
        // time of 0, so the two don't overlap.
        if (const auto statistics = DamageStatistic::Ins())
            statistics->OnMonsterAddSpecalState(unit, type, seconds, state.skillId, nullptr);

        // With 0.0205 seconds left and a step of 0.02, only 0.0005 would remain, so the state ends
        // now.
        if (state.RestFrame - seconds > StateSlackSeconds)
            state.RestFrame -= seconds;
        else
            End(type);
    }
}

void SpecialStates::ShowEffect(emSpecialState type) {
    const DamageConfig& config = *DamageConfig::Instance;
    const auto index = static_cast<std::size_t>(type);
    if (!unit.Controller || index >= config.SpecialStateEffect.size() || config.SpecialStateEffect[index].empty())
        return;

    const auto hasBuff = [&](int buffId) { return unit.HasBuff(buffId); };
    // Chaos shows no effect on a unit that has one of these buffs, though the state itself runs as
    // usual.
    if (type == Chaos && std::ranges::any_of(config.Girl5BuffId, hasBuff)) return;

    // Remembered because an effect may have been skipped, and HideEffect must remove only one that
    // was shown.
    At(type).showsEffect = true;
    unit.Controller->AddShowEffect(config.SpecialStateEffect[index], config.SpecialStatePosition[index]);
}

void SpecialStates::HideEffect(emSpecialState type) {
    // Clearing the flag first makes a second call do nothing. The state's time isn't touched, so
    // an effect can be hidden while its state goes on.
    if (std::exchange(At(type).showsEffect, false) && unit.Controller)
        unit.Controller->RemoveShowEffect(DamageConfig::Instance->SpecialStateEffect[static_cast<std::size_t>(type)]);
}

void SpecialStates::Count(emSpecialState type, const DamageCompent* launcher, int skillId) const {
    const int index = static_cast<int>(type);
    if (unit.IsMonster())
        LevelAchieve::StatisticalBossState(index, /*isState=*/true, unit.MonsterType == emMonsterType::Boss);
    if (unit.PlayerController) LevelAchieve::TakeSpecialState(index, /*isState=*/true);

    if (const auto player = unit.roomPlayer.lock(); player && index < std::ssize(player->specialStateTime))
        ++player->specialStateTime[index];
    if (const auto statistics = DamageStatistic::Ins())
        statistics->OnMonsterAddSpecalState(unit, type, /*time=*/0, skillId, launcher);
}

bool DamageCompent::HasSpecialState(int stateType) const { return GetSpstTime(stateType) > 0; }

const KNpcSpecialState& DamageCompent::GetSpecialState(emSpecialState stateType) const {
    // Static, so that the returned reference stays valid for an invalid type.
    static const KNpcSpecialState absent;
    return IsState(stateType) ? parts->states[stateType] : absent;
}

float DamageCompent::GetSpstTime(int index) const {
    return GetSpecialState(static_cast<emSpecialState>(index)).RestFrame;
}

float DamageCompent::GetLastSpstTotalTime(int index) const {
    return IsState(index) ? parts->states[static_cast<emSpecialState>(index)].totalTime : 0;
}

void DamageCompent::AddSpecialState(emSpecialState stateType, int rate, float time, DamageCompent* Launcher,
                                    int skillId) {
    // The launcher is passed to the draw, or the unit itself if there is none.
    if (!IsState(stateType) || IsDead() || !SchoolTools::DoRandom(Launcher ? *Launcher : *this, rate)) return;

    if (parts->states.IsImmune(stateType))
        Controller->ImmuneSpstFloatingInfo(Launcher ? Launcher->Controller : nullptr, stateType, skillId);
    else
        DoAddSpecialState(stateType, time, Launcher, skillId, /*serverCall=*/false);
}

void DamageCompent::DoAddSpecialState(emSpecialState stateType, float time, DamageCompent* Launcher, int skillId,
                                      bool serverCall) {
    // Holds the unit until the call is over, in case what the state sets off drops the last other
    // reference.
    const auto keptAlive = shared_from_this();
    if (MayChange(stateType, serverCall)) parts->states.Add(stateType, time, Launcher, skillId);
}

void DamageCompent::RemoveSpecialState(emSpecialState stateType, bool serverCall) {
    const auto keptAlive = shared_from_this();
    if (MayChange(stateType, serverCall)) parts->states.End(stateType);
}

void DamageCompent::DoVoodoo(int ticks) {
    // The controller is asked only at the start and may refuse; a unit already in voodoo just has
    // its end moved.
    if (ticks < 1 || !Controller || (!voodooState.bInVoodoo && !Controller->Voodoo())) return;

    const float end = Engine::Time::Now() + SchoolTools::Int2Time(ticks);
    // The time is an end, not a length, and the later end wins: if it ends at 12, a new one that
    // would end at 11 leaves it at 12.
    voodooState = {true, voodooState.bInVoodoo ? std::max(voodooState.time, end) : end};
}

void DamageCompent::RemoveVoodoo() {
    // The flag is cleared before the call, so the controller is told once however often this runs.
    if (std::exchange(voodooState.bInVoodoo, false) && Controller) Controller->RemoveVoodoo();
}
} // namespace Game
