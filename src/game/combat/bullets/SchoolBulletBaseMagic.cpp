/*
 * Turns the magic attributes of a skill into the behaviour of its bullet. ForgetMagic puts the
 * fields back to their defaults, and ReadMagic fills them from skillMagics and turns the bullet.
 * While it flies, UpdateMagic applies the pull, the damage growth and the sub-bullets, and
 * UpdateLook the size and the delayed appearance. DoRepel runs later, when a hit lands. Random
 * numbers come from the launcher's generator, so a new or skipped draw shifts those that follow.
 */
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/damage/MagicDefine.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"

using Engine::Time;
using Engine::Vec3;

// Peers must draw the same random numbers, so the order of the steps in this file is fixed.
namespace Game {
namespace {
constexpr float BlackHoleSlowDown = 0.8f; // the share of its speed that a victim without resistance loses
constexpr int BlackHoleMarkSteps = 2;     // a unit counts as inside for so many steps after the last pull
constexpr float SubBulletLiftMetres = 0.5f;

// Returns the push for a target at that distance, from (distance, push) pairs in centimetres; nothing beyond the last.
std::optional<float> PushAtDistance(std::span<const int> pairs, float distance) {
    const auto metres = [&](std::size_t index) { return SchoolTools::Int2Distance(pairs[index]); };
    // Looks for the first pair at or beyond the distance and interpolates from the pair before it.
    // For 0, 100, 1000, 300 and a distance of 5 m, the push is 1 + 2 * 5 / 10 = 2 m. Fewer than
    // two pairs give no result.
    for (std::size_t far = 2; far + 1 < pairs.size(); far += 2) {
        if (metres(far) < distance) continue;

        const std::size_t near = far - 2;
        // Two equal distances would divide by zero below.
        if (pairs[far] == pairs[near]) return metres(far + 1);
        const float rise = metres(far + 1) - metres(near + 1);
        return metres(near + 1) + rise * (distance - metres(near)) / (metres(far) - metres(near));
    }
    return std::nullopt;
}
} // namespace

const KMagicAttrib* SchoolBulletBase::Magic(MagicAttributeType type) const {
    return skillMagics ? skillMagics->Find(type) : nullptr;
}

std::span<const int> SchoolBulletBase::TryGetMagicValues(MagicAttributeType magicIdx) const {
    return skillMagics ? skillMagics->Values(magicIdx) : std::span<const int>();
}

// A bullet component can serve several shots, and ReadMagic sets many of these fields only if
// their attribute exists, so a value left here would leak into the next shot. The repel numbers
// may stay, since DealDamage tests IsRepelBullet before it calls DoRepel.
void SchoolBulletBase::ForgetMagic() {
    skillMagics = nullptr;
    maxHitCount = 1;
    bulletScale = 1;
    changeSpeed = 0;
    DesSkillAngelOffset = 0;
    isSetBulletSizeByTime = false;
    isBlackBullet = false;
    IsRepelBullet = false;
    growRate = 0;
    bExplodeBlackBullet = false;
    subBullets.clear();
}

// Needs skillMagics to be set. Returns the extra lifetime as a share of the normal one: a value of
// 500 gives 0.5, a missing attribute 0.
float SchoolBulletBase::ReadMagic(DamageCompent& launcher) {
    if (const auto* hits = Magic(magic_SetBulletMaxHitCount)) maxHitCount = hits->At(0);
    if (const auto* speed = Magic(magic_SetBulletRandomVel))
        changeSpeed = SchoolTools::Int2Distance(launcher.random.Range(speed->At(0), speed->At(1)));
    ReadSize();

    const auto hole = skillMagics->GetBlackBulletInfo();
    isBlackBullet = hole.Range > 0;
    BBRange = hole.Range;
    BBVelocity = hole.Velocity;
    BBStopMove = hole.stopMove;

    const auto growth = skillMagics->GetGrowBulletInfo();
    growRate = growth.growRate;
    maxGrowRate = growth.maxGrowRate;

    if (const auto* repel = Magic(magic_BulletRepel)) {
        IsRepelBullet = true;
        repelRate = repel->At(0);
        repelDistance = SchoolTools::Int2Distance(repel->At(1));
        repelTime = SchoolTools::Int2Time(repel->At(2));
    }
    if (const auto* explode = Magic(magic_ExplodeBlackBullet)) {
        bExplodeBlackBullet = true;
        nExplodeBBSkill = explode->At(0);
    }

    ReadSubBullets();
    TurnByMagic(launcher);
    const auto* life = Magic(magic_AddBulletLifeTime);
    return life ? SchoolTools::Int2Rate(life->At(0)) : 0;
}

void SchoolBulletBase::ReadSize() {
    // Factors multiply a scale that is already set; a scale of zero or less is replaced by the
    // factor, since a product would stay at or below zero.
    const auto scaled = [this](float factor) { return bulletScale > 0 ? bulletScale * factor : factor; };
    if (const auto* size = Magic(magic_AddBulletSize)) bulletScale = scaled(1 + SchoolTools::Int2Rate(size->At(0)));

    const auto* change = Magic(magic_SetBulletSizeByTime);
    if (!change) return;
    isSetBulletSizeByTime = true;
    // Both ends are taken from the scale as it is now, so they must be computed before bulletScale
    // becomes the start size. A scale of 2 with 500 and 1500 runs from 1 to 3.
    startBulletSize = scaled(SchoolTools::Int2Rate(change->At(0)));
    endBulletSize = scaled(SchoolTools::Int2Rate(change->At(1)));
    bulletSizeChangeTime = SchoolTools::Int2Time(change->At(2));
    bulletSizeElapesTime = 0;
    bulletScale = startBulletSize;
}

void SchoolBulletBase::ReadSubBullets() {
    // Each group of values is a delay in ticks, a skill and an angle; in the limited form, also a number of casts.
    const auto read = [this](std::span<const int> values, std::size_t groupSize) {
        // Values at the end that don't fill a group are ignored.
        for (; values.size() >= groupSize; values = values.subspan(groupSize)) {
            subBullets.push_back({.ID = values[1], .Angle = values[2], .Dealy = SchoolTools::Int2Time(values[0])});
            // A positive count is used up cast by cast and 0 casts nothing; CastSubBullets doesn't
            // count down a negative one.
            if (groupSize > 3) subBullets.back().CastCount = values[3];
        }
    };
    read(TryGetMagicValues(magic_SubBulletInfo), 3);
    read(TryGetMagicValues(magic_LimitSubBulletInfo), 4);
}

void SchoolBulletBase::TurnByMagic(DamageCompent& launcher) {
    const auto turnAtRandom = [&](int min, int max) {
        TurnAboutUp(static_cast<float>(launcher.random.Range(min, max)));
    };

    if (const auto* offset = Magic(magic_BulletDesSkillAngelOffset))
        DesSkillAngelOffset = static_cast<float>(offset->At(0));
    // Drawn even if LookAtNearest then overrides the direction.
    if (const auto* scatter = Magic(magic_BulletRandomAngelOffset)) turnAtRandom(scatter->At(0), scatter->At(1));

    const auto* look = Magic(magic_LookAtNearestTarget);
    if (!look) return;
    // No value at all means the same as -1, a random turn.
    if (look->Values.empty() || look->At(0) == -1)
        turnAtRandom(0, 360);
    else
        LookAtNearest(launcher, look->At(0));
}

void SchoolBulletBase::LookAtNearest(DamageCompent& launcher, int selector) {
    using enum emCharacterRelation;
    const emCharacterRelation relation = selector == 0 ? Enemy : selector == 1 ? Friend : Amount;
    const Vec3 position = Object()->Position();
    const auto unit = DamageCompentList::Instance().FindNearestTarget(launcher, position, SkillID, relation);
    // Only the horizontal part is used, so the bullet doesn't tilt towards a higher or lower unit.
    // If no unit is found, it keeps its direction.
    if (unit) Object()->SetForward(BulletMath::Horizontal(unit->CurrPostion() - position));
}

void SchoolBulletBase::UpdateMagic(DamageCompent& launcher) {
    if (isBlackBullet) PullIntoBlackHole(launcher);
    // The minimum keeps a long frame from passing the limit: at 0.5 per second, a rate of 1 stops
    // at a limit of 1.75 after 1.5 seconds.
    if (growRate > 0 && damageRate < maxGrowRate)
        damageRate = std::min(damageRate + growRate * DeltaTime(), maxGrowRate);
    CastSubBullets(launcher);
}

void SchoolBulletBase::PullIntoBlackHole(DamageCompent& launcher) {
    ScratchComs units;
    const Vec3 centre = Object()->Position();
    launcher.FindPawnBySphere(*units, centre, BBRange);

    for (const auto& unit : *units) {
        // Set before the relation is tested, so friends in range are marked as well, though they
        // are neither slowed nor pulled.
        unit->nInBlackBullet = BlackHoleMarkSteps;
        if (launcher.GetRelation(unit.get()) != emCharacterRelation::Enemy || !unit->IsAlive()) continue;

        // Resistance weakens both effects: with antiBbDrag 0 the victim keeps 0.2 of its speed,
        // with 0.5 it keeps 0.6 and is pulled half as far.
        const float grip = 1 - unit->antiBbDrag;
        if (BBStopMove) unit->bbSpeedRate = 1 - grip * BlackHoleSlowDown;
        unit->Controller->DoMove(BBVelocity * DeltaTime() * grip, centre);
    }
}

void SchoolBulletBase::CastSubBullets(DamageCompent& launcher) {
    for (SubBullet& sub : subBullets) {
        // hasEnded is tested for each entry, so a cast that ends the bullet also stops the entries
        // after it.
        if (sub.ID <= 0 || sub.CastCount == 0 || hasEnded) continue;
        sub.Count += DeltaTime();
        if (sub.Count < sub.Dealy) continue;

        // The remainder is kept so that the beats don't drift: with a delay of 0.5 s and frames of
        // 0.3 s, the cast comes at 0.6 s and 0.1 s counts towards the next.
        sub.Count -= sub.Dealy;
        if (sub.CastCount > 0) --sub.CastCount;
        // An angle below 1 asks for a random direction, drawn anew for each cast.
        const int angle = sub.Angle < 1 ? launcher.random.Range(0, 360) : sub.Angle;
        const Vec3 position = Object()->Position() + Vec3::Up * SubBulletLiftMetres;

        const WeaponOfShot weapon(*this);
        Launcher->CastSkill(
            sub.ID, Level, nullptr, std::nullopt,
            {.pose = ShotPose{position, Object()->Rotation()}, .extraAngle = static_cast<float>(angle)});
    }
}

void SchoolBulletBase::UpdateLook() {
    if (isSetBulletSizeByTime) {
        bulletSizeElapesTime += DeltaTime();
        isSetBulletSizeByTime = bulletSizeElapesTime < bulletSizeChangeTime;
        // The share is exactly 1 in the last step, so the end size is reached whatever the frame
        // length. A change time of 0 also lands here and is not divided by.
        const float share = isSetBulletSizeByTime ? bulletSizeElapesTime / bulletSizeChangeTime : 1;
        bulletScale = Engine::Lerp(startBulletSize, endBulletSize, share);
        ReflashScale(/*bUseScale=*/true);
    }

    if (startEffectTime && Time::Now() >= *startEffectTime) {
        // Clears startEffectTime, so this block runs once per delay.
        ShowHiddenParts();
        SetCollidersEnabled(true);
    }
}

void SchoolBulletBase::HidePartsForDelay() {
    const auto* delay = Magic(magic_BulletEffectDelay);
    if (!delay || delay->At(0) <= 0) return;

    startEffectTime = Time::Now() + SchoolTools::Int2Time(delay->At(0));
    SetCollidersEnabled(false);
    for (int i = 0; i < Object()->ChildCount(); ++i) {
        const ObjectRef part = Object()->Child(i);
        // Parts that are already off are not noted, or ShowHiddenParts would switch them on.
        if (!part->IsSwitchedOn()) continue;
        effectDelayObjs.push_back(part);
        part->SetActive(false);
    }
}

// Leaves the colliders alone; UpdateLook switches them on itself.
void SchoolBulletBase::ShowHiddenParts() {
    startEffectTime.reset();
    for (const ObjectRef& part : effectDelayObjs) {
        if (part) part->SetActive(true);
    }
    effectDelayObjs.clear();
}

void SchoolBulletBase::DoRepel(DamageCompent& Target) {
    const auto launcher = LauncherCombat();
    if (!launcher || !Target.Controller || !SchoolTools::DoRandom(*launcher, repelRate)) return;
    // The target's draw is made only if the launcher's succeeded, and before the distance is
    // compared with zero, so a push of zero still uses up the number.
    if (SchoolTools::DoRandom(*launcher, Target.ignoreRepelRate) || repelDistance == 0) return;

    // Kept in the bullet, so the factors compound from one target to the next.
    repelDistance = repelDistance * (1 + launcher->addRepel) * (1 - Target.antiRepel);
    const float distance = Distance(launcher->CurrPostion(), Target.CurrPostion());
    // A table entry for this distance replaces the push together with the factors just applied;
    // they count only where the table has no answer.
    repelDistance = PushAtDistance(TryGetMagicValues(magic_RepelDistance), distance).value_or(repelDistance);
    Target.Controller->BeRepeled(repelDistance, repelTime, Object()->Rotation(), /*isNoExecuteOnline=*/true);
}
} // namespace Game
