/*
 * Pins down the number conventions that tables rely on: rounding, level curves, outcomes packed
 * into masks, and the parsing of cells. The cases call the static functions of SchoolTools
 * directly and need no unit or loaded table.
 */
#include "engine/Error.h"
#include "engine/math/Color.h"
#include "game/combat/damage/DamageTypes.h"
#include "game/combat/skills/SchoolTools.h"
#include <gmock/gmock.h>

using testing::ElementsAre;

// EXPECT_EQ compares floats exactly, so the odd last digits matter: dividing 1500 by 1000 would
// give 1.5 and fail. The rounding cases show a small tolerance: 2.9995 counts as 3, but 2.998 does
// not.
TEST(SchoolToolsTest, ConvertsAndRounds) {
    EXPECT_EQ(SchoolTools::Int2Time(20), 1);
    EXPECT_EQ(SchoolTools::Int2Rate(1500), 1.5000001f);
    EXPECT_EQ(SchoolTools::Int2Distance(5), 0.049999997f);
    EXPECT_EQ(SchoolTools::Time2Int(0.35f), 7);
    EXPECT_EQ(SchoolTools::FloorToInt(2.9995f), 3);
    EXPECT_EQ(SchoolTools::FloorToInt(2.998f), 2);
    EXPECT_EQ(SchoolTools::FloorToInt(-0.0005f), 0);
    EXPECT_EQ(SchoolTools::CeilToInt(3.0005f), 3);
    EXPECT_EQ(SchoolTools::CeilToInt(3.002f), 4);
}

// Curves are pairs of level and value, and the line goes on past the last pair: 12 gives 1200. One
// pair is a proportion, so {5, 100} at 2 is 100 * 2 / 5 = 40. Fractions drop toward zero, a lone
// number is constant, and a trailing level without a value is ignored.
TEST(SchoolToolsTest, ReadsCurves) {
    const struct {
        std::vector<int> curve;
        int level, value;
    } cases[] = {{{1, 100, 10, 1000}, 0, 0},
                 {{1, 100, 10, 1000}, 5, 500},
                 {{1, 100, 10, 1000}, 12, 1200},
                 {{5, 100}, 2, 40},
                 {{3, 100}, 1, 33},
                 {{2, -5}, 1, -2},
                 {{7}, 9, 7},
                 {{1, 100, 10}, 20, 2000},
                 {{}, 1, 0}};

    for (const auto& [curve, level, value] : cases)
        EXPECT_EQ(SchoolTools::ArrValue2IntbyLevel(curve, level), value) << "at level " << level;
    EXPECT_EQ(SchoolTools::ArrValue2IntbyLevel(std::vector<float>{1, 2, 3, 4}, 2.0f), 3);
}

TEST(SchoolToolsTest, ReadsOutcomesRolledAhead) {
    EXPECT_TRUE(SchoolTools::RandomIn60Sync(0, 1, 30));
    EXPECT_TRUE(SchoolTools::RandomIn60Sync(1 << 5, 0, 65));
    // Both masks have every bit set, so only the refusal of a negative index can make this false.
    EXPECT_FALSE(SchoolTools::RandomIn60Sync(-1, -1, -1));
}

TEST(SchoolToolsTest, ParsesCells) {
    EXPECT_THAT(SchoolTools::String2IntList("[1,2]"), ElementsAre(1, 2));
    EXPECT_THROW(SchoolTools::String2IntList("[1,,3]"), Engine::Error);
    EXPECT_EQ(SchoolTools::StrToLong("_15"), -15);
    EXPECT_THROW(SchoolTools::StrToByte("300"), Engine::Error);
    EXPECT_EQ(SchoolTools::StrToShort(""), 0);
    EXPECT_EQ(SchoolTools::Str2IntDef0("five"), 0);
    EXPECT_EQ(SchoolTools::StrToColor("255,0.5"), Engine::Color(1, 0.5f, 0, 0));
    EXPECT_EQ(SchoolTools::StrToVector2("3,4"), Engine::Vec2(3, 4));
    EXPECT_EQ(SchoolTools::Vector3ToStr({1, 0.5f, -2}), "1,0.5,-2");
    EXPECT_EQ(SchoolTools::StrToVector3("[1,2]"), Engine::Vec3(1, 2, 0));
    EXPECT_EQ(SchoolTools::RemoveComments("a//x\r\nb"), "a\nb");

    const auto relations = [](std::string_view text) {
        return std::ranges::count(SchoolTools::StrToRelation(text), true);
    };
    EXPECT_EQ(relations("Enemy|TeamFriend"), 3) << "and the unit itself";
    EXPECT_EQ(relations(""), 8);
    // Names are case-sensitive, and an unknown one sets no flag, not even the unit's own.
    EXPECT_EQ(relations("enemy"), 0);
}
