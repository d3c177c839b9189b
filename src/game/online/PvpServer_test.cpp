// A room server with its manager, whom the test plays: the orders that it obeys, and the reports that it sends.
#include "app/localserver/LocalServer.h"
#include "engine/scene/App.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/ChickenData.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/net/Connection.h"
#include "game/net/Net.h"
#include "game/online/FightConfig.h"
#include "game/online/PvpServer.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "game/online/team/KillData.h"
#include "protocol/pvpproto/Ids.h"
#include "protocol/pvpproto/Room.h"
#include "testing/fight/RoomTest.h"
#include <deque>

using namespace Engine;
using namespace Online;
using namespace pvpproto;
using enum Game::emGameEndType;
using Game::Fight, Game::GameMode, Game::LocalServer;
using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::SizeIs, testing::StartsWith;
using Testing::WaitUntil;

namespace {
constexpr std::uint64_t RoomId = 17;
constexpr int OneGirlLevel = 2;

// Looks for words such as "rank=1" among the fields of a message.
void ExpectFields(const std::shared_ptr<const ProtoMessage>& message, std::string_view words) {
    // ASSERT_TRUE leaves only this helper, so after a missing message the test itself goes on to
    // its next check.
    ASSERT_TRUE(message) << words;
    // Each word is sought with a space on both sides, so that "rank=1" doesn't match "rank: 19".
    // The first field has no space before it, hence the one added here. As the words are split at
    // spaces, a value that contains one can't be checked this way.
    const std::string fields = Text::Replace(" " + message->ToText(), "\n", " ");
    for (const std::string_view word : Text::Pieces(words, " "))
        EXPECT_THAT(fields, HasSubstr(" " + Text::Replace(word, "=", ": ") + " "));
}

// No game time passes while a message is under way.
class ManagedRoom : public Testing::RoomTest {
  protected:
    ManagedRoom() {
        AddRow("Pvp/Levels.txt", {{"Id", std::to_string(OneGirlLevel)},
                                  {"Diff", "1"},
                                  {"Type", "1"},
                                  {"EnemyLevel", "1"},
                                  {"LevelTime", "100"},
                                  {"MapId", "201"}});
        // Listens on the whole range of ids, and not only on those that a test expects. A report
        // that comes at the wrong time thus lands in the queue, where Next stumbles over it,
        // instead of being lost.
        for (int id = CMD_VANTRO_CONNECT_TO_PVP_REQ; id <= CMD_NOTIFY_PVP_RESULT; ++id) {
            manager.On(id, [this](LocalServer::Session& session, const LocalServer::Frame& report) {
                session.isLoggedIn = true;
                if (report.id != CMD_VANTRO_PING_REQ) reports.push_back(report);
            });
        }
    }

    // Starts the room server, and returns the answer to its first call.
    VantroApplyConnectToPvp Call(const Options& options) {
        // The address and the room's id have to be in FightConfig before the server opens, since
        // it connects and announces itself with them.
        FightConfig::PvpServerIP = "127.0.0.1";
        FightConfig::PvpServerPort = manager.Port();
        FightConfig::RoomId = RoomId;
        FightConfig::IsTestMode = true; // no monsters
        // Opens with nobody in it. The level and the players that count are those of the answer
        // below, which a test may still change before it sends it.
        OpenServer({.level = TeamLevel, .humans = 0, .gm = true, .managed = false});
        // The answer to a ping serves Order as an end mark, so its handler does nothing but raise
        // the flag.
        UNet::Net::Register<VantroPingRsp>(CMD_VANTRO_PING_RSP, [this](auto, const auto&) { hasCaughtUp = true; });

        // The request itself is filled in and sent back as the answer, so it keeps the room's id.
        auto answer = Next<VantroApplyConnectToPvp>(CMD_VANTRO_CONNECT_TO_PVP_REQ);
        answer.set_mapid(MapIdOf(options.level));
        answer.set_players(Roster(options));
        answer.set_isPublic(true);
        return answer;
    }

    void Start(const Options& options) {
        Order(CMD_VANTRO_CONNECT_TO_PVP_RSP, Call(options));
        JoinHumans(options.humans);
    }

    // Returns when the room server has dealt with the message.
    void Order(int id, const ProtoMessage& message) {
        // The flag has to be cleared before the push, or the mark of an earlier order would end
        // the wait at once. The ping's answer is pushed last, so when it has been handled, the
        // message before it has been too.
        hasCaughtUp = false;
        manager.Push(id, message);
        manager.Push(CMD_VANTRO_PING_RSP, VantroPingRsp());
        ASSERT_TRUE(WaitUntil([&] { return hasCaughtUp; }));
    }

    // The order names no room and is obeyed all the same. One that names another room is ignored,
    // as a test below shows.
    void Dismiss(std::uint64_t roleId, bool isLast) {
        ApplyExitFightRoomReq order;
        order.set_roleId(roleId);
        order.set_ShouldClose(isLast);
        Order(CMD_APPLY_EXIT_FIGHT_ROOM_REQ, order);
    }

    // Returns the room server's next report, which must have this id and the room's.
    template <class Message>
    Message Next(int id) {
        std::optional<LocalServer::Frame> next;
        const auto hasCome = [&] {
            // The manager's handlers fill this queue, so it is read and emptied inside manager.Do
            // as well. As soon as one report has been taken, the wait is over, so each call
            // removes one at most.
            manager.Do([&] {
                if (reports.empty()) return;
                next = reports.front();
                reports.pop_front();
            });
            return next.has_value();
        };
        // If the wait runs out, nothing has been taken and the error names 0 as the id that came.
        // Throwing ends the test here, since callers can't go on without the message.
        if (!WaitUntil(hasCome) || next->id != id)
            throw Error(Text::Format("The next report is {0}, and not {1}.", next ? next->id : 0, id));

        const auto report = next->As<Message>();
        EXPECT_EQ(report.roomId(), RoomId);
        return report;
    }

    std::shared_ptr<datadef::PvpResult> NextResult(std::uint64_t roleId) {
        const auto report = Next<VantroNotifyPvpResultInfo>(CMD_NOTIFY_PVP_RESULT);
        EXPECT_EQ(report.roleId(), roleId);
        return report.result();
    }

    VantroNotifyMgrFightResultAndCreateRoom NextOutcome() {
        return Next<VantroNotifyMgrFightResultAndCreateRoom>(CMD_VANTRO_NOTIFY_MGR_FIGHT_RESULT_AND_APPLY_CREATE_ROOM);
    }

    // The player's client was last heard so long ago.
    static void Silence(int index, float seconds) {
        // Sets both things that the grace looks at, the status and the time of the last message.
        // Since game time stands still while messages travel, 6.9 s and 7.1 s stay on their own
        // sides of the 7 s limit.
        Player(index).playerStatus->PlayerServerOnline().Update(OnlineState::Offline);
        Player(index).LastRecvMsgTime = GameMode::GameTime - seconds;
    }

    static SchoolPlayerController& Leader(int index) { return *Player(index).team->leader->playerController; }

    std::deque<LocalServer::Frame> reports; // pings aside
    bool hasCaughtUp = false;
    // Declared last and therefore destroyed first: its handlers write to `reports` through `this`,
    // so they must be gone before the queue is.
    LocalServer manager;
};

// ---- Orders

TEST_F(ManagedRoom, EndsIfItsManagerNamesNoPlayers) {
    auto answer = Call({});
    // Call has filled in a roster, which is taken out again here, while the level in the answer
    // stays valid.
    answer.clear_players();
    Order(CMD_VANTRO_CONNECT_TO_PVP_RSP, answer);

    EXPECT_THAT(Testing::TakeErrors(), ElementsAre(HasSubstr("Data of rsp.player is null!")));
    EXPECT_TRUE(App::IsQuitting());
    EXPECT_FALSE(Fight::Ins->room);
}

TEST_F(ManagedRoom, EndsIfItsManagerNamesAnUnknownLevel) {
    Order(CMD_VANTRO_CONNECT_TO_PVP_RSP, Call({.level = 77}));
    // The end may come some frames after the order has been handled, so the test waits for it
    // instead of checking at once.
    Await(&App::IsQuitting);

    EXPECT_THAT(Testing::TakeErrors(), ElementsAre(HasSubstr("Pvp/Levels.txt has no level 77 of difficulty 1.")));
}

TEST_F(ManagedRoom, WaitsForARestartedClientToLoadAgain) {
    Start({});
    VantroPlayerReconnect order;
    // Only 2 is a player of this room. The index 257 has 1 as its lowest byte, so it would hit
    // player 1 if it were cut to 8 bits; the check on player 1 would then fail.
    for (const std::uint32_t index : {2, 9, 257}) {
        order.set_playerIdx(index);
        Order(CMD_NOTIFY_VANTROSERVER_RECONNECT, order);
    }
    EXPECT_EQ(Player(1).onlineState(), OnlineState::Online);
    EXPECT_EQ(Player(2).onlineState(), OnlineState::Loading);

    // The order alone leaves her loading. It takes her own client's message to bring her back
    // online.
    Client(2).Send(Command::ReconnectLoadingEnd);
    Await(Client(2), Command::ReconnectFight);
    EXPECT_EQ(Player(2).onlineState(), OnlineState::Online);
}

TEST_F(ManagedRoom, WaitsNoLongerThanThirtyFiveSecondsForHerToLoad) {
    Start({});
    VantroPlayerReconnect order;
    order.set_playerIdx(2);
    Order(CMD_NOTIFY_VANTROSERVER_RECONNECT, order);

    // These 34 s lie just below the limit, and the 2 s after the check carry the wait past it.
    Play(34);
    EXPECT_EQ(Player(2).onlineState(), OnlineState::Loading);
    Play(2);
    EXPECT_EQ(Player(2).onlineState(), OnlineState::Online) << "her client speaks, so it gets the fight's records";
}

TEST_F(ManagedRoom, EndsItsLevelWhenTheLastPlayerHasLeft) {
    Start({});
    Dismiss(2, /*isLast=*/false);
    // Nobody here has the role 9, so this order must leave player 1 in the fight.
    Dismiss(9, /*isLast=*/false);
    EXPECT_FALSE(Player(1).isGiveUp);
    EXPECT_EQ(Player(2).onlineState(), OnlineState::Offline);
    EXPECT_FALSE(GameMode::IsEnd());

    Dismiss(1, /*isLast=*/true);
    EXPECT_EQ(GameMode::instance->currEndReson(), GET_EXIT);
    Play(2.5);
    const auto outcome = NextOutcome(); // after no player's result, since nobody has won
    ExpectFields(outcome.Result(), "success=False");
    for (const auto& player : outcome.Result()->players()) ExpectFields(player, "ret=0");
    EXPECT_THAT(outcome.CreateReq()->players(), IsEmpty()) << "although their clients still send";

    const auto end = Next<VantroGameEnd>(CMD_VANTRO_GAME_END_REQ);
    EXPECT_FALSE(App::IsQuitting());
    // The report goes back as its own answer and so carries this room's id, without which the
    // process would not end.
    Order(CMD_VANTRO_GAME_END_RSP, end);
    EXPECT_TRUE(App::IsQuitting());
}

TEST_F(ManagedRoom, IgnoresWhatIsMeantForAnotherRoomOrForClients) {
    Start({});
    const std::shared_ptr<BaseRoom> room = Fight::Ins->room;

    VantroGameEnd end;
    end.set_roomId(RoomId + 1);
    Order(CMD_VANTRO_GAME_END_RSP, end);
    EXPECT_FALSE(App::IsQuitting());

    ApplyExitFightRoomReq leave;
    // Apart from the room's id, this is a valid order to dismiss player 2 and to close the room,
    // so both effects are checked below.
    leave.set_roomId(RoomId + 1);
    leave.set_roleId(2);
    leave.set_ShouldClose(true);
    Order(CMD_APPLY_EXIT_FIGHT_ROOM_REQ, leave);
    EXPECT_FALSE(Player(2).isGiveUp);
    EXPECT_FALSE(GameMode::IsEnd());

    NotifyConnectToPvp invitation;
    invitation.set_mapid(MapIdOf(TeamLevel));
    invitation.set_players(Roster({}));
    invitation.set_ip("127.0.0.1");
    Order(CMD_NOTIFY_CONNECT_TO_PVP, invitation);
    // The pointer held since the start keeps the first room alive, so a new room couldn't get the
    // same address and pass this check by chance.
    EXPECT_EQ(Fight::Ins->room, room);
}

TEST_F(ManagedRoom, EndsIfAllLeaveWhileItLoadsAndItsManagerStaysSilent) {
    // Uses Order and not Start, because nobody may join: the only human is dismissed before the
    // room has loaded.
    Order(CMD_VANTRO_CONNECT_TO_PVP_RSP, Call({.humans = 1}));
    Dismiss(1, /*isLast=*/true);
    Next<VantroGameEnd>(CMD_VANTRO_GAME_END_REQ);

    // The manager has 10 s to answer the end, so after 9 s the process still waits, and after 11 s
    // it has given up.
    Play(9);
    EXPECT_FALSE(App::IsQuitting());
    Play(2);
    EXPECT_TRUE(App::IsQuitting());
}

TEST_F(ManagedRoom, EndsAfterItsMatchIfItsManagerIsGone) {
    Start({});
    manager.CutAfter(1);
    PvpServer::Ping();
    ASSERT_TRUE(WaitUntil([] { return !UNet::Connection::Get().IsConnected(); }));

    // OnlineStart::Frame minds a lost link only while there is no room, so the match goes on
    // without the manager.
    Play(15);
    GameMode::instance->GameEnd(GET_Success);
    Play(1.5);
    EXPECT_FALSE(App::IsQuitting()) << "the clients must still hear of the end";
    // This is 2.5 s after the end and well short of the 10 s farewell: without a link,
    // NotifyPvpGameEnd quits at once instead of waiting for an answer.
    Play(1);
    EXPECT_TRUE(App::IsQuitting());
}

TEST_F(ManagedRoom, RevivesALostSquadOnlyIfItsManagerAgrees) {
    Start({});
    const Game::TeamFighting& squad = *Player(2).team;
    // Plays one request for a revival from the client's message to the manager's verdict. The
    // count is the one that the room server must report, and the price is worked out from it.
    const auto ask = [&](int count, bool isGranted) {
        Client(2).Send(Command::NotifyTeamRevive);
        Flush(Client(2));
        ExpectFields(std::make_shared<VantroReviveReq>(Next<VantroReviveReq>(CMD_VANTRO_REVIVE_REQ)),
                     Text::Format("roleId=2 count={0} money={1}", count, FightConfig::GetReviveCost(count)));

        VantroReviveRsp answer;
        answer.set_roleId(2);
        answer.set_success(isGranted);
        Order(CMD_VANTRO_REVIVE_RSP, answer);
    };

    for (const auto& girl : squad.members) girl->lastPosition = {100, 0, 100}; // where nobody helps
    Client(2).Send(Command::DebugOnlineDead, "FFFFFFFF 00000000");
    Await([&] { return squad.IsTeamDead; });
    ask(/*count=*/1, /*isGranted=*/false);
    // Lasts one second longer than the countdown, so a refusal that had stopped it would show.
    Play(Game::TeamFighting::MaxTeamRemainTime() + 1);
    EXPECT_EQ(squad.AliveGirlCount, 0);
    EXPECT_FALSE(squad.members[0]->Object()->IsActive()) << "the countdown has gone on";

    // The refused request counts too, so this is her second and is priced as such. PayReviveTimes
    // ends at 1, because only the granted one is a revival.
    ask(/*count=*/2, /*isGranted=*/true);
    Play(3);
    EXPECT_EQ(squad.AliveGirlCount, 3);
    EXPECT_FALSE(squad.IsTeamDead);
    EXPECT_EQ(Player(2).PayReviveTimes, 1);
    for (const auto& girl : squad.members) EXPECT_TRUE(girl->Object()->IsActive());
}

// ---- Reports

TEST_F(ManagedRoom, PassesAScriptsLineOnToItsManager) {
    Start({});
    RunLua("Game.OnlineProto.WriteLog(Game.Fight.Ins.room:FindPlayerByIndex(2), 5, 'cheered')");
    ExpectFields(std::make_shared<VantroWriteLog>(Next<VantroWriteLog>(CMD_VANTRO_WRITE_LOG)),
                 "roleId=2 log_type=5 msg=cheered");
}

TEST_F(ManagedRoom, ReportsWhatEachHumanHasDoneInAWonLevel) {
    Start({.robots = 1});
    RoomPlayer& player = Player(2);
    // Nearly all the numbers set here differ from one another, so a value that ends up in the
    // wrong field fails the checks below.
    player.RescueTimes = 1;
    player.healCount = 2;
    player.flyTimes = 3;
    player.PayReviveTimes = 4;
    // The report holds whole seconds and cuts off the rest, so 5 is expected and not 6.
    player.delayTime = 5.9f;
    player.moveSkillUseCount = 6;
    player.specialStateTime.back() = 7;
    player.dotTime.front() = 8;
    RoomPlayer::deathCount = 9;
    RoomPlayer::bossHealTimes = 10;
    RoomPlayer::killMonsterNum.Add(101, 11);

    // The list counts from 0, so this is the log of player 2.
    auto& log = *Game::LevelLog::players->Item(1);
    log.breakDown = 12;
    log.playerDeath = 13;
    log.killNum = 14;
    log.totalKillMonster = 15;
    log.killElite = 16;
    log.killBoss = 17;
    // With 80 of 120 s left, 40 have been used, which is the passTime expected below.
    GameMode::instance->NotifyGameLeftTime(80); // of 120 s
    GameMode::instance->GameEnd(GET_Success);

    // Results come in the order of the players, so the first has to be taken from the queue before
    // that of player 2.
    NextResult(1);
    const auto result = NextResult(2);
    ExpectFields(result->_3p9cAchieve(), "helpTimes=1 healCount=2 flyTImes=3 reviveTimes=4 delayTime=5 moveSkillNum=6 "
                                         "deathCount=9 bossHealTimes=10 bBreakShield=False");
    EXPECT_THAT(result->_3p9cAchieve()->killMonsterNum(), ElementsAre(101, 11));
    EXPECT_FALSE(result->has_roRestlt());

    // She scores 100 for taking part, and 50 for her rescue.
    const auto feats = result->normalAchieve();
    ExpectFields(feats, "breakTimes=12 playerDeath=13 maxKillCount=14 totalKillCount=15 killEliteCount=16 "
                        "killBossCount=17 mapId=65537 passTime=40 score=150");
    EXPECT_THAT(feats->playersRoleId(), ElementsAre(1, 2));
    // The 7 was put into the last of twelve counts, and the zero after it is the filling up to
    // thirteen.
    EXPECT_THAT(feats->specialStateTime(), ElementsAre(0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 7, 0));
    EXPECT_THAT(feats->dotTime(), ElementsAre(8, 0, 0, 0, 0, 0));

    Play(1.5);
    const auto outcome = NextOutcome().Result(); // the robot has no result
    ExpectFields(outcome, "levelId=1 diffId=1 success=True roomId=17");
    ASSERT_THAT(outcome->players(), SizeIs(2));
    ExpectFields(outcome->players(1), "ret=1 rescueTimes=1 robotNum=1 isTeamFight=False");
    EXPECT_THAT(outcome->players(1)->log(), StartsWith("4|17|101-1-1|1|40|"));
}

TEST_F(ManagedRoom, EndsEvenIfAResultIsTooLongToBeSent) {
    constexpr std::size_t TooLong = 70'000; // bytes
    Testing::ExpectError("is too long to be sent");
    Start({});
    // An outcome carries the whole playerInfo, and with it this name. The players' own results in
    // this mode don't, so both still arrive.
    Player(1).playerInfo->set_name(std::string(TooLong, 'x'));
    GameMode::instance->GameEnd(GET_Success);
    NextResult(1);
    NextResult(2);

    Play(2.5);
    // Next takes the reports in order, so this also shows that no outcome came before the end.
    Next<VantroGameEnd>(CMD_VANTRO_GAME_END_REQ);
}

TEST_F(ManagedRoom, CountsOnlyTheHealthOfSquadsThatWereNeverDown) {
    Start({.level = OneGirlLevel, .humans = 3, .robots = 1});
    for (const auto& player : Fight::Players()) {
        player->team->maxTeamHp = 700;
        player->team->maxShield = 300;
        player->team->currTeamHp = 400;
        player->team->SetCurrShield(100);
    }
    // One squad for each way of having been down, a rescue and a paid revival. That leaves player
    // 1 and the robot to count, with 500 points each of 4000 in all, hence 2500.
    Player(2).BeRescuedTimes = 1;
    Player(3).PayReviveTimes = 1;
    GameMode::instance->NotifyGameLeftTime(70);
    GameMode::instance->GameEnd(GET_Success);

    // Two of the four squads count, each with half of its 1000 points.
    const auto first = NextResult(1)->roRestlt();
    ExpectFields(first, "levelId=2 diff=1 leftTime=70 playerLeftHpRate=2500 npcLeftHpRate=0");
    // Three humans and the robot: the portraits include those who get no report themselves.
    ASSERT_THAT(first->playerInfos(), SizeIs(4));
    ExpectFields(first->playerInfos(1), "roleId=2 girl=2");
    EXPECT_THAT(NextResult(2)->roRestlt()->playerInfos(), IsEmpty());
}

TEST_F(ManagedRoom, SeatsThoseAgainWhoWereHeardLatelyAndHaveNotLeft) {
    Start({.humans = 4, .robots = 1});
    Silence(2, /*seconds=*/6.9f);
    Silence(3, /*seconds=*/7.1f);
    Dismiss(4, /*isLast=*/false);
    // Called directly instead of ending the level, so no player's result stands before the outcome
    // in the queue.
    PvpServer::NotifyFightResultAndCreateRoom(/*success=*/true);

    const auto outcome = NextOutcome();
    std::vector<int> stayed;
    for (const auto& player : outcome.Result()->players()) stayed.push_back(player->ret());
    // Player 3 was silent for too long and player 4 was dismissed, so both count as gone. The
    // robot has no entry here, but takes a seat in the next room below.
    EXPECT_THAT(stayed, ElementsAre(1, 1, 0, 0));

    std::vector<std::string> seated;
    for (const auto& player : outcome.CreateReq()->players()) seated.push_back(player->name());
    EXPECT_THAT(seated, ElementsAre("Player 1", "Player 2", "Player 5"));
    ExpectFields(outcome.CreateReq(), "mapid=65537 isPublic=True");
}

TEST_F(ManagedRoom, ReportsATeamFightWithHistoriesAndAsksForNoRoom) {
    Start({.level = TeamLevel});
    KillData::Current().GetPlayerData(2)->killCount = 3;
    PvpServer::NotifyFightResultAndCreateRoom(/*success=*/true);

    const auto outcome = NextOutcome();
    const auto second = outcome.Result()->players(1);
    ExpectFields(second, "ret=1 isTeamFight=True robotNum=0");
    ExpectFields(second->teamHistory(), "kill=3 g=1 d=2");
    EXPECT_THAT(second->log(), StartsWith("6|17|103-103-1|"));
    // The report still has its request, but an empty one, since a team fight asks for no further
    // room.
    EXPECT_EQ(outcome.CreateReq()->ByteSize(), 0);
}

TEST_F(ManagedRoom, ReportsEachPlayerOfABattleRoyaleWhenSheFalls) {
    Start({.level = RoyaleLevel});
    // Each fall is reported while the others fight on, so the result can be read without ending
    // the level.
    const auto fall = [&](int index) {
        OnTakeDamageInfo hit{.Damage = 1, .bKill = true};
        Leader(index).SetCurrHitPoint(0);
        Leader(index).OnTakeDamage(hit);
        return NextResult(index);
    };

    // Within the 7 s of grace, so she is online again before her history is written, and gets the
    // reward.
    Silence(2, /*seconds=*/6.9f);
    Player(2).killByJJQ = 2;
    Leader(2).chickenRecordData->killedPeopleNum = 3;
    const auto result = fall(2);
    // Ranks are given from the bottom up: she falls first and gets 20, and player 1, who falls
    // next, gets 19.
    ExpectFields(result->chickenAchieve(), "rank=20 killByJJQ=2 killBySQ=0 hitPoint=0");
    ExpectFields(result->chickenHistory(), "rank=20 kill=3 levelid=100 diffid=1 success=True reward=True g=1 d=2");
    EXPECT_THAT(result->chickenAchieve()->log(), StartsWith("6|17|102-100-1|"));
    EXPECT_FALSE(result->has_normalAchieve());

    // Just past the grace, so her history is still written, but without the reward.
    Silence(1, /*seconds=*/7.1f);
    ExpectFields(fall(1)->chickenHistory(), "rank=19 reward=False");
}
} // namespace
