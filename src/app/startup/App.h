#pragma once
#include "engine/reflect/Describe.h"
#include <map>
#include <string>

namespace Engine {
class Routine;
}

namespace Game {
// The root of the program: begins the entry flow, and knows the order in which the subsystems start.
class App {
  public:
    using Text = const std::string&;
    using Fields = std::map<std::string, std::string>;

    // An attribution event, as the channel's SDK takes it.
    struct NRVAFParams {
        std::string eventName;
        Fields eventValue;

        DESCRIBE(NRVAFParams, (), eventName, eventValue)
    };

    static inline bool UseBundle = true; // false while the content is read from its folder
    static inline bool isInited = false; // the first scene has started

    static bool IsInited() { return isInited; }

    // Called by the map of each scene. The first one begins the entry flow, every later one is entered.
    static void Start();
    // Installs the failure hooks and starts the crash reporter, once assets can be loaded.
    static void OnPrepared();

    // Starts the client's subsystems. Runs again after a patch, and then clears what the last run has left.
    static Engine::Routine InitSystems();
    // Starts the room server's subsystems and enters the current map.
    static Engine::Routine InitSubSystems4Server();

    // Logs an event for the attribution of advertisements. In Taiwan, Korea and the USA the channel's SDK gets it, too.
    static void AppFlysEvent(Text eventname, const Fields& eventfields);
    // The same with one field: in Korea and the USA, and in the USA alone.
    static void AppFlysEventKR(Text eventname, Text field);
    static void AppFlysEventUS(Text eventname, Text field);

    static std::string GetNRVAppsFlyName() { return "addTrackEvent"; }

    // Scripts and the updaters call these; this build has no SDK for them.
    static void AppFlysIns(Text appid, Text appkey, Text bundleid) {}

    static void AppAdjustEvent(Text eventName, Text field, const Fields& dicParam = {}) {}

    DESCRIBE_CLASS(App, ()) {
        MEMBERS(App, AppFlysEvent, AppFlysEventKR, AppFlysEventUS, GetNRVAppsFlyName, AppFlysIns)
        d.Member("AppAdjustEvent", &App::AppAdjustEvent, Engine::Defaults(Fields()));
        d.Member("UseBundle", &App::UseBundle, Engine::ReadOnly);
        d.Property("IsInited", &App::IsInited);
    }
};
} // namespace Game
