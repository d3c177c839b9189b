// A driver talks to the agent through a socket, and sends each request as drivers write it.
#include "app/devtools/automation/TesselRuner.h"
#include "app/devtools/automation/TouchInput.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Controls.h"
#include "engine/ui/InputField.h"
#include "game/package/PackageInfo.h"
#include "testing/PlainSocket.h"
#include "testing/UiTest.h"

using namespace Engine;
using TesselSDK::TesselRuner, TesselSDK::TesselSdkInit;
using testing::HasSubstr, testing::StartsWith, testing::MatchesRegex, testing::EndsWith;

namespace {
constexpr std::string_view Start = "altstart::";
constexpr std::string_view End = "::altLog::::altend";

// Sets up a small UI with an agent and one connected driver. What has arrived but was not yet
// taken stays in heard, so replies must be heard in the order in which they were sent.
class AgentTest : public Testing::UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        // The panel lies in the middle of a screen of 1280 by 720, at (640, 360). Buy is 100 by 40
        // there, so it spans 590 to 690 and 340 to 380; Name is centred at a height of 460, and
        // Bar at 260. The tests count on these numbers.
        Add(R"({"name": "Panel", "components": [{"type": "UiRect", "size": [400, 300]}], "children": [
            {"name": "Buy", "components": [{"type": "UiRect", "size": [100, 40]}, {"type": "Image"}, {"type": "Button"}],
             "children": [{"name": "Text", "components": [{"type": "UiText", "text": "say \"5\""}]}]},
            {"name": "Name", "components": [{"type": "UiRect", "anchoredPosition": [0, 100]}, {"type": "Image"},
                                            {"type": "InputField", "text": "Mika"}]},
            {"name": "Hidden", "active": false, "components": [{"type": "UiText", "text": "five"}]},
            {"name": "Bar", "components": [{"type": "UiRect", "anchoredPosition": [0, -100], "size": [200, 20]},
                                           {"type": "Image"}, {"type": "Slider"}]}]})");
        // An address that begins with "127." needs no token, so the tests can connect without one.
        Game::ToolServer::address = "127.0.0.1";
        agent = Scene::New("Agent")->Add<TesselRuner>();
        agent->port = 0;
        agent->Init();
        agent->Run();
        driver.emplace(agent->ListeningPort());
    }

    // Waits for one reply and returns its content.
    std::string Hear() {
        EXPECT_TRUE(Testing::WaitUntil([&] {
            heard += driver->Receive();
            return heard.find(End) != std::string::npos || driver->IsClosed();
        }));
        EXPECT_THAT(heard, StartsWith(std::string(Start)));
        const std::size_t end = heard.find(End);
        const std::string content = heard.substr(Start.size(), end - Start.size());
        // Only the first reply is cut off: several may arrive at once, and the rest is for the
        // next Hear.
        heard.erase(0, end + End.size());
        return content;
    }

    std::string Ask(std::string_view request) {
        driver->Send(request);
        return Hear();
    }

    static std::string Id(std::string_view path) { return std::to_string(Find(path)->InstanceId()); }

    // Objects are found by the id alone, so any name will do.
    static std::string Handle(std::string_view path) { return R"({"name":"x","id":")" + Id(path) + "\"}"; }

    Ref<TesselRuner> agent;
    std::optional<Testing::PlainSocket> driver;
    std::string heard;
};
} // namespace

TEST_F(AgentTest, FindsAndReads) {
    const std::string buy = Id("Panel/Buy");
    // Whole replies are compared, so the order of keys counts: a search by path puts the name
    // first, one by id the id.
    const std::string name = R"({"name":"/Canvas/Panel/Buy","id":")" + buy + "\"}";
    const std::string byId = R"({"id":")" + buy + R"(","name":"/Canvas/Panel/Buy"})";
    const std::pair<std::string, std::string> cases[] = {
        {"getServerVersion", "1.0.10.1"},
        {"enableLogging;x", "200"},
        {"getScreen", R"({"height":"720","width":"1280"})"},
        {"findObject;//Canvas//Panel//Buy;path", name},
        {"findObject;" + buy + ";id", byId},
        {"findObject;x;y", "{}"},
        {"objectExist;/Canvas/Panel/Buy", "1"},
        {"objectExist;/Canvas/Panel/Hidden", "0"},
        {"objectFind;" + Handle("Canvas") + ";name;/Panel/Buy", byId},
        {"objectFind;" + Handle("Panel") + ";index;0", byId},
        {"findObjectByLevel;//Canvas//Panel//Hidden",
         R"({"name":"//Canvas//Panel//Hidden","id":")" + Id("Panel/Hidden") + "\"}"},
        {"getParent;" + Handle("Panel/Buy/Text"), byId},
        {"findChild;/Canvas/Panel/Buy", R"([{"name":"Text","id":")" + Id("Panel/Buy/Text") + "\"}]"},
        {"findObjectInRangeWhereNameContains;u;/Canvas/Panel", R"([{"name":"Buy","id":")" + buy + "\"}]"},
        {"findObjectsWhereNameContains;Bu", R"([{"name":"Buy","id":")" + buy + "\"}]"},
        {"findObjectsWhereNameContains;nothing like it", "[]"},
        {"getText;" + Handle("Panel/Buy/Text"), "say \"5\""},
        {"getText;" + Handle("Panel/Name"), "Mika"},
        {"findAllObjectWhereTextContains;5",
         R"([{"path":"/Canvas/Panel/Buy/Text","id":")" + Id("Panel/Buy/Text") + "\"}]"},
        {"findAllObjectInRangeWhereTextContains;/Canvas/Panel;ik",
         R"([{"name":"/Canvas/Panel/Name","id":")" + Id("Panel/Name") +
             R"j(","center":"(640.0, 460.0, 0.0)","enabled":"True"}])j"},
        {"getRectTransformPoints;/Canvas/Panel/Buy",
         R"j({"Center":"(640.0, 360.0, 0.0)","BottomLeft":"(590.0, 340.0, 0.0)","TopLeft":"(590.0, 380.0, 0.0)",)j"
         R"j("TopRight":"(690.0, 380.0, 0.0)","BottomRight":"(690.0, 340.0, 0.0)"})j"},
        {"getValueOnComponent;/Canvas/Panel/Buy;Engine.Button;interactable", "True"},
        {"findObjectByPoint;640;360", name},
    };
    for (const auto& [request, reply] : cases) EXPECT_EQ(Ask(request), reply) << request;

    EXPECT_THAT(Ask("findAllText;;"), HasSubstr(R"("value":"say \"5\"")")) << "quotation marks are escaped";
    EXPECT_THAT(Ask("findAllText"), testing::Not(HasSubstr("value")));
    EXPECT_THAT(Ask("findObjectAllChildren;/Canvas/Panel"), HasSubstr(R"("enabled":"False")"));
}

TEST_F(AgentTest, TellsWhatWentWrong) {
    // Only the telling part of each message is compared. "findObject" misses argument 2 rather
    // than 1, because the way of searching is read first; 2147483647 is the largest int, so it
    // reads as an id but belongs to nobody; and index 9 is beyond the panel's four children.
    const std::pair<std::string, std::string> cases[] = {
        {"noSuchProcedure", "error:exceptionOccur "},
        {";", "error:exceptionOccur "},
        {"findObjectByLevel", "error:exceptionOccur "}, // its argument is read first
        {"findObject", ": Argument 2 is missing."},
        {"findObject;/Nobody;path", "error:notFound"},
        {"findObject;five;id", "no whole number"},
        {"findObjectsWhereNameContains;", "error:notFound"},
        {"objectFind;" + Handle("Panel") + ";name;/Nobody/Panel", "error:notFound"},
        {"objectFind;" + Handle("Panel") + ";index;9", "Index Out Of Range"},
        {"getParent;" + Handle("Canvas"), "no parent"},
        {"getText;no json", "line 1"},
        {R"(getText;{"id":5})", ": "},
        {R"(getText;{"id":"2147483647"})", "error:notFound"},
        {"setText;" + Handle("Panel/Buy/Text") + ";x", "error:notFound"},
        {"getValueOnComponent;/Canvas/Panel;NoType;x", "no type"},
        {"getValueOnComponent;/Canvas/Panel;Engine.UiRect;x", "error:notFound"},
        {"tapScreen;NaN;1", "no number"},
        {"tapScreen;1;1", "error:notFound"},
        {"dragObject;/Canvas/Panel/Bar;1;2;3", "Argument 5 is missing"},
        {"\xff\xfe;\xff", "error:exceptionOccur "},
    };
    for (const auto& [request, reply] : cases) EXPECT_THAT(Ask(request), HasSubstr(reply)) << request;
}

TEST_F(AgentTest, TapsTypesAndDrags) {
    RunLua("find('Panel/Buy'):Get('Engine.Button').onClick:Add(noting('bought'))");
    // A tap on the label reaches the button above it, and the reply gives back the handle as it
    // was sent.
    EXPECT_EQ(Ask("tapObject;" + Handle("Panel/Buy/Text")), Handle("Panel/Buy/Text"));
    EXPECT_THAT(Ask("findObjectAndTap;/Canvas/Panel/Buy"), HasSubstr(R"({"name":"/Canvas/Panel/Buy","id":)"));
    EXPECT_THAT(Ask("tapScreen;640;360"), HasSubstr("/Canvas/Panel/Buy"));
    EXPECT_EQ(Notes(), "bought, bought, bought");

    // The text holds the separator of arguments, and must arrive whole.
    Ask("setText;" + Handle("Panel/Name") + ";a;b");
    EXPECT_EQ(Find<InputField>("Panel/Name")->Text(), "a;b");

    // Bar is 200 wide around 640, so it runs from 540 to 740; 690 is 150 of those 200, or 0.75.
    Ask("dragObject;/Canvas/Panel/Bar;690;260");
    EXPECT_NEAR(Find<Slider>("Panel/Bar")->Value(), 0.75f, 0.01f);

    // The click destroys the very object that was tapped, so the reply names it as deleted instead
    // of giving a handle.
    RunLua(
        "find('Panel/Buy'):Get('Engine.Button').onClick:Add(function() Engine.Scene.Destroy(find('Panel/Buy')) end)");
    EXPECT_THAT(Ask("findObjectAndTap;/Canvas/Panel/Buy"),
                HasSubstr("/Buy(target is deleted when clicking or target has no click event)"));
}

TEST_F(AgentTest, SendsAPictureAfterItsReply) {
    // One request, two replies: "Ok" comes first, the picture only at the end of a frame.
    EXPECT_EQ(Ask("getPNGScreenshot"), "Ok");
    EXPECT_THAT(Hear(), StartsWith("iVBORw0KGgo")) << "the first bytes of every PNG file, in Base64";
}

TEST_F(AgentTest, RecordsWhatATesterDoes) {
    EXPECT_EQ(Ask("debugMode;0"), "Open Debug Mode");
    // The second tap on the same button must be told as well, which works only because the
    // recording clears the selection after each one.
    for (int i = 0; i < 2; ++i) {
        Tap("Panel/Buy");
        EXPECT_THAT(Hear(),
                    MatchesRegex(R"(\{"name":"/Canvas/Panel/Buy","type":"Engine.Button","time":"[0-9.E-]+"\})"));
    }
    Tap("Panel/Name");
    EXPECT_THAT(Hear(), HasSubstr("InputField"));
    // Nothing is told while the field stays selected; its text goes out when the next tap takes
    // the selection away.
    Find<InputField>("Panel/Name")->SetText("typed");
    Tap("Panel/Buy");
    // That one tap gives two records, first the field that was left, then the button.
    EXPECT_THAT(Hear(), HasSubstr(R"("value":"typed")"));
    EXPECT_THAT(Hear(), HasSubstr("/Buy"));

    EXPECT_EQ(Ask("debugMode;1"), "deepSearchOpen Debug Mode");
    // Deep search sends the graphics under the held pointer in every frame, so many replies lie
    // between this one and the last.
    Press("Panel/Buy");
    EXPECT_THAT(Hear(), HasSubstr(R"({"path":"/Canvas/Panel/Buy",)"));
    // Just over the 5 seconds of holding that end a recording.
    Testing::StepSeconds(5.1);
    std::string last;
    while (last != "Close Debug Mode") last = Hear();
}

TEST_F(AgentTest, ServesOneDriverAtATime) {
    const int port = agent->ListeningPort();
    // A reply proves that the agent has accepted this driver, and so has closed the port to a
    // second one.
    Ask("getServerVersion");
    EXPECT_THROW(Testing::PlainSocket second(port), std::runtime_error);
    EXPECT_EQ(Ask("closeConnection"), "");
    Testing::PlainSocket second(port);
    EXPECT_EQ(Ask("getServerVersion"), "1.0.10.1") << "the first one is still served";

    driver.reset();
    // One frame notices that the driver has left, and a later one opens the port again.
    Testing::StepFrames(3);
    driver.emplace(port);
    EXPECT_EQ(Ask("getServerVersion"), "1.0.10.1");
}

TEST_F(AgentTest, WantsTheTokenFirst) {
    // The token is read when a server is made, so the agent must stop and listen again to know it.
    setenv("SQUAD_DEV_TOKEN", "secret", 1);
    agent->stopListening();
    agent->Run();
    driver.emplace(agent->ListeningPort());
    driver->Send("wrong\ngetServerVersion");
    // A wrong token gets no answer, just a closed connection.
    EXPECT_TRUE(Testing::WaitUntil([&] { return driver->Receive().empty() && driver->IsClosed(); }));

    Testing::StepFrames(2);
    driver.emplace(agent->ListeningPort());
    // The token's line is cut off, and what follows in the same bytes is served as a request.
    EXPECT_EQ(Ask("secret\ngetServerVersion"), "1.0.10.1");
}

TEST_F(AgentTest, TakesTheNextFreePort) {
    const auto other = Scene::New("Other")->Add<TesselRuner>();
    other->port = agent->ListeningPort();
    other->Run();
    EXPECT_GT(other->ListeningPort(), agent->ListeningPort());
}

TEST_F(AgentTest, StandsOnlyInPackagesWithTools) {
    TesselSdkInit::OnPrepared();
    EXPECT_FALSE(TesselSdkInit::Runner) << "there is none in this scene";
    // A locked package gets no runner, even with the component in the scene.
    Game::PackageInfo::Instance->isLocked = true;
    const auto object = Scene::New("Sdk");
    object->Add<TesselSdkInit>();
    EXPECT_FALSE(TesselSdkInit::Runner);

    Game::PackageInfo::Instance->isLocked = false;
    TesselSdkInit::OnPrepared();
    EXPECT_TRUE(TesselSdkInit::Runner);
    RunLua("TesselSDK.TesselSdkInit.DestorySDK()");
    EXPECT_FALSE(TesselSdkInit::Runner);
}

TEST_F(AgentTest, SimulatedTouchesClickOnlyAfterABeginning) {
    using TesselSDK::TouchInput;
    RunLua("find('Panel/Buy'):Get('Engine.Button').onClick:Add(noting('bought'))");
    Touch touch{.position = {640, 360}, .phase = TouchPhase::Ended};
    // An end without a pointer from a beginning gives null and clicks nothing; the single note at
    // the end proves it.
    EXPECT_EQ(TouchInput::Simulate(touch, nullptr), nullptr);
    touch.phase = TouchPhase::Began;
    // The caller must keep this pointer and hand it in with the later phases of the touch.
    const auto pointer = TouchInput::Simulate(touch, nullptr);
    touch.phase = TouchPhase::Ended;
    EXPECT_EQ(TouchInput::Simulate(touch, pointer), pointer);
    EXPECT_EQ(Notes(), "bought");
}
