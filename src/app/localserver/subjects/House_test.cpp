#include "engine/time/Date.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "game/account/Player.h"
#include "protocol/gsproto/House.h"
#include "protocol/gsproto/Ids.h"
#include "testing/LoggedInTest.h"
#include <random>

namespace {
using namespace Game;
using M = NCafeManager;

// The player's cafe on the local server, without its scene.
class KeptHouseTest : public Testing::LoggedInTest {
  protected:
    static NCafeItemPtr FindPiece(std::uint32_t templateId) {
        for (const auto& [guid, item] : M::Data->Items())
            if (item->Id() == templateId && item->Room == 1) return item;
        return nullptr;
    }
};

// Whatever happens to the connection, a save arrives: at the latest, with the next login.
TEST_F(KeptHouseTest, NoLayoutIsLost) {
    constexpr std::uint32_t RoundTable = 1001;
    constexpr int Rounds = 200;
    ASSERT_TRUE(FindPiece(RoundTable));
    std::mt19937 random(5);
    for (int round = 0; round < Rounds; ++round) {
        const NCafeItemPtr table = FindPiece(RoundTable);
        const std::uint32_t x = 1 + round % 30;
        table->X = x;
        if (random() % 3 == 0) server.CutAfter(random() % 400);
        M::Data->ReqSaveArea(NCafeAreaType::Cafe);
        if (random() % 2 == 0) Settle();
        while (!LogIn()) UNet::Net::Disconnect();
        ASSERT_EQ(FindPiece(RoundTable)->X, x) << "in round " << round;
        EXPECT_FALSE(FindPiece(RoundTable)->IsChanged());
    }
}

// Else the first three who want what is used up would keep all others waiting.
TEST_F(KeptHouseTest, CustomersTakeWhatCoffeeThereIs) {
    constexpr int CupsAtFirst = 20; // of two kinds
    for (int seat = 1; seat <= CupsAtFirst; ++seat) {
        Call("CafeInvite", "{}");
        Call("CafeSeat",
             "{\"guest\": " + Eval("CafeServer.state.queue[1][2]") + ", \"seat\": " + std::to_string(seat) + "}");
        EXPECT_EQ(Eval<int>("#CafeServer.state.seats"), seat);
    }
    EXPECT_EQ(Eval<int>("CafeServer.state.coffee[1][2] + CafeServer.state.coffee[2][2]"), 0);
}

// The clock was ahead when they began, and has been put right.
TEST_F(KeptHouseTest, NothingLastsUntilAWrongClocksTime) {
    constexpr std::int64_t Day = 86400;
    constexpr std::int64_t TrainingSeconds = 3600;
    constexpr std::int64_t EatingSeconds = 10;
    const auto now = static_cast<std::int64_t>(Engine::Date::UnixNow());
    const auto setTask = [&](int group, int task, std::int64_t value) {
        RunLua(Engine::Text::Format("Game.Player.SetTask({0}, {1}, {2}, function() end)", group, task, value));
    };
    Call("CafeTrain", R"({"girl": 1, "place": 10})");
    setTask(61, 1, now + Day); // the end of girl 1's training
    setTask(62, 1, now + Day); // when the first bowl was filled
    Call("Cafe", "{}");
    EXPECT_NEAR(Eval<double>("CafeServer.state.training[1][3]"), now + TrainingSeconds, 60);
    EXPECT_NEAR(Eval<double>("CafeServer.state.bowls[1][1]"), now + EatingSeconds, 60);
}

TEST_F(KeptHouseTest, ThePetThatHasComeIsAdopted) {
    for (int seconds = 20; seconds < 24; ++seconds) {
        RunLua(Engine::Text::Format("Game.Player.SetTask(62, 1, {0}, function() end)",
                                    static_cast<std::int64_t>(Engine::Date::UnixNow()) - seconds));
        Call("Cafe", "{}");
        RunLua("visitor = CafeServer.state.bowls[1]  S2C.commands.CafePet = function(json) pet = Json.Read(json) end");
        Call("CafeAdopt", R"({"place": 1, "name": "Pip"})");
        EXPECT_TRUE(Eval<bool>("pet[3] == visitor[2] and pet[4] == visitor[3]")) << seconds;
    }
}

TEST_F(KeptHouseTest, ARequestWithoutItsThemeIsRefused) {
    gsproto::GetHouseInfoReq request; // has the role's id, as it should, and nothing else
    request.set_roleid(Player::me->id);
    UNet::Net::Send(gsproto::CMD_ADD_THEME_REQ, request);
    EXPECT_TRUE(Settle());
}
} // namespace
