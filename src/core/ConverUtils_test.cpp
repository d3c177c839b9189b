/*
 * Pins down how texts become typed values, what happens to texts that don't fit, how records are
 * filled by field name, how numbers travel as whole ones and how a value follows from a level. The
 * local enumeration and record give the reflected conversions something to aim at. Expected errors
 * are announced before the calls that cause them, and a listener collects the lines to compare.
 * The last test covers the rounding of SVector2 cells.
 */
#include "core/ConverUtils.h"
#include "core/SVector2.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "testing/Log.h"
#include <gmock/gmock.h>

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
DEFINE_ENUM(eColour, int, Red, Green = 5)

struct Parameters {
    std::string name;
    int count = 0;
    std::vector<int> ids;
    eColour colour = eColour::Red;
    Vec3 place;
    // SetFields finds fields by the names listed here; one left out would be skipped like an
    // unknown name.
    DESCRIBE(Parameters, (), name, count, ids, colour, place)
};
REGISTER(Parameters)
} // namespace

TEST(ConverUtils, ReadsTextsByTheirTargetType) {
    using U = ConverUtils;
    // An unfit text is a plain false here, not an empty result: an empty optional would not equal
    // false.
    for (auto [text, value] : {std::pair("1", true), {"tRuE", true}, {"yes", false}, {"2", false}, {"", false}})
        EXPECT_EQ(U::As<bool>(text), value) << text;
    EXPECT_EQ(U::As<int>(" 7 "), 7);
    // A negative text gives 0 instead of wrapping around to 4294967295.
    EXPECT_EQ(U::As<std::uint32_t>("-1"), 0u);
    // The largest 64-bit number, which neither a signed integer nor a double could carry exactly.
    EXPECT_EQ(U::As<std::uint64_t>("18446744073709551615"), 18446744073709551615u);
    EXPECT_EQ(U::As<float>("x"), 0);
    EXPECT_EQ(U::As<eColour>("Green"), eColour::Green);
    // Empty and unreadable pieces become 0 and keep their place, so the pieces after them don't
    // shift.
    EXPECT_THAT(U::Str2IntArray("[1,,x]"), ElementsAre(1, 0, 0));
    EXPECT_FALSE(U::As<std::vector<int>>("[]"));
    // The empty piece between the semicolons stays as an empty row, which keeps the row numbers.
    EXPECT_THAT(U::Str2IntArray2D("1,2;;3"), ElementsAre(ElementsAre(1, 2), IsEmpty(), ElementsAre(3)));
    EXPECT_THAT(U::Str2FloatArray2("[1,2];[3]"), ElementsAre(ElementsAre(1, 2), ElementsAre(3)));
    EXPECT_TRUE(U::As<std::vector<std::vector<float>>>(";;")) << "an empty list, unlike nothing";
    EXPECT_FALSE(U::As<std::vector<std::vector<float>>>(""));
    EXPECT_EQ(U::Str2Vector3("1,2,3"), (Vec3{1, 2, 3}));
    EXPECT_EQ(U::Str2Vector3("1,2"), Vec3{});
    // The length of 2 survives, so the reader doesn't normalize.
    EXPECT_EQ(U::Str2Quaternion("0,0,0,2"), (Rotation{0, 0, 0, 2}));
    EXPECT_THAT(U::Str2StrArr("a||b"), ElementsAre("a", "", "b"));
    // A separator is added only once there is text: "" leaves nothing, then come "a", "a," and
    // "a,,b".
    EXPECT_EQ(U::Arr2Str(std::vector<std::string>{"", "a", "", "b"}, ','), "a,,b");
    EXPECT_EQ(U::ArrToStr(std::vector{1, 2, 3}), "1,2,3");
}

TEST(ConverUtils, LogsWhatDoesNotFit) {
    Testing::ExpectError("ConverFieldValue error");
    std::vector<std::string> log;
    Log::Listener listener([&](std::string_view text, std::string_view, Log::Kind) { log.emplace_back(text); });
    // Unlike whole numbers, floats don't turn an empty piece into 0: the whole list is given up.
    EXPECT_FALSE(ConverUtils::As<std::vector<float>>("1,,2"));
    EXPECT_FALSE(ConverUtils::As<eColour>("Blue"));
    // An empty text leaves nothing of its own to look for, so the third log line is recognized by
    // the type's name.
    EXPECT_FALSE(ConverUtils::As<eColour>(""));
    EXPECT_FALSE(ConverUtils::As<std::int64_t>("1")); // not one of its types, which isn't worth a word
    EXPECT_THAT(log, ElementsAre(HasSubstr("1,,2"), HasSubstr("Blue"), HasSubstr("eColour")));
}

TEST(ConverUtils, FillsRecordsByName) {
    Testing::ExpectError("[eColour,Nonsense]");
    // Names and data pair up by position. "Nonsense" doesn't convert, so colour keeps its default,
    // and the empty name ends the list before "late" can reach name.
    const auto record = ConverUtils::ReflectionObject<Parameters>(
        {"count", "unknown", "ids", "colour", "place", "", "name"}, {"3", "x", "1,2", "Nonsense", "1,2,3", "", "late"});
    EXPECT_EQ(record->count, 3);
    EXPECT_THAT(record->ids, ElementsAre(1, 2));
    EXPECT_EQ(record->colour, eColour::Red);
    EXPECT_EQ(record->place, (Vec3{1, 2, 3}));
    EXPECT_EQ(record->name, "");
}

TEST(ConverUtils, SyncValues) {
    using U = ConverUtils;
    // 2.3456 becomes 2345.6 and is rounded down to 2345. 0.99999994 comes within a thousandth of
    // 1000 and counts as 1000, while 999.9 is too far off and gives 999.
    for (auto [value, whole] : {std::pair(1.0f, 1000),
                                {0.99999994f, 1000},
                                {0.9999f, 999},
                                {-0.0001f, -1},
                                {2.3456f, 2345},
                                {1e30f, 2147483647},
                                {-1e30f, -2147483647 - 1},
                                {NAN, 0}})
        EXPECT_EQ(U::Float2SynVal(value), whole) << value;
    EXPECT_EQ(U::Float2SynHiVal(3000), 2147483647);
    // 0.001f is slightly more than a thousandth, so the product lands one float step above 1.5.
    EXPECT_EQ(U::SynVal2Float(1500), 1.5000001f);
    EXPECT_EQ(U::Ceil2Int(3.0001f), 3);
    EXPECT_EQ(U::Ceil2Int(3.002f), 4);
}

TEST(ConverUtils, ValuesByLevel) {
    const std::vector<int> table{1, 100, 10, 1000};

    // Level 5 lies 4/9 of the way from (1, 100) to (10, 1000): 100 + 900 * 4 / 9 = 500. Level 20
    // goes on at 100 a level. A single pair grows in proportion, 100 * 3 = 300, unless its level
    // is 0, which allows no division.
    struct {
        std::vector<int> table;
        int level, value;
    } const cases[] = {
        {table, 5, 500}, {table, 10, 1000},  {table, 20, 2000}, {table, 0, 0},          {{1, 100}, 3, 300}, {{7}, 9, 7},
        {{}, 1, 0},      {{1, 5, 9}, 4, 20}, {{0, 50}, 3, 50},  {{2, 10, 2, 30}, 5, 30}}; // equal levels

    for (auto& [values, level, value] : cases) EXPECT_EQ(ConverUtils::ArrValue2IntbyLevel(values, level), value);
}

TEST(SVector2, LandsOnTheCell) {
    using Game::SVector2;
    // A coordinate just short of a cell still reaches it: 2.995 gives 3, but 2.98 gives 2.
    EXPECT_EQ(SVector2(2.995f, -1.995f), SVector2(3, -2));
    EXPECT_EQ(SVector2(Vec2{2.98f, 0.5f}), SVector2(2, 0));
    EXPECT_EQ(2 * SVector2(3, 4) - SVector2::one, SVector2(5, 7));
    EXPECT_EQ(Text::Format("{0}", SVector2(3, 4)), "x:3 y:4");
}
