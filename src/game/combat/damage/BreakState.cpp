/*
 * Moves a break gauge through its phases: open to damage, broken, refilling, protected.
 * BreakReduce lowers it and starts the break at 0; from there FixedUpdate runs the clock and hands
 * over to BeginRecovery and Refill. One clock, elapesTime, serves all the timed phases, so each
 * phase change has to reset it. Online clients neither lower the gauge nor step it here, and the
 * room server copies its changes into the unit's record through Report.
 */
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/records/Units.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelLog.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/units/DamageStatus.h"

REGISTER(Game::BreakState)

namespace Game {
namespace {
using Online::FightConfig;

constexpr float Slack = 0.001f; // of seconds and of gauge points, for the rounding of sums
} // namespace

BreakState::BreakState(DamageCompent& unit, int maxBreak, const MonsterTemplateInfo& timings)
    : maxBreak(maxBreak), currBreak(static_cast<float>(maxBreak)), unit(unit), pauseSeconds(timings.BreakPauseTime),
      recoverSeconds(timings.BreakRecoverTime), safeSeconds(timings.BreakSafeTime) {}

float BreakState::addBreakRate() const { return unit.addBreakRate; }

bool BreakState::BreakReduce(float value, DamageCompent* launcher, int sourceSkillID) {
    // Written as a negation, the test of `value` also turns NaN away.
    if (!launcher || !(value > 0) || maxBreak < 1 || isBreakPause || isBreakRecover || isSafe) return false;
    if (FightConfig::IsOnlineClient() || unit.IsDead() || unit.Invincible() || DamageCompent::PauseInvincible)
        return false;

    // The calls below may release the unit, which owns this gauge.
    const auto keptAlive = unit.shared_from_this();
    // A rate of 0.5 turns 40 points into 60; a rate of -1 or less turns them into 0, and the hit
    // still returns true.
    const float loss =
        unit.Parts().resistance.GetReduceBreakDamage(sourceSkillID, value) * std::max(1 + addBreakRate(), 0.0f);
    // A remainder within Slack becomes exactly 0, which the comparison that starts the break
    // relies on.
    currBreak = currBreak - loss > Slack ? currBreak - loss : 0;

    if (const auto statistics = DamageStatistic::Ins())
        statistics->OnTakeBreakDamage(launcher->Controller.Get(), SchoolTools::FloorToInt(loss));
    unit.Controller->OnBreakReduce();

    if (currBreak == 0) BreakDown(*launcher);
    Report();
    return true;
}

void BreakState::BreakDown(DamageCompent& launcher) {
    // The state is set before the controller is told, so its handler already sees a broken unit.
    isBreakPause = true;
    elapesTime = 0;
    lastbreaker = launcher.weak_from_this();

    if (const auto player = launcher.roomPlayer.lock()) LevelLog::OnBreakDown(player->index);
    if (unit.Controller) unit.Controller->OnBreakDown();
}

void BreakState::BreakRecoverByRate(float rate) {
    if (isBreakPause || FightConfig::IsOnlineClient()) return;

    const auto full = static_cast<float>(maxBreak);
    // A negative rate counts as 0. With a full gauge of 200, a rate of 0.25 adds 50 and stops at
    // 200.
    currBreak = std::min(currBreak + full * std::max(rate, 0.0f), full);
    Report();
}

void BreakState::FixedUpdate(float seconds) {
    if (FightConfig::IsOnlineClient() || !(isBreakPause || isBreakRecover || isSafe)) return;

    elapesTime += seconds;
    if (isBreakRecover)
        Refill();
    else if (isSafe)
        isSafe = elapesTime + Slack < safeSeconds;
    else if (elapesTime + Slack >= pauseSeconds)
        BeginRecovery();
}

void BreakState::BeginRecovery() {
    isBreakPause = false;
    isBreakRecover = true;
    elapesTime = 0;
    // Refilling at time 0 completes the gauge at once if the recovery has no length.
    Refill();

    if (unit.Controller) unit.Controller->OnBreakRecover();
    // The controller is tested again because the call before may have cleared it.
    if (unit.Controller) unit.Controller->OnBreadDownOver();
}

void BreakState::Refill() {
    const auto full = static_cast<float>(maxBreak);
    if (elapesTime + Slack < recoverSeconds) {
        // The larger value wins, so points from BreakRecoverByRate aren't lost: one second into
        // four, a gauge of 200 is due 50, but one that holds 80 keeps 80.
        currBreak = std::max(currBreak, full * elapesTime / recoverSeconds);
    } else {
        currBreak = full;
        isBreakRecover = false;
        isSafe = safeSeconds > 0;
        elapesTime = 0;
    }
    Report();
}

void BreakState::Report() const {
    if (FightConfig::IsServer() && unit.damageStatus)
        unit.damageStatus->GetStatusBreak().Update(currBreak, isBreakPause);
}
} // namespace Game
