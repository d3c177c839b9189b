/*
 * Plays short duels and checks what the fight's log, star goals and damage statistics have
 * recorded, then how scripts read them. The fixture tests call StartDuel first, because the girl,
 * the monster and the player records they use belong to a running duel. They then hit, kill,
 * switch or step time, and compare the shared static records with figures worked out by hand. The
 * burst and report tests need no duel and feed their data in directly.
 */
#include "game/fight/level/GameMode.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/Kills.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/utils/Utils.h"
#include "testing/fight/DuelTest.h"

using namespace Game;
using testing::ElementsAre;

namespace {
// The skill is added while the fixture is built, so it exists before a test starts its duel.
struct ResultsTest : Testing::DuelTest {
    const int shot = AddSkill(R"("Weapon": [500])");

    // Dereferences the first record unchecked, so the log must already hold a player.
    static PlayerList::player& Player() { return *LevelLog::players->Item(0); }

    void Kill(const Unit& victim) {
        // With one hit point left, a single hit is enough to kill, whatever the victim's level.
        victim->SetCurrHitPoint(1);
        girl->CastDamageSkill(shot, 1, victim.get());
    }
};
} // namespace

TEST(KillsTest, FindsTheLongestBurst) {
    const auto burst = [](std::vector<PlayerList::player::info> kills) { return Kills::LongestBurst(kills, 1); };
    EXPECT_EQ(burst({}), 0);
    // Kills 1.01 seconds apart miss the one-second window, and a kill with no follower counts as
    // 0.
    EXPECT_EQ(burst({{1, 0}, {2, 1.01f}}), 0);
    // The kills at 0.5 and 1 follow the first and give 2; the one at 2.1 comes 1.1 seconds after
    // its predecessor and adds nothing.
    EXPECT_EQ(burst({{1, 0}, {2, 0.5f}, {3, 1}, {4, 2.1f}}), 2);
}

TEST_F(ResultsTest, TheLogIgnoresUnknownPlayersAndGirls) {
    StartDuel();
    // Only player 1 is in the fight and she has no girl 9, so 50 is added once to the player's
    // total and to no girl.
    for (const PlayerNumber player : {0, 1, 2}) LevelLog::OnDamage(player, 50, 9);
    LevelLog::OnHurt(1, 30, 20, 0);
    // The values sit on both sides of the band edges: 5 falls in the first band, 6 and 15 in the
    // second, 16 and 25 in the third, 26 and 31 in the fourth, 32 in the last. Each report also
    // counts as one second.
    for (const int frames : {5, 6, 15, 16, 25, 26, 31, 32}) {
        const int seconds = Player().totalTime;
        LevelLog::OnUpdateFps(frames);
        EXPECT_EQ(Player().totalTime, seconds + 1);
    }

    EXPECT_EQ(Player().TotalDamage, 50);
    EXPECT_EQ(Player().girls[0]->TotalDamage, 0);
    // Both amounts of the hurt count here, 30 + 20, while AllDamage below takes only the 30.
    EXPECT_EQ(Player().girls[0]->TotalHurt, 50);
    EXPECT_EQ(LevelAchieve::AllDamage(), 30);
    EXPECT_THAT(LevelLog::Ins->lstFps(), ElementsAre(1, 2, 2, 2, testing::Ge(1)));

    // A late report after Destroy must neither crash nor bring the data back.
    LevelLog::Destroy();
    LevelLog::OnDamage(1, 50, 0);
    EXPECT_FALSE(LevelLog::HasData());
}

TEST_F(ResultsTest, TheLogNotesLoadoutCastsAndEnd) {
    StartDuel(PlainMonster, /*girls=*/2);
    const auto& data = *Girl()->fightingData;
    LevelLog::InitFightingData(0, std::make_shared<CardGroup>(data.mainCard, data.Weapon));
    const LevelLog::GirlInfo& first = *Player().girls[0];
    EXPECT_EQ(first.MainCardGdpl, "1-1-1-1");
    EXPECT_EQ(first.WeaponCardGdpl, "2-1-1-1");
    EXPECT_EQ(first.PartsDimention, "0;0;0;0");
    EXPECT_EQ(first.PartsAffixSkill, "NULL");

    for (const int skill : {first.SkillId_1, DamageCompent::DashSkillId, shot}) LevelLog::OnUseSkill(1, skill, 0);
    EXPECT_EQ(LevelLog::Ins->SkillCast(), 2);
    EXPECT_EQ(first.displacementSkillCast, 1);

    Testing::StepSeconds(2);
    LevelLog::SwitchGirl(0, 1);
    // Read from the level's clock at the moment of the switch, so that the first girl's time is
    // compared with the log's own reckoning.
    const int switchedAt = LevelLog::LevelTime();
    Testing::StepSeconds(3);
    Girl(1)->DamageCom()->SetCurrHitPoint(0);
    LevelLog::GameEnd(emGameEndType::GET_Fail);

    EXPECT_EQ(LevelLog::Ins->CompleteType(), 3);
    EXPECT_EQ(first.RoleTime, switchedAt);
    const LevelLog::GirlInfo& second = *Player().girls[1];
    // The second girl fights for the 3 seconds after the switch; her RoleBlank of 2 matches the 2
    // seconds before it.
    EXPECT_EQ(std::tuple(second.RoleTime, second.SwitchTimes, second.IsDead, second.RoleBlank), std::tuple(3, 1, 1, 2));
}

TEST_F(ResultsTest, TheLoadoutKeepsDeputiesAndRunesInTheirSlots) {
    StartDuel();
    const auto& data = *Girl()->fightingData;
    const auto group = std::make_shared<CardGroup>(data.mainCard, data.Weapon);
    // Slots count from 0, so this is the middle of the three deputies, yet its level appears in
    // the field ending in _2.
    group->SetDeputyCharacterCard(1, Utils::GetNewCard(1, 2, 1, 1, /*level=*/7, /*breakLevel=*/0));
    const auto rune = Utils::GetNewRune(3, 1, 1, 1, {}, /*level=*/2, /*breakLevel=*/0);
    group->SetRuneItem(3, rune);
    // Set after the rune joined the group but before the log reads it. The last two digits of each
    // id are noted, 10203 as 3 and 10415 as 15, and the absent third skill as 0.
    rune->SubSkillID = {10203, 10415};

    LevelLog::InitFightingData(0, group);
    const LevelLog::GirlInfo& info = *LevelLog::GetGirl(0);
    EXPECT_THAT(info.SupportCardGdplArr, ElementsAre("NULL", "1-2-1-1", "NULL"));
    EXPECT_EQ(info.SupportCardLevel_2, 7);
    EXPECT_THAT(info.RuneItemSkillTypeArr, ElementsAre("NULL", "NULL", "NULL", "3-15-0"));
}

TEST_F(ResultsTest, TotalsStopAtTheLargestInt) {
    StartDuel();
    // Two billion fits in a 32-bit int but twice that does not, so repeated kills must run into
    // the cap instead of wrapping round.
    girl->nAllWeaponDamage = 2'000'000'000;
    for (int kill = 0; kill < 3; ++kill) Kill(AddMonster(3));

    EXPECT_EQ(Player().TotalDamage, std::numeric_limits<int>::max());
    EXPECT_EQ(DamageStatistic::GetGirlInfoByIdx(0)->weaponDamage, std::numeric_limits<int>::max());
}

TEST_F(ResultsTest, StarsFollowTheFight) {
    StartDuel(PlainMonster, /*girls=*/2);
    const Unit second = AddMonster(3);
    Kill(monster);
    Kill(second);
    // Half of her 1000 hit points, so goal 20 holds for 50 and fails for 51.
    girl->SetCurrHitPoint(500);
    girl->AddSpecialState(emSpecialState::ForbiddenWeapon, 1000, 1, nullptr, shot);
    // Just one of the two casts falls on the counted side of 20, so goal 25 holds for a count of 1
    // and fails for 2.
    for (const int energy : {10, 30}) LevelAchieve::OnUseSkill(energy);
    Testing::StepFrames(2);

    const int weapon = static_cast<int>(girl->currWeaponType);
    const int role = Girl()->fightingData->mainCard->RoleType();
    Girl()->fightingData->Weapon->everAttack = true;

    // Many goals appear twice, with an argument that just holds and one that just fails: the two
    // kills satisfy goal 17 with 2 but not with 3.
    const struct {
        int id, arg1, arg2;
        bool holds;
    } stars[] = {{1, 0, 0, false},
                 {3, 1, 0, true},
                 {4, weapon, 0, true},
                 {4, weapon + 1, 0, false},
                 {6, 0, 0, false},
                 {8, 1, 0, true},
                 {8, 2, 0, false},
                 {9, 2, 0, false},
                 {10, 100, 0, true},
                 {11, 1, 0, false},
                 {17, weapon, 2, true},
                 {17, weapon, 3, false},
                 {20, 50, 0, true},
                 {20, 51, 0, false},
                 {21, weapon, 0, false},
                 {43, weapon, 0, true},
                 {24, 0, 0, true},
                 {45, 0, 0, false},
                 {25, 1, 20, true},
                 {25, 2, 20, false},
                 {26, 12, 0, true},
                 {26, 17, 0, false},
                 {27, 1, 1, false},
                 {30, 0, 0, false},
                 {31, 1, 0, false},
                 {33, 1, 1, false},
                 {42, 2, PlainMonster, true},
                 {41, 1, PlainMonster, false},
                 {46, role + 1, 0, false},
                 {47, role, 0, false},
                 {50, 0, 2, true},
                 {51, role, 2, true},
                 {51, role, 3, false},
                 {52, 0, 0, false}};

    for (const auto& [id, arg1, arg2, holds] : stars)
        EXPECT_EQ(LevelAchieve::IsReachStarGold(id, arg1, arg2), holds) << id << " with " << arg1 << ", " << arg2;

    // Two kills at the same moment give 1, as the first of a burst is not counted.
    EXPECT_EQ(LevelAchieve::GetKillCountByTime(1), 1);
    EXPECT_EQ(Player().killMonster[0], 2);

    // Destroy resets the timed count but must leave the kills per monster kind readable.
    LevelAchieve::Destroy();
    EXPECT_EQ(LevelAchieve::GetKillMonsterCount()[0], 2) << "the result screen still reads it";
    EXPECT_EQ(LevelAchieve::GetKillCountByTime(1), 0);
}

TEST_F(ResultsTest, StatisticsCountAWindowApart) {
    StartDuel(PlainMonster, /*girls=*/3);
    DamageStatistic& statistics = *DamageStatistic::Ins();
    EXPECT_THAT(statistics.GetDamageRank(), testing::IsEmpty());

    // Each hit deals 400. All three make up the total of 1200, but only the one between Begin and
    // End enters the limits. The single girl who dealt damage holds 100 percent of the rank.
    DamageOf(shot);
    statistics.Begin();
    DamageOf(shot);
    statistics.End();
    DamageOf(shot);
    EXPECT_EQ(statistics.GetTotalDamage(1), 1200);
    EXPECT_EQ(DamageStatistic::GetAllTotalDamage(statistics.limits), 400);
    EXPECT_THAT(statistics.GetDamageRank(), ElementsAre(100));

    // Taken as a baseline, because a shield counts as healing: 90 for each of the three girls adds
    // 270.
    const int healed = statistics.allPlayers.totalHeal();
    statistics.OnAddShield(*squad, 90, 0, shot, /*isAuto=*/false);
    EXPECT_EQ(statistics.allPlayers.totalHeal(), healed + 270);
}

TEST(StatisticReportTest, ListsSkills) {
    const auto girl = std::make_shared<PlayerStatisticInfo>();
    girl->skills[101] = {.skillId = 101, .castCount = 3, .totalDamage = 300, .totalPower = 3000, .skillName = "A"};
    girl->skills[102] = {.skillId = 102, .castCount = 1, .totalDamage = 100, .totalHeal = 90, .totalPower = 600};

    EXPECT_EQ(girl->GetSkillDamageDataStr(), "101-A-300-3-3000‰|102--100-1-600‰");
    // The null entry is skipped and the girl given twice is added up: 90 healed in 1 cast becomes
    // 180 in 2. Skill 101 healed nothing and is left out, and a missing name reads "lack".
    EXPECT_EQ(PlayerStatisticInfo::GetSkillHealDataStr({girl, nullptr, girl}), "102-lack-180-2");
    EXPECT_EQ(girl->GetSPower(180), 2);
    // The last columns are damage per cast and share of the total: 300 / 3 is 100, and 300 of 400
    // is 75%.
    EXPECT_THAT(girl->toStr(), testing::EndsWith("101\t\t300\t3\t100\t75%\r\n102\t\t100\t1\t100\t25%\r\n"));
}

TEST_F(ResultsTest, AnswersScripts) {
    StartDuel();
    DamageOf(shot);
    // Leaves the three classes in Lua globals for the expressions below, and checks that a nil
    // group and a nil count are accepted.
    RunLua("Log, Achieve, Statistic = Game.LevelLog, Game.LevelAchieve, Game.DamageStatistic\n"
           "Log.SetLevelId('1-2'); Log.InitFightingData(0, nil); Achieve.SetProKillCount(nil)");
    for (const char* holds : {
             "Log.HasData and Log.LevelId == '1-2'",
             "Log.Ins.TotalDamage == 400 and Log.players.size == 1",
             "Log.GetGirl(9) == nil",
             "Achieve.IsReachStarGold(3, 1) and not Achieve.IsReachStarGold(1, 0, 0, 0)",
             "Achieve.IsAttributeType(0) and Achieve.AllIsAttributeType(0, nil)",
             "Achieve.GetGirlNum() == 1 and Achieve.MaxHp() == 1000",
             "Achieve.GetEachWaveEnemy() == nil and Achieve.CheckSuit(5) == ''",
             "Statistic.Ins:GetTotalDamage(1) == 400 and Statistic.Ins.allPlayers.weaponDamage == 400",
             "Statistic.GetGirlInfoByIdx(1, 0).fireCount == 1 and Statistic.GetGirlInfoByIdx(5) == nil",
         })
        EXPECT_TRUE(Eval<bool>(holds)) << holds;
}
