#include "engine/script/ScriptWatch.h"
#include "engine/script/Bridge.h"
#include <csignal>
#include <ctime>
#include <unistd.h>

namespace Engine {
namespace {
constexpr int TickSeconds = 1;

// Used by the signal's handler, which interrupts the thread that runs the scripts.
LuaState* volatile watched = nullptr;
std::uint32_t lastCall = 0;
int ticksInCall = 0;

// Runs before the script's next instruction.
void StopHere(lua_State* L, lua_Debug*) {
    lua_sethook(L, nullptr, 0, 0);
    luaL_where(L, 0);
    lua_pushfstring(L, "the script was stopped, since it had run for %d s without an end", ticksInCall * TickSeconds);
    lua_concat(L, 2);
    lua_error(L);
}

void Tick(int) {
    const LuaState* state = watched;
    if (!state || state->depth == 0 || state->calls != lastCall) {
        lastCall = state ? state->calls : 0;
        ticksInCall = 0;
        return;
    }
    if (++ticksInCall >= ScriptWatch::maxSeconds) lua_sethook(state->running, &StopHere, LUA_MASKCOUNT, 1);
}

// Sends a signal to this thread after each second that it has computed. Returns false if the system has no timer left.
bool StartTicking() {
    struct sigaction action {};

    action.sa_handler = &Tick;
    action.sa_flags = SA_RESTART;
    sigaction(SIGVTALRM, &action, nullptr);

    sigevent event{};
    event.sigev_notify = SIGEV_THREAD_ID;
    event.sigev_signo = SIGVTALRM;
    event._sigev_un._tid = gettid();
    timer_t timer{};
    const itimerspec period{.it_interval = {TickSeconds, 0}, .it_value = {TickSeconds, 0}};
    return timer_create(CLOCK_THREAD_CPUTIME_ID, &event, &timer) == 0 && timer_settime(timer, 0, &period, nullptr) == 0;
}

// Replaces `coroutine.resume`, its upvalue, and notes which coroutine runs.
int Resume(lua_State* L) {
    LuaState& state = LuaState::Of(L);
    luaL_checktype(L, 1, LUA_TTHREAD);
    lua_State* const before = std::exchange(state.running, lua_tothread(L, 1));
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_insert(L, 1);
    lua_call(L, lua_gettop(L) - 1, LUA_MULTRET); // an error in the coroutine is a result
    state.running = before;
    return lua_gettop(L);
}

constexpr const char* WrapWithResume = R"(
    local create, resume = coroutine.create, coroutine.resume
    local function results(isGood, ...)
        if isGood then return ... end
        error(..., 0)
    end
    function coroutine.wrap(body)
        local thread = create(body)
        return function(...) return results(resume(thread, ...)) end
    end)";
} // namespace

std::string ScriptWatch::CallingLine() {
    const LuaState* state = watched;
    if (!state || state->depth == 0) return "";

    lua_Debug caller;
    for (int level = 0; lua_getstack(state->running, level, &caller); ++level) {
        lua_getinfo(state->running, "Sl", &caller);
        if (caller.currentline > 0) return caller.short_src + (":" + std::to_string(caller.currentline));
    }
    return "";
}

void WatchScripts(LuaState& state) {
    lua_State* L = state.main;
    lua_getglobal(L, "coroutine");
    lua_getfield(L, -1, "resume");
    lua_pushcclosure(L, &Resume, 1);
    lua_setfield(L, -2, "resume");
    lua_pop(L, 1);
    if (luaL_dostring(L, WrapWithResume) != LUA_OK) throw LuaError(lua_tostring(L, -1));

    if (watched) return;
    watched = &state;
    [[maybe_unused]] static const bool isTicking = StartTicking();
}

void UnwatchScripts(const LuaState& state) {
    if (watched == &state) watched = nullptr;
}
} // namespace Engine
