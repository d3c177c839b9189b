#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "protocol/gsproto/House.h"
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
} // namespace
