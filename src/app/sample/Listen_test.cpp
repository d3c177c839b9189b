// The real program, driven from outside through its three ports.
#include "engine/io/File.h"
#include "engine/io/Process.h"
#include "engine/text/Text.h"
#include "testing/PlainSocket.h"
#include <gmock/gmock.h>
#include <random>
#include <thread>
#include <unistd.h>

using namespace std::chrono_literals;
using namespace std::string_literals;
using testing::HasSubstr, testing::StartsWith;

namespace {
// The game is told just the address to listen on, so these three numbers must be those it uses by
// itself.
constexpr int ConsolePort = 12346;
constexpr int AgentPort = 13000;
constexpr int InspectorPort = 4996;

// An address of this process alone, so that several games can use the same ports.
std::string OwnAddress() {
    const int id = getpid();
    // The process 70000, for example, gives the parts 1 + 1 = 2, 273 % 256 = 17 and 1 + 0 = 1. The
    // last part stays within 1 to 250, clear of 0 and 255.
    return Engine::Text::Format("127.{0}.{1}.{2}", 1 + (id >> 16) % 250, (id >> 8) % 256, 1 + id % 250);
}

// Asks the condition at least once, then again every 20 ms. The steady clock keeps the limit right
// even if the system's time is changed.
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
        // The game may still be starting, so a refused connection is tried again until the time is
        // up.
        const bool isOpen = WaitFor([&] {
            try {
                socket.emplace(port, OwnAddress());
                return true;
            } catch (const std::runtime_error&) {
                return false;
            }
        });
        if (!isOpen) throw std::runtime_error("nobody listens on port " + std::to_string(port));
    }

    void Send(std::string_view bytes) { socket->Send(bytes); }

    // Also stops when the other side closes the connection, so the returned text may lack its end.
    // After a timeout, the test fails and shows the first 1000 bytes.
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

// Sends a request and cuts the answer out of the stream. The base is private, so that nobody reads
// past Hear and loses what it keeps in rest.
class Agent : Line {
  public:
    Agent() : Line(AgentPort) {}

    std::string Ask(std::string_view request) {
        Send(request);
        return Hear();
    }

    std::string Hear() {
        const std::string end = "::altLog::::altend";
        // One read may bring more than one answer, so this begins with what the last call left
        // over and listens only if that holds no whole answer. The end is sought in the old and
        // new bytes together, as it may be split between them.
        std::string reply = std::exchange(rest, {});
        if (reply.find(end) == reply.npos)
            reply += HearUntil([&](const std::string& heard) { return (reply + heard).find(end) != heard.npos; });
        rest = reply.substr(reply.find(end) + end.size());
        // The answer stands between a head of ten characters and the end. If the end is found at
        // 11, the answer is the one character at 10.
        return reply.substr(10, reply.find(end) - 10);
    }

    bool Exists(const std::string& path) { return Ask("objectExist;" + path) == "1"; }

    // One request brings two answers: "Ok" and then the picture, which is heard without asking
    // again.
    std::string Picture() {
        EXPECT_EQ(Ask("getPNGScreenshot"), "Ok");
        return Hear();
    }

  private:
    std::string rest;
};

// Speaks in frames that begin with their length. Send is made public again for requests whose
// answer nobody waits for.
class Viewer : Line {
  public:
    Viewer() : Line(InspectorPort) {}

    std::string Ask(int id, const std::string& text) {
        Send(Frame(id, text));
        // The check for more than ten bytes comes first, since Number needs four of them. The
        // frame is whole when the four bytes of the length and as many bytes as it states are
        // there.
        const std::string frame =
            HearUntil([](const std::string& heard) { return heard.size() > 10 && heard.size() >= 4 + Number(heard); });
        // Takes off just the leading length. The bytes in front of the text remain, which doesn't
        // matter to callers that search in it.
        return frame.substr(4);
    }

    static std::string Frame(int id, const std::string& text) {
        // The first number counts what follows it: two bytes of id, four for the text's length,
        // and the text. A text of 3 bytes gives 9, and a frame of 13 bytes in all.
        return Bytes(text.size() + 6) + Bytes(static_cast<std::size_t>(id)).substr(0, 2) + Bytes(text.size()) + text;
    }

    using Line::Send;

  private:
    // Lowest byte first: 1001 becomes 233, 3, 0, 0, of which Frame keeps the first two for an id.
    static std::string Bytes(std::size_t number) {
        return {static_cast<char>(number), static_cast<char>(number >> 8), static_cast<char>(number >> 16),
                static_cast<char>(number >> 24)};
    }

    static std::size_t Number(const std::string& bytes) {
        std::size_t number = 0;
        // Runs from the last byte to the first. Without the cast, a byte such as 233 could count
        // as negative and spoil the higher bits.
        for (std::size_t i = 4; i-- > 0;) number = number << 8 | static_cast<unsigned char>(bytes[i]);
        return number;
    }
};

// The id in the record of the object with a name.
std::string IdOf(const std::string& listing, const std::string& name) {
    // The records are strings within JSON, so their quotes have backslashes. The quote after the
    // name keeps a longer name from matching.
    const auto at = listing.find(R"(\"m_szName\":\")" + name + R"(\",\"m_nInstanceID\":)");
    if (at == listing.npos) return "";
    const auto colon = listing.find(':', listing.find("m_nInstanceID", at));
    // Takes what stands between the colon and the next comma, so an id followed by a comma comes
    // back as bare digits.
    return listing.substr(colon + 1, listing.find(',', colon) - colon - 1);
}

class Listening : public testing::Test {
  protected:
    std::string Told() const { return Engine::File::ReadText(base + "/told.txt"); }

    // Taps its way from the main screen through the map to the fight. Each button is awaited
    // first, because it may appear only after the tap before it.
    void StartLevel() {
        const std::string map = "/UI/UI_LevelMapNew/";
        for (const std::string& button : {"/UI/UI_Main/Next"s, map + "Labels/Label1", map + "Board/Play"}) {
            ASSERT_TRUE(WaitFor([&] { return agent.Exists(button); })) << Told();
            EXPECT_THAT(agent.Ask("findObjectAndTap;" + button), HasSubstr(button));
        }
        ASSERT_TRUE(WaitFor([&] { return agent.Exists("Btns/Skills/Weapon"); })) << Told();
    }

    // Members are made in this order: the game's arguments use base, and the agent connects to the
    // game. They go in reverse, so the agent hangs up first.
    const std::string base = Engine::Path::DataFolder();
    Engine::Process game{{Engine::Path::FolderOf(Engine::Process::OwnProgram()) + "/squad", "--content=content",
                          "--headless", "--listen=" + OwnAddress(), "--data=" + base + "/data"},
                         base + "/told.txt"};
    Agent agent; // after the game, for which it waits
};

// What peers might send by mistake or on purpose: half of it has the right form.
class Garbage {
  public:
    // The same seed gives the same random numbers, so a run can be repeated with FUZZ_SEED.
    explicit Garbage(std::uint32_t seed) : random(seed) {}

    std::string ForConsole() { return Any({"CL ", "", "XX ", " "}) + Any({"return", "(", "x=", "%d", "{}"}) + Noise(); }

    std::string ForAgent() {
        std::string request = Any({"findObject", "tapObject", "getText", "setText", "findObjectAndTap", "findChild",
                                   "findObjectByLevel", "tapScreen", "getRectTransformPoints", "getValueOnComponent",
                                   "findObjectByPoint", "findObjectAllChildren", "getPNGScreenshot", "dragObject",
                                   "debugMode", "findAllText", "objectFind", "getParent", "nothing"});
        // Adds none to five arguments, whether or not the command takes so many.
        for (unsigned count = random() % 6; count > 0; --count) request += ";" + Argument();
        return request;
    }

    std::string ForInspector() {
        // One in ten has no frame at all, so its first bytes are read as a length.
        if (OneIn(10)) return Noise();
        const std::string member = Any({"enabled", "layer", "scale", "speed", "color", "text", "width", "size"});
        const std::string record = "{\"m_nInstanceID\":" + Id() + ",\"m_bActive\":true,\"m_nLayer\":" + Id() +
                                   ",\"m_nComponentID\":" + Id() + ",\"m_szTypeName\":\"float\",\"m_szValueName\":\"" +
                                   member + "\",\"m_value\":" + Any({"1e30", "-1", "\"NaN\"", "null", "{}", "0"}) + "}";
        // Half of the records are wrapped as a string in an array, with their quotes escaped:
        // {"a":1} becomes ["{\"a\":1}"].
        std::string text = OneIn(2) ? record : "[\"" + Engine::Text::Replace(record, "\"", "\\\"") + "\"]";
        if (OneIn(5)) text = Noise();
        // The ids run from 1000 to 1013. One time in three a stray byte follows, which shifts the
        // start of the next frame.
        return Viewer::Frame(1000 + static_cast<int>(random() % 14), text) + Any({"", "", "\x01"});
    }

  private:
    bool OneIn(unsigned count) { return random() % count == 0; }

    // The list must not be empty, since its size is the divisor.
    std::string Any(std::initializer_list<const char*> choices) { return choices.begin()[random() % choices.size()]; }

    std::string Id() { return OneIn(8) ? Any({"-1", "2147483647", "1e99", "x"}) : std::to_string(random() % 6000); }

    // Gives 0 to 39 bytes of any value. Zeros survive, because the string carries its length.
    std::string Noise() {
        std::string bytes(random() % 40, ' ');
        for (char& byte : bytes) byte = static_cast<char>(random());
        return bytes;
    }

    // A third are records with an id, a ninth (two thirds of a sixth) are noise, and the rest are
    // plain words and numbers.
    std::string Argument() {
        if (OneIn(3)) return "{\"id\":\"" + Id() + "\"}";
        if (OneIn(6)) return Noise();
        return Any({"/UI/UI_Fight", "UI_Fight", "//UI//UI_Fight", "name", "index", "id", "path", "1", "-1", "640",
                    "360", "NaN", "1e39", "", "Engine.UiRect", "Engine.Camera", "size", "/"});
    }

    std::mt19937 random;
};
} // namespace

TEST_F(Listening, AToolPlaysThroughThePorts) {
    StartLevel();
    Viewer viewer;
    const std::string id = IdOf(viewer.Ask(1001, ""), "UI_Fight");
    ASSERT_NE(id, "");
    // Switches the fight's screen through one port and checks it through another, so both must see
    // the same object.
    const auto show = [&](const std::string& isActive) {
        const std::string state = R"("m_bActive":)" + isActive;
        EXPECT_THAT(viewer.Ask(1002, R"({"m_nInstanceID":)" + id + "," + state + "}"), HasSubstr(state));
        EXPECT_EQ(agent.Exists("UI_Fight"), isActive == "true");
        return agent.Picture();
    };
    const std::string bare = show("false");
    EXPECT_THAT(bare, StartsWith("iVBORw0KGgo")) << "a PNG file in Base64";
    // The buttons add detail, and a PNG with more detail takes more bytes.
    EXPECT_GT(show("true").size(), bare.size()) << "with the fight's buttons";

    // Sent without waiting for an answer. The next request uses the same connection and so arrives
    // after it.
    viewer.Send(Viewer::Frame(1011, "BulletNumTest"));
    EXPECT_NE(IdOf(viewer.Ask(1001, ""), "orb(Clone)"), "") << "asked after the test had begun";

    Line console(ConsolePort);
    console.Send("CL Game.Utils.QuitGame()");
    EXPECT_EQ(game.Wait(60s), 0) << Told();
}

// FUZZ_SECONDS=600 FUZZ_SEED=7 sends more of it, and other things.
TEST_F(Listening, GarbageDoesNoHarmInAFight) {
    // An unset variable gives the usual value; one that isn't a number makes std::stoi throw,
    // which fails the test.
    const auto chosen = [](const char* variable, int usual) {
        const char* set = std::getenv(variable);
        return set ? std::stoi(set) : usual;
    };
    StartLevel();
    Garbage garbage(static_cast<std::uint32_t>(chosen("FUZZ_SEED", 1)));
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(chosen("FUZZ_SECONDS", 4));
    agent.Ask("closeConnection"); // lets the next one in
    // Stops early if the game has ended, so that its exit code is judged without waiting for the
    // time to run out.
    while (std::chrono::steady_clock::now() < end && !game.ExitCode()) {
        for (const int port : {ConsolePort, AgentPort, InspectorPort}) {
            try {
                Testing::PlainSocket peer(port, OwnAddress());
                for (int count = 0; count < 10; ++count) {
                    peer.Send(port == ConsolePort ? garbage.ForConsole()
                              : port == AgentPort ? garbage.ForAgent()
                                                  : garbage.ForInspector());
                    std::this_thread::sleep_for(10ms);
                    // Takes in the answers, which are not checked, so that they don't pile up.
                    peer.Receive();
                }
            } catch (const std::runtime_error&) { // the port may be switched off, or serve another one
            }
        }
    }
    // A game that has ended by itself is not terminated, and its own exit code counts.
    if (!game.ExitCode()) game.Terminate();
    // Garbage may cause logged errors, and Play doesn't count a run with errors as a success, so 1
    // is accepted beside 0. Any other code fails the test.
    EXPECT_THAT(game.Wait(60s), testing::AnyOf(0, 1)) << Told();
}
