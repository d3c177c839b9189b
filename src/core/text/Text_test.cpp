/*
 * Checks the splitting of texts, the reading of numbers from bytes and the parsing of settings,
 * mostly on odd input: repeated or missing separators, reads past the end, and broken lines.
 */
#include "core/text/IniFile.h"
#include "core/text/Lstring.h"
#include "core/text/Reader.h"
#include "testing/Log.h"
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using Texts = std::vector<std::string>;

TEST(Lstring, SplitsAtOneCharacter) {
    struct {
        std::string_view source;
        Texts all, full;
    } const cases[] = {
        {"a\t\tb", {"a", "", "b"}, {"a", "b"}},           {"\ta\t", {"", "a"}, {"a"}}, {"\t", {""}, {}}, {"", {}, {}},
        {" x\r\ty\r\t ", {"x", "y\r", ""}, {"x", "y\r"}},
    };

    // More texts than any case yields, so leftovers would show if the list weren't shortened.
    Texts pieces{"old", "texts", "that", "stood", "here"};
    for (auto& [source, all, full] : cases) {
        Lstring::StrSplitByChar(source, '\t', pieces, false);
        EXPECT_EQ(pieces, all) << source;
        Lstring::StrSplitByChar(source, '\t', pieces, true);
        EXPECT_EQ(pieces, full) << source;
    }
}

TEST(Lstring, SplitsAtOthers) {
    Texts pieces;
    // The empty pieces around "][" are left out, and " 2" loses its blank.
    Lstring::StrSplitByCharList("[1, 2][5", ",[]", pieces);
    EXPECT_THAT(pieces, ElementsAre("1", "2", "5"));
    Lstring::StrSplitByCharList("1,2", "", pieces);
    EXPECT_THAT(pieces, IsEmpty());
    pieces = {"here"};
    // This split keeps "here" and adds to it; the blank piece and the empty last one are dropped.
    Lstring::StrSplitNonAlloc("a:: ::b::", "::", pieces);
    EXPECT_THAT(pieces, ElementsAre("here", "a", "b"));
    EXPECT_THAT(Lstring::KMP("aXaXaaXa", "XaX"), ElementsAre(1));
    EXPECT_THAT(Lstring::KMP("abab", "ab"), ElementsAre(0, 2));
}

TEST(Reader, StopsAtTheEnd) {
    Testing::ExpectError("bytes at");
    const std::uint8_t bytes[] = {1, 2, 0xff, 0xff, 0xff, 0x7f, 0xfe, 0xff};
    Game::Reader reader(bytes);
    // The low byte comes first: 1 + 2 * 256 = 513.
    EXPECT_EQ(reader.ReadShort(), 513);
    EXPECT_EQ(reader.ReadInt32(), 2147483647);
    // Four bytes from 6 would end at 10 of 8. The failed read leaves Index at 6, so the last two
    // bytes can still be read as a short.
    EXPECT_EQ(reader.ReadUInt32(), 0u);
    EXPECT_EQ(reader.Index, 6);
    EXPECT_EQ(reader.ReadShort(), -2);
    EXPECT_FALSE(reader.ReadBool());
}

TEST(IniFile, ReadsSectionsAndKeys) {
    // "early" stands above any section, and the second "[Values]" throws "lost" away. "no", "=e"
    // and "f=" lack a value, while "; x" is a key like others.
    const IniFile file("early = 1\r\n[Values]\rlost = 1\n\n\n[ Other]\n a = 1 \n; x = 2\nb==c=d\nno\n=e\nf=\na = 3\n"
                       "[Values]\nkept = 中文\n[\n[abc\nx = 1");
    EXPECT_THAT(file.GetKeys(" Other"), ElementsAre("a", "; x", "b"));
    // The second "a" replaces the value but keeps the first one's place.
    EXPECT_THAT(file.GetValues(" Other"), ElementsAre("3", "2", "c=d"));
    EXPECT_THAT(file.GetKeys("Values"), ElementsAre("kept"));
    EXPECT_EQ(file.GetString("Values", "kept"), "中文");
    EXPECT_EQ(file.GetString("Values", "Kept", "none"), "none");
    EXPECT_EQ(file.GetString("ab", "x"), "1"); // the last character goes, whatever it is
    EXPECT_THAT(file.GetKeys("missing"), IsEmpty());
}
