/*
 * Loads small tables written in the tests, or the sample settings, into the one TeamFightConfig
 * and checks what it keeps, what it passes over and what it answers to C++ and to scripts. A file
 * that a test adds has to be there before Init reads it. The cfg_ values are static, so a test can
 * also set them directly and ask for a score without any load.
 */
#include "game/items/catalogue/ItemMgr.h"
#include "game/online/FightConfig.h"
#include "game/online/team/TeamFightConfig.h"
#include "testing/GameTest.h"

namespace Online {
namespace {
using testing::ElementsAre;
using testing::FieldsAre;
using TeamFightConfigTest = Testing::GameTest;

TEST_F(TeamFightConfigTest, AGapEndsTheOffersOfAWeaponButNotThoseOfADrop) {
    // Level 3 offers 1234 and 7; the empty cell ends the row, so 8 is lost. At level 4 the lone 5
    // has no skill level and is passed over without ending the row. The entry 7,2,2,0 is of kind 2
    // but has four numbers, so it does not count as unique.
    AddFile("Setting/Pvp/TeamFight/2-3-2-2.txt", "a\nb\nLevel\tSkill1\tSkill2\tSkill3\tSkill4\n"
                                                 "0\t9,9\n"
                                                 "3\t1234,3\t7,1,2\t\t8,1\n"
                                                 "4\t5\t6,1,1,0\t7,2,2,0\n");
    // The row for 0 kills is not kept. In the other row, 11 gets the default weight of 100, and 12
    // gets index 1, because the index counts the kept entries and not the columns.
    AddFile("Setting/Pvp/TeamFight/random_skills.txt", "a\nb\nKillCount\tTime\tSkill1\tSkill2\tSkill3\n"
                                                       "0\t1\t9\n"
                                                       "4\t30\t11\t\t12,40\n");
    StartServices();
    TeamFightConfig& config = TeamFightConfig::Ins();
    config.Init();

    std::vector<int> offers;
    std::vector<int> carried;
    Engine::OrderedSet<int> unique;
    for (const int level : {3, 4}) {
        config.GetSkillCfg(0, level)->AddSkillToList(offers, unique);
        config.GetSkillCfg(0, level)->AddCarriedToList(carried);
    }
    EXPECT_THAT(offers, ElementsAre(1234 * 65536 + 3, 0x70001, 0x60001, 0x70002));
    EXPECT_THAT(carried, ElementsAre(0x60001));
    EXPECT_TRUE(unique.size() == 1 && unique.contains(0x70001)) << "only an entry of exactly three numbers is unique";
    EXPECT_FALSE(config.GetSkillCfg(0, 0));

    ASSERT_EQ(config.GetAllRandomSkill().size(), 1u);
    EXPECT_THAT(config.GetRandomSkill(4)->skills, ElementsAre(FieldsAre(11, 100, 0), FieldsAre(12, 40, 1)));
}

TEST_F(TeamFightConfigTest, AMissingWeaponEndsTheLoad) {
    AddFile("Setting/config.txt", "[Game]\nMaxLogLevel = 1\n[Pvp2]\nweapon1 = 2,2,1,1\ndamage_score = 5\n");
    StartServices();
    // Only weapon1 is named, so the load stops at the second weapon and the level table stays
    // empty.
    Testing::ExpectError("Pvp2 weapon is null");
    TeamFightConfig::Ins().Init();

    EXPECT_EQ(TeamFightConfig::Ins().WeaponCount(), 1);
    EXPECT_EQ(TeamFightConfig::Ins().GetLevelUpExp(2), 0);
    EXPECT_EQ(TeamFightConfig::cfg_death_wait_time, 0) << "a missing key is 0, not the value before the load";
    EXPECT_EQ(TeamFightConfig::cfg_damage_score_per, 0) << "no division by a missing damage_max";
}

TEST_F(TeamFightConfigTest, AStreakBetweenTwoStepsGetsTheLastBonus) {
    // A flat list: 3 kills give 10, 5 give 30. A run of 2 is below the first step and gives 0; a
    // run of 4 matches no step and takes the list's last bonus, 30, not the 10 of the step below.
    TeamFightConfig::cfg_kill_score_multi = {3, 10, 5, 30};
    for (const auto& [streak, bonus] : {std::pair(2, 0), {3, 10}, {4, 30}, {5, 30}, {9, 30}})
        EXPECT_EQ(TeamFightConfig::GetKillMaxScore(streak), bonus) << streak;
}

TEST_F(TeamFightConfigTest, AnswersScripts) {
    StartServices();
    Game::ItemMgr::Initialize();
    RunLua("Rules = Online.TeamFightConfig; rules = Rules.Ins; rules:Init()");
    for (const char* claim : {
             "rules.WeaponCount == 5 and Rules.team_kill_count == 20",
             "rules:GetWeaponName(2) == 'Shotgun' and rules:GetWeaponName(5) == '' and rules:GetWeaponIcon(-1) == ''",
             "#rules:GetWeaponGDPL(3) == 4 and rules:GetWeaponGDPL(5) == nil",
             "rules:GetLevelUpExp(2) == 20 and rules:GetLevelUpExp(99) == 0",
             "rules:GetSkillCfg(0, 3):GetSkillCount() == 4 and rules:GetSkillCfg(0, 9) == nil",
             "Rules.GetItemTypeData(1).ID == 3110 and Rules.GetItemTypeData(2) == nil",
             "rules:GetRandomSkill(2).Time == 10",
         })
        EXPECT_TRUE(Eval<bool>(claim)) << claim;

    // The room's type is looked at on each call, so the other list answers without a new Init: 3
    // offers instead of 4.
    FightConfig::RoomType = emRoomType::TypeTeamOccupy;
    EXPECT_EQ(Eval<int>("rules:GetSkillCfg(0, 3):GetSkillCount()"), 3) << "from the tables for capture points";
}
} // namespace
} // namespace Online
