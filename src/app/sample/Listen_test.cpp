// The real program, driven from outside through its three ports.
#include "engine/io/File.h"
#include "engine/io/Process.h"
#include "engine/text/Text.h"
#include "testing/PlainSocket.h"
#include <gmock/gmock.h>
#include <thread>

using namespace std::chrono_literals;
using namespace std::string_literals;
using testing::HasSubstr, testing::Not, testing::StartsWith;

namespace {
constexpr int ConsolePort = 12346;
constexpr int AgentPort = 13000;
constexpr int InspectorPort = 4996;

bool WaitFor(const std::function<bool()>& condition, std::chrono::seconds limit = 120s) {
    const auto deadline = std::chrono::steady_clock::now() + limit;
    while (!condition()) {
        if (std::chrono::steady_clock::now() > deadline) return false;
        std::this_thread::sleep_for(20ms);
    }
    return true;
}

// A connection whose answers end in a way that the caller knows.
class Line {
  public:
    explicit Line(int port) {
        const bool isOpen = WaitFor([&] {
            try {
                socket.emplace(port);
                return true;
            } catch (const std::runtime_error&) {
                return false;
            }
        });
        if (!isOpen) throw std::runtime_error("nobody listens on port " + std::to_string(port));
    }

    void Send(std::string_view bytes) { socket->Send(bytes); }

    std::string HearUntil(const std::function<bool(const std::string& heard)>& isWhole) {
        std::string heard;
        EXPECT_TRUE(WaitFor([&] {
            heard += socket->Receive();
            return isWhole(heard) || socket->IsClosed();
        })) << heard.substr(0, 1000);
        return heard;
    }

  private:
    std::optional<Testing::PlainSocket> socket;
};

class Agent : Line {
  public:
    Agent() : Line(AgentPort) {}

    std::string Ask(std::string_view request) {
        Send(request);
        return Hear();
    }

    std::string Hear() {
        const std::string end = "::altLog::::altend";
        std::string reply = std::exchange(rest, {});
        if (reply.find(end) == reply.npos)
            reply += HearUntil([&](const std::string& heard) { return (reply + heard).find(end) != heard.npos; });
        rest = reply.substr(reply.find(end) + end.size());
        return reply.substr(10, reply.find(end) - 10);
    }

    bool Exists(const std::string& path) { return Ask("objectExist;" + path) == "1"; }

    std::string Picture() {
        EXPECT_EQ(Ask("getPNGScreenshot"), "Ok");
        return Hear();
    }

  private:
    std::string rest;
};

class Viewer : Line {
  public:
    Viewer() : Line(InspectorPort) {}

    std::string Ask(int id, const std::string& text) {
        Command(id, text);
        const std::string frame =
            HearUntil([](const std::string& heard) { return heard.size() > 10 && heard.size() >= 4 + Number(heard); });
        return frame.substr(4);
    }

    void Command(int id, const std::string& text) {
        Send(Bytes(text.size() + 6) + Bytes(static_cast<std::size_t>(id)).substr(0, 2) + Bytes(text.size()) + text);
    }

  private:
    static std::string Bytes(std::size_t number) {
        return {static_cast<char>(number), static_cast<char>(number >> 8), static_cast<char>(number >> 16),
                static_cast<char>(number >> 24)};
    }

    static std::size_t Number(const std::string& bytes) {
        std::size_t number = 0;
        for (std::size_t i = 4; i-- > 0;) number = number << 8 | static_cast<unsigned char>(bytes[i]);
        return number;
    }
};

// The id in the record of the object with a name.
std::string IdOf(const std::string& listing, const std::string& name) {
    const auto at = listing.find(R"(\"m_szName\":\")" + name + R"(\",\"m_nInstanceID\":)");
    if (at == listing.npos) return "";
    const auto colon = listing.find(':', listing.find("m_nInstanceID", at));
    return listing.substr(colon + 1, listing.find(',', colon) - colon - 1);
}

TEST(Listening, AToolPlaysThroughThePorts) {
    const std::string base = Engine::Path::DataFolder();
    Engine::Process game({Engine::Path::FolderOf(Engine::Process::OwnProgram()) + "/squad", "--content=content",
                          "--headless", "--listen", "--data=" + base + "/data"},
                         base + "/told.txt");
    Agent agent;
    const std::string button = "/UI/UI_Menu/List/Choices/level1";
    ASSERT_TRUE(WaitFor([&] { return agent.Exists(button); })) << Engine::File::ReadText(base + "/told.txt");
    EXPECT_THAT(agent.Ask("findObjectAndTap;" + button), HasSubstr("level1\""));

    ASSERT_TRUE(WaitFor([&] { return agent.Exists("Btns/Skills/Weapon"); }));
    const std::string fight = agent.Picture();
    EXPECT_THAT(fight, StartsWith("iVBORw0KGgo")) << "a PNG file in Base64";

    Viewer viewer;
    const std::string listing = viewer.Ask(1001, "");
    const std::string id = IdOf(listing, "UI_Fight");
    ASSERT_NE(id, "");
    const std::string hidden = viewer.Ask(1002, R"({"m_nInstanceID":)" + id + R"(,"m_bActive":false})");
    EXPECT_THAT(hidden, HasSubstr(R"("m_bActive":false)"));
    EXPECT_FALSE(agent.Exists("UI_Fight"));
    EXPECT_LT(agent.Picture().size(), fight.size()) << "without the fight's buttons";

    Line console(ConsolePort);
    console.Send("CL Game.Utils.QuitGame()");
    EXPECT_EQ(game.Wait(60s), 0) << Engine::File::ReadText(base + "/told.txt");
}
} // namespace
