/*
 * Runs whole frames through App::Step on a tiny screen and checks what came of them, by reading
 * back pixels and by a log of the callbacks that components got. Watcher and Tint write to the
 * shared list heard, and Heard() hands it over and empties it, so each check covers what happened
 * since the one before. DrawingTest sets up one camera and a red cube in front of it. The tests
 * then cover visibility callbacks, chains of image effects, effects with materials, and pictures
 * that are rendered to, read back and encoded.
 */
#include "engine/reflect/Register.h"
#include "engine/render/Drawing.h"
#include "engine/render/ImageEffect.h"
#include "engine/render/ReadyMade.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "testing/Log.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
std::vector<std::string> heard;
using Names = std::vector<std::string>;

// Moves the list out and leaves an empty one behind, so calling it twice in a row gives an empty
// list the second time.
Names Heard() { return std::exchange(heard, {}); }

struct Watcher : Component {
    void BeforeDraw(Camera& camera) override { heard.push_back("drawn by " + camera.Object()->Name()); }

    void BecameVisible() override {
        heard.push_back("visible");
        // The engine calls this on a disabled component too. Switching itself on here is what lets
        // BeforeDraw arrive in the same frame, and BecameHidden undoes it.
        SetEnabled(true);
    }

    void BecameHidden() override {
        heard.push_back("hidden");
        SetEnabled(false);
    }
    DESCRIBE(Watcher, (Component))
};

// Puts a colour in the picture's place, and keeps a copy of what it got.
struct Tint : ImageEffect {
    Color color;
    bool fails = false;
    Ref<RenderTexture> copy;

    void Apply(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target) override {
        heard.push_back("effect");
        // Copied before the throw below, so a failing effect still shows what it was given.
        if (copy) Drawing::Blit(picture, copy);
        if (fails) throw std::runtime_error("broken");
        const Ref<Texture> cover = new Texture(1, 1);
        cover->SetPixel(0, 0, color);
        // The single pixel is stretched over the whole target, so each pixel of the result has the
        // one colour.
        Drawing::Blit(cover, target);
    }
    DESCRIBE(Tint, (ImageEffect))
};
REGISTER(Watcher, Tint)

struct DrawingTest : testing::Test {
    Ref<Camera> camera = Scene::New("eye")->Add<Camera>();
    Ref<SceneObject> cube = NewReadyMade(ReadyMade::Cube);

    DrawingTest() {
        // An odd size has an exact middle: pixel 5 has five pixels on either side.
        Screen::SetResolution(11, 11);
        cube->SetPosition({0, 0, 2});
        // The colour goes to the renderer's own copy, since a change to a shared material would
        // show on its other users.
        cube->Get<Renderer>()->OwnMaterial()->SetMainColor(Color::Red);
        camera->clearing = Clearing::Color;
        camera->background = Color::Blue;
    }

    Color Middle() { return RenderTexture::Screen().Pixel(5, 5); }
};

TEST_F(DrawingTest, ObjectsHearWhenTheyAreSeen) {
    cube->Add<Watcher>()->SetEnabled(false);
    auto renderer = cube->Get<Renderer>();
    auto second = Scene::New("second")->Add<Camera>();
    // Lower depths draw first, so "second" comes before "eye" in the log although it was made
    // later.
    second->depth = -1;
    EXPECT_FALSE(renderer->IsVisible());
    App::Step(0.02);
    EXPECT_EQ(Heard(), (Names{"visible", "drawn by second", "drawn by eye"}));
    EXPECT_TRUE(renderer->IsVisible());
    EXPECT_EQ(camera->Drawn(), std::vector{renderer});

    // Just layer 31, which the cube isn't on. The cube stays visible through the other camera, so
    // no "hidden" is heard.
    second->layers = 1 << 31;
    App::Step(0.02);
    EXPECT_EQ(Heard(), (Names{"drawn by eye"}));
    // Behind the camera, which looks along positive z from the origin.
    cube->SetPosition({0, 0, -2});
    App::Step(0.02);
    EXPECT_EQ(Heard(), (Names{"hidden"}));
    EXPECT_FALSE(renderer->IsVisible());
    cube->SetPosition({0, 0, 2});
    renderer->SetEnabled(false);
    App::Step(0.02);
    // The cube is back in view but its renderer is off. It was hidden already, so there is no
    // second "hidden" either.
    EXPECT_EQ(Heard(), Names{});

    renderer->SetEnabled(true);
    camera->SetEnabled(false);
    camera->Render(); // draws once, though it is off
    // The watcher switched itself off when it was hidden, and a Render outside the frame reports
    // no change of visibility that would wake it.
    EXPECT_EQ(Heard(), Names{});
    cube->Get<Watcher>()->SetEnabled(true);
    camera->Render();
    EXPECT_EQ(Heard(), (Names{"drawn by eye"}));

    camera->SetEnabled(true);
    App::SetServer(true);
    App::Step(0.02);
    camera->Render();
    EXPECT_EQ(Heard(), Names{});
    EXPECT_FALSE(renderer->IsVisible());
    // Rays are plain geometry and still work on a server, where nothing is drawn.
    EXPECT_GT(camera->ScreenToRay({0, 0}).direction.z, 0);
}

TEST_F(DrawingTest, EffectsWorkOnEachOthersPictures) {
    Testing::ExpectError("broken");
    auto first = camera->Object()->Add<Tint>(), second = camera->Object()->Add<Tint>();
    first->color = Color::Green;
    second->color = Color::White;
    second->copy = new RenderTexture(11, 11);
    App::Step(0.02);
    // The second effect got the first one's green, not the red cube.
    EXPECT_EQ(second->copy->Pixel(5, 5), Color::Green);
    EXPECT_EQ(Middle(), Color::White);
    EXPECT_EQ(Heard().size(), 2u); // once a frame, though it was painted twice
    second->fails = true;
    App::Step(0.02);
    // The failed effect's input is passed on, which is the first one's green.
    EXPECT_EQ(Middle(), Color::Green);
    first->SetEnabled(false);
    App::Step(0.02);
    // With the first off and the second failing, the camera's own picture comes through.
    EXPECT_NE(Middle(), Color::Green);
}

// One camera's effect works on what the cameras before it have drawn.
TEST_F(DrawingTest, MaterialsOfEffectsShow) {
    const Ref<Material> grey = new Material(Shader::Find("UI/Default"));
    grey->SetFloat("_GrayFactor", 1);

    struct Look : ImageEffect {
        Ref<Material> material;

        void Apply(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target) override {
            Drawing::Blit(picture, target, material);
        }
    };

    const auto over = Scene::New("over")->Add<Camera>();
    over->depth = 1;
    over->layers = 0;
    // Keeps the colours that the first camera left. With no layers of its own, this camera adds
    // nothing but its effect.
    over->clearing = Clearing::Depth;
    over->Object()->Add<Look>()->material = grey;
    App::Step(0.02);
    EXPECT_GT(Middle().r, 0.1f);
    // The plain red cube would have no blue at all, so equal parts show that the material took
    // effect.
    EXPECT_EQ(Middle().r, Middle().b);

    grey->SetFloat("_GrayFactor", 0);
    grey->SetFloat("_DakenFactor", 0);
    App::Step(0.02);
    EXPECT_EQ(Middle(), Color::Black);
}

TEST_F(DrawingTest, PicturesShowWhatWasDrawn) {
    App::Step(0.02);
    Color red = Middle();
    // Lighting may darken the cube, hence a lower limit instead of an exact red.
    EXPECT_GT(red.r, 0.4f);
    EXPECT_EQ(red.b, 0);
    EXPECT_EQ(RenderTexture::Screen().Pixel(0, 0), Color::Blue);

    // A second camera shows the first one's picture on the cube, upright.
    Ref<RenderTexture> picture = new RenderTexture(8, 8);
    auto other = Scene::New("other")->Add<Camera>();
    other->clearing = Clearing::Color;
    other->background = Color::Green;
    other->layers = 0;
    other->target = picture;
    auto material = cube->Get<Renderer>()->OwnMaterial();
    // White leaves the texture's colours untinted. The red set up by the fixture would swallow the
    // green.
    material->SetMainColor(Color::White);
    material->SetMainTexture(picture);
    App::Step(0.02);
    EXPECT_GT(Middle().g, 0.4f);
    EXPECT_EQ(Middle().r, 0);
    other->background = Color::Red;
    App::Step(0.02);
    other->SetEnabled(false); // its last picture stays
    other->background = Color::Blue;
    App::Step(0.02);
    // Red is from the last frame in which the other camera was on. Its later blue must not reach
    // the picture.
    EXPECT_GT(Middle().r, 0.4f);

    Ref<Texture> part = new Texture(2, 2);
    part->ReadTarget({5, 5, 2, 2}, 0, 0);
    // The area began at screen pixel (5, 5) and was written to (0, 0), so that is the middle
    // pixel.
    EXPECT_EQ(part->Pixel(0, 0), Middle());
    auto shot = Screen::Capture();
    EXPECT_EQ(shot->Width(), 11);
    part->Read(shot->ToPng());
    // Reading a file replaces the size too: the texture was 2 by 2 before.
    EXPECT_EQ(part->Width(), 11);
    EXPECT_EQ(part->Pixel(0, 10), RenderTexture::Screen().Pixel(0, 10));
    part->Read(shot->ToJpeg(100));
    // JPEG loses a little even at quality 100; 0.02 is about 5 steps of 255.
    EXPECT_NEAR(part->Pixel(0, 10).g, shot->Pixel(0, 10).g, 0.02f);
    Bytes half = shot->ToJpeg();
    // Sixty bytes end within the tables at the head of the file, before any picture data.
    half.resize(60);
    EXPECT_THROW(part->Read(half), std::exception);
}
} // namespace
