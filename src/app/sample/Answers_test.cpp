/*
 * Runs the sample client against a local server in the same process and checks that spoiled
 * answers neither trap the player nor leave her with something the server doesn't know. Answers
 * first plays a tour unspoiled to collect its kinds of requests, then repeats it for each kind and
 * fate, goes back to the main screen and compares State() before and after a new login.
 * LostPurchase cuts the connection ever later during a purchase. The server judges requests on its
 * own thread, so what Judge shares with the test is either guarded by the mutex or atomic.
 */
#include "app/localserver/LocalAccounts.h"
#include "app/sample/Client.h"
#include "app/sample/Tour.h"
#include "core/Lua.h"
#include "engine/io/File.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Controls.h"
#include "game/maps/Map.h"
#include "game/net/Connection.h"
#include "game/net/ReConnection.h"
#include "game/ui/dialogs/Loading.h"
#include "game/ui/dialogs/MessageBox.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Player.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <atomic>
#include <gmock/gmock.h>
#include <mutex>
#include <set>
#include <thread>

using namespace Game;
using Fate = LocalServer::Fate;

namespace {
// Plays the tour of a screen again and again, each time for a new player, with another one of its requests spoiled.
// Afterwards Esc has to lead to the main screen, and what she has there must be the same after the next login.
class Answers : public testing::TestWithParam<std::string> {
  protected:
    static constexpr double FrameSeconds = 1.0 / 30;

    void SetUp() override {
        const std::string data = Engine::Path::DataFolder() + "/data";
        client.emplace(Sample::Options{.content = "content",
                                       .data = data,
                                       .gameServer = "127.0.0.1:" + std::to_string(server.Port()),
                                       .screen = GetParam()});
        ASSERT_TRUE(client->StartAndLogIn());
        UNet::Connection::maxSilence = std::chrono::seconds(1);
        Run("require 'Tour.lua'");
        // From here on the judge also sees the requests of later logins. They pass unspoiled
        // because isTouring is only set during a tour.
        server.JudgeRequests([this](const LocalServer::Frame& request) { return Judge(request); });
    }

    void TearDown() override { Engine::App::End(); }

    static void Run(const std::string& statements) { Lua::lua->Run(statements, "test"); }

    template <class T = std::string>
    static T Eval(const std::string& expression) {
        return Lua::lua->RunFor<T>("return " + expression, "test");
    }

    // All calls share one request id, so they are told apart by their function, such as
    // "LevelEnd". Other requests go by their id in decimal, and Spoil expects the same spelling.
    static std::string KindOf(const LocalServer::Frame& request) {
        if (request.id != gsproto::CMD_C2S_CALL_REQ) return std::to_string(request.id);
        return request.As<gsproto::C2SCallReq>().sFunction();
    }

    // On the server's thread.
    Fate Judge(const LocalServer::Frame& request) {
        const std::string kind = KindOf(request);
        const std::lock_guard guard(lock);
        // Keep-alives are never collected, so no round is spent on spoiling them.
        if (isTouring && request.id != gsproto::CMD_KEEP_ALIVE_REQ) seen.insert(kind);
        if (!isTouring || kind != spoiled || fate == Fate::Handled) return Fate::Handled;
        hasSpoiled = true;
        // The exchange sets the fate back to Handled: only the first request of the kind is
        // spoiled, and a repeated one is handled as usual.
        return std::exchange(fate, Fate::Handled);
    }

    static bool IsMainShown() {
        // The order matters little for the result but saves work: Lua is only asked once the main
        // map is there and nothing is loading. A message box over the main screen counts as not
        // being there.
        return Map::isMain() && !Loading::IsOpen() &&
               Eval<bool>("UI.IsOpen('UI_Main') and UI.GetWindowGameObject('UI_Main'):IsActive() and "
                          "not Game.MessageBox.IsDialogShow() and not Game.MessageBox.IsInputShow()");
    }

    static bool WaitForMain() { return Testing::WaitUntil(&IsMainShown, FrameSeconds); }

    static bool LogIn(const std::string& account) {
        Run("Account.name = '" + account + "'  GameManager.ReLogin()");
        // Settling comes last, so that requests sent by the login itself are answered before the
        // caller spoils or compares anything.
        return WaitForMain() && Testing::WaitUntil([] { return Eval("Account.state") == "in"; }) && Settle();
    }

    // Returns true when the server has answered all that was sent before.
    static bool Settle() {
        // The task change goes out behind all earlier requests, and its callback marks their end.
        // State() doesn't read group 9, so the marker can't disturb a comparison.
        Run("settled = false  Game.Player.SetTask(9, 9, 9, function() settled = true end)");
        return Testing::WaitUntil([] { return Eval<bool>("settled"); }, FrameSeconds);
    }

    void Spoil(const std::string& kind, Fate next) {
        // All three values change under one lock; otherwise the server's thread could pair the new
        // kind with the old fate.
        const std::lock_guard guard(lock);
        spoiled = kind;
        fate = next;
        hasSpoiled = false;
    }

    // Plays the tour, until some seconds after its request was spoiled.
    void Tour() {
        constexpr int SecondsAfterwards = 17; // longer than any screen waits
        isTouring = true;
        Run("Tour.Start('" + GetParam() + "')");
        double left = SecondsAfterwards;
        // Until the request is spoiled, only the end of the tour stops the loop. After that the 17
        // seconds run down in game time, about 510 frames at 30 a second, so a tour that waits in
        // vain for its answer can't hang.
        while (left > 0 && Lua::Call<bool>("Tour.Step")) {
            Testing::StepFrames(1, FrameSeconds);
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // the server's answers take real time
            if (hasSpoiled) left -= FrameSeconds;
        }
        // Cleared before the cleaning up, so that requests sent from here on are neither collected
        // nor spoiled.
        isTouring = false;
        Run("for finger = 0, 2 do Engine.InputFeed.Lift(finger, Engine.Vec2(0, 0)) end"); // it may end in a drag
    }

    // Each step deals with what is in front: a reconnection box, then a dialog, whose first button
    // is clicked, and otherwise the screen itself. A failed assertion only leaves this function,
    // which is why callers wrap it in ASSERT_NO_FATAL_FAILURE.
    static void GoBack() {
        constexpr int MaxSteps = 12;
        for (int step = 0; step < MaxSteps && !IsMainShown(); ++step) {
            if (MessageBox::IsReconnectShow())
                UNet::ReConnection::TryConnect();
            else if (MessageBox::IsDialogShow())
                Engine::Scene::Find("PanelBox/ImgBG/PnlOptions")->AllBelow<Engine::Button>().front()->Click();
            else
                Run("Screens.Back()");
            // Gives the click or the reconnection time to take effect before the next look at the
            // screen.
            Testing::StepSeconds(2);
            ASSERT_TRUE(Testing::WaitUntil([] { return !Loading::IsOpen(); }, FrameSeconds));
        }
        ASSERT_TRUE(IsMainShown()) << "She can't get back.";
    }

    // Flattens what she owns into one string. Guids are sorted, so the order of the lists doesn't
    // matter, and carry their count: guid 12 with 3 pieces becomes 12003. Tasks of value 0 are
    // left out, so a task that was never set equals one set to 0.
    static std::string State() {
        return Eval(R"((function()
            local me, parts = Game.Player.me, {}
            local function Add(...) for _, part in ipairs {...} do parts[#parts + 1] = tostring(part) end end
            Add(me.name, me.gold, me.level, me.exp, GirlCommon.MainGirl(), GirlCommon.TouchHeadCount())
            for _, get in ipairs {'GetAllCard', 'GetAllEquip', 'GetAllItems'} do
                local list = Game.EquipManager.NewItemList()
                Game.EquipManager[get](list)
                local guids = {}
                for _, item in pairs(list) do guids[#guids + 1] = item.Guid * 1000 + item.Count end
                table.sort(guids)
                Add(get, table.concat(guids, ','))
            end
            for place = 0, 2 do
                local group = Game.EquipManager.GetCardGroup(1, place)
                Add('group', group.MainCharacterCard and group.MainCharacterCard.Guid, group.Weapon and group.Weapon.Guid)
            end
            for _, mail in ipairs(Account.Mails()) do Add('mail', mail.id, mail.readflag, mail.itemflag) end
            for _, group in ipairs {901, 902, 903, 951} do -- pledges, and the girls' days
                for task = 0, 1200 do
                    local value = Game.Player.GetTask(group, task)
                    if value ~= 0 then Add(group .. '/' .. task .. '=' .. value) end
                end
            end
            return table.concat(parts, ' ')
        end)())");
    }

    // Errors of the tour itself are natural, since it misses what was spoiled.
    static void ExpectNoErrors() {
        using testing::HasSubstr;
        // An empty list passes too, since Each then has nothing to object to.
        EXPECT_THAT(Testing::TakeErrors(),
                    testing::Each(testing::AnyOf(HasSubstr("Tour.lua"), HasSubstr("miss required field"))));
    }

    // The accounts are built on the server, so it has to be declared first. Members are destroyed
    // in reverse order, which lets the server outlast both the accounts and the client.
    LocalServer server;
    LocalAccounts accounts{server};
    std::optional<Sample::Client> client;

    std::mutex lock;
    std::set<std::string> seen; // kinds of requests
    std::string spoiled;        // the kind
    Fate fate = Fate::Handled;  // of the next one
    std::atomic<bool> isTouring = false;
    std::atomic<bool> hasSpoiled = false;
};

TEST_P(Answers, ThatAreLostRefusedOrLateLeaveAWayBackAndNothingUntrue) {
    constexpr std::pair<Fate, const char*> Fates[] = {
        {Fate::Lost, " is lost"}, {Fate::Refused, " is refused"}, {Fate::Late, " is late"}};
    // Nothing is spoiled in this first tour, as the fate is still Handled. It only fills the set
    // of kinds.
    Tour();
    ASSERT_NO_FATAL_FAILURE(GoBack());

    // Many screens send these. One of them is enough.
    if (GetParam() != "level1") seen.erase("LevelEnd");
    if (GetParam() != "room") seen.erase("Cafe");

    int player = 0, count = 0;
    // Loops over a copy, because Judge goes on inserting into the set during the tours below.
    for (const std::string& kind : std::set(seen)) {
        for (const auto& [next, name] : Fates) {
            const bool isTold = kind == std::to_string(gsproto::CMD_TASK_CHANGE_REQ) && next == Fate::Refused;
            if (isTold) continue; // a task counts at once, and the caller hears of the refusal

            SCOPED_TRACE(kind + name);
            // A new account for each pair of kind and fate, so that no round starts with what an
            // earlier one has left behind.
            const std::string account = "player" + std::to_string(++player);
            ASSERT_TRUE(LogIn(account));
            // Has to follow the login and precede the tour: it also clears hasSpoiled, which
            // starts the countdown in Tour and is counted after it.
            Spoil(kind, next);
            Tour();
            count += hasSpoiled; // some requests only follow a login
            // Late requests get their turn only now, when the tour has gone on without them. The
            // second after it lets the client work through what comes of them.
            server.HandleLate();
            Testing::StepSeconds(1);
            ExpectNoErrors();

            ASSERT_NO_FATAL_FAILURE(GoBack());
            ASSERT_TRUE(Settle());
            // The first state is what the client believes after the trouble, the second what it
            // learns from the server at a new login. A difference means that it showed something
            // untrue, or missed something true.
            const std::string before = State();
            ASSERT_TRUE(LogIn(account));
            EXPECT_EQ(State(), before);
            ExpectNoErrors();
        }
    }
    // Without this, the test would pass even if no tour ever sent a request to spoil.
    EXPECT_GT(count, 0) << "Nothing was spoiled.";
}

// The shown cafe, and the gold beside it, are as on the server after each reconnection.
using LostPurchase = Answers;

TEST_P(LostPurchase, ComesWithTheNextConnection) {
    Run("Screens.Open('cafe')");
    ASSERT_TRUE(Testing::WaitUntil([] { return Eval<bool>("UI.IsOpen('UI_Cafe')"); }, FrameSeconds));
    Run(R"(CafeServer.Ask = function() end -- whose answers would be lost in its place
           function CountTables()
               local count = 0
               for _, item in pairs(Game.NCafeManager.Data.Items) do count = count + (item.Id == 1001 and 1 or 0) end
               return count
           end)");
    ASSERT_TRUE(Settle());
    const int gold = Eval<int>("Game.Player.me.gold"), tables = Eval<int>("CountTables()");
    // Goes by the gold the client knows, so it turns true only when the news of a purchase has
    // arrived, not when the server has made it.
    const auto hasBought = [&] { return Eval<int>("Game.Player.me.gold") < gold; };

    constexpr std::size_t StepBytes = 4; // shorter than any answer
    // Cuts after 4, 8, 12 and so on bytes. With steps shorter than an answer, no answer can slip
    // through whole between two cuts, and the loop ends when a purchase has come through a
    // reconnection.
    for (std::size_t bytes = StepBytes; !hasBought(); bytes += StepBytes) {
        server.CutAfter(bytes);
        Run("Game.NCafeNetController.ReqAddFornitures(Game.Player.me.id, {1001})");
        ASSERT_TRUE(Testing::WaitUntil([] { return !UNet::Connection::Get().IsConnected(); }, FrameSeconds));
        // The connection has just broken, so the gold must still be the old one. Otherwise the
        // purchase was not lost, and the rest would prove nothing.
        ASSERT_FALSE(hasBought()) << "The answer has come.";

        Testing::StepSeconds(4); // it reconnects at most once a second
        MessageBox::ShowOrHideReconnect(true);
        UNet::ReConnection::TryConnect();
        ASSERT_TRUE(Testing::WaitUntil([] { return UNet::Connection::IsLogin(); }, FrameSeconds));
        ASSERT_TRUE(Settle());
    }
    // Every round asks for one more table, yet only one may have come: rounds that showed no
    // purchase must not have made one unseen.
    EXPECT_EQ(Eval<int>("CountTables()"), tables + 1);
    EXPECT_EQ(
        Eval("UI.GetWindowGameObject('UI_Player'):Child('Panel/Cafe/Resource/Coin/Text'):Get('Engine.UiText').text"),
        Eval("Game.Utils.FormatString(tostring(Game.Player.me.gold))"));
    EXPECT_THAT(Testing::TakeErrors(), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(, LostPurchase, testing::Values("cafe"));

// Of the screens whose tours can be played again and again. The cafe asks for so much that its turn takes minutes:
// SQUAD_SCREEN=cafe plays it, or any other, by hand.
std::vector<std::string> ScreensToPlay() {
    // The variable replaces the whole list, so just that one screen is played.
    if (const char* screen = std::getenv("SQUAD_SCREEN")) return {screen};
    return {"board", "club",   "draw", "girl",     "level1", "mail",
            "phone", "pledge", "room", "settings", "squad",  "weapon"};
}

// The screen's name becomes the test's name, for which googletest allows only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(, Answers, testing::ValuesIn(ScreensToPlay()),
                         [](const auto& screen) { return screen.param; });
} // namespace
