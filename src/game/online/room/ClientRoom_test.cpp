/*
 * Runs a client's room against a server that the test plays itself: it waits for what the client
 * sends, answers with raw bytes or commands, and checks what the client does next. Four tests run
 * over both TCP and UDP, the other two run once. A frame from the server is a two-byte length, low
 * byte first, and then records of length, player index, command and body. A record's length counts
 * its own two bytes, the frame's length doesn't. The answers to pings that the fixture collects
 * show which records got through.
 */
#include "engine/time/Time.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/JoinCommands.h"
#include "game/online/room/RoomPlayer.h"
#include "testing/fight/RoomTest.h"

using namespace Online;
using Engine::Time, Game::Fight;
using Testing::BytesFromHex;
using testing::ElementsAre, testing::FloatNear, testing::IsEmpty, testing::Pointwise;

namespace {
// The parameter is true for TCP.
class ClientRoomTest : public Testing::RoomTest, public testing::WithParamInterface<bool> {
  protected:
    // Keeps the first byte of each answer to a ping.
    static void ListenToPings() {
        MessageRegister::Register(Command::GM_PingRsp, [](RoomPlayer&, MemReader& reader) {
            heard.push_back(reader.ReadByte());
            return true;
        });
    }

    // Static, because the handler that fills it captures nothing.
    static inline std::vector<int> heard;
};

INSTANTIATE_TEST_SUITE_P(Over, ClientRoomTest, testing::Bool(),
                         [](const auto& tcp) { return tcp.param ? "Tcp" : "Udp"; });

TEST_P(ClientRoomTest, RepeatsEachStepOfTheHandshakeUntilItIsAnswered) {
    OpenClient({.level = TeamLevel, .tcp = GetParam(), .managed = false});
    // Replaces the loading of the level, so that the test sees the orders to load and decides
    // itself when loading has ended.
    RunLua("loads = {}; PvpClient.Loading = function(map) table.insert(loads, map) end");
    const auto awaitTwice = [&](Command command) { Await([&] { return Server().Bodies(command).size() >= 2; }); };

    // A second sending without an answer proves the repetition. The answer that follows lets the
    // next step begin.
    awaitTwice(Command::ApplyPlayerIndex);
    // In the client's frame five more bytes stand between the length and the records; the length
    // of 3 doesn't count them.
    EXPECT_EQ(BytesFromHex(Server().TakeFrames().front()), BytesFromHex("0300 00 00000000  0300 1D"));

    // One record of 5 bytes: player 1, command 1E, body 1. The body becomes the local player
    // index.
    Server().SendBytes(BytesFromHex("0500  0500 01 1E 01"));
    awaitTwice(Command::Ready);
    EXPECT_EQ(Fight::Ins->LocalPlayerIndex, 1);

    // The 16 bytes hold the same record of 8 bytes twice. Its body is 0x00680001, low byte first,
    // which is 104 << 16 | 1. A second load would add a second number to the joined text.
    Server().SendBytes(BytesFromHex("1000  0800 01 02 01006800  0800 01 02 01006800"));
    Await([] { return Player(1).Ready; });
    EXPECT_EQ(Eval("table.concat(loads, ' ')"), std::to_string(104 << 16 | 1)) << "a doubled order loads once";

    RunLua("Online.FightInterface.SetLoadingEnd()");
    awaitTwice(Command::LoadingEnd);
    Server().Send(Command::LoadingEndRsp);
    Await([] { return Player(1).LoadingEnd; });

    Play(0.5);
    awaitTwice(Command::Breath);
    EXPECT_THAT(Server().Bodies(Command::LoadingEnd), IsEmpty());
}

TEST_P(ClientRoomTest, ReturnsToARunningFight) {
    // With this set, the client reports the end of loading by ReconnectLoadingEnd instead of
    // LoadingEnd.
    FightConfig::IsWaitReconnect = true;
    OpenClient({.level = TeamLevel, .tcp = GetParam()});
    LoadClientsLevel();
    Await(Server(), Command::ReconnectLoadingEnd);
    EXPECT_THAT(Server().Bodies(Command::LoadingEnd), IsEmpty());

    // 3B is 59 seconds left, 10 is 16. After 3 seconds of play about 56 remain, which is within
    // 3.5 of 59; had the second answer counted, the time would be far below.
    Server().Send(Command::ReconnectFight, "3B000000");
    Server().Send(Command::ReconnectFight, "10000000"); // the answer to a repetition
    Await(&Game::GameMode::IsBegin);
    Play(3);
    EXPECT_FALSE(FightConfig::IsWaitReconnect);
    EXPECT_NEAR(Game::GameMode::instance->GameleftTime(), 59, 3.5f);
}

TEST_P(ClientRoomTest, AFaultyRecordEndsOnlyItsFrame) {
    OpenClient({.tcp = GetParam()});
    ListenToPings();
    Await(Server(), Command::Breath);

    // The record goes between pings 1 and 2 of one frame; goesOn says whether ping 2 is still
    // handled after it.
    struct Case {
        std::string record;
        bool goesOn;
        std::vector<std::string> errors;
    };

    for (const Case& test : std::vector<Case>{
             {"0400 00 0A", false, {"can not find player: 0"}},
             {"0400 03 0A", false, {"can not find player: 3"}},
             {"0400 01 3A", false, {"invalid cmd: Max", "dispatch cmd:Max error."}},
             {"0400 01 0B", true, {"can not find cmd call: PlayerExit"}},
             {"0300 01", false, {}},
             {"FF00 01 0A", false, {}},
             {"0400 02 03", true, {}},    // LoadingEnd, which only clients send
             {"0500 02 1E 02", true, {}}, // she is somebody else
             {"0500 02 1F 01", true, {}}, // somebody else is she
         }) {
        heard.clear();
        Server().SendRecords(BytesFromHex("0500 01 29 01" + test.record + "0500 01 29 02"));
        // Ping 3 has a frame of its own, so its arrival shows that the connection has survived the
        // faulty one.
        Server().Send(Command::GM_PingRsp, "03");
        Await([] { return !heard.empty() && heard.back() == 3; });

        EXPECT_EQ(heard, (test.goesOn ? std::vector{1, 2, 3} : std::vector{1, 3})) << test.record;
        EXPECT_EQ(Testing::TakeErrors(), test.errors) << test.record;
    }
    // The last three records let their frame go on, but must not have changed either player.
    EXPECT_FALSE(Player(2).LoadingEnd);
    EXPECT_EQ(Player(2).index, 2);
    EXPECT_EQ(Fight::Ins->LocalPlayerIndex, 1);
}

TEST_P(ClientRoomTest, RenewsASilentSocketAfterGrowingPauses) {
    OpenClient({.tcp = GetParam()});
    ListenToPings();
    Await(Server(), Command::Breath);
    Play(3); // nothing is renewed in the first 2.5 s

    Server().Send(Command::GM_PingRsp, "01");
    Await([] { return !heard.empty(); });
    std::vector<float> pauses;
    // Measures from one renewal to the next, and the first pause from the ping that ended the
    // silence.
    for (float since = Time::Real(); pauses.size() < 6; since = Time::Real()) {
        const auto isRenewal = [](const std::string& line) { return line.starts_with("online reconnect."); };
        Await([&] { return std::ranges::any_of(Testing::TakeLog(), isRenewal); });
        pauses.push_back(Time::Real() - since);
    }

    const std::vector<float> expected = GetParam() ? std::vector{2.5f, 3.0f, 3.5f, 4.0f, 4.0f, 4.0f}
                                                   : std::vector{1.1f, 1.35f, 1.75f, 2.0f, 2.5f, 2.5f};
    EXPECT_THAT(pauses, Pointwise(FloatNear(0.12f), expected));

    // Discards the frames received so far, so that the awaited Breath is one that came after the
    // last renewal.
    Server().TakeFrames();
    Await(Server(), Command::Breath);
    Server().Send(Command::GM_PingRsp, "02");
    Await([] { return heard.size() == 2; });
}

// A TEST_F on this fixture has no parameter, so it must not call GetParam().
TEST_F(ClientRoomTest, DropsDatagramsOfAWrongLengthAndASimulatedShare) {
    OpenClient({});
    ListenToPings();
    Await(Server(), Command::Breath);

    // One datagram is empty, one is shorter than a length, and two announce 4 and 6 bytes where 5
    // follow. The ping 9 in the last two must not be heard.
    Testing::AllowError("ReceiveMessage length");
    for (const char* datagram : {"", "05", "0400 0500012909", "0600 0500012909"})
        Server().SendBytes(BytesFromHex(datagram));

    // At 25 percent the fourth and the eighth of the nine are dropped, so exactly 7 arrive.
    FightConfig::RecvPacketLossRate = 25;
    for (int number = 1; number <= 9; ++number) Server().Send(Command::GM_PingRsp, "0" + std::to_string(number));
    Await([] { return heard.size() >= 7; });
    EXPECT_THAT(heard, ElementsAre(1, 2, 3, 5, 6, 7, 9));
}

TEST_F(ClientRoomTest, SimulatesLostAndLateSends) {
    OpenClient({});
    FightConfig::SendPacketLossRate = 100;
    Testing::StepSeconds(1.5, StepLength);
    EXPECT_THAT(Server().TakeFrames(), IsEmpty());

    // Without loss, a frame that is missing after 0.25 s can only be late, as the delay is 0.3 s.
    FightConfig::SendPacketLossRate = 0;
    FightConfig::SendDelayTime = 0.3f;
    MessageBreath::SendToServer();
    Testing::StepSeconds(0.25, StepLength);
    EXPECT_THAT(Server().TakeFrames(), IsEmpty());
    Await(Server(), Command::Breath);
}
} // namespace
