/*
 * Keeps the one Lua engine of the program: starts it, feeds it modules through the installed
 * source, and looks up functions for callers. Initialize comes first; until then lookups log an
 * error and give nothing.
 */
#include "core/Lua.h"
#include "core/Logger.h"
#include "core/LuaCallVelorLog.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"

REGISTER(Game::Lua)

namespace Game {
Engine::Lua* Lua::lua = nullptr;
bool Lua::bInited = false;
// Initialized before any start-up code runs, so functions installed by such code aren't
// overwritten later.
constinit Lua::Source Lua::source;
std::thread::id Lua::mainThreadId;

void Lua::Initialize() {
    if (!lua) {
        bInited = true;
        lua = new Engine::Lua;
        lua->SetLoader(&Lua::Load);
        lua->SetCallHook(&LuaCallVelorLog::CallStream);
        lua->SetGlobal("DEBUG", false);
        lua->SetGlobal("MODULE_CLIENT", true); // on room servers, too
        mainThreadId = std::this_thread::get_id();
    }
    // A repeated call keeps the engine. require runs a module only once, so the client forgets the
    // preload script first to have it run again.
    lua->Run(source.isServer() ? "require 'PreloadServer.lua'"
                               : "package.loaded['Preload.lua'] = nil; require 'Preload.lua'",
             "chunk");
}

std::optional<std::string> Lua::Load(const std::string& module) { return source.read(module); }

Engine::LuaFunction Lua::Function(std::string_view path, bool hasResult) {
    const std::string_view method = hasResult ? "Lua.Call<T>" : "Lua.Call";
    // The thread is checked before the lookup, so that other threads don't touch the engine here.
    // Each failure is logged and gives an empty function.
    if (!lua)
        Logger::Error("Lua.Initialize should be called before {0}", method);
    else if (!IsMainThread())
        Logger::Error("为防止异常宕机，只允许在主线程中调用lua");
    else if (auto function = lua->Find<Engine::LuaFunction>(path))
        return function;
    else
        Logger::Error("{0} error no function named : {1}", method, path);
    return {};
}

bool Lua::CanGet(std::string_view method) {
    if (!lua) Logger::Error("Lua.Initialize should be called before Lua.{0}<T>", method);
    return lua != nullptr;
}

float Lua::Clock() { return Engine::Time::Real(); }

void Lua::NoteSlow(std::string_view path, float seconds) {
    // Only calls of more than 10 milliseconds are noted: 0.02 is, 0.005 isn't.
    if (seconds > 0.01f) Logger::Info("Lua.CallT function({0}),  time interval {1}", path, seconds);
}

void Lua::GC() {
    if (lua) lua->Tick();
}

void Lua::ShowLuaRef() {
    if (lua) lua->Run("require('host').PrintHeldFunctions()", "chunk");
}
} // namespace Game
