#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/ChickenData.h"
#include "game/config/GameConfig.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/bigmap/PlayerStatusRegion.h"
#include "game/online/bots/IFightBot.h"
#include "game/online/commands/DropCommands.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/ServerRoom.h"
#include "game/online/royale/ChickenDropManager.h"
#include "game/online/royale/RoyaleStages.h"
#include "game/online/status/LocalStatus.h"
#include "testing/fight/RoomTest.h"

using namespace Engine;
using namespace Game;
using namespace Online;
using testing::Contains, testing::ElementsAre, testing::IsEmpty, testing::Not, testing::SizeIs;

namespace {
// Rows of the sample's loot pool, and what they give.
constexpr int Pistol = 1;
constexpr int Rifle = 2;
constexpr int Shotgun = 3;
constexpr int Sweep = 20;
constexpr int Bullets = 30;
constexpr int ShotgunShot = 1004; // costs 4 bullets
constexpr int SweepSkill = 25101;

class RoyaleServerTest : public Testing::RoomTest {
  protected:
    void StartFight() {
        StartServer({.level = RoyaleLevel});
        Await([] { return Stage().Id == EStageType::BattleGroundChange; });
    }

    // No loot comes, the robots stand still, and the circle is far away.
    void StartQuietFight() {
        AddFile("Setting/EatingChicken/CircleShrink.txt", "-\n-\nId\tBeginChangeTime\tRange\n1\t0\t100\n2\t1000\t0\n");
        StartFight();
        Loot().OnClose();
        Loot().ClearDropItems();
        StopBots();
    }

    static void StopBots() {
        Fight::Ins->ForeachTeamMember([](TeamMember& girl) { girl.ECBotControl->SetEnabled(false); });
    }

    static BaseStage& Stage() { return *Fight::Ins->stageMgr->curStage; }

    static ChickenDropManager& Loot() { return ChickenDropManager::ins(); }

    static SchoolPlayerController& Girl(int index = 1) { return *Player(index).team->leader->playerController; }

    static std::vector<int> OnTheGround() {
        std::vector<int> items;
        for (const auto& [guid, item] : Loot().dicDropList) items.push_back(item.itemID);
        return items;
    }

    void DropOnHer(std::initializer_list<int> items) {
        for (const int item : items) {
            Loot().DropItem(Girl().Object()->Position() + Vec3::Up, item);
            Play(3 * StepLength);
        }
    }

    void Ask(int index, const std::string& body) {
        Client(index).Send(Command::ChickenClientCommand, body);
        Flush(Client(index));
    }

    void AskForSwap(int index, int guid) {
        // The place and both items are made up.
        Ask(index, Text::Format("04000000 {0:X2}000000 0000C07F 00000000 00000000 {1:X2}{2:X2}0000 63000000 63000000",
                                index, guid % 256, guid / 256));
    }

    std::vector<std::string> Heard(int index) { return Client(index).Bodies(Command::ChickenServerCommand); }

    void AwaitCommand(int index, std::string_view body) {
        Await([&] { return std::ranges::count(Heard(index), Text::Replace(body, " ", "")) > 0; });
    }

    static void Kill(int victim, int killer) {
        Girl(victim).DamageCom()->DoTakeDamage(Girl(killer).DamageCom().get(), ShotgunShot, emAtcResult::Hit, 99'999);
    }
};

TEST_F(RoyaleServerTest, ALateSquadWaitsUnharmedOnTheSquare) {
    StartServer({.level = RoyaleLevel});
    Fight::Ins->stageMgr->JoinPlayer(Player(1));
    const Vec3 place = Player(1).team->CenterPosition();
    Kill(/*victim=*/1, /*killer=*/2);
    EXPECT_TRUE(Girl().IsAlive());

    Testing::ExpectError("吃鸡广场某玩家坐标异常!!");
    Player(1).team->TelePortation(place - Vec3::Up * 50);
    Play(2.5);
    EXPECT_NEAR(Girl().Object()->Position().y, place.y, 1.1f);

    Await([] { return Stage().Id == EStageType::BattleGroundChange; });
    Kill(/*victim=*/1, /*killer=*/2);
    EXPECT_TRUE(Girl().IsDead());
}

TEST_F(RoyaleServerTest, ARestartedClientHoldsNoStick) {
    StartQuietFight();
    Player(1).team->TelePortation({});
    LocalStatus& input = *Player(1).localStatus;
    input.LocalMoveDir().dir = Vec3::Forward;
    input.LocalMoveDir().Exec();
    input.LocalAttackDir().Update(Vec3::Forward, /*attacking=*/true);
    Play(0.5);
    ASSERT_GT(Girl().Object()->Position().z, 0.5f);
    ASSERT_TRUE(Player(1).team->isFiring);

    Player(1).Reconnect();
    Player(1).OnLoadingEnd();
    Play(0.5);
    const Vec3 place = Girl().Object()->Position();
    Play(1);
    EXPECT_LT(Distance(Girl().Object()->Position(), place), 0.01f);
    EXPECT_FALSE(Player(1).team->isFiring);
}

TEST_F(RoyaleServerTest, TheLootLiesOnItsPointsAndEachRefreshRefillsThem) {
    constexpr int FixedOfEachKind = 4;
    constexpr int RandomOfEachKind = 4;
    StartFight();
    StopBots();
    EXPECT_THAT(OnTheGround(), SizeIs(3 * (FixedOfEachKind + RandomOfEachKind)));

    Play(StepLength);
    EXPECT_FALSE(Player(1).playerStatus->playerStatusRegion().regions.empty());

    Loot().OnStart();
    EXPECT_EQ(std::ranges::count(OnTheGround(), Rifle) + std::ranges::count(OnTheGround(), Shotgun),
              FixedOfEachKind + RandomOfEachKind)
        << "the old weapons have gone, and freed their points";
}

TEST_F(RoyaleServerTest, AGirlPicksUpWhatFits) {
    StartQuietFight();
    Loot().DropItem(Girl().Object()->Position(), Sweep);
    AwaitCommand(2, "01000000 01000000 14000000");

    DropOnHer({Rifle, Shotgun, Rifle, Sweep, Sweep, Bullets, Bullets, Bullets, Bullets});
    EXPECT_THAT(Girl().chickenItemData->listWeaponsPick, ElementsAre(Pistol, Rifle, Shotgun));
    EXPECT_TRUE(Girl().GetIsUseDefaultWeapon());
    EXPECT_EQ(Girl().GetBulletNumber(), Girl().GetBulletMaxNumber());
    EXPECT_THAT(OnTheGround(), ElementsAre(Rifle, Sweep));
    EXPECT_TRUE(Girl().IsPlayerEnterWeaponRange());

    Play(Loot().GetDropRefreshConfig(Online::DropType::Weapon)->LifeTime);
    EXPECT_THAT(OnTheGround(), IsEmpty());
    EXPECT_FALSE(Girl().IsPlayerEnterWeaponRange());
}

TEST_F(RoyaleServerTest, ASwapTakesOnlyTheWeaponAtWhichSheStands) {
    StartQuietFight();
    DropOnHer({Rifle, Rifle, Shotgun});
    const int guid = Loot().dicDropList.begin()->first;

    AskForSwap(1, guid);
    EXPECT_THAT(Heard(1), IsEmpty()) << "the default weapon is in her hand";
    Ask(2, "06000000 01000000");
    EXPECT_TRUE(Girl().GetIsUseDefaultWeapon()) << "only its owner commands a squad";

    Ask(1, "06000000 01000000");
    EXPECT_THAT(Heard(1), ElementsAre("0600000001000000"));
    AskForSwap(2, guid);
    AskForSwap(1, guid + 1);
    EXPECT_THAT(OnTheGround(), ElementsAre(Shotgun));

    AskForSwap(1, guid);
    EXPECT_THAT(Heard(1), Contains(testing::EndsWith("0300000002000000")));
    AskForSwap(1, guid); // doubled on the way
    EXPECT_THAT(Girl().chickenItemData->listWeaponsPick, ElementsAre(Pistol, Shotgun, Rifle));
    EXPECT_EQ(Girl().CurrWeapon(), Girl().GetWeapons()[1]);
    EXPECT_THAT(OnTheGround(), ElementsAre(Rifle));

    Testing::ExpectError("该类型未处理WeaponShot");
    Ask(1, "05000000 01000000 63000000");
}

TEST_F(RoyaleServerTest, PickedWeaponsAndSkillsAreUsedUp) {
    StartQuietFight();
    DropOnHer({Shotgun, Sweep});
    Girl().chickenItemData->bulletNumber = 6;

    EXPECT_TRUE(Girl().ServerWeaponShot(ShotgunShot)) << "the default weapon is free";
    Girl().ECChangeWeapon();
    EXPECT_TRUE(Girl().ServerWeaponShot(SweepSkill));
    EXPECT_TRUE(Girl().ServerWeaponShot(ShotgunShot));
    AwaitCommand(1, "05000000 01000000 02000000");
    EXPECT_FALSE(Girl().ServerWeaponShot(ShotgunShot));
    EXPECT_EQ(Girl().GetBulletNumber(), 0);

    const auto cast = [] {
        return Girl().RealCastSkill(SweepSkill, 1, {0, 1}, 1, GameConfig::GetSkillAimCfg(SweepSkill), {}, 0,
                                    /*isLocalCast=*/false, /*notDealDir=*/true);
    };
    Ask(1, "07000000 01000000 00000000"); // it overtakes the cast
    EXPECT_TRUE(cast());
    AwaitCommand(2, "07000000 01000000 00000000");
    Play(1);
    EXPECT_FALSE(cast());
}

TEST_F(RoyaleServerTest, AClientSwitchesOnceInAStep) {
    StartQuietFight();
    const std::string change = "06000000 01000000";
    Ask(1, change);
    EXPECT_THAT(Heard(1), Not(Contains("0600000001000000"))) << "she has nothing to switch to";

    DropOnHer({Shotgun, Rifle});
    for (int count = 0; count < 100; ++count) Client(1).Send(Command::ChickenClientCommand, change);
    Play(StepLength);
    Flush(Client(1));
    EXPECT_LE(std::ranges::count(Heard(1), "0600000001000000"), 4) << "the hundred may come in several steps";
}

TEST_F(RoyaleServerTest, AClientThatComesBackLearnsWhatSheCarries) {
    StartQuietFight();
    DropOnHer({Shotgun, Sweep, Rifle});
    Girl().ECChangeWeapon();
    Girl().ECChangeWeapon();
    Girl().chickenItemData->bulletNumber = 6;
    std::ranges::reverse(Girl().chickenItemData->listSkillsPick); // the first slot is free again
    Flush(Client(1));
    Client(1).TakeFrames();

    Player(1).Reconnect();
    Client(1).Send(Command::ReconnectLoadingEnd);
    Client(1).Send(Command::ReconnectLoadingEnd); // a repetition
    Flush(Client(1));
    const std::string change = "0600000001000000";
    EXPECT_THAT(Heard(1), ElementsAre("010000000100000003000000", "010000000100000002000000", change, change,
                                      "010000000100000014000000", "010000000100000014000000",
                                      "070000000100000000000000", "050000000100000006000000"));
}

TEST_F(RoyaleServerTest, WhatAGirlCarriesIsSentUntilItArrives) {
    StartQuietFight();
    DropOnHer({Shotgun, Sweep});
    Girl().ECChangeWeapon();
    Girl().chickenItemData->bulletNumber = 6;
    EXPECT_TRUE(Girl().ServerWeaponShot(ShotgunShot));
    Play(1); // these frames get lost

    AwaitRecord(Client(1), "01000000 03000000 00000000 01 0D620000 FFFFFFFF 02000000 00000000");
}

TEST_F(RoyaleServerTest, KillsGiveRanksUntilOneIsLeft) {
    StartQuietFight();
    DropOnHer({Rifle, Sweep});

    Kill(/*victim=*/1, /*killer=*/2);
    const std::string result = "0A000000 01000000 03000000 14000000 00000000 00000000 00000000 03000000"; // rank 20
    AwaitCommand(1, result);
    AwaitCommand(1, "08000000 02000000 01000000");
    EXPECT_THAT(Heard(1), Contains(testing::StartsWith("0900000013000000"))) << "19 are left";
    EXPECT_THAT(OnTheGround(), ElementsAre(Rifle, Sweep, Bullets));

    Client(1).TakeFrames();
    AwaitCommand(1, result); // it is repeated

    for (int robot = 3; robot <= 20; ++robot) Kill(robot, /*killer=*/2);
    Play(StepLength);
    EXPECT_EQ(Stage().Id, EStageType::GameOver);
    EXPECT_TRUE(GameMode::IsEnd());
    EXPECT_EQ(Player(20).rank, 2);
    EXPECT_EQ(Player(2).killBySQ, 19);

    const auto& winner = *Girl(2).chickenRecordData;
    EXPECT_EQ(std::tuple(winner.rank, winner.title, winner.endType), std::tuple(1, 1, emGameEndType::GET_Success));
    EXPECT_EQ(winner.totalScore, 100 + 190 + 20);
}

TEST_F(RoyaleServerTest, TheCircleShrinksAndPoisonsThoseOutside) {
    // The girls are born 24 m from the middle, and the centres lie within 5 m of it.
    AddFile("Setting/EatingChicken/CircleShrink.txt", "-\n-\nId\tBeginChangeTime\tRange\tChangeTime\tDPS\n"
                                                      "1\t0\t50\t0\t1\n2\t2\t10\t2\t200\n3\t100\t0\t0\t0\n");
    StartFight();
    StopBots();
    Player(2).team->TelePortation({});

    Play(1);
    EXPECT_EQ(Stage().GroundRange, 50);
    EXPECT_NEAR(Stage().ChangeRemainTime, Stage().time - 2, 0.001f) << "negative while it waits";

    Play(2);
    EXPECT_NEAR(Stage().GroundRange, 50 - 20 * (Stage().time - 2), 0.001f);
    EXPECT_EQ(Girl(1).CurrHitPoint(), Girl(1).MaxHitPoint());

    Play(2);
    EXPECT_EQ(Girl(1).CurrHitPoint(), Girl(1).MaxHitPoint() - 200);
    EXPECT_EQ(BattleGroundChangeStage::GetGroundTimeIndex(), 2);

    AwaitCommand(1, "08000000 00000000 00000000"); // nobody gets the kill
    Await(&GameMode::IsEnd);
    EXPECT_EQ(Player(2).rank, 1);
}

TEST_F(RoyaleServerTest, EachPlayerPicksAHealthPackOnceAndOnlyNearby) {
    StartQuietFight();
    Player(1).team->TelePortation({1, 0, 0});
    for (const int index : {1, 2}) Girl(index).SetCurrHitPoint(1);
    const auto pick = [&](int index) {
        Client(index).Send(Command::NotifyPickHE, "01000000");
        Flush(Client(index));
        return Girl(index).CurrHitPoint();
    };

    MessageNotifyDropHE::SendToAllPlayer({2, 0, 0}, /*type=*/3);
    EXPECT_EQ(Await(Client(2), Command::NotifyDropHE), "00000040000000000000000001000000");

    const int healed = pick(1);
    EXPECT_GT(healed, 1);
    EXPECT_EQ(pick(1), healed);
    EXPECT_EQ(pick(2), 1);

    Player(2).team->TelePortation({3, 0, 0});
    EXPECT_EQ(pick(2), healed);
}
} // namespace
