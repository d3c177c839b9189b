// How values cross between C++ and scripts.
#include "engine/reflect/ScriptLimits.h"
#include "engine/script/Bridge.h"
#include <cstring>
#include <limits>

namespace Engine {
namespace {
// In the registry: user data by address, for as long as a script holds it.
const char wholeThings = 0;
const char fixedParts = 0; // of things, such as a list that is an object's field

void PushThings(lua_State* L, const char& key = wholeThings) {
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
    PushThings(L);
    if (lua_rawgetp(L, -1, address) == LUA_TUSERDATA) {
        auto* thing = static_cast<LuaThing*>(lua_touserdata(L, -1));
        if (thing->inObject ? bool(thing->object) : thing->type == type) {
            lua_remove(L, -2);
            return true;
        }
    }
    lua_pop(L, 2);
    return false;
}

void Remember(lua_State* L, LuaThing& thing, const char& key = wholeThings) { // the user data on top
    thing.whole = &key == &wholeThings;
    PushThings(L, key);
    lua_pushvalue(L, -2);
    lua_rawsetp(L, -2, thing.address);
    lua_pop(L, 1);
}

LuaThing& NewThing(lua_State* L, const Type& type, void* address, std::size_t room = 0) {
    void* memory = lua_newuserdatauv(L, sizeof(LuaThing) + room, 0);
    auto* thing = ::new (memory) LuaThing{.state = &LuaState::Of(L), .type = &type, .address = address};
    PushMetatable(L, type, room > 0);
    lua_setmetatable(L, -2);
    return *thing;
}

bool PushKnownPart(lua_State* L, const Type& type, void* at, const LuaThing& outer) {
    PushThings(L, fixedParts);
    if (lua_rawgetp(L, -1, at) == LUA_TUSERDATA) {
        auto* thing = static_cast<LuaThing*>(lua_touserdata(L, -1));
        if (thing->type == &type && thing->object == outer.object && thing->owner == outer.owner) {
            lua_remove(L, -2);
            return true;
        }
    }
    lua_pop(L, 2);
    return false;
}

void PushPart(lua_State* L, const Type& type, void* at, const Within& within) {
    const LuaThing& outer = within.thing;
    const bool fixed = !within.container && !outer.steps;
    if (fixed && PushKnownPart(L, type, at, outer)) return;
    LuaThing& thing = NewThing(L, type, at);
    thing.inObject = outer.inObject;
    thing.object = outer.object;
    thing.owner = outer.owner;
    thing.id = outer.id;
    if (fixed) return Remember(L, thing, fixedParts);
    thing.address = outer.address;
    auto step = std::make_shared<LuaStep>();
    step->before = outer.steps;
    step->container = within.container;
    step->index = within.index;
    if (within.key) step->key = NewCopy(within.container->map->key(), within.key);
    if (!within.container) step->offset = static_cast<char*>(at) - static_cast<char*>(within.address);
    thing.steps = std::move(step);
}

void PushNew(lua_State* L, const Type& type, const void* at) {
    if (IsCopied(type)) {
        LuaThing& thing = NewThing(L, type, nullptr, type.size);
        thing.address = &thing + 1;
        std::memcpy(thing.address, at, type.size);
    } else {
        auto copy = NewCopy(type, at);
        NewThing(L, type, copy.get()).owner = copy;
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
    if (const LuaThing* thing = ThingAt(L, index))
        got = NameOf(*thing->type);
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
    if (const LuaThing* thing = ThingAt(L, index)) {
        if (thing->type->kind != Kind::List) ThrowMismatch(L, index, type);
        const ListAccess& from = *thing->type->list;
        void* at = thing->Find();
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
        const LuaThing& thing = LivingThing(L, lua_gettop(L));
        lua_pop(L, 1);
        if (thing.type == &type) return type.assign(into, thing.Find());
    }
    type.callback->make(into, std::make_shared<LuaReference>(L, index));
}

// The thing with what keeps it alive. What ends with a scene object, or moves within its list, is copied.
std::shared_ptr<void> Share(const LuaThing& thing) {
    void* at = thing.Find();
    if (thing.owner && !thing.steps) return {thing.owner, at};
    return NewCopy(*thing.type, at);
}

void ReadPointer(lua_State* L, int index, const Type& type, void* into) {
    const Type& part = type.part();
    const LuaThing* thing = ThingAt(L, index);
    if (type.kind == Kind::Reference) {
        if (thing && (!thing->whole || !thing->inObject || !thing->type->Is(part))) thing = nullptr;
        if (!thing && !lua_isnil(L, index)) ThrowMismatch(L, index, type);
        *static_cast<Ref<Object>*>(into) = thing ? thing->object : nullptr; // every reference has one layout
        return;
    }
    std::shared_ptr<void> shared;
    if (thing && !thing->inObject) {
        shared = Share(*thing);
        shared = {shared, thing->type->As(shared.get(), part)};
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

int FitThing(const LuaThing& thing, const Type& type) {
    if (type.part && type.kind != Kind::Optional) return thing.type->Is(type.part()) ? 4 : 0;
    if (thing.type->Is(type)) return 4;
    return type.kind == Kind::List && thing.type->kind == Kind::List ? 1 : 0;
}
} // namespace

bool Holds(const Type& type, std::int64_t value) {
    if (type.size == 8) return true; // 64-bit ids keep their bits
    std::int64_t span = std::int64_t(1) << (type.size * 8);
    if (type.kind == Kind::Enum) return value >= -span / 2 && value < span; // flags are written with and without a sign
    return type.isSigned ? value >= -span / 2 && value < span / 2 : value >= 0 && value < span;
}

bool IsCopied(const Type& type) { return type.IsFlat() && type.alignment <= alignof(LuaThing); }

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
        LuaThing& thing = *objects[checked];
        if (!thing.object.IsLastRefToDestroyed()) continue;
        PushThings(main);
        lua_pushnil(main);
        lua_rawsetp(main, -2, thing.address); // another object may come to stand there
        lua_pop(main, 1);
        thing.object = nullptr;
    }
}

static void* Follow(const LuaStep& step, void* at) {
    if (step.before) at = Follow(*step.before, at);
    if (step.lent) {
        if (void* thing = *static_cast<void**>(at)) return thing;
        throw MissingReference("This was only lent to a function, which has ended.");
    }
    if (!step.container) return static_cast<char*>(at) + step.offset;
    if (step.container->map) {
        if (void* found = step.container->map->find(at, step.key.get())) return found;
    } else if (step.index < step.container->list->size(at))
        return step.container->list->at(at, step.index);
    throw MissingReference("This entry has been removed.");
}

void* LuaThing::Find() const {
    if (inObject && !object) [[unlikely]]
        throw MissingReference(type->FullName() + " " + std::to_string(id) + " was used after it was destroyed.");
    return steps ? Follow(*steps, address) : address;
}

LuaThing* ThingAt(lua_State* L, int index) {
    if (lua_type(L, index) != LUA_TUSERDATA) return nullptr;
    auto* thing = static_cast<LuaThing*>(lua_touserdata(L, index));
    return thing->state == &LuaState::Of(L) ? thing : nullptr; // all user data begins with a pointer of its own
}

LuaThing& LivingThing(lua_State* L, int index) {
    if (LuaThing* thing = ThingAt(L, index)) return *thing;
    throw MissingReference("This object was used after it was destroyed.");
}

void PushObject(lua_State* L, Object* object, const Type& atLeast) {
    if (!object) return lua_pushnil(L);
    if (PushKnown(L, object, nullptr)) return;
    const Type* type = Type::Find(typeid(*object));
    LuaThing& thing = NewThing(L, type ? *type : atLeast, object);
    thing.object = object;
    thing.inObject = true;
    thing.id = object->InstanceId();
    thing.number = thing.state->objects.size();
    thing.state->objects.push_back(&thing);
    Remember(L, thing);
}

void PushShared(lua_State* L, std::shared_ptr<void> object, const Type& atLeast) {
    if (!object) return lua_pushnil(L);
    if (IsPlain(atLeast)) return Push(L, atLeast, object.get());
    const Type& type = atLeast.Actual(object.get());
    if (PushKnown(L, object.get(), &type)) return;
    LuaThing& thing = NewThing(L, type, object.get());
    thing.owner = std::move(object);
    Remember(L, thing);
}

void PushItself(lua_State* L, const Type& atLeast, void* at, const LuaThing* owner) {
    if (!at) return lua_pushnil(L);
    if (&atLeast == &TypeOf<Type>()) return PushClass(L, *static_cast<const Type*>(at));
    if (atLeast.fromObject) return PushObject(L, static_cast<Object*>(at), atLeast);
    bool isThing = atLeast.kind == Kind::Record || atLeast.kind == Kind::List || atLeast.kind == Kind::Map ||
                   atLeast.kind == Kind::Event || atLeast.kind == Kind::Other;
    if (!isThing) return Push(L, atLeast, at);
    if (auto shared = atLeast.share ? atLeast.share(at) : nullptr) return PushShared(L, shared, atLeast);
    const Type& type = atLeast.Actual(at);
    if (!owner) {
        NewThing(L, type, at); // static
        return;
    }
    if (owner->whole && !owner->inObject && PushKnown(L, at, &type)) return;
    auto* from = static_cast<char*>(owner->Find());
    if (at >= from && at < from + owner->type->size) return PushPart(L, type, at, {*owner, from});
    LuaThing& thing = NewThing(L, type, at);
    thing.inObject = owner->inObject;
    thing.object = owner->object;
    thing.owner = owner->owner;
    thing.id = owner->id;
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
        Within part{within->thing, within->address, &type};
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
    step->lent = true;
    LuaThing& thing = NewThing(L, *lent.type, lent.place.get());
    thing.owner = lent.place;
    thing.steps = std::move(step);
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
        if (const LuaThing* thing = ThingAt(L, index)) {
            if (thing->whole && thing->inObject) return thing->object;
            if (thing->owner && thing->type->kind == Kind::Record) return SharedObject{Share(*thing), thing->type};
            return Value::Copy(*thing->type, thing->Find());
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
    const LuaThing* thing = ThingAt(L, index);
    if (void* from = thing ? thing->type->As(thing->Find(), type) : nullptr) {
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
        if (const LuaThing* thing = ThingAt(L, index)) return FitThing(*thing, type);
        return 0;
    default:
        return 0;
    }
}
} // namespace Engine
