/*
 * Plays matches on a room server with test clients and checks which messages reach them and what
 * state the room, its players and the game mode end up in. A test opens or starts the server first
 * and then lets frames pass by awaiting, playing or stepping, since the limits on loading, silence
 * and an empty room are reached only that way. The tests of joining, loading and reconnecting run
 * over both TCP and UDP. Some flags are static and so shared by the whole process.
 */
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/online/FightConfig.h"
#include "game/online/OnlineStart.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/ServerRoom.h"
#include "game/online/status/PlayerStatus.h"
#include "testing/fight/RoomTest.h"

using namespace Online;
using Game::GameMode;
using Testing::BytesFromHex, Testing::Peer;
using testing::ElementsAre, testing::IsEmpty;

namespace {
// The parameter is true for TCP.
class ServerRoomTest : public Testing::RoomTest, public testing::WithParamInterface<bool> {
  protected:
    // Runs steps in which only the first player is heard.
    void PlayWithoutSecond(float seconds) {
        // Rounded, as the float division may fall just short of a whole number of steps.
        for (long step = 0; step < std::lround(seconds / StepLength); ++step) {
            Client(1).Send(Command::Breath);
            Testing::StepFrames(1, StepLength);
            Client(1).TakeFrames();
        }
    }
};

INSTANTIATE_TEST_SUITE_P(Over, ServerRoomTest, testing::Bool(),
                         [](const auto& tcp) { return tcp.param ? "Tcp" : "Udp"; });

TEST_P(ServerRoomTest, LeadsAClientWithoutAManagerIntoTheFight) {
    OpenServer({.level = TeamLevel, .tcp = GetParam(), .managed = false});
    Peer client = Connect(/*index=*/0, /*code=*/0);
    client.SendBytes(BytesFromHex("0300 00 00000000  0300 1D"));
    // The leading 1E00 is little-endian for 30: six entries of 5 bytes each, where an entry's 0500
    // counts its own two bytes too.
    Await(client, Command::NotifyPlayerIndex);
    // Her own index, and those of the five robots.
    EXPECT_EQ(
        BytesFromHex(client.TakeFrames().front()),
        BytesFromHex("1E00  0500 01 1E 01  0500 02 1F 02  0500 03 1F 03  0500 04 1F 04  0500 05 1F 05  0500 06 1F 06"));

    client.index = 1;
    client.Send(Command::Ready);
    // The body holds two little-endian 16-bit numbers: 0100 is 1, and 6700 is 0x67, or 103.
    EXPECT_EQ(Await(client, Command::Loading), "01006700") << "difficulty 1 of level 103";
    Await([] { return FightConfig::IsServerLoadingEnd; });

    client.TakeFrames();
    client.Send(Command::Ready);
    EXPECT_EQ(Await(client, Command::Loading), "01006700") << "she asks again if that was lost";
    EXPECT_EQ(Room().stage, RoomStage::Loading);

    client.Send(Command::LoadingEnd);
    Await(client, Command::LoadingEndRsp);
    EXPECT_EQ(Room().stage, RoomStage::Fight);
    EXPECT_TRUE(GameMode::IsBegin());
    EXPECT_TRUE(Player(2).team->bAutoController);
    EXPECT_EQ(Player(2).AutoSkill(), 7);
}

TEST_P(ServerRoomTest, WaitsForAllToLoadButNotForEver) {
    OpenServer({.tcp = GetParam()});
    Client(1).Send(Command::LoadingEnd);
    Await([] { return FightConfig::IsServerLoadingEnd; });
    // The server and the first player have loaded, and only the second's report is missing. After
    // 30 s the fight must still wait for her; 6 s later it must have begun without her.
    PlayWithoutSecond(30);
    EXPECT_FALSE(GameMode::IsBegin());
    EXPECT_EQ(Player(2).onlineState(), OnlineState::Loading) << "silence doesn't count while she loads";

    Testing::ExpectError("force loading end. index:2");
    PlayWithoutSecond(6);
    EXPECT_TRUE(GameMode::IsBegin());
}

TEST_P(ServerRoomTest, ASilentPlayersSquadFightsByItselfUntilSheIsHeardAgain) {
    StartServer({.tcp = GetParam()});
    Flush(Client(2));
    // 4.5 s of silence are still tolerated and 5.5 s are not, so the limit lies in between.
    PlayWithoutSecond(4.5f);
    EXPECT_EQ(Player(2).onlineState(), OnlineState::Online);

    PlayWithoutSecond(1);
    EXPECT_EQ(Player(2).onlineState(), OnlineState::Offline);
    EXPECT_TRUE(Player(2).team->bAutoController);
    EXPECT_FALSE(Player(1).team->bAutoController);

    while (!Client(2).TakeFrames().empty()) { // what TCP has held back for her
        PlayWithoutSecond(StepLength);
    }
    PlayWithoutSecond(1);
    EXPECT_THAT(Client(2).TakeFrames(), IsEmpty());

    Peer renewed = Connect(2, CodeOf(2));
    renewed.Send(Command::Breath);
    Await(renewed, Command::NotifyStatus);
    EXPECT_EQ(Player(2).onlineState(), OnlineState::Online);
    // About 0.5 s offline before the backlog was drained and 1 s after it make 1.5; the count
    // outlasts her return.
    EXPECT_GT(Player(2).OfflineTime, 1.4f);
    if (GetParam()) Await([&] { return Client(2).IsClosed(); });
    EXPECT_THAT(Client(2).TakeFrames(), IsEmpty()) << "her old socket gets nothing more";
}

TEST_P(ServerRoomTest, ARestartedClientIsToldTheTimeLeft) {
    StartServer({.tcp = GetParam()});
    Play(2);
    Player(2).Reconnect();

    Peer restarted = Connect(2, CodeOf(2));
    Flush(restarted);
    EXPECT_THAT(restarted.Bodies(Command::NotifyStatus), IsEmpty()) << "while she loads";

    restarted.Send(Command::ReconnectLoadingEnd);
    const Engine::Bytes body = BytesFromHex(Await(restarted, Command::ReconnectFight));
    // The clock runs on while the message is under way, so the two agree only roughly.
    EXPECT_NEAR(MemReader(body).ReadInt(), GameMode::instance->GameleftTime(), 1.5f);
    Await(restarted, Command::NotifyStatus);
}

// From here on the tests use TEST_F: they run once and have no parameter, so GetParam can't be
// called in them.
TEST_F(ServerRoomTest, TheAnimationsOfMonstersReachThePlayers) {
    StartServer({});
    std::vector<Engine::Ref<SchoolAIController>> monsters;
    Await([&] {
        Game::DamageCompentList::Instance().GetControllerByBatchID(monsters, "");
        return !monsters.empty();
    });

    monsters[0]->baseCharacter()->PlayAnimation("attack", /*layer=*/0, /*normalizedTime=*/0.25f);
    // 0000803E is the little-endian float 0x3E800000, which is 0.25, the normalized time; the four
    // zero bytes before it are layer 0.
    AwaitRecord(Client(2), "01 03 00000000 0000803E"); // the third name of Pvp/AnimNameList.txt
}

TEST_F(ServerRoomTest, ScriptsReachThePlayersAndTheirLinks) {
    StartServer({});
    Scripts().SetGlobal("room", Game::Fight::Ins->room);
    EXPECT_EQ(Eval<int>("room:FindPlayerByAddr(room:FindPlayerByRoleId(2).address).index"), 2);

    // The raw string leaves the escapes to Lua, which reads them as decimal: the bytes 2, 41 and
    // 7. The client sees just the last one as the body.
    RunLua(R"(room:SendToPlayer("\2\41\7", room:FindPlayerByIndex(2)))");
    EXPECT_EQ(Await(Client(2), Command::GM_PingRsp), "07");
}

TEST_F(ServerRoomTest, SquadsAreInSyncRangeWithinAbout22Metres) {
    StartServer({.level = RoyaleLevel});
    const auto isInRangeAt = [](float metres) {
        Player(2).team->center->Object()->SetPosition(Player(1).team->CenterPosition() + Engine::Vec3(metres, 0, 0));
        Room().UpdatePlayerSyncList(0.2f);
        return *Player(1).PlayersInSyncRange.Find(2) && *Player(2).PlayersInSyncRange.Find(1);
    };
    // Squared, 22.3 is 497.29 and 22.4 is 501.76, so the limit's square lies between them.
    EXPECT_TRUE(isInRangeAt(22.3f));
    EXPECT_FALSE(isInRangeAt(22.4f));
}

TEST_F(ServerRoomTest, ScoresTheFirstFourTagsAndGainsOneLevelAtATime) {
    OpenServer({.level = TeamLevel});
    for (int tag = 1; tag <= 5; ++tag) Player(1).AddTags(tag, /*score=*/10);
    EXPECT_THAT(Player(1).showTags, ElementsAre(1, 2, 3, 4));
    EXPECT_EQ(Player(1).Tags.size(), 5);

    RoomPlayer::SetBaseLevelScore(); // the level has no score of its own
    // Four shown tags at 10 each make 40, and the base adds 5000; the fifth tag is kept in Tags
    // but scores nothing.
    EXPECT_EQ(Player(1).Score(), 40 + 5000);

    Player(1).AddExp(60'000);
    EXPECT_EQ(Player(1).battleLevel, 2);
}

TEST_F(ServerRoomTest, AnAbandonedRoomEndsThirtySecondsAfterTheLastPlayerWentOffline) {
    FightConfig::IsTestMode = true; // no monsters, who would end it sooner
    StartServer({});
    Flush(Client(1));

    // Neither client speaks: 5 s until they count as offline and 29.5 s more stay just below the
    // total of 35 s, which the next second crosses.
    Testing::StepSeconds(5 + 29.5, StepLength);
    EXPECT_FALSE(GameMode::IsEnd());
    Testing::StepSeconds(1, StepLength);
    EXPECT_TRUE(GameMode::IsEnd());
}

TEST_F(ServerRoomTest, ARoomThatNobodyEntersEndsAfterTenMinutes) {
    OpenServer({.level = TeamLevel, .managed = false});
    Testing::StepSeconds(599, StepLength);
    EXPECT_FALSE(OnlineStart::hasAborted);

    Testing::ExpectError("Nobody has come to fight in 600 s.");
    Testing::StepSeconds(2, StepLength);
    // Reads the static flag and clears it in one go, so that it doesn't stay set for later tests.
    EXPECT_TRUE(std::exchange(OnlineStart::hasAborted, false));
}
} // namespace
