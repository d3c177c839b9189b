#pragma once
#include <memory>
#include <string>

namespace Engine {
// The engine's screen and input on a desktop. While a window exists, every frame takes its events and shows its
// picture:
//
//     const Window window("Squad");
//     App::Run();
//
// The mouse, as a finger, and keys, typed text and gamepads go to the InputFeed. Resizing sets the screen's resolution,
// losing the focus or being minimised reaches the focus and pause hooks, and closing it, or a signal to end, quits.
// When the game chooses another resolution, its picture is stretched over the window. An upright window has bars above
// and below the picture.
class Window {
  public:
    // Returns true if the environment names a display.
    static bool IsDisplayAvailable();

    // Opens a window of the screen's size. Throws when it can't, or when there is a window already.
    explicit Window(const std::string& title);
    ~Window();

  private:
    class Desktop;
    std::unique_ptr<Desktop> desktop;
};
} // namespace Engine
