// How values cross between C++ and scripts.
#include "engine/reflect/ScriptLimits.h"
#include "engine/script/Bridge.h"
#include <cstring>
#include <limits>

namespace Engine {
namespace {
// In the registry: user data by address, for as long as a script holds it.
const char objectHandles = 0;
const char partHandles = 0; // of parts that stay where they are, such as a list that is an object's field

void PushHandles(lua_State* L, const char& key = objectHandles) {
    if (lua_rawgetp(L, LUA_REGISTRYINDEX, &key) != LUA_TNIL) return;
    lua_pop(L, 1);
    lua_newtable(L);
    lua_createtable(L, 0, 1);
    lua_pushliteral(L, "v");
    lua_setfield(L, -2, "__mode");
    lua_setmetatable(L, -2);
    lua_pushvalue(L, -1);
    lua_rawsetp(L, LUA_REGISTRYINDEX, &key);
}

// The user data of a whole object, when a script still holds it.
bool PushKnown(lua_State* L, const void* address, const Type* type) {
    PushHandles(L);
    if (lua_rawgetp(L, -1, address) == LUA_TUSERDATA) {
        auto* handle = static_cast<LuaHandle*>(lua_touserdata(L, -1));
        if (handle->inObject ? bool(handle->object) : handle->type == type) {
            lua_remove(L, -2);
            return true;
        }
    }
    lua_pop(L, 2);
    return false;
}

void Remember(lua_State* L, LuaHandle& handle, const char& key = objectHandles) { // the user data on top
    handle.isObject = &key == &objectHandles;
    PushHandles(L, key);
    lua_pushvalue(L, -2);
    lua_rawsetp(L, -2, handle.address);
    lua_pop(L, 1);
}

LuaHandle& NewHandle(lua_State* L, const Type& type, void* address, std::size_t room = 0) {
    void* memory = lua_newuserdatauv(L, sizeof(LuaHandle) + room, 0);
    auto* handle = ::new (memory) LuaHandle{.state = &LuaState::Of(L), .type = &type, .address = address};
    PushMetatable(L, type, room > 0);
    lua_setmetatable(L, -2);
    return *handle;
}

bool PushKnownPart(lua_State* L, const Type& type, void* at, const LuaHandle& outer) {
    PushHandles(L, partHandles);
    if (lua_rawgetp(L, -1, at) == LUA_TUSERDATA) {
        auto* handle = static_cast<LuaHandle*>(lua_touserdata(L, -1));
        if (handle->type == &type && handle->object == outer.object && handle->owner == outer.owner) {
            lua_remove(L, -2);
            return true;
        }
    }
    lua_pop(L, 2);
    return false;
}

void PushPart(lua_State* L, const Type& type, void* at, const Within& within) {
    const LuaHandle& outer = within.handle;
    const bool fixed = !within.container && !outer.steps;
    if (fixed && PushKnownPart(L, type, at, outer)) return;
    LuaHandle& handle = NewHandle(L, type, at);
    handle.inObject = outer.inObject;
    handle.object = outer.object;
    handle.owner = outer.owner;
    handle.id = outer.id;
    if (fixed) return Remember(L, handle, partHandles);
    handle.address = outer.address;
    auto step = std::make_shared<LuaStep>();
    step->before = outer.steps;
    step->container = within.container;
    step->index = within.index;
    if (within.key) step->key = NewCopy(within.container->map->key(), within.key);
    if (!within.container) step->offset = static_cast<char*>(at) - static_cast<char*>(within.address);
    handle.steps = std::move(step);
}

void PushNew(lua_State* L, const Type& type, const void* at) {
    if (IsCopied(type)) {
        LuaHandle& handle = NewHandle(L, type, nullptr, type.size);
        handle.address = &handle + 1;
        std::memcpy(handle.address, at, type.size);
    } else {
        auto copy = NewCopy(type, at);
        NewHandle(L, type, copy.get()).owner = copy;
    }
}

void PushCallback(lua_State* L, const Type& type, void* at) {
    auto script = type.callback->script(at);
    auto* reference = dynamic_cast<LuaReference*>(script.get());
    if (reference && reference->Push(L)) return;
    if (Scratch none(type); type.equal(at, none.At())) return lua_pushnil(L);
    PushNew(L, type, at);
    lua_pushcclosure(L, CallCallback, 1);
}

std::string NameOf(const Type& type) {
    switch (type.kind) {
    case Kind::Bool:
        return "boolean";
    case Kind::Integer:
        return std::string(type.isSigned ? "" : "unsigned ") + std::to_string(type.size * 8) + "-bit whole number";
    case Kind::Float:
        return "number";
    case Kind::Text:
        return "text";
    case Kind::List:
        return "list";
    case Kind::Map:
        return "map";
    case Kind::Callback:
        return "function";
    case Kind::Reference:
    case Kind::Shared:
    case Kind::Weak:
        return type.part().FullName();
    default:
        return type.FullName();
    }
}

[[noreturn]] void ThrowMismatch(lua_State* L, int index, const Type& wanted) {
    std::string got = luaL_typename(L, index);
    if (const LuaHandle* handle = HandleAt(L, index))
        got = NameOf(*handle->type);
    else if (lua_type(L, index) == LUA_TNUMBER || lua_type(L, index) == LUA_TSTRING)
        got = "\"" + ReadValue(L, index).Text() + "\"";
    throw Error(NameOf(wanted) + " expected, got " + got);
}

bool IsPlain(const Type& type) { return type.kind <= Kind::Enum; } // bool, numbers, text

void ReadPlain(lua_State* L, int index, const Type& type, void* into) {
    int given = lua_type(L, index);
    if ((given == LUA_TSTRING || given == LUA_TNUMBER) && type.kind == Kind::Text) {
        std::size_t size;
        lua_pushvalue(L, index); // reading a number as text changes it in its place
        const char* text = lua_tolstring(L, -1, &size);
        static_cast<std::string*>(into)->assign(text, size);
        lua_pop(L, 1);
    } else if (given == LUA_TNIL && type.kind == Kind::Text)
        static_cast<std::string*>(into)->clear();
    else if (given == LUA_TBOOLEAN && type.kind == Kind::Bool)
        *static_cast<bool*>(into) = lua_toboolean(L, index);
    else if (given == LUA_TNUMBER && type.kind == Kind::Float)
        type.size == 4 ? void(*static_cast<float*>(into) = float(lua_tonumber(L, index)))
                       : void(*static_cast<double*>(into) = lua_tonumber(L, index));
    else if (lua_isinteger(L, index) && type.kind != Kind::Text && type.kind != Kind::Bool) {
        std::int64_t value = lua_tointeger(L, index);
        if (!Holds(type, value)) ThrowMismatch(L, index, type);
        type.WriteInteger(into, value);
    } else {
        Value value = given == LUA_TNUMBER || given == LUA_TSTRING ? ReadValue(L, index) : Value();
        if (!value || type.kind == Kind::Bool || !value.CanBe(type)) ThrowMismatch(L, index, type);
        type.assign(into, value.To(type).Address());
    }
}

void AddEntry(lua_State* L, int index, const Type& type, void* list, std::size_t number) {
    Scratch element(type.list->element());
    ReadEntry(L, index, type.list->element(), element.At());
    if (!type.list->fixed)
        type.list->add(list, element.At());
    else if (number < type.list->size(list))
        type.list->store(list, number, element.At());
    else
        throw Error("the array has only " + std::to_string(number) + " entries");
}

// From a script's table, or from a list of other elements.
void ReadList(lua_State* L, int index, const Type& type, void* into) {
    type.list->clear(into);
    if (lua_isnil(L, index)) return;
    if (const LuaHandle* handle = HandleAt(L, index)) {
        if (handle->type->kind != Kind::List) ThrowMismatch(L, index, type);
        const ListAccess& from = *handle->type->list;
        void* at = handle->Find();
        for (std::size_t i = 0; i < from.size(at); ++i) {
            Push(L, from.element(), from.at(at, i));
            AddEntry(L, lua_gettop(L), type, into, i);
            lua_pop(L, 1);
        }
        return;
    }
    if (!lua_istable(L, index)) ThrowMismatch(L, index, type);
    auto size = lua_rawlen(L, index);
    for (lua_Unsigned i = 1; i <= size; ++i) {
        lua_rawgeti(L, index, lua_Integer(i));
        AddEntry(L, lua_gettop(L), type, into, i - 1);
        lua_pop(L, 1);
    }
}

void ReadMap(lua_State* L, int index, const Type& type, void* into) {
    type.map->clear(into);
    if (lua_isnil(L, index)) return;
    if (!lua_istable(L, index)) ThrowMismatch(L, index, type);
    lua_pushnil(L);
    while (lua_next(L, index)) {
        int top = lua_gettop(L);
        Scratch key(type.map->key()), value(type.map->value());
        Read(L, top - 1, type.map->key(), key.At());
        Read(L, top, type.map->value(), value.At());
        type.map->value().assign(type.map->insert(into, key.At()), value.At());
        lua_pop(L, 1);
    }
}

void ReadCallback(lua_State* L, int index, const Type& type, void* into) {
    if (lua_isnil(L, index)) return type.callback->make(into, nullptr);
    if (!lua_isfunction(L, index)) ThrowMismatch(L, index, type);
    if (lua_tocfunction(L, index) == CallCallback) { // one of ours comes back
        lua_getupvalue(L, index, 1);
        const LuaHandle& handle = LiveHandle(L, lua_gettop(L));
        lua_pop(L, 1);
        if (handle.type == &type) return type.assign(into, handle.Find());
    }
    type.callback->make(into, std::make_shared<LuaReference>(L, index));
}

// The object with what keeps it alive. What ends with a scene object, or moves within its list, is copied.
std::shared_ptr<void> Share(const LuaHandle& handle) {
    void* at = handle.Find();
    if (handle.owner && !handle.steps) return {handle.owner, at};
    return NewCopy(*handle.type, at);
}

void ReadPointer(lua_State* L, int index, const Type& type, void* into) {
    const Type& part = type.part();
    const LuaHandle* handle = HandleAt(L, index);
    if (type.kind == Kind::Reference) {
        if (handle && (!handle->isObject || !handle->inObject || !handle->type->Is(part))) handle = nullptr;
        if (!handle && !lua_isnil(L, index)) ThrowMismatch(L, index, type);
        *static_cast<Ref<Object>*>(into) = handle ? handle->object : nullptr; // every reference has one layout
        return;
    }
    std::shared_ptr<void> shared;
    if (handle && !handle->inObject) {
        shared = Share(*handle);
        shared = {shared, handle->type->As(shared.get(), part)};
    } else if (lua_istable(L, index) && (part.list || part.map)) {
        Scratch value(part);
        Read(L, index, part, value.At());
        shared = NewCopy(part, value.At());
    }
    if (!shared && !lua_isnil(L, index)) ThrowMismatch(L, index, type);
    if (type.kind == Kind::Shared)
        *static_cast<std::shared_ptr<void>*>(into) = std::move(shared);
    else
        *static_cast<std::weak_ptr<void>*>(into) = shared;
}

int FitNumber(lua_State* L, int index, const Type& type) {
    bool whole = lua_isinteger(L, index);
    if (type.kind == Kind::Float) return whole ? 3 : 4;
    if (type.kind == Kind::Text) return 1;
    if (type.kind == Kind::Bool) return 0;
    if (whole) return Holds(type, lua_tointeger(L, index)) ? 4 : 0;
    return ReadValue(L, index).CanBe(type) ? 3 : 0;
}

int FitHandle(const LuaHandle& handle, const Type& type) {
    if (type.part && type.kind != Kind::Optional) return handle.type->Is(type.part()) ? 4 : 0;
    if (handle.type->Is(type)) return 4;
    return type.kind == Kind::List && handle.type->kind == Kind::List ? 1 : 0;
}
} // namespace

bool Holds(const Type& type, std::int64_t value) {
    if (type.size == 8) return true; // 64-bit ids keep their bits
    std::int64_t span = std::int64_t(1) << (type.size * 8);
    if (type.kind == Kind::Enum) return value >= -span / 2 && value < span; // flags are written with and without a sign
    return type.isSigned ? value >= -span / 2 && value < span / 2 : value >= 0 && value < span;
}

bool IsCopied(const Type& type) { return type.IsFlat() && type.alignment <= alignof(LuaHandle); }

Scratch::Scratch(const Type& t) : type(t), at(room) {
    if (!type.construct) throw Error("A " + type.FullName() + " can't be made from a script's value.");
    if (type.size > sizeof room) at = ::operator new(type.size, std::align_val_t(type.alignment));
    type.construct(at);
}

Scratch::~Scratch() {
    type.destroy(at);
    if (at != room) ::operator delete(at, std::align_val_t(type.alignment));
}

std::shared_ptr<void> NewCopy(const Type& type, const void* from) {
    if (!type.copy) throw Error("A " + type.FullName() + " can't be copied.");
    void* memory = ::operator new(type.size, std::align_val_t(type.alignment));
    try {
        type.copy(memory, from);
    } catch (...) {
        ::operator delete(memory, std::align_val_t(type.alignment));
        throw;
    }
    return {memory, [&type](void* at) {
                type.destroy(at);
                ::operator delete(at, std::align_val_t(type.alignment));
            }};
}

// Of the scene objects that have ended, those that only a script still knows: their memory needn't wait for Lua's
// collector. The script's reference stays what it is, one that has ended.
void LuaState::CheckObjects() {
    for (int i = 0; i < 20 && !objects.empty(); ++i) {
        checked = (checked + 1) % objects.size();
        LuaHandle& handle = *objects[checked];
        if (!handle.object.IsLastRefToDestroyed()) continue;
        PushHandles(main);
        lua_pushnil(main);
        lua_rawsetp(main, -2, handle.address); // another object may come to stand there
        lua_pop(main, 1);
        handle.object = nullptr;
    }
}

static void* Follow(const LuaStep& step, void* at) {
    if (step.before) at = Follow(*step.before, at);
    if (step.fromHolder) {
        if (void* borrowed = *static_cast<void**>(at)) return borrowed;
        throw MissingReference("This was only lent to a function, which has ended.");
    }
    if (!step.container) return static_cast<char*>(at) + step.offset;
    if (step.container->map) {
        if (void* found = step.container->map->find(at, step.key.get())) return found;
    } else if (step.index < step.container->list->size(at))
        return step.container->list->at(at, step.index);
    throw MissingReference("This entry has been removed.");
}

void* LuaHandle::Find() const {
    if (inObject && !object) [[unlikely]]
        throw MissingReference(type->FullName() + " " + std::to_string(id) + " was used after it was destroyed.");
    return steps ? Follow(*steps, address) : address;
}

LuaHandle* HandleAt(lua_State* L, int index) {
    if (lua_type(L, index) != LUA_TUSERDATA) return nullptr;
    auto* handle = static_cast<LuaHandle*>(lua_touserdata(L, index));
    return handle->state == &LuaState::Of(L) ? handle : nullptr; // all user data begins with a pointer of its own
}

LuaHandle& LiveHandle(lua_State* L, int index) {
    if (LuaHandle* handle = HandleAt(L, index)) return *handle;
    throw MissingReference("This object was used after it was destroyed.");
}

void PushObject(lua_State* L, Object* object, const Type& atLeast) {
    if (!object) return lua_pushnil(L);
    if (PushKnown(L, object, nullptr)) return;
    const Type* type = Type::Find(typeid(*object));
    LuaHandle& handle = NewHandle(L, type ? *type : atLeast, object);
    handle.object = object;
    handle.inObject = true;
    handle.id = object->InstanceId();
    handle.number = handle.state->objects.size();
    handle.state->objects.push_back(&handle);
    Remember(L, handle);
}

void PushShared(lua_State* L, std::shared_ptr<void> object, const Type& atLeast) {
    if (!object) return lua_pushnil(L);
    if (IsPlain(atLeast)) return Push(L, atLeast, object.get());
    const Type& type = atLeast.Actual(object.get());
    if (PushKnown(L, object.get(), &type)) return;
    LuaHandle& handle = NewHandle(L, type, object.get());
    handle.owner = std::move(object);
    Remember(L, handle);
}

void PushItself(lua_State* L, const Type& atLeast, void* at, const LuaHandle* owner) {
    if (!at) return lua_pushnil(L);
    if (&atLeast == &TypeOf<Type>()) return PushClass(L, *static_cast<const Type*>(at));
    if (atLeast.fromObject) return PushObject(L, static_cast<Object*>(at), atLeast);
    bool isObject = atLeast.kind == Kind::Record || atLeast.kind == Kind::List || atLeast.kind == Kind::Map ||
                    atLeast.kind == Kind::Event || atLeast.kind == Kind::Other;
    if (!isObject) return Push(L, atLeast, at);
    if (auto shared = atLeast.share ? atLeast.share(at) : nullptr) return PushShared(L, shared, atLeast);
    const Type& type = atLeast.Actual(at);
    if (!owner) {
        NewHandle(L, type, at); // static
        return;
    }
    if (owner->isObject && !owner->inObject && PushKnown(L, at, &type)) return;
    auto* from = static_cast<char*>(owner->Find());
    if (at >= from && at < from + owner->type->size) return PushPart(L, type, at, {*owner, from});
    LuaHandle& handle = NewHandle(L, type, at);
    handle.inObject = owner->inObject;
    handle.object = owner->object;
    handle.owner = owner->owner;
    handle.id = owner->id;
}

void Push(lua_State* L, const Type& type, void* at, const Within* within) {
    switch (type.kind) {
    case Kind::None:
        return lua_pushnil(L);
    case Kind::Bool:
        return lua_pushboolean(L, *static_cast<bool*>(at));
    case Kind::Integer:
    case Kind::Enum:
        return lua_pushinteger(L, type.ReadInteger(at));
    case Kind::Float:
        return lua_pushnumber(L, type.size == 4 ? double(*static_cast<float*>(at)) : *static_cast<double*>(at));
    case Kind::Text: {
        auto& text = *static_cast<std::string*>(at);
        lua_pushlstring(L, text.data(), text.size());
        return;
    }
    case Kind::Any:
        return PushValue(L, *static_cast<Value*>(at));
    case Kind::Reference:
        return PushObject(L, static_cast<Ref<Object>*>(at)->Get(), type.part());
    case Kind::Shared:
        return PushShared(L, *static_cast<std::shared_ptr<void>*>(at), type.part());
    case Kind::Weak:
        return PushShared(L, static_cast<std::weak_ptr<void>*>(at)->lock(), type.part());
    case Kind::Optional: {
        if (!type.list->size(at)) return lua_pushnil(L);
        if (!within) return Push(L, type.part(), type.list->at(at, 0));
        Within part{within->handle, within->address, &type};
        return Push(L, type.part(), type.list->at(at, 0), &part);
    }
    case Kind::Callback:
        return PushCallback(L, type, at);
    default:
        if (&type == &TypeOf<LuaTable>()) {
            const LuaReference* table = static_cast<LuaTable*>(at)->Held();
            if (!table || !table->Push(L)) lua_pushnil(L);
        } else if (&type == &TypeOf<const Type*>()) {
            const Type* held = *static_cast<const Type**>(at);
            held ? PushClass(L, *held) : lua_pushnil(L);
        } else if (within && !IsCopied(type))
            PushPart(L, type, at, *within);
        else
            PushNew(L, type, at);
    }
}

static void PushLent(lua_State* L, const LentThing& lent) {
    auto step = std::make_shared<LuaStep>();
    step->fromHolder = true;
    LuaHandle& handle = NewHandle(L, *lent.type, lent.place.get());
    handle.owner = lent.place;
    handle.steps = std::move(step);
}

void PushValue(lua_State* L, const Value& value) {
    const Type* type = value.HeldType();
    if (type && IsPlain(*type)) return Push(L, *type, const_cast<void*>(value.Address()));
    if (value.IsNone()) return lua_pushnil(L);
    if (auto* object = value.Get<Ref<Object>>()) return PushObject(L, object->Get(), TypeOf<Object>());
    if (auto* shared = value.Get<SharedObject>()) return PushShared(L, shared->object, *shared->type);
    if (auto* lent = value.Get<LentThing>()) return PushLent(L, *lent);
    Push(L, *type, const_cast<void*>(value.Address()));
}

Value ReadValue(lua_State* L, int index) {
    switch (lua_type(L, index)) {
    case LUA_TBOOLEAN:
        return bool(lua_toboolean(L, index));
    case LUA_TNUMBER: {
        if (!lua_isinteger(L, index)) return lua_tonumber(L, index);
        std::int64_t value = lua_tointeger(L, index);
        if (value == std::int32_t(value)) return std::int32_t(value); // what the game counts with
        return value;
    }
    case LUA_TSTRING: {
        std::size_t size;
        const char* text = lua_tolstring(L, index, &size);
        return std::string(text, size);
    }
    case LUA_TFUNCTION: {
        LuaFunction function;
        ReadCallback(L, index, TypeOf<LuaFunction>(), &function);
        return function;
    }
    case LUA_TTABLE:
        if (const Type* type = ClassAt(L, index)) return type;
        return LuaTable(std::make_shared<LuaReference>(L, index));
    case LUA_TUSERDATA:
        if (const LuaHandle* handle = HandleAt(L, index)) {
            if (handle->isObject && handle->inObject) return handle->object;
            if (handle->owner && handle->type->kind == Kind::Record) return SharedObject{Share(*handle), handle->type};
            return Value::Copy(*handle->type, handle->Find());
        }
        [[fallthrough]];
    default:
        return {};
    }
}

void Read(lua_State* L, int index, const Type& type, void* into) {
    if (IsPlain(type)) return ReadPlain(L, index, type, into);
    switch (type.kind) {
    case Kind::Any:
        *static_cast<Value*>(into) = ReadValue(L, index);
        return;
    case Kind::Reference:
    case Kind::Shared:
    case Kind::Weak:
        return ReadPointer(L, index, type, into);
    case Kind::Callback:
        return ReadCallback(L, index, type, into);
    case Kind::Optional: {
        type.list->clear(into);
        if (lua_isnil(L, index)) return;
        Scratch part(type.part());
        Read(L, index, type.part(), part.At());
        return type.list->add(into, part.At());
    }
    default:
        break;
    }
    const LuaHandle* handle = HandleAt(L, index);
    if (void* from = handle ? handle->type->As(handle->Find(), type) : nullptr) {
        if (!type.assign) throw Error("A " + type.FullName() + " can't be copied.");
        return type.assign(into, from);
    }
    if (type.kind == Kind::List) return ReadList(L, index, type, into);
    if (type.kind == Kind::Map) return ReadMap(L, index, type, into);
    if (&type == &TypeOf<LuaTable>() && lua_istable(L, index))
        *static_cast<LuaTable*>(into) = LuaTable(std::make_shared<LuaReference>(L, index));
    else if (const Type* held = ClassAt(L, index); held && &type == &TypeOf<const Type*>())
        *static_cast<const Type**>(into) = held;
    else
        ThrowMismatch(L, index, type);
}

void ReadEntry(lua_State* L, int index, const Type& type, void* into) {
    if (lua_isnoneornil(L, index) && type.kind == Kind::Shared && ScriptLimits(*type.part().info).IsMadeByGame())
        throw Error("There are no empty entries in a list of " + type.part().FullName() + ".");
    Read(L, index, type, into);
}

int Fit(lua_State* L, int index, const Type& type) {
    int given = lua_type(L, index);
    if (type.kind == Kind::Any) return 2;
    if (given == LUA_TNIL) return type.kind == Kind::Text || (!IsPlain(type) && !IsCopied(type)) ? 4 : 0;
    if (type.kind == Kind::Optional) return Fit(L, index, type.part());
    switch (given) {
    case LUA_TBOOLEAN:
        return type.kind == Kind::Bool ? 4 : 0;
    case LUA_TNUMBER:
        return IsPlain(type) ? FitNumber(L, index, type) : 0;
    case LUA_TSTRING:
        if (type.kind == Kind::Text) return 4;
        return IsPlain(type) && type.kind != Kind::Bool && ReadValue(L, index).CanBe(type) ? 1 : 0;
    case LUA_TFUNCTION:
        return type.kind == Kind::Callback ? 4 : 0;
    case LUA_TTABLE:
        if (ClassAt(L, index)) return &type == &TypeOf<Type>() || &type == &TypeOf<const Type*>() ? 4 : 0;
        if (type.kind == Kind::Shared && (type.part().list || type.part().map)) return 4;
        return type.kind == Kind::List || type.kind == Kind::Map || &type == &TypeOf<LuaTable>() ? 4 : 0;
    case LUA_TUSERDATA:
        if (const LuaHandle* handle = HandleAt(L, index)) return FitHandle(*handle, type);
        return 0;
    default:
        return 0;
    }
}
} // namespace Engine
