/*
 * Checks the parser cell by cell and then the way back from value to text. As logs a cell that
 * doesn't fit, so a test that reads one that way announces the message with ExpectError; Fits
 * calls Convert directly and leaves the log alone. The last test sends values both ways and needs
 * the two directions to agree.
 */
#include "engine/Error.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "game/config/records/TextMap.h"
#include "game/config/records/Types.h"
#include "game/config/tables/Parser.h"
#include "game/config/tables/ParserToString.h"
#include "testing/Log.h"
#include <gmock/gmock.h>

using namespace Game;
using testing::ElementsAre;
using testing::IsEmpty;
template <class T>
using List = std::vector<T>;

namespace {
template <class T>
bool Fits(std::string_view cell) {
    T value{};
    return Parser::Convert(cell, Engine::TypeOf<T>(), &value);
}

TEST(Parser, Numbers) {
    Testing::ExpectError("As Error: int - 12x");
    EXPECT_EQ(Parser::As<int>(" 12 "), 12);
    EXPECT_EQ(Parser::As<int>("-7"), -7);
    EXPECT_EQ(Parser::As<float>("1e-3"), 0.001f);
    // The comma groups digits here, in a single number; in a list the same comma would separate
    // two.
    EXPECT_EQ(Parser::As<float>("1,234.5"), 1234.5f);
    EXPECT_EQ(Parser::As<emWeaponType>("2"), emWeaponType::BQ);
    // The number of an enumeration isn't checked against its members.
    EXPECT_EQ(Parser::As<emWeaponType>("77"), emWeaponType(77));
    // A fraction is no int even when it is whole, and 99999999999 is beyond the 2147483647 that
    // fits.
    for (const char* text : {"12.0", "abc", "12x", "99999999999", "1 2"}) EXPECT_FALSE(Fits<int>(text)) << text;
    EXPECT_FALSE(Fits<std::uint32_t>("-1"));
    EXPECT_FALSE(Fits<emWeaponType>("BQ"));
    EXPECT_TRUE(Fits<int>(""));
    EXPECT_EQ(Parser::As<int>("12x"), 0);
}

TEST(Parser, OnlyZeroAndFalseAreFalse) {
    // The comparison is exact apart from case, so the space in " 0" below is enough to make it
    // true.
    for (const char* text : {"", "0", "false", "False", "FALSE"}) EXPECT_FALSE(Parser::As<bool>(text)) << text;
    for (const char* text : {"1", "true", "no", " 0", "2"}) EXPECT_TRUE(Parser::As<bool>(text)) << text;
}

TEST(Parser, Lists) {
    Testing::ExpectError("As Error: int[] - 1,x,3");
    // Spaces around numbers, doubled or trailing commas and a missing bracket make no difference.
    for (const char* text : {"1,2,3", "[1,2,3]", " 1 , 2 , 3 ", "1-2-3", "1,,2,3,", "[1,2,3"})
        EXPECT_THAT(Parser::As<List<int>>(text), ElementsAre(1, 2, 3)) << text;
    // A leading minus is a sign only if the whole cell is one number; otherwise it separates.
    // IntList keeps the sign in both cases.
    EXPECT_THAT(Parser::As<List<int>>("-5"), ElementsAre(-5));
    EXPECT_THAT(Parser::As<List<int>>("-5,3"), ElementsAre(5, 3));
    EXPECT_THAT(Parser::As<IntList>("-5,3"), ElementsAre(-5, 3));
    EXPECT_THAT(Parser::As<List<int>>("1,x,3"), IsEmpty()); // no partial lists
    EXPECT_THAT(Parser::As<List<float>>("[1.5,0,-2]"), ElementsAre(1.5f, 0, -2));
    EXPECT_THAT(Parser::As<List<std::string>>("a| b||c"), ElementsAre("a", " b", "c"));
    // The empty row is dropped for int but kept for float in the next line.
    EXPECT_THAT(Parser::As<List<List<int>>>("[1,2];[];[3]"), ElementsAre(ElementsAre(1, 2), ElementsAre(3)));
    EXPECT_THAT(Parser::As<List<List<float>>>("1,2;[];3"), ElementsAre(ElementsAre(1, 2), IsEmpty(), ElementsAre(3)));
    EXPECT_THAT(Parser::As<List<List<std::string>>>("a, b;c"), ElementsAre(ElementsAre("a", " b"), ElementsAre("c")));
}

TEST(Parser, VectorsAndColours) {
    Testing::ExpectError("As Error: Vector3 - 1,2");
    EXPECT_EQ(Parser::As<Engine::Vec2>("[1.5,2]"), (Engine::Vec2{1.5f, 2}));
    // The fourth number is read and left out, while a missing third one fails the cell.
    EXPECT_EQ(Parser::As<Engine::Vec3>("1,2,3,4"), (Engine::Vec3{1, 2, 3}));
    EXPECT_EQ(Parser::As<Engine::Vec3>("1,2"), Engine::Vec3()); // nothing half read
    // Parts are divided by 255 without a limit, so 510 gives 2; the opacity left out becomes 1.
    EXPECT_EQ(Parser::As<Engine::Color>("[255,510,0]"), (Engine::Color{1, 2, 0, 1}));
    EXPECT_FALSE(Fits<Engine::Color>("255;0;0"));
    EXPECT_FALSE(Fits<Engine::Color>("1.5,0,0"));
}

TEST(Parser, Maps) {
    // One entry for each form: a single value, a list in braces, a key alone, and a value with a
    // second colon, whose end is lost.
    const auto map = Parser::As<TextMap>("{a:1;b:{x,y};c;d:1:2}");
    ASSERT_EQ(map.size(), 4u);
    EXPECT_THAT(map.at("a"), ElementsAre("1"));
    EXPECT_THAT(map.at("b"), ElementsAre("x", "y"));
    EXPECT_THAT(map.at("c"), ElementsAre("0"));
    EXPECT_THAT(map.at("d"), ElementsAre("1"));
    // A key given twice, a value that is a lone brace once the outer characters are off, and a
    // text too short to have both outer characters.
    for (const char* text : {"{a:1;a:2}", "{a:{}", "{"}) EXPECT_FALSE(Fits<TextMap>(text)) << text;
}

TEST(ParserToString, ReadsBack) {
    // The second check reads the expected cell, not the one just written, so a mistake in one
    // direction can't hide in the other.
    const auto same = [](const auto& value, std::string_view cell) {
        EXPECT_EQ(ParserToString::As(value), cell);
        EXPECT_EQ(Parser::As<std::decay_t<decltype(value)>>(cell), value);
    };
    same(true, "1");
    same(-12, "-12");
    same(~std::uint64_t(0), "18446744073709551615");
    same(0.5f, "0.5");
    same(emMonsterType::Boss, "100");
    same(List<int>{1, 2, 3}, "[1,2,3]");
    same(List<float>{1.5f, -2}, "[1.5,-2]");
    same(List<std::string>{"a", "b"}, "a|b");
    same(Engine::Vec3{1, 2.5f, -3}, "[1,2.5,-3]");
    same(Engine::Color{1, 1, 1, 1}, "[255,255,255,255]");
    // Checked one way only, since the colour reader takes whole numbers and 127.5 isn't one.
    EXPECT_EQ(ParserToString::As(Engine::Color{0, 0, 0, 0.5f}), "[0,0,0,127.5]");
    EXPECT_THROW(ParserToString::As(TextMap()), Engine::Error);
    // Thrown because of the element type, although the list is empty.
    EXPECT_THROW(ParserToString::As(List<List<int>>()), Engine::Error);
}
} // namespace
