/*
 * Checks the byte layout of the encoding, a round trip through writer and reader, and how the
 * reader behaves at the ends of its data.
 */
#include "engine/Error.h"
#include "game/online/link/MemStream.h"
#include "testing/Log.h"
#include <gmock/gmock.h>

using namespace Online;

namespace {
std::vector<std::uint8_t> BytesOf(const MemWrite& writer) {
    return {writer.GetBuffer().begin(), writer.GetBuffer().end()};
}

TEST(MemStream, WritesLittleEndianWithoutTags) {
    MemWrite writer;
    writer.WriteUShort(0);
    writer.WriteInt(-2);
    writer.WriteFloat(1);
    writer.WriteString("ab");
    // Replaces the two zeros written first; the low byte, 2, comes out in front.
    writer.InsertUShort(0, 0x0102);
    EXPECT_THAT(BytesOf(writer), testing::ElementsAre(2, 1, 0xFE, 0xFF, 0xFF, 0xFF, 0, 0, 0x80, 0x3F, 2, 'a', 'b'));
    // 13 bytes are written, and an int at 10 would end at 14.
    EXPECT_THROW(writer.InsertInt(10, 0), Engine::Error);
}

TEST(MemStream, ReadsWhatWasWritten) {
    const std::string text(300, 'x'); // its length takes two bytes
    MemWrite writer;
    writer.WriteBool(true);
    writer.WriteVec3({1, 2, 3});
    writer.WriteString(text);
    EXPECT_EQ(writer.GetSize(), 1 + 12 + 2 + 300);

    MemReader reader(writer.GetBuffer());
    EXPECT_TRUE(reader.ReadBool());
    EXPECT_EQ(reader.ReadVec3(), (Engine::Vec3{1, 2, 3}));
    EXPECT_EQ(reader.ReadString(), text);
}

TEST(MemStream, StaysWithinItsBytes) {
    // Too short for an int, and as a string it announces 9 bytes where 1 is left.
    const std::uint8_t bytes[] = {9, 'a'};
    MemReader reader(bytes);
    EXPECT_EQ(reader.ReadInt(), 0);
    reader.SeekCurrent(-1);
    reader.SeekCurrent(3);
    // One for the read, one for the move before the start and one for the move past the end.
    EXPECT_THAT(Testing::TakeErrors(), testing::SizeIs(3));
    EXPECT_EQ(reader.GetPosition(), 0);
    EXPECT_THROW(reader.ReadString(), Engine::Error);
}
} // namespace
