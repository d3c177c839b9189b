#include "app/devtools/ToolServer.h"
#include "app/devtools/gm/CmdParams.h"
#include "app/devtools/gm/DebugEditor.h"
#include "app/devtools/gm/DevelopPanel.h"
#include "app/devtools/gm/ErrorLog.h"
#include "app/devtools/gm/GM.h"
#include "app/devtools/gm/LogPanel.h"
#include "app/devtools/gm/NewGM.h"
#include "app/devtools/gm/WriteLog.h"
#include "app/devtools/panels/ResourceTimePanel.h"
#include "engine/device/Device.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/account/Player.h"
#include "game/package/PackageInfo.h"
#include "testing/UiTest.h"
#include <sstream>

using namespace Engine;
using namespace Game;
using testing::HasSubstr, testing::StartsWith;

namespace {
class GmTest : public Testing::UiTest {
  protected:
    static void LogTimes(int count, std::string_view text, Log::Kind kind = Log::Kind::Log) {
        for (int i = 0; i < count; ++i) LogPanel::OnLogCallback(text, "trace", kind);
    }

    Ref<LogPanel> AddLogPanel() {
        return Add(R"({"name": "Panel", "template": "Prefabs/UI/Parts/GmLogPanel"})")->Get<LogPanel>();
    }

    std::string Row(int index) {
        return TextOf("Panel/ObjLogs/ScrollRect/Mask/Grid/" + std::to_string(index) + "/TxtLog");
    }
};

std::string ReadAll(TcpClient& client, ToolServer& server) {
    std::string text;
    char bytes[256];
    EXPECT_TRUE(Testing::WaitUntil([&] {
        server.Poll();
        const auto size = client.TryReceive(bytes, sizeof bytes);
        if (size && *size > 0) text.append(bytes, *size);
        return size.has_value();
    }));
    return text;
}
} // namespace

TEST_F(GmTest, TheLogPanelPagesCountsAndFilters) {
    const auto panel = AddLogPanel();
    panel->OnButtonClickClear();
    LogTimes(100, "again", Log::Kind::Error);
    EXPECT_EQ(LogPanel::AllMessages().size(), 1u);
    EXPECT_EQ(LogPanel::AllMessages()[0].nCount, 100);
    EXPECT_EQ(LogPanel::AllMessages()[0].Content, "<color=red>again</color>");

    panel->OnButtonClickClear();
    for (int i = 1; i <= 24; ++i) LogTimes(1, "entry " + std::to_string(i));
    panel->OnChangePageIndex(0);
    EXPECT_EQ(TextOf("Panel/ObjLogs/Btns/ObjPage/TxtPage"), "1 / 2");
    Tap("Panel/ObjLogs/Btns/BtnNextPage");
    EXPECT_EQ(TextOf("Panel/ObjLogs/Btns/ObjPage/TxtPage"), "2 / 2");

    LogTimes(1, "wrong", Log::Kind::Exception);
    Tap("Panel/ObjLogs/ObjToggles/ToggleNormal");
    EXPECT_EQ(panel->GetMaxPageIndex(), 1);
    Tap("Panel/ObjLogs/ObjToggles/ToggleError");
    EXPECT_EQ(panel->GetMaxPageIndex(), 0);
}

TEST_F(GmTest, CommandsRememberTheirParameters) {
    EXPECT_EQ(NewGM::GetPair({.Desc_Value0 = "ENUM.Level|Low:1:High:2"})[0].Value, "1");
    EXPECT_EQ(NewGM::GetPair({.Desc_Value0 = "a|null", .Desc_Value2 = "behind a gap|1"}).size(), 1u);

    AddFile("Setting/GM/Test.txt", "INT\tSTR\tSTR\tSTR\tINT\tSTR\tSTR\n-\n"
                                   "Type\tLan\tDesc\tCode\tTarget\tDesc_Value0\tDesc_Value1\n"
                                   "1\tAdd\tadd\t\"{0}+{1}\"\t0\ta|3\tb|4\n1\tNone\tnone\t\t0\n");
    RunLua("GM.DoCommand = function(target, text) note(target, text) end");
    const auto commands = NewGM::input("GM/Test.txt")->cmdTemplate;
    ASSERT_EQ(commands.size(), 1u) << "a row without a command is none";

    EXPECT_TRUE(NewGM::Perform(commands[0], 7, {"7", "null"}));
    EXPECT_EQ(Notes(), "CL 7+4") << "without its quotes";
    EXPECT_EQ(NewGM::GetSaveCmd("1-7"), "null|7|4");
    EXPECT_EQ(NewGM::input("GM/Test.txt")->cmdTemplate[0]->Params[0].Value, "7");
    EXPECT_FALSE(NewGM::Perform(std::make_shared<NewGM::CmdTemplate>(), 0, {}));
    RunLua("GM.DoCommand = function() return 'it went wrong' end");
    EXPECT_FALSE(NewGM::Perform(commands[0], 7, {}));
}

TEST_F(GmTest, TheCommandPanelOpensOnTheLastCommand) {
    GM::Create();
    const auto press = [](std::string_view button) {
        Find<Button>("UI_GM/" + std::string(button))->Click();
        Testing::StepFrames();
    };
    press("Buttons/Commands");
    EXPECT_TRUE(IsShown("UI_GM/Panels/PanelScroll/Time"));
    const auto panel = Find<NewGM>("UI_GM/Panels/Commands");
    panel->scrollOnClick(NewGM::CmdType::Fight);
    press("Panels/Commands/CmdPanel/PerfromBtn");
    EXPECT_EQ(TextOf("UI_GM/Panels/Commands/CmdPanel/Tip"), "Choose a command first");
    press("Panels/Commands/CmdPanel/CmdList/Mask/CmdBtn");
    const std::string tip = TextOf("UI_GM/Panels/Commands/CmdPanel/Tip");

    press("Buttons/Log");
    EXPECT_FALSE(panel->IsActive());
    press("Buttons/Commands");
    EXPECT_EQ(TextOf("UI_GM/Panels/Commands/CmdPanel/Tip"), tip);
    EXPECT_TRUE(IsShown("UI_GM/Panels/Commands/CmdPanel/Params/Param"));
    press("Panels/Commands/CmdPanel/PerfromBtn");
    EXPECT_FALSE(panel->IsActive());
}

TEST_F(GmTest, TheSamplesCommandsRunAsLua) {
    DebugEditor::Run("CL result = 1+1");
    EXPECT_EQ(Eval<int>("result"), 2);
    DebugEditor::Run("noblank");
    DebugEditor::Run(" starts with one");

    Testing::ExpectError("GM: ");
    DebugEditor::Run("CL return nonsense +");
}

TEST_F(GmTest, TheServerAnswersToolsAndRefusesWebPages) {
    ToolServer::address = "127.0.0.1";
    ToolServer server(0, [](const auto& peer) { peer->Send("heard " + std::exchange(peer->received, {})); });

    TcpClient tool;
    tool.Connect(Endpoint("127.0.0.1", server.Port()));
    tool.Send("hello", 5);
    EXPECT_EQ(ReadAll(tool, server), "heard hello");

    TcpClient page;
    page.Connect(Endpoint("127.0.0.1", server.Port()));
    page.Send("GET / HTTP/1.1\r\n", 16);
    EXPECT_EQ(ReadAll(page, server), "");

    ToolServer::address = "0.0.0.0";
    EXPECT_THROW(ToolServer(0, nullptr), Error) << "other machines need a token";
}

TEST_F(GmTest, ErrorsGoToTheServerOnceAndWithoutSecrets) {
    Player::OnOfflineLogin();
    Player::me->id = 5;
    Player::EntryFlag = true;
    RunLua("PlayerLogic.ClientError = function(model, text) note(text) end");
    ErrorLog::Ins().SetOpen(true);
    for (int i = 0; i < 3; ++i) ErrorLog::Ins().OnErrorCallBack("bad token=abc\nhere", "", Log::Kind::Error);
    ErrorLog::Ins().OnErrorCallBack("fine", "", Log::Kind::Warning);

    for (int i = 0; i < 4; ++i) {
        Testing::StepSeconds(1.1f);
        ErrorLog::Ins().Update();
    }
    EXPECT_EQ(Notes(), "bad ***<br>here;");
}

TEST_F(GmTest, TheBubbleCollectsErrorsForAWindow) {
    RunLua("Game.DevelopPanel.Init('code')");
    Testing::AllowError("went wrong");
    Log::Error("no _MainTex went wrong"); // is known
    Log::Error("it went wrong");
    Tap("UI_LogBubble(Clone)/Panel/Button");
    EXPECT_EQ(DevelopPanel::GetLogList().size(), 1u);
    EXPECT_THAT(DevelopPanel::GetTrackBack(0), StartsWith("0. it went wrong"));
    EXPECT_EQ(Eval<bool>("UI.IsOpen('UI_DevelopLog')"), true);
    RunLua("Game.DevelopPanel.ins:ShowTrackBack('all of it')  Game.DevelopPanel.ins.BtnCopyTxt:Click()");
    EXPECT_EQ(Device::Clipboard(), "all of it");

    DevelopPanel::Destroy();
    EXPECT_TRUE(DevelopPanel::GetLogList().empty());
}

TEST_F(GmTest, ResourceTimesAreSortedByTheirColumns) {
    GM::Create();
    Testing::StepSeconds(1);
    ResourceTimePanel::End(0, "slow");
    ResourceTimePanel::Begin();
    ResourceTimePanel::End(0, "fast");
    ResourceTimePanel::End(3, "none");

    const auto panel = Add(R"({"name": "Times", "children": [{"name": "Row", "children": [
      {"name": "ResourceName", "components": [{"type": "UiText"}]}, {"name": "LoadTime", "components": [{"type": "UiText"}]},
      {"name": "InstantiationTime", "components": [{"type": "UiText"}]},
      {"name": "OpenUiTime", "components": [{"type": "UiText"}]}]}]})")
                           ->Add<ResourceTimePanel>();
    panel->Template = Find("Times/Row");
    panel->ClickRefresh();
    panel->LoadTimeClickSort();
    EXPECT_EQ(TextOf("Times/Row(Clone)/ResourceName"), "Resource");
    const auto rows = panel->Object()->Children();
    EXPECT_EQ(rows.at(2)->Child("ResourceName")->Get<UiText>()->Text(), "slow");
    panel->LoadTimeClickSort();
    EXPECT_EQ(rows.at(4)->Child("ResourceName")->Get<UiText>()->Text(), "slow");
}

TEST_F(GmTest, APackageWithoutToolsStartsNone) {
    PackageInfo::Instance->isLocked = true;
    Testing::ExpectError("is refused: this package has no developer tools.");
    RunLua("Game.GM.Create()  Game.DebugEditor.Create()  Game.DevelopPanel.Init('')  Game.Utils.SetGMEnabled(true)");
    EXPECT_FALSE(GM::Ins);
    EXPECT_FALSE(DebugEditor::Ins);
}

TEST(WriteLog, ListsTheCostliestCommandsFirst) {
    Profiler::Init();
    for (int i = 0; i < 7; ++i) Profiler::Statistics4cs(8, 0.001f);
    Profiler::Statistics4cs(9, 0.5f);
    EXPECT_EQ(Profiler::csDic[8]->Count, 7);

    std::ostringstream report;
    WriteLog::WriteTable(report, "T", Profiler::csDic, /*totalFrame=*/2, Profiler::totalTimeOfcs);
    EXPECT_TRUE(Profiler::csDic.empty());
    const auto lines = Text::Split(report.str(), "\n");
    EXPECT_THAT(lines.at(2), StartsWith("ShortCD\t1\t0.500"));
    EXPECT_THAT(lines.at(3), HasSubstr("CastSkill\t7\t0.001\t0.001\t0.004\t3.000\t0.007"));
}
