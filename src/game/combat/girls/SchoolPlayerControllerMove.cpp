// How a girl walks, turns, jumps, dashes and evades.
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/CharacterMover.h"
#include "game/audio/Audio.h"
#include "game/combat/damage/DamageTypes.h"
#include "game/combat/girls/EvadeController.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/machinery/VehicleBase.h"
#include "game/combat/units/UnitMath.h"
#include "game/config/FeatureManage.h"
#include "game/config/settings/Configure.h"
#include "game/fight/squad/MoveController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/fight/triggers/SchoolTriggerJump.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/maps/Map.h"
#include "game/net/ServerStatus.h"
#include "game/online/FightConfig.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/RunState.h"

using namespace Engine;
using namespace Game;
using Online::FightConfig;

namespace {
// Compared with squared lengths, so it cuts off an input shorter than 0.01.
constexpr float MinSquaredInput = 0.0001f;
// Also a square: she stops following at about 0.95 from the target.
constexpr float MinSquaredFollowDistance = 0.9f;
constexpr float RunningAnimationSpeed = 5; // the parameter "speed" while she walks
constexpr float GroundPush = -10;          // the height of every step's direction, which keeps her on the ground
constexpr float TurnRate = 11;             // shares of the remaining angle a second

constexpr int JumpSound = 8200;
constexpr const char* JumpAnimator = "Character/Player/AnimatorController/Player_Body/Body_Jump.controller";

constexpr float FallCheckPeriodSeconds = 0.5f;
constexpr float MaxDropMetres = 1; // below FallBackPoint

void SetSpeedOf(const Ref<Animator>& animator, float speed) {
    if (!animator) return;

    // An animator at speed 0 would keep its old pose until its next regular update. Updating by 0
    // seconds applies the change without moving the animation on.
    const bool wasStill = animator->Speed() <= 0;
    animator->SetSpeed(speed);
    if (wasStill) animator->Update(0); // so that the change shows in this frame
}

// Returns the direction in which a girl follows a target; zero once she is near it.
Vec3 FollowDirection(const SchoolPlayerController& girl) {
    const auto& target = girl.lastFindTargetTrans;
    if (!target || target->IsDead()) return {};

    const Vec3 way = target->Object()->Position() - girl.Object()->Position();
    return way.SquaredLength() > MinSquaredFollowDistance ? way.Normalized() : Vec3();
}
} // namespace

// moveSeepRate is the factor that a cast sets, for example 0.5 to halve her walk; it scales what
// the base class returns.
float SchoolPlayerController::MoveSpeed() const { return SchoolBaseController::MoveSpeed() * moveSeepRate; }

// Stores what UpdateMove() and UpdateRotation() carry out later. On a vehicle the input goes to
// the vehicle alone, and her own direction stays as it was.
void SchoolPlayerController::SetMoveDirection(Vec3 direction) {
    if (bGetOnVehicle && vehicleBase) {
        vehicleBase->SetMoveDirection(direction);
        return;
    }

    if (isChaos) return; // she keeps the way that the chaos has drawn

    const bool wantsToMove = isFollowTarget || direction.SquaredLength() > MinSquaredInput;
    // The wanted rotation is set even if IsCanMove() then refuses the step, so a girl who is held
    // in place can still turn. Without input it becomes her present rotation, which stops a turn
    // that is under way.
    moveRotateToDirection = wantsToMove ? Rotation::Along(direction) : Object()->Rotation();
    if (wantsToMove && IsCanMove())
        moveDirection = isFollowTarget ? FollowDirection(*this) : direction;
    else
        moveDirection = {};

    if (const auto body = animator()) body->SetFloat("speed", moveDirection != Vec3() ? RunningAnimationSpeed : 0);
}

// Takes the frame's step with the direction that SetMoveDirection() stored, or with the server's.
// While she jumps, walking is left out altogether.
void SchoolPlayerController::UpdateMove() {
    if (isJump) {
        if (FightConfig::IsOnlineClient()) UpdateJump(); // elsewhere the jump pad carries her
        return;
    }

    // A chaos outranks the server's direction.
    Vec3 direction = isServerMove && !isChaos ? serverMoveDir : moveDirection.Normalized();
    // Set after the normalizing, so that the push doesn't shorten the horizontal part. It is
    // scaled by the speed too: at a speed of 5 she is pressed down by 50 a second.
    direction.y = GroundPush;
    const Vec3 start = Object()->Position();
    characterController()->Move(direction * MoveSpeed() * Time::Delta() * teamAdditionSpeed * serverSpeed);
    // The weapon is told the distance between her two positions, not the one asked for, so pushing
    // against a wall counts only as far as she really got.
    if (const auto weapon = CurrWeapon()) weapon->Walk(Distance(Object()->Position(), start));
    if (isChaos) UpdateChaos();
}

// Three cases in order of rank: a skill that keeps its target, then firing, then walking. The
// first is handled before IsCanRotate(), so a skill's rotation lock doesn't stop her from
// following the target.
void SchoolPlayerController::UpdateRotation() {
    const auto turnTowards = [this](Rotation wanted) {
        // At 60 frames a second and a fireRotateSpeed of 1, a frame closes 11 / 60, or about 0.18,
        // of the angle that is left. The turn therefore starts fast and slows towards its end.
        Object()->SetRotation(Slerp(Object()->Rotation(), wanted, fireRotateSpeed * TurnRate * Time::Delta()));
    };

    if (isTacticalKeepAutoTarget) {
        if (const UnitRef target = AutoFindTarget({}, AutoAttackRadius(), AutoAttackAngle, /*bAutoAmin=*/true)) {
            // Refreshed in each frame that finds a target, because the animation casts the skill
            // later and NotifyAnimtorCastTacticsSkill() reads the position only then.
            tacticsSkillPos = target->Object()->Position();
            turnTowards(Rotation::Along(OnGround(*tacticsSkillPos - Object()->Position())));
            return;
        }
    }

    if (!IsCanRotate()) return;
    // Firing snaps to its direction at once, whereas walking turns gradually.
    if (isFireRotate && !ChangeBulletAnimateStart)
        Object()->SetRotation(attackRotateToDirection.OrIdentity());
    else
        turnTowards(moveRotateToDirection);
}

void SchoolPlayerController::UpdateAnimation() {
    const auto body = animator();
    if (!body || !body->Controller()) return;
    body->SetBool("bReturnToRank", returnToRank);
    body->SetBool("bMoveSkill", IsDashing());

    const bool isWalking = moveDirection.SquaredLength() > MinSquaredInput;
    // A standing girl without locomotion keeps the layer weights and blend values that she had.
    if (!isWalking && !character->HasLocomotion()) return;
    SetLayerWeight(isWalking && FeatureManage::Instance().GetAnimMixisLayer(body->Current().nameHash) != 0);

    // (1, 0) is straight ahead.
    Vec3 blend;
    // The turn from her facing to her way is applied to Right. Walking where she looks gives no
    // turn, so (1, 0); walking backwards gives (-1, 0); a sidestep ends up in valY. Standing
    // leaves both at zero.
    if (isWalking && character->HasLocomotion() && MoveSpeed() > 0)
        blend = (Rotation::Between(Object()->Forward(), OnGround(moveDirection)) * Vec3::Right).Normalized();
    body->SetFloat("valX", blend.x);
    body->SetFloat("valY", blend.z);
}

void SchoolPlayerController::SetLayerWeight(bool upperLayersOn) {
    const auto body = animator();
    // Starts at 1 because layer 0 is the base layer, which keeps its weight.
    for (int layer = 1; body && layer < body->LayerCount(); ++layer) body->SetLayerWeight(layer, upperLayersOn ? 1 : 0);
}

void SchoolPlayerController::SetAnimatorSpeed(float speed) {
    SetSpeedOf(animator(), speed);
    SetSpeedOf(hairAinmator(), speed);
}

bool SchoolPlayerController::IsSpeedAnimator() const {
    return animator() && animator()->Controller() && character->HasLocomotion();
}

// Moves through the character controller, as a walking step does, instead of setting the position.
// An evade or a tactical skill doesn't prevent it, but a lock does.
void SchoolPlayerController::MoveTo(Vec3 position) {
    if (HasSpecialState(emSpecialState::Lock)) return;
    if (!CanControllerPlayer(/*ignoreEvade=*/true, /*ignoreSkill=*/false, /*ignoreTacticalSkill=*/true)) return;

    SetStandTime(0);
    characterController()->Move(position - Object()->Position());
}

// Leaves moveRotateToDirection alone, so UpdateRotation() may turn her away again; Face() sets
// both.
void SchoolPlayerController::SetRotation(Rotation rotation) { Object()->SetRotation(rotation); }

// Turns her at once, and for good.
void SchoolPlayerController::Face(Rotation rotation) {
    // Without this, UpdateRotation() would turn her back to the old direction over the next
    // frames.
    moveRotateToDirection = rotation;
    Object()->SetRotation(rotation);
}

void SchoolPlayerController::NavMeshOb(bool isEnable) {
    if (navObstacle) navObstacle->SetEnabled(isEnable);
}

// "1" locks her; any other text, including one that is no number, frees her.
void SchoolPlayerController::NotifyLockMove(const std::string& text) { isCanMove = Text::Try<int>(text) != 1; }

void SchoolPlayerController::NotifyFollowTarget(const std::string& text) {
    isFollowTarget = Text::Try<int>(text) == 1;
    // Her own obstacle is off while she follows and on again afterwards.
    NavMeshOb(!isFollowTarget);
}

// Starts a flight that lasts the given seconds. If they are zero, negative or not a number, she is
// put at the end at once and no jump state begins.
void SchoolPlayerController::BeginJump(Vec3 endPos, float seconds, float gravity) {
    if (!(seconds > 0)) {
        Object()->SetPosition(endPos);
        return;
    }

    Audio::PlaySound(JumpSound);
    isJump = true;
    jump = {.velocity = SchoolTriggerJump::LaunchVelocity(Object()->Position(), endPos, seconds, gravity),
            .gravity = gravity,
            .duration = seconds};

    AddSkillState(JumpSkillId, 1);
    // The timer takes the state off after the flight's seconds on its own account, since
    // UpdateMove() calls UpdateJump(), and through it EndJump(), only on an online client.
    Timer::Add(seconds, {this, [this] { RemoveStateSkillEffect(JumpSkillId); }});
    character->HidenWeapon(true);
    character->ChangeHeadAnimatorController(JumpAnimator);
    character->PlayAnimation("jump_girl11_a");
}

// Integrates the flight frame by frame: gravity changes the velocity first, then the new velocity
// moves her.
void SchoolPlayerController::UpdateJump() {
    if (jump.duration <= 0) return;

    jump.elapsed += Time::Delta();
    jump.velocity.y += jump.gravity * Time::Delta();
    Object()->SetForward(OnGround(jump.velocity));
    characterController()->Move(jump.velocity * Time::Delta());
    // Time ends the jump, not contact with the ground, so duration has to match the one that the
    // launch velocity was computed for.
    if (jump.elapsed > jump.duration) EndJump();
}

// Undoes what BeginJump() switched on: the state, the head's animator and the hidden weapon.
void SchoolPlayerController::EndJump() {
    isJump = false;
    RemoveStateSkillEffect(JumpSkillId);
    character->ChangeHeadAnimatorController();
    character->HidenWeapon(false);
}

void SchoolPlayerController::DoCheckFallOff() {
    if (isJump || RunState::isAutoGirlTest || checkFallMode != CheckFallMode::ForPoint) return;

    // Set before the period is tested, so that CheckFallOffSetting() knows that this level has a
    // fall check even if none has been due yet.
    CheckedFall = true;
    if (Time::Real() - checkTime < FallCheckPeriodSeconds) return;
    checkTime = Time::Real();
    // With FallBackPoint at height 0, she is put back at -1.2 but not at -1. Only the height
    // counts, however far away she has walked.
    if (FallBackPoint.y - Object()->Position().y > MaxDropMetres) member->MoveTo(FallBackPoint);
}

// Warns testers that the level has no reference point for the fall check. It relies on
// CheckedFall, which DoCheckFallOff() sets, so it is of use only after that has had its chance to
// run.
void SchoolPlayerController::CheckFallOffSetting() {
    if (CheckedFall || FightConfig::IsServer() || !FightConfig::IsOpenGM) return;
    if (Map::type() != "Chapter" || !ServerStatus::IsTestServer()) return;
    if (std::ranges::count(Configure::Get("CheckFallOff", "IgnoreMap", std::vector<int>()), Map::id()) > 0) return;

    MessageBox::Dialog("异常掉落点检测", "当前关卡未配置掉落检测地参考点，请注意。", "知道了", {});
}

bool SchoolPlayerController::IsDashing() const { return moveController && moveController->IsMove(); }

void SchoolPlayerController::MoveSkill(const std::shared_ptr<MoveBaseInfo>& info, const UnitRef& target) {
    if (IsDead() || IsDashing()) return;

    moveController->StartMove(info, target);
    if (const auto team = Team(); team && team->IsCastMovingSkill) team->MoveSkill();
}

void SchoolPlayerController::EndMoveController() {
    if (IsDashing()) moveController->EndMove();
}

void SchoolPlayerController::EndEvadeAndDash() {
    evadeController->evadeComHandler();
    EndMoveController();
}

// An evade that is still running doesn't refuse the press. The reset has to come before
// onClickHandler(), because a reset also ends an evade and would cut the new one short.
bool SchoolPlayerController::EvadeHandler() {
    if (!CanControllerPlayer(/*ignoreEvade=*/true) || HasSpecialState(emSpecialState::Lock)) return false;

    ResetState();
    clickEvadeBtn = true;
    return evadeController->onClickHandler();
}

bool SchoolPlayerController::GetIsInEvadeState() const { return evadeController && evadeController->GetIsInEvade(); }

// More than a query: it uses up the press, ends an evade that may end, and stops her walking
// during one. GetIsInEvadeState() asks without changing anything.
bool SchoolPlayerController::GetIsInEvade() {
    // The first call after a press answers true whatever the evade controller says, so that the
    // press isn't also taken for something else.
    if (std::exchange(clickEvadeBtn, false)) return true;
    if (!GetIsInEvadeState()) return false;

    if (evadeController->GetIsCanEndEvade()) {
        evadeController->evadeComHandler();
        return false;
    }
    moveDirection = {};
    return true;
}
