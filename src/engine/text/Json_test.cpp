/*
 * Checks parsing, writing and the typed conversion of Engine::Json against literal JSON text. The
 * first three tests work on bare nodes: telling kinds apart, output styles and the places in error
 * messages. The others send small described classes through Write and Read, with Girl bringing
 * many kinds of field together; these classes have to be registered before they can be converted.
 */
#include "engine/containers/OrderedSet.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "engine/time/Date.h"
#include <gmock/gmock.h>

namespace Engine::Json {
using testing::HasSubstr;

TEST(Json, TreeTellsValuesApart) {
    const Node node =
        Parse(R"( {"b": 1, "a": [1.5, -2, true, null, "x\n\u4e2d\ud83d\ude00"], "big": 18446744073709551615} )");
    EXPECT_EQ(node.Fields().begin()->first, "b");
    EXPECT_EQ(node["b"].As<int>(), 1);
    EXPECT_EQ(node["b"].As<float>(), 1);
    EXPECT_TRUE(node["a"][3].Is(Kind::Null));
    EXPECT_TRUE(node["c"]["d"][4].Is(Kind::Absent));
    EXPECT_EQ(node["a"][0].Try<int>(), std::nullopt);
    EXPECT_EQ(node["a"][1].Try<std::uint8_t>(), std::nullopt);
    EXPECT_EQ(node["a"][4].As<std::string>(), "x\n\u4e2d\U0001F600");
    EXPECT_EQ(node["big"].As<std::uint64_t>(), std::uint64_t(-1));
    EXPECT_EQ(node["big"].Try<std::int64_t>(), std::nullopt);
    EXPECT_THROW(node["b"].As<std::string>(), Error);
    EXPECT_EQ(Parse(Write(node)), node);
    EXPECT_EQ(Texts(Parse(R"({"a":"b"})")).at("a"), "b");
    EXPECT_THROW(Texts(node), Error);
}

TEST(Json, WritesEachStyle) {
    Node node;
    node.Set("list", Node::List({0.1f})).Add(100000.0);
    node.Set("empty", Node::List());
    node.Set("text", "\u4e2d\x01\"\U0001F600");
    // 0.1f has to come out as 0.1, although the same number taken as a double would print as
    // 0.10000000149011612.
    EXPECT_EQ(Write(node), "{\"list\":[0.1,100000],\"empty\":[],\"text\":\"\u4e2d\\u0001\\\"\U0001F600\"}");
    EXPECT_EQ(Write(node["text"], {.ascii = true}), R"("\u4E2D\u0001\"\uD83D\uDE00")");
    EXPECT_EQ(Write(node["list"], {.indented = true}), "[\n  0.1,\n  100000\n]");
}

TEST(Json, BrokenTextNamesItsPlace) {
    const std::pair<std::string, std::string_view> cases[] = {
        {"{\n  \"a\" 1}", "line 2, column 7: expected ':'"},
        {"[1, 2", "line 1, column 6"},
        {"", "expected a value"},
        {"[1,]", "column 4"},
        {"{} x", "expected the end"},
        {"\"abc", "has no end"},
        {"\"\\u12G4\"", "hexadecimal"},
        {"tru", "expected a value"},
        {"-", "expected a value"},
        {"1e999", "fits"},
        {"1e2147483647", "fits"},
        {std::string(100000, '['), "nested too deeply"},
    };
    for (const auto& [text, expected] : cases) {
        try {
            Parse(text);
            ADD_FAILURE() << text;
        } catch (const Error& error) {
            EXPECT_THAT(error.what(), HasSubstr(expected));
        }
    }
}
} // namespace Engine::Json

namespace Engine::Json {
DEFINE_ENUM(eRank, std::uint8_t, Low, High = 3)

struct Item {
    int id = 7;
    std::string name;
    virtual ~Item() = default;
    DESCRIBE(Item, (), id, name)
};

struct Weapon : Item {
    float power = 0.5f;
    DESCRIBE(Weapon, (Item), power)
};

struct Bag : OrderedMap<int, std::string>, InForm<Bag, KeysAndValues> {};

struct Girl {
    std::uint64_t id = 0;
    eRank rank = eRank::Low;
    std::vector<std::vector<int>> lists;
    OrderedMap<int, OrderedMap<std::string, float>> maps;
    std::shared_ptr<Item> item;
    std::optional<std::string> nick;
    std::array<bool, 2> flags{};
    Bag bag;
    Date born;
    Value any;
    OrderedSet<std::string> tags;
    int secret = 5;
    static inline int count = 1;

    DESCRIBE_CLASS(Girl, ()) {
        MEMBERS(Girl, id, rank, lists, maps, item, nick, flags, bag, born, any, tags, count)
        d.Member("secret", &Girl::secret, NotSaved);
    }
};
REGISTER(Item, Weapon, Girl)

TEST(JsonOfClasses, ReadsBackWhatItWrote) {
    Girl girl;
    girl.id = std::uint64_t(-1);
    girl.rank = eRank::High;
    girl.lists = {{1, 2}, {}};
    girl.maps[-5]["b"] = 0.1f;
    girl.item = std::make_shared<Weapon>();
    girl.flags[1] = true;
    girl.bag[4] = "four";
    girl.any = 2.5;
    girl.tags = {"z", "a"};
    const std::string text = Write(girl);
    EXPECT_EQ(
        text,
        R"({"id":18446744073709551615,"rank":3,"lists":[[1,2],[]],"maps":{"-5":{"b":0.1}},)"
        R"("item":{"id":7,"name":"","power":0.5},"nick":null,"flags":[false,true],)"
        R"("bag":{"Count":1,"Keys":[4],"Values":["four"]},"born":"0001-01-01T00:00:00","any":2.5,"tags":["z","a"]})");
    const auto back = Read<Girl>(text);
    ASSERT_TRUE(back);
    // Read makes an Item for this pointer, not the Weapon that was written, so "power" is lost and
    // girl has to be changed to match before the texts are compared.
    girl.item = std::make_shared<Item>(); // the field's own class
    EXPECT_EQ(Write(*back), Write(girl));
    EXPECT_EQ(Write(Girl(), {.leaveOut = LeaveOut::Defaults}),
              R"({"lists":[],"maps":{},"flags":[false,false],"bag":{"Keys":[],"Values":[]},"tags":[]})");
    EXPECT_THAT(Write(Girl(), {.leaveOut = LeaveOut::Nulls}), testing::Not(HasSubstr("null")));
    EXPECT_EQ(Write(std::vector<int>()), "[]");
}

TEST(JsonOfClasses, FieldsGoByNameAndKind) {
    const auto girl =
        Read<Girl>(R"({"rank":"High","other":[{}],"item":{"name":null},"born":"2024-05-06T07:08:09.25Z"})");
    EXPECT_EQ(girl->rank, eRank::High);
    EXPECT_EQ(girl->item->id, 7);
    // The Z marks UTC and .25 is 250 milliseconds; the date read is in local time, hence the
    // offset.
    EXPECT_EQ(girl->born, Date(2024, 5, 6, 7, 8, 9, 250) + Date::OffsetFromUtc());
    EXPECT_EQ(Read<Girl>(Write(*girl))->born, girl->born);
    EXPECT_FALSE(Read<Girl>(" \n"));
    EXPECT_FALSE(Read<Girl>("null"));
    // In order: a text for a number, a negative for an unsigned one, 256 for one byte, an unknown
    // enumerator, null for a number, a list of the wrong length for a record, a key that is no
    // number, three items for an array of two, and a list for a whole Girl.
    for (const char* text : {R"({"id":"5"})", R"({"id":-1})", R"({"rank":256})", R"({"rank":"Top"})", R"({"id":null})",
                             R"({"item":[]})", R"({"maps":{"x":{}}})", R"({"flags":[true,true,true]})", "[]"})
        EXPECT_THROW(Read<Girl>(text), Error) << text;
    try {
        Read<Girl>(R"({"lists":[[1],[2,true]]})");
    } catch (const Error& error) {
        EXPECT_THAT(error.what(), HasSubstr("lists: 1: 1: "));
    }
    // The girl holds herself through any, so writing her would never end without the depth limit
    // in NodeOf.
    auto item = std::make_shared<Girl>();
    Value circle = item;
    item->any = circle;
    EXPECT_THROW(Write(*item), Error);
    // Breaks the circle, or the shared pointers would keep the girl alive for good.
    item->any = nullptr;
}
} // namespace Engine::Json
