// A girl's normal attack. Input only sets animator parameters; the animator then walks through "prepare", "focus" and
// "attack", whose events fire the weapon. The fire loop follows it, and stretches its states to the weapon's times.
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/GirlStates.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/machinery/VehicleBase.h"
#include "game/combat/units/UnitMath.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/team/GrowUpData.h"
#include "game/online/units/DamageStatus.h"

using namespace Engine;
using namespace Game;
using enum emWeaponControllerType;

namespace {
constexpr float MinSquaredDrag = 0.5f; // a shorter aim is a tap
constexpr float MinSquaredAim = 0.0001f;
constexpr float MaxTwinSpread = 30;   // degrees from the middle to each of two targets
constexpr float AimLineShare = 0.55f; // of the time between two shots
constexpr float ReloadSpeedRate = 0.55f;
constexpr int LastLoggedGirlIndex = 2;

bool Shoots(emWeaponControllerType style) {
    return style == BurstStyle || style == AimingStyle || style == MultiOperation;
}

void PublishAttack(const SchoolPlayerController& girl, std::optional<Vec3> direction) {
    if (const auto& com = girl.DamageCom(); com && com->damageStatus)
        com->damageStatus->GetAttackDir().Update(direction);
}

void LogAttackSpeed(const PlayerFightingData& data, float speed) {
    if (Online::FightConfig::IsOnline() || data.Index > LastLoggedGirlIndex) return;
    if (const auto record = LevelLog::GetGirl(data.Index)) record->CheckSpeed(speed);
}
} // namespace

class SchoolPlayerController::FireLoop {
  public:
    explicit FireLoop(SchoolPlayerController& owner) : girl(owner) {}

    void Step() {
        animator = girl.animator();
        weapon = girl.CurrentWeapon();
        state = animator->Current();
        isEntered = state.nameHash != std::exchange(lastState, state.nameHash);

        if (girl.isChangeBullet) FollowReload();
        if (In(GirlStates::Prepare)) Prepare();
        if (In(GirlStates::Focus)) Focus();
        if (In(GirlStates::Attack))
            Attack();
        else
            Rest();

        weapon->CurrWeapon()->FireSetSpeed(girl, IsFiring());
        if (girl.isTouchFire)
            Hold();
        else
            Release();

        girl.isIdle = !IsFiring() && !FightJoystick::isAttackDown;
        weapon->SetAttackStatus(!girl.isIdle);
    }

  private:
    bool In(int stateHash) const { return state.nameHash == stateHash; }

    bool IsFiring() const { return In(GirlStates::Prepare) || In(GirlStates::Focus) || In(GirlStates::Attack); }

    // Returns the speed at which the playing state lasts `seconds`.
    float SpeedFor(float seconds) const {
        return seconds > 0 && Shoots(weapon->WeaponControllerType()) ? girl.GetAnimationLength(state) / seconds : 1;
    }

    // A frozen girl keeps her pose.
    void SetSpeed(float speed) const {
        if (!girl.GetIsInControlState()) girl.SetAnimatorSpeed(speed);
    }

    void Prepare() {
        const emWeaponControllerType style = weapon->WeaponControllerType();
        if (Shoots(style)) animator->SetBool("bFiring", true);
        if (style == AimingStyle) animator->SetBool("bAimFiring", false);
        if (style == MultiOperation) {
            animator->SetBool("bEnd", false);
            animator->SetBool("bAimFiring", true);
        }

        if (!isEntered) return;
        weapon->CurrWeapon()->BegFire(girl);
        SetSpeed(SpeedFor(weapon->PrepareFireTime()));
    }

    void Focus() {
        if (isEntered) {
            weapon->StartFireTime = Time::Now();
            chargedTime = Time::Now() + girl.GetWeaponStorageTime();
        }
        if (Time::Now() >= chargedTime && SingleFighting::isStorageFullAutoShoot) animator->SetBool("bAimFiring", true);
    }

    void Attack() {
        weapon->CurrWeapon()->everAttack = true;
        weapon->SetLightning(animator->Speed() != 0 && animator->Bool("bHaveBullet"));

        const emWeaponControllerType style = weapon->WeaponControllerType();
        if (style == BurstStyle) animator->SetBool("bFiring", true);
        if (style == AimingStyle && girl.GetWeaponStorageTime() > 0) animator->SetBool("bAimFiring", false);
        if (style == PlaceStyle && animator->Bool("bFiring")) {
            girl.NotifyPlayWeaponAnimator("attack");
            animator->SetBool("bFiring", false);
        }

        if (isEntered) {
            const float speed = SpeedFor(weapon->BetweenFireTime());
            LogAttackSpeed(*girl.fightingData, speed);
            SetSpeed(speed);
        }

        // The aim lines start over with each pass of the state.
        if (const int pass = Cut(state.share); pass != std::exchange(lastAttackPass, pass))
            weapon->NotifyBeginAim(weapon->BetweenFireTime() * AimLineShare);
    }

    // In every state but "attack".
    void Rest() {
        lastAttackPass = -1;
        weapon->SetLightning(false);
        weapon->NotifyEndAim();
        if (!In(GirlStates::Prepare) && !In(GirlStates::Reload)) SetSpeed(1);
    }

    void Hold() {
        girl.isFireRotate = true;
        animator->SetBool("bPrepareFiring", true);
    }

    // She keeps her aim until the last shot is out.
    void Release() {
        animator->SetBool("bPrepareFiring", false);
        animator->SetBool("bFiring", false);
        animator->SetBool("bAimFiring", true);

        if (IsFiring() || animator->Next().nameHash == GirlStates::Prepare) {
            girl.startAttackUpdateTarget();
        } else {
            girl.isFireRotate = false;
            weapon->CurrWeapon()->EndFire(girl);
        }
    }

    void FollowReload() {
        const auto team = girl.Team();
        const bool isSlowed = (team && team->isFiring && team->moveSeepLimit) || girl.IsSkill();
        girl.moveSeepRate = isSlowed ? ReloadSpeedRate : 1;

        if (In(GirlStates::Reload)) girl.ChangeBulletAnimateStart = true;
        const bool isReady = In(GirlStates::Prepare) || In(GirlStates::Stand) || In(GirlStates::Run);
        if (!isReady || !girl.ChangeBulletAnimateStart) return;

        girl.moveSeepRate = 1;
        girl.isChangeBullet = false;
        girl.ChangeBulletAnimateStart = false;
        if (const auto player = girl.RoomPlayer(); player && player->growUpData)
            player->growUpData->OnChangeBulletEnd();
    }

    SchoolPlayerController& girl;
    Ref<Animator> animator;
    Ref<SchoolWeaponBase> weapon;
    StateInfo state;
    bool isEntered = false; // this is the first step in the state
    int lastState = 0;
    int lastAttackPass = -1;
    float chargedTime = 0;
};

Routine SchoolPlayerController::ConfigPrepareFire() {
    FireLoop loop(*this);
    while (true) {
        co_await EndOfFrame();
        if (!animator() || !CurrWeapon()) continue;

        loop.Step();
        co_await EndOfFrame(); // every second frame is enough
    }
}

void SchoolPlayerController::SetAttackStart(Vec3 direction) {
    if (bGetOnVehicle && vehicleBase) vehicleBase->SetAttackStart(direction);
    if (!CanControllerPlayer()) {
        PublishAttack(*this, std::nullopt);
        return;
    }

    if (const auto item = CurrWeapon(); item && item->CheckHaveAmmo(this)) {
        const bool isTap = direction.SquaredLength() < MinSquaredDrag;
        const UnitRef target = AutoFindTarget(direction, AutoAttackRadius(), AutoAttackAngle, isTap);
        isTouchFire = true;
        cacheFireDir = direction;
        cacheFireTarget = target ? target->Object() : nullptr;
        ConfigFireControllerStart();
        startAttackUpdateTarget();
    } else {
        SetAttackEnd();
    }
    PublishAttack(*this, cacheFireDir);
}

void SchoolPlayerController::SetAttackEnd(Vec3 direction) {
    if (bGetOnVehicle && vehicleBase) vehicleBase->SetAttackEnd(direction);
    isTouchFire = false;
}

void SchoolPlayerController::StopFiring() {
    const auto body = animator();
    if (!body) return;
    body->SetBool("bAimFiring", false);
    body->SetBool("bFiring", false);
}

void SchoolPlayerController::ConfigFireControllerStart() {
    const auto body = animator();
    if (!body) return;

    const emWeaponControllerType style = CurrentWeapon()->WeaponControllerType();
    if (Shoots(style)) body->SetBool("bPrepareFiring", true);
    if (style == PlaceStyle) body->SetBool("bFiring", true);
    if (style == MultiOperation) {
        CurrentWeapon()->StartFireTime = Time::Now();
        for (const char* name : {"bFiring", "bCharge", "bBatter"}) body->SetBool(name, false);
    }
}

// Turns her along the last attack input, or else towards the target that it found.
void SchoolPlayerController::startAttackUpdateTarget() {
    isMultiTarget = false;
    const auto body = animator();
    if (!body) {
        Logger::Info("failed to startAttackUpdateTarget, animator is null: {0}", Object());
        return;
    }

    Vec3 aim = cacheFireDir;
    if (aim != Vec3())
        body->SetFloat("angle", 0);
    else if (cacheFireTarget)
        aim = AimAtTargets();

    const bool isStanding = moveDirection == Vec3();
    if (aim.SquaredLength() <= MinSquaredAim) {
        attackRotateToDirection = isStanding ? Object()->Rotation() : moveRotateToDirection;
        return;
    }
    attackRotateToDirection = Rotation::Along(aim);
    if (isStanding) moveRotateToDirection = attackRotateToDirection;
}

// Returns the direction to her target. Twin guns aim between two that stand close enough, and spread by "angle".
Vec3 SchoolPlayerController::AimAtTargets() {
    const auto towards = [this](const ObjectRef& target) {
        return OnGround(target->Position() - Object()->Position()).Normalized();
    };
    animator()->SetFloat("angle", 0);
    if (CurrentWeapon()->WeaponType() != emWeaponType::SQ || !findTargets[1]) return towards(cacheFireTarget);

    const Vec3 first = findTargets[0] ? towards(findTargets[0]->Object()) : Vec3();
    const Vec3 middle = (first + towards(findTargets[1]->Object())) / 2;
    const float spread = Angle(middle, first);
    if (spread > MaxTwinSpread || middle.SquaredLength() <= MinSquaredAim) return first;

    isMultiTarget = true;
    animator()->SetFloat("angle", spread / MaxTwinSpread);
    return middle.Normalized();
}

void SchoolPlayerController::OnChangeAtkSpeed() { hasAtkSpeedChanged = true; }

void SchoolPlayerController::TryChangeBetweenFireTime() {
    if (!std::exchange(hasAtkSpeedChanged, false) || GetIsInControlState() || !animator() || !CurrentWeapon()) return;

    const StateInfo state = animator()->Current();
    const float seconds = CurrentWeapon()->BetweenFireTime();
    if (state.nameHash == GirlStates::Attack && seconds > 0) SetAnimatorSpeed(GetAnimationLength(state) / seconds);
}

// The state's own length depends on the animator's speed, which may be 0; so this asks the clip.
float SchoolPlayerController::GetAnimationLength(StateInfo state) const {
    const auto controller = animator() ? animator()->Controller() : nullptr;
    if (!controller || !state) return 0;

    const AnimatorGraph::Layer& layer = controller->Graph()->layers.front();
    const AnimatorGraph::State& played = layer.states.at(static_cast<std::size_t>(layer.Find(state.pathHash)));
    const float clipSeconds = played.clip >= 0 ? controller->ClipLength(played.clip) : 1;
    return played.speed != 0 ? clipSeconds / std::abs(played.speed) : clipSeconds;
}

float SchoolPlayerController::GetWeaponStorageTime() const {
    const auto item = CurrWeapon();
    const float seconds = item ? item->StorageTime() : 0;
    return seconds < std::numeric_limits<float>::max() ? seconds : 0;
}

void SchoolPlayerController::ChangeBullet() {
    if (ForbiddenReload || !CanControllerPlayer() || !animator()) return;

    SetAnimatorSpeed(1);
    animator()->SetTrigger("bChangeBullet");
    if (const auto hair = hairAinmator()) hair->SetTrigger("bChangeBullet");
    isChangeBullet = true;
}

void SchoolPlayerController::SetHaveBullet(bool hasBullets) {
    if (const auto body = animator()) body->SetBool("bHaveBullet", hasBullets);
}
