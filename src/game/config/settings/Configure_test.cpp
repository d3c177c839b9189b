#include "core/text/TableText.h"
#include "engine/io/LogListener.h"
#include "game/config/settings/Configure.h"
#include "testing/Log.h"
#include <gmock/gmock.h>

using namespace Game;
using testing::ElementsAre;

namespace {
std::string file;

struct ConfigureTest : testing::Test {
    std::vector<std::string> log;
    Engine::Log::Listener listener{[this](std::string_view text, auto, auto) { log.emplace_back(text); }};

    ~ConfigureTest() override { TableText::SetSource(nullptr); }

    void Read(std::string text) {
        file = std::move(text);
        TableText::SetSource([](std::string_view path) { return path == "config.txt" ? file : ""; });
        Configure::Initialize();
    }
};

TEST_F(ConfigureTest, ReadsSectionsAndValues) {
    Testing::ExpectError("As Error: int - x=y");
    Read("early = 1\r\n; note\r\n[ Game ] \r\na = 1 ; note\rb = x=y\nempty = ; note\n= "
         "3\n[Online]\nlist=-1,2\n[Game]\na=2");
    EXPECT_EQ(Configure::Get("Global", "early"), "1");
    EXPECT_EQ(Configure::Get("Game", "a", 0), 2);
    EXPECT_EQ(Configure::Get("Game", "b"), "x=y");
    EXPECT_EQ(Configure::Get("Game", "b", 5), 0); // doesn't fit
    EXPECT_EQ(Configure::Get("Game", "empty", "none"), "none");
    EXPECT_EQ(Configure::Get("game", "a", 7), 7);
    EXPECT_EQ(Configure::Get("Online", "list", std::vector<int>()), (std::vector<int>{1, 2}));
    EXPECT_THAT(log, ElementsAre("As Error: int - x=y"));
}

TEST_F(ConfigureTest, BrokenLinesAreNamed) {
    Testing::ExpectError("config.txt");
    Read("[Game]\nno value\nx ; y = 1\na = 1\n\n[Bad] name\nb = 2\n");
    EXPECT_EQ(Configure::Get("Game", "a"), "1");
    EXPECT_EQ(Configure::Find("Game", "b"), nullptr);
    EXPECT_THAT(log, ElementsAre("Bad key-value format in config.txt at line 2",
                                 "Bad key-value format in config.txt at line 3",
                                 "Bad session format in config.txt at line 6"));
    log.clear();
    Read("");
    EXPECT_EQ(Configure::Get("Game", "a", 3), 3);
    EXPECT_THAT(log, ElementsAre("Missing configuration file config.txt!!!"));
}
} // namespace
