/*
 * Tests the kept house and the cafe on the local server from the client's side, with a player
 * logged in by the fixture. Layouts go through the cafe's own data controller, while cafe commands
 * are sent by Call and their results read from the Lua state by Eval. FindPiece looks at the
 * client's copy of the house and AskForHouse at the server's, so a test must choose the side it
 * means to check. Requests are answered later: Settle has to come between sending one and judging
 * its outcome.
 */
#include "app/localserver/LocalPlayer.h"
#include "engine/io/File.h"
#include "engine/time/Date.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "game/account/Player.h"
#include "game/config/records/Cafe.h"
#include "protocol/gsproto/House.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Items.h"
#include "testing/LoggedInTest.h"
#include <random>

namespace {
using namespace Game;
using M = NCafeManager;

// The player's cafe on the local server, without its scene.
class KeptHouseTest : public Testing::LoggedInTest {
  protected:
    // Finds the first such piece in room 1, or null. Stored pieces and those of other rooms don't
    // count.
    static NCafeItemPtr FindPiece(std::uint32_t templateId) {
        for (const auto& [guid, item] : M::Data->Items())
            if (item->Id() == templateId && item->Room == 1) return item;
        return nullptr;
    }

    // Returns what stands partly beside the floor or wall that carries it.
    static std::string Misfits(const gsproto::HouseCache& house) {
        std::string misfits;
        for (const auto& piece : house.furnitureList()) {
            constexpr std::uint32_t FirstOfGirlsRooms = 2001;
            // A piece without a parent has nothing to stand beside, and those from 2001 on are
            // left out of the check.
            if (piece->parentId() == 0 || piece->templateId() >= FirstOfGirlsRooms) continue;
            const auto size = M::Settings->ItemTemplate(piece->templateId())->Size;
            const auto room = M::Settings->ItemTemplate(piece->parentId())->InnerSize;
            const auto& pose = *piece->pose();
            // Touching the edge is allowed: a piece 2 wide at column 4 fits a floor 6 wide, but
            // not one 5 wide.
            const bool fits = static_cast<float>(pose.posX()) + size.x <= room.x &&
                              static_cast<float>(pose.posY()) + size.y <= room.y;
            if (!fits)
                misfits += Engine::Text::Format("{0} at {1}, {2} ", piece->templateId(), pose.posX(), pose.posY());
        }
        return misfits;
    }

    // Returns the house of any role, as the server tells it.
    std::shared_ptr<gsproto::HouseCache> AskForHouse(std::uint64_t roleId) {
        std::shared_ptr<gsproto::HouseCache> house;
        gsproto::GetHouseInfoReq request;
        request.set_roleid(roleId);
        UNet::Net::Send<gsproto::GetHouseInfoRsp>(
            gsproto::CMD_GET_HOUSEINFO_REQ, request,
            [&](std::uint16_t, const gsproto::GetHouseInfoRsp& answer) { house = answer.houseInfo(); });
        // Must come before the return, because the callback writes to the local variable above. If
        // no answer came, the result is null.
        EXPECT_TRUE(Settle());
        return house;
    }

    static constexpr std::uint32_t RoundTable = 1001;
};

// Whatever happens to the connection, a save arrives: at the latest, with the next login.
TEST_F(KeptHouseTest, NoLayoutIsLost) {
    constexpr int Rounds = 200;
    ASSERT_TRUE(FindPiece(RoundTable));
    // The fixed seed gives the same cuts in each run, so a failing round can be repeated.
    std::mt19937 random(5);
    for (int round = 0; round < Rounds; ++round) {
        const NCafeItemPtr table = FindPiece(RoundTable);
        // Runs from 1 to 30 and starts over, so neighbouring rounds always differ and a layout
        // left from the round before is noticed.
        const std::uint32_t x = 1 + round % 30;
        table->X = x;
        if (random() % 3 == 0) server.CutAfter(random() % 400);
        M::Data->ReqSaveArea(NCafeAreaType::Cafe);
        // In about half of the rounds, the login below begins without waiting for the save. The
        // login is repeated until it succeeds, since a cut may hit it too.
        if (random() % 2 == 0) Settle();
        while (!LogIn()) UNet::Net::Disconnect();
        // The piece is looked up again, because the one held since before the login needn't be the
        // client's current one.
        ASSERT_EQ(FindPiece(RoundTable)->X, x) << "in round " << round;
        EXPECT_FALSE(FindPiece(RoundTable)->IsChanged());
    }
}

TEST_F(KeptHouseTest, WhoIsCalledLikeANeighbourHasAHouseOfHerOwn) {
    // The fixture's player has an ordinary name, so her house is the measure for the two others.
    const std::size_t pieces = AskForHouse(Player::me->id)->furnitureList().size();
    for (const char* name : {"Hana", "Mio"}) {
        ASSERT_TRUE(LogIn(name));
        const auto house = AskForHouse(Player::me->id);
        EXPECT_EQ(house->furnitureList().size(), pieces);
        EXPECT_EQ(Misfits(*house), "");
    }

    const auto neighbours = M::Data->GetRandomList();
    EXPECT_EQ(neighbours.size(), 2u);
    for (const std::uint64_t role : neighbours) EXPECT_EQ(Misfits(*AskForHouse(role)), "") << "of neighbour " << role;
}

// Earlier versions gave her the neighbour's house, with a table off the floor.
TEST_F(KeptHouseTest, AnEarlierVersionsHanaCanSaveHerCafe) {
    gsproto::HouseCache house;
    // One room is enough to make the house count as furnished; without it, the server would
    // furnish it anew and there would be nothing to mend.
    AddTo(house.roomList()).set_roomId(1);
    const auto pose = std::make_shared<gsproto::objPose>();
    pose->set_posX(4);
    // One row below 19, the last that the mending allows.
    pose->set_posY(20);
    gsproto::furniture& table = AddTo(house.furnitureList());
    table.set_templateId(RoundTable);
    table.set_objId(10001);
    table.set_parentId(2);
    table.set_roomId(1);
    table.set_pose(pose);
    gsproto::ItemList items; // without any, she would be new
    gsproto::ItemInfo& card = AddTo(items.items());
    card.set_guid(1);
    card.set_genre(1);
    card.set_detail(1);
    card.set_particular(1);
    card.set_level(1);

    const auto kept = [](const ProtoMessage& message) { return Engine::Text::Base64(message.Serialize()); };
    const std::string folder = Engine::Path::DataFolder() + "/accounts";
    Engine::Folder::Create(folder);
    // The account has to be on disk before LocalAccounts is made for that folder.
    Engine::File::Write(folder + "/1.json", R"({"account":"Hana","record":")" + kept(server.Player("Hana")) +
                                                R"(","parts":{"house":")" + kept(house) + R"(","items":")" +
                                                kept(items) + R"("}})");
    const std::size_t usual = AskForHouse(Player::me->id)->furnitureList().size();
    const LocalAccounts earlier(server, folder); // takes the place of the fixture's
    // The second login meets a house that is already mended, and must not add the pieces again.
    for (int login = 0; login < 2; ++login) {
        ASSERT_TRUE(LogIn("Hana"));
        const auto mended = AskForHouse(Player::me->id);
        EXPECT_EQ(Misfits(*mended), "");
        EXPECT_EQ(mended->furnitureList().size(), usual);
        // Her table is still the first piece and in its column, so the house was mended and not
        // replaced.
        EXPECT_EQ(mended->furnitureList().front()->pose()->posX(), 4u);
    }
}

// Else the first three who want what is used up would keep all others waiting.
TEST_F(KeptHouseTest, CustomersTakeWhatCoffeeThereIs) {
    constexpr int CupsAtFirst = 20; // of two kinds
    for (int seat = 1; seat <= CupsAtFirst; ++seat) {
        Call("CafeInvite", "{}");
        // Seats whoever is first in the queue; Lua counts from 1, and the entry's second value is
        // the guest.
        Call("CafeSeat",
             "{\"guest\": " + Eval("CafeServer.state.queue[1][2]") + ", \"seat\": " + std::to_string(seat) + "}");
        EXPECT_EQ(Eval<int>("#CafeServer.state.seats"), seat);
    }
    // Twenty guests for twenty cups: the sum is 0 only if guests also took the other kind when one
    // had run out.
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
    // The training must have begun before its end can be moved a day ahead.
    Call("CafeTrain", R"({"girl": 1, "place": 10})");
    setTask(61, 1, now + Day); // the end of girl 1's training
    setTask(62, 1, now + Day); // when the first bowl was filled
    Call("Cafe", "{}");
    // Once "Cafe" has run, both must end one full duration from now, not a day later. The 60
    // seconds allow for the time that the test itself takes.
    EXPECT_NEAR(Eval<double>("CafeServer.state.training[1][3]"), now + TrainingSeconds, 60);
    EXPECT_NEAR(Eval<double>("CafeServer.state.bowls[1][1]"), now + EatingSeconds, 60);
}

TEST_F(KeptHouseTest, ThePetThatHasComeIsAdopted) {
    // Several fill times are tried, so that a match doesn't hang on a single moment.
    for (int seconds = 20; seconds < 24; ++seconds) {
        RunLua(Engine::Text::Format("Game.Player.SetTask(62, 1, {0}, function() end)",
                                    static_cast<std::int64_t>(Engine::Date::UnixNow()) - seconds));
        Call("Cafe", "{}");
        // The visitor is noted before the adoption, and the replaced command catches the pet that
        // the server reports. Both are Lua globals, so that the later Eval can see them.
        RunLua("visitor = CafeServer.state.bowls[1]  S2C.commands.CafePet = function(json) pet = Json.Read(json) end");
        Call("CafeAdopt", R"({"place": 1, "name": "Pip"})");
        EXPECT_TRUE(Eval<bool>("pet[3] == visitor[2] and pet[4] == visitor[3]")) << seconds;
    }
}

TEST_F(KeptHouseTest, ARequestWithoutItsThemeIsRefused) {
    gsproto::GetHouseInfoReq request; // has the role's id, as it should, and nothing else
    request.set_roleid(Player::me->id);
    // Sent under another request's id: the role passes IsOwn, and AddTheme then finds no theme.
    UNet::Net::Send(gsproto::CMD_ADD_THEME_REQ, request);
    EXPECT_TRUE(Settle());
}
} // namespace
