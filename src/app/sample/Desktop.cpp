#include "app/sample/Desktop.h"
#include "engine/input/Input.h"
#include "engine/io/Console.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/fight/level/GameMode.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/online/FightConfig.h"

REGISTER(Sample::Desktop)

namespace Sample {
using namespace Engine;

namespace {
// While its key, or its button of a gamepad, is held, a finger of its own lies on a button of the fight screen.
struct Binding {
    int key;
    std::string_view button;
    bool isPressed = false;
    Vec2 place;
};

void PressButtons() {
    constexpr int FirstFinger = 100;
    static Binding bindings[] = {
        {' ', "Weapon"}, {'e', "Skill3"}, {'1', "Skill2"}, {'2', "Skill1"}, {'3', "SkillGirl"}};
    for (int i = 0; Binding & binding : bindings) {
        const int finger = FirstFinger + i;
        const bool isHeld = Input::KeyHeld(binding.key) || Input::KeyHeld(static_cast<int>(Key::GamepadButton0) + i);
        ++i;
        if (isHeld == std::exchange(binding.isPressed, isHeld)) continue;

        if (!isHeld) {
            InputFeed::Lift(finger, binding.place);
        } else if (const auto button = Scene::Find("Btns/Skills/" + std::string(binding.button))) {
            binding.place = button->Position().XY();
            InputFeed::Press(finger, binding.place);
        }
    }
}
} // namespace

void Desktop::Frame() {
    Walk();
    PressButtons();
    Comment();
}

void Desktop::Walk() {
    const Vec2 way{Input::Axis("Horizontal"), Input::Axis("Vertical")};
    const bool wasWalking = std::exchange(isWalking, way != Vec2{});
    if (isWalking || wasWalking) Game::FightJoystick::SetMoveOffset(way);
}

void Desktop::Comment() {
    if (Game::GameMode::IsBegin() && !Online::FightConfig::IsOnline() && level != Game::GameMode::instance) {
        level = Game::GameMode::instance;
        commentary.emplace(Engine::App::WriteLine);
    }
    if (!commentary) return;

    if (level) commentary->Listen();
    if (level && !Scene::Find("UI_Result")) return;
    if (level) commentary->Finish();
    commentary.reset();
}
} // namespace Sample
