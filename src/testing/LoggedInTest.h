#pragma once
#include "app/localserver/LocalAccounts.h"
#include "app/localserver/LocalChannel.h"
#include "game/net/Connection.h"
#include "game/net/Net.h"
#include "testing/GameTest.h"

namespace Testing {
// For what the player and the local game server do together. "mika" is logged in.
class LoggedInTest : public GameTest {
  protected:
    void SetUp() override {
        StartAllSystems();
        RunLua("require 'Account.lua'  CafeServer.Ask = function() end");
        ASSERT_TRUE(LogIn());
    }

    void TearDown() override { UNet::Net::Disconnect(); }

    // Returns true when she is in, and the server has sent all that belongs to her.
    bool LogIn(const std::string& account = "mika") {
        RunLua("Account.LogIn('" + account + "', '127.0.0.1', " + std::to_string(server.Port()) + ")");
        const auto hasEnded = [&] { return Eval<bool>("Account.state == 'in' or Account.state == 'out'"); };
        return WaitUntil(hasEnded) && Eval("Account.state") == "in" && Settle();
    }

    // Returns true when the server has answered all that was sent before.
    bool Settle() {
        RunLua("settled = false  Game.Player.SetTask(9, 9, 9, function() settled = true end)");
        return WaitUntil([&] { return Eval<bool>("settled") || !UNet::Connection::Get().IsConnected(); }) &&
               Eval<bool>("settled");
    }

    // Calls a function of the server, and waits for the answer.
    void Call(const std::string& function, const std::string& json) {
        RunLua("Game.Player.CallServer('" + function + "', '" + json + "')");
        ASSERT_TRUE(Settle());
    }

    Game::LocalChannel channel;
    Game::LocalServer server;
    Game::LocalAccounts accounts{server};
};
} // namespace Testing
