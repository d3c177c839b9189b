// Casting bullets, and what skills do to the bullets of others.
#include "game/combat/bullets/SchoolMoveBullet.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/config/records/Bullets.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"

namespace Game {
namespace {
using BulletRef = Engine::Ref<SchoolBulletBase>;
using Online::FightConfig;

void SetPiercing(SchoolMoveBullet& bullet, const FightSkillMagic& skill, int extraPierces) {
    constexpr int Certain = 1000;

    const FightSkillMagic::Piercing piercing = skill.GetBulletPieringInfo();
    const FightSkillMagic::PiercingCrit crit = skill.GetBulletPieringCrit();
    // A negative maximum means no limit. It is passed on as it is, since adding extra pierces to
    // -1 would turn it into a limit.
    const bool isUnlimited = piercing.maxPiercing < 0;
    // A skill without the piercing attribute has no rate of its own, so pierces that come from the
    // launcher alone always succeed.
    const bool piercesByLauncherAlone = extraPierces > 0 && !skill.Has(magic_PieringBullet);

    // The launcher's extra can be negative too; the floor of 0 keeps that from turning into an
    // unlimited number.
    bullet.maxPiercing = isUnlimited ? piercing.maxPiercing : std::max(piercing.maxPiercing + extraPierces, 0);
    bullet.piercingRate = piercesByLauncherAlone ? Certain : piercing.piercingRate;
    bullet.pieAddDamage = piercing.addDamage;
    bullet.pieAddDamMax = piercing.maxDamageRate;
    bullet.pieAddCrit = crit.pieAddCrit;
    bullet.pieAddCritMax = crit.pieAddCritMax;
}

// Returns a copy, since the query's own list only lasts until the next one.
std::vector<BulletRef> EnemyBullets(const DamageCompent& unit, const std::vector<BulletRef>& found) {
    std::vector<BulletRef> bullets;
    std::ranges::copy_if(found, std::back_inserter(bullets), [&](const BulletRef& bullet) {
        return bullet &&
               unit.GetRelation(SchoolBaseController::GetDamageCom(bullet->Launcher)) == emCharacterRelation::Enemy;
    });
    return bullets;
}
} // namespace

// Returns the pose of the last bullet, or nothing if the skill has no bullet row or the server
// refuses the weapon's shot.
std::optional<ShotPose> SkillCaster::CastBullets(const Cast& cast) {
    const auto row = DamageConfig::Instance->GetBulletBaseInfo(cast.skill->SkillId);
    if (!row) return std::nullopt;
    if (FightConfig::isEC() && FightConfig::IsServer() && unit.PlayerController &&
        !unit.PlayerController->ServerWeaponShot(cast.skill->SkillId))
        return std::nullopt;

    std::optional<ShotPose> pose;
    const auto [spread, amount] = cast.skill->GetBulletScatter();
    // The fan is centred on the aim: a spread of 30 over 3 bullets gives a step of 15 and angles
    // of -15, 0 and 15. A single bullet gets 0, without a division by zero.
    const float step = amount > 1 ? static_cast<float>(spread) / static_cast<float>(amount - 1) : 0;
    // The controller is asked for before each bullet, since starting the one before may have ended
    // it.
    for (int i = 0; i < amount && unit.Controller; ++i)
        pose = CastOneBullet(cast, row, step * (static_cast<float>(i) - static_cast<float>(amount - 1) / 2));

    if (cast.skill->Has(magic_PlacedBulletLimit)) unit.CheckAllStateNode();
    return pose;
}

ShotPose SkillCaster::CastOneBullet(const Cast& cast, const std::shared_ptr<BulletBaseInfo>& row, float angle) {
    // Held apart from the unit, so that the checks below can tell whether this controller is still
    // there.
    const Engine::Ref<SchoolBaseController> controller = unit.Controller;
    const ShotPose pose = controller->TakeShotPose(*row, cast.origin, cast.targetPos);
    const BulletRef bullet = controller->SpawnBullet(row, pose, cast.origin.extraAngle);
    if (!bullet) return pose;

    StartBullet(*bullet, cast, angle);
    // Starting a bullet can end it or the controller at once, and so can showing it; both are
    // checked after each step.
    if (!bullet || !controller) return pose;
    controller->ShowSpawnedBullet(*bullet);
    if (!bullet || !controller || row->AmountLimit <= 0) return pose;

    const bool isWeapons = unit.weapon && unit.weapon->MainSkill() == cast.skill->SkillId;
    // A weapon can raise the row's limit for its main skill but not lower it: 3 on the weapon and
    // 5 in the row make 5.
    const int limit = isWeapons ? std::max(unit.weapon->bulletLimitNum, row->AmountLimit) : row->AmountLimit;
    LimitBullets(*row, bullet->BulletIndex(), limit);
    return pose;
}

void SkillCaster::StartBullet(SchoolBulletBase& bullet, const Cast& cast, float angle) const {
    const FightSkillMagic& skill = *cast.skill;
    // OnStart may destroy the bullet, after which the plain reference must not be used. This one
    // can be tested.
    const BulletRef started(&bullet);

    bullet.Index = unit.BulletIndex++;
    bullet.Launcher = unit.Controller;
    bullet.SkillID = skill.SkillId;
    bullet.Level = skill.Level;
    bullet.SetLandingPos(cast.targetPos);
    if (const auto moving = started.As<SchoolMoveBullet>()) SetPiercing(*moving, skill, unit.AddBulletPiering);
    skill.CheckRoundBullet(bullet);
    bullet.AddMoveDirOffsetAngle(angle);
    bullet.damageRate += mineBonus;

    if (skill.Has(magic_PlacedBulletLimit)) {
        bullet.bIsStx = true;
        // HasRoomForBullets counts the entries of this list.
        unit.lstStxBullets.push_back(started);
    }

    // All that is set above is in place before the bullet starts. The homing target follows only
    // if the bullet has outlived its start.
    bullet.OnStart(cast.origin);
    if (started) bullet.SetHomingTarget(cast.target);
}

// Ends the oldest bullet of the row, without its destroy skills, if there are more than the limit.
void SkillCaster::LimitBullets(const BulletBaseInfo& row, int newestKey, int limit) {
    // The keys are in firing order, so the front is the oldest. Bullets that have ended are
    // dropped before counting: with a limit of 2, keys 4 and 7 alive and 9 new, bullet 4 ends.
    std::vector<int>& keys = DicBullets[row.Id];
    keys.push_back(newestKey);
    std::erase_if(keys, [](int key) { return !SchoolBulletBase::FindInBulletList(key); });
    if (std::ssize(keys) <= limit) return;

    // This is found for certain, since the keys of ended bullets have just been erased.
    const BulletRef oldest = SchoolBulletBase::FindInBulletList(keys.front());
    // The key goes first, and keys isn't touched after _Destroy, whatever that sets off.
    keys.erase(keys.begin());
    oldest->CanCastDestroySkill = false;
    oldest->_Destroy();
}

bool SkillCaster::HasRoomForBullets(const FightSkillMagic& skill) const {
    const KMagicAttrib* limit = skill.Find(magic_PlacedBulletLimit);
    if (!limit) return true;

    // Entries whose bullet has gone don't count, and bullets of other skills have limits of their
    // own. With a limit of 2, a third is refused while two stand.
    const auto isOfSkill = [&](const BulletRef& bullet) { return bullet && bullet->SkillID == skill.SkillId; };
    return std::ranges::count_if(unit.lstStxBullets, isOfSkill) < limit->At(0);
}

void SkillCaster::TryEraseLineBullet(int chance, EraseShape shape, float firstSize, float secondSize) {
    if (!SchoolTools::DoRandom(unit, chance)) return;

    const Engine::Vec3 position = unit.CurrPostion();
    // Both searches take the same arguments, but the two sizes mean different things: for a sector
    // they are its range and its angle in degrees.
    const auto overlap = shape == EraseShape::Strip ? SchoolBulletBase::OverlapRect : SchoolBulletBase::OverlapSector;
    const std::string& effect = DamageConfig::Instance->EraseLineBulletEff;

    for (const BulletRef& bullet : EnemyBullets(unit, overlap(position, unit.CurrForward(), firstSize, secondSize))) {
        // Areas and other bullets that aren't a SchoolMoveBullet can't be erased.
        if (!bullet.As<SchoolMoveBullet>()) continue;

        if (!effect.empty()) unit.Controller->ShowShortEff(effect, bullet->Object()->Position());
        bullet->BeErase(position);
    }
}

void SkillCaster::FrozenBullet(float range, float seconds) const {
    constexpr float AllRound = 361; // so that what lies exactly behind counts too

    // The list belongs to the search, but EnemyBullets copies from it before the first bullet is
    // frozen.
    const auto& around = SchoolBulletBase::OverlapSector(unit.CurrPostion(), unit.CurrForward(), range, AllRound);
    for (const BulletRef& bullet : EnemyBullets(unit, around)) bullet->Frozen(seconds);
}

bool DamageCompent::RequestRemoveBullet(int skillId) {
    return SchoolBulletBase::RequestRemoveBullet(Controller, skillId);
}
} // namespace Game
