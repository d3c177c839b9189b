/*
 * Runs a real Window on SDL's dummy video driver and checks which touches come out of it. The
 * tests push events into SDL's own queue, step frames so that the window takes them, and then read
 * Input::Touches().
 */
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/window/Window.h"
#include "testing/Step.h"
#include <SDL.h>
#include <gmock/gmock.h>

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
struct WindowTest : testing::Test {
    WindowTest() {
        // SDL reads this variable when its video starts, so it has to be set before the window is
        // made.
        setenv("SDL_VIDEODRIVER", "dummy", /*overwrite=*/1);
        window.emplace("test");
        Testing::StepFrames(2);
    }

    // `x` and `y` are shares of the window, from its upper left.
    static void Send(SDL_EventType type, SDL_FingerID finger, float x, float y) {
        SDL_Event event{};
        event.tfinger = {.type = static_cast<Uint32>(type), .touchId = 1, .fingerId = finger, .x = x, .y = y};
        SDL_PushEvent(&event);
    }

    static void SendMouseButton(SDL_EventType type, Uint32 mouse) {
        SDL_Event event{};
        event.button = {.type = static_cast<Uint32>(type), .which = mouse, .button = SDL_BUTTON_LEFT};
        SDL_PushEvent(&event);
    }

    // Steps a frame first, so that events pushed before the call count. Touches that have ended
    // are left out.
    static std::vector<int> FingersDown() {
        Testing::StepFrames();
        std::vector<int> fingers;
        for (const Touch& touch : Input::Touches())
            if (touch.phase < TouchPhase::Ended) fingers.push_back(touch.finger);
        return fingers;
    }

    std::optional<Window> window;
};

TEST_F(WindowTest, EachFingerIsATouchOfItsOwn) {
    EXPECT_FALSE(Input::HasTouch());
    Send(SDL_FINGERDOWN, 7001, 0.25f, 0.25f);
    Send(SDL_FINGERDOWN, 7002, 0.75f, 0.5f);
    EXPECT_THAT(FingersDown(), ElementsAre(1, 2));
    EXPECT_TRUE(Input::HasTouch());
    EXPECT_NEAR(Input::Touches()[0].position.x, static_cast<float>(Screen::Width()) * 0.25f, 1);
    // SDL measures y from the top and Input from the bottom, so 0.25 becomes 0.75 of the height.
    EXPECT_NEAR(Input::Touches()[0].position.y, static_cast<float>(Screen::Height()) * 0.75f, 1);

    Send(SDL_FINGERUP, 7001, 0.25f, 0.25f);
    Send(SDL_FINGERMOTION, 7002, 0.5f, 0.5f);
    EXPECT_THAT(FingersDown(), ElementsAre(2));
    Send(SDL_FINGERDOWN, 7003, 0.1f, 0.1f);
    // The new finger takes number 1, which 7001 gave back, but is listed after the older touch.
    EXPECT_THAT(FingersDown(), ElementsAre(2, 1));
}

TEST_F(WindowTest, ATapDoesntComeAgainAsAClick) {
    // SDL gives this mouse id to clicks that it makes out of touches.
    SendMouseButton(SDL_MOUSEBUTTONDOWN, SDL_TOUCH_MOUSEID);
    EXPECT_THAT(FingersDown(), IsEmpty());
    SendMouseButton(SDL_MOUSEBUTTONDOWN, 0);
    EXPECT_THAT(FingersDown(), ElementsAre(0));
}
} // namespace
