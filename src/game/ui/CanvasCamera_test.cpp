/*
 * Checks that the two lasting cameras are made only once, and that each effect path gets a single
 * camera at a place of its own. The first test works through Lua, the second calls UIEffectCamera
 * directly and reads positions and depth from the scene.
 */
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/ui/CanvasCamera.h"
#include "testing/GameTest.h"

using namespace Engine;
using namespace Game;

namespace {
class CanvasCameraTest : public Testing::GameTest {
  protected:
    void SetUp() override { StartServices(); }

    // Returns the x of each effect camera, in ascending order.
    static std::vector<float> EffectCameraPlaces() {
        std::vector<float> places;
        for (const auto& camera : Scene::All<UIEffectCamera>()) places.push_back(camera->Object()->Position().x);
        std::ranges::sort(places);
        return places;
    }
};

TEST_F(CanvasCameraTest, ScriptsMakeEachCameraOnce) {
    // Keeps the first cameras in Lua globals and initializes again; if either had been made anew,
    // the comparisons below would fail.
    RunLua(R"(Game.CanvasCamera.Initialize()  Game.BackgoundCamera.Initialize()
              canvas, background = Game.CanvasCamera.Camera, Game.BackgoundCamera.Camera
              Game.CanvasCamera.Initialize()  Game.BackgoundCamera.Initialize())");

    for (const char* claim : {"canvas == Game.CanvasCamera.Camera", "background == Game.BackgoundCamera.Camera",
                              "background.object.name == 'BackgroundCamera'", "Game.CanvasCamera.Root.name == 'UI'",
                              "not Game.CanvasCamera.BlurCamera.enabled"})
        EXPECT_TRUE(Eval<bool>(claim)) << claim;
}

TEST_F(CanvasCameraTest, EachEffectHasOneCameraApartFromTheOthers) {
    UIEffectCamera::Spawn("Particle/Hit.prefab", 0, 0, /*scale=*/1, /*order=*/1);
    UIEffectCamera::Spawn("Particle/Death.prefab", 0, 0, /*scale=*/1, /*order=*/1);
    EXPECT_THAT(EffectCameraPlaces(), testing::ElementsAre(0, 20));

    UIEffectCamera::HideAll();
    UIEffectCamera::Spawn("Particle/Death.prefab", 0, 0, /*scale=*/1, /*order=*/5);
    // Only 20 is listed, as the hidden camera at 0 isn't found. A new camera for the same path
    // would stand at 40. This is an ASSERT because the next line takes element 0, whose depth must
    // come from the second Spawn.
    ASSERT_THAT(EffectCameraPlaces(), testing::ElementsAre(20));
    EXPECT_EQ(Scene::All<UIEffectCamera>()[0]->Object()->Get<Camera>()->depth, 5);
}
} // namespace
