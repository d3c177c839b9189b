/*
 * Manages a battle unit's body: its setup and removal, its simple shadow and its animator.
 * Controller and animator are looked up on first use and then kept. Animation calls share one
 * path: a helper decides whether this process may drive the animator, the call is applied, and on
 * the room server a monster's call is also recorded for the clients. DestroySelf takes the unit
 * apart in a fixed order, since the shadow and damage lists still need the controller's data.
 */
#include "game/combat/units/SchoolCharacterBase.h"
#include "core/events/GameEvent.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/Navigation.h"
#include "game/assets/AssetCache.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/skills/Tags.h"
#include "game/effects/GameQualityManager.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/effects/shadows/FastShadowManager.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/MultiGirlMissionManager.h"
#include "game/fight/monsters/Destructibles.h"
#include "game/online/FightConfig.h"
#include "game/online/units/DamageStatus.h"

using namespace Engine;
using namespace Game;
using Online::FightConfig;

template <class Reader>
void SchoolCharacterBase::DescribeMembers(Reader& d) {
    // PlayAnimation is listed apart because a member pointer carries no default arguments. The
    // values here repeat those in the header, and the two must stay equal.
    MEMBERS(SchoolCharacterBase, EmissiveParam, delayDestroy, DestroySelf, ResetColor, SetBool, SetInteger, SetFloat,
            SetTrigger, SetAnimtorSpeed, SwitchParent, EnableShadowSimple)
    d.Member("PlayAnimation", &SchoolCharacterBase::PlayAnimation, Defaults(0, 0.0f));
}

REGISTER(SchoolCharacterBase)

namespace {
constexpr Vec3 ParkingPlace{-10000, -10000, 0};
constexpr float MaxFlyAreaOffsetMetres = 1;
constexpr std::array ShadowSettings{eEventName::OnGameQulitySettingChanged_FastShadow,
                                    eEventName::OnGameQulitySettingChanged_Reflection};

// Returns the body's animator if this process may drive it.
Animator* DrivableAnimator(const SchoolCharacterBase& body) {
    // A unit without its combat component, such as a pooled one after Reset, is not animated.
    const auto& unit = body.Controller();
    if (!unit || !unit->HasDamageCom()) return nullptr;
    // On a client, monsters follow the server's record, so local calls are dropped unless
    // AnimByOnlineClient exempts the unit.
    if (FightConfig::IsOnlineClient() && !unit->AnimByOnlineClient && unit.As<SchoolAIController>()) return nullptr;
    return body.animator().Get();
}

// The same, if it also takes parameters now.
Animator* RunningAnimator(const SchoolCharacterBase& body) {
    Animator* animator = DrivableAnimator(body);
    return animator && animator->IsEnabled() && animator->Controller() ? animator : nullptr;
}

// Returns the record through which the room server's clients replay a monster's animation; null anywhere else.
Online::DamageStatusMosPosAndAnim* AnimationRecord(const SchoolCharacterBase& body) {
    const auto& unit = body.Controller();
    if (!FightConfig::IsServer() || !unit.As<SchoolAIController>()) return nullptr;
    // DamageCom is used unchecked: callers ask for the record only after DrivableAnimator has made
    // sure that it exists.
    return &unit->DamageCom()->damageStatus->DamageMosPosAndAnim();
}

bool HasState(const Animator& animator, const std::string& state) {
    const int hash = Animation::Hash(state);
    for (int layer = 0; layer < animator.LayerCount(); ++layer)
        if (animator.HasState(layer, hash)) return true;
    return false;
}
} // namespace

void SchoolCharacterBase::Created() {
    // Destroyed removes the same pairs; without that, a settings change would call a component
    // that is gone.
    for (const eEventName event : ShadowSettings)
        GlobalEvent::add(event, {this, &SchoolCharacterBase::EnableShadowSimpleEvent});
}

// SwitchParent returns the body to this parent when it is given null.
void SchoolCharacterBase::Started() { oriParent = Object()->Parent(); }

void SchoolCharacterBase::Frame() {
    if (!mcc.empty()) UpdateColorChanges();
    if (bShowLighting()) UpdateLighting();
}

void SchoolCharacterBase::PhysicsStep() { CheckLighting(); }

void SchoolCharacterBase::Destroyed() {
    for (const eEventName event : ShadowSettings)
        GlobalEvent::remove(event, {this, &SchoolCharacterBase::EnableShadowSimpleEvent});
}

const Ref<SchoolBaseController>& SchoolCharacterBase::Controller() const {
    // Only a successful lookup is kept. An early call that finds nothing is simply repeated next
    // time.
    if (!_controller) _controller = Object()->Get<SchoolBaseController>();
    return _controller;
}

void SchoolCharacterBase::Init() {
    if (Controller()->IsShowBlood) CreateHeadIcon();
    FastShadowManager::AddShadowSimple(*Controller());
}

void SchoolCharacterBase::PrepareDied(emAtcResult, emAttributeType, const OnTakeDamageInfo&, bool) {
    // The check for the end of a wave runs only in EST_SpawnAll, and only for units with an AI
    // controller.
    if (GameMode::CurrSpawnType != emEnemySpawnType::EST_SpawnAll) return;
    if (const auto monster = Controller().As<SchoolAIController>())
        MultiGirlMissionManager::Instance()->CheckCurrWaveEnd(monster->TemplateId, monster->BatchId);
}

void SchoolCharacterBase::DestroySelf() {
    // Copied, because Controller() returns a reference to a member, and the steps below clear the
    // body.
    const Ref<SchoolBaseController> unit = Controller();
    EnableShadowSimple(false);
    if (unit) FastShadowManager::DeleteShadowSimple(*unit);
    if (unit) DamageCompentList::Instance().Remove(unit->DamageCom()); // while it still has its models

    Clear();
    // Comes after the shadow and damage lists have let go of the unit, as both removals read from
    // it.
    if (unit) unit->Clear();

    const ObjectRef object = Object();
    // The reference is tested once more after Free, and the object is parked only if it is still
    // there.
    AssetCache::Free(object);
    if (object) object->SetLocalPosition(ParkingPlace);
}

void SchoolCharacterBase::OnTakeDamage(const OnTakeDamageInfo& info) {
    // Damage that a unit does to itself causes no flash.
    if (EmissiveParam.bShowDamageColor && info.Launcher != Controller()) SetEmissiveColor();
}

void SchoolCharacterBase::EnableShadowSimple(bool isEnable) {
    if (!Controller() || !Object()->Get<FastShadowComponent>()) return;

    if (isEnable)
        FastShadowManager::EnableShadowSimple(Controller()->Index());
    else
        FastShadowManager::DisEnableShadowSimple(Controller()->Index());
}

// The simple shadow stands in while there are neither real shadows nor reflections.
void SchoolCharacterBase::EnableShadowSimpleEvent(const Arguments&) {
    // Dead units and destructibles are left out, so a settings change cannot give a corpse its
    // shadow back.
    if (!Controller() || Controller()->IsDead() || dynamic_cast<SchoolDestructibleCharacter*>(this)) return;

    // A wanted shadow is switched on if registered and added if not; an unwanted one is deleted if
    // registered. When it is neither wanted nor registered, nothing happens.
    const bool isWanted = !GameQualityManager::_RealShadow && !GameQualityManager::_RealReflection;
    const bool isRegistered = FastShadowManager::Contain(Controller()->Index());
    if (isWanted && isRegistered)
        EnableShadowSimple(true);
    else if (isWanted)
        FastShadowManager::AddShadowSimple(*Controller());
    else if (isRegistered)
        FastShadowManager::DeleteShadowSimple(*Controller());
}

void SchoolCharacterBase::SwitchParent(const ObjectRef& parent) { Object()->SetParent(parent ? parent : oriParent); }

bool SchoolCharacterBase::IsFlyArea() const {
    const int area = Navigation::AreaOf(Tags::NavMeshAreaFlyMonster);
    // The area of the nearest point is a bit mask: area 3 is tested with 1 << 3 = 8. The test for
    // a negative index must come first, since shifting by a negative count is undefined.
    return area >= 0 && (Navigation::Nearest(Object()->Position(), MaxFlyAreaOffsetMetres).area & (1u << area)) != 0;
}

bool SchoolCharacterBase::IsBoss() const {
    // Null for units without an AI controller, which are therefore never bosses.
    const auto monster = Controller().As<SchoolAIController>();
    return monster && monster->charType == AIData::EAICharType::EACT_Boss;
}

const Ref<Animator>& SchoolCharacterBase::animator() const {
    if (_animator) return _animator;

    // The settings below are made once, when the animator is first found; a failed search is tried
    // again on the next call.
    _animator = FindAnimator();
    if (!_animator) return _animator;
    _animator->SetWarnings(false);
    if (FightConfig::IsServer()) _animator->cullingMode = CullingMode::AlwaysAnimate; // there is no camera
    return _animator;
}

Ref<Animator> SchoolCharacterBase::FindAnimator() const { return Object()->Below<Animator>(); }

void SchoolCharacterBase::PlayAnimation(const std::string& state, int layer, float normalizedTime) {
    Animator* animator = DrivableAnimator(*this);
    if (!animator) return;

    // Counts monsters' requests for states that no layer has. The request is still passed on and
    // recorded.
    if (GameMode::instance && !HasState(*animator, state) && Controller().As<SchoolAIController>())
        ++GameMode::instance->AnimFailCount;
    animator->Play(state, layer, normalizedTime);
    if (auto* record = AnimationRecord(*this)) record->UpdateAnim(state, layer, normalizedTime);
}

// This and the next three setters need an enabled animator with a controller. A value that is
// dropped here is not recorded either, so clients see only what the server applied.
void SchoolCharacterBase::SetBool(std::string_view name, bool value) {
    Animator* animator = RunningAnimator(*this);
    if (!animator) return;
    animator->SetBool(name, value);
    if (auto* record = AnimationRecord(*this)) record->UpdateBool(name, value);
}

void SchoolCharacterBase::SetInteger(std::string_view name, int value) {
    Animator* animator = RunningAnimator(*this);
    if (!animator) return;
    animator->SetInt(name, value);
    if (auto* record = AnimationRecord(*this)) record->UpdateInt(name, value);
}

void SchoolCharacterBase::SetFloat(std::string_view name, float value) {
    Animator* animator = RunningAnimator(*this);
    if (!animator) return;
    animator->SetFloat(name, value);
    if (auto* record = AnimationRecord(*this)) record->UpdateFloat(name, value);
}

void SchoolCharacterBase::SetTrigger(std::string_view name) {
    Animator* animator = RunningAnimator(*this);
    if (!animator) return;
    animator->SetTrigger(name);
    if (auto* record = AnimationRecord(*this)) record->UpdateTrigger(name);
}

void SchoolCharacterBase::SetAnimtorSpeed(float speed) {
    // Unlike the parameter setters, speed and PlayAnimation also go to a disabled animator.
    Animator* animator = DrivableAnimator(*this);
    if (!animator) return;
    animator->SetSpeed(speed);
    if (auto* record = AnimationRecord(*this)) record->UpdateSpeed(speed);
}

void SchoolCharacterBase::DisableAnimatorEffects(bool disable) {
    if (const auto handler = Object()->Below<AnimatorEventHandler>()) handler->SetIsDisableAnimatorEffects(disable);
}
