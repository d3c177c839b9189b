// A viewer talks to the game in bytes that are written out by hand.
#include "app/devtools/inspector/CustomCmd.h"
#include "app/devtools/inspector/NetClient.h"
#include "engine/scene/Scene.h"
#include "engine/text/Json.h"
#include "engine/ui/Controls.h"
#include "game/package/PackageInfo.h"
#include "testing/PlainSocket.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace std::string_literals;
using testing::HasSubstr, testing::ElementsAre, testing::StartsWith;
namespace Inspector = RemoteDebugger;

namespace {
// Lowest byte first, whatever the machine: 258 becomes 02 01 00 00, and -5 becomes FB FF FF FF.
std::string Int32(std::int32_t number) {
    std::string bytes;
    for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(number >> shift);
    return bytes;
}

std::string Command(int id, const std::string& payload = "") {
    // The length covers the two bytes of the id as well as the payload: 1003 without a payload is
    // 02 00 00 00 EB 03.
    return Int32(static_cast<int>(payload.size()) + 2) + Int32(id).substr(0, 2) + payload;
}

std::string TextBytes(const std::string& text) { return Int32(static_cast<int>(text.size())) + text; }

std::int32_t NumberAt(const std::string& bytes, std::size_t at) {
    std::uint32_t number = 0;
    // Goes from the highest byte down. The cast to unsigned char keeps bytes from 80 up from being
    // sign-extended over the others.
    for (std::size_t i = 4; i-- > 0;) number = number << 8 | static_cast<unsigned char>(bytes.at(at + i));
    return static_cast<std::int32_t>(number);
}

// Gives each test a small scene, an inspector server on a free port and a raw socket as its
// viewer. Bytes that arrive beyond the frame being read wait in `heard` for the next call of Hear.
class InspectorTest : public Testing::UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        // Must be set before the server starts: without an address it opens no port, as the last
        // test shows.
        Game::ToolServer::address = "127.0.0.1";
        Add(R"({"name": "Panel", "children": [{"name": "Bar", "tag": "x", "components": [{"type": "Slider"}]},
                                              {"name": "Off", "active": false}]})");
        const auto holder = Scene::New("Server");
        holder->SetActive(false); // until it has a free port
        server = holder->Add<Inspector::RemoteServer>();
        // Port 0 lets the system choose a free one, which Port() then reports to the viewer's
        // socket.
        server->port = 0;
        holder->SetActive(true);
        viewer.emplace(Port());
    }

    static int Port() { return Inspector::MainServer::Instance().Server()->Port(); }

    // Waits for the next frame and returns it without its length.
    std::string Hear() {
        // The first condition guards the second, since NumberAt throws if there are fewer than
        // four bytes.
        const auto isWhole = [&] { return heard.size() >= 4 && heard.size() >= 4u + NumberAt(heard, 0); };
        EXPECT_TRUE(Testing::WaitUntil(
            [&] {
                heard += viewer->Receive();
                return isWhole() || viewer->IsClosed();
            },
            Testing::FrameSeconds));
        // A timeout ends here too, but has already failed the expectation above. A whole frame
        // that came before the connection closed is still returned.
        if (!isWhole()) return "closed";
        const std::string frame = heard.substr(4, static_cast<std::size_t>(NumberAt(heard, 0)));
        heard.erase(0, 4 + frame.size());
        return frame;
    }

    // Returns the next frame, whatever it answers, so a test must have read the earlier replies
    // first.
    std::string Ask(int id, const std::string& payload = "") {
        viewer->Send(Command(id, payload));
        return Hear();
    }

    // The records in a reply, which is a list of JSON texts in JSON.
    std::vector<Json::Node> Records(const std::string& frame, int id) {
        EXPECT_EQ(frame.substr(0, 2), Int32(id).substr(0, 2));
        std::vector<Json::Node> records;
        // The list starts behind two bytes of id and four of text length.
        const Json::Node list = Json::Parse(frame.substr(6));
        for (const Json::Node& text : list.Items()) records.push_back(Json::Parse(text.As<std::string>()));
        return records;
    }

    // 2010 is S2C_Log, the id under which messages reach the viewer.
    static std::string LogFrame(const std::string& text) { return Int32(2010).substr(0, 2) + TextBytes(text); }

    // `more` goes in right behind the id, so it has to bring its own leading comma.
    static std::string IdRecord(int id, const std::string& more = "") {
        return TextBytes(R"({"m_nInstanceID":)" + std::to_string(id) + more + "}");
    }

    static int IdOf(std::string_view path) { return Find(path)->InstanceId(); }

    Ref<Inspector::RemoteServer> server;
    std::optional<Testing::PlainSocket> viewer;
    std::string heard;
};
} // namespace

TEST_F(InspectorTest, AnswersUnknownCommandsByteByByte) {
    // 1003 is C2S_CmdSetObjStatic, for which no handler is registered. The s suffix keeps the zero
    // bytes in the string.
    const std::string unknown = "\x02\x00\x00\x00\xEB\x03"s;
    // DA 07 is 2010, and 21 is the text's length of 33 bytes. The frame's own length is missing
    // because Hear removes it.
    const std::string answer = "\xDA\x07\x21\x00\x00\x00net cmd unknown, handler not find"s;
    viewer->Send(unknown);
    EXPECT_EQ(Hear(), answer);
    // Sends the frame in pieces with game frames in between, so the server has to keep an
    // unfinished command from one update to the next.
    for (const char byte : unknown) {
        viewer->Send({&byte, 1});
        Testing::StepFrames(12);
    }
    EXPECT_EQ(Hear(), answer);

    // The lengths 0 and -5 are skipped and 1003 is answered. The last frame holds a single byte,
    // too few for an id, and so fails.
    viewer->Send(Int32(0) + Int32(-5) + Command(1003) + Int32(1) + "x");
    EXPECT_EQ(Hear(), answer) << "frames without a length are skipped";
    EXPECT_EQ(Hear(), LogFrame("net cmd execution failed"));
}

TEST_F(InspectorTest, ListsAndSwitchesObjects) {
    std::vector<std::string> names;
    for (const Json::Node& object : Records(Ask(1001), 2001)) names.push_back(object["m_szName"].As<std::string>());
    // "Off" is inactive but belongs to an active root, so it is listed as well.
    EXPECT_THAT(names, testing::IsSupersetOf({"Canvas", "Panel", "Bar", "Off", "Server"}));

    const std::string off = Ask(1002, IdRecord(IdOf("Panel"), R"(,"m_bActive":false)"));
    EXPECT_THAT(off, HasSubstr(R"("m_szName":"Panel")"));
    EXPECT_FALSE(IsShown("Panel"));

    const std::string layered = IdRecord(IdOf("Panel"), R"(,"m_nLayer":7)");
    // Scope 0 is eContainChildren, which reaches Panel, Bar and Off.
    EXPECT_EQ(Records(Ask(1005, layered + Int32(0)), 2005).size(), 3u) << "with its children";
    EXPECT_EQ(Find("Bar")->Layer(), 7);
    // Scope 2 is eCancle: no object is chosen, and the reply is an empty list.
    EXPECT_EQ(Ask(1005, layered + Int32(2)).substr(2), TextBytes("[]")) << "cancelled";
    // Modify reports the bad layer before the handler replies, so the message is the first frame
    // heard.
    EXPECT_THAT(Ask(1005, IdRecord(IdOf("Panel"), R"(,"m_nLayer":99)") + Int32(1)), HasSubstr("can't be on layer 99"));
}

TEST_F(InspectorTest, ShowsAndChangesMembers) {
    // Fills the server's list, without which the slider's object couldn't be named by its id.
    Ask(1001);
    const auto slider = Find<Slider>("Bar");
    const auto components = Records(Ask(1006, IdRecord(IdOf("Bar"))), 2006);
    ASSERT_EQ(components.size(), 2u);
    // Compares the whole text, so renaming or reordering a record's members fails here. Doubled
    // braces stand for single ones in Format.
    EXPECT_EQ(Json::Write(components[0]),
              Text::Format(R"({{"m_szName":"Engine.Slider","m_nInstanceID":{0},"m_bEnable":true,)"
                           R"("m_bContainEnable":true,"m_bExpand":false}})",
                           slider->InstanceId()));

    std::vector<std::string> shown;
    for (const Json::Node& member : Records(Ask(1007, IdRecord(slider->InstanceId())), 2007))
        shown.push_back(Text::Format("{0} {1} = {2}", member["m_szTypeName"].As<std::string>(),
                                     member["m_szValueName"].As<std::string>(), Json::Write(member["m_value"])));
    EXPECT_THAT(shown, testing::IsSupersetOf({"float max = 1", "bool wholeNumbers = false",
                                              "Engine.BarDirection direction = \"Right\""}));

    const auto change = [&](const std::string& type, const std::string& name, const std::string& value) {
        // The value goes in as raw JSON, so a text needs its own quotes. The record is then sent
        // as a string inside a JSON list, the form in which replies come too.
        const std::string record =
            Text::Format(R"({{"m_szTypeName":"{0}","m_szValueName":"{1}","m_value":{2},"m_nComponentID":{3}}})", type,
                         name, value, slider->InstanceId());
        return Command(1009, TextBytes(Json::Write(std::vector{record})));
    };
    // Good and bad changes go out together, to show that a bad one doesn't stop those behind it.
    // Successful changes send no reply, so the unknown command 1003 at the end makes sure that
    // there is something to hear.
    viewer->Send(change("float", "max", "5") + change("Engine.BarDirection", "direction", R"("Up")") +
                 change("NoType", "value", "1") + change("float", "value", R"("NaN")") +
                 change("float", "value", "[1]") + change("string", "name", "\"x\"") +
                 Command(1008, IdRecord(slider->InstanceId(), R"(,"m_bEnable":false)")) + Command(1003));
    Hear();
    EXPECT_EQ(slider->Max(), 5);
    EXPECT_EQ(slider->direction, BarDirection::Up);
    EXPECT_EQ(slider->Value(), 0) << "what doesn't fit changes nothing";
    EXPECT_FALSE(slider->IsEnabled());
}

TEST_F(InspectorTest, RefusesWhatItHasNotShown) {
    const std::string failed = LogFrame("net cmd execution failed");
    Ask(1001);
    EXPECT_THAT(Ask(1002, IdRecord(-7)), HasSubstr("has not been listed"));
    // The object is listed, but its components haven't been queried, so the slider's id is still
    // unknown.
    EXPECT_EQ(Ask(1007, IdRecord(Find<Slider>("Bar")->InstanceId())), failed);
    EXPECT_EQ(Ask(1011, TextBytes("bulletnumtest")), failed) << "names are case-sensitive";
    // This handler parses its record outside any guard, so broken JSON comes back as a failed
    // command.
    EXPECT_EQ(Ask(1008, TextBytes("{")), failed);
    // Announces a text far longer than the command. The length is refused before any of the text
    // is read.
    EXPECT_THAT(Ask(1002, Int32(2147483647)), HasSubstr("Not enough space for reading."));
    EXPECT_THAT(Ask(1002, Int32(-1)), HasSubstr("negative length"));

    // The destroyed object stays in the server's list, which mustn't disturb queries about others.
    Scene::DestroyNow(Find("Bar"));
    EXPECT_THAT(Ask(1006, IdRecord(IdOf("Panel"))), HasSubstr("[")) << "others are still shown";
    // Announces 2097152 bytes and sends none of them: the length alone ends the connection.
    viewer->Send(Int32(1 << 21));
    EXPECT_EQ(Hear(), "closed") << "a frame that is too long";
}

TEST_F(InspectorTest, CanBeSwitchedOffByItsViewer) {
    Ask(1001);
    // Switches off the object that carries the server itself. The reply still has to arrive before
    // the connection closes.
    EXPECT_THAT(Ask(1002, IdRecord(server->Object()->InstanceId(), R"(,"m_bActive":false)")), HasSubstr("Server"));
    EXPECT_EQ(Hear(), "closed");
    EXPECT_FALSE(Inspector::MainServer::Instance().Server());
    server->Object()->SetActive(true);
    EXPECT_NE(Port(), 0);
}

TEST_F(InspectorTest, ServesTheNewestViewer) {
    // The answer proves that the first viewer is connected before the second one arrives.
    Ask(1001);
    Testing::PlainSocket second(Port());
    EXPECT_EQ(Hear(), "closed");
    EXPECT_EQ(Scene::All<Inspector::RemoteServer>().size(), 1u);
    canvas->Add<Inspector::RemoteServer>();
    // Gives the surplus component time to remove itself.
    Testing::StepFrames(2);
    EXPECT_EQ(Scene::All<Inspector::RemoteServer>().size(), 1u) << "a second server removes itself";
}

TEST_F(InspectorTest, TheViewerMirrorsTheScene) {
    using Data = Inspector::ShowPanelDataSet;
    // Uses the real client in place of the raw socket, so both ends of the protocol are tested
    // against each other.
    Inspector::NetClient client;
    client.Connect("127.0.0.1", Port());
    const auto ask = [&](Inspector::NetCmd id, const std::string& text) {
        int updates = 0;
        // Counts the updates of this request alone. The client handles replies only in Update,
        // hence the call in the waiting loop.
        Inspector::S2CHandlers::Instance().OnUpdateData = [&updates] { ++updates; };
        client.SendCmd(Inspector::Cmd(id, text));
        EXPECT_TRUE(Testing::WaitUntil(
            [&] {
                client.Update();
                return updates > 0;
            },
            Testing::FrameSeconds));
    };
    ask(Inspector::NetCmd::C2S_CmdQueryAllObjs, "");
    const auto panel = Data::TryGetGameObj(IdOf("Panel"));
    const auto root = Data::TryGetGameObj(IdOf("Canvas"));
    ASSERT_TRUE(panel && root);
    // Taken while the root is collapsed, when the next object is the one behind its children. Once
    // it is expanded, Panel comes next, and the collapsed Panel leads on to this same object.
    const auto behindRoot = Data::GetNextGameObj(root);
    root->m_bExpand = true;
    EXPECT_EQ(Data::GetNextGameObj(root), panel);
    EXPECT_EQ(Data::GetNextGameObj(panel), behindRoot);
    EXPECT_EQ(Data::GetPreGameObj(panel), root);
    EXPECT_EQ(Data::GetPreGameObj(Data::ms_lstRootRDObjs.front()), nullptr);

    ask(Inspector::NetCmd::C2S_QueryComponent, Inspector::Serialize(*Data::TryGetGameObj(IdOf("Bar"))));
    ASSERT_EQ(Data::ms_currentSelectComps.size(), 2u);
    Find<Slider>("Canvas/Panel/Bar")->SetMax(9);
    // Chooses the viewer's own slider as the target before asking, so that the 9 set in the game
    // can arrive there.
    Data::ms_remoteComponent = Data::ms_remoteGameObject->Get<Slider>();
    ask(Inspector::NetCmd::C2S_GetComponentProperty, Inspector::Serialize(*Data::ms_currentSelectComps[0]));
    EXPECT_EQ(Data::ms_remoteComponent.As<Slider>()->Max(), 9);

    Data::ClearAllData();
    EXPECT_TRUE(Data::ms_GameObjDict.empty());
}

TEST(Cmd, WritesAndReadsWithinItsBuffer) {
    using Inspector::Cmd, Inspector::CmdIOError;
    Cmd full;
    // 256 numbers of 4 bytes fill the default buffer of 1024 exactly, so the next one must throw.
    for (int i = 0; i < 256; ++i) full.WriteInt32(i);
    try {
        full.WriteInt32(256);
        ADD_FAILURE();
    } catch (const CmdIOError& error) {
        EXPECT_STREQ(error.what(), "[UsCmdIOError] Not enough space for writing.");
    }

    // Even size 0 has the reserve of 200 bytes, of which this test uses 16.
    Cmd cmd(0);
    cmd.WriteInt16(2001);
    cmd.WriteFloat(1);
    cmd.WriteBool(true);
    cmd.WriteString("é");
    // In order: 2001 in two bytes, 1.0 as a float, the bool as a number of four bytes, and the
    // text's length. That is 2, as it counts the bytes of "é" in UTF-8.
    EXPECT_EQ(cmd.Written(), "\xD1\x07\x00\x00\x80\x3F\x01\x00\x00\x00\x02\x00\x00\x00\xC3\xA9"s);
    EXPECT_EQ(cmd.ReadInt16(), 2001);
    EXPECT_EQ(cmd.ReadFloat(), 1);
    EXPECT_TRUE(cmd.ReadBool());
    EXPECT_EQ(cmd.ReadString(), "é");
}

TEST_F(InspectorTest, ScriptsAskForTypes) {
    EXPECT_EQ(Eval<bool>("RemoteDebugger.Util.GetTypeByName('Engine.Slider') == Engine.Slider"), true);
    EXPECT_EQ(Eval<bool>("RemoteDebugger.Util.GetTypeByName('no type') == nil"), true);
    EXPECT_EQ(Eval<bool>("RemoteDebugger.Util.IsAsset('Engine.Texture')"), true);
    EXPECT_EQ(Eval<bool>("RemoteDebugger.Util.IsAsset('float')"), false);
}

TEST_F(InspectorTest, StaysShutWithoutPermission) {
    // Permission is checked when the server is enabled, so it has to be off before the lock is
    // set.
    server->SetEnabled(false);
    Game::PackageInfo::Instance->isLocked = true;
    Testing::ExpectError("The scene inspector is refused");
    server->SetEnabled(true);
    EXPECT_EQ(Port(), 0);
    // Lifts the lock, so that only the missing address can keep the port shut in the second half.
    Game::PackageInfo::Instance->isLocked = false;
    Game::ToolServer::address.clear();
    server->SetEnabled(false);
    server->SetEnabled(true);
    EXPECT_EQ(Port(), 0) << "the command line asks for no ports";
}
