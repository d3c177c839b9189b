/*
 * Runs scripts in Lua states and lets C++ call their functions and hold on to them. Opening a
 * state limits loading to text, sends `print` to the log and takes modules from the loader. C++
 * works through LuaStack, which pushes values, calls with Explain as the message handler, reads
 * results from the top and restores the stack at its end. LuaReference keeps a function in a slot
 * of the registry; a released slot is only queued, and ReleaseQueued frees it later. A state
 * closed during a call stays alive until the last call ends.
 */
#include "engine/io/LogListener.h"
#include "engine/script/Bridge.h"

namespace Engine {
namespace {
// The message with the way to it. An error that has crossed C++ brings its own.
int Explain(lua_State* L) {
    std::size_t size;
    const char* text = luaL_tolstring(L, 1, &size);
    if (std::string_view(text, size).find("\nstack traceback:\n") == std::string_view::npos)
        luaL_traceback(L, L, text, 1);
    return 1;
}

// Calls the function above `explain`, which stands for Explain; the results replace it and its arguments.
void CallAbove(lua_State* L, int explain, int arguments, int results) {
    if (lua_pcall(L, arguments, results, explain) == LUA_OK) [[likely]]
        return;
    std::size_t size = 0;
    const char* text = lua_tolstring(L, -1, &size);
    // The text belongs to Lua and may be collected once it is popped, so it is copied first. It is
    // null if the error is neither a string nor a number.
    std::string message = text ? std::string(text, size) : "The script ended with an error of unknown kind.";
    lua_pop(L, 1);
    throw LuaError(message);
}

// Pushes the function that a string compiles to. Compiled scripts are refused, since a wrong one can do anything.
void LoadText(lua_State* L, std::string_view text, const std::string& name) {
    // Unlike luaL_loadfilex, luaL_loadbufferx doesn't skip a byte order mark, and the parser would
    // fail at it.
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    if (luaL_loadbufferx(L, text.data(), text.size(), name.c_str(), "t") != LUA_OK) throw LuaError(lua_tostring(L, -1));
}

int Print(lua_State* L) {
    std::string line;
    for (int i = 1, last = lua_gettop(L); i <= last; ++i) {
        std::size_t size;
        const char* text = luaL_tolstring(L, i, &size);
        line.append(i > 1 ? "\t" : "").append(text, size);
        lua_pop(L, 1);
    }
    Log::Say(line);
    return 0;
}

// Replaces Lua's `load` and `loadfile`, its first upvalue. The second is the index of the parameter that names the
// accepted forms.
int LoadTextOnly(lua_State* L) {
    const int mode = int(lua_tointeger(L, lua_upvalueindex(2)));
    // Missing arguments are filled with nil only as far as the mode: load(text) grows to 3
    // arguments and gets "t" as the third. A fourth stays absent, because `load` takes even a
    // given nil as the environment.
    if (lua_gettop(L) < mode) lua_settop(L, mode);
    lua_pushliteral(L, "t");
    lua_replace(L, mode);
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_insert(L, 1);
    lua_call(L, lua_gettop(L) - 1, LUA_MULTRET);
    return lua_gettop(L);
}

// Replaces Lua's `dofile`.
int RunTextFile(lua_State* L) {
    const char* path = luaL_optstring(L, 1, nullptr);
    // With exactly one value below them, the results number gettop - 1, both when the call returns
    // directly and when it resumes after a yield.
    lua_settop(L, 1);
    if (luaL_loadfilex(L, path, "t") != LUA_OK) return lua_error(L);
    const lua_KFunction giveResults = [](lua_State* state, int, lua_KContext) { return lua_gettop(state) - 1; };
    lua_callk(L, 0, LUA_MULTRET, 0, giveResults); // the file may yield
    return giveResults(L, 0, 0);
}

void RefuseCompiledScripts(lua_State* L) {
    const auto replace = [L](const char* name, int modeIndex) {
        lua_getglobal(L, name);
        lua_pushinteger(L, modeIndex);
        lua_pushcclosure(L, LoadTextOnly, 2);
        lua_setglobal(L, name);
    };
    replace("load", 3);
    replace("loadfile", 2);
    lua_register(L, "dofile", RunTextFile);
}

int LoadModule(lua_State* L) {
    return Guarded(L, [&] {
        std::string name = luaL_checkstring(L, 1);
        auto& loader = LuaState::Of(L).loader;
        std::optional<std::string> text = loader(name);
        if (!text) {
            lua_pushfstring(L, "no module '%s'", name.c_str());
            return 1;
        }
        LoadText(L, *text, "@" + name);
        lua_pushvalue(L, 1);
        return 2;
    });
}

int PrintHeldFunctions(lua_State* L) {
    LuaState::Of(L).ReleaseQueued();
    lua_Integer last = luaL_len(L, LUA_REGISTRYINDEX);
    for (lua_Integer i = 1; i <= last; ++i) {
        // `print` goes first because the function's place will be its argument. For slots that
        // hold no function, such as free ones, both values are dropped.
        lua_getglobal(L, "print");
        if (lua_rawgeti(L, LUA_REGISTRYINDEX, i) == LUA_TFUNCTION) {
            lua_Debug where;
            lua_getinfo(L, ">S", &where);
            lua_pushfstring(L, "%s:%d", where.short_src, where.linedefined);
            lua_call(L, 1, 0);
        } else
            lua_pop(L, 2);
    }
    return 0;
}

int OpenHost(lua_State* L) {
    static const luaL_Reg functions[] = {{"PrintHeldFunctions", PrintHeldFunctions}, {nullptr, nullptr}};
    luaL_newlib(L, functions);
    return 1;
}

// Modules come from the loader alone, never from files beside the program.
void SetSearchers(lua_State* L) {
    lua_getglobal(L, "package");
    lua_getfield(L, -1, "searchers");
    lua_pushcfunction(L, LoadModule);
    // `require` tries the searchers in order up to the first nil. The first one, for `preload`,
    // stays and finds "host"; clearing 3 and 4 takes away those for C libraries.
    lua_rawseti(L, -2, 2);
    for (int i = 3; i <= 4; ++i) {
        lua_pushnil(L);
        lua_rawseti(L, -2, i);
    }
    lua_getfield(L, -2, "preload");
    lua_pushcfunction(L, OpenHost);
    lua_setfield(L, -2, "host");
    lua_pop(L, 3);
}

int OpenState(lua_State* L) {
    luaL_openlibs(L);
    RefuseCompiledScripts(L);
    lua_register(L, "print", Print);
    SetSearchers(L);
    AddClasses(L);
    return 0;
}

int GetIndex(lua_State* L) {
    lua_gettable(L, 1);
    return 1;
}
} // namespace

void PushError(lua_State* L, const std::exception& error) {
    std::string_view text = error.what();
    // A LuaError is passed on as it is. Others get the place of the script's call in front, such
    // as "main:12: ".
    if (dynamic_cast<const LuaError*>(&error))
        lua_pushlstring(L, text.data(), text.size());
    else {
        luaL_where(L, 1);
        lua_pushlstring(L, text.data(), text.size());
        lua_concat(L, 2);
    }
}

void LuaState::Release(int slot) {
    std::scoped_lock guard(lock);
    released.push_back(slot);
}

void LuaState::ReleaseQueued() {
    std::vector<int> slots;
    {
        std::scoped_lock guard(lock);
        slots.swap(released);
    }
    for (int slot : slots) luaL_unref(main, LUA_REGISTRYINDEX, slot);
}

void LuaState::Close() {
    closing = true;
    if (!main) return;
    if (depth > 0) { // the last call in progress closes it
        self = shared_from_this();
        return;
    }
    // `self` keeps a state alive that was closed during a call. Moving it into a local puts off
    // the destruction of this object until after lua_close.
    auto last = std::move(self);
    UnwatchScripts(*this);
    lua_close(std::exchange(main, nullptr));
}

LuaReference::LuaReference(lua_State* stack, int index)
    : state(LuaState::Of(stack).shared_from_this()), identity(lua_topointer(stack, index)) {
    lua_pushvalue(stack, index);
    slot = luaL_ref(stack, LUA_REGISTRYINDEX);
}

LuaReference::~LuaReference() { state->Release(slot); }

bool LuaReference::Same(const AnyFunction& other) const {
    auto* reference = dynamic_cast<const LuaReference*>(&other);
    // Two references to one function have different slots, so addresses are compared. Another
    // function can't get the same address while the registry holds this one.
    return reference && reference->identity == identity && reference->state == state;
}

bool LuaReference::Push(lua_State* stack) const {
    if (&LuaState::Of(stack) != state.get()) return false;
    lua_rawgeti(stack, LUA_REGISTRYINDEX, slot);
    return true;
}

Value LuaReference::Run(std::span<const Value> arguments) {
    LuaStack stack(this);
    stack.PushEach(arguments);
    stack.Run(int(arguments.size()), true);
    return stack.Top<Value>();
}

const CallbackAccess* LuaFunction::Access() {
    static const CallbackAccess access{
        .result = &TypeOf<Value>,
        .parameters = {},
        .make = [](void* at, std::shared_ptr<AnyFunction> f) { *static_cast<LuaFunction*>(at) = LuaFunction(f); },
        .invoke = [](const void*, class Call&) {}, // scripts get their own function back
        .script = [](const void* at) -> std::shared_ptr<AnyFunction> {
            return static_cast<const LuaFunction*>(at)->function;
        },
    };
    return &access;
}

LuaStack::LuaStack(LuaState& s) : state(&s), L(s.closing ? nullptr : s.running) {
    if (!L) return;
    bottom = lua_gettop(L);
    if (bottom > 4) Reserve(8); // below that, Lua has made room already
    // Only the outermost stack counts as a call; nested ones raise the depth alone. Reserve has to
    // come before this, because a constructor that throws runs no destructor and so no Leave to
    // match.
    if (s.depth++ == 0) ++s.calls;
}

LuaStack::LuaStack(const LuaReference* held)
    : LuaStack(held ? *held->state : throw LuaError("There is no such script function.")) {
    if (!L) return;
    lua_pushcfunction(L, Explain);
    lua_rawgeti(L, LUA_REGISTRYINDEX, held->slot);
}

LuaStack::~LuaStack() {
    if (!L) return;
    // Drops whatever is left, the handler included, after an exception too. It has to precede
    // Leave, since the end of the last call may close the state.
    lua_settop(L, bottom);
    state->Leave();
}

void LuaStack::PushNil() { lua_pushnil(L); }

void LuaStack::PushBool(bool value) { lua_pushboolean(L, value); }

void LuaStack::PushInteger(std::int64_t value) { lua_pushinteger(L, value); }

void LuaStack::PushNumber(double value) { lua_pushnumber(L, value); }

void LuaStack::PushText(std::string_view text) { lua_pushlstring(L, text.data(), text.size()); }

void LuaStack::PushAny(const Type& type, const void* value) {
    Reserve(1);
    Engine::Push(L, type, const_cast<void*>(value));
}

void LuaStack::Reserve(std::size_t values) {
    if (L && !lua_checkstack(L, int(values) + LUA_MINSTACK)) throw LuaError("The scripts' stack is full.");
}

void LuaStack::PushEach(std::span<const Value> values) {
    if (!L) return;
    Reserve(values.size());
    for (const Value& value : values) PushValue(L, value);
}

void LuaStack::Run(int arguments, bool results) {
    if (L) CallAbove(L, bottom + 1, arguments, results);
}

// Replaces a container and the key above it by the value found. Entries of the table itself are
// read raw, without a protected call; a userdata, or a table with a metatable but no such entry,
// goes on to GetIndex. Anything else gives nil, so Walk gets through a path with missing parts.
void LuaStack::Index() {
    if (!L) return;
    if (lua_istable(L, -2)) {
        lua_pushvalue(L, -1);
        if (lua_rawget(L, -3) != LUA_TNIL || !lua_getmetatable(L, -3)) {
            lua_copy(L, -1, -3);
            lua_pop(L, 2);
            return;
        }
        lua_pop(L, 2);
    } else if (!lua_isuserdata(L, -2)) {
        lua_pop(L, 2);
        lua_pushnil(L);
        return;
    }
    int table = lua_gettop(L) - 1; // inherited or described: what looks it up may fail
    lua_pushcfunction(L, Explain);
    lua_pushcfunction(L, GetIndex);
    // Turns container, key, Explain, GetIndex into Explain, GetIndex, container, key. The call
    // leaves Explain and the result, and removing Explain puts the result in the container's
    // place.
    lua_rotate(L, table, 2);
    CallAbove(L, table, 2, 1);
    lua_remove(L, table);
}

void LuaStack::Walk(std::string_view path) {
    if (!L) return;
    lua_rawgeti(L, LUA_REGISTRYINDEX, LUA_RIDX_GLOBALS);
    // For "a.b", the globals are replaced by their entry a, and that by its entry b, so one value
    // remains however long the path is.
    while (true) {
        auto dot = path.find('.');
        PushText(path.substr(0, dot));
        Index();
        if (dot == std::string_view::npos) return;
        path.remove_prefix(dot + 1);
    }
}

void LuaStack::Store() {
    if (!L) return;
    // Lua raises an error for a key that is nil or NaN, and outside a protected call that would
    // end the program. NaN is the one number that differs from itself.
    if (lua_isnil(L, -2) || (lua_type(L, -2) == LUA_TNUMBER && lua_tonumber(L, -2) != lua_tonumber(L, -2)))
        throw LuaError("A table has no entry at nil.");
    lua_rawset(L, -3);
}

std::int64_t LuaStack::Length() const { return L ? std::int64_t(lua_rawlen(L, -1)) : 0; }

bool LuaStack::TopBool(bool& value) const {
    if (!L || !lua_isboolean(L, -1)) return false;
    value = lua_toboolean(L, -1);
    return true;
}

bool LuaStack::TopInteger(std::int64_t& value) const {
    int isWhole = 0;
    if (L) value = lua_tointegerx(L, -1, &isWhole);
    return isWhole;
}

bool LuaStack::TopNumber(double& value) const {
    int isNumber = 0;
    if (L) value = lua_tonumberx(L, -1, &isNumber);
    return isNumber;
}

bool LuaStack::IsNil() const { return !L || lua_isnil(L, -1); }

void LuaStack::ReadTop(const Type& type, void* into) const {
    try {
        Engine::Read(L, lua_gettop(L), type, into);
    } catch (const LuaError&) {
        throw;
    } catch (const Error& error) {
        throw LuaError(std::string("The script's value doesn't fit: ") + error.what());
    }
}

std::shared_ptr<LuaReference> LuaStack::Hold() const {
    if (!L || IsNil()) return nullptr;
    if (!lua_isfunction(L, -1)) throw LuaError(std::string("A function was expected, not a ") + luaL_typename(L, -1));
    return std::make_shared<LuaReference>(L, -1);
}

Lua::Lua() : state(std::make_shared<LuaState>()) {
    state->main = state->running = luaL_newstate();
    if (!state->main) throw std::bad_alloc();
    *static_cast<LuaState**>(lua_getextraspace(state->main)) = state.get();
    // The extra space is filled before any script runs, and new coroutines start with a copy of
    // it. Opening is a protected call, so a failure becomes a LuaError.
    LuaStack stack(*state);
    lua_pushcfunction(state->main, Explain);
    lua_pushcfunction(state->main, OpenState);
    stack.Run(0, false);
    WatchScripts(*state);
}

Lua::~Lua() { state->Close(); }

// Leaves Explain and the compiled text for the Run that follows. The stack has to be fresh, so
// that Explain is at bottom + 1. After "=", Lua shows the name as it stands, whereas "@" in
// LoadModule marks a file name.
void Lua::Load(LuaStack&, std::string_view text, const std::string& name) {
    lua_State* L = state->running;
    lua_pushcfunction(L, Explain);
    LoadText(L, text, "=" + name);
}

void Lua::Run(std::string_view text, const std::string& name) {
    LuaStack stack(*state);
    Load(stack, text, name);
    stack.Run(0, false);
}

LuaTable Lua::NewTable() {
    LuaStack stack(*state);
    lua_newtable(state->running);
    return stack.Top<LuaTable>();
}

LuaTable Lua::Globals() const {
    LuaStack stack(*state);
    lua_rawgeti(state->running, LUA_REGISTRYINDEX, LUA_RIDX_GLOBALS);
    return stack.Top<LuaTable>();
}

void Lua::SetLoader(LuaLoader loader) { state->loader = std::move(loader); }

void Lua::SetCallHook(LuaCallHook hook) { state->hook = hook; }

// Without regular calls, functions released by C++ would pile up in the registry and keep what
// they refer to alive.
void Lua::Tick() {
    state->ReleaseQueued();
    state->CheckObjects();
}
} // namespace Engine
