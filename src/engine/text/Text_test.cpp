/*
 * Checks text formatting, parsing, UTF-8 handling, splitting, regular expressions, encodings and
 * date patterns against literal results. Tables of inputs run through one loop where many cases
 * share a rule, and a failing row often prints its pattern or text. Conversions with an inverse
 * are also run there and back, as with Exact and To, Units and FromUnits, or Base64 and
 * FromBase64. The tests share no changing state, so their order doesn't matter.
 */
#include "engine/Error.h"
#include "engine/math/Vec.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"
#include "engine/time/Date.h"
#include <cmath>
#include <gmock/gmock.h>
#include <memory>

namespace Engine::Text {
using testing::ElementsAre;
// Glad jumps to 5, which leaves 3 as a value without a name. The format table uses it to show the
// fallback to the number.
DEFINE_ENUM(eMood, int, Calm, Glad = 5)

TEST(Format, NumbersInEveryForm) {
    // Rounding goes by the decimal digits, halves away from zero: the double 2.675 lies slightly
    // below that value, yet must give 2.68. A result that rounds to zero loses its minus, so -0.04
    // gives 0.0. Hexadecimal keeps the width of the type, so a 16-bit -1 is FFFF although Argument
    // widens it to 64 bits.
    const struct {
        std::string_view pattern;
        // Outlives the temporary it was made from: Error("no") is gone before the loop runs, so
        // its text must be kept inside the argument.
        Argument value;
        std::string_view expected;
    } cases[] = {
        {"{0:D3}", 7, "007"},
        {"{0:D3}", -7, "-007"},
        {"{0:X2}", std::uint8_t{10}, "0A"},
        {"{0:X2}", std::int16_t{-1}, "FFFF"},
        {"{0:F2}", 0.125f, "0.13"},
        {"{0:0.0}", 1e-7f, "0.0"},
        {"{0:f1}", -0.04, "0.0"},
        {"{0:F2}", 1e10, "10000000000.00"},
        {"{0:N0}", 1234567, "1,234,567"},
        {"{0:N2}", 999999.995, "1,000,000.00"},
        {"{0:N1}", -123.45, "-123.5"},
        {"{0:000}", 5, "005"},
        {"{0:#0.0}", 0.05f, "0.1"},
        {"{0:0.00}", 2.675, "2.68"},
        {"{0:0.##}", 0.5f, "0.5"},
        {"{0:0.##}", 3.0f, "3"},
        {"{0:0.####}", 0.00001, "0"},
        {"{0:0.#%}", 0.1234f, "12.3%"},
        {"{0:0%}", -0.995, "-100%"},
        {"{0:0.##s}", 1.239f, "1.24s"},
        {"{0:0.##}", "text", "text"},
        {"{0}", 1e7f, "1E+07"},
        {"{0}", 0.1f + 0.2f, "0.3"},
        {"{0}", 1234567.0f, "1234567"},
        {"{0}", 1e-5, "1E-05"},
        {"{0}", -INFINITY, "-Infinity"},
        {"{0:0.0}", std::nan(""), "NaN"},
        {"{0}", std::uint64_t(-1), "18446744073709551615"},
        {"{0}", true, "True"},
        {"{0}", eMood::Glad, "Glad"},
        {"{0:D2}", eMood::Glad, "05"},
        {"{0}", static_cast<eMood>(3), "3"},
        {"{0}", nullptr, ""},
        {"{0}", std::optional<int>(), ""},
        {"{0}", std::optional<int>(4), "4"},
        {"{0}", Error("no"), "Engine.Error: no"},
    };

    for (const auto& c : cases) EXPECT_EQ(FormatList(c.pattern, {&c.value, 1}), c.expected) << c.pattern;
}

TEST(Format, PlacesThatCannotBeFilledStay) {
    EXPECT_EQ(Format("{1} {0} {1}", "a", 2), "2 a 2");
    // Doubled braces stand for one brace. In the second group the outer pairs become braces and
    // the inner {0} is still filled.
    EXPECT_EQ(Format("{{0}} {{{0}}}", 1), "{0} {1}");
    // Covers an index past the arguments, lone and unclosed braces, a name, a negative index, an
    // unknown form and an index too large for an integer.
    for (const char* pattern :
         {"{2}", "a { b", "a } b", "{", "{0:D2", "{x}", "{-1}", "{0:Q}", "{99999999999999999999}"}) {
        EXPECT_EQ(Format(pattern, 1), pattern);
        EXPECT_EQ(TryFormat(pattern, 1), std::nullopt) << pattern;
    }
    // A million characters with 200,000 openings and no closing brace. Searching to the end again
    // from each opening would take about 10^11 steps, which shows as a test that hardly ends.
    std::string many;
    for (int i = 0; i < 200'000; ++i) many += "{0:x ";
    EXPECT_EQ(Format(many, 1), many) << "in no time";
    // Without values the argument array still holds the closing nullptr, but the span has length
    // 0, so {0} must not be filled from it.
    EXPECT_EQ(Format("a {0}"), "a {0}");
    EXPECT_EQ(TryFormat("a {0:D2}", 1), "a 01");
    const auto a = std::make_shared<Error>("a"), b = std::make_shared<Error>("b");
    EXPECT_NE(Of(a), Of(b));
}

TEST(Numbers, ReadBackAsTheyWereWritten) {
    EXPECT_EQ(Exact(100000.0f), "100000");
    EXPECT_EQ(Exact(0.1f), "0.1");
    EXPECT_EQ(Exact(-16777216.0f), "-16777216");
    EXPECT_EQ(Exact(1e-4), "0.0001");
    // Includes the smallest and the largest float, where a lost digit would change the value or
    // overflow.
    for (const float value : {1.4e-45f, 3.4028235e38f, 0.3f, 1.0f / 3, 1e20f, -7.25f, 123456.79f})
        EXPECT_EQ(To<float>(Exact(value)), value);

    EXPECT_EQ(To<int>(" 014 "), 14);
    EXPECT_EQ(To<std::int8_t>("-128"), -128);
    EXPECT_EQ(To<std::uint64_t>("+18446744073709551615"), std::uint64_t(-1));
    // Commas group thousands and the exponent applies afterwards: 1234.5 times 10 is 12345.
    EXPECT_EQ(To<float>("1,234.5e1"), 12345);
    EXPECT_EQ(To<float>(" -1,234,567 "), -1234567);
    // Too small for a float becomes 0, whereas the too large 1e99 below is refused.
    EXPECT_EQ(To<float>("1e-60"), 0);
    EXPECT_EQ(To<bool>("TRUE"), true);
    EXPECT_EQ(To<eMood>("Glad"), eMood::Glad);
    EXPECT_THROW(To<int>("x"), Error);
    // 128 and -129 are each one past the range of eight bits and must be refused, not wrapped.
    for (const char* text : {"", " ", "1 2", "128", "-129", "+-1", "1.0", "0x1", "--1"})
        EXPECT_EQ(Try<std::int8_t>(text), std::nullopt) << text;
    // A comma needs one to three digits before the first group, exactly three in each group, and
    // no place after the point. A lone leading 0 can't start a group either, so -0,125 isn't taken
    // for -125.
    for (const char* text : {"", "inf", "nan", "1e99", ",1", "1f", "0x1", ".", "1,5", "1,23", "1,2345", "1,234,5",
                             "1,,234", "1.5,000", "-0,125"})
        EXPECT_EQ(Try<float>(text), std::nullopt) << text;
    EXPECT_EQ(Try<std::uint32_t>("-1"), std::nullopt);
    EXPECT_EQ(Try<eMood>("glad"), std::nullopt);
}

TEST(Characters, AreUnitsOf16Bits) {
    // The first three characters and the z take one unit each, the emoji two, which makes 6.
    const std::string text = "a\u00e9\u4e2d\U0001F600z";
    EXPECT_EQ(Length(text), 6u);
    EXPECT_EQ(Cut(text, 1, 2), "\u00e9\u4e2d");
    // Index 4 is the second half of the emoji's surrogate pair. Half a pair has no UTF-8 form, so
    // it becomes U+FFFD.
    EXPECT_EQ(Cut(text, 4), "\uFFFDz");
    EXPECT_EQ(Cut(text, 9), "");
    EXPECT_EQ(FromUnits(Units(text)), text);
    // After the skipped mark, FF gives one replacement and the cut-off E4 B8 one for both bytes.
    // ED A0 80 would encode a surrogate, which UTF-8 forbids, so each of its bytes gives one.
    EXPECT_EQ(FromBytes("\xEF\xBB\xBF"
                        "a\xFF\xE4\xB8"
                        "b\xED\xA0\x80"),
              "a\uFFFD\uFFFDb\uFFFD\uFFFD\uFFFD");
    EXPECT_EQ(FromBytes("\xF4\x90\xC0\xAF"), "\uFFFD\uFFFD\uFFFD\uFFFD");
    // The sharp s stays, since its usual capital form is two letters.
    EXPECT_EQ(Upper("a\u00e9\u0436\uFF41\u00df\U0001F600"), "A\u00c9\u0416\uFF21\u00df\U0001F600");
    EXPECT_EQ(Lower("A\u0416\uFF21"), "a\u0436\uFF41");
    EXPECT_TRUE(EqualInAnyCase("Stra\u00c9e", "sTRA\u00e9E"));
    EXPECT_FALSE(EqualInAnyCase("ab", "abc"));
}

TEST(Pieces, SplitTrimReplace) {
    EXPECT_THAT(Split("a,,b", ","), ElementsAre("a", "", "b"));
    EXPECT_THAT(Split(",a,,b,", ",", Empty::Drop), ElementsAre("a", "b"));
    // Empty text is one empty piece when empties are kept, and no piece when they are dropped.
    EXPECT_THAT(Split("", ","), ElementsAre(""));
    EXPECT_THAT(Split("", ",", Empty::Drop), ElementsAre());
    EXPECT_THAT(Split("a<>b<>", "<>"), ElementsAre("a", "b", ""));
    // The wide comma is three bytes in UTF-8, so separators must be compared as characters, not
    // bytes.
    EXPECT_THAT(SplitAtAny("a;b\uFF0Cc", ";\uFF0C"), ElementsAre("a", "b", "c"));
    EXPECT_THAT(SplitAtAny(";;", ";", Empty::Drop), ElementsAre());
    EXPECT_EQ(Trim("\u3000 \ta b\u00a0\r\n"), "a b");
    EXPECT_EQ(Trim(" \u3000"), "");
    EXPECT_EQ(Replace("aXbX", "X", "--"), "a--b--");
    EXPECT_EQ(PadLeft("\u4e2d", 3, '0'), "00\u4e2d");
    EXPECT_EQ(Join(std::vector{1, 2, 3}, "|"), "1|2|3");
}

TEST(Regex, FindsSplitsAndTestsWholeTexts) {
    EXPECT_TRUE(Regex("[a-z]+\\d").MatchesWhole("ab1"));
    EXPECT_FALSE(Regex("[a-z]+\\d").MatchesWhole("ab1 "));
    EXPECT_FALSE(Regex("a.b").Occurs("a\nb"));
    EXPECT_THAT(Regex(".prefab", Regex::AnyCase).Split("a/b.PREFAB/c.prefab"), ElementsAre("a/b", "/c", ""));
    // The dot stops at a line break, so the greedy parts can't run from the first tag into the
    // second.
    const auto tags =
        Regex("\\<color\\s*=(.+)\\>.+\\<\\/color\\>").FindAll("<color=#ff0000>x</color>\n<color =b>y</color>");
    ASSERT_EQ(tags.size(), 2u);
    EXPECT_EQ(tags[0][1], "#ff0000");
    EXPECT_EQ(tags[1][1], "b");
    EXPECT_EQ(Regex("\\s+").Replace(" a  b", ""), "ab");
    // Empty before the first character, "x", and empty at the end. Stepping on by bytes after an
    // empty match would find more inside the three-byte character.
    EXPECT_EQ(Regex("x*").FindAll("\u4e2dx").size(), 3u);
    EXPECT_THROW(Regex("("), Error);
}

TEST(Encoding, BytesAsText) {
    const std::vector<std::uint8_t> bytes{0, 0xAB, 0xFF, 7};
    EXPECT_EQ(Hex(bytes), "00ABFF07");
    EXPECT_EQ(HexLower(bytes), "00abff07");
    EXPECT_EQ(FromHex("00aBFf07"), bytes);
    for (const auto& [plain, encoded] :
         {std::pair("", ""), {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}}) {
        EXPECT_EQ(Base64(BytesOf(plain)), encoded);
        EXPECT_EQ(FromBytes(FromBase64(encoded)), plain);
    }
    // Padding must be present, complete and at the very end.
    for (const char* text : {"Zg", "Zg=", "Z===", "Zg==Zg==", "Z!=="}) EXPECT_THROW(FromBase64(text), Error) << text;
    EXPECT_THROW(FromHex("0"), Error);
    EXPECT_THROW(FromHex("0g"), Error);
    EXPECT_EQ(EscapeAddress("http://a/b c?d=\u4e2d&e#f"), "http://a/b%20c?d=%E4%B8%AD&e#f");
}
} // namespace Engine::Text

namespace Engine::Text {
TEST(Dates, FollowTheirPattern) {
    const Date date(2024, 5, 6, 7, 8, 9, 50);
    EXPECT_EQ(FormatDate(date, "yyyy/MM/dd HH:mm:ss.fff x"), "2024/05/06 07:08:09.050 x");
    EXPECT_EQ(Format("{0} {1}", date, Vec3{540, 960, 0}), "2024-05-06 07:08:09 (540.0, 960.0, 0.0)");
    EXPECT_EQ(ReadDate("2024/05/06", "yyyy/MM/dd"), Date(2024, 5, 6));
    EXPECT_EQ(ReadDate(" 2024-05-06 07:08:09 "), Date(2024, 5, 6, 7, 8, 9));
    EXPECT_EQ(TryReadIsoDate(IsoDate(date)), date);
    EXPECT_THROW(ReadDate("2024/05/06"), Error);
    // 30 February fits the pattern but not the calendar. The others lack seconds, have a letter
    // left over, or lack leading zeros.
    for (const char* text :
         {"", "2024-02-30 00:00:00", "2024-05-06 07:08", "2024-05-06 07:08:09x", "2024-5-6 07:08:09"})
        EXPECT_EQ(TryReadDate(text), std::nullopt) << text;
}
} // namespace Engine::Text
