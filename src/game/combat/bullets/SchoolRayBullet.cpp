/*
 * Flies the head of a beam in two phases, then shortens the beam until it is gone. OnStart fixes
 * the landing point and the flight speed and ties the lightning to the spawn point and this
 * object, so the beam follows the head. BaseMove then picks one action a frame from the clock:
 * flight, the switch to the sweep, the sweep, or the pull-in. Moving delTime is what starts the
 * pull-in early.
 */
#include "game/combat/bullets/SchoolRayBullet.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/bullets/SchoolLightning.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/records/Bullets.h"
#include "game/utils/Layers.h"

using BulletMath::Horizontal;
using BulletMath::Yaw;
using Engine::Time;
using Engine::Vec3;

REGISTER(Game::SchoolRayBullet, Game::SchoolRayEndEffect)

namespace Game {
namespace {
constexpr float DefaultLandingMetres = 3; // ahead, for a cast without a target position
constexpr float EnemySearchMetres = 100;
constexpr float MinEnemySquareMetres = 0.1f;
constexpr int MaxSteeringPasses = 180;

// Returns the first direction without a wall within `metres`, trying 0, ±1, ±3, ±6 … degrees off `forward`.
Vec3 ClearDirection(Vec3 position, Vec3 forward, float metres) {
    const auto isClear = [&](Vec3 direction) {
        const int walls = LayerMasks::Default | LayerMasks::DiyWall;
        return !Engine::Physics::Ray(position, direction, metres, walls, Engine::Triggers::Skip);
    };
    if (isClear(forward)) return forward;

    float degrees = 0;
    for (int pass = 1; pass < MaxSteeringPasses; ++pass) {
        // The angle grows by the pass number, so passes 1 to 4 test 1, 3, 6 and 10 degrees to both
        // sides: fine near the old course, coarser further off.
        degrees += static_cast<float>(pass);
        for (const Vec3 direction : {Yaw(degrees) * forward, Yaw(-degrees) * forward}) {
            if (isClear(direction)) return direction;
        }
    }
    return forward;
}
} // namespace

SchoolRayBullet::SweepDirection SchoolRayBullet::step2DirType() const {
    return static_cast<SweepDirection>(Engine::Cut(MoveParam(4)));
}

void SchoolRayBullet::Init() {
    SchoolMoveBullet::Init();
    // A landing point given before Init is lost, so DoSetLandingPos belongs between Init and
    // OnStart.
    Step1Landing.reset();
    step2Dir.reset();
    nNextSkill = 0;
}

void SchoolRayBullet::OnStart(const ShotOrigin& origin) {
    SchoolMoveBullet::OnStart(origin);
    Launcher->m_RayBullet = this;

    const ObjectRef spawn = Launcher->GetSpawnBulletTransform(baseInfo->SpawnPointIndex);
    // Both directions are taken now, so a launcher that turns during the flight does not turn the
    // sweep. TowardsEnemy leaves step2Dir empty and is settled at landing.
    if (step2DirType() == SweepDirection::LauncherForward)
        step2Dir = Yaw(baseInfo->AngleOffset) * Launcher->Object()->Forward();
    else if (step2DirType() == SweepDirection::SpawnPointForward)
        step2Dir = Yaw(baseInfo->AngleOffset) * spawn->Forward();

    IsStep1 = true;
    Step1Time = Time::Now() + Step1Len();
    const Vec3 ahead = Object()->Position() + Object()->Forward() * DefaultLandingMetres;
    Step1Landing = FindRoadPosition(Step1Landing.value_or(ahead));
    const Vec3 way = *Step1Landing - spawn->Position();
    Object()->SetForward(way);
    // Measured from the spawn point: 6 metres with a Step1Len of 0.5 seconds give a speed of 12
    // metres a second.
    Step1Speed = BulletMath::Rate(way.Length(), Step1Len());

    Lightning = Object()->Get<SchoolLightning>();
    if (Lightning) {
        Lightning->pStart.reset();
        Lightning->tStart = spawn;
        Lightning->tEnd = Object();
        Lightning->OnStart();
    }
    MakeGroundEffect();
}

void SchoolRayBullet::MakeGroundEffect() {
    const auto source = Object()->Get<SchoolRayEndEffect>();
    if (!source) return;

    if (source->Effect)
        endlineEffect = Engine::Scene::Copy(source->Effect);
    else if (!source->EffectPath.empty())
        endlineEffect = AssetCache::Alloc(source->EffectPath, AssetType::Effect);
    if (endlineEffect) endlineEffect->SetActive(false);
}

void SchoolRayBullet::_Destroy() {
    if (hasEnded) return;

    if (Lightning) Lightning->ForceHide();
    if (endlineEffect) AssetCache::Free(std::exchange(endlineEffect, nullptr)); // destroys a copy that no pool made
    // A newer ray bullet may have taken the launcher's slot, and that one must stay.
    if (Launcher && Launcher->m_RayBullet == this) Launcher->m_RayBullet = nullptr;
    SchoolMoveBullet::_Destroy();
}

void SchoolRayBullet::EndBullet() { delTime = Time::Now() + Step2EndLen(); }

bool SchoolRayBullet::isCanBindStorm() const { return !IsStep1 && delTime - Time::Now() >= Step2EndLen(); }

void SchoolRayBullet::BaseMove() {
    if (!Lightning || !Lightning->tStart || !Launcher) {
        _Destroy();
        return;
    }
    if (!Lightning->IsLineShown()) Lightning->Show();

    const float secondsLeft = delTime - Time::Now();
    // Tested before the phases, so the end of life also cuts short a flight that has not landed.
    // The head rests while the start moves up to it.
    if (secondsLeft < Step2EndLen())
        Lightning->pStart = Lerp(Lightning->tStart->Position(), Object()->Position(), 1 - secondsLeft / Step2EndLen());
    else if (!IsStep1)
        Sweep();
    else if (Time::Now() <= Step1Time)
        MoveBy(Object()->Forward() * DeltaTime() * Step1Speed);
    else
        BeginSweep();
}

void SchoolRayBullet::BeginSweep() {
    IsStep1 = false;
    Object()->SetPosition(*Step1Landing);

    if (step2DirType() == SweepDirection::TowardsEnemy)
        FaceEnemy();
    else if (step2Dir)
        Object()->SetForward(*step2Dir);
    // The flight slopes to the ground, and a sweep that kept this slope would leave the level.
    Object()->SetForward(Horizontal(Object()->Forward()));

    PlaceGroundEffect(FindRoadPosition(*Step1Landing));
}

void SchoolRayBullet::FaceEnemy() {
    const auto launcher = LauncherCombat();
    if (!launcher) return;

    DamageComs enemies;
    launcher->FindPawnBySphere(enemies, Object()->Position(), EnemySearchMetres, emCharacterRelation::Enemy);
    if (enemies.empty()) return;

    const auto girl = std::ranges::find(enemies, ECharacterCamp::ECP_Player, &DamageCompent::CharacterCamp);
    const Vec3 toTarget = (girl != enemies.end() ? *girl : enemies.front())->CurrPostion() - Object()->Position();
    if (toTarget.SquaredLength() > MinEnemySquareMetres) Object()->SetForward(toTarget);
}

void SchoolRayBullet::Sweep() {
    MoveWithAutoTurn();
    if (Launcher->IsOnline()) return;

    const Vec3 ground = FindRoadPosition(Object()->Position());
    PlaceGroundEffect(ground);
    // Starts at zero, so the first sweep frame casts. The frame that uses up the wait does not
    // cast yet: a delay of 0.1 at frames of 0.05 casts on every third frame.
    if (nNextSkill > 0) {
        nNextSkill -= DeltaTime();
        return;
    }

    nNextSkill = Step2SkillDelay();
    if (baseInfo->CarrySkill.size() == 1) Launcher->CastSkill(baseInfo->CarrySkill.front(), Level, nullptr, ground);
}

void SchoolRayBullet::MoveWithAutoTurn() {
    const float step = MoveSpeed() * DeltaTime();
    // The probe is just one step long, so a wall turns the head only when this frame would reach
    // it, and the new course is kept afterwards.
    const Vec3 direction = ClearDirection(Object()->Position(), Object()->Forward(), step);
    Object()->SetForward(direction);
    MoveBy(direction * step);
}

void SchoolRayBullet::PlaceGroundEffect(Vec3 ground) {
    if (!endlineEffect) return;
    endlineEffect->SetPosition(ground);
    endlineEffect->SetRotation(Object()->Rotation());
    endlineEffect->SetActive(true);
}

void SchoolRayBullet::ContactLasts(Engine::Collider& other) {
    if (Launcher && !Launcher->IsOnline()) DealDamage(other, /*forceShowEff=*/false);
}
} // namespace Game
