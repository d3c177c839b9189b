/*
 * Checks the binary format in both directions. The first test writes one value of each kind and
 * reads them back from memory and from a file, in the order of writing. The second feeds broken
 * data and checks that every failed read leaves the position at 0.
 */
#include "engine/io/ByteStream.h"
#include "engine/io/File.h"
#include <gmock/gmock.h>

namespace Engine {
TEST(ByteStream, ReadsWhatItWrote) {
    ByteStream stream;
    // Too large for 16 bits: 0x2345 is left, stored as 0x45, 0x23.
    int large = 0x12345;
    stream.Write<std::int16_t>(large);
    stream.Write<bool>(true);
    stream.Write<float>(1.5f);
    stream.WriteText(std::string(200, 'a') + "\u4e2d");
    // Four units, since the middle character counts as two, but 3 + 4 + 1 = 8 bytes.
    stream.WriteUnitsText("\u4e2d\U0001F600z");
    stream.Write<std::int64_t>(-5);
    EXPECT_THAT(stream.Bytes().subspan(0, 3), testing::ElementsAre(0x45, 0x23, 1));
    // The text starts behind 2 + 1 + 4 bytes and is 200 + 3 bytes long, so its length needs two
    // groups.
    EXPECT_EQ(stream.Bytes()[7], 203 & 0x7F | 0x80);

    stream.Seek(0);
    stream.Write<std::uint8_t>(0x46); // in the middle: the rest stays
    ByteReader reader(stream.Bytes());
    EXPECT_EQ(reader.Read<std::int16_t>(), 0x2346);
    EXPECT_TRUE(reader.Read<bool>());
    EXPECT_EQ(reader.Read<float>(), 1.5f);
    EXPECT_EQ(reader.ReadText(), std::string(200, 'a') + "\u4e2d");
    EXPECT_EQ(reader.ReadUnitsText(), "\u4e2d\U0001F600z");
    EXPECT_EQ(reader.Read<std::int64_t>(), -5);
    EXPECT_EQ(reader.Left(), 0u);

    const std::string path = Path::DataFolder() + "/bytes";
    File::Write(path, stream.Bytes());
    File::Stream file(path, File::Mode::Read);
    FileReader fromFile(file);
    fromFile.Seek(7);
    EXPECT_EQ(fromFile.ReadText(), std::string(200, 'a') + "\u4e2d");
    EXPECT_EQ(fromFile.ReadUnitsText(), "\u4e2d\U0001F600z");
    // Eight bytes are left. The failed read must not use them up, or the next line would fail.
    EXPECT_THROW(fromFile.ReadBytes(9), EndOfData);
    EXPECT_EQ(fromFile.Read<std::int64_t>(), -5);
}

TEST(ByteStream, AReadPastTheEndChangesNothing) {
    // Each row fails as a text, as a text in units and as a double, for which even the longest is
    // too short. The last row never ends its number, which is a plain Error and not EndOfData.
    const std::vector<std::vector<std::uint8_t>> broken = {
        {0xFF, 0xFF, 0xFF, 0xFF, 0x0F, 1}, // a text of 4 GB
        {5, 'a'},
        {0x80},
        {0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF},
    };
    for (const auto& bytes : broken) {
        ByteReader reader(bytes);
        EXPECT_THROW(reader.ReadText(), Error);
        EXPECT_EQ(reader.Position(), 0u);
        EXPECT_THROW(reader.ReadUnitsText(), EndOfData);
        EXPECT_THROW(reader.Read<double>(), EndOfData);
        EXPECT_EQ(reader.Position(), 0u);
    }
    // One unit is announced and two bytes are left, so the first check passes. The character wants
    // three bytes and fails inside the loop.
    const std::uint8_t cutCharacter[] = {1, 0, 0, 0, 0xE4, 0xB8};
    ByteReader reader(cutCharacter);
    EXPECT_THROW(reader.ReadUnitsText(), EndOfData);
    EXPECT_EQ(reader.Position(), 0u);
    EXPECT_THROW(ByteReader(cutCharacter, 7), EndOfData);
}
} // namespace Engine
