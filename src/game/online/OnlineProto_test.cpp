/*
 * Runs the lobby's requests and handlers over a real connection to a local server, with Lua
 * scripts as the caller and the listener. Request runs a script call and waits for the frame that
 * the server kept, while Hear pushes a message to the client and waits for the scripts' notes. The
 * server marks its session as logged in when the first request arrives, so tests that mainly
 * listen send one before they call Hear.
 */
#include "app/localserver/LocalServer.h"
#include "app/startup/ProtoRegister.h"
#include "engine/io/Settings.h"
#include "game/account/Player.h"
#include "game/net/Connection.h"
#include "game/net/Net.h"
#include "game/net/ReConnection.h"
#include "protocol/pvpproto/Ids.h"
#include "protocol/pvpproto/Lobby.h"
#include "testing/AccountTest.h"

using namespace Game;
using Engine::Bytes;

namespace {
// The player 7, whose formation is 3, on a server that keeps each request and never answers by itself.
struct LobbyTest : Testing::AccountTest {
    // One level for each way of choosing: 11 is for one girl, 12 for a squad, and 13 has a Type
    // that the code doesn't single out.
    LobbyTest() {
        AddRow("Pvp/Levels.txt", {{"Id", "11"}, {"Diff", "1"}, {"Type", "1"}});
        AddRow("Pvp/Levels.txt", {{"Id", "12"}, {"Diff", "1"}, {"Type", "2"}});
        AddRow("Pvp/Levels.txt", {{"Id", "13"}, {"Diff", "1"}, {"Type", "3"}});
    }

    void SetUp() override {
        AccountTest::SetUp();
        ProtoRegister::Initialize();
        Player::me = std::make_shared<Player>();
        Player::me->id = 7;
        Player::me->currentEquipSolutionId = 3;
        // The script answers with id + 1, so a test can tell its answer from the id it was given.
        // Each function found in PvpClient is replaced with one that notes its name and arguments;
        // Lua allows assigning to existing keys while pairs runs.
        RunLua(R"(Lobby = Game.OnlineProto
                  PvpCommon.UpdatePvpSolution = function(id) note('store', id) return id + 1 end
                  for name in pairs(PvpClient) do PvpClient[name] = noting(name) end)");

        // One handler serves the whole range of lobby ids, so a request sent under a wrong id in
        // it is still caught and shows up in the comparison.
        for (int id = pvpproto::CMD_APPLY_BEGIN_MATCH_REQ; id <= pvpproto::CMD_APPLY_CHECK_ROOM_RSP; ++id) {
            server.On(id, [this](LocalServer::Session& session, const LocalServer::Frame& request) {
                session.isLoggedIn = true;
                last = request;
            });
        }
        UNet::Net::Connect("127.0.0.1", server.Port(), {});
        // The connection must be up before a test sends anything. The client is then marked as
        // logged in without going through a login.
        ASSERT_TRUE(Testing::WaitUntil([] { return UNet::Connection::Get().IsConnected(); }));
        UNet::Connection::SetIsLogin(true);
    }

    // Returns an empty frame if nothing arrives in time, so the test fails by its expectations and
    // not by reading an empty optional.
    LocalServer::Frame Request(const std::string& call) {
        RunLua("Lobby." + call);
        std::optional<LocalServer::Frame> taken;
        EXPECT_TRUE(Testing::WaitUntil([&] {
            // The server's handlers write last, so it is read through server.Do. Taking the frame
            // out also keeps an old request from satisfying the next wait.
            server.Do([&] { taken = std::exchange(last, std::nullopt); });
            return taken.has_value();
        }));
        return taken.value_or(LocalServer::Frame());
    }

    // Sends a message of this class with these bytes, and returns what the scripts then hear.
    template <class Message>
    std::string Hear(int id, const Bytes& body) {
        Message message;
        message.Read(body);
        server.Push(id, message);
        std::string heard;
        // Each poll keeps its text in heard, so the notes that end the wait are the ones returned,
        // without a second reading.
        EXPECT_TRUE(Testing::WaitUntil([&] { return !(heard = Notes()).empty(); }));
        return heard;
    }

    // Declared before the server and thus destroyed after it, so the handlers that write here
    // don't outlive it.
    std::optional<LocalServer::Frame> last;
    LocalServer server;
};

TEST_F(LobbyTest, ChoosesTheFormationByTheLevel) {
    const auto group = [](int level, const char* save) {
        return Engine::Text::Format("Lobby.GetPlayerGroup({0} << 16 | 1, {1})", level, save);
    };
    // With no stored setting, no map and map 0 both give 1. Levels 100 and 103 share 4100, where a
    // formation for each level would have made 4103. Level 13 asks to save, but has no case that
    // stores.
    Expect({{"Lobby.GetPlayerGroup(nil, true), Lobby.GetPlayerGroup(0, true)", "1 1"},
            {group(100, "true") + ", " + group(103, "true"), "4100 4100"},
            {group(11, "false") + ", " + group(12, "false") + ", " + group(13, "true"), "4011 3 1"}});
    EXPECT_EQ(Notes(), "") << "none of these stores anything";

    // The script is asked in both cases, but only the one-girl level uses its answer: level 12
    // keeps 3 although the script said 4, and level 11 turns 4011 into 4012.
    Expect({{group(12, "true"), "3"}, {group(11, "true"), "4012"}});
    EXPECT_EQ(Notes(), "store 3, store 4011");
    EXPECT_EQ(Engine::Settings::GetInt("3p9cTeamId", 0), 3);
    EXPECT_EQ(Player::me->currentEquipSolutionId, 4012) << "the script's answer";

    // Level 14 has no row, so the result is the fallback, which is now the stored 5 and no longer
    // 1. The expected error is announced before the call that logs it, and its number is 14 *
    // 65536 + 1.
    Engine::Settings::SetInt("currentEquipSolutionId", 5);
    Testing::ExpectError("can not find online map: 917505");
    Expect({{group(14, "true"), "5"}});
}

TEST_F(LobbyTest, SendsEachRequestWithItsFields) {
    // Map 0 has the formation 1. A field's first byte is its number times 8.
    const std::tuple<const char*, int, Bytes> cases[] = {
        {"ApplyBeginMatchReq(0, true, 9)", 1623, {0x08, 0, 0x20, 1, 0x28, 1, 0x30, 9}},
        {"ApplyEndMatchReq()", 1625, {0x08, 0}},
        {"ApplyCreateTeamReq(0, true, 9, false)", 1627, {0x08, 0, 0x20, 1, 0x28, 1, 0x30, 9, 0x38, 0}},
        {"ApplyExitTeamReq()", 1629, {0x08, 0}},
        {"UpdatePlayerInfoReq()", 1631, {0x08, 0, 0x18, 1}},
        {"ApplyJoinTeamReq(5, 0, 6)", 1633, {0x08, 5, 0x10, 0, 0x20, 1, 0x30, 6}},
        {"ApplyTeamReady(true, false, 4)", 1635, {0x08, 0, 0x10, 1, 0x18, 0, 0x20, 4}},
        {"ApplySetRoomAccessAttr(true)", 1637, {0x08, 0, 0x10, 1}},
        {"ApplyTeamDataReq()", 1639, {0x10, 0}},
        {"ApplyExitFightRoomReq()", 1705, {0x08, 0}},
        {"ApplyRevive(5, 20, 2)", 1715, {0x08, 5, 0x10, 20, 0x18, 2, 0x20, 0}},
        {"ApplySendEmojiReq(4)", 1720, {0x08, 0, 0x10, 4}},
        {"ApplyZan(5, true)", 1723, {0x08, 0, 0x10, 5, 0x18, 1}},
        {"ApplyKicking(5)", 1729, {0x08, 0, 0x10, 5}},
        {"ApplyCheckRoom()", 1732, {0x08, 0}},
    };
    // Comparing whole bodies also shows that fields set to 0 or false are sent and not left out.
    for (const auto& [call, id, body] : cases) {
        const LocalServer::Frame request = Request(call);
        EXPECT_EQ(request.id, id) << call;
        EXPECT_EQ(request.body, body) << call;
    }
}

TEST_F(LobbyTest, KeepsTheTeamAndTellsTheScripts) {
    using namespace pvpproto;
    // Its frame isn't looked at; the request is there to get the session marked as logged in
    // before the server pushes anything.
    Request("ApplyTeamDataReq()");
    // Replaces the plain noting function, because the team is an object: its id is noted, or nil
    // if there is no team.
    RunLua("PvpClient.ApplyJoinTeamRsp = function(code, team) note('joined', code, team and team.teamId) end");

    EXPECT_EQ(Hear<ApplyJoinTeamRsp>(1634, {0x1A, 2, 0x08, 40, 0x20, 0}), "joined 0 40");
    EXPECT_EQ(Hear<ApplyJoinTeamRsp>(1634, {0x1A, 2, 0x08, 41, 0x20, 2}), "joined 2 41");
    EXPECT_EQ(Player::me->teamid, 40u) << "a refusal changes nothing";

    // The removal of member 8 comes first, while the player is still in team 40, to show that the
    // id survives it. Only the notice about player 7 clears it.
    EXPECT_EQ(Hear<Notifykicking>(1731, {0x08, 1, 0x10, 8}), "NotifyKicking 1 8");
    EXPECT_EQ(Player::me->teamid, 40u) << "another member was removed";
    EXPECT_EQ(Hear<Notifykicking>(1731, {0x08, 1, 0x10, 7}), "NotifyKicking 1 7");
    EXPECT_EQ(Player::me->teamid, 0u);

    // These functions note single fields of the objects they get. Scripts count a message's list
    // from 0, so players[0] is the first player.
    RunLua(R"(PvpClient.NotifyTeamData = function(team) note('team', team.teamId) end
              PvpClient.NotifyTeamReadyData = function(id, name, players) note(id, name, players[0].ready) end)");
    EXPECT_EQ(Hear<NotifyTeamData>(1653, {0x12, 2, 0x08, 42}), "team 42");
    EXPECT_EQ(Player::me->teamid, 42u);
    EXPECT_EQ(Hear<NotifyTeamReadyData>(1654, {0x12, 9, 0x08, 5, 0x12, 1, 'A', 0x1A, 2, 0x10, 1}), "5 A true");

    // An empty message has no team, and the scripts must still be called, with nil.
    EXPECT_EQ(Hear<ApplyTeamDataRsp>(1641, {}), "ApplyTeamDataRsp nil");
    EXPECT_EQ(Hear<NotifySendEmoji>(1721, {0x10, 5, 0x18, 2}), "ApplySendEmojiRsp 2 5");
    // The answer does two things: the scripts are told to go home, and reconnecting is turned off,
    // which the next line checks.
    EXPECT_EQ(Hear<CheckRoom>(1733, {}), "RoomNoExistTipBackHome");
    EXPECT_TRUE(UNet::ReConnection::roomClose);
}

TEST_F(LobbyTest, HearsOfOtherPlayers) {
    using namespace pvpproto;
    // Needed for the same reason as in the test above, since each test starts with a new server
    // and session.
    Request("ApplyTeamDataReq()");
    EXPECT_EQ(Hear<NotifyTeamMsg>(1656, {0x12, 2, 'H', 'i'}), "NotifyTeamMsg Hi");
    EXPECT_EQ(Hear<NotifyPlayerOnlineState>(1722, {0x08, 5, 0x10, 2}), "NotifyOnlineState 5 2");
    // Only the result reaches the scripts; the player's own id 7, which this message also carries,
    // isn't passed on.
    EXPECT_EQ(Hear<ApplyZanRsp>(1724, {0x08, 7, 0x10, 3}), "ApplyZanRsp 3");
    EXPECT_EQ(Hear<NotifyZan>(1725, {0x08, 7, 0x10, 5, 0x1A, 1, 'A', 0x20, 1}), "NotifyZan 5 A");
    EXPECT_EQ(Hear<ApplykickingRsp>(1730, {0x08, 7, 0x10, 5, 0x18, 1}), "ApplyKickingRsp 5 1");
}
} // namespace
