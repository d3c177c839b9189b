/*
 * Tests how object graphs, single saved objects and PNG pictures are written and read back. Event,
 * Sound and Data are small registered classes; Sample builds a graph of them and ExpectSample
 * checks one that was read. Two of the graph tests put their bytes together by hand, to reach
 * records and sizes that Sample doesn't bring about. A stream has to be set back to its start
 * before it is read.
 */
#include "engine/containers/OrderedMap.h"
#include "engine/image/Png.h"
#include "engine/reflect/Register.h"
#include "engine/text/ObjectGraph.h"
#include "engine/text/Text.h"
#include <gmock/gmock.h>
#include <zlib.h>

namespace Stored {
using namespace Engine;

// The defaults of name, layer and time, like those of id and paths in Sound, are neither 0 nor
// empty. So a test can tell a field that the reader started at 0 from one that the constructor
// set.
struct Event {
    DEFINE_NESTED_ENUM(Sort, int, Effect, Sound)
    Sort sort = Sort::Sound;
    std::string name = "new";
    int layer = -1;
    virtual ~Event() = default;

  protected:
    float time = 0.5f;

    DESCRIBE_CLASS(Event, ()) {
        MEMBERS(Event, sort, name, layer)
        d.Member("time", &Event::time, Hidden);
    }
};

struct Sound : Event {
    std::uint32_t id = 9;
    std::vector<std::string> paths{"constructor's own"};
    std::vector<float> volumes;

    void SetTime(float t) { time = t; }

    float Time() const { return time; }
    DESCRIBE(Sound, (Event), id, paths, volumes)
};

using Events = std::vector<std::shared_ptr<Event>>;

struct Data {
    OrderedMap<int, std::shared_ptr<Events>> states;
    OrderedMap<int, std::shared_ptr<Events>> none;
    DESCRIBE(Data, (), states, none)
};
REGISTER(Event, Sound, Data)

Data Sample() {
    Data data;
    auto sound = std::make_shared<Sound>();
    sound->name = "step";
    sound->SetTime(0.25f);
    sound->paths = {"a", "b"};
    sound->volumes = {0.1f};
    // One list holds a derived object, a null and a plain base object; the next one holds the same
    // sound again.
    data.states[-7] = std::make_shared<Events>(Events{sound, nullptr, std::make_shared<Event>()});
    data.states[3] = std::make_shared<Events>(Events{sound});
    return data;
}

// A failed ASSERT leaves this function at once, before the lines behind it read an element or
// object that isn't there.
void ExpectSample(const Data& data) {
    ASSERT_EQ(data.states.size(), 2u);
    const Events& events = *data.states.at(-7);
    ASSERT_EQ(events.size(), 3u);
    const auto* sound = dynamic_cast<Sound*>(events[0].get());
    ASSERT_TRUE(sound);
    EXPECT_EQ(sound->name, "step");
    EXPECT_EQ(sound->sort, Event::Sort::Sound);
    EXPECT_EQ(sound->Time(), 0.25f);
    EXPECT_THAT(sound->paths, testing::ElementsAre("a", "b"));
    EXPECT_THAT(sound->volumes, testing::ElementsAre(0.1f));
    EXPECT_EQ(events[1], nullptr);
}

TEST(ObjectGraph, ReadsBackWhatItWrote) {
    ByteStream stream;
    WriteGraph(stream, Sample());
    stream.Seek(0);
    const auto data = ReadGraph<Data>(stream);
    ExpectSample(*data);
    EXPECT_EQ(data->states.at(-7)->at(0), data->states.at(3)->at(0)); // still one object

    const auto bytes = stream.Take();
    // Each of these lengths is shorter than the whole, so reading must fail with an Error rather
    // than return half a graph.
    for (std::size_t size = 0; size < bytes.size(); size += 7) {
        ByteReader cut(std::span(bytes).first(size));
        EXPECT_THROW(ReadGraph<Data>(cut), Error) << size;
    }
}

TEST(ObjectGraph, SurvivesDamage) {
    ByteStream stream;
    WriteGraph(stream, Sample());
    const auto bytes = stream.Take();
    for (std::size_t i = 0; i < bytes.size(); i += 7) {
        auto damaged = bytes;
        // As i grows by 7, i % 8 runs through 0, 7, 6, 5 and so on, so the flipped bit changes
        // from one round to the next.
        damaged[i] ^= static_cast<std::uint8_t>(1 << i % 8);
        ByteReader reader(damaged);
        try {
            ReadGraph<Data>(reader);
        } catch (const std::exception&) { // whatever it reads, nothing breaks
        }
    }
}

// Few bytes that ask for a deep stack or for endless memory.
TEST(ObjectGraph, RefusesBombs) {
    const auto read = [](auto&& write) {
        ByteStream s;
        const auto code = [&](int value) { s.Write<std::uint8_t>(static_cast<std::uint8_t>(value)); };
        const auto whole = [&](std::initializer_list<int> values) {
            for (const int value : values) s.Write<std::int32_t>(value);
        };
        code(0), whole({1, -1, 1, 0});
        write(s, code, whole);
        code(11);
        s.Seek(0);
        ReadGraph<Data>(s);
    };
    read([](auto& s, auto code, auto whole) { // libraries within libraries, which the reader just passes over
        code(3), whole({1}), s.WriteText("Stored.Data"), whole({1}), s.WriteText("states"), whole({2});
        // A reader that called itself for each of these 50,000 records could run out of stack.
        // Nothing may be thrown here, or the test fails.
        for (int i = 0; i < 50'000; ++i) code(12), whole({2}), s.WriteText("");
        code(10);
    });
    EXPECT_THROW(read([](auto& s, auto code, auto whole) { // arrays of values that take no byte
                     // Each round writes 10 bytes and asks for 200,000 values, so 300,000 bytes
                     // ask for 6,000,000,000 values in all.
                     for (int i = 0; i < 30'000; ++i) code(15), whole({1, 200'000}), code(17);
                 }),
                 Error);
}

// What other writers of the format emit: records without types, runs of nulls, shared texts, spare room in lists.
TEST(ObjectGraph, ReadsEveryRecordOfTheFormat) {
    ByteStream s;
    const auto code = [&](int value) { s.Write<std::uint8_t>(static_cast<std::uint8_t>(value)); };
    const auto whole = [&](std::initializer_list<int> values) {
        for (const int value : values) s.Write<std::int32_t>(value);
    };
    const auto texts = [&](std::initializer_list<std::string_view> values) {
        for (const auto value : values) s.WriteText(value);
    };
    code(0), whole({1, -1, 1, 0});
    code(3), whole({1}), texts({"Stored.Sound"}), whole({3}), texts({"name", "Event+time", "paths"}),
        whole({2});                               // untyped
    code(12), whole({2}), texts({"Any library"}); // before the member
    code(6), whole({4}), texts({"same"});
    code(8), code(11), s.Write<float>(0.75f);
    // The paths refer to object 5, which only follows on the next line, so the reader has to fill
    // in the reference later.
    code(9), whole({5});
    code(4), whole({5}), texts({"List"}), whole({3}), texts({"_items", "_size", "_version"});
    code(6), code(0), code(0), code(8), code(8), code(9), whole({6, 2, 8});
    // Array 6 has 300 places: text 4 again, "b", and runs of 255 and 43 nulls, as 2 + 255 + 43 =
    // 300. The _size of 2 keeps the nulls out of the paths.
    code(17), whole({6, 300}), code(9), whole({4}), code(6), whole({7}), texts({"b"}), code(13), code(255), code(14),
        whole({43});
    code(11);
    s.Seek(0);
    const auto event = ReadGraph<Event>(s);
    const auto& sound = dynamic_cast<Sound&>(*event);
    EXPECT_EQ(sound.name, "same");
    EXPECT_EQ(sound.Time(), 0.75f);
    EXPECT_THAT(sound.paths, testing::ElementsAre("same", "b"));
    EXPECT_EQ(sound.id, 0u); // not the constructor's 9
    EXPECT_EQ(sound.sort, Event::Sort::Effect);
    s.Seek(0);
    EXPECT_THROW(ReadGraph<Data>(s), Error);
}

TEST(SavedObject, KnowsItsOwnEndAndClass) {
    ByteStream stream;
    // The pointer's type is Event but the object is a Sound; the actual class is stored, so the
    // cast below succeeds.
    SaveObject(stream, *Sample().states.at(3)->at(0));
    stream.Write<int>(5);
    stream.Seek(0);
    const auto event = LoadObject<Event>(stream);
    EXPECT_EQ(dynamic_cast<Sound&>(*event).Time(), 0.25f);
    EXPECT_EQ(stream.Read<int>(), 5);
    stream.Seek(0);
    EXPECT_THROW(LoadObject<Data>(stream), Error);
}

TEST(Png, BelievesNoForgedSize) {
    Bytes bytes = WritePng({1, 1, {1, 2, 3, 4}}, true);
    bytes[18] = bytes[22] = 0x3F; // 16,000 pixels each way
    // The checksum covers the chunk's type and its 13 bytes of data, 17 in all. It is renewed so
    // that the forged size is what the reader stumbles over, not a wrong checksum.
    const auto sum = crc32(0, &bytes[12], 17);
    // PNG has the highest byte of the checksum first, right behind those 17 bytes: 12 + 17 = 29.
    for (int i = 0; i < 4; ++i) bytes[29 + i] = static_cast<std::uint8_t>(sum >> (24 - 8 * i));
    try {
        ReadPng(bytes);
        ADD_FAILURE();
    } catch (const Error& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("too short"));
    }
}

TEST(Png, KeepsEveryPixel) {
    const Picture picture{2, 1, {255, 0, 1, 128, 9, 8, 7, 0}};
    const Picture back = ReadPng(WritePng(picture));
    EXPECT_EQ(back.width, 2);
    EXPECT_EQ(back.pixels, picture.pixels);
    // Without alpha the pixels come back opaque: 128 and 0 turn into 255, while the colours stay.
    EXPECT_THAT(ReadPng(WritePng(picture, false)).pixels, testing::ElementsAre(255, 0, 1, 255, 9, 8, 7, 255));
    auto bytes = WritePng(picture);
    // Signature and header take 33 bytes, so 40 cuts into the chunk behind them.
    bytes.resize(40);
    EXPECT_THROW(ReadPng(bytes), Error);
    EXPECT_THROW(WritePng({3, 1, {}}), Error);
}
} // namespace Stored
