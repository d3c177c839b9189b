#pragma once
#include "game/config/records/Types.h"
#include "testing/fight/BattleTest.h"
#include <map>

class SchoolBaseController;

namespace Game {
class SchoolBulletBase;
}

namespace Testing {
// A battle in which a test invents skills and counts their hits.
//
//     const int shot = AddShot({.move = "10", .magic = R"("PieringBullet": [1])"});
//     StartBattle({.girls = 1});
//     const auto target = SpawnTarget({0, 0, 5});
//     Fire(shot);
//     StepSeconds(1);
//     EXPECT_EQ(HitsOn(target, shot), 1);
class BulletTest : public BattleTest {
  public:
    using Cells = std::vector<std::pair<std::string, std::string>>;
    using UnitRef = Engine::Ref<SchoolBaseController>;
    using BulletRef = Engine::Ref<Game::SchoolBulletBase>;

    static constexpr Engine::Vec3 Muzzle{0, 0.6f, 0};

    // A bullet skill that hurts enemies.
    struct Shot {
        emBulletMoveType kind = emBulletMoveType::Line;
        float life = 2;     // seconds
        std::string move;   // the row's MoveParams
        std::string homing; // and HomingParams
        std::string magic;  // attributes beside the damage, as members of a JSON object
        Cells cells;        // further cells of the bullet's row
        // The members of the prefab's JSON object. The default is a ball of half a metre's radius.
        std::string prefab = R"("components": [{"type": "SphereCollider", "isTrigger": true}])";
    };

  protected:
    // Both return the new skill's id. Call them before the first battle starts.
    int AddShot(const Shot& shot);
    int AddSkill(emSkillType type, const std::string& magic, int childId = 0, const std::string& relation = "Enemy");

    // Adds a skill that hurts its target directly.
    int AddStrike() { return AddSkill(emSkillType::emKSKILL_TYPE_DAMAGE, R"("Weapon": [10])"); }

    // Adds a skill that hurts the enemies within 3 m of the cast's target position.
    int AddBlast();

    // Spawns a monster that stands still, survives any number of hits and counts them.
    Engine::Ref<SchoolAIController> SpawnTarget(Engine::Vec3 position);
    // Makes a unit survive any number of hits, and counts them.
    void CountHitsOn(const UnitRef& unit);
    int HitsOn(const UnitRef& unit, int skill) const;

    // Lets the first girl cast from `Muzzle` along z. Returns the skill's oldest live bullet, or null.
    static BulletRef Fire(int skill, std::optional<Engine::Vec3> targetPosition = {});
    static BulletRef FireFrom(const UnitRef& launcher, int skill, Engine::Vec3 position, Engine::Vec3 direction,
                              std::optional<Engine::Vec3> targetPosition = {});
    // Returns the live bullets of a skill, oldest first.
    static std::vector<BulletRef> BulletsOf(int skill);

  private:
    using Hits = std::map<std::pair<int, int>, int>; // by unit and skill

    int nextId = 90000;
    std::shared_ptr<Hits> hits = std::make_shared<Hits>();
};
} // namespace Testing
