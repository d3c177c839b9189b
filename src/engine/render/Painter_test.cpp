/*
 * Builds one scene from ready-made shapes, a sprite, a line and a text, steps the app once and
 * writes two pictures to /tmp. There are no expectations here: whether the scene looks right is
 * judged by eye from the files.
 */
#include "engine/io/File.h"
#include "engine/render/Camera.h"
#include "engine/render/Font.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Painter.h"
#include "engine/render/ReadyMade.h"
#include "engine/render/Screen.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
Ref<SceneObject> Shape(ReadyMade kind, Vec3 position, Color color) {
    auto object = NewReadyMade(kind);
    object->SetPosition(position);
    // NewReadyMade gives out the shared default material, so the colour goes to this object's own
    // copy and the other shapes keep theirs.
    object->Get<Renderer>()->OwnMaterial()->SetMainColor(color);
    return object;
}

TEST(Painter, LooksRight) {
    Screen::SetResolution(640, 360);
    auto eye = Scene::New("Camera");
    eye->SetPosition({0, 3, -8});
    eye->SetAngles({15, 0, 0});
    eye->Add<Camera>();
    // The cube is 1 high, so with a scale of 0.2 the floor reaches from -0.7 to -0.5.
    auto floor = Shape(ReadyMade::Cube, {0, -0.6f, 0}, {0.5f, 0.5f, 0.5f, 1});
    floor->SetLocalScale({12, 0.2f, 12});
    auto cube = Shape(ReadyMade::Cube, {-2.5f, 0.5f, 0}, Color::Red);
    cube->SetAngles({0, 30, 0});
    Shape(ReadyMade::Sphere, {0, 0.5f, 0}, Color::Green);
    Shape(ReadyMade::Capsule, {2, 0.6f, 1}, Color::Blue);
    auto* checks = new Texture(2, 2);
    checks->filter = TextureFilter::Point;
    checks->SetPixels(std::vector<Color32>{{255, 255, 255}, {200, 0, 0}, {0, 200, 0}, {0, 0, 0}});
    // Takes the place of the red from above. Both calls reach the copy that Shape already had
    // made.
    cube->Get<Renderer>()->OwnMaterial()->SetMainColor(Color::White);
    cube->Get<Renderer>()->OwnMaterial()->SetMainTexture(checks);
    auto picture = Scene::New("Sprite");
    picture->SetPosition({-1, 2, 2});
    auto sprite = picture->Add<SpriteRenderer>();
    sprite->sprite = new Sprite(checks, {0, 0, 2, 2}, {0.5f, 0}, 2);
    sprite->color = {1, 1, 1, 0.6f};
    auto line = Scene::New("Line")->Add<LineRenderer>();
    line->points = {{-4, 0, -2}, {0, 0.2f, -3}, {4, 0, -2}};
    line->startWidth = 0.1f, line->endWidth = 0.4f;
    line->startColor = {1, 1, 0, 1};
    auto sign = Scene::New("Text");
    sign->SetPosition({0.5f, 2, 0});
    sign->Add<TextMesh>()->text = "Hello, girl";
    App::Step(0.02);
    // Taken before the panel and its text are painted.
    auto shot = Screen::Capture();
    Painter paint(RenderTexture::Screen());
    // Comes before the text, which has to lie over the half-transparent black.
    paint.Rectangle({20, 20, 200, 60}, {0, 0, 0, 0.5f});
    paint.Text(*Font::Default(), 24, "Panel: Ägypten", {30, 40}, Color::White);
    File::Write("/tmp/render.png", RenderTexture::Screen().ToPng());
    File::Write("/tmp/render.jpg", shot->ToJpeg());
}
} // namespace
