// Casting a skill that hits everybody in a sector, a circle or a strip at once.
#include "game/audio/SoundManager.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/config/records/Skills.h"

namespace Game {
namespace {
using Engine::Rotation;
using Engine::Vec3;

constexpr auto StripType = static_cast<emRangeDamageType>(2);
constexpr int FullCircleDegrees = 360;

// A blow starts at the caster's spawn point. Anything else starts where it was cast at, if it was cast at a point.
ShotPose PoseOf(const SchoolBaseController& caster, const RangeDamageBaseInfo& row, const Cast& cast) {
    // A replay starts from the pose it was handed, not from where the caster's sockets are at this
    // moment. Without isReplay the pose is passed over.
    if (cast.origin.isReplay && cast.origin.pose) return *cast.origin.pose;

    const bool startsAtPoint = cast.targetPos && !row.IsMelee;
    const Vec3 position = startsAtPoint ? *cast.targetPos : caster.GetSpawnBulletPoint(row.SpawnPointIndex);
    if (row.UseParentRot && cast.origin.parentRotation) return {position, *cast.origin.parentRotation};
    return {position, Rotation::Along(caster.GetSpawnBulletForward(row.UseSocketRot, row.SpawnPointIndex))};
}

// Collects the units inside the skill's shape, then drops those that the skill's relation rule
// excludes.
void FindTargets(DamageComs& found, const DamageCompent& caster, const RangeDamageBaseInfo& row,
                 const FightSkillMagic& skill, const ShotPose& pose) {
    const Vec3 forward = pose.rotation * Vec3::Forward;
    const int range = SchoolTools::ArrValue2IntbyLevel(row.Range, skill.Level);
    float reach = SchoolTools::Int2Distance(SchoolTools::ArrValue2IntbyLevel(row.Distance, skill.Level));
    // The ray runs along the middle of the shape before the overlap test, and its result is the
    // reach for the whole shape, even for a full circle.
    if (row.NotPiercing) reach = caster.Controller->RangeDamageRayTest(pose.position, forward, reach, skill.SkillId);

    const DamageCompentList& units = DamageCompentList::Instance();
    // Range is a distance for a strip but whole degrees for the rest: 90 asks for a sector, while
    // 0 and 360 both ask for the full circle.
    if (row.Type == StripType)
        units.OverlapRect(found, pose.position, forward, reach, SchoolTools::Int2Distance(range));
    else if (range <= 0 || range >= FullCircleDegrees)
        units.OverlapSphere(found, pose.position, reach);
    else
        units.OverlapSector(found, pose.position, forward, reach, static_cast<float>(range));

    std::erase_if(found, [&](const auto& unit) { return !caster.CheckRelation(skill.SkillId, unit.get()); });
}

// The list must not be empty, since both the front and the smallest element are dereferenced.
// Squared lengths give the same order as lengths and save the root.
void KeepNearest(DamageComs& found, Vec3 origin) {
    const auto distanceOf = [&](const auto& unit) { return (unit->CurrPostion() - origin).SquaredLength(); };
    std::swap(found.front(), *std::ranges::min_element(found, {}, distanceOf));
    found.resize(1);
}

void ShowCast(SchoolBaseController& caster, const RangeDamageBaseInfo& row, int skillId, const ShotPose& pose) {
    if (row.PositionEff.empty()) return;

    const DamageConfig& config = *DamageConfig::Instance;
    // The offset is turned with the pose, so it is relative to the direction of the cast and not
    // to the world's axes.
    caster.ShowShortEff(row.PositionEff, pose.position + pose.rotation * config.GetSkillPositionOffset(skillId),
                        config.GetSkillEffectScale(skillId), /*socket=*/"", /*posOffset=*/0, pose.rotation,
                        config.GetSkillDuration(skillId));
}

void ShowHit(SchoolBaseController& target, const RangeDamageBaseInfo& row) {
    const Vec3 middle = target.Object()->Position() + Vec3::Up * (target.CollideHeigh / 2);
    if (!row.HitEff.empty()) target.ShowShortEff(row.HitEff, middle);
    if (!row.HitAudio.empty()) SoundManager::PostEvent(row.HitAudio, target.Object());
}
} // namespace

// Returns the pose it used, even if nobody was hit, so that Run can record it for clients. Without
// a range row nothing is shown or hit, and the result is empty.
std::optional<ShotPose> SkillCaster::CastRange(const Cast& cast) {
    const FightSkillMagic& skill = *cast.skill;
    const auto row = DamageConfig::Instance->GetRangeDamageBaseInfo(skill.SkillId);
    if (!row) return std::nullopt;

    const ShotPose pose = PoseOf(*unit.Controller, *row, cast);
    ShowCast(*unit.Controller, *row, skill.SkillId, pose);

    ScratchComs targets;
    FindTargets(*targets, unit, *row, skill, pose);
    // This comes after the relation filter, so the nearest unit is one that the skill may hit. The
    // test for an empty list is what KeepNearest relies on.
    if (skill.RangeHitNearest() && !targets->empty()) {
        KeepNearest(*targets, pose.position);
        if (const auto body = unit.Controller->baseCharacter())
            body->TryBindLightningEnd(skill.SkillId, targets->front()->Controller);
    }

    for (const auto& target : *targets) {
        const Vec3 away = (target->CurrPostion() - pose.position).Normalized();
        // The mine bonus scales the damage: a bonus of 0.25 passes on a factor of 1.25.
        const emAtcResult result =
            unit.CastDamageSkill(skill.SkillId, skill.Level, target.get(), 1 + mineBonus, 0, away);
        // The controller is looked up after the damage, so a target that has none by then shows no
        // hit.
        if (SchoolTools::CheckActRes(result) && target->Controller) ShowHit(*target->Controller, *row);
    }
    return pose;
}
} // namespace Game
