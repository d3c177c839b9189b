/*
 * Flies a bullet out and back and pulls a caught unit along. OnStart fixes the time of the turn
 * and the latest end; BaseMove flies out until that time or a hit clears bGoForward, then leaves
 * the way home to FlyBack and DragCatch. _Destroy doubles as the signal to turn round: far from
 * the chain's start and with time left, the bullet flies on homewards instead of ending.
 */
#include "game/combat/bullets/SchoolHookBullet.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/bullets/BulletVisuals.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/records/Bullets.h"

using Engine::Time;

REGISTER(Game::SchoolHookBullet)

namespace Game {
namespace {
constexpr float HomeMetres = 0.3f; // so near the start of its chain, a returning hook ends by itself
constexpr float MayEndMetres = 1;  // so near, it ends when asked to
} // namespace

void SchoolHookBullet::Init() {
    SchoolMoveBullet::Init();
    CanCastDestroySkill = false; // unless it catches a unit
    CatchObj = nullptr;
}

void SchoolHookBullet::OnStart(const ShotOrigin& origin) {
    SchoolMoveBullet::OnStart(origin);

    bGoForward = true;
    ForwardSpeed = MoveParam(0);
    BackSpped = MoveParam(1);
    GoForwardTime = Time::Now() + baseInfo->LifeTime;
    // The return covers the outward distance at BackSpped: 1 s out at 20 and back at 10 takes 2 s
    // more, so the end is due 3 s after the start. A return speed of 0 adds nothing, which avoids
    // the division.
    delTime = GoForwardTime + (BackSpped > 0 ? baseInfo->LifeTime * ForwardSpeed / BackSpped : 0);

    Chain = Object()->Get<SchoolChain>();
    if (!Chain) return;
    Chain->ChainStart = Launcher->GetSpawnBulletTransform(baseInfo->SpawnPointIndex);
    Chain->ChainEnd = Object();
}

SchoolHookBullet::ObjectRef SchoolHookBullet::ChainStart() const { return Chain ? Chain->ChainStart : nullptr; }

void SchoolHookBullet::_Destroy() {
    bIsDstroy = true;
    bGoForward = false;

    const bool isFarOut = ChainStart() && Distance(Object()->Position(), ChainStart()->Position()) > MayEndMetres;
    // bIsDstroy stays set during this return, so doTrigger ignores further contacts although the
    // bullet still flies.
    if (isFarOut && !isDesByTimeEnd && Time::Now() < delTime) return;

    if (CatchObj) CanCastDestroySkill = true;
    SchoolMoveBullet::_Destroy();
}

void SchoolHookBullet::OnHitObstruct(const Engine::Ref<Engine::Collider>& col) {
    SchoolMoveBullet::OnHitObstruct(col);
    bGoForward = false;
}

void SchoolHookBullet::OnHitNPC(const ObjectRef& NpcObj) {
    // The catch comes before the base call, because that can reach _Destroy, which clears
    // bGoForward and tests CatchObj. A hook that turned back by time can still deal damage, but
    // catches nothing.
    if (!CatchObj && bGoForward && Launcher && !Launcher->IsOnline()) {
        const UnitRef unit = NpcObj->Get<SchoolBaseController>();
        if (unit && unit->IsAlive() && !unit->IsDestructible() && !unit->DamageCom()->Invincible()) DoCatchObj(unit);
    }
    SchoolMoveBullet::OnHitNPC(NpcObj);
}

void SchoolHookBullet::DoCatchObj(const UnitRef& NpcCon) {
    CatchObj = NpcCon->Object();
    const float reach = Launcher->CollideRadius + NpcCon->CollideRadius;
    sqrDesDis = reach * reach;
}

void SchoolHookBullet::BaseMove() {
    if (Time::Now() > GoForwardTime) bGoForward = false;

    if (bGoForward)
        MoveBy(Object()->Forward() * ForwardSpeed * DeltaTime());
    else
        FlyBack();
}

void SchoolHookBullet::FlyBack() {
    const float step = BackSpped * DeltaTime();
    if (Chain) {
        // A chain whose start is gone gives a way of length 0, so the hook ends here at once.
        const Vec3 wayHome = ChainStart() ? ChainStart()->Position() - Object()->Position() : Vec3{};
        if (wayHome.Length() <= HomeMetres) {
            _Destroy();
            return;
        }
        MoveBy(wayHome.Normalized() * std::min(step, wayHome.Length()));
    } else {
        MoveBy(-Object()->Forward() * step);
    }

    if (CatchObj) DragCatch();
}

void SchoolHookBullet::DragCatch() {
    const Vec3 caughtAt = CatchObj->Position();
    if (!Launcher || (caughtAt - Launcher->Object()->Position()).SquaredLength() <= sqrDesDis)
        _Destroy();
    else
        CatchObj->SetPosition(BulletMath::AtHeight(Object()->Position(), caughtAt.y));
}
} // namespace Game
