#pragma once
#include "engine/script/Lua.h"
#include <thread>

namespace Game {
// The host of the game's scripts, which hold much of the user interface and of the features' flow.
//
//     Lua::Call("UI.Open", "UI_Main");
//     bool isOpen = Lua::Call<bool>("UI.IsOpen", "UI_Main");
//
// An error in the called script goes on to the caller. Only the thread that made the host may call.
class Lua {
  public:
    // Where scripts come from, and which start script runs. scripting/ScriptFiles.cpp installs it.
    struct Source {
        std::optional<std::string> (*read)(const std::string& module) = nullptr;
        bool (*isServer)() = nullptr;
    };

    static Source source;
    static Engine::Lua* lua; // from the first Initialize on, for ever
    static bool bInited;     // turns true a little before there is a state
    static std::thread::id mainThreadId;

    static void Initialize(); // runs the start script, again each time on clients

    static bool IsInit() { return lua; }

    static bool IsMainThread() { return std::this_thread::get_id() == mainThreadId; }

    // Calls a global function by its dotted path. Without such a function it logs that and returns the default.
    template <class T = void, class... A>
    static T Call(std::string_view func, const A&... arguments) {
        const float start = Clock();
        const Engine::LuaFunction function = Function(func, !std::is_void_v<T>);
        if constexpr (std::is_void_v<T>) {
            if (function) function.Call(arguments...);
        } else {
            if (!function) return T{};
            T result = function.template Call<T>(arguments...);
            NoteSlow(func, Clock() - start);
            return result;
        }
    }

    template <class T>
    static T Get(std::string_view name) { // of a global value
        return CanGet("Get") ? lua->Globals().Get<T>(name).value_or(T{}) : T{};
    }

    template <class T>
    static T GetInPath(std::string_view path) {
        return CanGet("GetInPath") ? lua->Find<T>(path) : T{};
    }

    // The script that others require by this name; nullopt when it is missing.
    static std::optional<std::string> Load(const std::string& module);

    static Engine::LuaTable NewTable() { return lua->NewTable(); }

    static void GC();         // the state's tick, once in every physics step; collects nothing by itself
    static void ShowLuaRef(); // prints every script function that the program holds

    DESCRIBE(Lua, (), bInited, Initialize, IsInit, IsMainThread, GC, ShowLuaRef)

  private:
    static float Clock();
    static Engine::LuaFunction Function(std::string_view path, bool hasResult);
    static void NoteSlow(std::string_view path, float seconds);
    static bool CanGet(std::string_view method);
};
} // namespace Game
