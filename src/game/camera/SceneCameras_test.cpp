/*
 * Plays out camera movement in a small scene and checks where the camera ends up. SetUp builds a
 * fresh holder with a camera below it for each test, so turning the holder carries its children
 * along. The tests then set a component up, let time pass or send it a drag, and compare positions
 * and angles, mostly with a tolerance.
 */
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/camera/CameraMoveMath.h"
#include "game/camera/SceneCameras.h"
#include "testing/GameTest.h"
#include "testing/Near.h"

using namespace Engine;
using Game::CameraMoveMath;
using Testing::IsNear;

namespace {
class SceneCamerasTest : public Testing::GameTest {
  protected:
    void SetUp() override {
        StartServices();
        holder = Scene::New("Holder");
        camera = Scene::New("Camera", holder);
        camera->Add<Camera>();
    }

    Ref<SceneObject> holder;
    Ref<SceneObject> camera;
};

TEST_F(SceneCamerasTest, ASwingEndsInFrontOfTheGirlAndLooksAtHer) {
    camera->SetLocalPosition({4, 7, -5});
    holder->Add<CameraMoveMath>();
    RunLua("Game.CameraMoveMath.setInfo(Engine.Vec3(), Engine.Vec3(), true, 1, "
           "Engine.Scene.Find('Camera'):Get('Engine.Camera'))");

    Testing::StepSeconds(1.2);
    EXPECT_THAT(camera->Position(), IsNear({0, 1.2f, 5}, 0.11f));
    EXPECT_THAT(camera->Forward(), IsNear({0, 0, -1}, 0.05f));
    EXPECT_FALSE(CameraMoveMath::IsBegin);
}

TEST_F(SceneCamerasTest, ASwingAvoidsAWall) {
    const auto wall = Scene::New("Wall");
    // A mask has a bit for each layer, while SetLayer takes an index: a mask of 8 gives layer 3.
    wall->SetLayer(std::countr_zero(static_cast<unsigned>(CameraMoveMath::mask())));
    wall->SetPosition({0, 0, 3});
    wall->Add<BoxCollider>();
    Testing::StepFrames(5);

    // The wall stands at z 3, across the way to the end point near z 5 that the test above
    // reaches, so the end must move sideways.
    EXPECT_LT(CameraMoveMath::GetCameraEndPos({}, {0, 1.2f, 0}, /*distance=*/5).x, -3);
}

TEST_F(SceneCamerasTest, ARideCameraLagsBehindATurn) {
    const struct {
        int mode;
        float turn, lag; // degrees
    } cases[] = {{3, 3.6f, 1.8f}, {3, 10, 5}, {1, 10, 0}};

    for (const auto& [mode, turn, lag] : cases) {
        const auto seat = Scene::New("Seat", holder);
        holder->SetLocalAngles({0, 90, 0});
        seat->Add<GuoShanCheCamera>()->CameraChangeMode = mode;
        Testing::StepFrames(2);

        // The turn lowers the yaw, so a lag shows as a larger yaw: 90 - 10 + 5 = 85.
        holder->SetLocalAngles({0, 90 - turn, 0});
        Testing::StepFrames();
        EXPECT_NEAR(seat->Angles().y, 90 - turn + lag, 0.05f) << turn;
    }
}

TEST_F(SceneCamerasTest, ADraggedCameraStaysWithinItsRange) {
    // The centre must be in place before the control is enabled.
    camera->SetActive(false);
    const auto control = camera->Add<InputControlCamera>();
    control->CenterRotate = {10, 20, 0};
    camera->SetActive(true);

    // 100 pixels at 0.05 degrees take 5 from the pitch of 10. The limits are 10 + 30 and 20 - 30.
    control->OnTouch(0, 100);
    EXPECT_NEAR(camera->Angles().x, 5, 0.01f);
    EXPECT_EQ(control->GetXValid(90), 40);
    EXPECT_EQ(control->GetYValid(-90), -10);
}
} // namespace
