/*
 * Checks the layout widgets from outside: each test builds objects, mostly from JSON, lets the
 * components act, and compares what arrives at canvases, renderers, rectangles or the device. Some
 * tests change components through Lua, which also exercises their script access. Where a result is
 * expected only after a frame, StepFrames comes before the checks.
 */
#include "engine/device/Device.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/assets/AssetCache.h"
#include "game/config/settings/GSetting.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Testing;

using LayoutTest = UiTest;

TEST_F(LayoutTest, ADepthGoesToACanvasOrToRenderers) {
    Add(R"({"name": "A", "components": [{"type": "Game.UIDepth", "order": 5}],
            "children": [{"name": "Spark", "components": [{"type": "MeshRenderer"}]}]})");
    // The JSON names no canvas for A, so the test counts on the component to provide it, before a
    // frame has been stepped.
    EXPECT_EQ(Find<Canvas>("A")->sortingOrder, 5);
    // Turning isUI off sends the order to the renderer on the child instead of to a canvas. The
    // order changes as well, so a leftover 5 cannot pass for the new value.
    RunLua("local it = find('A'):Get('Game.UIDepth')  it.order, it.isUI, it.NeedUpdate = 8, false, true");
    StepFrames();
    EXPECT_EQ(Find<MeshRenderer>("Spark")->sortingOrder, 8);
}

TEST_F(LayoutTest, ADepthLeavesAnEffectInItsPlace) {
    const ObjectPtr effect = Scene::New("Effect");
    // Neither position nor scale is a default value, so a component that reset them would be
    // noticed.
    effect->SetPosition({1, 2, 20});
    effect->SetLocalScale(Vec3::One * 0.02f);
    effect->Add("Game.UIDepth");
    StepFrames();
    EXPECT_THAT(effect->Position(), IsAt(1, 2, 20));
    EXPECT_EQ(effect->LocalScale(), Vec3::One * 0.02f);
}

TEST_F(LayoutTest, ALayersOffsetDoesNotClimb) {
    const ObjectPtr object = Add(R"({"components": [{"type": "MeshRenderer"},
        {"type": "Game.SetLayers", "prefabLayer": "UI", "prefabAddOrderLayer": 3}]})");
    // Switching off and on applies the component again. If it added its offset to its own earlier
    // result, the order would end up higher than expected.
    object->SetActive(false);
    object->SetActive(true);
    StepFrames();
    EXPECT_EQ(object->Get<MeshRenderer>()->sortingOrder, 6);
}

TEST_F(LayoutTest, TheScreenSleepsAgainWhenTheLastKeeperIsGone) {
    // The starting value is read, not assumed, so the test holds whatever the device's setting
    // was.
    const int before = Device::Facts().screenSleep;
    const ObjectPtr older = Add(R"({"components": [{"type": "Game.SetScreenSleep"}]})");
    const ObjectPtr younger = Scene::Copy(older);
    // The first keeper goes first, which shows that the setting depends on any keeper being left
    // and not on the one that came first.
    Scene::DestroyNow(older);
    EXPECT_NE(Device::Facts().screenSleep, before);
    Scene::DestroyNow(younger);
    EXPECT_EQ(Device::Facts().screenSleep, before);
}

TEST_F(LayoutTest, ScreensShrinkToTheSafeAreaOfAListedDevice) {
    // Model and resolution are set before a screen is built, because widthOf reads the width
    // straight after Init, with no frame between.
    Device::Facts().model = "Notched phone";
    Screen::SetResolution(2400, 1080);
    const auto widthOf = [&](const std::string& screen) {
        const ObjectPtr root =
            Add(R"({"name": ")" + screen + R"(", "components": [{"type": "CanvasScaler", "match": 1}],
            "children": [{"name": "Safe", "components": [{"type": "UiRect"},
                                                         {"type": "Game.ModifyUISafePos", "canvasScaler": ".."}]}]})");
        RunLua("find('" + screen + "/Safe'):Get('Game.ModifyUISafePos'):Init('" + screen + "')");
        return Find<UiRect>(screen + "/Safe")->Width();
    };
    // Device and resolution are the same for both screens, so the different widths come from the
    // name that Init is given.
    EXPECT_NEAR(widthOf("UI_Shop"), 1440, 1);
    EXPECT_NEAR(widthOf("UI_Main"), 1520, 1);
}

TEST_F(LayoutTest, AnEffectIsShownAtItsDepth) {
    Game::AssetCache::Init();
    Game::GSetting::Initialize();
    Add(R"({"name": "Glow", "components": [{"type": "Game.UI_Effect", "effectId": 1, "isUI": false, "order": 7}]})");
    StepFrames();
    const auto effect = Find("Glow")->Child(0);
    // An assertion, not an expectation: the lines after it use the child and must not run without
    // one.
    ASSERT_TRUE(effect);
    EXPECT_EQ(effect->LocalPosition(), Vec3());
    EXPECT_EQ(effect->Below<Renderer>()->sortingOrder, 7);
}
