/*
 * Runs a vehicle that a girl can board, from loading its model to its death. Init sets it up once,
 * when the game has begun. A ride goes through two flags: isOnVehicling marks it occupied as soon
 * as she is accepted, and isOnVehicle lets her input through once the boarding animation is over.
 * Input only sets the aim and animator flags; the routine FireLoop polls the animator and casts
 * the weapon skills. Every end of a ride passes through EndRide, whether she asks for it, the
 * vehicle dies or it is switched off.
 */
#include "game/combat/machinery/VehicleBase.h"
#include "core/events/GameEvent.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/CharacterMover.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/config/records/Units.h"
#include "game/config/settings/Localization.h"
#include "game/fight/level/GameMode.h"
#include "game/hud/modes/UI_FightVehicle.h"
#include "game/online/FightConfig.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/ui/widgets/input/EventAdapters.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using Engine::Ref;
using Engine::Time;
using Engine::Vec3;
using Game::AssetCache;
using Game::eEventName;
using Game::GameMode;
using Game::UI_FightVehicle;
using Game::Utils;

REGISTER(VehicleCharacter, VehicleBase)

namespace {
constexpr float PassiveSkillIntervalSeconds = 0.3f;
constexpr float FallMetresPerSecond = 5;
constexpr float GetOffClearanceMetres = 0.2f; // above the boarding point
constexpr float AutoAimInputSquared = 0.5f;   // with shorter input the rider picks the target

// Returns a pooled instance that hangs below `parent` with its pose, or null.
Ref<Engine::SceneObject> AttachInstance(const std::string& path, Game::AssetType type,
                                        const Ref<Engine::SceneObject>& parent) {
    const auto instance =
        path.empty() ? nullptr : AssetCache::Alloc(path, type, parent->Position(), parent->Rotation());
    if (instance) Utils::SetParent(parent, instance, /*bReset=*/true, /*bNotScale=*/true);
    return instance;
}
} // namespace

void VehicleCharacter::BuildCharacterMaterials() {
    if (Online::FightConfig::IsServer()) return;

    // The lists are built afresh, since this runs again when a model has been loaded or the layer
    // is set.
    matInfos.clear();
    renderers = Object()->AllBelow<Engine::SkinnedMeshRenderer>();
    for (const auto& renderer : renderers) MatInfo::AppendSlots(renderer, matInfos);
    SchoolCharacterBase::BuildCharacterMaterials();
}

void VehicleCharacter::SetSkinnedMeshRendererLayer() {
    for (const auto& renderer : Object()->AllBelow<Engine::SkinnedMeshRenderer>())
        renderer->Object()->SetLayer(Game::Layers::Pawn);
    BuildCharacterMaterials();
}

// ---- Set-up

void VehicleBase::BindEvents(bool bind) {
    // One list of handlers serves both directions, so whatever is added on enabling is removed on
    // disabling.
    const auto apply = bind ? &Game::GlobalEvent::AddLuaEvent : &Game::GlobalEvent::RemoveLuaEvent;
    apply(eEventName::OnNotifyGameStart, {this, &VehicleBase::NotifyGameStart});
    apply(eEventName::OnNotifyGameEnd, {this, &VehicleBase::NotifyGameEnd});
    apply(eEventName::OnNotifyApplyUseVehicleSkill, {this, &VehicleBase::NotifyApplyUseVehicleSkill});
}

void VehicleBase::Enabled() {
    BindEvents(true);
    if (isInited) Start(FireLoop()); // switching off has ended it
}

void VehicleBase::Disabled() {
    BindEvents(false);
    SetRiderDown();
    SchoolBaseController::Disabled();
}

void VehicleBase::Started() {
    if (GameMode::IsBegin()) Init(); // before, the level's strength isn't known
    moveRotateToDirection = Object()->Rotation();
    if (cameraPos) cameraPoint = cameraPos->LocalPosition();
}

const std::shared_ptr<VehicleTemplateInfo>& VehicleBase::vehicleBaseInfo() {
    // The row is kept after the first success, so a later change of TemplateId has no effect. A
    // failed look-up is tried again at the next call.
    if (!_vehicleBaseInfo)
        _vehicleBaseInfo = NpcDataMgr::Loaded().GetVehicleTemplateInfo(TemplateId >= 1 ? TemplateId : defoutTemplateID);
    return _vehicleBaseInfo;
}

int VehicleBase::Level() const { return _level >= 1 ? _level : GameMode::MonLevel(); }

void VehicleBase::Init() {
    // Both Started and the game start event may lead here. The flag is set at once, so a second
    // call can't load another model or start a second FireLoop.
    if (std::exchange(isInited, true) || !vehicleBaseInfo()) return;

    InitVehicle(_vehicleBaseInfo->ID, Level());
    LoadModel();
    isUpdateHp = true;
    magazine = VehicleMagazine(*_vehicleBaseInfo, Level());
    // This has to follow LoadModel, as it does nothing without an animator.
    SetAnimatorBool("haveBullet", true);
    Start(FireLoop());
}

void VehicleBase::LoadModel() {
    const ObjectRef model = AttachInstance(vehiclePath, Game::AssetType::Vehicle, Object());
    // Without a model there is no animator from here, so IsInState stays false and FireLoop
    // doesn't shoot.
    if (!model) return;

    animator = model->Get<Engine::Animator>();
    Utils::setLayer(Object(), Game::Layers::Pawn, /*ignoreLayer=*/Game::Layers::Effect);
    if (baseCharacter()) baseCharacter()->BuildCharacterMaterials();

    DicSpawnBulletPoint.clear();
    for (int i = 0; i < std::ssize(fireSocketNames); ++i) DicSpawnBulletPoint[i] = FindBone(fireSocketNames[i]);
    // InitSocket finds the boarding point that InitBoardingPoint then needs.
    InitSocket();
    InitBoardingPoint();
}

void VehicleBase::InitSocket() {
    seatTrans = FindBone(seatSocketName);
    getOffSeatTrans = FindBone(getOnSeatSocketName);
}

void VehicleBase::InitBoardingPoint() {
    if (!getOffSeatTrans) return;

    if (const auto trigger = getOffSeatTrans->Get<Game::ColliderTrigger>()) {
        trigger->onEnter.Add({this, &VehicleBase::OnBoardingPointEnter});
        trigger->onStay.Add({this, &VehicleBase::OnBoardingPointStay});
        trigger->onExit.Add({this, &VehicleBase::OnBoardingPointExit});
    }
    AttachInstance(ridePath, Game::AssetType::Effect, getOffSeatTrans);
}

VehicleBase::ObjectRef VehicleBase::FindBone(std::string_view name) const {
    return Utils::SearchHierarchyForBone(Object(), name);
}

// ---- Getting on and off

void VehicleBase::OnBoardingPointEnter(const Ref<Engine::Collider>& other) {
    const auto girl = other->Object()->Get<SchoolPlayerController>();
    if (!girl || isOnVehicling || IsDead()) return;

    // A girl who comes later replaces one who stands here but hasn't boarded.
    playerController = girl;
    isUpdateHp = true;
    UI_FightVehicle::ShowOn(this);
}

// Finds a girl who came while the vehicle was occupied, such as the one who has just got off, or while a comic had
// replaced the fight screen.
void VehicleBase::OnBoardingPointStay(const Ref<Engine::Collider>& other) {
    if (!playerController || UI_FightVehicle::HasNoVehicle()) OnBoardingPointEnter(other);
}

void VehicleBase::OnBoardingPointExit(const Ref<Engine::Collider>& other) {
    // Only the noted girl's leaving counts. During a ride she is the rider, and must stay noted
    // even if she is carried out of the trigger.
    if (!playerController || playerController->Object() != other->Object() || isOnVehicling) return;

    UI_FightVehicle::HideAll();
    playerController = nullptr;
}

bool VehicleBase::GetOnVehicle() {
    // The girl is asked last, so she starts to board only if the vehicle can take her.
    if (IsDead() || isOnVehicling || !playerController || !playerController->GetOnVehicle(this)) return false;

    isOnVehicling = true;
    if (getOffSeatTrans) getOffSeatTrans->SetActive(false);
    SetAnimatorTrigger("tGetOn");
    Start(WaitForBoarding());

    UI_FightVehicle::ShowOff();
    MoveCamera(/*toVehicle=*/true);
    return true;
}

Engine::Routine VehicleBase::WaitForBoarding() {
    // Waits before the first test, to give the animator a frame to react to "tGetOn". Without an
    // animator, boarding ends after that one frame.
    do co_await Engine::EndOfFrame();
    while (playerController && animator && !IsInState("stand"));
    if (!playerController) co_return; // she has been put off meanwhile

    // The vehicle takes the rider's side only now; EndRide makes it neutral again.
    SetCharacterCamp(playerController->lastCharacterCamp);
    isOnVehicle = true;
}

bool VehicleBase::GetOffVehicle() {
    // OnDeath has already put the rider off, so there is nothing left to refuse.
    if (IsDead()) return true;
    if (!isOnVehicle) return false;
    if (!CheckCanGetOffPoint()) {
        Game::MessageBox::Simple(Game::Localization::Get("ui.UI_Fight.GetOffVehicleFail"));
        return false;
    }
    // Her consent comes before any change here, so a refusal leaves the ride as it was.
    if (!playerController || !playerController->GetOffVehicle()) return false;

    EndRide();
    UI_FightVehicle::ShowOn(this);
    return true;
}

void VehicleBase::PutRiderOff() {
    if (!isOnVehicling || !playerController) return;

    playerController->GetOffVehicle();
    EndRide();
    UI_FightVehicle::HideAll();
    UI_FightVehicle::OnGetOff();
}

// She sits below the vehicle's object, and would vanish with it. Her animation has no time to play.
void VehicleBase::SetRiderDown() {
    PutRiderOff();
    // This also finds a girl whose get-off animation is still playing, whom playerController no
    // longer names.
    for (const auto& girl : Object()->AllBelow<SchoolPlayerController>(Engine::Include::Inactive)) {
        girl->NotifyGetOffAnimatorEnd();
        if (getOffSeatTrans) girl->Object()->SetPosition(getOffSeatTrans->Position());
    }
    // WaitForLeaving can't be relied on when the vehicle is being switched off. If the flag stayed
    // set, nobody could board after it is switched on again.
    isOnVehicling = false;
}

void VehicleBase::EndRide() {
    SetMoveDirection({});
    // This must come before playerController is cleared, because it resets the rider's "bFiring"
    // through it.
    SetAttackEnd({});
    playerController = nullptr;
    isOnVehicle = false;
    MoveCamera(/*toVehicle=*/false);
    // A wreck skips the rest: its boarding point stays off, and it doesn't turn neutral.
    if (IsDead()) return;

    SetCharacterCamp(ECharacterCamp::ECP_Neutrally);
    if (baseCharacter()) baseCharacter()->ResetColor();
    if (navMeshObstacle) navMeshObstacle->SetEnabled(true);
    if (getOffSeatTrans) getOffSeatTrans->SetActive(true);
    if (animator) animator->SetSpeed(1);
    SetAnimatorTrigger("tGetOff");
    if (IsActive() && !IsPendingDestroy()) Start(WaitForLeaving());
}

Engine::Routine VehicleBase::WaitForLeaving() {
    // The vehicle stays occupied until the current animation has played to its end, which keeps
    // the next girl from boarding too early.
    do co_await Engine::EndOfFrame();
    while (animator && animator->Current().share < 1);

    isOnVehicling = false;
}

bool VehicleBase::CheckCanGetOffPoint() const {
    if (!seatTrans || !getOffSeatTrans) return true;

    const Vec3 exit = getOffSeatTrans->Position() + Vec3::Up * GetOffClearanceMetres;
    // The vehicle itself is on the Pawn layer and would otherwise block its own line. Ending the
    // line a little above the boarding point keeps the ground there from counting.
    const int obstacles = ~(Game::LayerMasks::Monster | Game::LayerMasks::Pawn);
    return !Engine::Physics::Line(seatTrans->Position(), exit, obstacles, Engine::Triggers::Skip);
}

void VehicleBase::MoveCamera(bool toVehicle) const {
    const auto camera = GameMode::instance ? GameMode::instance->fightCamera : nullptr;
    if (!camera) return;

    // Set even without a camera point, and cleared at the end of each ride.
    camera->notUpdateCameraPos = toVehicle && notUpdateCameraPos;
    if (!cameraPos) return;

    constexpr float normalFieldOfView = 0;
    const Engine::Curve progress{{{0, 0}, {cameraMoveTime, 1}}};
    if (toVehicle)
        camera->MoveToCamera(cameraPos, progress, normalFieldOfView);
    else
        camera->MoveBackCamera(progress, normalFieldOfView);
}

// ---- Input

void VehicleBase::SetMoveDirection(Vec3 dir) {
    if (!isOnVehicle || dir.SquaredLength() <= MinInputSquared) return;

    // Time adds up only in calls with input. At 0.04 s a call, the seventh reaches 0.28 s and the
    // eighth, at 0.32 s, casts the passive skills; the surplus is dropped.
    PassiveSkillElapesTime += Time::Delta();
    if (PassiveSkillElapesTime <= PassiveSkillIntervalSeconds) return;
    PassiveSkillElapesTime = 0;
    CastAll(_vehicleBaseInfo->PassiveSkill);
}

bool VehicleBase::SetAttackStart(Vec3 dir) {
    if (!playerController || !isOnVehicle) return false;

    // The limit is a squared length, so it lies at about 0.71. Input of (0.6, 0, 0.3) gives 0.45
    // and leaves the choice to the rider; (0.6, 0, 0.5) gives 0.61 and doesn't.
    const bool aimsItself = dir.SquaredLength() < AutoAimInputSquared;
    const UnitRef target = playerController->AutoFindTarget(dir, AutoAttackRadius, AutoAttackAngle, aimsItself);
    StartAttackUpdateTarget(target ? target->Object() : nullptr, dir);

    SetAnimatorBool("bFiring", true);
    // Holding the fire button keeps the magazine from resting; SetAttackEnd lets it recover.
    SetReduceAmmo(false);
    playerController->character->SetBool("bFiring", true);
    playerController->character->SetBool("haveBullet", HaveBullet());
    return true;
}

void VehicleBase::SetAttackEnd(Vec3 dir) {
    SetAnimatorBool("bFiring", false);
    SetReduceAmmo(true);
    if (playerController) playerController->character->SetBool("bFiring", false);
}

void VehicleBase::StartAttackUpdateTarget(const ObjectRef& target, Vec3 dir) {
    if (AimAt(target, dir)) return;
    // With neither target nor input the weapon points ahead: along the body if it stands, or else
    // to where the body is turning.
    attackRotateToDirection = moveDirection == Vec3{} ? Object()->Rotation() : moveRotateToDirection;
}

bool VehicleBase::AimAt(const ObjectRef& target, Vec3 dir) {
    // A target overrides the input. Height is left out, so the weapon doesn't tilt towards a
    // higher or lower one.
    if (target) dir = BulletMath::Horizontal(target->Position() - Object()->Position()).Normalized();
    if (dir.SquaredLength() <= MinInputSquared) return false;

    attackRotateToDirection = Rotation::Along(dir);
    // A moving body keeps its heading while the weapon turns alone.
    if (moveDirection == Vec3{}) moveRotateToDirection = attackRotateToDirection;
    return true;
}

// ---- Firing

Engine::Routine VehicleBase::FireLoop() {
    while (IsAlive()) {
        co_await Engine::EndOfFrame();

        // This is checked once per interval. With 0.5 s between shots, an "attack" state that
        // begins 0.1 s after a check waits about 0.4 s for its first shot.
        isFiring = CheckNormalAttackCanFire() && IsInState("attack");
        if (isFiring) {
            CastAll(_vehicleBaseInfo->WeaponSkill);
            AmmoReduce();
            OnShotFired();
        }
        co_await Engine::Seconds(_vehicleBaseInfo->TimeBetweenShots);
    }
}

void VehicleBase::CastAll(const std::vector<int>& skills) {
    for (const int skill : skills) CastSkill(skill, Level());
}

bool VehicleBase::CheckNormalAttackCanFire() const { return !magazine.IsRefilling() && HaveBullet() && !isGameEnd; }

void VehicleBase::AmmoReduce() {
    // Take returns true for the bullet that empties the magazine, so what follows runs once per
    // emptying.
    if (!magazine.Take()) return;
    SetAnimatorBool("haveBullet", false);
    AmmoOver();
}

void VehicleBase::ResetCurrAmmo() {
    magazine.Fill();
    // Frame notices only a refill that ends within Recover, so a direct fill has to tell the
    // animator itself.
    SetAnimatorBool("haveBullet", true);
}

// ---- As a unit

void VehicleBase::Frame() {
    SchoolBaseController::Frame();
    if (bBrothGravity) Gravity();

    // Read before Recover, so that the end of a refill shows up as a change in exactly one frame.
    const bool wasRefilling = magazine.IsRefilling();
    magazine.Recover(Time::Delta());
    if (wasRefilling && !magazine.IsRefilling()) SetAnimatorBool("haveBullet", true);

    // The offset is added without rotation: a vehicle at (3, 0, 5) with an offset of (0, 8, -6)
    // puts the point at (3, 8, -1), whichever way it faces.
    if (cameraPos) cameraPos->SetLocalPosition(Object()->LocalPosition() + cameraPoint);
}

void VehicleBase::Gravity() {
    const auto& body = characterController();
    // The fall switches itself off at the first ground contact, and also if the body is missing or
    // disabled. Frame then no longer calls this, so a later drop isn't handled here.
    bBrothGravity = body && body->IsEnabled() && !body->Grounded();
    if (bBrothGravity) body->Move(-Vec3::Up * FallMetresPerSecond * Time::Delta());
}

void VehicleBase::OnTakeDamage(OnTakeDamageInfo& info) {
    SchoolBaseController::OnTakeDamage(info);
    isUpdateHp = true;
}

void VehicleBase::OnDeath(const OnTakeDamageInfo& info) {
    SchoolBaseController::OnDeath(info);
    // FireLoop is stopped below and couldn't clear this any more.
    isFiring = false;
    SetAnimatorTrigger("tDie");
    StopRoutines();
    // The base class has handled the death by now, so EndRide can see it and leave out the steps
    // for a working vehicle.
    PutRiderOff();

    for (const std::string& name : DeathHideObjName) {
        if (const ObjectRef part = FindBone(name)) part->SetActive(false);
    }
}

bool VehicleBase::IsInState(std::string_view state) const { return animator && animator->Current().Is(state); }

void VehicleBase::SetAnimatorBool(std::string_view name, bool value) const {
    if (animator) animator->SetBool(name, value);
}

void VehicleBase::SetAnimatorTrigger(std::string_view name) const {
    if (animator) animator->SetTrigger(name);
}
