/*
 * Invents skills as table rows and JSON files, casts them from a chosen pose and counts what they
 * hit. AddShot, AddStrike and AddBlast all end in AddSkill, which hands out the ids. Hits are kept
 * in a shared map by unit and skill: CountHitsOn attaches the handler that fills it, and HitsOn
 * reads it.
 */
#include "testing/fight/BulletTest.h"
#include "engine/text/Text.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/monsters/SchoolAIController.h"

using Engine::Vec3;
using Engine::Text::Of;

namespace Testing {
namespace {
constexpr int SlimeTemplateId = 101;
constexpr int RoundBlastRow = 2; // of the sample's range attacks
constexpr int EndlessHitPoints = 10'000'000;
} // namespace

int BulletTest::AddSkill(emSkillType type, const std::string& magic, int childId, const std::string& relation) {
    const int id = nextId++;
    // The name ties the parts together: id 90000 gives Test90000 as file name, as key in the JSON
    // and as ClassName of the row.
    const std::string name = "Test" + Of(id);
    AddFile("Setting/Skill/Json/" + name + ".json", "{\"" + name + "\": {" + magic + "}}");
    AddRow("Skill/FightSkill.txt", {{"SkillId", Of(id)},
                                    {"ClassName", name},
                                    {"SkillType", Of(static_cast<int>(type))},
                                    {"ChildID", Of(childId)},
                                    {"Relation", relation}});
    return id;
}

int BulletTest::AddBlast() { return AddSkill(emSkillType::emKSKILL_TYPE_RANGE, R"("Weapon": [10])", RoundBlastRow); }

// Reads nextId without advancing it; AddSkill at the end takes the same number and moves on.
// Prefab, effect, bullet and skill therefore share one id, 90000 for the first shot, and ChildID
// leads from the skill to its bullet. Adding another skill in between would break that link.
int BulletTest::AddShot(const Shot& shot) {
    const std::string row = Of(nextId);
    AddFile("Resources/Prefabs/Bullet/Test" + row + ".prefab", "{" + shot.prefab + "}");
    AddRow("Skill/BulletEff.txt", {{"Id", row}, {"BulletPath", "Test" + row}});

    Cells cells = {{"Id", row},
                   {"LifeTime", Of(shot.life)},
                   {"MoveType", Of(static_cast<int>(shot.kind))},
                   {"MoveParams", shot.move},
                   {"HomingParams", shot.homing},
                   {"BulletEffIndex", row}};
    // These cells follow the ones above and don't replace them, unlike in DuelTest.
    cells.insert(cells.end(), shot.cells.begin(), shot.cells.end());
    AddRow("Skill/Bullet.txt", cells);

    const std::string magic = R"("Weapon": [10])" + (shot.magic.empty() ? "" : ", " + shot.magic);
    return AddSkill(emSkillType::emKSKILL_TYPE_BULLET, magic, nextId);
}

Engine::Ref<SchoolAIController> BulletTest::SpawnTarget(Vec3 position) {
    const auto monster = SpawnDummy(SlimeTemplateId, position);
    CountHitsOn(monster);
    return monster;
}

// SpawnTarget has already called this for its monster; a second call would add another handler and
// count each hit twice.
void BulletTest::CountHitsOn(const UnitRef& unit) {
    unit->DamageCom()->BaseHitPoint = EndlessHitPoints;
    unit->DamageCom()->dodgeRate = 0;
    // Comes after the base value, so that the unit is filled up to its new maximum.
    unit->SetCurrHitPoint(unit->MaxHitPoint());
    // The handler owns a share of the map, so it stays valid even if the unit outlives the test.
    // It keeps the unit's id rather than a reference, so the unit doesn't refer to itself.
    unit->OnTakeDamageEvent.Add([hits = hits, id = unit.Id()](const OnTakeDamageInfo& hit) {
        ++(*hits)[{id, hit.SkillId}];
    });
}

// A pair without an entry is created with 0, so a unit that was never hit gives 0.
int BulletTest::HitsOn(const UnitRef& unit, int skill) const { return (*hits)[{unit.Id(), skill}]; }

BulletTest::BulletRef BulletTest::Fire(int skill, std::optional<Vec3> targetPosition) {
    return FireFrom(Girl(), skill, Muzzle, Vec3::Forward, targetPosition);
}

BulletTest::BulletRef BulletTest::FireFrom(const UnitRef& launcher, int skill, Vec3 position, Vec3 direction,
                                           std::optional<Vec3> targetPosition) {
    const Game::ShotPose pose{position, Engine::Rotation::Along(direction)};
    launcher->CastSkill(skill, /*level=*/1, nullptr, targetPosition, {.pose = pose});
    return Game::SchoolBulletBase::FindBullet(launcher, skill);
}

std::vector<BulletTest::BulletRef> BulletTest::BulletsOf(int skill) {
    constexpr float everywhere = 1000;
    // A full circle with a radius of 1000 takes in the whole floor of 60 by 60 metres; bullets of
    // other skills are then removed.
    auto bullets = Game::SchoolBulletBase::OverlapSector({}, Vec3::Forward, everywhere, 360);
    std::erase_if(bullets, [skill](const BulletRef& bullet) { return bullet->SkillID != skill; });
    return bullets;
}
} // namespace Testing
