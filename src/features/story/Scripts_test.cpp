/*
 * Plays short comics from script text and compares what Lua sees of them with expected strings.
 * The first test evaluates a table of expressions against one running comic, so a row works on the
 * state that earlier rows left, and the last row ends it. The second runs a comic in a fast mode
 * and checks that it ends.
 */
#include "features/live2d/Live2DInterface.h"
#include "testing/ComicTest.h"

using namespace Testing;

namespace {
// What scripts reach of the comics, besides what the sample's own scripts use.
TEST_F(ComicTest, ScriptsReachItsMethods) {
    // GotoSecion('end') runs the set config line, so its row reads 1 for wet; the wait after it
    // keeps the comic open for the later rows.
    AddFile("Setting/Cartoon/school/rain.txt",
            "section start\n wait input\nsection end\n set config wet 1\n wait input\n");
    PlayFile("school/rain");
    RunLua(R"(Manager = Game.CartoonMgr
              auto = screen.cartoonAutoPlay
              histories = Manager.NewHistories())");
    // A call that returns nothing gives nil, so in 'a() or b' both run and b is compared. Order
    // matters: ClickPlaySpeedType(7) leaves the index at 2, which the row before it has chosen.
    const std::pair<const char*, const char*> cases[] = {
        {"Manager.IsPlaying()", "true"},
        {"screen:GetCartoonName()", "school/rain"},
        {"screen:GetCartoonNameForContro()", "school"},
        {"screen:GetCartoonNow():IsWaiting()", "false"},
        {"screen:CurrStep()", "2"},
        {"screen:GotoSecion('end') or Manager.GetCartoonTempConfig('wet')", "1"},
        {"Manager.GetName('nobody')", ""},
        {"Manager.GetMatchWidthOrHeight()", "0.0"},
        {"screen:SetChoice(0, 'Yes', 'start') or screen:Choice(0) or screen:CurrStep()", "2"},
        {"screen:ClearChoice()", "nil"},
        {"screen:AddHistory(Manager.History()) or screen:GetHistories(histories) or #histories", "1"},
        {"screen:ShowMenu(false) or screen:ShowAllUI(true) or screen:SetInputIgnore()", "nil"},
        {"screen:DisableCameraMask() or Engine.Camera.Main().layers", "0"},
        {"screen:RevertCameraMask() or Engine.Camera.Main().layers", "-1"},
        {"screen:IsAutoLive2DVoice()", "true"},
        {"Manager.SpeedModeValue", "5.0"},
        {"auto.autoPlayConfig.playSpeedIndex", "1"},
        {"auto:ClickPlaySpeedType(2) or auto.autoPlayConfig.playWaitTimeNow", "1.0"},
        {"auto:ClickPlaySpeedType(7) or auto.autoPlayConfig.playSpeedIndex", "2"},
        {"auto.cartoonsConfig[0]:GetUnLockCondition()[2]", "1"},
        {"auto:ClickAutoChange(false) or #auto.listAutoChangeCartoons", "0"},
        {"auto:SetSuspend() or auto:SetContinue()", "nil"},
        {"Game.Cartoon.Section.isFastRun", "false"},
        {"Game.Cartoon.Section.isVaryFastRun", "false"},
        {"UI.Open('UI_StoryFade') and Game.UI_StoryFade.FadeIn(0)", "nil"},
        {"Game.TimelineMgr.Ins:Stop() or Game.TimelineMgr.Ins:Reset() or Game.TimelineMgr.Ins:DestroyAll()", "nil"},
        {"Game.TimelineMgr.Ins.cullingMask", "0"},
        {"Game.TimelineMgr.Ins.pool:LoadTexture('none')", "nil"},
        {"LuaSkipMovie():CallSkip()", "nil"},
        {"Manager.CleanData() or #Manager.cartoons", "0"},
        {"screen:End() or Manager.IsPlaying()", "false"},
    };
    ExpectError("none");
    // The inner parentheses turn a call without results into nil, since tostring raises an error
    // when it gets no argument at all.
    for (const auto& [expression, value] : cases)
        EXPECT_EQ(Eval(std::string("tostring((") + expression + "))"), value) << expression;
    EXPECT_EQ(ends, 1);
}

// Looking at a comic step by step: without any waiting, and with a pause after each command.
TEST_F(ComicTest, RunsThroughWithoutWaiting) {
    RunLua("Game.Cartoon.Section.isVaryFastRun = true");
    Play("wait input\n wait second 5\n set title ui.story.skip");
    // Half a second is less than the 5 of the wait, and no tap is sent, so the end shows that both
    // waits were passed over.
    StepSeconds(0.5);
    EXPECT_EQ(ends, 1);
}
} // namespace
