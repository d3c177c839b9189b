/*
 * Plays short fights with one girl and checks where the camera stands, what it shows and which
 * state it leaves behind. The fixture provides a small animation rig and records the resting
 * position, against which the tests compare after stepping frames or seconds. Most of the camera's
 * work advances with the frames, so an expectation holds only after enough steps. The last test
 * needs no fight and feeds LookCenterControl with bare scene objects.
 */
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/camera/CameraEffects.h"
#include "game/camera/FightingCamera.h"
#include "game/camera/LookCenterControl.h"
#include "game/fight/level/GameMode.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/online/FightConfig.h"
#include "testing/Near.h"
#include "testing/fight/HudTest.h"

using namespace Engine;
using namespace Game;
using Testing::IsNear;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
class FightingCameraTest : public Testing::HudTest {
  protected:
    void SetUp() override {
        // The rig has just what the loader demands: an Animator and the child
        // root_middle/root_Camera. The child's position is the pose the animation tests expect of
        // the camera.
        AddFile("Resources/Prefabs/Camera/Sweep.prefab", R"({
          "components": [{"type": "Animator", "controller": "Animators/Sweep"}],
          "children": [{"name": "root_middle", "children": [{"name": "root_Camera", "position": [0, 2, -2]}]}]})");
        AddFile("Resources/Animators/Sweep.controller", R"({"clips": [{"name": "sweep", "length": 1}],
          "layers": [{"name": "Base Layer", "start": "sweep", "states": [{"name": "sweep", "clip": "sweep"}]}]})");
        StartFight({.girls = 1});
        // Gives the camera time to settle before its resting position is recorded.
        StepSeconds(1);
        rig = GameMode::instance->fightCamera;
        rest = Place();
    }

    Vec3 Place() const { return rig->cameraTrans->Position(); }

    Ref<FightingCamera> rig;
    Vec3 rest; // where the camera stands while the girl is at the origin
};

TEST_F(FightingCameraTest, FollowsTheSquadSmoothlyUnlessItIsHeld) {
    MoveGirl(0, {10, 0, 0});
    StepFrames(5);
    EXPECT_GT(Place().x, rest.x);
    // After five frames the camera must have covered less than half of the 10 metres, which rules
    // out a jump.
    EXPECT_LT(Place().x, rest.x + 5);
    StepSeconds(3);
    EXPECT_THAT(Place(), IsNear(rest + Vec3{10, 0, 0}, 0.05f));

    // The girl walks back to the origin, but a held camera has to stay at the 10 metre mark.
    rig->notUpdateCameraPos = true;
    MoveGirl(0, {});
    StepSeconds(1);
    EXPECT_THAT(Place(), IsNear(rest + Vec3{10, 0, 0}, 0.05f));
}

TEST_F(FightingCameraTest, TurnsScreenDirectionsByItsYaw) {
    // The pitch of 45 must not matter. At a yaw of 90, forward is +x and right is -z, so the
    // stick's (3, 4), shortened to (0.6, 0.8), becomes (0.8, 0, -0.6).
    rig->cameraTrans->SetRotation(Rotation::FromAngles(45, 90, 0));
    std::vector<Vec3> moves;
    FightingCamera::On_JoystickMove.Add([&](Vec3 direction) { moves.push_back(direction); });

    FightJoystick::onMove(Vec2());
    FightJoystick::onMove(Vec2{3, 4});
    FightJoystick::onMoveStop();
    // Two entries for three calls: a stick at zero reports nothing, while letting go reports a
    // zero direction.
    EXPECT_THAT(moves, testing::ElementsAre(IsNear({0.8f, 0, -0.6f}), IsNear({})));
    EXPECT_NEAR(rig->GetScreenDirection({0.8f, 0, -0.6f}).y, 0.8f, 0.001f);
}

TEST_F(FightingCameraTest, AScriptedMoveGoesThereAndBackAndDropsShakes) {
    const float normalFov = rig->GetCamera()->fieldOfView;
    rig->notUpdateCameraPos = true;
    rig->MoveToCamera({5, 5, 5}, Rotation::Identity, Curve::Straight(), /*_fov=*/30);
    // Would throw the camera far off for 9 seconds if it were accepted, but a move is running.
    rig->ShakeCamera(/*strength=*/5, /*time=*/9, 10, 90, /*fadeout=*/false, /*IsInDependentOfTime=*/false);
    StepSeconds(1.2);
    EXPECT_THAT(Place(), IsNear({5, 5, 5}, 0.01f));
    EXPECT_NEAR(rig->GetCamera()->fieldOfView, 30, 0.01f);

    // A field of view of 0 stands for the normal one, so the way back doesn't start from 30.
    rig->MoveBackCamera(Curve::Straight(), /*_fov=*/0);
    StepSeconds(1.2);
    EXPECT_THAT(Place(), IsNear(rest, 0.05f));
    EXPECT_NEAR(rig->GetCamera()->fieldOfView, normalFov, 0.01f);
    EXPECT_FALSE(rig->notMoveCamera);
}

TEST_F(FightingCameraTest, OnlyALongerShakeReplacesARunningOneAndItEndsAtRest) {
    const auto shake = [this](float seconds) { rig->ShakeCamera(1, seconds, 20, 90, true, false); };
    shake(1);
    shake(0.5f);
    // No frame has passed, so the value is still exactly that of the first shake; 0.5 would mean
    // that the second had replaced it.
    EXPECT_EQ(rig->ShakeRemainTime, 1);

    StepFrames(3);
    EXPECT_THAT(Place(), testing::Not(IsNear(rest, 0.05f)));
    StepSeconds(3);
    EXPECT_THAT(Place(), IsNear(rest, 0.05f));
}

TEST_F(FightingCameraTest, ASkillAnimationBorrowsTheCameraAndHidesTheHud) {
    rig->PlayCameraAnimator("Camera/Sweep.prefab");
    // Half way through the clip of 1 second. The 2 seconds further down cover its rest and the
    // smooth way back.
    StepSeconds(0.5);
    EXPECT_THAT(Place(), IsNear({0, 2, -2}, 0.2f));
    EXPECT_FALSE(IsShown("UI_HUD/Content"));

    StepSeconds(2);
    EXPECT_THAT(Place(), IsNear(rest, 0.05f));
    EXPECT_TRUE(IsShown("UI_HUD/Content"));
}

TEST_F(FightingCameraTest, OnlineItFollowsByItsStatesAndComesBackFromASkillAnimation) {
    const Vec3 view = rig->cameraTrans->Forward();
    // The flag is static and outlives the fixture, so it's set back at the end of the test.
    Online::FightConfig::_isOnline = true;

    rig->PlayCameraAnimator("Camera/Sweep.prefab");
    StepSeconds(0.5);
    EXPECT_THAT(Place(), IsNear({0, 2, -2}, 0.2f));
    StepSeconds(1);
    EXPECT_THAT(Place(), IsNear(rest, 0.05f));
    EXPECT_THAT(rig->cameraTrans->Forward(), IsNear(view, 0.01f));

    rig->MoveToCamera({5, 5, 5}, Rotation::Identity, Curve::Straight(), /*_fov=*/30);
    // No darkening has happened yet. The call itself adds the component, fades from 1 to 1 and
    // switches it off when done.
    rig->RecoverCamera(0.5f);
    StepSeconds(1.2);
    EXPECT_FALSE(rig->cameraTrans->Get<CameraDarkenRender>()->IsEnabled());
    // A shake is refused during a move, so its acceptance shows that the move has ended.
    rig->ShakeCamera(1, /*time=*/2, 20, 90, true, false);
    EXPECT_EQ(rig->ShakeRemainTime, 2) << "the move is over";

    rig->notUpdateCameraPos = true; // only the offline follow heeds it
    rig->CenterTrans = Scene::New("Centre");
    // With the centre 5 metres to the left of the girl, the line through both points along +x.
    // Mode 2 measures the 10 metres from her, hence the expected place.
    rig->CenterTrans->SetPosition(rig->playerTrans->Position() - Vec3{5, 0, 0});
    rig->LookCenterMode = 2;
    rig->Dis_CamToTarget_L = 10;
    StepSeconds(2);
    EXPECT_THAT(Place(), IsNear(rig->playerTrans->Position() + Vec3{10, 0, 0}, 0.2f))
        << "behind the girl, as seen from the centre";
    Online::FightConfig::_isOnline = false;
}

TEST_F(FightingCameraTest, AMissingSkillAnimationChangesNothing) {
    // Announces the error that the failed load is expected to log.
    Testing::ExpectError("Missing");
    rig->PlayCameraAnimator("Camera/Missing.prefab");
    EXPECT_TRUE(IsShown("UI_HUD/Content"));
    EXPECT_FALSE(rig->notMoveCamera);
}

TEST_F(FightingCameraTest, ScriptsDarkenTheSceneAndClipIt) {
    RunLua("rig = Game.GameMode.instance.fightCamera  rig:SetClippingPlanes(0.1, 5000)  rig:DarkenCamera(1, 0.2)");
    // The requested 0.1 and 5000 are held to the range from 0.3 to 1000.
    EXPECT_FLOAT_EQ(Eval<float>("rig:GetCamera().near"), 0.3f);
    EXPECT_EQ(Eval<float>("rig:GetCamera().far"), 1000);

    StepSeconds(0.5);
    const auto darkening = rig->cameraTrans->Get<CameraDarkenRender>();
    // Half way from 1 to 0.2 is 0.6; the tolerance allows for whole frames.
    EXPECT_NEAR(darkening->GetDarkenFactor(), 0.6f, 0.03f);

    RunLua("rig:RecoverCamera(0)");
    StepFrames(2);
    EXPECT_FALSE(darkening->IsEnabled());
}

TEST_F(FightingCameraTest, TheLastKillsSlowMotionEndsEvenWithTheCamera) {
    rig->SetMainCameraPos({3, 0, 3}, Rotation::Identity);
    StepFrames();
    EXPECT_LT(Time::Scale(), 1);

    // Destroys the camera while the slow motion still runs, so only its Destroyed method can
    // restore the scale.
    Scene::DestroyNow(rig);
    EXPECT_EQ(Time::Scale(), 1);
}

TEST(LookCenterControlTest, MovesAFifthOfTheWayToThePlaceOfItsMode) {
    const auto camera = Scene::New("Camera");
    const auto centre = Scene::New("Centre");
    const auto player = Scene::New("Player");

    // Mode 1 aims at 10 from the centre, mode 2 at 5 + 10 = 15 and mode 3 at 10 + 4 * 0.5 = 12. In
    // the last case the player stands on the centre, so there is no direction and the target is
    // the centre itself.
    const struct {
        int mode;
        float playerX, targetX;
    } cases[] = {{1, 5, 10}, {2, 5, 15}, {3, 4, 12}, {1, 0, 0}};

    for (const auto& [mode, playerX, targetX] : cases) {
        // Starts at the target's height, so only x changes: a fifth of 10 is 2.
        camera->SetPosition({0, 3, 0});
        player->SetPosition({playerX, 0, 0});
        LookCenterControl::UpdatePos(camera, player, player->Position(), {}, mode, centre, /*Dis_LookPointToTarget=*/0,
                                     /*Dis_CamToTarget_L=*/10, /*LookCenter_CamHeight=*/3, /*Mode3Para=*/0.5f);
        EXPECT_THAT(camera->Position(), IsNear({targetX / 5, 3, 0})) << mode;
    }
}
} // namespace
