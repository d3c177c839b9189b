/*
 * Checks the royale's command bodies, its score and title tables, and its history. Bodies are
 * decoded from hex and written back, which tests reading and writing against the same bytes. The
 * other two tests call the classes through Lua, so they also cover the names under which scripts
 * reach them.
 */
#include "engine/text/Text.h"
#include "game/online/link/MemStream.h"
#include "game/online/royale/ChickenCommandData.h"
#include "game/online/royale/ChickenInfoMgr.h"
#include "protocol/gsproto/FightHistory.h"
#include "testing/GameTest.h"

using namespace Engine;
using namespace Online;
using enum ChickenCommandType;

namespace {
using ChickenRecordsTest = Testing::GameTest;

// Reads a body, and checks that it takes all bytes and writes the same again.
template <class Data>
Data Decode(ChickenCommandType type, std::string_view hex) {
    // The spaces only set the fields apart for the reader of a test.
    const Bytes bytes = Text::FromHex(Text::Replace(hex, " ", ""));
    MemReader reader(bytes);
    const auto data = ChickenCommandData::Create(type);
    data->Read(reader);

    MemWrite writer;
    data->Write(writer);
    // Comparing hex text makes a failure show the bytes that differ.
    EXPECT_EQ(Text::Hex(writer.GetBuffer()), Text::Hex(bytes));
    return data->As<Data>();
}

TEST(ChickenCommandData, BodiesHaveTheirFieldsInOrder) {
    // Integers are little-endian, four bytes each: 14000000 is 0x14, or 20.
    EXPECT_EQ(Decode<ChickenItemCommandData>(PickItem, "03000000 14000000").itemID, 20);
    EXPECT_EQ(Decode<ChickenWeaponShotCommandData>(WeaponShot, "03000000 09000000").bulletNumber, 9);
    EXPECT_EQ(Decode<ChickenChangeWeaponCommandData>(ChangeWeapon, "03000000").playerIndex, 3);
    EXPECT_EQ(Decode<ChickenCastSkillCommandData>(CastChickenSkill, "03000000 01000000").skillIndex, 1);
    EXPECT_EQ(Decode<ChickenSelfKilledCountData>(KilledCount, "03000000 02000000").killedCount, 2);

    // The position is three little-endian floats: 0000803F is 1, 00000040 is 2 and 00004040 is 3.
    const auto swap = Decode<ChickenReplaceWeaponCommandData>(
        ExitWeapon, "03000000 0000803F 00000040 00004040 07000000 08000000 09000000");
    EXPECT_EQ(swap.weaponPos, (Vec3{1, 2, 3}));
    EXPECT_EQ(std::tuple(swap.weaponGUID, swap.weaponItemID, swap.weaponMainItemID), std::tuple(7, 8, 9));

    // A byte of length leads each string: 01 41 is "A" and 02 42 43 is "BC".
    const auto kill = Decode<ChickenRoomKilledCommandData>(RoomBeKilled, "05000000 0141 024243");
    EXPECT_EQ(std::tuple(kill.survivalPeopleNum, kill.killer, kill.bekilled), std::tuple(5, "A", "BC"));

    const auto end =
        Decode<ChickenRecordCommandData>(PlayerDie, "09000000 01000000 02000000 03000000 04000000 05000000 06000000");
    EXPECT_EQ(std::tuple(end.dieType, end.rank, end.killedPeopleNum, end.damageNum, end.totalScore, end.title),
              std::tuple(1, 2, 3, 4, 5, 6));
}

TEST_F(ChickenRecordsTest, ScoresAndTitlesComeFromTheTables) {
    // Rank 9 now earns 9000 points, far more than the winner's total, so that GetChickenScore(9,
    // 0, 0) has to be cut to 310.
    AddRow("EatingChicken/ChickenScoreConfig.txt",
           {{"ID", "900"}, {"Type", "1"}, {"Datas", "9"}, {"Integral", "9000"}});
    // Rank 21 gets a title row without a text, which GetChickenTitle(21) must answer with the
    // error text; index 0 has no row and gives an empty one.
    AddRow("EatingChicken/ChickenTitleConfig.txt", {{"ID", "900"}, {"Datas", "21,21"}});
    StartServices();

    const std::pair<const char*, const char*> cases[] = {
        {"GetChickenScore(2, 3, 999)", "105"}, // 70 + 30 + 5
        {"GetChickenScore(6, 25, 0)", "0"},
        {"GetChickenScore(9, 0, 0)", "310"}, // the winner's best: 100 + 190 + 20
        {"GetTypeScore(3, 1000)", "20"},
        {"GetTypeScore(4, 1)", "0"},
        {"GetChickenTitleIndex(5)", "2"},
        {"GetChickenTitle(1)", "Last one standing"},
        {"GetChickenTitle(21)", "获得吃鸡称号出错！"},
        {"GetTitle(0)", ""}};
    // Through tostring, numbers and texts can share one table of expected results.
    for (const auto& [call, result] : cases)
        EXPECT_EQ(Eval(Text::Format("tostring(Online.ChickenScoreManager.{0})", call)), result) << call;
}

TEST_F(ChickenRecordsTest, TheServersHistoryReplacesTheLocalOne) {
    RunLua("History = Game.ChickenInfoMgr; History.AddHistoryInfo(1, 2, 3, 4)");
    EXPECT_EQ(Eval<int>("History.GetLastHistoryInfo().damage"), 3);

    gsproto::ChickenHisUpdateNtf notice;
    for (int i = 0; i < 2; ++i) notice.add_chickenHistory(std::make_shared<datadef::ChickenHistory>());
    Game::ChickenInfoMgr::OnChickenHisUpdate(0, notice);
    RunLua("list = History.NewHistoryList(); History.GetAllHistoryInfo(list)");
    // Two and not three: the record that was added locally is gone.
    EXPECT_EQ(Eval<int>("#list"), 2);

    // The notice still holds two records, so an empty history shows that the code decides and not
    // the content.
    Game::ChickenInfoMgr::OnChickenHisUpdate(/*code=*/1, notice);
    EXPECT_TRUE(Eval<bool>("History.GetLastHistoryInfo() == nil"));
}
} // namespace
