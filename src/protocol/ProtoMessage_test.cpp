/*
 * Tests how messages declared with the field macros are read, printed, measured and written, and
 * how NumberList stores numbers. The small types in `wire` cover required, optional, repeated,
 * nested and secret fields. Read reports one of three outcomes and keeps what it decoded before a
 * failure, so ToText serves to inspect partial results. Nested messages are held by shared
 * pointers, which lets a test change or keep an element independently of the message it was put in
 * or read from.
 */
#include "protocol/ProtoLayout.h"
#include "protocol/ProtoMessage.h"
#include <gtest/gtest.h>

namespace wire {
// The required `x` is what makes FieldMissing reachable, both for a Point alone and for a Path
// that contains one.
struct Point : ProtoMessage {
    MESSAGE(Point)
    REQUIRED(1, int32, x)
    OPTIONAL(2, bool, seen)
};

// Field 20 is here for its tag: 20 * 8 = 160 no longer fits in seven bits, so it takes two bytes,
// 0xA0 and 1.
struct Path : ProtoMessage {
    MESSAGE(Path)
    OPTIONAL(1, string, name)
    REPEATED(2, Point, points)
    REPEATED(3, uint32, marks)
    OPTIONAL(4, Point, start)
    OPTIONAL(5, string, key, Secret)
    OPTIONAL(20, int32, last)
};

struct Atlas : ProtoMessage {
    MESSAGE(Atlas)
    REPEATED(1, Path, paths)
    REPEATED(2, string, names)
};

struct Empty : ProtoMessage {
    MESSAGE(Empty)
};
} // namespace wire
DEFINE_MESSAGES(wire, Point, Path, Atlas, Empty)

namespace {
using wire::Path;
using wire::Point;
using Bytes = std::vector<std::uint8_t>;
constexpr auto Complete = ProtoMessage::eReading::Complete;
constexpr auto FieldMissing = ProtoMessage::eReading::FieldMissing;
constexpr auto Broken = ProtoMessage::eReading::Broken;

TEST(ProtoMessage, TellsHowFarItCouldRead) {
    const struct {
        const char* what;
        Bytes bytes;
        ProtoMessage::eReading reading;
        // An unset single field prints only its name and a colon, without a line break. A repeated
        // field ends its line even when empty, and each number in it is followed by a space.
        const char* text;
    } cases[] = {
        {"nothing", {}, Complete, "name: points: \nmarks: \nstart: key: last: "},
        {"empty text and message are there",
         {0x0A, 0, 0x22, 0},
         Complete,
         "name: \npoints: \nmarks: \nstart: x: seen: key: last: "},
        {"the last of two counts",
         {0x0A, 1, 'a', 0x0A, 1, 'b'},
         Complete,
         "name: b\npoints: \nmarks: \nstart: key: last: "},
        {"only 1 is true",
         {0x22, 4, 8, 1, 0x10, 2},
         Complete,
         "name: points: \nmarks: \nstart: x: 1\nseen: False\nkey: last: "},
        {"packed numbers and other wire types are skipped",
         {0x1A, 2, 5, 6, 0x08, 9, 0x18, 7},
         Complete,
         "name: points: \nmarks: 7 \nstart: key: last: "},
        {"unknown fields of all four types",
         {0x78, 0x80, 1, 0x79, 1, 2, 3, 4, 5, 6, 7, 8, 0x7A, 1, 0, 0x7D, 1, 2, 3, 4},
         Complete,
         "name: points: \nmarks: \nstart: key: last: "},
        {"field 0", {0, 7, 0x18, 7}, Complete, "name: points: \nmarks: 7 \nstart: key: last: "},
        {"ten bytes without an end are 0",
         {0x18, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255},
         Complete,
         "name: points: \nmarks: 0 \nstart: key: last: "},
        {"bad UTF-8",
         {0x0A, 5, 'a', 0xC3, 'b', 0xFF, 'c'},
         Complete,
         "name: a\xEF\xBF\xBD"
         "b\xEF\xBF\xBD"
         "c\npoints: \nmarks: \nstart: key: last: "},
        {"what follows a message that lacks a field is still read",
         {0x12, 2, 0x10, 1, 0x12, 2, 8, 1, 0x18, 7},
         FieldMissing,
         "name: points: x: seen: True\nx: 1\nseen: \nmarks: 7 \nstart: key: last: "},
        {"a text beyond the end",
         {0x18, 7, 0x0A, 3, 'a', 'b'},
         Broken,
         "name: points: \nmarks: 7 \nstart: key: last: "},
        {"an inner message beyond the end", {0x22, 3, 8, 1}, Broken, "name: points: \nmarks: \nstart: key: last: "},
        {"a number beyond the end of an inner message",
         {0x22, 2, 8, 0x80, 0x18, 7},
         Broken,
         "name: points: \nmarks: \nstart: x: seen: key: last: "},
        {"an element beyond the end",
         {0x12, 2, 8, 1, 0x12, 2, 8},
         Broken,
         "name: points: x: 1\nseen: \nmarks: \nstart: key: last: "},
        {"a negative length", {0x0A, 255, 255, 255, 255, 15}, Broken, "name: points: \nmarks: \nstart: key: last: "},
        {"an unknown field with a length near 2^31",
         {0x7A, 255, 255, 255, 255, 7},
         Broken,
         "name: points: \nmarks: \nstart: key: last: "},
        {"a group", {0x7B, 0x18, 7}, Broken, "name: points: \nmarks: \nstart: key: last: "},
        {"a cut tag", {0x80}, Broken, "name: points: \nmarks: \nstart: key: last: "},
    };

    // A fresh Path for each case keeps fields from leaking into the next. The text is compared
    // after Broken too, which pins down what survives: earlier fields stay, an element that fails
    // is not added.
    for (const auto& c : cases) {
        Path path;
        EXPECT_EQ(path.Read(c.bytes), c.reading) << c.what;
        EXPECT_EQ(path.ToText(), c.text) << c.what;
    }
    Point point;
    // Empty input is complete for a Path but not for a Point, which lacks `x`. A type without
    // fields accepts input by skipping field 1 as unknown.
    EXPECT_EQ(point.Read({}), FieldMissing);
    EXPECT_TRUE(wire::Empty().Parse(Bytes{8, 1}));
}

TEST(ProtoMessage, ManyEmptyElementsDontFillTheMemory) {
    // Tag and zero length alternate, so two bytes of input ask for one element: 600,000 paths or
    // 1,050,000 strings. Both sizes are even, so no element is cut off and the refusal is not due
    // to a short input.
    for (const auto& [tag, size] : {std::pair(0x0A, 1'200'000), {0x12, 2'100'000}}) {
        Bytes bytes(static_cast<std::size_t>(size));
        for (std::size_t i = 0; i < bytes.size(); i += 2) bytes[i] = static_cast<std::uint8_t>(tag);
        wire::Atlas atlas;
        EXPECT_EQ(atlas.Read(bytes), Broken) << tag;
    }
}

TEST(ProtoMessage, WritesWhatItHoldsNow) {
    Path path;
    auto point = std::make_shared<Point>();
    point->set_x(-1);
    path.add_points(point);
    path.add_points(nullptr); // a script may do this
    path.set_start(point);
    // A negative int32 is written as a ten-byte varint, so with its tag the point takes 11 bytes,
    // plus 2 for the outer tag and length. It counts twice, in `points` and in `start`; the null
    // element adds nothing.
    EXPECT_EQ(path.ByteSize(), 2 * (2 + 11));
    point->set_x(1); // shared, not copied
    path.set_last(5);
    const Bytes expected{0x12, 2, 8, 1, 0x22, 2, 8, 1, 0xA0, 1, 5};
    EXPECT_EQ(path.Serialize(), expected);

    // The buffer has one byte more than the message needs. From offset 1 the 11 bytes just fit;
    // from offset 2 only 10 remain, so Serialize returns false. The first byte must keep its 0xEE
    // throughout.
    Bytes buffer(expected.size() + 1, 0xEE);
    EXPECT_TRUE(path.Serialize(buffer, 1));
    EXPECT_EQ(Bytes(buffer.begin() + 1, buffer.end()), expected);
    EXPECT_FALSE(path.Serialize(buffer, 2));
    EXPECT_EQ(buffer[0], 0xEE);

    // Setting a null message leaves the field unset, just as clearing it does.
    path.set_start(nullptr);
    path.clear_last();
    EXPECT_FALSE(path.has_start() || path.has_last());
    path.Clear();
    EXPECT_EQ(path.ByteSize(), 0);
    EXPECT_FALSE(point->has_seen());

    // Longer than the room that writing starts with.
    path.set_name(std::string(100'000, 'x'));
    // Each point adds 4 bytes, so with the name's tag and three-byte length the message comes to
    // 104,004 bytes.
    for (int i = 0; i < 1000; ++i) path.add_points(point);
    Path copy;
    ASSERT_TRUE(copy.Parse(path.Serialize()));
    EXPECT_EQ(copy.name(), path.name());
    EXPECT_EQ(copy.points_size(), 1000);
}

TEST(ProtoMessage, KeepsSecretsOutOfPrints) {
    Path path;
    // The expected text equals that of an untouched Path, so it doesn't even reveal that a key is
    // set.
    path.set_key("hunter2");
    EXPECT_EQ(path.ToText(), "name: points: \nmarks: \nstart: key: last: ");
}

TEST(ProtoMessage, ReceivedElementsOutliveTheirMessage) {
    std::shared_ptr<Point> kept;
    {
        Path path;
        ASSERT_TRUE(path.Parse(Bytes{0x12, 2, 8, 1, 0x12, 2, 8, 2}));
        // The pointer shares ownership of the second element, which therefore stays valid when
        // `path` is destroyed at the end of the block.
        kept = path.points(1);
        EXPECT_THROW(path.points(2), std::out_of_range);
    }
    EXPECT_EQ(kept->x(), 2);
}

TEST(NumberList, GrowsCopiesAndMoves) {
    NumberList<std::uint32_t> list;
    NumberList<std::uint64_t> wide;
    for (std::uint32_t i = 0; i < 100; ++i) {
        // The wide values lie just below 2^64, so losing their upper half would show. Copying at
        // every length from 1 to 100 covers each growth, and index i / 2 checks that older
        // elements survived it.
        list.push_back(i), wide.push_back(~0ull - i);
        const auto copy = list;
        ASSERT_EQ(copy, list);
        ASSERT_EQ(copy[i], i);
        ASSERT_EQ(wide[i / 2], ~0ull - i / 2);
    }
    // Removing the 1 from 0 to 99 shifts the rest down: index 1 now holds 2 and the last index,
    // 98, holds 99.
    list.erase(list.begin() + 1);
    EXPECT_EQ(list.size(), 99u);
    EXPECT_EQ(list[1], 2u);
    NumberList<std::uint32_t> few{1, 2};
    // Swaps a long list with a short one, so each must take over the other's length as well as its
    // contents.
    std::swap(list, few);
    EXPECT_EQ(list, (NumberList<std::uint32_t>{1, 2}));
    EXPECT_EQ(few.at(98), 99u);
    EXPECT_THROW(few.at(99), std::out_of_range);
    few.clear();
    EXPECT_TRUE(few.empty());
}
} // namespace
