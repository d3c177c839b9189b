/*
 * Implements a mech that walks and plays skills, and a fixed turret, both on top of VehicleBase.
 * Movement and aim input store a direction and target rotations; Frame then moves and turns the
 * mech's body, while LateFrame turns the spine or the gun mount towards the aim. In the mech,
 * isSkill blocks walking, turning and normal fire from StartSkill until WaitForSkillEnd finds the
 * animator back in its stand state.
 */
#include "game/combat/machinery/Vehicles.h"
#include "core/events/GameEvent.h"
#include "engine/animation/Animator.h"
#include "engine/physics/CharacterMover.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/config/records/Units.h"
#include "game/config/settings/Localization.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/ui/dialogs/MessageBox.h"

using Engine::Rotation;
using Engine::Time;
using Engine::Vec3;

REGISTER(VehicleMech, VehicleJQT)

namespace {
constexpr int MechTemplateId = 1;
constexpr float MechBodyTurnRate = 11; // shares of the remaining angle in a second
constexpr float MechWaistTurnRate = 10;
constexpr float MechWalkAnimatorSpeed = 5;
constexpr float MechDownwardPush = 10;    // times its speed, to keep it on slopes
// This is compared with a squared distance, so the limit lies at about 3.9 m.
constexpr float HandAimSquareMetres = 15; // farther targets are aimed at from the gun hand
constexpr float SkillEndPollSeconds = 0.1f;
constexpr int FireWhileWalkingLayer = 1;

constexpr int TurretTemplateId = 3;
constexpr float LowAmmoShare = 0.1f;
constexpr float NoBulletNoticeSeconds = 2;

// Returns the degrees about the up axis from `aim` to the object's own facing.
float YawOff(const Engine::SceneObject& object, Rotation aim) { return object.Angles().y - aim.Angles().y; }

void Tell(std::string_view textKey) { Game::MessageBox::Simple(Game::Localization::Get(textKey)); }
} // namespace

// ---- The mech

VehicleMech::VehicleMech() {
    defoutTemplateID = MechTemplateId;
    vehicleType = emVehicleType::Humanoid;
}

void VehicleMech::InitSocket() {
    VehicleBase::InitSocket();
    fireTrans = FindBone("FX_R_Hand_Weapon");
    waistTransform = FindBone("Bip001 Spine");
    if (!waistTransform) return;

    // Both rotations start from the bone's own, so that the first turn begins where the bone
    // really points.
    attackRotateToDirection = waistTransform->Rotation();
    attackTargetRotation = attackRotateToDirection;
}

void VehicleMech::SetMoveDirection(Vec3 dir) {
    if (!isOnVehicle) return;
    VehicleBase::SetMoveDirection(dir);

    const bool hasInput = dir.SquaredLength() > MinInputSquared;
    if (hasInput) {
        // With the stick at 135 degrees from its facing, the mech turns to -45 degrees and walks
        // backwards. Only the facing is reversed; moveDirection below keeps the stick's direction.
        const float sense = Angle(Object()->Forward(), dir) <= 90 ? 1 : -1; // it walks backwards rather than turn round
        moveRotateToDirection = Rotation::Along(dir * sense);
        if (animator) animator->SetFloat("valX", sense);
    } else {
        // Taking the present facing as the goal stops a turn that is still under way.
        moveRotateToDirection = Object()->Rotation();
    }

    const bool walks = hasInput && IsCanMove();
    moveDirection = walks ? dir : Vec3{};
    if (animator) animator->SetFloat("speed", walks ? MechWalkAnimatorSpeed : 0);
}

void VehicleMech::Frame() {
    VehicleBase::Frame();
    if (!isInited) return;

    if (!isOnVehicle) isSprint = false; // an animation that is cut short never sends its end
    UpdateMove();
    // Each frame covers a share of the angle that is left, 11/60 or about 18% at 60 frames a
    // second, so the turn slows as it nears its goal.
    if (IsCanRotate())
        Object()->SetRotation(Slerp(Object()->Rotation(), moveRotateToDirection, Time::Delta() * MechBodyTurnRate));
}

void VehicleMech::UpdateMove() {
    // The push is scaled along with the walk: at a speed of 3 it is 30 downwards.
    const Vec3 walk = BulletMath::AtHeight(moveDirection.Normalized(), -MechDownwardPush) * MoveSpeed();
    const Vec3 velocity = isSprint ? Object()->Forward() * sprintSpeed : walk;
    if (characterController()) characterController()->Move(velocity * Time::Delta());

    // Layers count from 0, so layer 1 exists only if there are at least two.
    if (!animator || animator->LayerCount() <= FireWhileWalkingLayer) return;
    const bool firesWhileWalking = moveDirection != Vec3{} && IsInState("attack") && !isSkill;
    animator->SetLayerWeight(FireWhileWalkingLayer, firesWhileWalking ? 1 : 0);
}

void VehicleMech::LateFrame() {
    // Outside the attack state the spine is left to the animation. attackTargetRotation then keeps
    // its last value, and the next attack turns on from there.
    if (!waistTransform || !isOnVehicle || IsDead() || !IsInState("attack")) return;

    attackTargetRotation = Slerp(attackTargetRotation, attackRotateToDirection, Time::Delta() * MechWaistTurnRate);
    // The yaw goes into the bone's local x angle, measured from the body: a body at 90 degrees and
    // an aim at 30 give 60. Since the body's turn is taken out, the aim holds while the mech turns
    // beneath it.
    waistTransform->SetLocalAngles({YawOff(*Object(), attackTargetRotation), 0, 0});
}

// A target overrides `dir`. With neither a target nor a usable direction, the aim falls back to
// straight ahead.
void VehicleMech::StartAttackUpdateTarget(const ObjectRef& target, Vec3 dir) {
    if (target) {
        const bool isFar = (target->Position() - Object()->Position()).SquaredLength() >= HandAimSquareMetres;
        // Close to the mech, the hand's distance from its middle would swing the aim widely, so
        // the hand serves as origin only for far targets, and only while firing.
        const ObjectRef& origin = isFiring && isFar && fireTrans ? fireTrans : Object();
        dir = BulletMath::Horizontal(target->Position() - origin->Position()).Normalized();
    }
    attackRotateToDirection = dir.SquaredLength() > MinInputSquared ? Rotation::Along(dir) : Object()->Rotation();
}

void VehicleMech::SetAttackEnd(Vec3 dir) {
    VehicleBase::SetAttackEnd(dir);
    attackRotateToDirection = Object()->Rotation();
}

bool VehicleMech::CheckNormalAttackCanFire() const { return VehicleBase::CheckNormalAttackCanFire() && !isSkill; }

void VehicleMech::NotifyApplyUseVehicleSkill(const Arguments& arguments) {
    // A mech without a rider sends no answer at all, so one press of the button isn't answered by
    // each mech in the level.
    if (!isOnVehicle || arguments.size() < 3) return;

    const int skill = arguments[0].As<int>();
    const auto onScreen = arguments[2].As<Engine::Vec2>();
    const auto camera = Game::GameMode::instance ? Game::GameMode::instance->fightCamera : nullptr;
    // Without a camera the direction is zero, and StartSkill then keeps the present facing.
    const bool accepted = StartSkill(skill, camera ? camera->GetRealDirection(onScreen) : Vec3{});
    Game::GlobalEvent::DispatchLuaEvent(Game::eEventName::OnNotifyUseVehicleSkillRet, {accepted, skill});
}

bool VehicleMech::StartSkill(int skillID, Vec3 dir) {
    // The result is used as a position in the list, with a negative value for not found. It also
    // names the trigger below, so the order of Skills has to match the animator's triggers.
    const int index = vehicleBaseInfo() ? SchoolTools::IsIntArrContainsValue(vehicleBaseInfo()->Skills, skillID) : -1;
    if (isSkill || index < 0) return false;

    isSkill = true;
    currSkillId = skillID;
    if (dir != Vec3{}) {
        // The goal is set as well as the rotation; otherwise the mech would turn back to its old
        // goal once the skill ends.
        moveRotateToDirection = Rotation::Along(dir);
        Object()->SetRotation(moveRotateToDirection);
    }

    SetAnimatorTrigger(Engine::Text::Format("tSkill_{0}", index));
    Start(WaitForSkillEnd());
    return true;
}

Engine::Routine VehicleMech::WaitForSkillEnd() {
    // The wait comes before the first check, because the animator may still be in "stand" just
    // after the trigger was set. Without an animator the skill ends after this one wait.
    do co_await Engine::Seconds(SkillEndPollSeconds);
    while (animator && !IsInState("stand"));

    isSkill = false;
}

void VehicleMech::NotifyAnimatorCastSkill(const std::string& skillId) {
    // An id given by the event is stored, so later events without one cast it too.
    if (!skillId.empty()) currSkillId = SchoolTools::Str2IntDef0(skillId);
    CastSkill(currSkillId, Level());
}

// ---- The turret

VehicleJQT::VehicleJQT() {
    defoutTemplateID = TurretTemplateId;
    vehicleType = emVehicleType::Fixed;
}

void VehicleJQT::InitSocket() {
    VehicleBase::InitSocket();
    waistTransform = FindBone(waistTransformName);
    if (!waistTransform) return;

    // LateFrame writes all three angles but changes only x, so the authored y and z must be kept
    // here.
    eulerAngles = waistTransform->LocalAngles();
    attackRotateToDirection = waistTransform->Rotation();
    attackTargetRotation = attackRotateToDirection;
}

void VehicleJQT::LateFrame() {
    if (!waistTransform) return;

    const auto turnRate = static_cast<float>(vehicleBaseInfo()->Weapon1RotaSpeed);
    attackTargetRotation = Slerp(attackTargetRotation, attackRotateToDirection, Time::Delta() * turnRate);
    waistTransform->SetLocalAngles(
        {YawOff(*Object(), attackTargetRotation) + angleOffest, eulerAngles.y, eulerAngles.z});
}

bool VehicleJQT::SetAttackStart(Vec3 dir) {
    if (!VehicleBase::SetAttackStart(dir)) return false;

    // Holding the button on an empty turret repeats the notice about every 2 s. The attack still
    // counts as started.
    if (!HaveBullet() && Time::Now() - NOBulletElapesTime > NoBulletNoticeSeconds) ShowNoBullet();
    return true;
}

void VehicleJQT::OnShotFired() {
    // The flag is set only once the share is low, because && skips the exchange before that. With
    // 30 bullets, the shot that leaves 3 gives the notice, and no later shot repeats it.
    if (AmmoPre() <= LowAmmoShare && !std::exchange(bBulletHave10, true)) Tell("ui.UI_Fight.VehcileJQTBulletHave10");
}

void VehicleJQT::AmmoOver() {
    ShowNoBullet();

    const auto team = Game::Fight::GetLocalTeam();
    if (team && team->bAutoController && isOnVehicle) PutRiderOff();
}

void VehicleJQT::ShowNoBullet() {
    // AmmoOver comes through here too, so the notice for the last bullet also delays the next one
    // from SetAttackStart.
    NOBulletElapesTime = Time::Now();
    Tell("ui.UI_Fight.VehcileJQTNoBullet");
}
