#include "engine/script/Bridge.h"

namespace Engine {
bool IsOutput(const Parameter& parameter) {
    if (parameter.pass != Parameter::Itself) return parameter.pass == Parameter::Out;
    const Kind kind = parameter.type().kind;
    return kind == Kind::List || kind == Kind::Map || kind == Kind::Shared || kind == Kind::Reference;
}

ScriptCall::ScriptCall(lua_State* l, std::span<const Parameter> p, int first_)
    : parameters(p), L(l), state(LuaState::Of(l)), before(state.running), first(first_),
      given(lua_gettop(l) - first_ + 1) {
    ++state.depth;
    state.running = l;
}

ScriptCall::~ScriptCall() {
    state.running = before;
    state.Leave();
}

const Value* ScriptCall::Default(int index) const {
    std::size_t required = parameters.size() - (defaults ? defaults->size() : 0);
    return std::size_t(index) < required ? nullptr : &(*defaults)[std::size_t(index) - required];
}

void ScriptCall::Read(int index, const Type& type, void* into) {
    if (index < given && lua_isnil(L, first + index) && parameters[std::size_t(index)].pass == Parameter::Out) return;
    try {
        if (index < given)
            Engine::Read(L, first + index, type, into);
        else if (const Value* value = Default(index))
            type.kind == Kind::Any ? void(*static_cast<Value*>(into) = *value)
                                   : type.assign(into, value->To(type).Address());
    } catch (const Error& error) {
        throw Error("argument " + std::to_string(index + 1) + ": " + error.what());
    }
}

bool ScriptCall::Bool(int index) {
    if (index < given && lua_isboolean(L, first + index)) return lua_toboolean(L, first + index);
    bool value = false;
    Read(index, TypeOf<bool>(), &value);
    return value;
}

std::int64_t ScriptCall::Integer(int index) {
    int isWhole;
    std::int64_t value = lua_tointegerx(L, first + index, &isWhole);
    if (isWhole && value >= 0 && value < 128) return value; // every type holds these
    const Type& type = parameters[std::size_t(index)].type();
    if (isWhole && Holds(type, value)) return value;
    value = 0;
    Read(index, type, &value);
    return type.ReadInteger(&value);
}

double ScriptCall::Number(int index) {
    int isNumber;
    double value = lua_tonumberx(L, first + index, &isNumber);
    if (isNumber) return value;
    Read(index, TypeOf<double>(), &value);
    return value;
}

std::string_view ScriptCall::Text(int index) {
    int type = index < given ? lua_type(L, first + index) : LUA_TNONE;
    if (type == LUA_TSTRING || type == LUA_TNUMBER) {
        std::size_t size;
        const char* text = lua_tolstring(L, first + index, &size);
        return {text, size};
    }
    if (type == LUA_TNONE)
        if (const Value* value = Default(index))
            if (auto* text = value->Get<std::string>()) return *text;
    std::string text;
    Read(index, TypeOf<std::string>(), &text);
    return ""; // whatever isn't none has thrown
}

void* ScriptCall::Itself(int index, const Type& type) {
    int at = first + index;
    const bool isLeftOut = index < given ? lua_isnil(L, at) : !Default(index);
    if (isLeftOut && type.construct && IsOutput(parameters[std::size_t(index)])) {
        made.push_back({std::make_unique<Scratch>(type), type, 0, index});
        return made.back().value->At();
    }
    if (index >= given) {
        const Value* value = Default(index);
        if (!value || value->IsNone()) return nullptr;
    } else if (lua_isnil(L, at))
        return nullptr;
    else if (const LuaHandle* handle = HandleAt(L, at)) {
        if (void* found = handle->type->As(handle->Find(), type)) return found;
    } else if (&type == &TypeOf<Type>())
        if (const Type* held = ClassAt(L, at)) return const_cast<Type*>(held);
    if (!type.construct || type.kind == Kind::Record) {
        std::string given_ = index < given ? luaL_typename(L, at) : "a default";
        if (const LuaHandle* handle = index < given ? HandleAt(L, at) : nullptr) given_ = handle->type->FullName();
        throw Error("argument " + std::to_string(index + 1) + ": " + type.FullName() + " expected, got " + given_);
    }
    made.push_back({std::make_unique<Scratch>(type), type, at, index});
    Read(index, type, made.back().value->At());
    return made.back().value->At();
}

void ScriptCall::FillTables() {
    for (const Made& one : made) {
        if (!one.type.list || !one.index || !lua_istable(L, one.index)) continue;

        const auto size = lua_Integer(one.type.list->size(one.value->At()));
        for (lua_Integer i = lua_Integer(lua_rawlen(L, one.index)); i > size; --i) {
            lua_pushnil(L);
            lua_rawseti(L, one.index, i);
        }
        for (lua_Integer i = 0; i < size; ++i) {
            Push(L, one.type.list->element(), one.type.list->at(one.value->At(), std::size_t(i)));
            lua_rawseti(L, one.index, i + 1);
        }
    }
}

int ScriptCall::CountPlainOutputs() const {
    return static_cast<int>(std::ranges::count(parameters, Parameter::Out, &Parameter::pass));
}

void ScriptCall::ReturnOutputs() {
    if (std::ranges::none_of(made, [](const Made& one) { return !one.index; })) return;

    int at = lua_gettop(L) - CountPlainOutputs() + 1; // where the first output belongs
    for (int place = 0; place < static_cast<int>(parameters.size()); ++place) {
        if (parameters[std::size_t(place)].pass == Parameter::Out) ++at;
        for (const Made& one : made) {
            if (one.index || one.place != place) continue;
            Push(L, one.type, one.value->At());
            lua_insert(L, at++);
            ++results;
        }
    }
}

void ScriptCall::DropEmptyResult() {
    const int at = lua_gettop(L) - results + 1;
    const LuaHandle* handle = HandleAt(L, at);
    const bool isEmpty = handle ? handle->type->list && handle->type->list->size(handle->Find()) == 0
                                : lua_type(L, at) == LUA_TSTRING && lua_rawlen(L, at) == 0;
    if (!isEmpty) return;
    lua_pushnil(L);
    lua_replace(L, at);
}

void ScriptCall::Return(bool value) {
    lua_pushboolean(L, value);
    ++results;
}

void ScriptCall::Return(std::int64_t value) {
    lua_pushinteger(L, value);
    ++results;
}

void ScriptCall::Return(double value, bool) {
    lua_pushnumber(L, value);
    ++results;
}

void ScriptCall::Return(std::string_view value) {
    lua_pushlstring(L, value.data(), value.size());
    ++results;
}

void ScriptCall::Return(const Type& type, void* value) {
    Push(L, type, value);
    ++results;
}

void ScriptCall::ReturnItself(const Type& type, void* handle) {
    PushItself(L, type, handle, self);
    ++results;
}
} // namespace Engine
