#pragma once
#include "engine/scene/Scene.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/effects/EffectPool.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "testing/Near.h"
#include "testing/fight/BattleTest.h"

namespace Testing {
// A battle for the tests of units and girls, with short ways to add content and to hit somebody.
class UnitsTest : public BattleTest {
  protected:
    using Cells = std::vector<std::pair<std::string, std::string>>;
    using UnitRef = Engine::Ref<SchoolBaseController>;
    using Vec3 = Engine::Vec3;

    static constexpr int Slime = 101;
    static constexpr int Boss = 110;
    static constexpr int PlainHit = 25100; // a skill without magic

    // Adds a skill whose magic is this JSON object.
    void AddSkill(int id, Cells cells, const std::string& magic = "{}") {
        const std::string name = "Test" + std::to_string(id);
        cells.insert(cells.begin(), {{"SkillId", std::to_string(id)}, {"ClassName", name}});
        AddRow("Skill/FightSkill.txt", cells);
        AddFile("Setting/Skill/Json/" + name + ".json", "{\"" + name + "\": " + magic + "}");
    }

    // Adds a buff that its caster gives itself.
    void AddBuff(int id, Cells cells = {}, const std::string& magic = R"({"Statetime": [2000]})") {
        cells.insert(cells.end(), {{"SkillType", "1"}, {"Relation", "Self"}});
        AddSkill(id, cells, magic);
    }

    void AddPrefab(const std::string& name, std::string_view json = "{}") {
        AddFile("Resources/Prefabs/" + name + ".prefab", json);
    }

    // Returns a wall of 8 by 3 by 0.2 metres across the z axis, as scenery.
    static std::string WallAt(float z, std::string_view tag = "Untagged") {
        return Engine::Text::Format(R"({{"tag": "{1}", "position": [0, 1.5, {0}], "scale": [8, 3, 0.2],
                                        "components": [{{"type": "BoxCollider"}}]}})",
                                    z, tag);
    }

    static void Hit(const UnitRef& victim, int damage, const UnitRef& launcher = {},
                    emDamageAnim animation = emDamageAnim::Null, emAtcResult result = emAtcResult::Hit) {
        const auto com = victim->DamageCom();
        com->DoTakeDamage(SchoolBaseController::GetDamageCom(launcher), PlainHit, result, damage, std::nullopt,
                          /*serverCall=*/false, animation);
    }

    static void Kill(const UnitRef& victim, const UnitRef& launcher = {}) { Hit(victim, 1'000'000, launcher); }

    static Vec3 PlaceOf(const UnitRef& unit) { return {unit->Object()->Position().x, 0, unit->Object()->Position().z}; }

    // From now on, `spawned` lists the instances that the effect pool hands out of this prefab.
    void WatchEffect(const std::string& name) {
        Game::EffectPool::EventEffectPoolSpawn.Add([this, name](const std::string& path, const ObjectRef& effect) {
            if (path == name + ".prefab") spawned.push_back(effect);
        });
    }

    // From now on, `casts` lists the skills that pass the controller's checks.
    void WatchCasts(const UnitRef& unit) {
        unit->OnCastSkill.Add([this](int skillId) { casts.push_back(skillId); });
    }

    std::vector<ObjectRef> spawned;
    std::vector<int> casts;
};
} // namespace Testing
