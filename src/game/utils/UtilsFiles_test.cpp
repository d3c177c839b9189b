/*
 * Checks file writing, JSON and binary round trips, checksums and the limits on script calls
 * against real files in a folder under the data folder. The fixture creates that folder before
 * each test, and the tests reuse one file name, so each step overwrites what the previous one
 * left. Failures that get logged are announced with ExpectError before the call that causes them.
 */
#include "engine/io/File.h"
#include "engine/reflect/Call.h"
#include "engine/reflect/Register.h"
#include "game/utils/Utils.h"
#include "testing/Log.h"
#include <gtest/gtest.h>

using namespace Engine;
using Game::Utils;

// Has a number, a text and a list to carry through both formats. The defaulted comparison lets a
// round trip be checked with one EXPECT_EQ.
struct SampleRecord {
    int number = 0;
    std::string text;
    std::vector<int> list;
    bool operator==(const SampleRecord&) const = default;
    DESCRIBE(SampleRecord, (), number, text, list)
};

// Serves only as the wrong type to read a SampleRecord's bytes as.
struct OtherRecord {
    DESCRIBE(OtherRecord, ())
};
REGISTER(SampleRecord, OtherRecord)

class UtilsFiles : public testing::Test {
  protected:
    // The order matters: file is initialized from folder, which therefore has to be declared
    // first.
    const std::string folder = Path::DataFolder() + "/files.d/", file = folder + "a.txt";
    const Bytes bytes{1, 2, 3, 4, 5};

    void SetUp() override { Folder::Create(folder); }

    // "untouched" is 9 bytes and the sample only 5, so a result of 9 shows that nothing was
    // written.
    std::size_t SizeAfter(int size, int begin) {
        File::Write(file, "untouched");
        Utils::SaveFile(file, bytes, size, begin);
        return static_cast<std::size_t>(Utils::GetFileSize(file));
    }
};

TEST_F(UtilsFiles, WritesLinesPartsAndBlocks) {
    Testing::ExpectError("can't make folder");
    EXPECT_TRUE(Utils::SaveFile(folder + "new/lines.txt", {"a", "ü"}));
    EXPECT_EQ(File::ReadText(folder + "new/lines.txt"), "a\nü\n");
    // lines.txt is a file, so no folder of that name can be made. The next line checks that the
    // failed attempt left its content alone.
    EXPECT_FALSE(Utils::SaveFile(folder + "new/lines.txt/b.txt", {"a"})) << "a file stands in the way";
    EXPECT_EQ(File::ReadText(folder + "new/lines.txt"), "a\nü\n");

    EXPECT_EQ(SizeAfter(0, 0), 5u);
    EXPECT_EQ(SizeAfter(9, 0), 5u);
    EXPECT_EQ(SizeAfter(2, 0), 2u);
    EXPECT_EQ(SizeAfter(0, 2), 3u);
    EXPECT_EQ(SizeAfter(2, 5), 9u) << "nothing is there";
    // Asks for 4 bytes from index 2 where only 3 are left.
    EXPECT_EQ(SizeAfter(4, 2), 3u);
    EXPECT_EQ(File::ReadBytes(file), (Bytes{3, 4, 5}));
    // With one size for two blocks, the first is cut to 2 bytes and the second goes in whole.
    Utils::SaveFile(file, {bytes, bytes}, {2});
    EXPECT_EQ(File::ReadBytes(file), (Bytes{1, 2, 1, 2, 3, 4, 5}));
}

TEST_F(UtilsFiles, MakesTheFolderOfAFile) {
    // The parent "files.d" has a point in its name, but only the last name, "y", decides.
    Utils::CreateDirectory(folder + "x/y");
    Utils::CreateDirectory(folder + "z/b.txt");
    EXPECT_TRUE(Folder::Exists(folder + "x/y")) << "a point in a parent's name makes no file of it";
    EXPECT_TRUE(Folder::Exists(folder + "z"));
    EXPECT_FALSE(Folder::Exists(folder + "z/b.txt"));
    Utils::SaveDebugFile("d.txt", "x");
    Utils::SaveDebugFile("../d.txt", "x");
    EXPECT_EQ(Utils::LoadDebugFile("d.txt"), "x");
    EXPECT_EQ(Utils::LoadDebugFile("../files.d/a.txt"), "");
    EXPECT_FALSE(File::Exists(Path::DataFolder() + "/d.txt"));
}

TEST_F(UtilsFiles, KeepsRecords) {
    // "[1" ends after two characters, so the parser stops at column 3.
    Testing::ExpectError("line 1, column 3");
    Testing::ExpectError("can not load file");
    const SampleRecord record{5, "five", {1, 2}};
    Utils::SaveObject(file, record);
    EXPECT_EQ(*Utils::LoadObject<SampleRecord>(file), record);
    using Members = OrderedMap<std::string, Value>;
    EXPECT_EQ(Utils::ReadJson(file).As<Members>().at("number"), 5);
    // A record with nothing but defaults writes no "number" at all.
    Utils::SaveObject(file, std::make_shared<SampleRecord>());
    EXPECT_EQ(File::ReadText(file).find("number"), std::string::npos);
    File::Write(file, "[1");
    // The same broken text gives an empty result here and from ReadJson, but an exception from
    // LoadObject.
    EXPECT_FALSE(Utils::LoadJsonDirect<SampleRecord>(file));
    EXPECT_THROW(Utils::LoadObject<SampleRecord>(file), Json::Error);
    EXPECT_FALSE(Utils::ReadJson(file));
    EXPECT_FALSE(Utils::LoadObject<SampleRecord>(folder + "none"));

    // Longer than the record's bytes, so leftovers of the old content would show in the size.
    File::Write(file, std::string(500, 'x'));
    Utils::Serialize(record, file);
    EXPECT_LT(Utils::GetFileSize(file), 500);
    EXPECT_EQ(*Utils::DeSerialize<SampleRecord>(file), record);
    EXPECT_THROW(Utils::DeSerialize<OtherRecord>(file), Error);
}

TEST_F(UtilsFiles, Sums) {
    const auto digits = Text::BytesOf("123456789");
    EXPECT_EQ(Utils::CalcCRC32(digits, 9, 0, 0), 0xCBF43926u);
    EXPECT_EQ(Utils::CalcCRC32(digits, 9, 4, Utils::CalcCRC32(digits, 4, 0, 0)), 0xCBF43926u);
    EXPECT_EQ(Utils::CalcCRC32({}, 0, 0, 5), 0u);
    EXPECT_EQ(Utils::CalcCRC32(digits, 9, 9, 5), 5u);
    EXPECT_THROW(Utils::CalcCRC32(digits, 10, 0, 0), Error);
    EXPECT_EQ(Utils::CalcStringCRC32("123456789"), 0xCBF43926u);
    EXPECT_EQ(Utils::CalcStringCRC32("Ł"), Utils::CalcStringCRC32("A")) << "only the low byte of U+0141 counts";
    EXPECT_EQ(Utils::CalcMD5(Text::BytesOf("abc")), "900150983CD24FB0D6963F7D28E17F72");
}

TEST_F(UtilsFiles, ScriptsStayInTheDataFolder) {
    // Without a slash this is a neighbour of the data folder whose path starts with the folder's
    // own: for "/data" it is "/datax.txt". Comparing prefixes alone would take it for an inside
    // path.
    const std::string outside = Path::DataFolder() + "x.txt";
    File::Write(outside, "x");
    File::Write(file, "x");
    // The check under test belongs to the reflected call, so the method is looked up by name and
    // run through Invoke.
    const Method& remove = *TypeOf<Utils>().FindMethod("DeleteFile");
    // The second path starts inside the folder and climbs two levels to the same outside file.
    for (const std::string& path : {outside, folder + "../../" + Path::NameOf(outside)}) {
        const Value argument = path;
        EXPECT_THROW(Invoke(remove, nullptr, {&argument, 1}), Error);
    }
    EXPECT_TRUE(File::Exists(outside));
    // The counterpart: a path inside the data folder goes through, so the refusals above are not
    // due to the call itself.
    const Value argument = file;
    Invoke(remove, nullptr, {&argument, 1});
    EXPECT_FALSE(File::Exists(file));
    File::Delete(outside);
}
