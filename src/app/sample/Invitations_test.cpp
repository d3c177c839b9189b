// What becomes of an invitation to a match, wherever the player is when it comes.
#include "app/localserver/LocalAccounts.h"
#include "app/localserver/LocalManager.h"
#include "app/sample/Client.h"
#include "app/sample/Desktop.h"
#include "core/Lua.h"
#include "engine/io/File.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "game/account/Login.h"
#include "game/account/Player.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/online/FightInterface.h"
#include "game/online/OnlineProto.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/pvpproto/Ids.h"
#include "protocol/pvpproto/Room.h"
#include "testing/Step.h"
#include "testing/fight/Peer.h"
#include <gmock/gmock.h>
#include <unistd.h>

using namespace Game;
using Online::FightConfig;

namespace {
constexpr int Coop = 1;
constexpr int Royale = 100;
constexpr int Team = 103;
constexpr int Points = 104;

// What becomes of an invitation.
enum class Fate {
    Followed, // she goes there, from the main screen if she isn't in a match
    Kept,     // what she does goes on, and the main screen leads there
    Ignored,
};

// The test is the manager, and a silent peer is the room server.
struct Invitations : testing::Test {
    static constexpr double FrameSeconds = 1.0 / 30;

    void SetUp() override {
        client.emplace(Sample::Options{.content = "content",
                                       .data = Engine::Path::DataFolder() + "/data",
                                       .gameServer = "127.0.0.1:" + std::to_string(server.Port())});
        server.On(pvpproto::CMD_APPLY_BEGIN_MATCH_REQ, [this](auto&, const auto&) { ++searches; });
        server.On(pvpproto::CMD_APPLY_EXIT_FIGHT_ROOM_REQ, [this](LocalServer::Session& session, const auto& request) {
            if (hearsLeaving)
                session.Answer(request, pvpproto::CMD_APPLY_EXIT_FIGHT_ROOM_RSP, pvpproto::ApplyExitFightRoomRsp());
        });
        ASSERT_TRUE(client->StartAndLogIn());

        const auto desktop = Engine::Scene::New("Desktop");
        Engine::Scene::Survive(desktop);
        desktop->Add<Sample::Desktop>();
    }

    void TearDown() override { Engine::App::End(); }

    static void Run(const std::string& statements) { Lua::lua->Run(statements, "test"); }

    static void Await(const std::string& condition) {
        const auto holds = [&] { return Lua::lua->RunFor<bool>("return (" + condition + ") and true", "test"); };
        if (!Testing::WaitUntil(holds, FrameSeconds)) throw Engine::Error("This has not happened: " + condition);
    }

    static Engine::Endpoint RoomAddress() {
        Engine::Endpoint address("127.65.0.0", 23322);
        address.address += static_cast<std::uint32_t>(getpid());
        return address;
    }

    // Into the room `roomId`.
    pvpproto::NotifyConnectToPvp InvitationTo(int level, bool isReturning, int seat = 1) const {
        const std::uint32_t mapId = Online::FightInterface::LevelIdxToMapId(level, /*difficulty=*/1);
        const auto players = std::make_shared<pvpproto::PlayerList>();
        for (const int index : {1, 2}) {
            const auto player = std::make_shared<pvpproto::PlayerInfo>();
            player->set_index(index);
            player->set_serverid(1);
            player->set_solution(LocalManager::Loadout(mapId, index));
            players->add_list(player);
        }
        pvpproto::NotifyConnectToPvp invitation;
        invitation.set_roomId(roomId);
        invitation.set_seed(seed);
        invitation.set_mapid(mapId);
        invitation.set_players(players);
        invitation.set_ip(RoomAddress().Address());
        invitation.set_port(RoomAddress().port);
        invitation.set_myidx(seat);
        invitation.set_reconnect(isReturning);
        return invitation;
    }

    // Returns when the client has dealt with the invitation.
    void Invite(int level, bool isReturning, int seat = 1) {
        server.Push(pvpproto::CMD_NOTIFY_CONNECT_TO_PVP, InvitationTo(level, isReturning, seat));
        if (!Player::me) return;

        Run("settled = false  Game.Player.SetTask(9, 9, 9, function() settled = true end)");
        Await("settled");
    }

    void Search(int level) {
        ++roomId;
        Run(Engine::Text::Format("PvpClient.Join({0}, false)", level));
    }

    void StartMatch(int level) {
        Search(level);
        Invite(level, /*isReturning=*/false);
        BeginFight();
    }

    // Waits for the match's level. The room server says that all others have loaded it, too.
    static void BeginFight() {
        Await("Game.Map.isOnline and Online.FightConfig.IsLoadingEnd");
        Game::Fight::Ins->StartFight(/*time=*/300);
        Await("Game.GameMode.IsBegin");
    }

    static void GoHome() {
        Run("Lobby.GoToMenu()");
        Await("Game.Map.isMain and not Game.Loading.IsOpen()");
    }

    static void PlayLevel() {
        Run("Screens.Open('level1')");
        Await("Game.Map.id == 101 and Game.GameMode.IsBegin");
        EXPECT_FALSE(FightConfig::IsOnline());
        Testing::StepSeconds(1, FrameSeconds);
        EXPECT_FALSE(GameMode::IsEnd());
    }

    static void EndFight(const char* reason) {
        Run(Engine::Text::Format("Game.GameMode.instance:GameEnd(Game.emGameEndType.{0}, true)", reason));
        Await("UI.IsOpen('UI_Result')");
    }

    void Expect(Fate fate, int level, bool isReturning, int seat) {
        const auto roomBefore = Game::Fight::Ins->room;
        const auto squadBefore = Game::Fight::GetLocalTeam();
        Invite(level, isReturning, seat);
        if (fate != Fate::Followed) {
            Testing::StepSeconds(1, FrameSeconds);
            EXPECT_EQ(Game::Fight::Ins->room, roomBefore);
            EXPECT_EQ(Game::Fight::GetLocalTeam(), squadBefore);
            GoHome();
        }
        if (fate != Fate::Ignored) {
            BeginFight();
            EXPECT_EQ(FightConfig::RoomId, roomId);
            EXPECT_NE(Game::Fight::Ins->room, roomBefore);
            GoHome();
        }
        Testing::StepSeconds(1, FrameSeconds);
        EXPECT_TRUE(Map::isMain());
        EXPECT_FALSE(FightConfig::IsOnline()) << "the next level would be taken for an online one";
    }

    std::atomic<bool> hearsLeaving = true; // the manager, and confirms it
    std::atomic<int> searches = 0;
    std::uint64_t roomId = 1;
    std::uint32_t seed = 1;
    LocalServer server;
    LocalAccounts accounts{server};
    std::optional<Sample::Client> client;
    Testing::Peer room{Testing::Peer::Role::Server, RoomAddress(), /*index=*/1};
};

// The ways to the places where an invitation can reach her. `level` is that of her match.

using Test = Invitations;

void StayHome(Test&, int) {}

void Open(const char* screen, const char* isThere) {
    Test::Run(Engine::Text::Format("Screens.Open('{0}')", screen));
    Test::Await(isThere);
}

void ReadComic(Test&, int) { Open("comic", "UI.IsOpen('UI_Cartoon')"); }

void VisitCafe(Test&, int) { Open("cafe", "Game.Map.id == 6 and not Game.Loading.IsOpen()"); }

void PlayLevel(Test&, int) { Test::PlayLevel(); }

void LoseLevel(Test&, int) {
    Test::PlayLevel();
    Test::EndFight("GET_Fail");
}

void LogIn(Test&, int) {
    Test::Run("GameManager.ReLogin()");
    Test::Await("Account.state == 'in'");
}

void Search(Test& test, int level) { test.Search(level); }

void LoadMatch(Test& test, int level) {
    test.Search(level);
    test.Invite(level, /*isReturning=*/false);
}

void PlayMatch(Test& test, int level) { test.StartMatch(level); }

void Pause(Test& test, int level) {
    test.StartMatch(level);
    Test::Run("Screens.Back()");
    Test::Await("UI.IsOpen('UI_MissionPause')");
}

void Watch(Test& test, int level) {
    test.StartMatch(level);
    Test::Run("Coop.OnSquadLost()");
    Test::Await("Game.GameMode.IsInOnlineLook");
}

// The result waits until the camera has shown the last monster.
void BeatLastMonster(Test& test, int level) {
    test.StartMatch(level);
    Test::Run("Game.GameMode.instance:GameEnd(Game.emGameEndType.GET_Success, true)");
}

void WinMatch(Test& test, int level) {
    test.StartMatch(level);
    Test::EndFight("GET_Success");
}

void Fall(Test& test, int level) {
    test.StartMatch(level);
    Test::EndFight("GET_PlayerDied");
}

void GiveUp(Test& test, int level) {
    test.StartMatch(level);
    Test::EndFight("GET_EXIT");
}

void GiveUpUnheard(Test& test, int level) {
    test.hearsLeaving = false;
    GiveUp(test, level);
}

void GiveUpUnheardAndGoHome(Test& test, int level) {
    GiveUpUnheard(test, level);
    Test::GoHome();
}

void GiveUpUnheardAndPlayLevel(Test& test, int level) {
    GiveUpUnheard(test, level);
    Test::PlayLevel();
}

struct Place {
    const char* name;
    void (*enter)(Test& test, int level);
    int level;
    Fate returning; // of an invitation into her room, with `reconnect`
    Fate repeated;  // of the same without it
    Fate another;   // of one into another room, for another level
};

using enum Fate;

const Place Places[] = {
    {"MainScreen", StayHome, Coop, Followed, Followed, Followed},
    {"Comic", ReadComic, Coop, Kept, Kept, Kept},
    {"Cafe", VisitCafe, Coop, Kept, Kept, Kept},
    {"Level", PlayLevel, Coop, Kept, Kept, Kept},
    {"LostLevel", LoseLevel, Coop, Kept, Kept, Kept},
    {"Login", LogIn, Coop, Followed, Followed, Followed},
    {"Search", Search, Coop, Followed, Followed, Ignored},

    {"LoadingMatch", LoadMatch, Coop, Followed, Ignored, Kept},
    {"CoopMatch", PlayMatch, Coop, Followed, Ignored, Kept},
    {"TeamMatch", PlayMatch, Team, Followed, Ignored, Kept},
    {"PointsMatch", PlayMatch, Points, Followed, Ignored, Kept},
    {"RoyaleMatch", PlayMatch, Royale, Followed, Ignored, Kept},
    {"PausedMatch", Pause, Coop, Followed, Ignored, Kept},
    {"WatchedMatch", Watch, Coop, Followed, Ignored, Kept},

    {"EndOfMatch", BeatLastMonster, Coop, Ignored, Ignored, Kept},
    {"WonMatch", WinMatch, Coop, Ignored, Ignored, Kept},
    {"LostRoyale", Fall, Royale, Ignored, Ignored, Kept},
    {"GivenUpMatch", GiveUp, Coop, Ignored, Ignored, Kept},

    // The manager hasn't heard that she has left.
    {"LeftCoop", GiveUpUnheard, Coop, Ignored, Ignored, Ignored},
    {"LeftTeam", GiveUpUnheard, Team, Ignored, Ignored, Ignored},
    {"LeftPoints", GiveUpUnheard, Points, Ignored, Ignored, Ignored},
    {"LeftRoyale", GiveUpUnheard, Royale, Ignored, Ignored, Ignored},
    {"HomeAfterLeaving", GiveUpUnheardAndGoHome, Coop, Ignored, Ignored, Ignored},
    {"LevelAfterLeaving", GiveUpUnheardAndPlayLevel, Coop, Ignored, Ignored, Ignored},
};

void PrintTo(const Place& place, std::ostream* out) { *out << place.name; }

struct InvitationsAt : Invitations, testing::WithParamInterface<Place> {};

TEST_P(InvitationsAt, HaveTheirFate) {
    struct Kind {
        const char* name;
        Fate fate;
        bool isOther; // into another room than hers
        int level;
        bool isReturning;
        int seat = 1;
    };

    const Place& place = GetParam();
    for (const Kind& kind : {Kind{"returning", place.returning, false, place.level, true},
                             Kind{"repeated", place.repeated, false, place.level, false},
                             Kind{"another", place.another, true, place.level == Team ? Coop : Team, false},
                             Kind{"to an unknown level", Ignored, true, 99, true},
                             Kind{"for two others", Ignored, true, place.level, true, 3}}) {
        SCOPED_TRACE(kind.name);
        hearsLeaving = true;
        place.enter(*this, place.level);
        if (kind.isOther) ++roomId;
        Expect(kind.fate, kind.level, kind.isReturning, kind.seat);
    }
}

INSTANTIATE_TEST_SUITE_P(, InvitationsAt, testing::ValuesIn(Places),
                         [](const auto& place) { return place.param.name; });

TEST_F(Invitations, AComicIsReadToItsEndFirst) {
    ReadComic(*this, 0);
    Invite(Coop, /*isReturning=*/true);
    Testing::StepSeconds(1, FrameSeconds);
    EXPECT_TRUE(Map::isMain());
    Run("Comic.Close()");
    BeginFight();
}

// The request to leave the match is lost, and the next search with it.
TEST_F(Invitations, AMatchThatSheHasLeftIsNotTheOneThatSheLooksFor) {
    GiveUpUnheard(*this, Coop);
    GoHome();
    Run("PvpClient.Join(1, false)");
    Invite(Coop, /*isReturning=*/true);
    Testing::StepSeconds(1, FrameSeconds);
    EXPECT_TRUE(Map::isMain());
    EXPECT_EQ(searches, 3) << "she has asked again";

    seed = 2; // another match, though its room has the same number
    Invite(Coop, /*isReturning=*/false);
    BeginFight();
}

TEST_F(Invitations, TheNextMatchMayHaveTheNumberAndTheSeedOfTheLast) {
    StartMatch(Coop);
    EndFight("GET_Success");
    GoHome();
    --roomId;
    StartMatch(Coop);
    EXPECT_EQ(searches, 2);

    Invite(Coop, /*isReturning=*/true);
    EXPECT_FALSE(FightConfig::IsLoadingEnd) << "she goes back after a lost connection";
    BeginFight();
}

TEST_F(Invitations, SheGetsBackInWhicheverFrameOfTheLoadingSheLosesHerMatch) {
    bool hasLoaded = false;
    for (int frames = 0; !hasLoaded; ++frames) {
        SCOPED_TRACE(frames);
        LoadMatch(*this, Coop);
        Await("Game.Map.isOnline");
        Testing::StepFrames(frames, FrameSeconds);
        hasLoaded = FightConfig::IsLoadingEnd;
        OnlineProto::NotifyConnectToPvp(/*code=*/0, InvitationTo(Coop, /*isReturning=*/true));
        BeginFight();
        GoHome();
    }
}

TEST_F(Invitations, WhoeverLogsInOnAnotherDeviceTakesHerPlaceInTheRoom) {
    StartMatch(Coop);
    Testing::StepSeconds(1, FrameSeconds);
    EXPECT_THAT(room.TakeFrames(), testing::Not(testing::IsEmpty()));

    server.Kick(gsproto::ERR_PLAYERDOLOGIN);
    Await("not Game.Player.me");
    (void)room.TakeFrames();
    Testing::StepSeconds(1, FrameSeconds);
    EXPECT_THAT(room.TakeFrames(), testing::IsEmpty());

    Run("Screens.Back()"); // Esc at the notice, which has one answer
    Await("Engine.Scene.Find('UI_Login/Choices/Account1')");
}

TEST_F(Invitations, ASearchThatGotLostIsRepeatedAfterAReconnection) {
    Run("PvpClient.Join(1, false)");
    Login::OnGameServerReconnet(/*ignoreMessageBox=*/true);
    EXPECT_TRUE(Testing::WaitUntil([&] { return searches == 2; }, FrameSeconds));
}

TEST_F(Invitations, OneOfAnEarlierSessionIsForgotten) {
    VisitCafe(*this, 0);
    Invite(Coop, /*isReturning=*/true);
    Run("Lobby.LogOut()");
    Await("Engine.Scene.Find('UI_Login/Choices/Account1')");
    Invite(Coop, /*isReturning=*/true);
    Run("Engine.Scene.Find('UI_Login/Choices/Account1'):Get('Engine.Button'):Click()");
    Await("Game.Map.isMain and not Game.Loading.IsOpen()");
    Testing::StepSeconds(1, FrameSeconds);
    EXPECT_TRUE(Map::isMain());
}

// Other scripts may end a level's fight, or join a room below it.
TEST_F(Invitations, TheCommentaryOutlivesTheFight) {
    for (const char* disturbance : {"Game.Fight.End()", "Online.OnlineStart.StartClient('127.0.0.1', 9, 9)"}) {
        PlayLevel();
        Run(disturbance);
        Testing::StepSeconds(1, FrameSeconds);
        GoHome();
    }
    PlayLevel();
}
} // namespace
