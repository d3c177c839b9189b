#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/UiRect.h"
#include "game/account/Player.h"
#include "game/hud/controls/UI_FightElemFactor.h"
#include "testing/fight/HudTest.h"

using namespace Engine;
using namespace Game;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
const std::string SkillButtons = "Layout/Content/Shooter/Btns/Skills/";
const std::string Skill1 = SkillButtons + "Skill1"; // control 1, at (100, 0) of its group
const std::string Skill2 = SkillButtons + "Skill2"; // 150 to its right

// A square of 100 units, whose "Mark" grows while it overlaps another.
constexpr std::string_view Control = R"({
  "components": [
    {"type": "UiRect", "size": [100, 100]}, {"type": "HitArea"}, {"type": "Button"},
    {"type": "FlatCollider", "size": [100, 100]},
    {"type": "UIMultipleAnimation", "moveDatas": [
      {"moveType": "Scale", "trans": "Mark", "from": [1, 1, 1], "to": [2, 2, 2], "duration": 0.1},
      {"moveType": "Scale", "trans": "Mark", "from": [2, 2, 2], "to": [1, 1, 1], "duration": 0.1}]},
    {"type": "Game.UI_FightCollider", "anim": "."}],
  "children": [{"name": "Mark", "components": [{"type": "UiRect", "anchoredPosition": [10, 0]}]}]})";

// The root isn't named "UI_BattleFight", so the usual control paths apply. The slider's range of
// 0.5 to 3 is what UpdateData clamps a scale to.
constexpr std::string_view Layout = R"({
  "components": [{"type": "UiRect"}, {"type": "Canvas"}, {"type": "Game.UI_FightElemFactor"}],
  "children": [
    {"name": "Size", "components": [{"type": "UiRect"}, {"type": "Slider", "min": 0.5, "max": 3}]},
    {"name": "MoveJoy", "children": [{"name": "Move", "components": [{"type": "UiRect"}]}]},
    {"name": "Top", "children": [{"name": "Support", "components": [{"type": "UiRect"}]}]},
    {"name": "Content", "children": [{"name": "Shooter", "children": [
      {"name": "Btns", "components": [{"type": "UiRect", "anchoredPosition": [200, 0]}], "children": [
        {"name": "Skills", "components": [{"type": "UiRect"}], "children": [
          {"name": "Skill1", "template": "Prefabs/UI/Control",
           "components": [{"type": "UiRect", "anchoredPosition": [100, 0]}]},
          {"name": "Skill2", "template": "Prefabs/UI/Control",
           "components": [{"type": "UiRect", "anchoredPosition": [250, 0]}]},
          {"name": "Skill3", "components": [{"type": "UiRect"}]},
          {"name": "SkillGirl", "components": [{"type": "UiRect"}]},
          {"name": "Weapon", "components": [{"type": "UiRect"}]},
          {"name": "RegionCancel", "components": [{"type": "UiRect"}]}]}]}]}]}]})";

// The script screen notes what it hears. It edits control 1, and moves it as it is told.
constexpr std::string_view EditorScript = R"(
    heard = ''
    local commands = {GetChooseIndex = function() return 1 end, ChooseOneBtn = function() return true end}
    function commands.ChangePos(x, y)
        local data = layout:GetData(1)
        layout:UpdateData(1, Engine.Vec3(data.x + x, data.y + y, data.z))
    end
    function UI.Call(_, command, ...)
        if commands[command] then return commands[command](...) end
        heard = heard .. command .. '(' .. tostring((...)) .. ')'
    end)";

class LayoutEditorTest : public Testing::HudTest {
  protected:
    void SetUp() override {
        AddFile("Resources/Prefabs/UI/Control.prefab", Control);
        AddFile("Resources/Prefabs/UI/Layout.prefab", Layout);
        Screen::SetResolution(1280, 720);
        StartServices();
        Scene::New("EventSystem")->Add<EventSystem>();
        // Has to exist before the editor opens, as Started returns at once without a player.
        Player::me = std::make_shared<Player>();
        RunLua(EditorScript);
        OpenEditor();
    }

    void OpenEditor() {
        Open("Layout");
        // The script's ChangePos uses this global, which must point to the window that is open
        // now.
        RunLua("layout = UI.GetWindowGameObject('Layout'):Get('Game.UI_FightElemFactor')");
        layout = Part<UI_FightElemFactor>("Layout");
    }

    static Vec2 PlaceOf(const std::string& path) { return Part<UiRect>(path)->AnchoredPosition(); }

    Ref<UI_FightElemFactor> layout;
};

TEST_F(LayoutEditorTest, ADragMovesOnlyAControlThatThePressChose) {
    // This object has no button at or above it, so the press chooses nothing and the script isn't
    // asked.
    Press("Layout/Size");
    Drag({30, 0});
    Lift();
    StepFrames(); // a gesture ends in the first frame without a touch
    EXPECT_EQ(Eval("heard"), "");

    Press(Skill1);
    Drag({-40, 15});
    Lift();
    StepFrames();
    // The step of (-40, 15) is added to the authored (100, 0). ChangePos itself leaves no note,
    // because the script handles it as one of its commands.
    EXPECT_EQ(PlaceOf(Skill1), Vec2(60, 15));
    EXPECT_EQ(Eval("heard"), "MarkCurrent(nil)TryRollBackCurrent(true)");
}

TEST_F(LayoutEditorTest, ATouchInTheFrameAfterTheLastOneDragsNothing) {
    Press(Skill1);
    Lift();
    // There is no empty frame between the touches. If the old gesture lived on, its last point
    // would make this press a drag from one object to the other.
    Press("Layout/Size");
    StepFrames();
    EXPECT_EQ(PlaceOf(Skill1), Vec2(100, 0));
}

TEST_F(LayoutEditorTest, APinchReportsATenthOfEachChangeOfItsSpan) {
    InputFeed::Press(0, {100, 100});
    InputFeed::Press(1, {200, 100});
    // The first frame only records the span of 100, so nothing is reported yet.
    StepFrames(2);
    EXPECT_EQ(Eval("heard"), "");

    InputFeed::Move(1, {230, 100});
    StepFrames(2);
    // The span grows by 30, and a tenth of that is 3. The second frame brings no further change
    // and so no second report; the pattern allows for either way Lua prints the number.
    EXPECT_THAT(Eval("heard"), testing::MatchesRegex(R"(ChangeScaleDelta\(3(\.0)?\))"));
}

TEST_F(LayoutEditorTest, MirroringSwapsSidesAndBack) {
    // The new side reaches the group at once but the control itself only with Refresh. The scale
    // of 9 is out of range on purpose.
    RunLua("layout:UpdateData(1, Engine.Vec3(-40, 15, 9))  layout.IsReverse = true  layout:Refresh()");
    EXPECT_EQ(layout->GetData(1).z, 3) << "the slider's maximum";
    EXPECT_EQ(PlaceOf("Layout/Content/Shooter/Btns"), Vec2(-200, 0));
    // 100 - 40 gives 60, and mirroring turns it into -60 within a group that has changed sides as
    // well.
    EXPECT_EQ(PlaceOf(Skill1), Vec2(-60, 15));
    EXPECT_EQ(PlaceOf(Skill1 + "/Mark"), Vec2(-10, 0));

    // The data was never mirrored, so going back restores the place without any rounding or drift.
    RunLua("layout.IsReverse = false  layout:Refresh()");
    EXPECT_EQ(PlaceOf(Skill1), Vec2(60, 15));
    EXPECT_EQ(PlaceOf(Skill1 + "/Mark"), Vec2(10, 0));
}

TEST_F(LayoutEditorTest, TellsWhetherAChangeWouldLeaveAControlClear) {
    RunLua("control = UI.GetWindowGameObject('Layout'):Child('Content/Shooter/Btns/Skills/Skill1')");
    const std::pair<std::string, bool> cases[] = {
        {"Engine.Vec2(40, 0)", true}, {"Engine.Vec2(60, 0)", false}, {"1.8", true}, {"2.2", false}}; // the gap is 50

    // At scale 1.8 the square reaches 90 from its middle and stops short of its neighbour's edge
    // at 100; at 2.2 it reaches 110 and overlaps.
    for (const auto& [change, isClear] : cases)
        EXPECT_EQ(Eval<bool>("layout:CheckIsCollideWithOthers(control, " + change + ")"), isClear) << change;
    // The trial moves must leave no trace.
    EXPECT_EQ(PlaceOf(Skill1), Vec2(100, 0));
}

TEST_F(LayoutEditorTest, AControlShowsThatAnotherCoversIt) {
    // Frees control 1 to move while its neighbour stays fixed.
    layout->ChangeSelectCollider(Window(Skill1));
    const auto markAfterMoveBy = [this](float x) {
        layout->UpdateData(1, {x, 0, 1});
        // Long enough for the contact to be noticed and for the animation of 0.1 seconds to end.
        StepSeconds(0.5);
        return Window(Skill2 + "/Mark")->LocalScale().x;
    };

    EXPECT_FLOAT_EQ(markAfterMoveBy(0), 1);
    // Moved by 100, the middles are 50 apart and the squares overlap. The mark read here belongs
    // to the neighbour, which hasn't moved itself.
    EXPECT_FLOAT_EQ(markAfterMoveBy(100), 2);
    EXPECT_FLOAT_EQ(markAfterMoveBy(0), 1);
}

TEST_F(LayoutEditorTest, ClosingSavesTheLayoutForTheNextScreen) {
    RunLua("layout:UpdateData(1, Engine.Vec3(-40, 15, 1.25))  layout.IsReverse = true  UI.Close('Layout')");
    // Task 1002 is the one before the first and holds the mirroring. Control 1 keeps its scale in
    // 1003 + 3 + 2 = 1008, multiplied by 10000.
    EXPECT_EQ(Player::me->GetTaskValue(32, 1002), 1);
    EXPECT_EQ(Player::me->GetTaskValue(32, 1008), 12500);

    OpenEditor();
    EXPECT_EQ(PlaceOf(Skill1), Vec2(-60, 15));
    EXPECT_EQ(Window(Skill1)->LocalScale().x, 1.25f);
}

TEST_F(LayoutEditorTest, APlaceFromAWiderWindowIsBroughtOntoTheScreen) {
    for (const std::string side : {"false", "true"}) {
        RunLua("layout:UpdateData(1, Engine.Vec3(900, 15, 1))  layout.IsReverse = " + side + "  UI.Close('Layout')");
        // Only a screen that starts brings its controls back inside; UpdateData accepts the far
        // place.
        OpenEditor();
        // The group's 200, the authored 100 and the offset of 900 add up to 1200 from the middle.
        // The limit is 640 - 45 = 595, which leaves an offset of 295. Mirrored, the result is the
        // same, since the data doesn't change sides.
        EXPECT_EQ(layout->GetData(1), Vec3(295, 15, 1)); // 45 from the edge, which is 640 from the middle
    }
}
} // namespace
