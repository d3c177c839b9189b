/*
 * Turns level scenery into units and casts skills on those who stand in its trigger volumes.
 * Gears, trigger units and machines subscribe to the start of the level, call InitMonster when it
 * comes and unsubscribe when destroyed; a machine may also be set up at its own start. Contact
 * callbacks keep lists of who is inside, and Frame removes those who vanished without a leaving
 * contact. A hit on a gear goes from its controller to its body, which then asks the controller
 * whether it is dead. The net has two drivers: a routine switches its phases, while Frame deals
 * the repeated hits and moves it.
 */
#include "game/combat/machinery/Gears.h"
#include "core/events/GameEvent.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"
#include "game/combat/damage/DamageTypes.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/effects/EffectPool.h"
#include "game/fight/level/GameMode.h"
#include "game/utils/RunState.h"

using Engine::Collider;
using Engine::Time;
using Game::GameMode;
using Game::GlobalEvent;

REGISTER(Game::SchoolGearBase, Game::SchoolAttackGearBase, Game::SchoolGearCharacter, Game::SchoolNpcTriggerBase,
         MachineBase, MechineElectricityNet)

namespace {
constexpr auto LevelStart = Game::eEventName::OnNotifyGameStart;
constexpr float NetHitIntervalSeconds = 0.1f;

// Units that die, are destroyed or are switched off inside a volume never report that they leave it.
bool IsGone(const Engine::Ref<SchoolBaseController>& unit) {
    return !unit || !unit->Object()->IsActive() || unit->IsDead();
}

Engine::Ref<SchoolBaseController> UnitOf(const Collider& collider) {
    return collider.Object()->Get<SchoolBaseController>();
}
} // namespace

namespace Game {
// ---- Gears

void SchoolGearBase::Created() {
    SchoolBaseController::Created();
    GlobalEvent::AddLuaEvent(LevelStart, {this, &SchoolGearBase::OnLevelPrepareStart});
}

void SchoolGearBase::Started() {
    // With a SchoolGearCharacter present, TemplateId is left to the set-up which that body makes
    // in its own Started.
    if (!Object()->Above<SchoolGearCharacter>()) TemplateId = defaultTemplateId;
}

void SchoolGearBase::Destroyed() {
    GlobalEvent::RemoveLuaEvent(LevelStart, {this, &SchoolGearBase::OnLevelPrepareStart});
    SchoolBaseController::Destroyed();
}

void SchoolGearBase::OnTakeDamage(OnTakeDamageInfo& info) {
    // The base class has to handle the hit first, because the body asks in its own OnTakeDamage
    // whether this unit is dead. Hits without damage or with the result Unvalid never reach the
    // body.
    SchoolBaseController::OnTakeDamage(info);
    if (info.Damage <= 0 || info.Result == emAtcResult::Unvalid) return;

    if (const auto gearBody = Object()->Above<SchoolCharacterBase>()) gearBody->OnTakeDamage(info);
}

void SchoolAttackGearBase::NotifyCastDamage(const UnitRef& unit) {
    if (unit && skillID > 0) CastSkill(skillID, Level(), unit);
}

void SchoolGearCharacter::Started() {
    pController = Object()->Above<SchoolGearBase>();
    // Template 0 counts as valid here; only negative values skip the call. This set-up is
    // provisional, as the gear calls InitMonster again at the start of the level, with its
    // defaultTemplateId and level 10.
    if (pController && templateId >= 0) pController->InitMonster(templateId, /*level=*/1);
}

void SchoolGearCharacter::OnTakeDamage(const OnTakeDamageInfo& info) {
    SchoolCharacterBase::OnTakeDamage(info);
    if (pController && pController->IsDead())
        PrepareDied(info.Result, info.attributeType, info, /*isDestroyImmediately=*/false);
}

void SchoolGearCharacter::PrepareDied(emAtcResult result, emAttributeType type, const OnTakeDamageInfo& info,
                                      bool isDestroyImmediately) {
    SchoolCharacterBase::PrepareDied(result, type, info, isDestroyImmediately);
    // Died follows at once and gets false whatever the caller passed; the argument goes to the
    // base class alone.
    Died(/*isDestroyImmediately=*/false);
}

// ---- Trigger units

void SchoolNpcTriggerBase::Created() {
    SchoolBaseController::Created();
    GlobalEvent::AddLuaEvent(LevelStart, {this, &SchoolNpcTriggerBase::OnLevelPrepareStart});
}

void SchoolNpcTriggerBase::Enabled() {
    // A unit that is switched on in the middle of a level has missed the start event, so it
    // catches up here.
    if (GameMode::IsBegin() && !GameMode::IsEnd()) OnLevelPrepareStart({});
}

void SchoolNpcTriggerBase::Disabled() {
    // The time of the last cast is kept, so a rest that has begun goes on while the unit is off.
    SchoolBaseController::Disabled();
    InTriggerGirls.clear(); // those who are still inside are listed again by their contacts
    ResetEffect();
}

void SchoolNpcTriggerBase::Destroyed() {
    GlobalEvent::RemoveLuaEvent(LevelStart, {this, &SchoolNpcTriggerBase::OnLevelPrepareStart});
    SchoolBaseController::Destroyed();
}

void SchoolNpcTriggerBase::OnLevelPrepareStart(const std::vector<Engine::Value>&) {
    // Both the start event and Enabled lead here, and only the first call may set the unit up.
    if (std::exchange(isInit, true)) return;

    if (Level < 1) Level = GameMode::MonLevel();
    InitMonster(defaultTemplateId, Level);
}

// Before the first cast there is no time to compare with, so the unit is ready. With a RestTime of
// 5, a cast at second 20 blocks further ones until second 25.
bool SchoolNpcTriggerBase::IsResting() const { return publicLasttime && Time::Now() - *publicLasttime < RestTime; }

// Runs for new and for lasting contacts alike, so a girl who enters during the rest is served as
// soon as it is over, without having to step out and in again.
void SchoolNpcTriggerBase::doTrigger(const Collider& other) {
    const UnitRef girl = other.Object()->Get<SchoolPlayerController>();
    if (girl && std::ranges::count(InTriggerGirls, girl) == 0) InTriggerGirls.push_back(girl);
    std::erase_if(InTriggerGirls, IsGone);
    if (IsResting() || InTriggerGirls.empty()) return;

    publicLasttime = Time::Now();
    bReset = false;
    // The loop runs over a copy, because a cast may lead to Disabled or ContactEnded, which change
    // InTriggerGirls.
    for (const UnitRef& target : Units(InTriggerGirls)) CastSkill(skillid, /*level=*/1, target, Object()->Position());

    if (EffectPath.empty() || !replace) return;
    // An effect left from the previous cast is used again, so repeated casts on girls who stay
    // inside don't pile up copies.
    if (!effect) effect = EffectPool::Spawn(EffectPath, replace->Position(), replace->Rotation());
    replace->SetActive(false);
}

void SchoolNpcTriggerBase::ContactEnded(Collider& other) { std::erase(InTriggerGirls, UnitOf(other)); }

void SchoolNpcTriggerBase::Frame() {
    if (effect && replace) {
        effect->SetPosition(replace->Position());
        effect->SetRotation(replace->Rotation());
    }

    std::erase_if(InTriggerGirls, IsGone);
    // The idle look returns only when the rest is over and the volume is empty. With a RestTime of
    // 5, a girl who leaves 2 s after the cast leaves the effect showing for another 3 s.
    if (!bReset && !IsResting() && InTriggerGirls.empty()) ResetEffect();
}

void SchoolNpcTriggerBase::ResetEffect() {
    bReset = true;
    if (replace) replace->SetActive(true);
    EffectPool::Free(std::exchange(effect, nullptr));
}
} // namespace Game

// ---- Machines

int MachineBase::Level() const { return _level >= 1 ? _level : GameMode::MonLevel(); }

void MachineBase::Started() {
    BindEvent(true);
    if (Game::RunState::isInited) Init();
}

void MachineBase::Init() {
    const int level = Level();
    // Works only when the level differs from that of the last set-up. A machine set up at level 1
    // is set up again if the fight then sets 3, but a start event with an unchanged level does
    // nothing.
    if (std::exchange(unitLevel, level) != level) InitMonster(defaultTemplateId, level);
}

void MachineBase::Destroyed() {
    BindEvent(false);
    SchoolBaseController::Destroyed();
}

void MachineBase::BindEvent(bool bind) {
    if (bind)
        GlobalEvent::AddLuaEvent(LevelStart, {this, &MachineBase::NotifyGameStart});
    else
        GlobalEvent::RemoveLuaEvent(LevelStart, {this, &MachineBase::NotifyGameStart});
}

void MachineBase::NotifyCastDamage(const UnitRef& target) {
    if (target && SkillId > 0) CastSkill(SkillId, Level(), target);
}

// ---- The electricity net

void MechineElectricityNet::Enabled() {
    if (StartDelayTime > 0)
        CallLater("StartPower", StartDelayTime);
    else
        StartPower();
}

void MechineElectricityNet::Disabled() {
    MachineBase::Disabled();
    StopEverything();
    // Off lies one past the last effect index, so it matches no effect: all of them are hidden and
    // both phase flags are cleared.
    EnterPhase(Off);
    bStart = false;
    enterEnemy.clear();
}

void MechineElectricityNet::StartPower() {
    // The order must match the enum Phase, since the position in this array becomes the index into
    // effects. Copies from an earlier power-on are kept, so switching the net on again adds no
    // more children.
    const std::array paths = {warningEffectPath, activeEffectPath, inactiveEffectPath};
    for (std::size_t phase = 0; phase < paths.size(); ++phase) {
        if (effects[phase] || paths[phase].empty()) continue;
        const auto prefab = Game::Assets::Load<Engine::SceneObject>(paths[phase], Game::Assets::Way::Temp10);
        if (prefab)
            effects[phase] = Engine::Scene::Copy(prefab, {Object(), Object()->Position(), Object()->Rotation()});
    }

    // A second call must not leave two phase loops running side by side.
    StopRoutines();
    if (activeTime > 0 && inactiveTime > 0) Start(RunPhases());

    travelled = 0;
    // moveSpeed may still be negative from an earlier way back; Move turns it round in its first
    // step, because travelled is 0.
    if (startPosition) Object()->SetPosition(startPosition->Position());
    bStart = true;
    bActive = true;
}

Engine::Routine MechineElectricityNet::RunPhases() {
    while (true) {
        EnterPhase(Warning);
        co_await Engine::Seconds(warningTime);
        EnterPhase(Active);
        co_await Engine::Seconds(activeTime);
        EnterPhase(Inactive);
        co_await Engine::Seconds(inactiveTime);
    }
}

void MechineElectricityNet::EnterPhase(Phase phase) {
    bActive = phase == Warning || phase == Active;
    bStartDamage = phase == Active;
    for (std::size_t shown = 0; shown < effects.size(); ++shown) {
        if (effects[shown]) effects[shown]->SetActive(shown == phase);
    }
}

void MechineElectricityNet::ContactBegan(Collider& other) {
    ContactLasts(other);
    // Whoever enters an active net is hit at once, without waiting for the next round of hits in
    // HurtUnitsInside.
    if (bStartDamage) NotifyCastDamage(UnitOf(other));
}

// Also finds the units that stood here before the net was enabled.
void MechineElectricityNet::ContactLasts(Collider& other) {
    if (UnitOf(other) && std::ranges::count(enterEnemy, Engine::Ref(other)) == 0) enterEnemy.push_back(other);
}

void MechineElectricityNet::ContactEnded(Collider& other) { std::erase(enterEnemy, Engine::Ref(other)); }

void MechineElectricityNet::Frame() {
    MachineBase::Frame();
    std::erase_if(enterEnemy, [](const auto& body) { return !body || !body->IsActive() || IsGone(UnitOf(*body)); });
    if (!bStart) return;

    if (bStartDamage) HurtUnitsInside();
    if (startPosition && endPosition) Move();
}

void MechineElectricityNet::HurtUnitsInside() {
    elapsTime += Time::Delta();
    // The time restarts from 0 after each round, so the real interval is a whole number of frames
    // longer than 0.1 s. With frames of 0.04 s, the hits come every third frame, 0.12 s apart.
    if (elapsTime <= NetHitIntervalSeconds) return;

    elapsTime = 0;
    for (std::size_t i = 0; i < enterEnemy.size(); ++i) { // a hit may switch the net off
        if (enterEnemy[i]) NotifyCastDamage(UnitOf(*enterEnemy[i]));
    }
}

void MechineElectricityNet::Move() {
    // The turn comes before the step, and the clamp below makes the net stop exactly on its end
    // point first. With a moveSpeed of 0.5 it reaches 1 after 2 s, then the sign flips and it
    // needs 2 s back to 0.
    if (moveSpeed > 0 ? travelled >= 1 : travelled <= 0) moveSpeed = -moveSpeed;
    travelled = Engine::Clamp01(travelled + moveSpeed * Time::Delta());
    Object()->SetPosition(Lerp(startPosition->Position(), endPosition->Position(), travelled));
}
