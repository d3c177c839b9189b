#include "app/sample/Desktop.h"
#include "engine/input/Input.h"
#include "engine/io/Console.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/EventSystem.h"
#include "game/fight/level/GameMode.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"
#include "game/ui/widgets/Panels.h"

REGISTER(Sample::Desktop)

namespace Sample {
using namespace Engine;

namespace {
// While its key, or its button of a gamepad, is held, a finger of its own lies on a button of the fight's screen.
struct Binding {
    int key;
    Ref<SceneObject> (*button)(const Game::FightButtons&);
    bool isPressed = false;
    Vec2 place;
};

template <int index>
Ref<SceneObject> Skill(const Game::FightButtons& buttons) {
    return buttons.skills[index];
}

// Returns false while something else lies there, such as the settings.
bool IsInFront(const SceneObject& button, Vec2 place) {
    std::vector<UiHit> hits;
    EventSystem::Cast(place, hits);
    return !hits.empty() && button.IsOrIsAbove(hits.front().object);
}

void PressButtons() {
    constexpr int FirstFinger = 100;
    static Binding bindings[] = {{' ', [](const Game::FightButtons& buttons) { return buttons.fire; }},
                                 {'e', [](const Game::FightButtons& buttons) { return buttons.dash; }},
                                 {'1', &Skill<0>},
                                 {'2', &Skill<1>},
                                 {'3', &Skill<2>}};
    for (int i = 0; Binding & binding : bindings) {
        const int finger = FirstFinger + i;
        const bool isHeld = Input::KeyHeld(binding.key) || Input::KeyHeld(static_cast<int>(Key::GamepadButton0) + i);
        ++i;
        if (isHeld == std::exchange(binding.isPressed, isHeld)) continue;

        if (!isHeld) {
            InputFeed::Lift(finger, binding.place);
        } else if (const auto button = binding.button(Game::UI_FightProxy::ButtonsForKeys());
                   button && button->IsActive()) {
            binding.place = Game::Panels::ScreenPoint(button);
            if (IsInFront(*button, binding.place)) InputFeed::Press(finger, binding.place);
        }
    }
}

// Turning the wheel pinches with two fingers beside the mouse, unless something under it scrolls.
class WheelPinch {
  public:
    void Frame() {
        stepsLeft += Input::Wheel();
        if (stepsLeft == 0) {
            if (isPinching && Time::Real() > lastTurn + MaxRestSeconds) End();
            return;
        }

        lastTurn = Time::Real();
        if (isPinching)
            Move();
        else
            Begin();
    }

  private:
    static constexpr int LeftFinger = 200;
    static constexpr int RightFinger = 201;
    static constexpr float StepPixels = 25;
    static constexpr float MinReach = 40;
    static constexpr float MaxReach = 300;
    static constexpr float MaxRestSeconds = 0.3f;

    static bool IsOverList(Vec2 point) {
        std::vector<UiHit> hits;
        EventSystem::Cast(point, hits);
        return !hits.empty() && UiEvents::HandlerOf(hits.front().object, UiEventKind::Scroll);
    }

    void Begin() {
        middle = Input::Pointer();
        if (Input::PointerHeld() || IsOverList(middle)) {
            stepsLeft = 0;
            return;
        }
        isPinching = true;
        reach = stepsLeft > 0 ? MinReach + StepPixels : MaxReach - StepPixels;
        InputFeed::Press(LeftFinger, middle - Vec2{reach, 0});
        InputFeed::Press(RightFinger, middle + Vec2{reach, 0});
    }

    void Move() {
        reach += std::exchange(stepsLeft, 0) * StepPixels;
        InputFeed::Move(LeftFinger, middle - Vec2{reach, 0});
        InputFeed::Move(RightFinger, middle + Vec2{reach, 0});
        if (reach < MinReach || reach > MaxReach) End();
    }

    // Cancelled touches click nothing.
    void End() {
        isPinching = false;
        InputFeed::Cancel(LeftFinger);
        InputFeed::Cancel(RightFinger);
    }

    bool isPinching = false;
    float stepsLeft = 0; // of the wheel, up is positive
    float lastTurn = 0;  // real time
    float reach = 0;     // of each finger from the middle, in pixels
    Vec2 middle;
};
} // namespace

void Desktop::Frame() {
    static WheelPinch pinch;
    pinch.Frame();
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
    const bool isFight = Game::GameMode::IsBegin() && !Game::GameMode::IsEnd();
    if (isFight && !Online::FightConfig::IsOnline() && level != Game::GameMode::instance) {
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
