/*
 * Drives the reconnect checks frame by frame and watches the flags, the blocking overlay and the
 * log. Steps of 0.25 s add up exactly in floating point, so the tests can name the very frame at
 * which a limit is passed. ReConnection keeps its state in statics, which is why the tests call
 * Reset or set the fields they depend on.
 */
#include "app/localserver/LocalServer.h"
#include "app/startup/App.h"
#include "core/events/Timer.h"
#include "engine/device/Device.h"
#include "engine/io/LogListener.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/account/Player.h"
#include "game/config/records/Levels.h"
#include "game/fight/level/GameMode.h"
#include "game/maps/Map.h"
#include "game/net/Net.h"
#include "game/net/ReConnection.h"
#include "game/online/FightConfig.h"
#include "game/ui/dialogs/Blocking.h"
#include "testing/GameTest.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gtest/gtest.h>

using Game::Blocking;
using UNet::Net;
using UNet::ReConnection;

TEST(ReConnection, TheServerCountsAsLostAfterAWhile) {
    const auto check = [](int frames) {
        for (int i = 0; i < frames; ++i) {
            Engine::App::Step(0.25);
            ReConnection::CheckTCP();
        }
        return ReConnection::IsOffline();
    };
    // 28 steps make 7 s, equal to waitTime, but CheckTCP compares before it adds, so the 29th call
    // is the first to report the loss.
    EXPECT_FALSE(check(28));
    EXPECT_TRUE(check(1));
    ReConnection::Reset();
    EXPECT_FALSE(check(28));
    EXPECT_TRUE(check(5));

    Game::LocalServer server;
    bool isConnected = false;
    Net::Connect("127.0.0.1", server.Port(), [&](bool success) { isConnected = success; });
    EXPECT_TRUE(Testing::WaitUntil([&] { return isConnected; }, 0.001));
    // Ten seconds, longer than waitTime, show that an open connection keeps the count at zero.
    EXPECT_FALSE(check(40));
    Net::Disconnect();
    EXPECT_FALSE(check(28)); // counted anew
    EXPECT_TRUE(check(1));
}

using ReConnectionScreenTest = Testing::GameTest;

TEST_F(ReConnectionScreenTest, ARetryBlocksTheScreenForAMoment) {
    StartServices();
    Engine::Device::Facts().network = Engine::NetworkKind::None;
    ReConnection::TryConnect();
    // Without a network TryConnect stops at a message, before it blocks anything.
    EXPECT_FALSE(Blocking::IsReconn());
    Engine::Device::Facts().network = Engine::NetworkKind::Carrier;
    ReConnection::TryConnect();
    EXPECT_TRUE(Blocking::IsReconn());
    // 11 frames are 2.75 s, just short of the 3 s that an attempt blocks; two more make 3.25 s.
    Testing::StepFrames(11, 0.25);
    EXPECT_TRUE(Blocking::IsReconn());
    Testing::StepFrames(2, 0.25);
    EXPECT_FALSE(Blocking::IsReconn());
}

TEST_F(ReConnectionScreenTest, ConnectsByItselfOnlyForAPlayerWhoJustCameBack) {
    StartServices();
    Engine::Device::Facts().network = Engine::NetworkKind::Carrier;
    // Tells whether an attempt was begun during these seconds, and clears the flag so that the
    // next call starts unblocked.
    const auto play = [](float seconds) {
        for (; seconds > 0; seconds -= 0.25f) {
            Engine::App::Step(0.25);
            ReConnection::CheckReConnect();
        }
        const bool hasTried = Blocking::IsReconn();
        Blocking::SetIsReconn(false);
        return hasTried;
    };
    Blocking::Show(0);      // as for the login, which creates the overlay
    EXPECT_FALSE(play(10)); // nobody is logged in
    Game::Player::me = std::make_shared<Game::Player>();
    // Now the loss is noticed, but the player hasn't just come back, so the box is offered and no
    // attempt begins.
    EXPECT_FALSE(play(10));
    EXPECT_TRUE(ReConnection::IsOffline());
    ReConnection::LastActiveGameTime = Engine::Time::Now();
    ReConnection::roomClose = true;
    EXPECT_FALSE(play(1));
    ReConnection::roomClose = false;
    // One frame is enough, since the server already counted as lost before roomClose paused the
    // checks.
    EXPECT_TRUE(play(0.25));
    play(2);
    // At its first check 3.5 s have passed since LastActiveGameTime, which no longer counts as
    // just back.
    EXPECT_FALSE(play(2));
}

TEST(ReConnection, AFightsResultGoesOutUntilItIsSettled) {
    Testing::ExpectError("Lua.Initialize should be called");
    Game::Timer::Initialize();
    Game::Player::me = std::make_shared<Game::Player>();
    Game::App::isInited = true; // or the map would begin the entry flow
    Game::Map::current = Engine::Scene::New("map")->Add<Game::Map>();
    Game::Map::current->info = std::make_shared<Game::MapInfo>();
    // Has to be a type that counts as a fight but not as an online map, or CheckReConnect would
    // never reach the resending.
    Game::Map::current->info->type = "Chapter";
    Game::Map::current->SetEnabled(false);
    Game::Map::current->StopRoutines();
    int sent = 0; // the scripts' part, which isn't there
    Engine::Log::Listener log([&](std::string_view text, std::string_view, Engine::Log::Kind) {
        // Each resend calls into Lua, which isn't initialized and logs this error, so counting the
        // line counts the resends.
        sent += text == "Lua.Initialize should be called before Lua.Call";
    });
    const auto play = [&](int seconds) {
        ReConnection::Reset(); // so that the reconnect box stays away
        for (int i = 0; i < seconds * 4; ++i) {
            Engine::App::Step(0.25);
            ReConnection::CheckReConnect();
        }
        return std::exchange(sent, 0);
    };
    Game::GameMode::instance = Engine::Scene::New("level")->Add<Game::GameMode>();
    Game::GameMode::instance->SetEnabled(false);
    ReConnection::IsSendCalled = true;
    EXPECT_EQ(play(5), 0); // still fighting
    Game::GameMode::instance->isEnd = true;
    // The timer fires 2 s after it was added and again 2 s later; a third time would fall beyond
    // the 5 s.
    EXPECT_EQ(play(5), 2);
    ReConnection::IsSettled = true;
    // Settling ends the timer at the next check, and ending it calls its function one last time.
    EXPECT_EQ(play(5), 1);
}
