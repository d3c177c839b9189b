/*
 * Tests skill lookup, enchantments, cooldown arithmetic, skill comparison, description text and
 * the script bindings, using the DuelTest fixture. The tests that need extra skills, rows or files
 * add them before StartDuel and query afterwards, an order to keep when adding cases. Expected
 * numbers pin down how steps are ordered and rounded, so a change in either shows up as a
 * different value.
 */
#include "combat/skills/DamageConfig.h"
#include "combat/skills/FightSkillMagic.h"
#include "combat/skills/NpcDataMgr.h"
#include "combat/skills/SkillData.h"
#include "testing/DuelTest.h"

using namespace Game;
using testing::ElementsAre;
using testing::HasSubstr;

using SkillDataTest = Testing::DuelTest;

TEST_F(SkillDataTest, BuildsEachSkillOnceForItsLevelAndEnchantments) {
    constexpr int Shot = 1001, Sweep = 1002, Encourage = 1012;
    StartDuel();
    DamageConfig& config = *DamageConfig::Instance;

    // Level 0 is outside the valid range and yields null, not an object without values.
    EXPECT_EQ(config.GetSkillMagic(Sweep, 0), nullptr);
    EXPECT_EQ(config.GetSkillMagic(Sweep, 10)->Value(magic_Weapon), 5000) << "from a value table";
    // The entry at index 3 is stored as -1 and is replaced by the level asked for, hence 4.
    EXPECT_EQ(config.GetSkillMagic(Encourage, 4)->Value(magic_AddAura, 3), 4) << "-1 is the skill's own level";
    // This compares pointers, not contents. Enchantment 1 does not affect this skill, so the
    // lookup must return the very same object as without it.
    EXPECT_EQ(config.GetSkillMagic(Shot, 1, {{1, 5}}), config.GetSkillMagic(Shot, 1));

    // The map goes from enchantment id to enchantment level. At level 5 the second stun value is
    // 60, against 30 without the enchantment.
    const auto enchanted = config.GetSkillMagic(Sweep, 1, {{1, 5}});
    EXPECT_THAT(enchanted->Values(magic_Stun), ElementsAre(1000, 60));
    girl->AddSkillEnchant(1, 5);
    // The unit must reach the same shared object as the direct lookup, so its enchantments have to
    // form the same key.
    EXPECT_EQ(girl->GetSkillMagic(Sweep, 1), enchanted);
    girl->RemoveSkillEnchant(1);
    // Once the enchantment is removed the plain value 30 must return, which shows that building
    // the enchanted version did not alter the plain one.
    EXPECT_THAT(girl->GetSkillMagic(Sweep, 1)->Values(magic_Stun), ElementsAre(1000, 30));
}

TEST_F(SkillDataTest, MultipliesWithoutOverflow) {
    // The values are chosen for their rounding and size. 7 * 1500 / 1000 is 10.5 and is cut to 10.
    // 100000000 * 1500 is 150000000000, far above the 32-bit limit of 2147483647, though the final
    // 150000000 fits, so the product needs a wider type.
    const int heavy = AddSkill(R"("Splash": [7, 100000000])");
    // The ClassName "Half" ties this row to the key of the same name in the JSON below.
    AddRow("Skill/SkillEnchant.txt", {{"ID", "2"}, {"ClassName", "Half"}});
    AddFile("Setting/Skill/Enchant/Weapons.json",
            R"({"Long": {}, "Half": {"more": {"RelatedSkillId": )" + std::to_string(heavy) +
                R"(, "magic": {"Splash": {"value1": {"Mul": 1500}, "value2": {"Mul": 1500}}}}}})");
    StartDuel();
    EXPECT_THAT(DamageConfig::Instance->GetSkillMagic(heavy, 1, {{2, 1}})->Values(magic_Splash),
                ElementsAre(10, 150'000'000));
}

TEST_F(SkillDataTest, CutsTheCoolDownOfHerTacticalSkill) {
    const int skill = AddSkill("", {{"CD", "1,200"}});
    StartDuel();
    girl->tacticalSkill1Id = skill;
    girl->tacticalSkillCDRate = 0.8f;
    girl->tacticalSkillCDMagicTime = 2;

    // The rate is applied before the seconds are taken off: 10 * 0.8 - 2 = 6. The other order
    // would give (10 - 2) * 0.8 = 6.4.
    EXPECT_FLOAT_EQ(SkillData::GetSkillCD(skill, 1, Girl().Get()), 6);
    EXPECT_FLOAT_EQ(SkillData::GetSkillCD(skill, 1, Girl().Get(), /*realCD=*/true), 10);
    girl->tacticalSkillCDRate = -1;
    // 10 * -1 - 2 = -12, and the result is held at a minimum of 1.
    EXPECT_FLOAT_EQ(SkillData::GetSkillCD(skill, 1, Girl().Get()), 1);
}

TEST_F(SkillDataTest, KeepsTheStrongestOfComparableSkills) {
    // The strong skill has the lower first number, -100 against 100, so a plain signed comparison
    // of that number would pick the wrong one. It does have the larger second number, 7 against 5.
    const int weak = AddBuff(R"("AddDamage_r": [100, 5])"), strong = AddBuff(R"("AddDamage_r": [-100, 7])");
    const int sturdy = AddBuff(R"("AddHPMaxVal": [200], "AddHPMaxVal_r": [100], "AddHPMaxVal_ult": [50])");
    StartDuel();

    std::vector<SkillInfo> skills;
    // The weak skill comes before and after the strong one, so the test covers both replacing a
    // weaker entry and refusing one. The sturdy skill has other magics and must survive beside
    // them.
    for (const int skill : {weak, sturdy, strong, weak}) SkillData::CompareExSkill(skills, skill, 1);
    EXPECT_THAT(skills, testing::UnorderedElementsAre(testing::Field(&SkillInfo::Id, strong),
                                                      testing::Field(&SkillInfo::Id, sturdy)));
    // The flat bonus goes in first, then 100 per thousand, then the last bonus unscaled: (1000 +
    // 200) * 1.1 + 50 = 1370.
    EXPECT_EQ(SkillData::GetHpWithSkills(1000, skills), 1370);
}

TEST_F(SkillDataTest, DescribesTheSampleSkills) {
    StartDuel();
    for (const int skill : {1002, 1005, 1007, 1008, 1010, 1012, 1015}) {
        const std::string text = SkillData::GetSkillDescription(skill, 1);
        EXPECT_NE(SkillData::GetSkillName(skill), "") << skill;
        // A brace left in the text would mean a placeholder was not filled in.
        EXPECT_THAT(text, Not(AnyOf(testing::IsEmpty(), HasSubstr("Err"), HasSubstr("not find"), HasSubstr("{"))))
            << skill;
    }
    // Ties in with the 5000 expected from Value for this skill and level: ten units make one
    // percent, so 5000 is shown as 500%.
    EXPECT_THAT(SkillData::GetSkillDescription(1002, 10), HasSubstr(">500%</color>"));
}

TEST_F(SkillDataTest, AnswersScripts) {
    StartDuel();
    // The strings are script expressions, evaluated one by one to a bool. They also check that
    // trailing arguments may be left out and that nil works for the unit and for the enchantment
    // map.
    for (const char* holds : {
             "SkillData.GetSkillCD(1002, 1) == 10",
             "SkillData.GetSkillCD(1002, 10, nil, true) == 5",
             "SkillData.GetSkillUseCount(1002) == 1",
             "SkillData.GetSkillDistance(1002, 1) == 4",
             "SkillData.GetSkillAngle(1002, 1) == 120",
             "SkillData.GetScatterBulletNum(1004, 1) == 5",
             "SkillData.GetSkillPower(1001, 1) == 1",
             "SkillData.GetSkillIcon(0) == ''",
             "SkillData.GetSkillDescription(1002, 1, nil) == SkillData.GetSkillDescription(1002, 1)",
             "NpcDataMgr.Instance:GetMonsterTemplateInfo(101).StrengthID == 101",
             "NpcDataMgr.Instance:GetMonsterStrength(103).ContainingEnergy == 6",
             "NpcDataMgr.Instance:GetGirlSKillConfig(1, 1) == nil",
             "Game.BreakState.DamageReduce == 0.5",
         })
        EXPECT_TRUE(Eval<bool>(holds)) << holds;
}
