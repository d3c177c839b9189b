#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "game/assets/PreloadAsset.h"
#include "game/config/records/Cafe.h"
#include "game/config/records/Gacha.h"
#include "game/config/records/Items.h"
#include "game/config/records/Levels.h"
#include "game/config/records/Sound.h"
#include "game/config/tables/CsvFile.h"
#include "game/fight/drops/DropItem.h"
#include "testing/Log.h"
#include <gmock/gmock.h>

using namespace Game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
struct CsvFileTest : testing::Test {
    std::vector<std::string> log;
    Engine::Log::Listener listener{[this](std::string_view text, auto, auto) { log.emplace_back(text); }};

    // The cells of a table of the columns a, b and c, one text a row: "1|-|3", "-" for a missing cell.
    static std::string Cells(const std::string& rows, bool ignoreEmpty = true) {
        const CsvFile table = CsvFile::Load("a\tb\tc\n" + rows, 0, true, ignoreEmpty);
        std::string all;
        for (int i = 0; i < table.Count(); ++i) {
            for (const char* key : {"a", "b", "c"})
                all += (key[0] == 'a' ? "" : "|") + std::string(table.Cell(i, key).value_or("-"));
            all += '\n';
        }
        return all;
    }
};

TEST_F(CsvFileTest, CutsLinesAndCells) {
    EXPECT_EQ(Cells("1\t2\t3\n4\t5\t6"), "1|2|3\n4|5|6\n");
    EXPECT_EQ(Cells("1\t2\t3\r\n\r\n4\t5\t \r\n"), "1|2|3\n4|5|-\n");
    EXPECT_EQ(Cells("1\n\t\t\n1\t2\t3\t4\n \t \n"), "1|-|-\n1|2|3\n"); // short, blank, long, blank
    EXPECT_EQ(Cells("1\t\t3\n"), "1|-|3\n");
    EXPECT_EQ(Cells("1\t\t3\n\t\t\n\r\n", false), "1||3\n||-\n");
    EXPECT_EQ(Cells(" x y \t z\n \tx"), "x y|z|-\nx|-|-\n"); // a line that begins with a space is trimmed first
    EXPECT_EQ(CsvFile::Load("a\ta\n1\t2\n3\t\n", 0, true).Cell(0, "a"), "2");
    EXPECT_EQ(CsvFile::Load("a\ta\n1\t2\n3\t\n", 0, true).Cell(1, "a"), "3");
    EXPECT_THAT(log, IsEmpty());
}

TEST_F(CsvFileTest, MissingTablesAreEmptyAndLogged) {
    Testing::ExpectError("No/Such.txt");
    Testing::ExpectError("Bad header line");
    EXPECT_EQ(CsvFile::Load("No/Such.txt", 2).Count(), 0);
    EXPECT_EQ((CsvFile::Load<int, NCafeLevel>("types\nnotes\n", "Level", 2, true).size()), 0u);
    EXPECT_THAT(log, ElementsAre("Can NOT load CSV file at No/Such.txt", HasSubstr("Bad header line 2 in")));
}

TEST_F(CsvFileTest, FillsRecordsByColumnName) {
    const auto weapons = CsvFile::Load<WeaponItemBaseInfo>(
        "Genre\tSKills\tBreakRate\tScale\tWeaponControllerType\tgenre\tIconId\n3\t1,2\t\t1,2,3\t4\t9\ticon\n", 0, true);
    ASSERT_EQ(weapons.size(), 1u);
    EXPECT_EQ(weapons[0]->Genre, 3u); // of the base's base
    EXPECT_THAT(weapons[0]->SKills, ElementsAre(1, 2));
    EXPECT_EQ(weapons[0]->BreakRate, 1);
    EXPECT_EQ(weapons[0]->ShowType, -1);
    EXPECT_EQ(weapons[0]->Scale, (Engine::Vec3{1, 2, 3}));
    EXPECT_EQ(weapons[0]->WeaponControllerType, emWeaponControllerType::DoubleSwardStyle);
    EXPECT_EQ(weapons[0]->IconId, "icon");

    // Fields whose column begins with a digit.
    const auto seeds = CsvFile::Load<GachaDataDefCardStarSeed>("1StarCardSeed\t_2StarCardSeed\n1,2;3\t4\n", 0, true);
    EXPECT_THAT(seeds.at(0)->_1StarCardSeed, ElementsAre(ElementsAre(1, 2), ElementsAre(3)));
    EXPECT_THAT(seeds.at(0)->_2StarCardSeed, IsEmpty());
    EXPECT_THAT(log, IsEmpty());
}

TEST_F(CsvFileTest, ABrokenCellCostsOnlyItself) {
    Testing::ExpectError("a given text:");
    const auto effects = CsvFile::Load<int, DropEffect>(
        "id\tlifeTime\tprefab\n7\t3\ta\n\n7\tlong\tb\nx\t1\tc\n\t1\td\n8\t\te\n", "id", 0, true);
    ASSERT_EQ(effects.size(), 2u);
    EXPECT_EQ(effects.at(7)->prefab, "b"); // the last row of a key
    EXPECT_EQ(effects.at(7)->lifeTime, 0);
    EXPECT_EQ(effects.at(8)->lifeTime, 10);
    EXPECT_THAT(log, ElementsAre("As Error: float - long (a given text:4, lifeTime)",
                                 "CsvFile.Load<K, T> error at a given text:5. Key x is not int"));
    log.clear();
    EXPECT_EQ(CsvFile::Load<OfflineTeam>("Card\tLevel\n1\t\n", 0, true).at(0)->Card, nullptr);
    EXPECT_THAT(log, ElementsAre(HasSubstr("As Error: ")));
}

TEST_F(CsvFileTest, SingleCells) {
    Testing::ExpectError("As Error: int - x");
    const CsvFile table = CsvFile::Load("a\tb\n1\tx\n", 0, true);
    EXPECT_EQ(table.Get(0, "a", 5), 1);
    EXPECT_EQ(table.Get(0, "b", 5), 0); // doesn't fit
    EXPECT_EQ(table.Get(0, "c", 5), 5);
    EXPECT_EQ(table.Get(1, "a", 5), 5);
}

TEST_F(CsvFileTest, SavedRecordsLoadAgain) {
    Testing::ExpectError("song.txt");
    const std::string path = Engine::Path::DataFolder() + "/Music/song.txt";
    std::vector<std::shared_ptr<GMusicLoaderMusic>> song;
    for (float time : {0.5f, 1.25f}) song.push_back(std::make_shared<GMusicLoaderMusic>(GMusicLoaderMusic{time, 2, 3}));
    const TypeInfo columns[] = {{"Time", "FLOAT", "seconds"}, {"Colour", "STR", "none"}, {"Duration", "FLOAT", ""}};
    ASSERT_TRUE(CsvFile::Save<GMusicLoaderMusic>(song, columns, path, true));
    EXPECT_THAT(log, ElementsAre("can not find field: Colour in " + path));

    const std::string text = Engine::File::ReadText(path);
    EXPECT_EQ(text, "FLOAT\tSTR\tFLOAT\nseconds\tnone\t\nTime\tColour\tDuration\n0.5\t\t3\n1.25\t\t3\n");
    const auto loaded = CsvFile::Load<GMusicLoaderMusic>(text, 2, true);
    ASSERT_EQ(loaded.size(), 2u);
    EXPECT_EQ(loaded[1]->Time, 1.25f);
    EXPECT_EQ(loaded[1]->Duration, 3);
    EXPECT_FALSE(CsvFile::Save<GMusicLoaderMusic>(song, columns, "/proc/song.txt", true));
}

TEST_F(CsvFileTest, EachMapHasPreloadListsThatNoCellTouches) {
    const auto maps = CsvFile::Load<MapInfo>("id\tpreload\n1\tx\n2\t\n", 0, true);
    ASSERT_EQ(maps.size(), 2u);
    maps[0]->preload->Add("Girl.prefab", TLoadType::Template);
    EXPECT_THAT(maps[0]->preload->Get(TLoadType::Template), ElementsAre("Girl.prefab"));
    EXPECT_THAT(maps[1]->preload->Get(TLoadType::Template), IsEmpty());
    EXPECT_THAT(log, IsEmpty());
}

TEST(ChapterChallengeLimitInfo, MergesItsThreeLimits) {
    const auto rows = CsvFile::Load<ChapterChallengeLimitInfo>(
        "LimitParam1\tLimitParam2\tHideParam\n{Buff:{1,2}}\t{Buff:{3};LimitGirl:{7}}\t{Buff:9}\n", 0, true);
    const TextMap& limits = rows.at(0)->LimitParam();
    ASSERT_EQ(limits.size(), 2u);
    EXPECT_THAT(limits.at("Buff"), ElementsAre("1", "2", "3"));
    EXPECT_THAT(limits.at("LimitGirl"), ElementsAre("7"));
    EXPECT_EQ(&limits, &rows[0]->LimitParam());
}

TEST_F(CsvFileTest, OddTablesAreNamedAndStaySmall) {
    EXPECT_THAT(CsvFile::Load("a\tb\t\r\n1\t2\r\n", 0, true).Keys(), ElementsAre("a", "b"));

    EXPECT_TRUE((CsvFile::Load<int, NCafeLevel>("ID\n1\n", "Id", 0, true).empty()));
    EXPECT_THAT(Testing::TakeErrors(), ElementsAre("a given text has no key column \"Id\""));

    CsvFile::Load("a\n" + std::string(100'000, 'x'), 0, true).Get<int>(0, "a");
    EXPECT_THAT(Testing::TakeErrors(), ElementsAre(testing::SizeIs(testing::Lt(300))));
}
} // namespace
