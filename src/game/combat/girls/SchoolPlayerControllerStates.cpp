// What takes a girl out of her normal state: control states, transformations, vehicles and interactions; and her way
// back.
#include "core/events/GameEvent.h"
#include "core/events/Timer.h"
#include "engine/physics/CharacterMover.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "game/audio/PlayerAudioState.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/EvadeController.h"
#include "game/combat/girls/GirlStates.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/machinery/VehicleBase.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/config/FeatureManage.h"
#include "game/config/records/Features.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/online/royale/SchoolTriggerECGrass.h"
#include "game/online/units/DamageStatus.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;
using Online::FightConfig;

namespace {
// Without this wait RecoveryNormalState could see the old normal state and finish before the
// animation has begun.
constexpr float RecoveryDelaySeconds = 0.1f; // until the animator has left her last normal state

// This is a squared length, so 0.04 stands for a step of 0.2 units.
constexpr float MinSquaredChaosStep = 0.04f; // in a frame; with less she counts as stuck
constexpr float MaxChaosStuckSeconds = 0.5f;
constexpr int ChaosDirections = 8;

void SetFlag(const SchoolPlayerController& girl, std::string_view parameter, bool value) {
    if (const auto animator = girl.animator()) animator->SetBool(parameter, value);
}

// Without an animator the result is 0.
int PlayingState(const SchoolPlayerController& girl) {
    return girl.animator() ? girl.animator()->Current().nameHash : 0;
}

bool IsInNormalState(const SchoolPlayerController& girl) {
    const int state = PlayingState(girl);
    return state == GirlStates::Stand || state == GirlStates::Empty || state == GirlStates::Run;
}

// Gives her the weapon's animators back; a run goes on in step.
void RestoreAnimators(const SchoolPlayerController& girl) {
    SchoolPlayerCharacter& body = *girl.character;
    if (!body.CanChangeAnimator()) return;

    body.Model()->Send("UpdateAnimatorLayers"); // the old controller's last events
    // The state is read before the controller is replaced, because the share of the run already
    // played is needed to start the new one at the same point. From other states no share is
    // passed on.
    const StateInfo state = body.animator()->Current();
    body.ChangeHeadAnimatorController({},
                                      state.nameHash == GirlStates::Run ? std::optional(state.share) : std::nullopt);
    body.ChangeHairAnimatorController();
    body.ChangeCloakAnimatorController();
}

// The first girl who is free again leads in place of a leader who is not.
void RejoinSquad(SchoolPlayerController& girl, TeamFighting& team) {
    team.IsCastMovingSkill = false;
    // A change of leader needs a second living girl, and this girl must be alive and not lead
    // already.
    if (team.AliveGirlCount < 2 || girl.IsDead() || !team.leader || team.leader == girl.member) return;
    // A leader who can still be controlled keeps her place.
    if (team.leader->playerController->CanControllerPlayer()) return;

    team.leader = girl.member;
    // The others keep formation around the leader, so she herself must not; the centre is then
    // worked out again for her.
    girl.member->keepFormation = false;
    team.UpdateCenterPosition();
}

void HideInGrassAgain(SchoolPlayerController& girl) {
    // This concerns only girls of other squads on an online client. It runs after EndSkillState,
    // which may just have shown her weapon and model again.
    if (!FightConfig::isEC() || !FightConfig::IsOnlineClient() || !girl.IsInGrass || girl.InLocalTeam()) return;

    const auto local = TeamFighting::GetLocalTeam();
    if (local && local->leader && !local->leader->playerController->CanSee(girl))
        Online::SchoolTriggerECGrass::ChangePlayerRender(girl, /*canSee=*/false);
}

struct GetOffAnimation {
    std::string state;
    float seconds;
};

// Without a value there is no animation, and GetOffVehicle lets her off at once. A humanoid
// vehicle takes 2 seconds, or 1.5 if it is destroyed; a fixed one takes 1 second either way.
std::optional<GetOffAnimation> GetOffAnimationOf(const VehicleBase& vehicle) {
    if (vehicle.vehicleType == emVehicleType::Fixed) return GetOffAnimation{"mech_off", 1};
    if (vehicle.vehicleType != emVehicleType::Humanoid) return std::nullopt;
    return vehicle.IsDead() ? GetOffAnimation{"mech_die", 1.5f} : GetOffAnimation{"mech_off", 2};
}
} // namespace

// A girl accepts every state, also where the base ignores it for a stronger one.
bool SchoolPlayerController::Frozen() {
    if (!SchoolBaseController::Frozen()) return true;
    character->Frozen();
    HoldPose(isFrozen);
    return true;
}

// Works like Frozen, with its own flag. Where the base refuses the state, the result is still true
// but nothing about her changes.
bool SchoolPlayerController::Paralysis() {
    if (!SchoolBaseController::Paralysis()) return true;
    character->Paralysis();
    HoldPose(isParalysis);
    return true;
}

void SchoolPlayerController::RemoveFrozen() {
    if (!isFrozen) return;
    character->RemoveFrozen();
    ReleasePose(isFrozen);
}

void SchoolPlayerController::RemoveParalysis() {
    if (!isParalysis) return;
    character->RemoveParalysis();
    ReleasePose(isParalysis);
}

// A girl who is knocked flying stops in mid-air, and flies on afterwards.
void SchoolPlayerController::HoldPose(bool& stateFlag) {
    // ResetState must come first, because it sets the animator's speed back to 1 and would undo
    // the stop below. It is left out for a girl who is hurt, since it would end her flight.
    if (!isHurt) ResetState();
    stateFlag = true;
    SetAnimatorSpeed(0);
}

void SchoolPlayerController::ReleasePose(bool& stateFlag) {
    stateFlag = false;
    SetAnimatorSpeed(1);
    // A girl who is still hurt goes on with the animation that was stopped.
    if (!isHurt) character->PlayAnimation("stand");
    ResetMoveSkillState();
}

bool SchoolPlayerController::Stun() {
    if (!SchoolBaseController::Stun()) return true;

    character->Stun();
    // A girl in flight keeps her animation and gets only the flags. For the others ResetState
    // comes before "bHurt" is set, because it clears that parameter.
    if (!isHurt) {
        ResetState();
        character->PlayAnimation("stand");
    }
    isStun = true;
    SetFlag(*this, "bHurt", true);
    SetAnimatorSpeed(1);
    return true;
}

void SchoolPlayerController::RemoveStun() {
    SetFlag(*this, "bHurt", false);
    character->RemoveStun();
    isStun = false;
    ResetMoveSkillState();
}

bool SchoolPlayerController::Chaos() {
    if (!SchoolBaseController::Chaos()) return true;

    character->Chaos();
    // Unlike the other control states, this one also cuts a flight short. ResetState clears the
    // move direction and the speed, so DealChaos has to come after it.
    ResetState();
    character->PlayAnimation("stand");
    isChaos = true;
    SetFlag(*this, "bHurt", true);
    DealChaos();
    return true;
}

void SchoolPlayerController::RemoveChaos() {
    if (!isChaos) return;

    character->RemoveChaos();
    // Clearing the direction and the speed ends the stumbling that DealChaos began.
    moveDirection = {};
    if (animator()) animator()->SetFloat("speed", 0);
    SetFlag(*this, "bHurt", false);
    isChaos = false;
    ResetMoveSkillState();
}

void SchoolPlayerController::RemoveControlStates() {
    RemoveFrozen();
    RemoveParalysis();
    RemoveStun();
    RemoveChaos();
}

// Riding a vehicle or playing a QTE doesn't count here, while being revived or merged does.
bool SchoolPlayerController::isHardControl() const {
    return isHurt || isFrozen || isParalysis || isStun || isChaos || isRevive || isMerge;
}

// Sends her stumbling off to one side, along the first way that is free. Every peer draws the same numbers.
void SchoolPlayerController::DealChaos() {
    // The three draws are separate statements and come before any test of the surroundings. Their
    // number and order must not depend on what a peer sees, or the peers' random numbers would
    // drift apart.
    Online::Random& random = DamageCom()->random;
    const float amount = random.Range(45.0f, 65.0f);
    const float angle = random.Rand() <= 0.5f ? -amount : amount;
    const float reach = random.Range(1.0f, 1.6f);

    const Vec3 here = Object()->Position();
    for (int i = 0; i < ChaosDirections; ++i) {
        // Each try turns 45 degrees further and looks less far. With an angle of 50 and a reach of
        // 1.6, the first way is 50 degrees at 1.6, the second 95 degrees at 1.4 and the last 365
        // degrees at 0.2. If all are blocked, the move direction stays as it was.
        const float share = static_cast<float>(i) / ChaosDirections;
        const Vec3 way = Object()->Rotation() * Rotation::About(Vec3::Up, angle + 360 * share) * Vec3::Forward;
        if (Physics::Line(here, here + way * (reach * (1 - share)))) continue;

        moveDirection = way;
        Object()->SetForward(way);
        if (animator()) animator()->SetFloat("speed", MoveSpeed());
        return;
    }
}

void SchoolPlayerController::UpdateChaos() {
    // The exchange stores the new position and yields the old one, so the step covers the time
    // since the last call.
    const Vec3 step = Object()->Position() - std::exchange(lastChaosPosition, Object()->Position());
    if (step.SquaredLength() >= MinSquaredChaosStep) return;

    chaosTime += Time::Delta();
    // After more than half a second of short steps she is sent off in a newly drawn direction, and
    // the count starts again.
    if (chaosTime <= MaxChaosStuckSeconds) return;
    chaosTime = 0;
    DealChaos();
}

void SchoolPlayerController::ResetMoveSkillState() {
    RemoveStateSkillEffect(InvincibleSkillId);
    Invincible = false;
    if (const auto team = Team()) team->IsCastMovingSkill = false;
}

void SchoolPlayerController::GirlTransformers(int id, float seconds) {
    const auto look = FeatureManage::GetGirlTransformerById(id);
    if (!look) return;

    character->GirlTransformer(look->Face, look->Body, look->Hair);
    isTransformers = true;
    // A call left from an earlier transformation would end the new one too soon. With zero or
    // negative seconds no new call is made, and she stays transformed until something else ends
    // it.
    CancelCalls("GirlTransformersOver");
    if (seconds > 0) CallLater("GirlTransformersOver", seconds);
}

void SchoolPlayerController::GirlTransformersOver() {
    // The exchange makes a second call harmless, so ending by timer and ending by CallFriend don't
    // get in each other's way.
    if (!std::exchange(isTransformers, false)) return;
    CancelCalls("GirlTransformersOver");
    character->ChangePlayer(/*resetWeapon=*/false);
}

void SchoolPlayerController::OnMerge(bool merge) {
    // A dead girl can't begin a merge, but she can still be let out of one.
    if (isMerge == merge || (merge && IsDead())) return;
    isMerge = merge;
    hideAllEffect = merge;
    character->HideModel(merge);
}

void SchoolPlayerController::OpenTransparency() {
    for (const auto& renderer : Object()->AllBelow<SkinnedMeshRenderer>()) {
        for (const Ref<Material>& material : renderer->OwnMaterials()) {
            if (!material) continue;
            material->SetKeyword("Transparency_On", true);
            material->SetKeyword("Transparency_Off", false);
        }
    }
}

void SchoolPlayerController::NotifyAnimtorHitSelf(bool hide) { character->HidenSelf(hide); }

// Ends whatever she is doing at once, without waiting for an animation. The control flags for
// frozen, paralysis, stun and chaos are left alone; RemoveControlStates clears those. Callers set
// their own state afterwards, since this would wipe it.
void SchoolPlayerController::ResetState() {
    // A recovery still waiting would otherwise run its EndSkillState in the middle of whatever she
    // does next.
    Stop("RecoveryNormalState");
    EndCast();
    // This needs isTacticalSkill, which is cleared further down. A merged girl stays hidden,
    // because OnMerge hid her and will show her again.
    if (isTacticalSkill && member->JumpHide && !isMerge) character->HideModel(false);
    if (bGetOnVehicle && vehicleBase && vehicleBase->playerController == this) vehicleBase->PutRiderOff();
    // Finishes getting off if it is still under way, and does nothing if she isn't on a vehicle.
    NotifyGetOffAnimatorEnd();
    evadeController->evadeComHandler();
    if (character->CanChangeAnimator()) character->ChangeAnimators({});
    SetAnimatorSpeed(1);

    const auto weapon = CurrentWeapon();
    if (weapon) {
        weapon->SetLightning(false);
        weapon->RemoveStorageAllEffect();
    }
    character->SetMatRimEnhanceOff();
    character->HidenSelf(false);
    character->HidenWeapon(false);

    moveSeepRate = 1;
    moveDirection = {};
    isCanMove = isGJCanMove = isCanRotate = true;
    isSkill = isTacticalSkill = isTacticalKeepAutoTarget = false;
    isHurt = bQTE = false;

    SetLayerWeight(/*upperLayersOn=*/false);
    if (IsSpeedAnimator()) {
        animator()->SetFloat("speed", 0);
        for (const char* name : {"bRevive", "bPrepareFiring", "bAimFiring", "bFiring", "bHurt"})
            animator()->SetBool(name, false);
    }
    if (const auto item = CurrWeapon()) item->EndFire(this);
    if (weapon) weapon->ResetStatus();
}

// Starts the routine and returns at once; she is back to normal only some frames later.
void SchoolPlayerController::OnlineRecoveryNormalState() { Start("RecoveryNormalState"); }

Routine SchoolPlayerController::RecoveryNormalState() {
    co_await Seconds(RecoveryDelaySeconds);
    // The deadline keeps her from waiting forever for a normal state. Once it has passed, the
    // steps below run anyway.
    const float deadline = Time::Now() + Utils::MaxRecoveryNormalStateTime;
    while (!IsInNormalState(*this) && Time::Now() <= deadline) co_await EndOfFrame();

    RestoreAnimators(*this);
    EndSkillState();
    if (const auto team = Team()) RejoinSquad(*this, *team);
    if (FightConfig::IsServer())
        DamageCom()->damageStatus->DamageSpecialAni().UpdatePlayerState(Online::DamageStatusSpecialAni::State::None);
    HideInGrassAgain(*this);
}

void SchoolPlayerController::EndCast() {
    if (isFollowTarget) NotifyFollowTarget("0"); // the animation that began it may have been cut off
    if (std::exchange(Invincible, false)) RemoveStateSkillEffect(InvincibleSkillId);
    if (const auto& com = DamageCom()) com->bAniSuperArmor = com->bInSkillAnim = false;
    // The list is emptied as it is taken, so no timer is deleted twice.
    for (const std::uint32_t timer : std::exchange(castTimers, {})) Timer::Delete(timer);
}

// The gentler end of a skill: unlike ResetState it leaves vehicles, evading, firing and the
// animator's parameters alone. RecoveryNormalState calls it once the animation is over.
void SchoolPlayerController::EndSkillState() {
    EndCast();

    moveSeepRate = 1;
    fireRotateSpeed = 1;
    isCanMove = isCanRotate = true;
    isTacticalSkill = isTacticalKeepAutoTarget = false;
    isHurt = bQTE = false;

    character->HidenWeapon(false);
    // The golden light is switched off only if a skill was running; the exchange keeps a second
    // call from starting that routine again.
    if (std::exchange(isSkill, false)) Start(SetGoldenLight(false));
    if (tacticsSkillId == MoveSkillId && member->JumpHide) character->HideModel(false);
    if (isHideRender) character->HidenSelf(false);
}

bool SchoolPlayerController::GetOnVehicle(const Ref<VehicleBase>& vehicle) {
    if (!vehicle || !CanControllerPlayer()) return false;

    // If she is still getting off another vehicle, ResetState completes that and restores her
    // camp. Only then is the camp saved below, so the neutral one is never kept as her own.
    ResetState();
    vehicleBase = vehicle;
    bGetOnVehicle = true;
    lastCharacterCamp = CharacterCamp();
    SetCharacterCamp(ECharacterCamp::ECP_Neutrally); // so that nothing targets her
    // Her own mover stays off while she hangs on the seat, and NotifyGetOffAnimatorEnd turns it on
    // again.
    characterController()->SetEnabled(false);
    PlayAudioFormPlayer(emPlayerAudioState::GetOnVehicle, Object());

    Utils::SetParent(vehicle->seatTrans, Object(), /*bReset=*/true, /*bNotScale=*/true);
    // This must follow ResetState, which shows the weapon.
    character->HidenWeapon(true);
    character->ChangeHeadAnimatorController(vehicle->playerAnimPath);
    OnGetOnVehicle(vehicle);
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyOnVehicle, {true});
    return true;
}

bool SchoolPlayerController::GetOffVehicle() {
    if (!bGetOnVehicle || !vehicleBase) return false;
    // The animation is already playing, so a repeated request succeeds without starting it over.
    if (IsCallPending("NotifyGetOffAnimatorEnd")) return true;

    OnGetOffVehicle(vehicleBase);
    if (const auto animation = GetOffAnimationOf(*vehicleBase)) {
        character->PlayAnimation(animation->state);
        CallLater("NotifyGetOffAnimatorEnd", animation->seconds);
    } else {
        NotifyGetOffAnimatorEnd();
    }
    return true;
}

// She stands where her animation has carried her body.
void SchoolPlayerController::NotifyGetOffAnimatorEnd() {
    // Both the delayed call and ResetState lead here; the flag lets only the first one through,
    // and the pending call is then cancelled.
    if (!std::exchange(bGetOnVehicle, false)) return;
    CancelCalls("NotifyGetOffAnimatorEnd");

    const ObjectRef hips = Utils::SearchHierarchyForBone(character->Model(), "FX_body_middle");
    Vec3 place = (hips ? hips : Object())->Position();
    // The bone lies above the ground, so only its place on the plane is used and the height comes
    // from the vehicle. Without the bone her own position serves.
    place.y = (vehicleBase ? vehicleBase->Object() : Object())->Position().y;
    Object()->SetParent(nullptr);
    Object()->SetPosition(place);

    SetCharacterCamp(lastCharacterCamp);
    // The mover is turned on only after she has been detached and placed.
    characterController()->SetEnabled(true);
    character->ChangeHeadAnimatorController();
    character->HidenWeapon(false);
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyOnVehicle, {false});
}

bool SchoolPlayerController::NotifyPlayQTEStart() {
    if (!CanControllerPlayer()) return false;

    ResetState();
    character->HidenWeapon(true);
    // ResetState clears bQTE, so it is set afterwards. It stays set until EndSkillState or another
    // ResetState.
    bQTE = true;
    // The end of the last QTE left this parameter true, so it is cleared before the trigger starts
    // a new one.
    SetFlag(*this, "bHuDongEnd", false);
    if (animator()) animator()->SetTrigger("tHuDong");
    return true;
}

void SchoolPlayerController::NotifyPlayQTEEnd() {
    SetFlag(*this, "bHuDongEnd", true);
    OnlineRecoveryNormalState();
}
