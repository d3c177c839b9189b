/*
 * Steps the app in quarter seconds, so the waits of ReConnection are counted in frames. One test
 * runs checks without a link until IsOffline turns true, and shows that Reset or a live connection
 * makes the wait start over. The other shows a retry raising Blocking::IsReconn and passing time
 * lowering it. Both work on static state, so each step builds on the one before.
 */
#include "core/Timer.h"
#include "engine/device/Device.h"
#include "engine/scene/App.h"
#include "localserver/LocalServer.h"
#include "net/Net.h"
#include "net/ReConnection.h"
#include "online/FightConfig.h"
#include "ui/Blocking.h"
#include <gtest/gtest.h>

using Game::Blocking;
using UNet::Net;
using UNet::ReConnection;

TEST(ReConnection, TheServerCountsAsLostAfterAWhile) {
    // The count carries over between calls: 28 frames of 0.25 s make 7 s and are still tolerated,
    // the 29th makes 7.25 s and counts as lost.
    const auto check = [](int frames) {
        for (int i = 0; i < frames; ++i) {
            Engine::App::Step(0.25);
            ReConnection::CheckTCP();
        }
        return ReConnection::IsOffline();
    };
    EXPECT_FALSE(check(28));
    EXPECT_TRUE(check(1));
    ReConnection::Reset();
    EXPECT_FALSE(check(28));
    EXPECT_TRUE(check(5));

    Game::LocalServer server;
    bool isConnected = false;
    // The callback writes to a local by reference, and the loop below keeps stepping the app until
    // success is reported.
    Net::Connect("127.0.0.1", server.Port(), [&](bool success) { isConnected = success; });
    while (!isConnected) Engine::App::Step(0.001);
    // 40 frames are 10 s, well past the limit, so only a live link can keep this false.
    EXPECT_FALSE(check(40));
    Net::Disconnect();
    EXPECT_FALSE(check(28)); // counted anew
    EXPECT_TRUE(check(1));
}

TEST(ReConnection, ARetryBlocksTheScreenForAMoment) {
    Game::Timer::Initialize();
    // With no network at all a retry must leave the screen unblocked.
    Engine::Device::Facts().network = Engine::NetworkKind::None;
    ReConnection::TryConnect();
    EXPECT_FALSE(Blocking::IsReconn);
    Engine::Device::Facts().network = Engine::NetworkKind::Carrier;
    ReConnection::TryConnect();
    EXPECT_TRUE(Blocking::IsReconn);
    // 11 steps make 2.75 s and the block still holds; two more make 3.25 s and it is gone.
    for (int i = 0; i < 11; ++i) Engine::App::Step(0.25);
    EXPECT_TRUE(Blocking::IsReconn);
    for (int i = 0; i < 2; ++i) Engine::App::Step(0.25);
    EXPECT_FALSE(Blocking::IsReconn);
}
