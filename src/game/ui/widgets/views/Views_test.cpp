/*
 * Runs the render views, the screen capture, the rolling background and the level map in small
 * scenes built from JSON. Each test adds its objects, drives them through Lua or direct calls,
 * steps time where the result needs it, and then checks objects, pixels or notes.
 */
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/scene/Scene.h"
#include "game/ui/widgets/views/RenderViews.h"
#include "testing/Log.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Testing;

using ViewTest = UiTest;

TEST_F(ViewTest, AViewKeepsOneTextureAndItsLayerOnAnUnknownName) {
    Add(R"({"name": "View", "components": [{"type": "Camera"},
        {"type": "Game.UI_GameRT", "camera": ".", "root": ".", "rtScale": 0.5}]})");
    const Ref<Camera> camera = Find<Camera>("View");
    RunLua("it = find('View'):Get('Game.UI_GameRT')  it:Show()  first = it.renderTexture  it:Show()");
    // The second `Show` must reuse the texture that the first one made.
    EXPECT_TRUE(Eval<bool>("first == it.renderTexture"));
    EXPECT_EQ(camera->target->Width(), 640);

    ExpectError("no layer \"Nowhere\"");
    RunLua("it:SetCullingMask('UI')  it:SetCullingMask('Nowhere')  Engine.Scene.DestroyNow(it)");
    // The failed second call must leave the mask of the first in place; destroying the component
    // then clears the camera's target.
    EXPECT_EQ(camera->layers, 1 << Find("View")->Layer());
    EXPECT_FALSE(camera->target);
}

TEST_F(ViewTest, ATurnedCaptureHasTheTopOnTheRightAndIsSavedOnlyAmongTheData) {
    Add(R"({"components": [{"type": "UiRect", "anchoredPosition": [-600, 320]}, {"type": "Image", "color": [1, 0, 0, 1]}]})");
    StepSeconds(1); // the settings have faded the screen in
    Ref<Texture> picture;
    Game::CaptureScreen::TakeShot([&](Ref<Texture> shot) { picture = shot; }, Game::CaptureScreen::TurnedClockwise);
    StepFrames(2);
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->Width(), 720);
    // The red image lies in the top left corner. A clockwise turn brings the top to the right and
    // the left to the top, so red is looked for 10 pixels from both edges of the 720 by 1280
    // picture.
    EXPECT_EQ(picture->Pixel(710, 1270), (Color{1, 0, 0, 1}));
    // The path climbs out of its folder through "..", so saving has to throw.
    EXPECT_ANY_THROW(Game::CaptureScreen::Save("/tmp/../capture.png", picture));
}

TEST_F(ViewTest, ABackgroundRollsWithoutASeamAndStopsAfterFractionalSteps) {
    Add(R"({"name": "Back", "components": [{"type": "Game.ScrollTexture", "MaxSpeedMul": 3, "AddSpeed": 0.1,
        "scrolls": [{"MoveSpeed": 100, "Texture": "Strip"}]}], "children": [{"name": "Strip", "components": [{"type": "UiRect"}]}]})");
    RunLua("it = find('Back'):Get('Game.ScrollTexture')  for i = 1, 3 do it.bStart = true end");
    StepFrames(6);
    EXPECT_THAT(PlaceOf("Strip"), IsAt(-60, 0));
    // Strip and clone stay 100 apart, -60 and 40, so one follows the other without a gap.
    EXPECT_THAT(PlaceOf("Strip_Clone"), IsAt(40, 0));
    RunLua("for i = 1, 3 do it.bStart = false end");
    EXPECT_FALSE(Eval<bool>("it.bStart"));
}

TEST_F(ViewTest, TheLevelMapMarksPointsMovesItsCameraAndHearsTaps) {
    const ObjectPtr map = Add(R"({"name": "Map", "components": [{"type": "Game.UI_LevelMapBg", "selfCamera": "Eye",
        "objEffs": ["Mark"], "materialLight": ["Materials/Skin"], "lineWidth": [1], "cameraPos": ["View"],
        "curve": {"keys": [{"time": 0, "value": 0}, {"time": 1, "value": 1}]}}], "children": [
        {"name": "Eye", "components": [{"type": "Camera"}]}, {"name": "Mark", "active": false},
        {"name": "View", "children": [{"name": "3", "position": [20, 0, -5]}]},
        {"name": "Level_2", "children": [{"name": "1"}, {"name": "2", "position": [10, 0, 0]},
          {"name": "7", "position": [20, 0, 0], "children": [{"tag": "ProcesserBtn", "components": [{"type": "BoxCollider"}]}]}]}]})");
    const auto shownLines = [&] {
        return std::ranges::count_if(map->AllBelow<LineRenderer>(), [](const auto& line) { return line->IsEnabled(); });
    };
    RunLua("Bg = Game.UI_LevelMapBg  Bg.ShowLevel(2, 0, 9)");
    // Nine levels are asked for but the row has three points, which makes two lines.
    EXPECT_EQ(shownLines(), 2);
    // Two levels leave one line. Line type 5 has no material or width, so the extra call must add
    // nothing.
    RunLua("Bg.ShowLevel(2, 0, 2)  find('Map'):Get('Game.UI_LevelMapBg'):ShowLine(1, 2, 5)");
    EXPECT_EQ(shownLines(), 1);
    EXPECT_TRUE(IsShown("Level_2/2/Mark(Clone)") && !IsShown("Level_2/7/Mark(Clone)"));

    // Chapter 9 has no camera entry and falls back on "View", whose child "3" stands in front of
    // point "7". The second listener replaces the first, so only "level" may be noted.
    RunLua("Bg.AddListener(noting('old'))  Bg.AddListener(noting('level'))  Bg.MoveCamera(9, 3)");
    // The curve ends at 1 second, so the camera has arrived before the press.
    StepSeconds(1.1);
    Press(Vec2{});
    EXPECT_EQ(Notes(), "level 7");
}
