/*
 * Drives the login from Lua scripts against a local server and a local channel, and checks what
 * the player is told and what state remains. LogIn starts an attempt and steps frames until
 * Account.state is 'in' or 'out'. The scripts note toasts and calls of __init, and Notes() hands
 * over what has been noted since it was last asked, so each check sees only its own step. Settle
 * is the barrier to use before reading anything that depends on the server's answers. Several
 * tests cut, stall or replace the server's answers to reach the failure paths.
 */
#include "app/localserver/LocalAccounts.h"
#include "app/localserver/LocalChannel.h"
#include "app/startup/ProtoRegister.h"
#include "core/Logger.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/account/Login.h"
#include "game/account/Player.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/net/Connection.h"
#include "game/net/Net.h"
#include "game/net/ReConnection.h"
#include "game/net/ServerStatus.h"
#include "game/online/room/RoomPlayer.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/Utils.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Login.h"
#include "testing/AccountTest.h"

using namespace Game;
using namespace Testing;
using Outcome = LocalChannel::Outcome;
using Session = LocalServer::Session;
using testing::ElementsAre;
using UNet::Connection;

namespace {
// The sample's scripts log in to the local server, over TCP.
class LoginTest : public AccountTest {
  protected:
    void SetUp() override {
        AccountTest::SetUp();
        ProtoRegister::Initialize();
        // A completed login therefore notes "init false". The argument is true when the game has
        // reconnected instead.
        RunLua("__init = noting('init')");
    }

    // Runs before the fixture's members are destroyed, so the connection closes while the server
    // still exists.
    void TearDown() override { UNet::Net::Disconnect(); }

    // Returns without waiting for an end. The account is pasted into a quoted Lua string, so it
    // must contain no quote or backslash.
    void StartLogin(const std::string& account = "mika") {
        RunLua("Account.LogIn('" + account + "', '127.0.0.1', " + std::to_string(server.Port()) + ")");
    }

    // Returns the state in which the attempt ends.
    std::string LogIn(const std::string& account = "mika") {
        StepSeconds(1.1); // equal toasts count once within a second
        StartLogin(account);
        // Relies on Account.LogIn to leave the former state at once. Otherwise a second login
        // would count as finished before it began.
        WaitFor("Account.state == 'in' or Account.state == 'out'");
        return Eval("Account.state");
    }

    // A condition that isn't met in time is recorded as a failure under its own text, but the test
    // goes on.
    void WaitFor(const std::string& condition) {
        EXPECT_TRUE(WaitUntil([&] { return Eval<bool>(condition); })) << condition;
    }

    // Returns when the server has answered all that was sent before.
    void Settle() {
        // Relies on the server answering in order: once this request is answered, so are the
        // earlier ones. It leaves the value 9 in task (9, 9), which the first test checks, and it
        // counts as traffic on the connection.
        RunLua("settled = false  Player.SetTask(9, 9, 9, function() settled = true end)");
        WaitFor("settled");
    }

    static bool IsConnected() { return Connection::Get().IsConnected(); }

    // Cuts the connection, late enough for the game to reconnect by itself.
    void Cut() {
        StepSeconds(11, /*frameSeconds=*/1);
        // With every answer in, the cut can't hit a request that is still under way.
        Settle();
        server.CutAfter(0);
    }

    LocalChannel channel;
    LocalServer server;
    // Declared after server because it is built from it. Members are destroyed in reverse order,
    // so it also goes first.
    LocalAccounts accounts{server};
};

TEST_F(LoginTest, AScriptListsItsCardsChangesItsFormationAndReadsItsMail) {
    ASSERT_EQ(LogIn(), "in");
    EXPECT_EQ(Notes(), "init false");
    EXPECT_EQ(channel.phone->Count("onEnterGame"), 1);
    Expect({{"Player.me.name, #Account.Cards(), Account.Cards()[2].D", "mika 3 2"},
            {"Player.me.CurrentEquipSolution:GetGroup(2).Weapon.Level", "10"},
            {"Account.Mails()[1].title, Mail.GetUnReadMailNum()", "mail.welcome.title 1"}});

    // The rename comes before the chat message, so the chat shows "Mika". The six letters of
    // "Turnip" come back as six asterisks. Lua counts cards from 1, so cards[3] becomes the main
    // card of the first group.
    RunLua(R"(local cards = Account.Cards()
              Account.SetFormation(1, {cards[3], cards[1]})
              Mail.ClickSetMailRead(1, false)
              Mail.ClickGetMailItem({1}, false)
              Player.me:SendRename('Mika')
              Player.me:SendChatMessage('no Turnip', 1, 0, '')
              Game.CommentManager.SendGetCommentDB(7, 1, 'nice')
              Game.CommentManager.SendGetCommentDB(7, 0)
              Game.LvPassEquipManager.LvFirstSnapReq(101))");
    Settle();
    // Checked now and again after a second login, which shows that the server has stored the
    // changes and not just the game.
    const std::vector<Case> kept = {
        {"Equip.GetCardGroup(1, 0).MainCharacterCard.D, Equip.GetEquipSolution(1):GetMainCardCount()", "3 2"},
        {"Account.Cards()[2].bSolution, Mail.CheckUnReadMail(), Equip.GetItemCount(5, 1, 1, 1)", "false false 3"},
        {"Player.me.name, Player.GetTask(9, 9)", "Mika 9"}};
    Expect(kept);
    // Level 101 was asked for, so its list 1 exists and is empty, while list 2 is nil.
    Expect({{"table.concat(Account.chat[1], ': ')", "Mika: no ******"},
            {"Game.CommentManager.GetCommentList(7):itemlist(0).comment", "nice"},
            {"#Game.LvPassEquipManager.GetLevelBestTeam(101, 1), Game.LvPassEquipManager.GetLevelBestTeam(101, 2)",
             "0 nil"}});

    ASSERT_EQ(LogIn(), "in");
    Expect(kept);
    RunLua("Mail.ClickDeleteMail({'1'})");
    WaitFor("#Account.Mails() == 0");
}

TEST_F(LoginTest, TheNextBattleIsFoughtWithThePlayersFormation) {
    ASSERT_EQ(LogIn(), "in");
    RunLua("local cards = Account.Cards()  Account.SetFormation(1, {cards[3], cards[1]})");
    Settle();

    StartBattle();
    std::vector<std::pair<int, int>> squad; // girl and level
    for (const auto& girl : Fight::GetLocalPlayer()->fightData)
        squad.emplace_back(girl->mainCard->D(), girl->mainCard->Level());
    // The order matters: the girl of card 3 leads because the formation names her first.
    EXPECT_THAT(squad, ElementsAre(std::pair(3, 10), std::pair(1, 10)));
    // Nothing is checked afterwards, but a crash in the first second of the battle would fail the
    // test.
    StepSeconds(1);
}

TEST_F(LoginTest, EachAnswerOfTheChannelEndsWithOneMessage) {
    channel.start = Outcome::Failure;
    EXPECT_EQ(LogIn(), "out");
    EXPECT_EQ(Notes(), "toast The login has failed.");

    channel.login = Outcome::Failure;
    EXPECT_EQ(LogIn(), "out");
    EXPECT_EQ(Notes(), "toast The login has failed.");

    channel.login = Outcome::Cancel;
    EXPECT_EQ(LogIn(), "out");
    EXPECT_EQ(Notes(), "toast The login was cancelled.");

    channel.login = Outcome::Silence;
    // LogIn isn't used, because the channel never answers. The 31 seconds outlast the time limit
    // of the login, and no pause is needed before the toast, since it differs from the one before.
    StartLogin();
    StepSeconds(31, /*frameSeconds=*/1);
    EXPECT_EQ(Notes(), "toast The login service doesn't answer.");

    // The attempt that ran out of time must not block a later one.
    channel.login = Outcome::Success;
    EXPECT_EQ(LogIn(), "in");
}

TEST_F(LoginTest, AServerWithoutAUsableAnswerEndsTheAttempt) {
    using Request = const LocalServer::Frame&;
    const auto ignore = [](Session&, Request) {};
    const auto sendWeakKey = [](Session& session, Request request) {
        gsproto::VerifyRsp answer;
        answer.set_client_key("");
        session.Answer(request, gsproto::CMD_VERIFY_RSP, answer);
    };
    // The answer arrives in the right form but carries no player record, so it counts as
    // unreadable.
    const auto sendNoRecord = [](Session& session, Request request) {
        session.Answer(request, gsproto::CMD_LOGIN_RSP, gsproto::LoginRsp());
    };
    const std::string silence = "The game server doesn't answer.", nonsense = "The game server's answer can't be read.";

    const struct {
        int request;
        LocalServer::Handler handler;
        std::string message;
    } cases[] = {{gsproto::CMD_LOGIN_REQ, ignore, silence},
                 {gsproto::CMD_LOGIN_REQ, sendNoRecord, nonsense},
                 {gsproto::CMD_VERIFY_REQ, sendWeakKey, nonsense},
                 {gsproto::CMD_VERIFY_REQ, ignore, silence}};

    for (const auto& [request, handler, message] : cases) {
        // A handler stays in place for the later cases. The login cases can come first because a
        // bad verify answer ends the attempt before the login request is sent.
        server.On(request, handler);
        StepSeconds(2); // equal toasts count once within a second
        // A failure adds 1 and a success 100, so 1 means exactly one failure, 2 two failures and
        // 101 one of each.
        RunLua("ended = 0  Account.LogIn('mika', '127.0.0.1', " + std::to_string(server.Port()) +
               ", function(isIn) ended = ended + (isIn and 100 or 1) end)");
        EXPECT_TRUE(WaitUntil([&] { return Eval<bool>("ended > 0"); }, /*frameSeconds=*/0.1)) << message;
        EXPECT_EQ(Notes(), "toast " + message);
        // Outlasts the time limit, so that a timer left running would tell the caller a second
        // time.
        StepSeconds(31, /*frameSeconds=*/1);
        EXPECT_EQ(Eval<int>("ended"), 1) << "it tells its caller once";
        EXPECT_FALSE(IsConnected() || Player::me);
    }
}

TEST_F(LoginTest, ARefusedLoginSaysWhyAndClosesTheConnection) {
    // An end is given in seconds since 1970: 86400 + 90 is one day and 90 seconds, shown as
    // 1970-01-02 00:01 without the seconds. An end of 0 and one too far off both show the year
    // 3000, and -1 means for good. In a reason, {0} becomes the date, while {7} and an unclosed
    // brace stay as they are. Without an end, or with a reason id that has no text, the message
    // names no date.
    const struct {
        std::optional<std::int64_t> until;
        std::uint32_t reasonId;
        std::string reason, message;
    } bans[] = {
        {86400 + 90, 0, "", "This account is suspended until 1970-01-02 00:01."},
        {0, 0, "", "This account is suspended until 3000-01-01 00:00."},
        {INT64_MAX, 0, "", "This account is suspended until 3000-01-01 00:00."},
        {-1, 0, "", "This account is closed for good."},
        {60, 0, "{0}, {7} {oops", "1970-01-01 00:01, {7} {oops"},
        {60, 99, "", "This account is suspended."}, // a reason without a text
        {std::nullopt, 0, "unused", "This account is suspended."},
    };

    for (const auto& ban : bans) {
        gsproto::LoginRsp reasons;
        // An end that isn't set differs from an end of 0, which still gives a date.
        if (ban.until) reasons.set_optime(*ban.until);
        reasons.set_retid(ban.reasonId);
        reasons.set_strret(ban.reason);
        accounts.Ban("mika", reasons);

        EXPECT_EQ(LogIn(), "out");
        EXPECT_EQ(Notes(), "toast " + ban.message);
        EXPECT_FALSE(IsConnected() || Player::me);
    }

    // Asks for a version one above this game's. The login uses another account because mika is
    // still banned.
    accounts.RequireVersion(Login::version + 1);
    EXPECT_EQ(LogIn("ren"), "out");
    EXPECT_EQ(Notes(), "toast This version of the game is out of date.");
    EXPECT_FALSE(IsConnected() || Player::me);
}

TEST_F(LoginTest, AKickedPlayerIsToldAndStaysOut) {
    ASSERT_EQ(LogIn(), "in");
    // By now the game would reconnect by itself after a loss, so staying out is due to the kick
    // and not to the short time since the login.
    StepSeconds(11, /*frameSeconds=*/1);
    server.Kick(gsproto::ERR_GMKICK);
    WaitFor("Player.me == nil");
    server.CutAfter(0);
    ASSERT_TRUE(WaitUntil([] { return !IsConnected(); }));
    // Gives the game time for a reconnection that must not come.
    StepSeconds(11, /*frameSeconds=*/1);
    EXPECT_FALSE(Login::reconecting);
    EXPECT_EQ(Notes(), "init false") << "the dialog is the only message";

    std::vector<std::string> shown;
    for (const auto& text : Find("PanelBox")->AllBelow<Engine::UiText>())
        if (text->IsActive() && !text->Text().empty()) shown.push_back(text->Text());
    EXPECT_THAT(shown, ElementsAre("Notice", "You have been logged out by the operator.", "OK"));
    // The dialog shows one button, OK. OnClick() returns what is bound to it, and the second pair
    // of parentheses runs it. The logout happens only now.
    for (const auto& button : Find("PanelBox/ImgBG/PnlOptions")->AllBelow<Engine::Button>())
        if (button->IsActive()) button->OnClick()();
    WaitFor("Account.state == 'out'");
    EXPECT_EQ(channel.phone->Count("logout"), 1);
}

TEST_F(LoginTest, ALoginThatIsCutAnywhereCanBeRepeated) {
    constexpr std::size_t StepBytes = 29; // shorter than any request or notice of the login
    int cuts = 0;
    // The cut moves from byte 1 to 30, 59 and so on, until it lies beyond the last byte that the
    // login needs. As each message is longer than a step, none goes without a cut.
    for (std::size_t bytes = 1;; bytes += StepBytes, ++cuts) {
        server.CutAfter(bytes);
        if (LogIn() == "in") break;

        // A late cut can come after the scripts have run __init, so the note of it may or may not
        // be there.
        EXPECT_THAT(Notes(),
                    testing::MatchesRegex("(init false, )?toast The connection was lost. Please log in again."))
            << "after " << bytes << " bytes";
        ASSERT_FALSE(IsConnected() || Player::me) << "after " << bytes << " bytes";
    }
    // Guards against a loop that ends too early: with 11 cuts, the successful login had a limit of
    // 1 + 11 * 29 = 320 bytes.
    EXPECT_GT(cuts, 10);
    // The attempts that were cut have left nothing behind that would double the cards or the mail.
    Expect({{"#Account.Cards(), Equip.GetEquipSolution(1):GetMainCardCount(), #Account.Mails()", "3 3 1"}});
}

TEST_F(LoginTest, ALostConnectionComesBackWithTheSamePlayer) {
    ASSERT_EQ(LogIn(), "in");
    const auto player = Player::me;
    // The call of notes() drops the "init false" of the first login, so that only the reconnection
    // is noted below.
    RunLua("Game.PhoneMsgMgr.AddBBSReplyInfo(4, 2)  notes()  __init = function(again) note(again) back = true end");
    Cut();
    WaitFor("back");
    Settle();
    EXPECT_EQ(Notes(), "true");
    // It is the same object, not an equal one, so whoever holds the player across the loss still
    // has the current one.
    EXPECT_EQ(Player::me, player);
    EXPECT_EQ(channel.phone->Count("login"), 1);
    EXPECT_EQ(channel.phone->Count("onCreateRole"), 1) << "the role is new only at its first login";
    Expect({{"Login.reconecting, #Account.Cards(), Game.PhoneMsgMgr.GetBBSReplyInfo(4)", "false 3 2"}});

    // Makes the proof of the first login count as old, so the second reconnection has to ask the
    // channel again.
    Utils::ReportToNRVTime = 10;
    RunLua("back = false");
    Cut();
    WaitFor("back");
    EXPECT_EQ(channel.phone->Count("login"), 2) << "an old proof is replaced";
}

TEST_F(LoginTest, AReconnectionThatIsCutAnywhereIsOfferedAgain) {
    ASSERT_EQ(LogIn(), "in");
    RunLua("__init = function() end  notes()");
    server.CutAfter(0);
    ASSERT_TRUE(WaitUntil([] { return !IsConnected(); }));

    int losses = 0;
    UNet::Net::OnServerLost.Add([&] { ++losses; });
    // The count is captured here, before the first attempt, so the first onEnterGame after it
    // marks success.
    const auto isSettled = [&, entered = channel.phone->Count("onEnterGame")] {
        return channel.phone->Count("onEnterGame") > entered;
    };
    const auto pressReconnect = [] {
        StepSeconds(4, /*frameSeconds=*/1);
        MessageBox::ShowOrHideReconnect(true);
        UNet::ReConnection::TryConnect();
    };
    for (std::size_t bytes = 1; !isSettled(); bytes += 97) {
        // Read before the button is pressed, so that a loss during the attempt isn't missed.
        const int before = losses;
        pressReconnect();
        // The limit grows from 1 to 98, 195 and so on, which moves the cut through the whole
        // reconnection.
        server.CutAfter(bytes);
        ASSERT_TRUE(WaitUntil([&] { return losses > before || isSettled(); })) << "after " << bytes << " bytes";
        // Unlike a login that is cut, a failed reconnection keeps the player.
        ASSERT_TRUE(Player::me);
    }
    EXPECT_GT(losses, 3);
    EXPECT_THAT(Notes(), testing::EndsWith("toast Connected again."));
    Expect({{"Account.state, #Account.Cards(), Equip.GetEquipSolution(1):GetMainCardCount()", "in 3 3"}});
}

TEST_F(LoginTest, NothingOfOneAccountShowsInTheNext) {
    ASSERT_EQ(LogIn("mika"), "in");
    // Puts something into each store that the query below reads. Some of it goes through the
    // server, and some is handed straight to the handlers of its messages.
    RunLua(R"(Phone, Pets, Comments = Game.PhoneMsgMgr, Game.PetMgr, Game.CommentManager
              Player.SetTask(2, 3, 4)
              Mail.ClickGetMailItem({1}, false)
              Comments.SendGetCommentDB(7, 0)
              Phone.AddLetterReplyInfo(5, 100, 31)
              Pets.PetDataUpdateNtf(0, new.PetUpdateNtf{pets = {new.PetInfo{petunique = 8}}})
              Player.OnZareDataSyncRsp(0, new.ZareData{zareid = 6})
              Player.OnMoneyChange(0, new.MoneyUpdateNtf{info = new.MoneyInfo{id = 2, curnum = 50}})
              Equip.CopyEquipSolution(1)
              Equip.CopyEquipSolutionMercenary(1, false))");
    Settle();
    // The same query runs for both accounts. For ren, the 300 gold, the single card and the one
    // unread mail are what the account starts with; the other values must be back at 0 or false.
    const std::string all = R"(Player.GetTask(2, 3), Equip.GetItemCount(5, 1, 1, 1), Comments.GetCommentList(7) ~= nil,
        Phone.CheckLetterInfo(5, 100), Pets.GetPet(8) ~= nil, Player.me:GetZareState(6), Player.me.gold,
        Game.EquipSolution._default:IsValid(), #Game.EquipSolution._mercenaryDefault, Equip.GetUniqueCardCount(1, 1, 1, 1),
        #Account.Mails(), Account.Mails()[1].readflag)";
    Expect({{all, "4 3 true true true 1 50 true 1 1 1 1"}});

    ASSERT_EQ(LogIn("ren"), "in");
    Expect({{all, "0 0 false false false 0 300 false 0 1 1 0"}});
}

TEST_F(LoginTest, KeepsAQuietConnectionAlive) {
    // Atomic, so that the server's handler may count on a thread of its own.
    std::atomic<int> keepAlives = 0;
    server.On(gsproto::CMD_KEEP_ALIVE_REQ, [&](auto&, const auto&) { ++keepAlives; });
    ASSERT_EQ(LogIn(), "in");
    StepSeconds(5.5);
    Settle();
    EXPECT_EQ(keepAlives, 1);

    // Five more seconds pass, but the Settle between them splits them into 2 and 3, and neither
    // stretch is quiet for long enough.
    StepSeconds(2);
    Settle();
    StepSeconds(3);
    Settle();
    EXPECT_EQ(keepAlives, 1) << "other messages have gone out meanwhile";
}

TEST_F(LoginTest, WhatASilentServerHasntAnsweredIsSentAgain) {
    // Makes the game give up on a silent server after a tenth of a second.
    Connection::maxSilence = std::chrono::milliseconds(100);
    ASSERT_EQ(LogIn(), "in");
    StepSeconds(11, /*frameSeconds=*/1); // late enough for the game to reconnect by itself
    Settle();
    RunLua("__init = function() back = true end");

    server.Stall(true);
    RunLua(R"(Player.SetTask(2, 3, 4)
              Player.SetTask(2, 3, 5)
              Player.TellServer('LevelEnd', '{"fight": 7, "level": 1, "stars": 3, "coins": 100}', noting('settled')))");
    ASSERT_TRUE(WaitUntil([] { return !IsConnected(); }, /*frameSeconds=*/0.1));
    server.Stall(false); // it gets the old ones, too
    EXPECT_TRUE(WaitUntil([&] {
        RunLua("UNet.KeptRequests.Repeat()"); // as after a fight
        return Eval<bool>("back");
    }));
    EXPECT_FALSE(MessageBox::IsReconnectShow()) << "while the game reconnects by itself";
    Settle();
    Settle();
    // The callback given before the loss is still called, once the repeated request has been
    // answered.
    EXPECT_THAT(Notes(), testing::EndsWith("settled 0"));
    // The server gets the requests twice, yet must count them once: 300 gold at the start plus 100
    // coins is 400, where 500 would mean a double reward. The task keeps 5, the later of its two
    // values.
    Expect({{"Player.GetTask(2, 3), Player.me.gold, Player.me.exp", "5 400 0"}});
}

TEST_F(LoginTest, NoSecretReachesTheLog) {
    Logger::SetLevel(static_cast<int>(Logger::Level::Assert));
    ASSERT_EQ(LogIn(), "in");
    RunLua(R"(NRVSDK.OnExchangeGiftFinish = noting('gift')
              Login.NRVExchangeGift('SECRET')
              Login.NRVCharge('', '', '', 1, 1, 1, 'SECRET', '', '', '')
              Login.DisConnect()
              Player.CallServer('Paid', 'SECRET'))");
    for (const char* message : {"onPaySuccess", "dealWithDeviceToken", "onExchangeGiftCodeFinish", "onLoginSuccess"})
        LocalChannel::Tell(message, "SECRET");
    LocalChannel::Tell("onLoginFail", R"({"code": "SECRET"})");
    StepFrames();

    const std::string log = Engine::Text::Join(TakeLog(), "\n");
    // The message was logged with its length, 6 for "SECRET". This shows that the checks below
    // don't pass merely because the log is empty.
    EXPECT_THAT(log, testing::HasSubstr("onPaySuccess with 6 bytes"));
    // Besides the marker, the real proof and the client key of this login are searched for.
    for (const std::string& secret : {std::string("SECRET"), channel.proof, ServerStatus::ClientKey()})
        EXPECT_THAT(log, testing::Not(testing::HasSubstr(secret)));
}

TEST_F(LoginTest, AsksForTheTimeAfterALongPauseBetweenTwoReadings) {
    ASSERT_EQ(LogIn(), "in");
    const auto isCorrectedAfter = [&](int pauseSeconds) {
        constexpr std::uint64_t WrongTime = 1'000;
        ServerStatus::UpdateServerTime(/*zone=*/8, WrongTime);
        // Puts the last reading pauseSeconds before the present one. With -50 it is 1050, ahead of
        // the clock at 1000.
        ServerStatus::LastTime = WrongTime - pauseSeconds;
        ServerStatus::Timestamp();
        Settle();
        // The wrong clock stands near 1000, so only a time that came from the server can exceed
        // 1e9. The results place the limit for a pause between 250 and 302 seconds.
        return ServerStatus::TimestampDouble() > 1e9;
    };
    EXPECT_FALSE(isCorrectedAfter(250));
    EXPECT_TRUE(isCorrectedAfter(302));
    EXPECT_TRUE(isCorrectedAfter(-50)) << "the clock went back";
}
} // namespace
