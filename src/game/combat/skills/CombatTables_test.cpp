/*
 * Checks four parts of the combat tables inside a running battle: monster strengths, the refusal
 * to drop them, the limit on effects and the developer switch for short cool-downs. Each test
 * calls StartBattle before it touches the singletons, and only the cool-down test asks for a girl
 * in the battle.
 */
#include "game/combat/skills/NpcDataMgr.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/skills/SkillCDDebuger.h"
#include "game/combat/skills/SkillEffectFilter.h"
#include "game/package/PackageInfo.h"
#include "testing/fight/BattleTest.h"

using namespace Game;

using CombatTablesTest = Testing::BattleTest;

TEST_F(CombatTablesTest, ScalesTheBaseStrengthOfTheKindOfLevel) {
    AddFile("Setting/Skill/MonsterStrength/VariableStrength.json", R"({"7": {"HP": 1.5}})");
    StartBattle({.girls = 0});
    NpcDataMgr& data = *NpcDataMgr::Instance;
    data.LoadBaseStrengthConfig(R"({"tbBaseStrength": {"701": "test"}, "test": {"HP": [[1, 80], [3, 160]],
        "ATK": 1, "Defence": 0, "CritRate": 0, "AddMoveRate": 0, "Energy": 0}})",
                                /*isContent=*/true);

    const auto strength = data.GetMonsterStrength(7);
    ASSERT_NE(strength, nullptr);
    // Level 2 lies halfway between 80 at level 1 and 160 at level 3, which gives 120; the HP
    // factor 1.5 of kind 7 makes it 180.
    EXPECT_EQ(SchoolTools::ArrValue2IntbyLevel(strength->BaseHitPoint, 2), 180);
    // A second request must yield the very same object, not an equal copy.
    EXPECT_EQ(data.GetMonsterStrength(7), strength);

    EXPECT_EQ(data.GetEliteStrength(emMonsterType::EliteBlue, 21)->HP, 4.5f);
    EXPECT_FALSE(data.GetEliteStrength(emMonsterType::Boss, 1));
}

TEST_F(CombatTablesTest, StayWhileALevelRuns) {
    StartBattle({.girls = 0});
    Testing::ExpectError("is refused while a level runs");
    RunLua("NpcDataMgr.Destroy()");
    EXPECT_NE(NpcDataMgr::Instance, nullptr);
}

TEST_F(CombatTablesTest, TheEffectFilterCountsAllButExemptEffects) {
    StartBattle({.girls = 0});
    SkillEffectFilter& filter = SkillEffectFilter::ins();
    for (int count = 0; count < filter.GetEffectCountMax(); ++count) EXPECT_TRUE(filter.SkillHandle("Hit"));
    EXPECT_FALSE(filter.SkillHandle("Hit"));
    // The limit is used up by now, yet this effect still passes.
    EXPECT_TRUE(filter.SkillHandle("Particle/Explosion"));
}

TEST_F(CombatTablesTest, ShortCoolDownsNeedDeveloperCommands) {
    StartBattle({.girls = 1});
    const auto debugger = Find("Level")->GetOrAdd<SkillCDDebuger>();
    PackageInfo::Instance = std::make_shared<PackageInfo>();
    // The forbidden touch comes first and must leave short cool-downs off.
    for (const bool isForbidden : {true, false}) {
        PackageInfo::Instance->disablegm = isForbidden;
        debugger->TouchSkillCD();
        EXPECT_EQ(SkillCDDebuger::IsShortCD(), !isForbidden);
    }
}
