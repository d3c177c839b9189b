#include "engine/text/Json.h"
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
    EXPECT_THROW(node["b"].As<std::string>(), JsonError);
    EXPECT_EQ(Parse(Write(node)), node);
    EXPECT_EQ(Texts(Parse(R"({"a":"b"})")).at("a"), "b");
    EXPECT_THROW(Texts(node), JsonError);
}

TEST(Json, WritesEachStyle) {
    Node node;
    node["list"].Add(0.1f);
    node["list"].Add(100000.0);
    node["empty"] = Node::List();
    node["text"] = "\u4e2d\x01\"\U0001F600";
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
        {std::string(100000, '['), "nested too deeply"},
    };
    for (const auto& [text, expected] : cases) {
        try {
            Parse(text);
            ADD_FAILURE() << text;
        } catch (const JsonError& error) {
            EXPECT_THAT(error.what(), HasSubstr(expected));
        }
    }
}
} // namespace Engine::Json
