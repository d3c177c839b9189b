#include "core/Logger.h"
#include "engine/math/Rect.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "game/config/GameConfig.h"
#include "game/config/records/TextMap.h"
#include "game/config/records/Types.h"
#include "game/config/tables/TypedCell.h"
#include "testing/Log.h"
#include "testing/TestTables.h"

using namespace Game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct ShakeOfTest {
    int Id = 0;
    float Time = 1;
    std::vector<int> Steps;
    std::string Note;
    emWeaponType Weapon{};
    DESCRIBE(ShakeOfTest, (), Id, Time, Steps, Note, Weapon)
};
REGISTER(ShakeOfTest)

namespace {
struct GameConfigTest : TestTables {};

std::string Read(std::string_view tag, std::string_view cell) {
    const Engine::Value value = TypedCell::Convert(tag, cell);
    return value ? Engine::Json::Write(Engine::Json::NodeOf(*value.HeldType(), value.Address())) : "none";
}

TEST(TypedCell, ReadsEachColumnByItsTag) {
    Testing::ExpectError("MagicDesType error: x");

    const struct {
        const char *tag, *cell, *value;
    } cases[] = {
        {"INT", "", "0"},
        {"INT", " 7 ", "7"},
        {"INT", "x", "\"x\""},
        {"WTY", "42", "42"},
        {"FLOAT", "1.5", "1.5"},
        {"BOOL", "TRUE", "true"},
        {"BOOL", "2", "false"},
        {"STR", "a|b", "\"a|b\""},
        {"INTARR", "[1,,-3]", "[1,0,-3]"},
        {"INTARR", "[]", "[]"},
        {"INTARR2", " 1,2;;3 ", "[[1,2],[3]]"},
        {"FLOATARR2", "1;;2", "[[1],[],[2]]"},
        {"STRARR2", "a|b||c", "[[\"a\"],[\"b\"],[],[\"c\"]]"},
        {"VECTORARR", "", "[]"},
        {"GDARR", "[1,2],[3,4],[5]", "[[1,2],[3,4],[0,0]]"},
        {"INTDIC", "[3,3]", "\"[3,3]\""},
        {"MAP", "", "none"},
        {"RLT", "Enemy|TeamFriend", "[true,false,true,false,false,false,true,false]"},
        {"MDTARR", "int|Rate|x", "[1,2,0]"},
        {"ET", "sr", "4"},
    };

    for (const auto& [tag, cell, value] : cases) EXPECT_EQ(Read(tag, cell), value) << tag << " of " << cell;
    EXPECT_EQ(*TypedCell::Convert("VECTOR", "[1,2]").Get<Engine::Vec3>(), (Engine::Vec3{1, 2, 0}));
    EXPECT_EQ(TypedCell::Convert("RECT", "1,2,3").Get<Engine::Rect>()->width, 1);
}

TEST_F(GameConfigTest, MissingRowsAreLoggedUnlessTheIdStandsForNothing) {
    Testing::ExpectError("can not get");
    EXPECT_FALSE(GameConfig::GetBulletBaseInfo(0) || GameConfig::GetBulletBaseInfo(-3) ||
                 GameConfig::GetPetBuffCfg(0) || GameConfig::GetFightSkillBaseInfo(0) ||
                 GameConfig::GetRangeDamageBaseInfo(99, false));
    EXPECT_THAT(Logged(), IsEmpty());
    EXPECT_FALSE(GameConfig::GetFightSkillBaseInfo(-1) || GameConfig::GetRangeDamageBaseInfo(99, true));
    EXPECT_THAT(Logged(), ElementsAre("can not get GetFightSkillBaseInfo: -1 in Skill/FightSkill.txt",
                                      "can not get RangeDamageBaseInfo: 99 in Skill/RangeDamage.txt"));
}

TEST_F(GameConfigTest, KeepsTablesOfOthersByTheirFirstColumn) {
    Testing::ExpectError("ShakeOfTest");
    Testing::ExpectError("is null");
    tables["Feature/Shake.txt"] =
        "INT\tFLOAT\tINTARR\tNUL\tWTY\tINT\tSTR\r\nnotes\r\nId\tTime\tSteps\tNote\tWeapon\t\tNote\r\n"
        "5\t2\t-1,2\tx\t3\t1\tunread\r\n\tcomment\r\n\r\n6\tlong\r\n5\t9\r\n7\t\"3\"\t\t\t1\r\n";
    GameConfig::ReadTabFile<ShakeOfTest>("Feature/Shake");
    EXPECT_THAT(Logged(),
                ElementsAre(HasSubstr("ex = "),
                            HasSubstr("Time is not a FLOAT property of ShakeOfTest, "
                                      "path:Assets/_Game/Setting/Feature/Shake.txt line:7 data:long"),
                            HasSubstr("原因是5已经存在. 文件路径:Assets/_Game/Setting/Feature/Shake.txt 8行"),
                            HasSubstr("ShakeOfTest Time erro !!! \"3\" (Assets/_Game/Setting/Feature/Shake.txt:9)")));
    const auto shake = GameConfig::get<ShakeOfTest>(5);
    ASSERT_TRUE(shake);
    EXPECT_EQ(shake->Time, 2);
    EXPECT_THAT(shake->Steps, ElementsAre(-1, 2));
    EXPECT_EQ(shake->Note, "");
    EXPECT_EQ(shake->Weapon, emWeaponType::SDQ);
    EXPECT_EQ(GameConfig::get<ShakeOfTest>(6)->Time, 1);
    EXPECT_EQ(GameConfig::get<ShakeOfTest>(7)->Weapon, emWeaponType::SQ);

    EXPECT_FALSE(GameConfig::get<ShakeOfTest>("5"));
    EXPECT_THAT(Logged(), IsEmpty());
    EXPECT_FALSE(GameConfig::get<ShakeOfTest>("ShakeOfTest", 8));
    EXPECT_THAT(Logged(), ElementsAre("can not find 8 in ShakeOfTest.txt"));

    // Read once, until the class is cleared; a text replaces what was there.
    tables["Feature/Shake.txt"] = "INT\n\nId\n8\n";
    GameConfig::ReadTabFile<ShakeOfTest>("Feature/Shake");
    EXPECT_FALSE(GameConfig::get<ShakeOfTest>(8));
    GameConfig::ClearConfig("ShakeOfTest");
    GameConfig::ReadTabFile<ShakeOfTest>("Feature/Shake");
    EXPECT_TRUE(GameConfig::get<ShakeOfTest>(8));
    GameConfig::ReadTabFile<ShakeOfTest>("INT\n\nId\n9", true);
    EXPECT_EQ(GameConfig::getConfig<ShakeOfTest>()->size(), 1u);
    GameConfig::ReadTabFile<ShakeOfTest>("", true);
    EXPECT_THAT(Logged(), ElementsAre(" is null ！！！！"));
}

TEST_F(GameConfigTest, KeepsTablesOfOthersByMapAndByFile) {
    Testing::ExpectError("map Tab File Error");
    Testing::ExpectError("Shake/b is null");
    tables["Map/Shake.txt"] = "INT\tINT\tINT\n\nChapter\tIndex\tId\n2\t3\t1\n2\t3\t2\nx\t1\t3\n2\t4\t4\n";
    GameConfig::ReadMapTabFile<ShakeOfTest>("Map\\Shake");
    EXPECT_EQ(GameConfig::getMapItem<ShakeOfTest>(0x20300)->Id, 1);
    EXPECT_EQ(GameConfig::getMapItem<ShakeOfTest>(0x20400)->Id, 4);
    EXPECT_THAT(Logged(), ElementsAre("map Tab File Error: 2,3,0 already exists in the Map\\Shake. !",
                                      "map Tab File Error: no chapter and index in Map\\Shake:6"));

    tables["Shake/a.txt"] = "INT\n\nId\n5\n5\n";
    GameConfig::ReadConfigWithFileName<ShakeOfTest>("Shake/", "a");
    EXPECT_EQ(GameConfig::GetWithFileName<ShakeOfTest>("a").size(), 2u);
    for (int i = 0; i < 2; ++i) GameConfig::ReadConfigWithFileName<ShakeOfTest>("Shake/", "b");
    EXPECT_THAT(GameConfig::GetWithFileName<ShakeOfTest>("b"), IsEmpty());
    EXPECT_THAT(Logged(), ElementsAre("Shake/b is null ！！！！"));
    GameConfig::Destroy();
    EXPECT_FALSE(GameConfig::getMapItem<ShakeOfTest>(0x20300));
    EXPECT_THAT(GameConfig::GetWithFileName<ShakeOfTest>("a"), IsEmpty());
}

TEST_F(GameConfigTest, AMissingTrackIsLookedForOnce) {
    Testing::ExpectError("BulletTrack/none.txt");
    loads.clear();
    for (int i = 0; i < 2; ++i) EXPECT_THAT(GameConfig::GetCustomBulletMove("none"), IsEmpty());
    EXPECT_THAT(loads, ElementsAre("Skill/BulletTrack/none.txt"));
}
} // namespace
