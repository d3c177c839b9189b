// What hostile clients can't do to the room server.
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "testing/Memory.h"
#include "testing/fight/RoomTest.h"
#include <list>

using namespace Online;
using Engine::Bytes, Engine::Text::Format, Game::GameMode;
using Testing::BytesFromHex, Testing::Peer;
using testing::Contains, testing::HasSubstr, testing::IsEmpty, testing::Not;

namespace {
// NotifyStatus with one record of a player's input: automatic control is on.
std::string AutomaticControlOf(int index) { return Format("0E00 01 0{0}00 01  0800 03 09000000 01", index); }

// Parses the hex once and appends the bytes as often as asked, so zero times gives an empty
// result.
Bytes Repeated(std::string_view hex, int times) {
    const Bytes once = BytesFromHex(hex);
    Bytes bytes;
    for (int i = 0; i < times; ++i) bytes.insert(bytes.end(), once.begin(), once.end());
    return bytes;
}

// The parameter is true for TCP.
class HostileClient : public Testing::RoomTest, public testing::WithParamInterface<bool> {};

// Runs each TEST_P below once per transport, with Udp or Tcp at the end of its name. The TEST_F
// cases of the same fixture have no parameter and must not call GetParam, so they name their
// transport themselves.
INSTANTIATE_TEST_SUITE_P(Over, HostileClient, testing::Bool(),
                         [](const auto& tcp) { return tcp.param ? "Tcp" : "Udp"; });

TEST_P(HostileClient, GetsNoSeatWithoutItsCode) {
    StartServer({.robots = 1, .tcp = GetParam(), .gm = true});
    // A copy from before the attempts, to show afterwards that the seat still answers to its own
    // client.
    const auto rightful = Player(1).address;

    // In turn: player 1 with another player's code, player 1 with none, the robot, index 0 with a
    // real code, and two indexes that belong to nobody. Indexes start at 1, so 0 names no player
    // even when the code is valid.
    for (const auto& [index, code] : {std::pair(1, CodeOf(2)), {1, 0}, {3, 0}, {0, CodeOf(1)}, {4, 0}, {255, 0}}) {
        Peer thief = Connect(index, code);
        thief.Send(Command::NotifyStatus, AutomaticControlOf(1));
        thief.Send(Command::Breath);
        Play(0.2);
        EXPECT_THAT(thief.TakeFrames(), IsEmpty()) << index;
    }
    EXPECT_EQ(Player(1).address, rightful);
    EXPECT_FALSE(Player(1).team->bAutoController);
    // No client speaks for a robot, so it has no address. The attempt with index 3 would have
    // given it one if it had been admitted.
    EXPECT_FALSE(Player(3).address) << "the robot";

    // A refusal is logged with the index and the machine's address. The attempt with index 0 did
    // send player 1's real code, so a log that printed received codes would fail the last check.
    const auto log = Testing::TakeLog();
    EXPECT_THAT(log, Contains(HasSubstr("code error 1 127.0.0.1")));
    EXPECT_THAT(log, Not(Contains(HasSubstr(std::to_string(CodeOf(1))))));
}

TEST_P(HostileClient, CannotGuessACodeNorLockOutThoseWhoAreIn) {
    StartServer({.tcp = GetParam()});
    Peer guesser = Connect(1, 0);
    // Sends 101 codes, of which the last is the right one. Even that one must go unanswered, since
    // the 100 wrong ones before it have used up what this sender may try.
    for (guesser.code = CodeOf(1) - 100; guesser.code <= CodeOf(1); ++guesser.code) guesser.Send(Command::Breath);
    Play(0.5);
    EXPECT_THAT(guesser.TakeFrames(), IsEmpty());
    // She shares the guesser's machine but is already seated, so the wrong codes must not count
    // against her.
    Flush(Client(1));

    Peer renewed = Connect(1, CodeOf(1)); // from the same machine, which is answered again after a while
    Flush(renewed);
}

TEST_P(HostileClient, TakesASeatWithoutACodeOnlyWhileItIsSilent) {
    // Without a manager a human starts with index 0 and not ready, so the client has to speak
    // until the server tells her which index is hers.
    OpenServer({.level = TeamLevel, .tcp = GetParam(), .managed = false});
    Await([&] {
        Client(1).Send(Command::Breath);
        return !Client(1).Bodies(Command::NotifyPlayerIndex).empty();
    });

    Peer other = Connect(1, 0);
    // These frames must all fall into the time in which the seat still counts as taken. Ready
    // starts out false here, so the flag shows whether one of them got through.
    for (int step = 0; step < 60; ++step) {
        other.Send(Command::Ready);
        Play(StepLength);
    }
    EXPECT_FALSE(Player(1).Ready);
    Flush(other); // now the first one is silent
}

// The cheat has a seat and the right code, so her frames are admitted. What is tested is which
// commands a client may give, and for whom.
TEST_P(HostileClient, CannotActForTheServerADeveloperOrAnotherPlayer) {
    StartServer({.tcp = GetParam()});
    const auto victim = Player(1).team->leader->playerController->DamageCom();
    MemWrite death;
    // The loop needs a list of one type, hence the int{} around the index.
    for (const int value : {0, 0, int{victim->Index}}) death.WriteInt(value);

    Peer& cheat = Client(2);
    cheat.Send(Command::NotifyDeath, Engine::Text::Hex(death.GetBuffer()));
    cheat.Send(Command::NotifyPlayerIndex, "01");
    cheat.Send(Command::NotifyOtherPlayerIndex, "01");
    cheat.Send(Command::NotifyStatus, AutomaticControlOf(1));
    cheat.Send(Command::GM_PassGame, "01000000");
    cheat.Send(Command::GM_PauseGame, "01");
    // The checks below expect that nothing happened, which proves something only once the server
    // has handled the frames.
    Flush(cheat);
    EXPECT_FALSE(victim->IsDead());
    EXPECT_EQ(Player(2).index, 2);
    EXPECT_FALSE(Player(1).team->bAutoController);
    EXPECT_FALSE(GameMode::IsEnd());
    EXPECT_FALSE(GameMode::Pause());

    // Shows that the record itself is well formed. Otherwise the refusal above could come from a
    // faulty record and not from its naming another player.
    cheat.Send(Command::NotifyStatus, AutomaticControlOf(2));
    Flush(cheat);
    EXPECT_TRUE(Player(2).team->bAutoController) << "the same record works for herself";
}

TEST_P(HostileClient, AMalformedRecordEndsOnlyItsFrame) {
    StartServer({.tcp = GetParam()});
    // A record's length counts its own two bytes: 7 is two for the length, one for the command and
    // four for the body. So 0 and 2 leave no room for a command, and FFFF reaches past the end of
    // the frame.
    for (const std::string record : {"0000 0A", "0200 0A", "FFFF 0A"}) {
        // The faulty record stands between pings 1 and 2. Ping 1 has run by then, ping 2 is lost
        // with the rest of the frame, and ping 3 has a frame of its own, so the answers are 1 and
        // 3.
        Client(1).SendRecords(BytesFromHex("0700 28 01000000" + record + "0700 28 02000000"));
        Client(1).Send(Command::GM_Ping, "03000000");
        Await([&] { return Client(1).Bodies(Command::GM_PingRsp).size() >= 2; });
        EXPECT_THAT(Client(1).Bodies(Command::GM_PingRsp), testing::ElementsAre("01000000", "03000000")) << record;
        // Takes the answers away, or the next round would find them among its own.
        Client(1).TakeFrames();
    }
}

TEST_P(HostileClient, AFloodTakesOnlyTheSendersShareOfAStep) {
    StartServer({.tcp = GetParam()});
    // 20,000 records of three bytes make 60,000 bytes, which still fit into one frame.
    Client(2).SendRecords(Repeated("0300 0A", 20'000));
    Flush(Client(1));
    // At least one answer must come, so the flooder is slowed and not shut out, but no more than
    // 256 of the 20,000 may.
    Await(Client(2), Command::Breath);
    EXPECT_LE(Client(2).Bodies(Command::Breath).size(), 256);
}

TEST_F(HostileClient, DatagramsOfAWrongLengthAreDropped) {
    StartServer({});
    // The header's length counts only the payload, which is seven bytes in the last three
    // datagrams. Lengths 6 and 8 are therefore wrong and 7 is right, so the first answer must be
    // to ping 2.
    for (const char* datagram : {"", "00", "0000 01 0100DEC0", "0600 01 0100DEC0 0700 28 01000000",
                                 "0800 01 0100DEC0 0700 28 01000000", "0700 01 0100DEC0 0700 28 02000000"})
        Client(1).SendBytes(BytesFromHex(datagram));
    EXPECT_EQ(Await(Client(1), Command::GM_PingRsp), "02000000");
}

TEST_F(HostileClient, AFrameThatOverflowsSixteenBitsClosesItsConnection) {
    StartServer({.tcp = true});
    Peer stranger = Connect(0, 0);
    // The length is 65,529, low byte first. The seven bytes of the header bring it to 65,536, one
    // more than sixteen bits can hold.
    stranger.SendBytes(BytesFromHex("F9FF 00 00000000 00")); // with its header, 65,536 bytes
    Await([&] { return stranger.IsClosed(); });
    Flush(Client(1));
}

TEST_F(HostileClient, IdleConnectionsMakeWayAndExpire) {
    FightConfig::IsTestMode = true;
    StartServer({.tcp = true});
    // A list builds each peer in place and never moves it.
    std::list<Peer> idle;
    for (int count = 0; count < 460; ++count) idle.emplace_back(Peer::Role::Client, RoomAddress(), 0);

    Peer renewed = Connect(2, CodeOf(2));
    Flush(renewed);
    Flush(Client(1));
    // With 60 of the 460 closed, at most 400 idle ones remain. The newest must be among those
    // left, so room isn't made by refusing newcomers.
    Await([&] { return std::ranges::count_if(idle, &Peer::IsClosed) >= 60; });
    EXPECT_FALSE(idle.back().IsClosed());

    // One long frame lets the idle time pass without a real wait. Now the newest must go too,
    // while a seated player stays.
    Testing::StepFrames(1, /*frameSeconds=*/61);
    Await([&] { return std::ranges::all_of(idle, &Peer::IsClosed); });
    Flush(Client(1));
}

TEST_F(HostileClient, OneWhoStopsReadingIsCutOff) {
    StartServer({.tcp = true});
    const Bytes command(60'000);
    // Adds up to 12,000,000 bytes for player 2. Both clients keep sending, so silence can't be the
    // reason for the cut, and only client 1 reads what she gets.
    for (int step = 0; step < 200; ++step) { // more than the system's buffers hold
        Player(2).AppendCommand(command);
        Client(1).Send(Command::Breath);
        Client(2).Send(Command::Breath);
        Testing::StepFrames(1, StepLength);
        Client(1).TakeFrames();
    }
    // The end of the connection shows only after the bytes still held by the system have been
    // read, so each try reads first.
    Await([&] {
        Client(2).TakeFrames();
        return Client(2).IsClosed();
    });
    Flush(Client(1));
}

// The parameter is the level.
class Noise : public Testing::RoomTest, public testing::WithParamInterface<int> {
  public:
    static constexpr std::array Levels{CoopLevel, RoyaleLevel, PointsLevel};

  protected:
    // Returns how many lines were logged.
    std::size_t SendNoise(Peer& sender, int steps) {
        // The log is taken after each step, so a line is counted once and kept lines don't add to
        // the heap that the test measures.
        std::size_t lines = 0;
        for (int step = 0; step < steps; ++step) {
            sender.SendNoise(/*records=*/60);
            Play(StepLength);
            lines += Testing::TakeLog().size();
        }
        return lines;
    }
};

// Levels is public, unlike SendNoise, because it is read here from outside the class.
INSTANTIATE_TEST_SUITE_P(Level, Noise, testing::ValuesIn(Noise::Levels), testing::PrintToStringParamName());

TEST_P(Noise, NeitherStopsTheServerNorFillsItsLogOrMemory) {
    FightConfig::IsTestMode = true;
    OpenServer({.level = GetParam()});
    Client(1).Send(Command::LoadingEnd);
    SendNoise(Client(2), /*steps=*/40); // before and while the level loads
    Await(&GameMode::IsBegin);
    SendNoise(Client(2), /*steps=*/60);

    // Measured after 100 noisy steps, when buffers and tables have grown to their usual size. The
    // next 100 steps bring 6,000 records, so the 200,000 bytes allowed are about 33 for each.
    const std::size_t heapBytes = Testing::HeapBytes();
    EXPECT_LE(SendNoise(Client(2), /*steps=*/100), 30);
    EXPECT_LE(Testing::HeapBytes(), heapBytes + 200'000);

    Flush(Client(1));
    EXPECT_FALSE(GameMode::IsEnd());
    // Random bytes can form a NaN or an infinity, which would spread through every later sum if
    // the server took it for a position.
    EXPECT_TRUE(std::isfinite(Player(2).team->CenterPosition().SquaredLength()));
}

TEST_P(Noise, DoesNotCrashAClient) {
    StartClient({.level = GetParam()});
    for (int step = 0; step < 1500; ++step) { // a faulty record ends its frame, so each has its own
        Server().SendNoise(/*records=*/1);
        // Plays at steps 0, 20, 40 and so on, so up to 20 frames wait for the client at once. The
        // last 19 are left to the Play after the loop.
        if (step % 20 == 0) Play(StepLength);
    }
    Play(StepLength);
    // Some errors must have been logged, or the noise never reached the handlers and the test
    // would prove nothing.
    EXPECT_THAT(Testing::TakeErrors(), Not(IsEmpty()));
}
} // namespace
