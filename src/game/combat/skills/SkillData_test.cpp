/*
 * Checks skill data from raw table values up to the texts and script calls built on them, inside a
 * duel that the fixture starts. Cases that need their own skills, rows or files add them before
 * StartDuel; after it they query DamageConfig, SkillData or the units. The expected numbers pin
 * down the units of the tables: times count 20 to a second, and attribute rates such as
 * AddDamage_r count in thousandths.
 */
#include "game/combat/skills/AIDrop.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/combat/skills/SkillData.h"
#include "game/combat/skills/SkillDescription.h"
#include "game/combat/skills/SkillValueText.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/fight/drops/DropObject.h"
#include "testing/fight/DuelTest.h"

using namespace Game;
using testing::ElementsAre;
using testing::HasSubstr;

using SkillDataTest = Testing::DuelTest;

TEST_F(SkillDataTest, BuildsEachSkillOnceForItsLevelAndEnchantments) {
    constexpr int Shot = 1001, Sweep = 1002, Encourage = 1012;
    StartDuel();
    DamageConfig& config = *DamageConfig::Instance;

    // Level 0 means the skill isn't learnt, so there is no magic object at all, rather than one
    // with zero values.
    EXPECT_EQ(config.GetSkillMagic(Sweep, 0), nullptr);
    EXPECT_EQ(config.GetSkillMagic(Sweep, 10)->Value(magic_Weapon), 5000) << "from a value table";
    EXPECT_EQ(config.GetSkillMagic(Encourage, 4)->Value(magic_AddAura, 3), 4) << "-1 is the skill's own level";
    // Compares pointers. Enchantment 1 changes nothing in Shot, so asking with it must give the
    // very object that the plain lookup gives.
    EXPECT_EQ(config.GetSkillMagic(Shot, 1, {{1, 5}}), config.GetSkillMagic(Shot, 1));

    // Enchantment 1 at level 5 raises the second Stun value from 30 to 60, which is 1.5 s to 3 s,
    // and leaves the first at 1000.
    const auto enchanted = config.GetSkillMagic(Sweep, 1, {{1, 5}});
    EXPECT_THAT(enchanted->Values(magic_Stun), ElementsAre(1000, 60));
    girl->AddSkillEnchant(1, 5);
    // The girl's own lookup must end at the same shared object as the explicit enchantment set.
    // Once the enchantment is removed, the plain value of 30 must return, so building the
    // enchanted form must not alter the plain one.
    EXPECT_EQ(girl->GetSkillMagic(Sweep, 1), enchanted);
    girl->RemoveSkillEnchant(1);
    EXPECT_THAT(girl->GetSkillMagic(Sweep, 1)->Values(magic_Stun), ElementsAre(1000, 30));
}

// Mul counts in thousandths, so 1500 is one and a half times. 7 × 1500 / 1000 = 10.5 is cut to 10.
// 100,000,000 × 1500 is 1.5 × 10^11, far above the 32-bit limit of about 2.1 × 10^9, although the
// final 150,000,000 fits; the product therefore needs a wider type than the result.
TEST_F(SkillDataTest, MultipliesWithoutOverflow) {
    const int heavy = AddSkill(R"("Splash": [7, 100000000])");
    AddRow("Skill/SkillEnchant.txt", {{"ID", "2"}, {"ClassName", "Half"}});
    AddFile("Setting/Skill/Enchant/Weapons.json",
            R"({"Long": {}, "Half": {"more": {"RelatedSkillId": )" + std::to_string(heavy) +
                R"(, "magic": {"Splash": {"value1": {"Mul": 1500}, "value2": {"Mul": 1500}}}}}})");
    StartDuel();
    EXPECT_THAT(DamageConfig::Instance->GetSkillMagic(heavy, 1, {{2, 1}})->Values(magic_Splash),
                ElementsAre(10, 150'000'000));
}

TEST_F(SkillDataTest, CutsTheCoolDownOfHerTacticalSkill) {
    // The 200 after the comma is the cooldown in twentieths of a second, so 10 s.
    const int skill = AddSkill("", {{"CD", "1,200"}});
    StartDuel();
    girl->tacticalSkill1Id = skill;
    girl->tacticalSkillCDRate = 0.8f;
    girl->tacticalSkillCDMagicTime = 2;

    // The rate applies before the seconds come off: 10 × 0.8 − 2 = 6. The other order would give
    // (10 − 2) × 0.8 = 6.4.
    EXPECT_FLOAT_EQ(SkillData::GetSkillCD(skill, 1, Girl().Get()), 6);
    EXPECT_FLOAT_EQ(SkillData::GetSkillCD(skill, 1, Girl().Get(), /*realCD=*/true), 10);
    // A negative rate would make the cooldown negative; the result stops at 1 s.
    girl->tacticalSkillCDRate = -1;
    EXPECT_FLOAT_EQ(SkillData::GetSkillCD(skill, 1, Girl().Get()), 1);
}

TEST_F(SkillDataTest, KeepsTheStrongestOfComparableSkills) {
    // The first value of `weak` is the larger one when signs count, 100 against -100, yet `strong`
    // has to win, so a plain comparison of first values would fail here.
    const int weak = AddBuff(R"("AddDamage_r": [100, 5])"), strong = AddBuff(R"("AddDamage_r": [-100, 7])");
    const int sturdy = AddBuff(R"("AddHPMaxVal": [200], "AddHPMaxVal_r": [100], "AddHPMaxVal_ult": [50])");
    StartDuel();

    std::vector<SkillInfo> skills;
    // `weak` comes both before and after `strong`: the first time it must be replaced, the second
    // time it must neither displace `strong` nor be appended. `sturdy` has other attributes and
    // stays beside them.
    for (const int skill : {weak, sturdy, strong, weak}) SkillData::CompareExSkill(skills, skill, 1);
    EXPECT_THAT(skills, testing::UnorderedElementsAre(testing::Field(&SkillInfo::Id, strong),
                                                      testing::Field(&SkillInfo::Id, sturdy)));
    // The flat bonus comes first, then the rate in thousandths, then the final bonus: (1000 + 200)
    // × 1.1 + 50 = 1370. The rate doesn't multiply the last 50.
    EXPECT_EQ(SkillData::GetHpWithSkills(1000, skills), 1370);
}

TEST_F(SkillDataTest, DescribesTheSampleSkills) {
    StartDuel();
    for (const int skill : {1002, 1005, 1007, 1008, 1010, 1012, 1015}) {
        const std::string text = SkillData::GetSkillDescription(skill, 1);
        EXPECT_NE(SkillData::GetSkillName(skill), "") << skill;
        // A brace left in the text would be a placeholder that was never filled; the other
        // fragments come from failed value expressions.
        EXPECT_THAT(text, Not(AnyOf(testing::IsEmpty(), HasSubstr("Err"), HasSubstr("not find"), HasSubstr("{"))))
            << skill;
    }
    EXPECT_THAT(SkillData::GetSkillDescription(1002, 10), HasSubstr(">500%</color>"));
}

TEST_F(SkillDataTest, ReadsEveryKindOfValueExpression) {
    // `echo` is reachable from the tested skill in two ways, cast by the automatic skill `onHit`
    // and listed as a sub-skill, so both paths must show its 1234 as 123.4%.
    const int echo = AddSkill(R"("Weapon": [1234])");
    const int onHit = AddAutoSkill(101, echo, {{"CastPercent", "250"}, {"MinPerCastTime", "30"}, {"ExtParam1", "40"}});
    const int skill =
        AddBuff(Engine::Text::Format(R"("AddDamage_r": [-150], "Superposition": [3], "AutoSkill": [{0}, 1],
                                        "SubSkillList": [0, {1}], "Enchant": [1, 1])",
                                     onHit, echo),
                {{"CD", "1,231"}});
    StartDuel();

    // Positions in an attribute count from 1, and signs are dropped. `&50` adds to the raw value
    // first: -150 + 50 shows as 10%, 250 + 50 as 30%. `MAX` multiplies by the Superposition of 3,
    // so 15% becomes 45%. The same 40 reads as 2 seconds with `_T` and as 4% with `_R`.
    const std::pair<const char*, const char*> expressions[] = {
        {"AddDamage_r.1", "15%"},
        {"AddDamage_r.1&50", "10%"},
        {"AddDamage_r.1.MAX", "45%"},
        {"AddDamage_r.2", "Err Idx or other"},
        {"AddDamage_r", "Err Idx or other"},
        {"NoSuchMagic.1", "Err Idx or other"},
        {"Superposition.1", "not find SkillDesInfo from Superposition"},
        {"SKILL.cd", "11.55"},
        {"AUTOSKILL.RATE&50", "30%"},
        {"AUTOSKILL.PerCastTime", "1.5"},
        {"AUTOSKILL.EXTPARM1_T", "2"},
        {"AUTOSKILL.EXTPARM1_R", "4%"},
        {"AUTOSKILL.Weapon.1", "123.4%"},
        {"SUBSKILLLIST.1.Weapon.1", "123.4%"},
        {"SUBSKILLLIST.2.Weapon.1", "Err SubSkill"},
        {"ENCHANT.1.Stun.2", "0.5s"},
        {"ENCHANT.1.Stun.1", "Err Enchant"},
        {"SPECIALENCHANT.1.Stun.2", "Err SpecialEnchant"},
        {"1002.Stun.2", "1.5s"},
    };
    // Holds the shared object for the whole loop, since GetValue receives just a raw pointer.
    const auto magic = DamageConfig::Instance->GetSkillMagic(skill, 1);
    for (const auto& [expression, text] : expressions)
        EXPECT_EQ(SkillValueText::GetValue(magic.get(), expression, 1, {}), text) << expression;

    const auto shown = SkillDescription::GetSkillMagicInfo(skill, 1);
    EXPECT_EQ(shown->Get(magic_Weapon).szValue, "123.4%") << "from the automatic skill";
    // The enchantment's Stun time is its second value, at position 1, hence the key with 1 × 2^24
    // added.
    EXPECT_EQ(shown->Get(magic_Stun + (1 << 24)).szValue, "0.5s") << "from the enchantment";
}

TEST_F(SkillDataTest, AMonsterDropsForEachStepOfHealthLost) {
    constexpr int HealthPack = 3;
    StartDuel();
    const auto drop = monster->Controller->Object()->Add<AIDrop>();
    drop->itemId = HealthPack;
    drop->itemPer = 2;
    Testing::StepFrames(1);

    // Sums the counts of the pieces rather than the number of pieces, as one piece can stand for
    // several items.
    const auto dropped = [] {
        int count = 0;
        for (const auto& [piece, item] : DropObject::InsDic) count += piece->count;
        return count;
    };

    // A step is 1000 hit points. 2.6 steps count as three, and the rest is owed.
    for (const auto& [hitPoints, drops] : {std::pair(97'400, 6), {96'500, 6}, {100'000, 6}, {95'900, 8}}) {
        // At 97,400 three steps are paid, 3 × 2 = 6. At 96,500 the loss beyond those is half a
        // step and pays nothing. Healing to 100,000 must not reset the account: at 95,900 the
        // total loss is 4.1 steps, so one more step is paid and the count is 8, not 14.
        monster->SetCurrHitPoint(hitPoints);
        Testing::StepSeconds(0.5);
        EXPECT_EQ(dropped(), drops) << hitPoints;
    }
}

TEST_F(SkillDataTest, AnswersScripts) {
    StartDuel();
    // `paths` is a Lua global on purpose, because a later expression in the list reads what this
    // call put into it.
    RunLua("paths = Game.LuaUtils.CreateStringList(); SkillData.GetSkillPrefabList(1002, paths, nil)");
    // Each string is a Lua expression that must be true. In the arguments of `find`, `%%` is Lua's
    // pattern escape for one percent sign. A nil in place of an optional argument must act like
    // leaving it out.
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
             "#paths >= 2 and paths:Contains('Particle/Hit')",
             "#SkillData.GetEvadeCD() == 3 and SkillData.GetHpWithSkills(100, {SkillInfo(1002, 1)}) == 100",
             "SkillData.GetSkillDescription(1002, 0) == 'From level 2'",
             "SkillData.PreviewSkillDescription(1002, 1, 10):find('500%%') ~= nil",
             "SkillDescription.PreviewSkillDescriptionSum(1002, 2, 3):find('</color>/<color=#0096ff>') ~= nil",
             "SkillDescription.GetDescriptionSum(1002, 10, nil, false, 'red'):find('<color=red>500%%') ~= nil",
             "SkillDescription.GetDescValue(1002, 10) == 500",
             "SkillDescription.GetSkillMagicInfo(1002, 10)[397].Value == 5000",
             "SkillDescription.GetSkillMagicInfo(1002, 0) == nil",
             "SkillDescription.MagicVal2String(6, 2550) == '25.5%' and SkillDescription.GetSpstName(12) == 'Null'",
             "#SkillDescription.GetRestraintInfoATK(0) == 3",
             "NpcDataMgr.Instance:GetMonsterTemplateInfo(101).StrengthID == 101",
             "NpcDataMgr.Instance:GetMonsterStrength(103).ContainingEnergy == 6",
             "NpcDataMgr.Instance:GetGirlSKillConfig(1, 1) == nil",
             "Game.BreakState.DamageReduce == 0.5",
         })
        EXPECT_TRUE(Eval<bool>(holds)) << holds;
}
