/*
 * Drives the manager through events on the global bus and checks what reaches the engine, the main
 * camera and Lua scripts. The fixture starts the services and sets up a tagged camera, and the
 * tests then send level, item and scene events. Tests of the screen size also step time forward,
 * because the manager waits before it resizes.
 */
#include "core/events/GameEvent.h"
#include "engine/render/Camera.h"
#include "engine/render/ImageEffect.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "game/effects/GameQualityManager.h"
#include "game/effects/props/SceneLighting.h"
#include "game/effects/screen/CameraRealtimeReflection.h"
#include "game/effects/screen/ScreenFade.h"
#include "game/effects/shadows/SimpleShadowMap.h"
#include "testing/GameTest.h"

using namespace Engine;
using enum Game::eEventName;
using Game::GameQualityManager;
using Game::GlobalEvent;
using Level = GameQualityManager::QualityLevel;

namespace {
class QualityTest : public Testing::GameTest {
  protected:
    QualityTest() {
        StartServices();
        eye->SetTag("MainCamera");
        eye->Add<Camera>();
    }

    static void SetLevel(Level level) { GlobalEvent::dispatch(OnGameQulitySettingChanged, {static_cast<int>(level)}); }

    static void LoadBattle() {
        GlobalEvent::dispatch(OnEnterScene);
        GlobalEvent::dispatch(OnUILoadingClosed);
        // Longer than the manager's delay of 0.2 seconds, but short enough to catch the fade still
        // nearly opaque.
        Testing::StepSeconds(0.3);
    }

    const Ref<SceneObject> eye = Scene::New("Eye");
};

TEST_F(QualityTest, ALevelReachesScriptsAndOverwritesSingleItems) {
    // The text holds the level counted from 1, the limit of hit effects, IsPerformancePriority and
    // _PostProcess. The last is true for Cinema alone, although High has _Post on too.
    const std::pair<Level, std::string> cases[] = {{Level::Low, "1 20 true false"},
                                                   {Level::Middle, "2 20 true false"},
                                                   {Level::High, "3 30 false false"},
                                                   {Level::Cinema, "4 40 false true"}};
    for (const auto& [level, expected] : cases) {
        // Raised to 60 first, so that the 30 below proves that the preset overwrote it.
        GlobalEvent::dispatch(OnGameQulitySettingChanged_FrameRate, {1});
        EXPECT_EQ(Quality::frameRate, 60);
        SetLevel(level);
        EXPECT_EQ(Quality::frameRate, 30);
        RunLua("q = Game.GameQualityManager");
        EXPECT_EQ(Eval("string.format('%d %d %s %s', q.GetGraphicsSetting(), q.ActiveHitEffectLimit, "
                       "q.IsPerformancePriority, q._PostProcess)"),
                  expected);
    }
}

TEST_F(QualityTest, AnItemTakesABooleanAndAPresetOverwritesIt) {
    GlobalEvent::dispatch(OnGameQulitySettingChanged_HDR, {true});
    EXPECT_TRUE(eye->Get<Camera>()->hasHdr);

    Scripts().SetGlobal("manager", Scene::First<GameQualityManager>());
    // SetLowQuality changes only the switches, so the camera loses HDR with the refresh that
    // follows.
    RunLua("manager:SetLowQuality() manager:RefreshGameQuality()");
    EXPECT_FALSE(eye->Get<Camera>()->hasHdr);
}

TEST_F(QualityTest, TheMainCameraGetsWhatLevelAndSceneAllow) {
    const auto road = Scene::New("Road")->Add<Game::RoadRenderManager>();
    road->reflectionIntensity = 0.5f;
    // Added twice on purpose: the refresh must keep one and drop the other.
    eye->Add<CameraRealtimeReflection>();
    eye->Add<CameraRealtimeReflection>();
    SetLevel(Level::Cinema);
    Testing::StepFrames();
    EXPECT_EQ(eye->All<CameraRealtimeReflection>().size(), 1u);
    EXPECT_EQ(Shader::Globals().GetFloat("_ReflectionRange"), 0.5f);
    EXPECT_TRUE(eye->Get<SimpleShadowMap>() && eye->Get<FastBloomEffect>());

    // High allows shadows, so it is the road that removes the shadow map here, while the preset
    // removes the reflection.
    road->realShadow = false;
    SetLevel(Level::High);
    EXPECT_FALSE(eye->Get<CameraRealtimeReflection>() || eye->Get<SimpleShadowMap>());
    EXPECT_FALSE(Shader::HasKeyword("_ReceiveReflection"));

    SetLevel(Level::Low);
    EXPECT_FALSE(eye->Get<FastBloomEffect>() || eye->Get<Camera>()->hasHdr);
}

TEST_F(QualityTest, LowBattlesShrinkTheScreenUnderAFadeAndOnlyOnce) {
    Screen::SetResolution(1920, 1080);
    SetLevel(Level::Low);
    LoadBattle();
    EXPECT_EQ(Screen::Height(), 720);
    EXPECT_GT(Scene::First<ScreenFade>()->Opacity(), 0.9f);
    Testing::StepSeconds(1.1);
    EXPECT_EQ(Scene::First<ScreenFade>()->Opacity(), 0);

    SetLevel(Level::High);
    EXPECT_EQ(Screen::Height(), 1080) << "a change during the battle counts at once";
    // Shrinks the screen again at once, so that Destroy has something to restore.
    SetLevel(Level::Low);
    GameQualityManager::Destroy();
    EXPECT_EQ(Screen::Height(), 1080) << "the next manager must start from the full size";
}

TEST_F(QualityTest, ASmallScreenKeepsItsSize) {
    // One row short of the 720 that a reduction needs.
    Screen::SetResolution(1280, 719);
    SetLevel(Level::Low);
    LoadBattle();
    EXPECT_EQ(Screen::Height(), 719);
}
} // namespace
