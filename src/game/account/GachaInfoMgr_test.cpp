/*
 * Checks the history of draws through both its own methods and a script, and then the times at
 * which a pool of draws is open.
 */
#include "game/account/GachaInfoMgr.h"
#include "game/config/records/Gacha.h"
#include "protocol/gsproto/Girls.h"
#include "protocol/gsproto/Social.h"
#include "testing/GameTest.h"

using Game::GachaInfoMgr;

namespace {
gsproto::GachaInfo Draw(std::uint64_t time, int items) {
    gsproto::GachaInfo draw;
    draw.set_gachatime(time);
    for (int i = 0; i < items; ++i) {
        const auto item = std::make_shared<gsproto::GDPLItem>();
        // Genre 0 marks an item that the history has to leave out.
        item->set_genre(i == 1 ? 0 : 1); // the second is void
        item->set_detail(static_cast<std::uint32_t>(i));
        draw.add_gachaitem(item);
    }
    return draw;
}

struct DrawHistory : Testing::GameTest {};

TEST_F(DrawHistory, KeepsTheLatestDrawsForScripts) {
    StartServices();
    auto& history = GachaInfoMgr::Instance();
    // One draw more than the history holds, so that of time 1 drops out and 21 to 2 remain.
    for (std::uint64_t time = 1; time <= 21; ++time) history.AddGachaInfoData(Draw(time, 12), 1);
    history.AddGachaInfoData(Draw(21, 1), 1); // the first report counts

    RunLua("draws = Game.LuaUtils.CreateListObject()  Game.GachaInfoMgr.GetGachaItemList(1, draws)");
    EXPECT_EQ(Eval("#draws .. ' ' .. draws[0].GachaTime .. ' ' .. draws[19].GachaTime"), "20 21 2");
    const auto& latest = history.cardList.at(21);
    EXPECT_EQ(latest->ItemCount, 12);
    // Of 12 items the first 10 are read, with details 0 to 9. Without the void one, nine are left,
    // so detail 9 moves up to index 8 and index 9 stays null.
    EXPECT_EQ(latest->GachaItem[8]->Detail, 9u);
    EXPECT_FALSE(latest->GachaItem[9]);

    history.GachaInfoData({});
    EXPECT_TRUE(history.cardList.empty());
}

TEST_F(DrawHistory, APoolIsOpenBetweenItsTimes) {
    Game::GachaDataDefGacha pool;
    pool.Time = "{100,200}";
    // Both ends are exclusive.
    EXPECT_TRUE(pool.IsOpen(150) && !pool.IsOpen(100) && !pool.IsOpen(200));
    pool.Time = "100";
    Testing::ExpectError("时间配置有误");
    EXPECT_FALSE(pool.IsOpen(150));
}
} // namespace
