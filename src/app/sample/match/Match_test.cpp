// Whole matches in real time, with a process of the real program for each peer.
#include "app/sample/match/Match.h"
#include "engine/io/File.h"
#include "engine/net/Socket.h"
#include "testing/fight/LossyRelay.h"
#include <gmock/gmock.h>

using namespace Engine;
using namespace std::chrono_literals;
using Sample::Match, testing::HasSubstr;

namespace {
// Levels by their number in Pvp/Levels.txt, one for each mode.
constexpr int Coop = 1;
constexpr int Royale = 100;
constexpr int Team = 103;
constexpr int Points = 104;

// The real program is expected in the same folder as the test program.
std::vector<std::string> Program() { return {Path::FolderOf(Process::OwnProgram()) + "/squad", "--content=content"}; }

struct MatchTest : testing::Test {
    void Start(Match::Options options) {
        options.program = Program();
        options.folder = Path::DataFolder();
        // Every line gets a line break, so a test can also check that two lines follow each other.
        match.emplace(options, [this](std::string_view line) { said.append(line).append("\n"); });
    }

    bool RunUntilFighting() {
        // Match passes these words on from the room's log as news; once said, they stay in the
        // text.
        return match->RunUntil([&] { return said.find("the fight begins") != std::string::npos; });
    }

    void RunFor(std::chrono::seconds time) {
        const auto end = std::chrono::steady_clock::now() + time;
        // Waiting has to go through RunUntil, as a plain sleep would leave the match unserved. It
        // returns early if the room ends.
        match->RunUntil([&] { return std::chrono::steady_clock::now() >= end; });
    }

    // The match is declared last and so destroyed first, while the text its callback writes to and
    // the relay its players use still exist.
    std::string said;
    std::optional<Testing::LossyRelay> relay;
    std::optional<Match> match;
};

struct Setting {
    const char* name;
    int level;
    bool isTcp = false;
};

// PrintToStringParamName makes the tests' names from this, so a name may have only letters, digits
// and underscores.
void PrintTo(const Setting& setting, std::ostream* out) { *out << setting.name; }

struct EachMatch : MatchTest, testing::WithParamInterface<Setting> {};

TEST_P(EachMatch, EndsWithAResultOnWhichAllAgree) {
    Start({.level = GetParam().level, .isTcp = GetParam().isTcp});
    ASSERT_TRUE(match->Finish()) << said;

    EXPECT_THAT(match->LogOf(Match::Room), HasSubstr(GetParam().isTcp ? "use tcp: True" : "use tcp: False"));
    // One result for each of the two players that Options has by default.
    EXPECT_EQ(match->Manager().results.size(), 2u) << said;
    EXPECT_EQ(match->Manager().outcome.has_value(), GetParam().level != Royale);
}

// The next tests play the other two modes over UDP.
INSTANTIATE_TEST_SUITE_P(Modes, EachMatch,
                         testing::Values(Setting{"CoopOverTcp", Coop, true}, Setting{"PointsOverTcp", Points, true},
                                         Setting{"RoyaleOverTcp", Royale, true}, Setting{"Royale", Royale}),
                         testing::PrintToStringParamName());

using BadNetwork = EachMatch;

TEST_P(BadNetwork, AllAgreeInSpiteOfLossesAndACut) {
    // The relay can be built only once the room's port is known. The players then get the relay's
    // port in its place.
    const auto detour = [this](int port) { return relay.emplace(port, Testing::LossyRelay::Faults()).Port(); };
    Start({.level = GetParam().level, .detour = detour});
    ASSERT_TRUE(RunUntilFighting()) << said;

    RunFor(2s);
    relay->SetCut(true);
    // The cut has to last until the room notices it, or the last check would not find the player
    // offline.
    RunFor(6s);
    relay->SetCut(false);
    EXPECT_TRUE(match->Finish()) << said;
    EXPECT_THAT(said, HasSubstr("player 1 is offline"));
}

INSTANTIATE_TEST_SUITE_P(Modes, BadNetwork, testing::Values(Setting{"Coop", Coop}, Setting{"Team", Team}),
                         testing::PrintToStringParamName());

TEST_F(MatchTest, AKilledClientComesBack) {
    Start({.level = Team});
    ASSERT_TRUE(RunUntilFighting()) << said;

    RunFor(2s);
    // Player 2 is killed in the middle of the fight and joins again with the same account and
    // data, which the room has to log as a reconnection.
    match->Restart(2);
    EXPECT_TRUE(match->Finish()) << said;
    EXPECT_THAT(said, HasSubstr("on player reconnect: 2"));
}

TEST(RoomServer, SaysInOneLineWhyItCannotServe) {
    // Port 0 lets the system choose a free port. The socket holds it until the test ends, so that
    // the room finds it taken in the third case.
    const UdpClient taken{Endpoint("127.0.0.1", 0)};
    const std::string takenPort = std::to_string(taken.Local().port);
    const std::pair<std::string, std::string> cases[] = {
        {"room_id=12x", "error: \"room_id=12x\" needs a number"},
        {"server_port=70000", "error: \"server_port=70000\" needs a number from 0 to 65535."},
        {"server_ip=127.0.0.1 server_port=" + takenPort, "error: can't use 127.0.0.1:" + takenPort},
        {"pvp_server_ip=0.0.0.0 pvp_server_port=1", "error: The manager at 127.0.0.1:1 can't be reached."},
        {"pvp_server=10.0.0.5 pvp_server_port=1", "error: A manager needs both keys"},
    };
    const std::string log = Path::DataFolder() + "/room.log";
    for (const auto& [keys, reason] : cases) {
        std::vector<std::string> command = Program();
        // The keys of a case go to the room as one argument, with the spaces in it.
        command.insert(command.end(), {"--data=" + Path::DataFolder(), "--server", keys});
        EXPECT_EQ(Process(command, log).Wait(200s), 1) << keys;

        const std::string told = File::ReadText(log);
        EXPECT_THAT(told, HasSubstr(reason));
        // The first and the last "error: " are at the same place, so there is just one.
        EXPECT_EQ(told.find("error: "), told.rfind("error: ")) << told;
    }
}

TEST_F(MatchTest, TheRoomEndsInGoodOrderOnASignal) {
    Start({.level = Coop, .players = 1});
    ASSERT_TRUE(RunUntilFighting()) << said;

    match->Manager().TerminateRoom();
    EXPECT_FALSE(match->Finish());
    // The lines are next to each other only if SayResult has said nothing between them, so this
    // also shows that the manager got neither an outcome nor a result.
    EXPECT_THAT(said,
                HasSubstr("room: error: The room was closed before its match had ended.\nroom failed with code 1."));
}

TEST_F(MatchTest, ASignalAfterTheEndLetsTheRoomReportItsResult) {
    Start({.level = Coop, .players = 1});
    // From here on the fight is decided, and the room has only its report left. The signal must
    // not cost it that, nor the exit code 0 that Finish asks for.
    ASSERT_TRUE(match->RunUntil([&] { return said.find("the level has ended") != std::string::npos; })) << said;

    match->Manager().TerminateRoom();
    EXPECT_TRUE(match->Finish()) << said;
    EXPECT_TRUE(match->Manager().outcome.has_value());
}
} // namespace
