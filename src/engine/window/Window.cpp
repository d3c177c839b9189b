/*
 * Connects an SDL window with the engine. Desktop holds everything that belongs to the window, and
 * two stages of the app's loop reach it through the static pointer `open`: the first takes the
 * waiting events and feeds them to input, screen, app and clipboard, the last shares the clipboard
 * and shows the picture. Both do nothing while no window is open. Mouse and touch positions pass
 * through ScreenPoint, which relies on the same PlaceIn as the presenter, so that a click lands on
 * what is seen there.
 */
#include "engine/window/Window.h"
#include "engine/Error.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/ui/TextCursor.h"
#include "engine/window/Presenter.h"
#include <SDL.h>
#include <algorithm>
#include <cstdlib>
#include <map>
#include <optional>

namespace Engine {
namespace {
constexpr int MinWidthPixels = 320;
constexpr int MinHeightPixels = 180;
constexpr int MouseFinger = 0; // while its left button is held
// Touches start above MouseFinger, so a held mouse button and a finger never share a number.
constexpr int FirstFinger = 1; // of a touch screen
constexpr float StickDeadZone = 0.2f;

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

// Has to wrap the SDL call directly, while SDL_GetError still tells about that call.
template <class T>
Owned<T> Own(T* made, void (*destroy)(T*)) {
    if (!made) throw Error(std::string("The window can't be opened: ") + SDL_GetError());
    return {made, destroy};
}

struct Library {
    Library() {
        SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        if (SDL_Init(SDL_INIT_VIDEO) != 0) throw Error(std::string("There is no usable display: ") + SDL_GetError());
        SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER); // the game can do without
    }

    // A copy would call SDL_Quit a second time.
    Library(const Library&) = delete;

    ~Library() { SDL_Quit(); }
};

// Keys outside the table pass only if their code is from 1 to 127: SDLK_a stays 97, while a
// function key gives nothing.
std::optional<int> EngineKey(SDL_Keycode code) {
    static const std::map<SDL_Keycode, Key> named{{SDLK_UP, Key::Up},       {SDLK_DOWN, Key::Down},
                                                  {SDLK_RIGHT, Key::Right}, {SDLK_LEFT, Key::Left},
                                                  {SDLK_HOME, Key::Home},   {SDLK_LCTRL, Key::LeftControl}};
    if (const auto found = named.find(code); found != named.end()) return static_cast<int>(found->second);
    return code > 0 && code < 128 ? std::optional(code) : std::nullopt; // both number these by ASCII
}

void FeedEditKey(char key) { InputFeed::Type(std::string_view(&key, 1)); }

// Text on the clipboard is pasted as if it were typed, in one line: the enter key would end the editing.
void FeedShortcut(SDL_Keycode key) {
    if (key == SDLK_a) FeedEditKey(EditKey::SelectAll);
    if (key == SDLK_c) FeedEditKey(EditKey::Copy);
    if (key != SDLK_v) return;
    std::string text = Device::Clipboard();
    // Control characters become spaces, so two pasted lines end up as one. The test for c >= 0
    // spares the bytes of UTF-8 letters, which are negative where char is signed.
    std::ranges::replace_if(
        text, [](char c) { return (c >= 0 && c < ' ') || c == EditKey::Delete; }, ' ');
    InputFeed::Type(text);
}

constexpr std::pair<SDL_Keycode, char> EditKeys[] = {
    {SDLK_BACKSPACE, EditKey::Backspace}, {SDLK_RETURN, EditKey::Enter}, {SDLK_KP_ENTER, EditKey::Enter},
    {SDLK_DELETE, EditKey::Delete},       {SDLK_LEFT, EditKey::Left},    {SDLK_RIGHT, EditKey::Right},
    {SDLK_HOME, EditKey::Home},           {SDLK_END, EditKey::End}};

// A key can take two ways. Editing gets each press, including the repeats of a held key; the key
// state gets just the first press and the release. The left arrow, for example, goes both ways.
void FeedKey(const SDL_KeyboardEvent& event) {
    const bool isDown = event.state == SDL_PRESSED;
    if (isDown && event.keysym.mod & KMOD_CTRL) FeedShortcut(event.keysym.sym);
    for (const auto& [key, editKey] : EditKeys)
        if (isDown && event.keysym.sym == key) FeedEditKey(editKey);
    if (const auto key = EngineKey(event.keysym.sym); key && !event.repeat) InputFeed::SetKey(*key, isDown);
}

void FeedStick(const SDL_ControllerAxisEvent& event) {
    float value = static_cast<float>(event.value) / SDL_JOYSTICK_AXIS_MAX;
    // The zone applies to each axis alone: a raw 6000 is about 0.18 and becomes 0. Values beyond
    // it aren't rescaled, so they start at 0.2.
    if (std::abs(value) < StickDeadZone) value = 0;
    if (event.axis == SDL_CONTROLLER_AXIS_LEFTX) InputFeed::Sensors().stick.x = value;
    // SDL counts this axis downwards, the engine upwards.
    if (event.axis == SDL_CONTROLLER_AXIS_LEFTY) InputFeed::Sensors().stick.y = -value;
}

// The engine's numbers for the fingers on a touch screen: the lowest free one for each that comes.
class Fingers {
  public:
    using Id = std::pair<SDL_TouchID, SDL_FingerID>;

    // With fingers 1 and 2 down and 1 lifted, the next one gets 1 again.
    int Add(Id id) {
        int number = FirstFinger;
        while (std::ranges::any_of(numbers, [&](const auto& finger) { return finger.second == number; })) ++number;
        return numbers[id] = number;
    }

    std::optional<int> Find(Id id) const {
        const auto found = numbers.find(id);
        return found == numbers.end() ? std::nullopt : std::optional(found->second);
    }

    void Remove(Id id) { numbers.erase(id); }

  private:
    std::map<Id, int> numbers;
};

// The library also tells the first finger of a touch screen as a mouse.
bool IsTouch(Uint32 mouse) { return mouse == SDL_TOUCH_MOUSEID; }

void FitScreenTo(Int2 window) {
    const SDL_Rect place = Presenter::PlaceIn(window);
    Screen::SetResolution(place.w, place.h);
}

void FeedWindowEvent(const SDL_WindowEvent& event) {
    switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        FitScreenTo({event.data1, event.data2});
        break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        App::SetFocus(true);
        break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        // Keys released while another window has the focus aren't reported here, so they would
        // seem to be held on.
        InputFeed::Clear();
        App::SetFocus(false);
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
        App::SetPaused(true);
        break;
    case SDL_WINDOWEVENT_RESTORED:
        App::SetPaused(false);
        break;
    }
}
} // namespace

class Window::Desktop {
  public:
    explicit Desktop(const std::string& title)
        : window(Own(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, Screen::Width(),
                                      Screen::Height(), SDL_WINDOW_RESIZABLE),
                     SDL_DestroyWindow)),
          presenter(*window) {
        SDL_SetWindowMinimumSize(window.get(), MinWidthPixels, MinHeightPixels);
        // The window may have come out in another size than the one asked for.
        FitScreenTo(Size());
        ReadClipboard();
        // Set last, so a constructor that throws leaves no pointer to a dead object.
        open = this;
    }

    ~Desktop() { open = nullptr; }

    static inline Desktop* open = nullptr;

  private:
    static void TakeEvents() {
        // `open` is tested before each event, as handling the one before may have closed the
        // window.
        for (SDL_Event event; open && SDL_PollEvent(&event);) open->Feed(event);
    }

    static void ShowFrame() {
        if (!open) return;
        open->ShareClipboard();
        open->presenter.Show(RenderTexture::Screen());
    }

    void Feed(const SDL_Event& event) {
        switch (event.type) {
        case SDL_QUIT:
            App::Quit();
            break;
        case SDL_WINDOWEVENT:
            FeedWindowEvent(event.window);
            break;
        case SDL_MOUSEMOTION:
            // Finger events report the same touch, which would otherwise count twice.
            if (IsTouch(event.motion.which)) break;
            InputFeed::MoveMouse(ScreenPoint(event.motion.x, event.motion.y));
            InputFeed::Move(MouseFinger, ScreenPoint(event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEBUTTONDOWN:
            // Other mouse buttons aren't passed on.
            if (event.button.button == SDL_BUTTON_LEFT && !IsTouch(event.button.which))
                InputFeed::Press(MouseFinger, ScreenPoint(event.button.x, event.button.y));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT && !IsTouch(event.button.which))
                InputFeed::Lift(MouseFinger, ScreenPoint(event.button.x, event.button.y));
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            FeedFinger(event.tfinger);
            break;
        case SDL_MOUSEWHEEL:
            InputFeed::TurnWheel(static_cast<float>(event.wheel.y));
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            FeedKey(event.key);
            break;
        case SDL_TEXTINPUT:
            InputFeed::Type(event.text.text);
            break;
        case SDL_CLIPBOARDUPDATE:
            ReadClipboard();
            break;
        case SDL_CONTROLLERAXISMOTION:
            FeedStick(event.caxis);
            break;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            // Buttons follow each other from GamepadButton0, so SDL's button 3 becomes
            // GamepadButton0 + 3.
            InputFeed::SetKey(static_cast<int>(Key::GamepadButton0) + event.cbutton.button,
                              event.cbutton.state == SDL_PRESSED);
            break;
        case SDL_CONTROLLERDEVICEADDED:
        case SDL_CONTROLLERDEVICEREMOVED:
            OpenGamepads();
            break;
        }
    }

    void FeedFinger(const SDL_TouchFingerEvent& event) {
        const SDL_TouchDeviceType device = SDL_GetTouchDeviceType(event.touchId);
        if (device == SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE || device == SDL_TOUCH_DEVICE_INDIRECT_RELATIVE)
            return; // a touch pad, which moves the mouse

        const Int2 size = Size();
        // SDL gives touches as fractions of the window: 0.5 in a width of 1280 is 640.
        const Vec2 position = ScreenPoint(int(event.x * float(size.x)), int(event.y * float(size.y)));
        const Fingers::Id id{event.touchId, event.fingerId};
        if (event.type == SDL_FINGERDOWN) {
            InputFeed::Sensors().hasTouch = true;
            InputFeed::Press(fingers.Add(id), position);
        } else if (const auto finger = fingers.Find(id)) {
            if (event.type == SDL_FINGERMOTION) {
                InputFeed::Move(*finger, position);
            } else {
                InputFeed::Lift(*finger, position);
                // After the lift, which still needs the number; from here on it is free for
                // another finger.
                fingers.Remove(id);
            }
        }
    }

    // Keeps the text in `clipboard` as well, so that ShareClipboard doesn't send back what has
    // just come from outside.
    void ReadClipboard() {
        const Owned<char> text(SDL_GetClipboardText(), [](char* data) { SDL_free(data); });
        clipboard = text ? text.get() : "";
        Device::SetClipboard(clipboard);
    }

    // Passes on what the game has copied.
    void ShareClipboard() {
        if (Device::Clipboard() == clipboard) return;
        // Remembered before it is sent; the update event that follows then brings nothing new.
        clipboard = Device::Clipboard();
        SDL_SetClipboardText(clipboard.c_str());
    }

    Int2 Size() const {
        Int2 size;
        SDL_GetWindowSize(window.get(), &size.x, &size.y);
        return size;
    }

    // The window counts rows from the top, and may have another size than the screen's picture.
    Vec2 ScreenPoint(int x, int y) const {
        const SDL_Rect place = Presenter::PlaceIn(Size());
        // Half a pixel is added to aim at the middle of one. In a window of 600 by 800 the place
        // starts at 175 and is 450 high, so a click at y 175 gives 1 - 0.5 / 450, or 449.5 on a
        // screen of that height. Points on the bars fall outside the screen.
        const float right = float(x - place.x) + 0.5f;
        const float down = float(y - place.y) + 0.5f;
        return Vec2{right / float(place.w), 1 - down / float(place.h)} * Screen::Size();
    }

    // Starts over whenever a gamepad comes or goes. The stick is set to zero first, because a
    // gamepad that was unplugged while tilted no longer reports its return to the centre.
    void OpenGamepads() {
        std::vector<std::string>& names = Device::Facts().gamepads;
        InputFeed::Sensors().stick = {};
        names.clear();
        gamepads.clear();
        for (int i = 0; i < SDL_NumJoysticks(); ++i) {
            SDL_GameController* gamepad = SDL_GameControllerOpen(i);
            // Joysticks that SDL can't open as a game controller are skipped; Own would throw for
            // them.
            if (!gamepad) continue;
            gamepads.push_back(Own(gamepad, SDL_GameControllerClose));
            const char* name = SDL_GameControllerName(gamepad);
            // A nameless gamepad gets an empty entry, which keeps `names` in step with `gamepads`.
            names.emplace_back(name ? name : "");
        }
    }

    // Static, so the stages exist without a window too; that is why their functions check `open`.
    static inline const App::Stage events{App::Phase::Begin, &TakeEvents};
    static inline const App::Stage showing{App::Phase::Cleanup, &ShowFrame};

    // The order matters. The presenter is built from the window, and destruction runs backwards:
    // gamepads, presenter and window are gone before the library calls SDL_Quit.
    Library library;
    Owned<SDL_Window> window;
    Presenter presenter;
    Fingers fingers;
    std::string clipboard; // as it was shared last
    std::vector<Owned<SDL_GameController>> gamepads;
};

// Looks at the environment alone and doesn't try to connect. A variable that is set but empty
// counts as missing.
bool Window::IsDisplayAvailable() {
    const auto isSet = [](const char* variable) {
        const char* value = std::getenv(variable);
        return value && *value;
    };
    return isSet("DISPLAY") || isSet("WAYLAND_DISPLAY");
}

Window::Window(const std::string& title) {
    // A second window would take over `open`, and closing either one would cut off the other.
    if (Desktop::open) throw Error("There is a window already.");
    desktop = std::make_unique<Desktop>(title);
}

// Defined here, where Desktop is complete, as its deletion requires.
Window::~Window() = default;
} // namespace Engine

#if __has_feature(address_sanitizer)
// The desktop's message bus, which SDL loads, keeps a table until the process ends.
extern "C" const char* __lsan_default_suppressions() { return "leak:libdbus-1.so"; }
#endif
