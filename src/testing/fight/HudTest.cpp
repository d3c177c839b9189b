/*
 * Works the fight's panels as a finger would: paths are resolved below the canvas root, and
 * touches go into the input feed at the screen point of a part. The finger's position is kept
 * between calls, so Drag and Lift carry on from where Press put it. Each touch step then runs a
 * frame, in which the panels can react.
 */
#include "testing/fight/HudTest.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/Panels.h"

namespace Testing {
using namespace Engine;

void HudTest::StartFight(Options options) {
    Screen::SetResolution(1280, 720);
    options.screen = true;
    StartBattle(options);
    RunLua(R"(function find(path, type)
                  local object = Game.CanvasCamera.Root:Child(path)
                  return type and object:Get(type) or object
              end)");
    StepFrames();
}

void HudTest::Open(const std::string& window) {
    Game::Lua::Call("UI.Open", window);
    StepFrames();
}

Ref<SceneObject> HudTest::Window(std::string_view path) { return Game::Panels::Part(Game::CanvasCamera::Root(), path); }

std::string HudTest::TextOf(std::string_view path) { return Part<UiText>(path)->Text(); }

std::string HudTest::PictureOf(std::string_view path) {
    const auto sprite = Part<Image>(path)->Sprite();
    // An image may have no sprite, which reads as an empty name.
    return sprite ? sprite->Name() : "";
}

float HudTest::FillOf(std::string_view path) { return Part<Image>(path)->FillShare(); }

void HudTest::Press(std::string_view path) {
    finger = Game::Panels::ScreenPoint(Window(path));
    InputFeed::Press(0, finger);
    StepFrames();
}

void HudTest::Drag(Vec2 way) {
    finger += way;
    InputFeed::Move(0, finger);
    StepFrames();
}

// Drag takes a way and not a target: from (100, 50) to a part at (140, 80) it is (40, 30).
void HudTest::DragTo(std::string_view path) { Drag(Game::Panels::ScreenPoint(Window(path)) - finger); }

void HudTest::Lift() {
    InputFeed::Lift(0, finger);
    StepFrames();
}

void HudTest::Tap(std::string_view path) {
    Press(path);
    Lift();
}
} // namespace Testing
