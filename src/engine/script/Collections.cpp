// Lists, maps, events and callbacks of C++ in scripts.
#include "engine/routine/Event.h"
#include "engine/script/Bridge.h"

namespace Engine {
namespace {
// The object of a method is argument 1, so a call with a dot finds another value or none there.
// Checking the kind too lets callers use the access table of that kind without a test of their
// own.
LuaHandle& Self(lua_State* L, Kind kind) {
    LuaHandle* handle = HandleAt(L, 1);
    if (!handle || handle->type->kind != kind) throw Error("This method needs an object: call it with \":\".");
    return *handle;
}

// Resolves argument 1 for one use: `at` is the address that Find gives at that moment. ListForEach
// makes a new List for each step for this reason.
struct List {
    const LuaHandle& handle;
    const ListAccess& access;
    void* at;

    explicit List(lua_State* L) : handle(Self(L, Kind::List)), access(*handle.type->list), at(handle.Find()) {}

    std::size_t Size() const { return access.size(at); }

    void PushEntry(lua_State* L, std::size_t index) const {
        Within within{handle, at, handle.type, index};
        Push(L, access.element(), access.at(at, index), &within);
    }

    // Indices begin at 0, unlike in Lua's own tables: a list of 3 takes 0, 1 and 2, and an empty
    // list takes none.
    std::size_t Index(lua_State* L, int argument) const {
        lua_Integer index = luaL_checkinteger(L, argument);
        if (index < 0 || std::size_t(index) >= Size())
            throw Error("There is no entry " + std::to_string(index) + " in a list of " + std::to_string(Size()) + ".");
        return std::size_t(index);
    }

    void NeedsFreeLength() const {
        if (access.fixed) throw Error("The array has a fixed length.");
    }
};

int ListCount(lua_State* L) {
    return Guarded(L, [L] {
        lua_pushinteger(L, lua_Integer(List(L).Size()));
        return 1;
    });
}

int ListAdd(lua_State* L) {
    return Guarded(L, [L] {
        List list(L);
        list.NeedsFreeLength();
        // The value is converted into a temporary first. If ReadEntry throws, `add` isn't reached
        // and the list stays as it was.
        Scratch element(list.access.element());
        ReadEntry(L, 2, list.access.element(), element.At());
        list.access.add(list.at, element.At());
        return 0;
    });
}

int ListClear(lua_State* L) {
    return Guarded(L, [L] {
        List list(L);
        list.access.clear(list.at);
        return 0;
    });
}

int ListRemoveAt(lua_State* L) {
    return Guarded(L, [L] {
        List list(L);
        list.NeedsFreeLength();
        list.access.removeAt(list.at, list.Index(L, 2));
        return 0;
    });
}

int ListContains(lua_State* L) {
    return Guarded(L, [L] {
        List list(L);
        bool found = false;
        // Compares with Lua's own `==`, so metamethods for equality count. Popping each entry
        // keeps the stack level however long the list is.
        for (std::size_t i = 0; i < list.Size() && !found; ++i) {
            list.PushEntry(L, i);
            found = lua_compare(L, 2, -1, LUA_OPEQ);
            lua_pop(L, 1);
        }
        lua_pushboolean(L, found);
        return 1;
    });
}

// The callback may change the list; entries beyond the length at the beginning are not visited.
int ListForEach(lua_State* L) {
    return Guarded(L, [L] {
        const std::size_t length = List(L).Size();
        // Both the list and its size are taken anew each round. If there are 3 entries and the
        // first call removes one, the limit becomes min(3, 2) = 2 and only index 1 follows; if it
        // adds one, there are still 3 calls.
        for (std::size_t i = 0; i < std::min(length, List(L).Size()); ++i) {
            lua_pushvalue(L, 2);
            List(L).PushEntry(L, i);
            lua_call(L, 1, 0);
        }
        return 0;
    });
}

// The iterator of `pairs` and `ipairs`: takes the list and the last index. Its upvalue is the length at the beginning.
int NextInList(lua_State* L) {
    return Guarded(L, [L] {
        const List list(L);
        const lua_Integer last = luaL_checkinteger(L, 2);
        const lua_Integer length = std::min(lua_tointeger(L, lua_upvalueindex(1)), lua_Integer(list.Size()));
        // No results means nil for the loop, which ends it. With 3 entries, -1, 0 and 1 lead to
        // entries 0, 1 and 2, and 2 ends the loop. Comparing with length - 1 avoids an overflow of
        // last + 1.
        if (last < -1 || last >= length - 1) return 0;
        lua_pushinteger(L, last + 1);
        list.PushEntry(L, std::size_t(last + 1));
        return 2;
    });
}

int ListPairs(lua_State* L) {
    // ListCount checks the object and leaves the length on the stack, where the closure takes it
    // as its upvalue. The loop starts from -1, the index before the first entry.
    ListCount(L);
    lua_pushcclosure(L, NextInList, 1);
    lua_pushvalue(L, 1);
    lua_pushinteger(L, -1);
    return 3;
}

// Replaces Lua's `ipairs`, its upvalue, which would begin a C++ list at index 1.
int IndexPairs(lua_State* L) {
    if (const LuaHandle* handle = HandleAt(L, 1); handle && handle->type->kind == Kind::List) return ListPairs(L);
    luaL_checkany(L, 1);
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_pushvalue(L, 1);
    lua_call(L, 1, 3);
    return 3;
}

int GetFromList(lua_State* L) {
    // A string is looked up only among the methods, which are the upvalue. So list["0"] gives nil,
    // although luaL_checkinteger would take that string for an index.
    if (lua_type(L, 2) == LUA_TSTRING) {
        lua_pushvalue(L, 2);
        lua_rawget(L, lua_upvalueindex(1));
        return 1;
    }
    return Guarded(L, [L] {
        List list(L);
        list.PushEntry(L, list.Index(L, 2));
        return 1;
    });
}

int SetInList(lua_State* L) {
    return Guarded(L, [L] {
        List list(L);
        std::size_t index = list.Index(L, 2);
        if (!list.access.store) throw Error("The entries of a set can't be replaced.");
        Scratch element(list.access.element());
        ReadEntry(L, 3, list.access.element(), element.At());
        list.access.store(list.at, index, element.At());
        return 0;
    });
}

struct Map {
    const LuaHandle& handle;
    const MapAccess& access;
    void* at;

    explicit Map(lua_State* L) : handle(Self(L, Kind::Map)), access(*handle.type->map), at(handle.Find()) {}
};

// A key converted from a script's value. As a temporary inside a call it lives until the full
// expression ends, so `find` and `remove` can still read it.
struct KeyAt : Scratch {
    KeyAt(lua_State* L, int index, const Map& map) : Scratch(map.access.key()) {
        Read(L, index, map.access.key(), At());
    }
};

int MapCount(lua_State* L) {
    return Guarded(L, [L] {
        Map map(L);
        lua_pushinteger(L, lua_Integer(map.access.size(map.at)));
        return 1;
    });
}

int MapContains(lua_State* L) {
    return Guarded(L, [L] {
        Map map(L);
        lua_pushboolean(L, map.access.find(map.at, KeyAt(L, 2, map).At()) != nullptr);
        return 1;
    });
}

int MapRemove(lua_State* L) {
    return Guarded(L, [L] {
        Map map(L);
        map.access.remove(map.at, KeyAt(L, 2, map).At());
        return 0;
    });
}

int MapClear(lua_State* L) {
    return Guarded(L, [L] {
        Map map(L);
        map.access.clear(map.at);
        return 0;
    });
}

// Takes the map at index 1 and the key at 2. NextInMap and GetFromMap rely on the number of
// results: 0 means that the key is missing.
int GetFromMapByKey(lua_State* L) {
    return Guarded(L, [L] {
        Map map(L);
        KeyAt key(L, 2, map);
        void* value = map.access.find(map.at, key.At());
        if (!value) return 0;
        // Within holds the address of the key, so `key` has to live until Push is done.
        Within within{map.handle, map.at, map.handle.type, 0, key.At()};
        Push(L, map.access.value(), value, &within);
        return 1;
    });
}

// The iterator of `pairs`. Its upvalues are the map's keys at the beginning, and how many of them have been visited.
int NextInMap(lua_State* L) {
    lua_Integer visited = lua_tointeger(L, lua_upvalueindex(2));
    // Each round puts the next key at index 2, where GetFromMapByKey reads it, and the value lands
    // above it. If b of the keys a, b and c is removed, the second call tries 2, goes on to 3 and
    // stores 3. The nil after the last key ends the loop.
    for (lua_settop(L, 1); lua_rawgeti(L, lua_upvalueindex(1), ++visited) != LUA_TNIL; lua_settop(L, 1)) {
        if (!GetFromMapByKey(L)) continue; // removed meanwhile
        lua_pushinteger(L, visited);
        lua_replace(L, lua_upvalueindex(2));
        return 2;
    }
    return 0;
}

// Walks the keys of the beginning, so the loop's body may change the map.
int MapPairs(lua_State* L) {
    return Guarded(L, [L] {
        const Map map(L);
        lua_newtable(L);
        lua_Integer count = 0;
        auto addKey = [&](const void* key) {
            Push(L, map.access.key(), const_cast<void*>(key));
            lua_rawseti(L, -2, ++count);
            return true;
        };
        const auto visit = [](void* add, const void* key, void*) {
            return (*static_cast<decltype(addKey)*>(add))(key);
        };
        map.access.walk(map.at, visit, &addKey);

        // The table of keys and this 0 become upvalues 1 and 2 of NextInMap. The loop needs no
        // starting value, since the position is kept in the upvalue.
        lua_pushinteger(L, 0);
        lua_pushcclosure(L, NextInMap, 2);
        lua_pushvalue(L, 1);
        return 2;
    });
}

int MapForEach(lua_State* L) { // over the keys of the beginning: the callback may change the map
    return Guarded(L, [L] {
        std::vector<std::shared_ptr<void>> keys;
        auto visit = [&](const void* key) { keys.push_back(NewCopy(Map(L).access.key(), key)); };
        Map map(L);
        map.access.walk(
            map.at,
            [](void* context, const void* key, void*) {
                (*static_cast<decltype(visit)*>(context))(key);
                return true;
            },
            &visit);
        for (const auto& key : keys) {
            Map now(L);
            // Each value is looked up just before its call, so it shows what earlier calls
            // changed. Removed keys are skipped, and added ones aren't visited.
            void* value = now.access.find(now.at, key.get());
            if (!value) continue;
            Within within{now.handle, now.at, now.handle.type, 0, key.get()};
            lua_pushvalue(L, 2);
            Push(L, now.access.key(), key.get());
            Push(L, now.access.value(), value, &within);
            lua_call(L, 2, 0);
        }
        return 0;
    });
}

int GetFromMap(lua_State* L) { // a key wins over a method's name
    const bool isText = lua_type(L, 2) == LUA_TSTRING;
    const LuaHandle* map = HandleAt(L, 1);
    // A text that doesn't fit the key's type skips the lookup, where Read would fail, and is taken
    // for a method's name. With text as keys, an entry "Clear" hides the method Clear. Without a
    // handle, the lookup runs to report the error.
    const bool canBeKey = !isText || !map || Fit(L, 2, map->type->map->key()) > 0;
    const int results = canBeKey ? GetFromMapByKey(L) : 0;
    if (results || !isText) return results;
    lua_pushvalue(L, 2);
    lua_rawget(L, lua_upvalueindex(1));
    return 1;
}

int SetInMap(lua_State* L) { // nil removes, as in a script's own table
    if (lua_isnil(L, 3)) return MapRemove(L);
    return Guarded(L, [L] {
        Map map(L);
        KeyAt key(L, 2, map);
        const Type& type = map.access.value();
        // The value is converted before `insert`, so one that doesn't fit leaves no new entry
        // behind.
        Scratch value(type);
        Read(L, 3, type, value.At());
        type.assign(map.access.insert(map.at, key.At()), value.At());
        return 0;
    });
}

struct Listener : Scratch {
    Listener(lua_State* L, const LuaHandle& event) : Scratch(event.type->event->listener()) {
        Read(L, 2, event.type->event->listener(), At());
    }
};

int EventAdd(lua_State* L) {
    return Guarded(L, [L] {
        const LuaHandle& event = Self(L, Kind::Event);
        event.type->event->add(event.Find(), Listener(L, event).At());
        return 0;
    });
}

int EventRemove(lua_State* L) {
    return Guarded(L, [L] {
        const LuaHandle& event = Self(L, Kind::Event);
        event.type->event->remove(event.Find(), Listener(L, event).At());
        return 0;
    });
}

int EventClear(lua_State* L) {
    return Guarded(L, [L] {
        const LuaHandle& event = Self(L, Kind::Event);
        event.type->event->clear(event.Find());
        return 0;
    });
}

// Lua's own functions drop extra arguments and fill missing ones with nil; here both are errors.
void CheckCount(const ScriptCall& call) {
    if (call.Given() != int(call.parameters.size()))
        throw Error("It takes " + std::to_string(call.parameters.size()) + " arguments, not " +
                    std::to_string(call.Given()) + ".");
}

int EventRaise(lua_State* L) {
    return Guarded(L, [L] {
        const LuaHandle& event = Self(L, Kind::Event);
        // Arguments begin at index 2, as the event itself is at 1. In CallCallback they begin at
        // 1, because the callback is an upvalue.
        ScriptCall call(L, event.type->event->listener().callback->parameters, 2);
        CheckCount(call);
        event.type->event->raise(event.Find(), call);
        return call.results;
    });
}

const luaL_Reg listMethods[] = {{"Add", ListAdd},           {"Clear", ListClear},     {"RemoveAt", ListRemoveAt},
                                {"Contains", ListContains}, {"ForEach", ListForEach}, {nullptr, nullptr}};
const luaL_Reg mapMethods[] = {
    {"Contains", MapContains}, {"Remove", MapRemove}, {"Clear", MapClear}, {"ForEach", MapForEach}, {nullptr, nullptr}};
const luaL_Reg eventMethods[] = {{"Add", EventAdd}, {"Remove", EventRemove}, {"Clear", EventClear}, {nullptr, nullptr}};
} // namespace

// Expects the type's metatable on top of the stack and leaves it there. For lists and maps the
// methods become the upvalue of a function, since entries and methods are reached by the same
// indexing; an event uses its methods table directly. Every kind but List and Map is treated as an
// event.
void AddCollection(lua_State* L, const Type& type) {
    static const luaL_Reg list[] = {
        {"__len", ListCount}, {"__newindex", SetInList}, {"__pairs", ListPairs}, {nullptr, nullptr}};
    static const luaL_Reg map[] = {
        {"__len", MapCount}, {"__newindex", SetInMap}, {"__pairs", MapPairs}, {nullptr, nullptr}};
    static const luaL_Reg event[] = {{"__call", EventRaise}, {nullptr, nullptr}};
    luaL_setfuncs(L, type.kind == Kind::List ? list : type.kind == Kind::Map ? map : event, 0);
    lua_newtable(L);
    luaL_setfuncs(L, type.kind == Kind::List ? listMethods : type.kind == Kind::Map ? mapMethods : eventMethods, 0);
    if (type.kind == Kind::Event) return lua_setfield(L, -2, "__index");
    lua_pushcclosure(L, type.kind == Kind::List ? GetFromList : GetFromMap, 1);
    lua_setfield(L, -2, "__index");
}

void AddListIteration(lua_State* L) {
    lua_getglobal(L, "ipairs");
    lua_pushcclosure(L, IndexPairs, 1);
    lua_setglobal(L, "ipairs");
}

int CallCallback(lua_State* L) {
    return Guarded(L, [L] {
        const LuaHandle& callback = LiveHandle(L, lua_upvalueindex(1));
        ScriptCall call(L, callback.type->callback->parameters, 1);
        CheckCount(call);
        callback.type->callback->invoke(callback.Find(), call);
        return call.results;
    });
}
} // namespace Engine
