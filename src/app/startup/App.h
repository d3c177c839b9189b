#pragma once
#include "engine/reflect/Describe.h"
#include "game/account/channel/Attribution.h"
#include "game/utils/RunState.h"
#include <string>

namespace Engine {
class Routine;
}

namespace Game {
// The root of the program: begins the entry flow, and knows the order in which the subsystems start.
class App {
  public:
    using Text = const std::string&;
    using Fields = Attribution::Fields;
    using NRVAFParams = Attribution::Event;

    static constexpr bool& UseBundle = RunState::useBundle;
    static constexpr bool& isInited = RunState::isInited;

    static bool IsInited() { return isInited; }

    // Called by the map of each scene. The first one begins the entry flow, every later one is entered.
    static void Start();
    // Installs the failure hooks and starts the crash reporter, once assets can be loaded.
    static void OnPrepared();

    // Starts the client's subsystems. Runs again after a patch, and then clears what the last run has left.
    static Engine::Routine InitSystems();
    // Starts the room server's subsystems and enters the current map.
    static Engine::Routine InitSubSystems4Server();

    // The names by which scripts know Attribution.
    static void AppFlysEvent(Text eventname, const Fields& eventfields) { Attribution::Report(eventname, eventfields); }

    static void AppFlysEventKR(Text eventname, Text field) { Attribution::ReportKR(eventname, field); }

    static void AppFlysEventUS(Text eventname, Text field) { Attribution::ReportUS(eventname, field); }

    static std::string GetNRVAppsFlyName() { return std::string(Attribution::SdkMethod); }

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
