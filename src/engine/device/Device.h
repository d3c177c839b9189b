#pragma once
#include "engine/routine/Event.h"
#include <string>
#include <vector>

namespace Engine {
DEFINE_ENUM(Platform, int, IPhone = 8, Android = 11, Other = 13)
DEFINE_ENUM(NetworkKind, int, None, Carrier, Local)
DEFINE_ENUM(ScreenOrientation, int, Portrait = 1, PortraitUpsideDown, LandscapeLeft, LandscapeRight, Automatic)

// What is known about the device. Everything may be set at any time, or on the command line:
//     --device.platform=Android --device.memory=2048 --device.gamepads=["Pad"]
struct DeviceFacts {
    Platform platform = Platform::Other;
    NetworkKind network = NetworkKind::Local; // None would stop every reconnection
    std::string id, model, system;
    std::string engineVersion = "1.0", package = "squad";
    int processors = 1, memory = 0; // MB
    std::vector<std::string> gamepads;
    ScreenOrientation orientation = ScreenOrientation::LandscapeLeft;
    // Where automatic rotation may turn to.
    bool allowsPortrait = true, allowsUpsideDown = true, allowsLandscapeLeft = true, allowsLandscapeRight = true;
    int screenSleep = 60; // seconds; -1 is never
    bool runsInBackground = true;
    bool isInBackground = false; // the window is minimised, or the phone shows another app
    DESCRIBE(DeviceFacts, (), platform, network, id, model, system, engineVersion, package, processors, memory,
             gamepads, orientation, allowsPortrait, allowsUpsideDown, allowsLandscapeLeft, allowsLandscapeRight,
             screenSleep, runsInBackground, isInBackground)
};

class Device {
  public:
    static constexpr bool IsEditor = false, IsRunning = true;
    static DeviceFacts& Facts();
    static void Set(std::string_view fact, std::string_view value); // throws when it doesn't fit

    static void Vibrate();
    static const std::string& Clipboard();
    static void SetClipboard(std::string text);

    // In the system's browser, unless a listener takes it. Only for the web; throws where there is no browser.
    static void OpenAddress(const std::string& address);
    static Event<bool(std::string)>& WhenAddressOpens();

    static Event<void()>& WhenMemoryIsLow(); // raised by whoever drives the app

    DESCRIBE(Device, (), Facts, Set, Vibrate, Clipboard, SetClipboard, OpenAddress)
};
} // namespace Engine
