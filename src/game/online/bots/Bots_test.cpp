/*
 * Plays online matches on a room server and checks what the bots do in them: that they wait, walk,
 * take points, attack and stop attacking. Players are addressed by room index, and the helpers
 * reach through a player's team to her girl and the bot beside her. Some tests set timers and
 * places by hand, so that a result is due within a known time.
 */
#include "engine/random/Random.h"
#include "game/combat/girls/ChickenData.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/bots/ECBotController.h"
#include "game/online/bots/TeamFightBot.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/team/OccupyData.h"
#include "game/online/team/OccupyPoint.h"
#include "game/online/team/TeamStages.h"
#include "testing/fight/RoomTest.h"

namespace Game {
namespace {
using namespace Engine;
using Online::EStageType;

class BotsTest : public Testing::RoomTest {
  protected:
    // The bots draw delays, goals and targets at random, so a fixed seed makes the runs repeat.
    BotsTest() { Random::Seed(1); }

    static TeamMember& Girl(int player) { return *Player(player).team->leader; }

    template <class Bot>
    static Bot& BotOf(int player) {
        return *Girl(player).ECBotControl.As<Bot>();
    }

    static void Place(int player, Vec3 position) {
        Girl(player).Object()->SetPosition(position);
        // Code that reads lastPosition would otherwise still see the old place.
        Girl(player).lastPosition = position;
    }

    // Plays until the condition holds, and returns false if that takes longer.
    bool PlayUntil(const std::function<bool()>& condition, double maxSeconds) {
        // The condition runs before each step and again after the loop, so one with side effects,
        // such as stayNear below, acts between the steps.
        for (double played = 0; played < maxSeconds && !condition(); played += StepLength) Play(StepLength);
        return condition();
    }
};

TEST_F(BotsTest, RobotsWaitForTheStartAndThenFightToTheKillLimit) {
    StartServer({.level = TeamLevel, .humans = 1, .robots = 5});
    Play(1);
    const Vec3 start = Girl(6).Position();
    Play(8);
    EXPECT_LT(Distance(Girl(6).Position(), start), 0.1f);
    EXPECT_TRUE(Player(6).team->bAutoController && !Player(1).team->bAutoController);

    ASSERT_TRUE(PlayUntil(&GameMode::IsEnd, 200));
    EXPECT_TRUE(Online::KillData::Current().IsGameOver());
}

TEST_F(BotsTest, RobotsWalkFromPointToPoint) {
    StartServer({.level = PointsLevel, .humans = 1, .robots = 5});
    for (const auto& [index, point] : Online::OccupyData::Current().points) point->Life = 6; // seconds
    ASSERT_TRUE(PlayUntil(&GameMode::IsEnd, 40));

    for (const int index : {0, 1}) {
        const auto& value = Online::OccupyData::Current().points.at(index)->OccupyVal;
        EXPECT_GT(value[0] + value[1], 0) << index;
    }
}

TEST_F(BotsTest, InAPointABotStrafesOrHidesBehindIt) {
    StartServer({.level = PointsLevel, .humans = 2});
    Fight::Ins->stageMgr->Goto(EStageType::BattleTeamFighting);
    TeamFightBot& bot = BotOf<TeamFightBot>(1);
    const auto goesTo = [&](Vec3 expected) { return Distance(bot.OccupyMoveLogic().value(), expected) < 0.5f; };
    EXPECT_TRUE(goesTo({0, 0, 0})) << "to the centre, from outside";

    Place(1, {0, 0, 1});
    Play(2 * StepLength);
    Place(2, {8, 0, 0});
    EXPECT_TRUE(goesTo({4, 0, 0})) << "towards an enemy whom she reaches from the rim";
    Place(2, {18, 0, 0});
    EXPECT_FALSE(bot.OccupyMoveLogic());
    Player(2).team->target = Girl(1).playerController;
    EXPECT_TRUE(goesTo({-4, 0, 0})) << "away from one who aims at her from afar";

    Player(1).team->isFiring = true;
    Girl(1).Object()->SetForward(Vec3::Forward);
    // From (0, 0, 1), facing forward, she is sent 3 metres to one side, and at the next call to
    // the other.
    EXPECT_TRUE(goesTo({3, 0, 1}));
    EXPECT_TRUE(goesTo({-3, 0, 1}));
}

TEST_F(BotsTest, ARoyaleRobotWandersAttacksForAWhileAndThenKeepsThePeace) {
    StartServer({.level = RoyaleLevel, .humans = 1});
    ASSERT_TRUE(PlayUntil([] { return Fight::Ins->stageMgr->curStage->Id == EStageType::BattleGroundChange; }, 20));
    // Leaves the robot a single possible target, girl 1.
    for (int other = 3; other <= Online::FightConfig::MaxECPlayerCount; ++other) Girl(other).Object()->SetActive(false);
    ECBotController& bot = BotOf<ECBotController>(2);
    EXPECT_FALSE(BotOf<ECBotController>(1).IsEnabled()) << "her player is there";
    EXPECT_EQ(Player(2).Name, "ui.ECRobot.name#2");

    // Draw leaves out the last of the two valid skills, so both slots get 7.
    bot.SkillCount = 2;
    bot.SetMember(Girl(2), {7, 8}, 2);
    EXPECT_THAT(Girl(2).playerController->chickenItemData->listSkillsPick, testing::ElementsAre(7, 7));

    const Vec3 start = Girl(2).Position();
    // Replaces the random delay that SetMember has just drawn. After 0.9 seconds it is still
    // running.
    bot.AIBeginDelay = 1;
    Play(0.9);
    EXPECT_LT(Distance(Girl(2).Position(), start), 0.5f);
    EXPECT_TRUE(PlayUntil([&] { return Distance(Girl(2).Position(), start) > 4; }, 4));

    const auto stayNear = [&] {
        Place(1, Girl(2).Position() + Vec3::Right * 4);
        return static_cast<bool>(bot.curTarget);
    };
    // The cooldown of 1 second outlasts the first 0.9. A search that finds nobody is repeated
    // after 2 seconds, so a second one, at about 3, still falls within 0.9 + 2.5 = 3.4.
    bot.NowAttackCD = 1;
    bot.MaxAttackTime = 0.5f;
    EXPECT_FALSE(PlayUntil(stayNear, 0.9));
    ASSERT_TRUE(PlayUntil(stayNear, 2.5));
    EXPECT_TRUE(PlayUntil(std::not_fn(stayNear), 0.7));
    // PlayUntil stops right after the step that ended the attack, so the new cooldown has not
    // begun to run down.
    EXPECT_EQ(bot.NowAttackCD, bot.AttackCDTime);
}
} // namespace
} // namespace Game
