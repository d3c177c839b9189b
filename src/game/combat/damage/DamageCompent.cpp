/*
 * Keeps a unit's hit points and runs its fixed step. SetCurrHitPoint does the clamping for heals,
 * revivals and the cap at the end of a step, while ServerHpSync writes the server's number as it
 * is. OnFixedUpdate sends a living unit through its buffs, states, auras and timers, and a dead
 * one through StepAtRest; the waiting casts run for both. On the room server the step ends by
 * writing the unit's records, which clients read back as position and direction.
 */
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/buffs/SpiritLink.h"
#include "game/combat/casts/SkillEnergyInfo.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/MagicDefine.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/online/FightConfig.h"
#include "game/online/units/DamageStatus.h"

REGISTER(Game::UnitStats, Game::DamageCompent)

namespace Game {
namespace {
using Online::FightConfig;

// Returns true if the unit is where the room server last said, rather than where its object is.
bool FollowsServer(const DamageCompent& unit) {
    return FightConfig::IsOnlineClient() && unit.damageStatus && !unit.IsDestructible();
}

// Rounds away from 0, so that a small unit gains or loses at least a point.
int PercentOf(int whole, int percent) {
    // One percent of 50 is 0.5 and becomes 1; minus one percent becomes -1. Double keeps the
    // product from overflowing.
    const double share = static_cast<double>(whole) * percent / 100;
    return percent > 0 ? Engine::Ceil(share) : Engine::Floor(share);
}

void CountStandTime(DamageCompent& unit, float seconds) {
    constexpr float SquaredMetresOfStanding = 1e-6f;

    const Engine::Vec3 position = unit.CurrPostion();
    const Engine::Vec3 shift = position - std::exchange(unit.Parts().lastPosition, position);
    // The limit is a squared length, so a shift below one millimetre in a step counts as standing.
    // Any larger one starts the time again from 0.
    unit.standTime = shift.SquaredLength() < SquaredMetresOfStanding ? unit.standTime + seconds : 0;
}

// A black hole renews nInBlackBullet in every frame in which the unit is inside.
void LeaveBlackHole(UnitStats& unit) {
    // With a count of 2, the first step only lowers it to 1 and the second reaches 0 and restores
    // the speed. A unit with no count keeps its rate untouched.
    if (unit.nInBlackBullet < 1 || --unit.nInBlackBullet > 0) return;
    unit.bbSpeedRate = 1;
}
} // namespace

DamageCompent::DamageCompent() : parts(std::make_unique<UnitParts>(*this)) {}

// It is defined here because the unique_ptr members need the complete types, which the header only
// declares.
DamageCompent::~DamageCompent() = default;

int DamageCompent::TeamId() const {
    const auto squad = team.lock();
    return squad ? squad->TeamId : 0;
}

bool DamageCompent::CanAutoAim() const { return Controller && Controller->CanAutoAim; }

float DamageCompent::CollideRadius() const { return Controller ? Controller->CollideRadius : 0; }

Engine::Ref<Engine::SceneObject> DamageCompent::TransController() const {
    return Controller ? Controller->Object() : nullptr;
}

Engine::Vec3 DamageCompent::CurrPostion() const {
    if (FollowsServer(*this)) return damageStatus->GetStatusPosition().position;
    return Controller ? Controller->Object()->Position() : Vec3{};
}

Engine::Vec3 DamageCompent::CurrForward() const {
    if (FollowsServer(*this)) return damageStatus->GetStatusRotation().rotation * Vec3::Forward;
    return Controller ? Controller->Object()->Forward() : Vec3::Forward;
}

int DamageCompent::MaxHitPoint() const {
    const double total =
        static_cast<double>(Engine::Round(static_cast<float>(BaseHitPoint) * HitPointRate)) + AddUltHitPoint;
    // Losing maximum hit points never kills.
    return std::max(Engine::Cut(total), hitPoint > 0 ? 1 : 0);
}

void DamageCompent::SetCurrHitPoint(int value) {
    if (value == hitPoint) return;
    if (FightConfig::IsOnlineClient() && Controller && Controller->InitComplete) return;

    const bool keepsLastPoint = hitPoint > 0 && Controller && !Controller->IsCanHitPointToZero;
    // MaxHitPoint returns at least 1 while hitPoint is above 0, so the lower bound can't pass the
    // upper one, which std::clamp requires.
    hitPoint = std::clamp(value, keepsLastPoint ? 1 : 0, MaxHitPoint());
}

// This skips the clamp and the client check of SetCurrHitPoint, since the number comes from the
// server.
void DamageCompent::ServerHpSync(int val) { hitPoint = val; }

int DamageCompent::currHpRate() const {
    const int maximum = MaxHitPoint();
    // The product needs 64 bits: three million points times 1000 don't fit into an int. Hit points
    // can stand above a maximum that has just dropped, hence the min. The result is cut, so 1 of
    // 2000 reads as 0 although the unit lives.
    return maximum > 0 ? static_cast<int>(std::int64_t{std::min(hitPoint, maximum)} * 1000 / maximum) : 0;
}

float DamageCompent::currHpRateF() const {
    const int maximum = MaxHitPoint();
    return maximum > 0 ? static_cast<float>(std::min(hitPoint, maximum)) / static_cast<float>(maximum) : 0;
}

bool DamageCompent::IsAlive() const {
    if (hitPoint < 1 || !Controller) return false;

    const PlayerFightingData* girl = PlayerController ? PlayerController->fightingData.get() : nullptr;
    return !girl || !girl->IsAssist || (girl->IsAssistBegin && !girl->IsAssistEnd);
}

void DamageCompent::AddHP(int nAdd, int skillId) {
    if (nAdd == 0 || !Controller) return;

    const auto keptAlive = shared_from_this();
    // This has to be read before the hit points change. At 900 of 1000, a heal of 150 finds 100
    // missing: 100 count as recovered and 50 are reported as overflow.
    const int missing = std::max(MaxHitPoint() - hitPoint, 0);
    SetCurrHitPoint(Engine::Cut(static_cast<double>(hitPoint) + nAdd));

    if (nAdd > 0 && PlayerController) LevelAchieve::OnRecoveredBloodCount(std::min(nAdd, missing));
    Controller->OnAddHP(nAdd, /*overflow=*/nAdd > missing ? nAdd - missing : 0, skillId);
}

void DamageCompent::AddHPByPer(int nAddPer, int skillId) {
    // A loss is taken from the larger of maximum and current points. With 1200 points over a
    // maximum of 1000, minus 100 percent takes 1200 and leaves nothing.
    AddHP(PercentOf(nAddPer < 0 ? std::max(MaxHitPoint(), hitPoint) : MaxHitPoint(), nAddPer), skillId);
}

void DamageCompent::Resurrection(int nHpPer) {
    if (!Controller) return;

    const auto keptAlive = shared_from_this();
    const int percent = std::clamp(nHpPer, 1, 100);
    // PercentOf rounds up, so even one percent of a small maximum gives a point. The hit points
    // are back before the controller hears of the revival.
    SetCurrHitPoint(PercentOf(MaxHitPoint(), percent));
    Controller->AddAmmo(static_cast<float>(percent) / 100);
    Controller->OnResurrection();
}

bool DamageCompent::Invincible() const { return nInvincible != 0 || numShield > 0; }

float DamageCompent::CostomSpeedReduce(float speed) const {
    using enum emSpecialState;
    // Any one of these states stops the unit completely, whatever its rates are.
    for (const emSpecialState state : {Frozen, Paralysis, Stun, Lock})
        if (HasSpecialState(state)) return 0;

    // The rates multiply: 6 m/s at 1.2, halved by a black hole, gives 3.6. A speed rate below 0
    // counts as 0, so that the unit doesn't move backwards.
    speed = speed * std::max(SeepRate, 0.0f) * bbSpeedRate * wpnSeepRate;
    return HasSpecialState(Slow) ? speed * DamageConfig::Instance->SlowMoveRate : speed;
}

void DamageCompent::OnFixedUpdate() {
    // Buffs, damage over time and casts can make others let go of this unit in the middle of its
    // step.
    const auto keptAlive = shared_from_this();
    if (!PauseInvincible) {
        if (IsAlive()) {
            StepLiving(Engine::Time::StepLength());
        } else {
            StepAtRest();
            parts->dots.Clear();
            parts->states.EndAll();
        }

        // This stands outside the branch, so sub-skills and bombs that wait still come due after
        // the unit has died.
        parts->caster.Step();
        // Buffs that ended in this step may have lowered the maximum below the current points.
        if (hitPoint > MaxHitPoint()) SetCurrHitPoint(MaxHitPoint());
    }

    // The records are written even while PauseInvincible holds the rest of the step.
    if (FightConfig::IsServer()) OnOnlineFixedUpdate();
}

void DamageCompent::StepLiving(float seconds) {
    CountStandTime(*this, seconds);
    LeaveBlackHole(*this);
    if (voodooState.bInVoodoo && Engine::Time::Now() >= voodooState.time) RemoveVoodoo();

    parts->buffs.Step();
    parts->dots.Step();
    // The buffs or the damage over time may just have killed the unit. Without this stop, its
    // regeneration and automatic skills would still act in the same step.
    if (IsDead()) return;

    parts->states.Step(seconds);
    parts->auras.Step();
    parts->regeneration.Step();
    parts->autoSkills.Step();
    if (breakState) breakState->FixedUpdate(seconds);
    if (skillEnergyInfo && !GameMode::Pause()) skillEnergyInfo->TimeCharge(seconds);
    parts->resistance.FixedUpdate(seconds);
}

void DamageCompent::OnAdd() { SetHasLeft(false); }

void DamageCompent::OnRemove() {
    LeaveSpiritLink();
    SetHasLeft(true);
}

void DamageCompent::SetHasLeft(bool hasLeft) {
    // Adding or removing the unit twice changes nothing the second time. The flag is stored before
    // the refreshes, which then work with the new state.
    if (std::exchange(parts->hasLeft, hasLeft) == hasLeft) return;

    const auto keptAlive = shared_from_this();
    parts->buffs.Refresh();
    parts->items.Refresh();
}

void DamageCompent::StepAtRest() {
    // The test is repeated because StepAtRest can also be called on its own, outside
    // OnFixedUpdate.
    if (PauseInvincible) return;

    const auto keptAlive = shared_from_this();
    parts->buffs.Step();
    parts->buffs.RemoveAllWith(magic_GirlMerge); // she can't carry the others now
}

void DamageCompent::LeaveSpiritLink() {
    // The id is replaced by -1 before Leave runs, so a nested call finds no link and returns.
    if (SpiritLinkSkillId != -1) SpiritLinkMgr::Leave(std::exchange(SpiritLinkSkillId, -1), *this);
}

void DamageCompent::OnOnlineFixedUpdate() {
    if (!damageStatus) return;

    SyncPosition();
    damageStatus->GetStatusHp().Update(hitPoint);
    // A unit without a gauge is recorded as 0 and not broken.
    damageStatus->GetStatusBreak().Update(breakState ? breakState->currBreak : 0,
                                          breakState && breakState->isBreakPause);
    damageStatus->GetStatusRandom().Update(random.offset);

    // Every state is written, active or not, so that the end of one reaches the record too.
    for (int index = 0; index < SpecialStateCount; ++index) {
        const auto type = static_cast<emSpecialState>(index);
        const KNpcSpecialState& state = GetSpecialState(type);
        damageStatus->DamageSpecialState().Update(type, state.RestFrame, state.skillId, state.launcherId);
    }
}

void DamageCompent::SyncPosition() {
    if (!damageStatus || !Controller) return;

    // The object is read directly, since the record that CurrPostion may return is what gets
    // written here.
    const Engine::SceneObject& object = *Controller->Object();
    damageStatus->GetStatusPosition().Update(object.Position());
    damageStatus->GetStatusRotation().TryUpdate(object.Rotation());
    damageStatus->DamageMosPosAndAnim().UpdatePos(object.Position(), object.Forward());
}
} // namespace Game
