// How players look for matches and leave them. The test plays the room server, which "calls" once it is ready.
#include "app/localserver/LocalManager.h"
#include "engine/io/File.h"
#include "game/account/Player.h"
#include "game/online/FightInterface.h"
#include "protocol/pvpproto/Ids.h"
#include "testing/LoggedInTest.h"
#include "testing/PlainSocket.h"
#include <gmock/gmock.h>

using namespace pvpproto;
using Game::LocalManager, Game::LocalServer, Online::FightInterface;
using Testing::WaitUntil;

namespace {
constexpr int Coop = 1;
constexpr int Royale = 100;
constexpr int Team = 103;
// The Lua function in SetUp puts a blank after each id, so loading map 201 twice would read as 201
// 201 with a blank at the end.
const std::map<int, std::string> MapOf = {{Coop, "201 "}, {Royale, "210 "}, {Team, "203 "}}; // as Loads() tells them

// Runs the client's Lua against a real manager on the test's server. The room process is only a
// sleeping shell: it prints its keys to the log, where the test reads the port and the id to
// connect and speak as that room.
struct MatchSearch : Testing::LoggedInTest {
    void SetUp() override {
        LoggedInTest::SetUp();
        // Notes the id instead of loading the map, so that no match really opens.
        RunLua("loads = ''  Map.LoadById = function(id) loads = loads .. id .. ' ' end");
    }

    LocalManager::Options Options() {
        // After sh -c and its script, the word room becomes $0, and the keys that the manager
        // appends become $@, which echo prints. With exec, sleep replaces the shell, so killing
        // the process leaves no child behind.
        return {.servesOnce = false,
                .roomCommand = {"sh", "-c", "echo \"$@\"; exec sleep 100", "room"},
                .roomLog = log,
                .onScore = [this](const std::string&, int score) { scores.push_back(score); },
                .charge = [this](const std::string& account, int price) { return accounts.Pay(account, -price); }};
    }

    void Ask(int level) { RunLua("PvpClient.Join(" + std::to_string(level) + ", false)"); }

    // Returns the value of a key with which the newest room was started.
    std::string KeyOfRoom(const std::string& key) const {
        for (const std::string& word : Engine::Text::SplitAtAny(Engine::File::ReadText(log), " \n"))
            if (word.starts_with(key + "=")) return word.substr(key.size() + 1);
        return "";
    }

    // Returns true if another room is started than before.
    bool AwaitRoom() {
        // The log may still show the former room, so an id counts only if it is there and differs
        // from the one before.
        const std::string before = std::exchange(roomId, "");
        return WaitUntil(
            [&] { return Engine::File::Exists(log) && (roomId = KeyOfRoom("room_id")) != before && roomId != ""; });
    }

    template <class Message>
    void Tell(int id, Message message) {
        // Without the current id the manager would drop the message as one from another room.
        message.set_roomId(Engine::Text::Try<std::uint64_t>(roomId).value());
        const Engine::Bytes body = message.Serialize();
        UNet::FrameHeader header{.messageId = static_cast<std::uint32_t>(id)};
        // The length counts the header as well as the body.
        header.length = static_cast<std::uint32_t>(sizeof header + body.size());
        std::string frame(sizeof header, '\0');
        header.WriteTo(reinterpret_cast<std::uint8_t*>(frame.data()));
        room->Send(frame.append(body.begin(), body.end()));
    }

    void Call() {
        // The former room's connection is closed before the new one calls.
        room.reset();
        room = std::make_unique<Testing::PlainSocket>(Engine::Text::Try<int>(KeyOfRoom("pvp_server_port")).value());
        Tell(CMD_VANTRO_CONNECT_TO_PVP_REQ, VantroApplyConnectToPvp());
    }

    // Plays a search up to the level.
    void StartMatch(int level) {
        Ask(level);
        ASSERT_TRUE(AwaitRoom());
        Call();
        std::string loaded;
        // Waits for any map and compares afterwards, so a wrong one shows up as a difference and
        // not as a timeout. The text is kept, because Loads() empties it.
        ASSERT_TRUE(WaitUntil([&] { return !(loaded = Loads()).empty(); }));
        EXPECT_EQ(loaded, MapOf.at(level));
    }

    // Returns the maps that the client has loaded since the last call.
    std::string Loads() { return Eval("(function() local all = loads  loads = ''  return all end)()"); }

    // The same, after the menu has been seen.
    std::string LoadsFromMenu() {
        // Drops what was loaded earlier, so that only the effect of the menu is returned.
        Loads();
        RunLua("PvpClient.OnMenu()");
        Testing::StepSeconds(1);
        return Loads();
    }

    const std::string log = Engine::Path::DataFolder() + "/room.log";
    std::string roomId;
    std::unique_ptr<Testing::PlainSocket> room;
    std::vector<int> scores;
    // Declared last, because Options() reads log, which must have been built by then.
    LocalManager manager{server, Options()};
};

TEST_F(MatchSearch, ACancelledOneOpensNoMatchAndHindersNone) {
    // In the first pass the manager has forgotten the room before it calls. In the second the room
    // calls just before she cancels, so an invitation may be on its way.
    for (const bool hasCalled : {false, true}) {
        Ask(Team);
        ASSERT_TRUE(AwaitRoom());
        if (hasCalled) Call();
        RunLua("PvpClient.Cancel()");
        if (!hasCalled) Call(); // what it had sent before it was ended
        ASSERT_TRUE(Settle());
        EXPECT_EQ(Loads(), "") << hasCalled;

        StartMatch(Coop);
        // Leaves the match, so that the next pass begins without one.
        RunLua("Game.OnlineProto.ApplyExitFightRoomReq()");
    }
}

TEST_F(MatchSearch, EndsWithTheSession) {
    Ask(Team);
    ASSERT_TRUE(AwaitRoom());
    RunLua("Account.LogOut()");
    // The room becomes ready while she is logged out, and must not draw her in when she returns.
    Call();
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(LoadsFromMenu(), "");
    StartMatch(Coop);
}

TEST_F(MatchSearch, APlayerReturnsToALostMatchButNotToOneThatSheHasLeft) {
    StartMatch(Team);
    // Logging in again without leaving acts as a lost connection, after which Rejoin invites her.
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(LoadsFromMenu(), MapOf.at(Team));

    server.On(CMD_APPLY_END_MATCH_REQ, [](auto&, const auto&) {}); // it gets lost
    // The manager still has her seated and invites her at the next login, so the client itself has
    // to turn that down.
    RunLua("PvpClient.Cancel()");
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(LoadsFromMenu(), "");
}

TEST_F(MatchSearch, TheMatchIsTheOneThatWasAskedForLast) {
    StartMatch(Royale);
    StartMatch(Coop);
    // The same level again starts no other room: Queue finds her seated and Rejoin repeats the
    // invitation, which loads the map once more.
    Ask(Coop);
    EXPECT_TRUE(WaitUntil([&] { return Loads() == MapOf.at(Coop); })) << "it still runs";

    Ask(Team);
    ASSERT_TRUE(AwaitRoom());
    // The manager doesn't hear of the new wish and still invites her to the team fight, which the
    // client must ignore.
    server.On(CMD_APPLY_BEGIN_MATCH_REQ, [](auto&, const auto&) {}); // it is under way while the room calls
    Ask(Royale);
    Call();
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Loads(), "");
}

TEST_F(MatchSearch, RevivesCostGoldAndALostCooperativeMatchPays) {
    StartMatch(Coop);
    const auto gold = [this] { return Eval<int>("Game.Player.me.gold"); };
    const int before = gold();
    VantroReviveReq revive;
    revive.set_roleId(Game::Player::me->id);
    // The first revive leaves before - 10, which is less than the second one's price, so that one
    // is refused.
    for (const int price : {10, before}) {
        revive.set_money(price);
        Tell(CMD_VANTRO_REVIVE_REQ, revive);
    }
    EXPECT_TRUE(WaitUntil([&] { return gold() == before - 10; }));

    const auto player = std::make_shared<PlayerFightResultInfo>();
    player->set_players(std::make_shared<PlayerInfo>());
    player->players()->set_roleId(Game::Player::me->id);
    // With this ret, no team history and no success in the report, KeepOutcome reads the score
    // from the log, where the last field but one is 130.
    player->set_ret(1);
    player->set_log("1|2|130|3");
    const auto result = std::make_shared<VantroNotifyMgrFightResult>();
    result->add_players(player);
    VantroNotifyMgrFightResultAndCreateRoom report;
    report.set_Result(result);
    Tell(CMD_VANTRO_NOTIFY_MGR_FIGHT_RESULT_AND_APPLY_CREATE_ROOM, report);
    // The report follows the revives on the same connection, so once its score is there, the
    // second revive has been dealt with too.
    EXPECT_TRUE(WaitUntil([&] { return !scores.empty(); }));
    EXPECT_THAT(scores, testing::ElementsAre(130));
    EXPECT_EQ(gold(), before - 10) << "the second revive was too dear";
}
} // namespace
