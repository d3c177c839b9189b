/*
 * Checks camera effects by what they paint and by the values they write to their materials. The
 * fixture sets up a tiny screen and one main camera that looks at the origin; each test adds an
 * effect, steps time and then reads pixels, shader globals or material copies. Time-based effects
 * are checked partway, where the expected value follows from the elapsed share. Tests of effects
 * with helper cameras also destroy the effect and count the cameras that remain.
 */
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/ReadyMade.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "game/effects/screen/CameraFlashEffect.h"
#include "game/effects/screen/CameraInverseRender.h"
#include "game/effects/screen/CameraRealtimeReflection.h"
#include "game/effects/screen/FakeMotionBlur.h"
#include "game/effects/screen/SecondViews.h"
#include "testing/GameTest.h"

using namespace Engine;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
class CameraEffects : public Testing::GameTest {
  protected:
    CameraEffects() {
        // At 32 by 32, pixel (16, 16) is in the middle, where the eye looks at the origin, and (1,
        // 1) is in a corner.
        Screen::SetResolution(32, 32);
        eye->SetTag("MainCamera");
        eye->SetPosition({0, 2, -6});
        eye->LookAt({});
    }

    // Returns the component's private copy, which is the youngest material of its name.
    static Ref<Material> CopyOf(std::string_view name) {
        Ref<Material> found;
        // Later matches replace earlier ones, so the last in the list is returned, or null if none
        // has the name.
        for (const auto& material : Scene::AllLive<Material>())
            if (material->Name() == name) found = material;
        return found;
    }

    const Ref<SceneObject> eye = Scene::New("Eye");
    // Declared after `eye`, because members are initialised in this order and this one uses it.
    const Ref<Camera> camera = eye->Add<Camera>();
};

TEST_F(CameraEffects, TheReflectionShowsOnlyWhatIsAboveAPlaneThatMayMove) {
    StartServices();
    const auto reflection = eye->Add<CameraRealtimeReflection>();
    reflection->surface = Scene::New("Floor");
    NewReadyMade(ReadyMade::Cube)->SetPosition({0, 1, 0});
    const auto paintedPixels = [] {
        StepFrames(2);
        // The texture is fetched anew on each call, so the count holds even if the effect has
        // replaced it.
        const auto pixels = Shader::Globals().GetTexture("_ReflectionTex")->Pixels();
        return std::ranges::count_if(pixels, [](Color32 pixel) { return pixel.r > 0; });
    };
    EXPECT_GT(paintedPixels(), 1000);
    // Lifts the plane from the floor at 0 to 1.8, above the whole cube but still below the eye at
    // 2. Nothing with any red may remain.
    reflection->surfaceOffset = 1.8f;
    EXPECT_EQ(paintedPixels(), 0);
}

TEST_F(CameraEffects, TheBlurFadesInAndOut) {
    StartServices();
    const auto blur = eye->Add<FakeMotionBlur>();
    blur->offset = 1;
    blur->SetFadeIn(2);
    StepSeconds(0.5);
    const auto material = CopyOf("FakeMotionBlur");
    // 0.5 of 2 seconds is a quarter of the way to the offset of 1.
    EXPECT_NEAR(material->GetFloat("_Offset"), 0.25f, 0.01f);
    blur->SetTime(1);
    StepSeconds(0.4);
    // The fade-out takes 1 second, so 0.4 seconds leave 0.6. Had it begun at the 0.25 reached
    // before, far less would be left.
    EXPECT_NEAR(material->GetFloat("_Offset"), 0.6f, 0.01f) << "from full strength";
}

TEST_F(CameraEffects, ScriptsTweenTheMaterialWhichGoesWithItsComponent) {
    StartServices();
    Scripts().SetGlobal("inverse", eye->Add<CameraInverseRender>());
    RunLua("inverse:DoGradual('_Amount', 2, 4, 1, 1.7)");
    StepSeconds(0.5);
    const auto material = CopyOf("ImageInverse");
    // Halfway through the second that leads from 2 to 4.
    EXPECT_NEAR(material->GetFloat("_Amount"), 3, 0.1f);

    Scene::DestroyNow(eye);
    // Destroyed in the middle of the tween; the extra second gives a tween that lives on time to
    // touch the material. A Ref to a destroyed object tests as false.
    StepSeconds(1);
    EXPECT_FALSE(material);
}

TEST_F(CameraEffects, AThunderstormFlashesNowAndThen) {
    StartServices();
    eye->Add<CameraFlashEffect>();
    // The first pause lasts at least 5 seconds, so at 4.9 no flash can have come.
    StepSeconds(4.9);
    const auto lighten = eye->Get<CameraLightenRender>();
    EXPECT_FALSE(lighten->IsEnabled());
    // The pause ends after 10 seconds at the latest and the first flash follows within 0.3.
    // Waiting until 10.9 covers that.
    EXPECT_TRUE(Testing::StepUntil([&] { return lighten->GetLightenFactor() > 0; }, 6));
    // A flash lasts 0.3 seconds at most.
    EXPECT_TRUE(Testing::StepUntil([&] { return !lighten->IsEnabled(); }, 0.4));
}

TEST_F(CameraEffects, AScreenShotWithoutAFilterKeepsThePictureOfItsMoment) {
    camera->clearing = Clearing::Color;
    camera->background = Color::White;
    const auto shot = Scene::New("Shot")->Add<CameraScreenShot>();
    shot->screenShot = shot->Object()->Add<RawImage>();
    // The image is assigned after Add, so the component is enabled again to take its picture with
    // the target in place.
    shot->SetEnabled(false);
    shot->SetEnabled(true);
    StepFrames();
    camera->background = Color::Black;
    StepFrames();
    // The camera paints black by now, so white can only come from the moment of the shot.
    EXPECT_EQ(shot->screenShot->Texture()->Pixel(5, 5), Color::White);
}

TEST_F(CameraEffects, TheOverdrawViewReplacesThePictureAndLeavesNoCameraBehind) {
    camera->clearing = Clearing::Color;
    camera->background = Color::White;
    NewReadyMade(ReadyMade::Cube);
    const auto view = eye->Add<CameraOverdrawRender>();
    StepFrames(2);
    const RenderTexture& picture = RenderTexture::Screen();
    // The corner misses the cube and shows the view's black instead of the camera's white; the
    // middle hits the cube.
    EXPECT_EQ(picture.Pixel(1, 1), Color::Black);
    EXPECT_NE(picture.Pixel(16, 16), Color::Black);

    Scene::DestroyNow(view);
    StepFrames(2);
    EXPECT_EQ(RenderTexture::Screen().Pixel(1, 1), Color::White);
    // Only the eye's own camera may be left.
    EXPECT_EQ(Scene::All<Camera>().size(), 1u);
}

TEST_F(CameraEffects, TheOutlineWorksAtHalfSizeAndLeavesNoCameraBehind) {
    AddFile("Resources/Shaders/Shader_major/NCafeYuLanRT.mat", R"({"shader": "Standard"})");
    StartServices();
    const auto outline = eye->Add<OutlineRendererTexture>();
    outline->outlineMat = new Material;
    outline->useBackRender = true;
    outline->SetUseOutline(true);
    StepFrames();
    // Half of the screen's 32 pixels.
    EXPECT_EQ(outline->outlineMat->GetTexture("_BackRenderTex")->Width(), 16);

    Scene::DestroyNow(outline);
    StepFrames();
    EXPECT_EQ(Scene::All<Camera>().size(), 1u);
}
} // namespace
