// Calls between C++ and scripts, each beside the same call written by hand against Lua.
#include "engine/math/Vec.h"
#include "engine/reflect/Register.h"
#include "engine/script/Lua.h"
#include <benchmark/benchmark.h>
#include <lua.hpp>

namespace {
// Both sides of the comparison use this class: Described reaches it through what DESCRIBE lists,
// ByHand through AddByHand and SumByHand, so the work behind each call is the same.
class Counter : public Engine::Object {
  public:
    int total = 0;

    // The fraction of b is cut off before adding: on a new counter, Add(1, 2.5) adds 1 + 2 and
    // returns 3. The total carries over from one run of the script to the next.
    int Add(int a, float b) { return total += a + int(b); }

    static int Sum(int a, int b) { return a + b; }

    Engine::Vec3 place{1, 2, 3};
    DESCRIBE(Counter, (Engine::Object), total, place, Add, Sum)
};
REGISTER(Counter)

// What one would write for one class alone.
int AddByHand(lua_State* L) {
    // A Lua error leaves this function unless argument 1 is a userdata with the metatable
    // registered as "Counter", so the cast only sees the block in which Run built a Ref. The
    // script's c:Add(i, 2.5) passes c as argument 1, which puts the numbers at 2 and 3.
    auto& counter = *static_cast<Engine::Ref<Counter>*>(luaL_checkudata(L, 1, "Counter"));
    lua_pushinteger(L, counter->Add(int(luaL_checkinteger(L, 2)), float(luaL_checknumber(L, 3))));
    return 1;
}

int SumByHand(lua_State* L) {
    // Called with a dot, not a colon, so there is no object in front and the numbers start at 1.
    lua_pushinteger(L, Counter::Sum(int(luaL_checkinteger(L, 1)), int(luaL_checkinteger(L, 2))));
    return 1;
}

// Only scales the reported rate. The script texts spell out 1000 themselves, so both must change
// together.
constexpr int calls = 1000;

struct ByHand {
    lua_State* L = luaL_newstate();

    ~ByHand() { lua_close(L); }

    void Run(benchmark::State& state, const char* text) {
        luaL_openlibs(L);
        // The registry keeps this table under its name, where luaL_setmetatable below and
        // luaL_checkudata in AddByHand find it.
        luaL_newmetatable(L, "Counter");
        lua_newtable(L);
        lua_pushcfunction(L, AddByHand);
        lua_setfield(L, -2, "Add");
        // Each lua_setfield pops the value it stores, so -2 was the methods table for "Add" and is
        // the metatable here. As __index, the methods table answers the lookup in c:Add.
        lua_setfield(L, -2, "__index");
        Engine::Ref<Counter> counter = new Counter;
        ::new (lua_newuserdatauv(L, sizeof counter, 0)) Engine::Ref<Counter>(counter);
        luaL_setmetatable(L, "Counter");
        lua_setglobal(L, "counter");
        lua_register(L, "Sum", SumByHand);
        // On success the function that the text returns stays on top of the stack for the loop; on
        // failure the error message is there instead.
        if (luaL_dostring(L, text)) return state.SkipWithError(lua_tostring(L, -1));
        for (auto _ : state) {
            // lua_pcall removes the function it calls, so each pass calls a copy and the original
            // stays for the next one.
            lua_pushvalue(L, -1);
            lua_pcall(L, 0, 0, 0);
        }
        // One iteration makes 1000 calls, so the rate counts single calls: 5 iterations are 5000
        // items.
        state.SetItemsProcessed(state.iterations() * calls);
    }
};

// Runs the same kind of text as ByHand::Run, but the engine's binding supplies the counter and the
// class, with no stack work here.
void Described(benchmark::State& state, const char* text) {
    Engine::Lua lua;
    Engine::Ref<Counter> counter = new Counter;
    lua.SetGlobal("counter", counter);
    auto function = lua.RunFor<Engine::LuaFunction>(text, "bench");
    for (auto _ : state) function.Call();
    state.SetItemsProcessed(state.iterations() * calls);
}

// The global is read once into a local outside the function, so the timed loop pays for the method
// call and not for finding "counter".
constexpr const char* onObject = "local c = counter return function() for i = 1, 1000 do c:Add(i, 2.5) end end";

void MethodByHand(benchmark::State& state) { ByHand().Run(state, onObject); }

void MethodDescribed(benchmark::State& state) { Described(state, onObject); }

void StaticByHand(benchmark::State& state) {
    // The bare global Sum is put into a table, so that each call looks up a global and then a
    // field, as the script text of StaticDescribed does.
    ByHand().Run(state, "C = {Sum = Sum} return function() for i = 1, 1000 do C.Sum(i, 2) end end");
}

void StaticDescribed(benchmark::State& state) {
    Described(state, "return function() for i = 1, 1000 do Counter.Sum(i, 2) end end");
}

void FieldDescribed(benchmark::State& state) {
    // Adding to n gives each read of the field a use; the time therefore includes one addition per
    // read.
    Described(state, "local c = counter return function() local n = 0 for i = 1, 1000 do n = n + c.total end end");
}

void VectorDescribed(benchmark::State& state) {
    Described(state, "local c = counter return function() local p for i = 1, 1000 do p = c.place end end");
}

BENCHMARK(VectorDescribed);
BENCHMARK(MethodByHand);
BENCHMARK(MethodDescribed);
BENCHMARK(StaticByHand);
BENCHMARK(StaticDescribed);
BENCHMARK(FieldDescribed);

constexpr const char* plain = "return function(a, b) return a + b end";

void ScriptByHand(benchmark::State& state) {
    lua_State* L = luaL_newstate();
    luaL_dostring(L, plain);
    // luaL_ref pops the function and returns its key in the registry, from which each pass fetches
    // it again.
    int function = luaL_ref(L, LUA_REGISTRYINDEX);
    for (auto _ : state) {
        lua_rawgeti(L, LUA_REGISTRYINDEX, function);
        lua_pushinteger(L, 1);
        lua_pushinteger(L, 2);
        lua_pcall(L, 2, 1, 0);
        benchmark::DoNotOptimize(lua_tointeger(L, -1));
        // Takes the one result off, so the stack is as high after a pass as before it.
        lua_pop(L, 1);
    }
    lua_close(L);
}

void ScriptCalled(benchmark::State& state) {
    Engine::Lua lua;
    auto function = lua.RunFor<Engine::LuaFunction>(plain, "bench");
    for (auto _ : state) benchmark::DoNotOptimize(function.Call<int>(1, 2));
}

void ScriptAsCallback(benchmark::State& state) {
    Engine::Lua lua;
    // The same function as in ScriptCalled, now behind a Callback with a fixed signature, so the
    // two times show what that wrapper adds.
    Engine::Callback<int(int, int)> callback = lua.RunFor<Engine::LuaFunction>(plain, "bench");
    for (auto _ : state) benchmark::DoNotOptimize(callback(1, 2));
}

BENCHMARK(ScriptByHand);
BENCHMARK(ScriptCalled);
BENCHMARK(ScriptAsCallback);
} // namespace
