// Classes as scripts see them: a table for each under its full name, and the members of their objects.
#include "engine/reflect/ScriptLimits.h"
#include "engine/script/Bridge.h"
#include "engine/text/TypedValue.h"
#include <algorithm>
#include <bit>

namespace Engine {
namespace {
// Its address is the key and its value means nothing. No string or number that a script uses as a
// key can equal it.
const char classKey = 0; // in a class table's metatable: its type

// Turns the '+' in a full name into a dot, as scripts write it: "A+B" becomes "A.B".
std::string Dotted(const Type& type) {
    std::string name = type.FullName();
    std::ranges::replace(name, '+', '.');
    return name;
}

// From an object of the class to its base.
std::ptrdiff_t OffsetOf(const Type& type, const Type& base) {
    // The address is made up and not read; As merely moves it. It can't be null, since a cast
    // leaves null as it is and the offset would be lost. With the base 16 bytes into the object,
    // As gives 4112 and the result is 16. `base` must really be a base of the type.
    char* somewhere = reinterpret_cast<char*>(4096);
    return static_cast<char*>(type.As(somewhere, base)) - somewhere;
}

// ---- Methods

std::size_t LeastArguments(const Method& method) {
    // Outputs are taken off from the end only. With three parameters that all count and an output
    // as the last, 2 remain; an output before an ordinary parameter still needs its place.
    std::size_t least = method.MinArguments();
    while (least > 0 && IsOutput(method.parameters[least - 1])) --least;
    return least;
}

// The limits are those of the class that declares the method, and they go by name, so its
// overloads of one name share them.
LuaMethods::Overload OverloadOf(const Method& method, std::ptrdiff_t offset) {
    const ScriptLimits limits(*method.owner->info);
    return {.method = &method,
            .offset = offset,
            .least = LeastArguments(method),
            .needed = limits.NeededParameters(method.name),
            .unused = limits.UnusedPlaces(method.name),
            .isNilIfEmpty = limits.IsNilIfEmpty(method.name)};
}

// Gathers the methods of a name from the class and then, depth first, from its bases. Private ones
// count just for the class that was asked, not for its bases. The order matters: Choose keeps the
// first of equally good overloads, so a class's own method wins over the same one in a base.
void Collect(const Type& type, std::string_view name, LuaMethods& into) {
    for (const Method& method : type.methods)
        if (method.name == name && !method.hidden && !(method.isPrivate && &type != into.type))
            into.overloads.push_back(OverloadOf(method, OffsetOf(*into.type, type)));
    for (const Base& base : type.bases) Collect(base.type(), name, into);
}

// The mask has 32 bits, and a shift by more would be undefined, so places from 32 on count as
// used.
bool IsUnused(const LuaMethods::Overload& overload, int place) { return place < 32 && (overload.unused >> place & 1); }

void DropUnusedArguments(lua_State* L, const LuaMethods::Overload& overload) {
    const int first = overload.method->isStatic ? 1 : 2;
    // Goes from the top down, because a removal moves the arguments above it, and those have been
    // looked at by then. With `unused` 0b10 and three arguments, the second goes and the third
    // takes its place.
    for (int i = lua_gettop(L); i >= first; --i)
        if (IsUnused(overload, i - first)) lua_remove(L, i);
}

// Returns how well the overload takes the script's arguments; -1 for not at all.
int FitOf(lua_State* L, const LuaMethods::Overload& overload) {
    const Method& method = *overload.method;
    const int first = method.isStatic ? 1 : 2;
    std::size_t given = 0;
    int sum = 0;
    for (int i = first; i <= lua_gettop(L); ++i) {
        // Arguments without effect are skipped and don't use up a parameter, so `given` can fall
        // behind `i`.
        if (IsUnused(overload, i - first)) continue;
        if (given == method.parameters.size()) return -1;

        const Parameter& parameter = method.parameters[given++];
        // A nil in the place of an output means that it was left out, which fits without asking
        // Fit.
        const bool isLeftOut = IsOutput(parameter) && lua_isnil(L, i);
        const int fit = isLeftOut ? 4 : Fit(L, i, parameter.type());
        if (!fit) return -1;
        sum += fit;
    }
    return given < overload.least ? -1 : sum;
}

const LuaMethods::Overload* Choose(lua_State* L, const LuaMethods& methods) {
    const LuaMethods::Overload* best = nullptr;
    // Starts below 0, because a call without arguments has the fit 0 and must still win. Of equal
    // fits the first stays, which is the one nearest to the class.
    int bestFit = -1;
    for (const auto& overload : methods.overloads)
        if (const int fit = FitOf(L, overload); fit > bestFit) {
            best = &overload;
            bestFit = fit;
        }
    return best;
}

// Lists the types of all that is on the stack, so a call with ":" shows its object first, as in
// "userdata, number". Callers rely on it not returning, since they go on to use the overload.
[[noreturn]] void ThrowNoOverload(lua_State* L, const LuaMethods& methods) {
    std::string given;
    for (int i = 1; i <= lua_gettop(L); ++i) given += (i > 1 ? ", " : "") + std::string(luaL_typename(L, i));
    throw Error("No overload of " + methods.type->FullName() + "." + std::string(methods.name) + " takes (" + given +
                ").");
}

// Gives the address that the method needs and, in `handle`, what the script holds. Find throws if
// the object has been destroyed.
void* SelfOf(lua_State* L, const LuaMethods& methods, const LuaMethods::Overload& overload, LuaHandle*& handle) {
    handle = HandleAt(L, 1);
    if (handle) {
        void* at = handle->Find();
        // The usual case, with the offset worked out beforehand. A method taken from one class and
        // called on an object of another goes through the cast below, which gives null if the
        // object doesn't have the method's class.
        if (handle->type == methods.type) return static_cast<char*>(at) + overload.offset;
        if (void* self = handle->type->As(at, *overload.method->owner)) return self;
    }
    throw Error(methods.type->FullName() + "." + std::string(methods.name) + " needs an object: call it with \":\".");
}

// Needs a hook to be set; CallOverload checks that first.
void Report(lua_State* L, const LuaMethods& methods, int first, int last) {
    std::vector<Value> arguments;
    for (int i = first; i <= last; ++i) arguments.push_back(ReadValue(L, i));
    LuaState::Of(L).hook(*methods.type, methods.name, arguments);
}

void CheckNeeded(lua_State* L, const LuaMethods& methods, const LuaMethods::Overload& overload) {
    const int first = overload.method->isStatic ? 1 : 2;
    // Visits the set bits from the lowest up, as `places & places - 1` clears the lowest one. For
    // 0b101 these are the places 0 and 2, named in messages as arguments 1 and 3. An argument that
    // is missing altogether counts as nil.
    for (std::uint32_t places = overload.needed; places != 0; places &= places - 1)
        if (const int place = std::countr_zero(places); lua_isnoneornil(L, first + place))
            throw Error(methods.type->FullName() + "." + std::string(methods.name) + ": argument " +
                        std::to_string(place + 1) + " can't be nil.");
}

// Calls one overload with the arguments on the stack and returns how many results it left there.
// The object, if there is one, is at index 1 and the arguments follow; a static method has them
// from index 1.
int CallOverload(lua_State* L, const LuaMethods& methods, const LuaMethods::Overload& overload) {
    const Method& method = *overload.method;
    LuaHandle* handle = nullptr;
    void* self = method.isStatic ? nullptr : SelfOf(L, methods, overload, handle);
    // Must come before the ScriptCall, which takes everything up to the top as arguments. It also
    // makes the places match the parameters for CheckNeeded.
    if (overload.unused) DropUnusedArguments(L, overload);
    ScriptCall call(L, method.parameters, method.isStatic ? 1 : 2);
    // CallMethod doesn't run Choose when there is a single overload, so the number of arguments
    // has to be checked here.
    if (call.Given() < int(overload.least) || call.Given() > int(method.parameters.size())) ThrowNoOverload(L, methods);
    if (overload.needed) CheckNeeded(L, methods, overload);
    call.defaults = &method.defaults;
    call.self = handle;
    // Taken before the call, as the results are pushed above the arguments.
    int last = lua_gettop(L);
    method.invoke(method, self, call);
    call.FillTables();
    // Concerns the method's own result, so it comes before the outputs are added behind it.
    if (overload.isNilIfEmpty) call.DropEmptyResult();
    call.ReturnOutputs();
    // Runs after the call, so a call that throws isn't reported and a table that the method filled
    // shows its new content. The results are already on top of the stack, and Report must leave
    // them there.
    if (LuaState::Of(L).hook) [[unlikely]]
        Report(L, methods, method.isStatic ? 1 : 2, last);
    return call.results;
}

int CallMethod(lua_State* L) {
    return Guarded(L, [L] {
        // Points into the state's deque, whose elements keep their addresses when more are added.
        auto& methods = *static_cast<LuaMethods*>(lua_touserdata(L, lua_upvalueindex(1)));
        // A single overload is taken without weighing it; an argument of the wrong type then
        // throws when the method reads it.
        const auto* overload = methods.overloads.size() == 1 ? &methods.overloads[0] : Choose(L, methods);
        if (!overload) ThrowNoOverload(L, methods);
        return CallOverload(L, methods, *overload);
    });
}

int Construct(lua_State* L) {
    return Guarded(L, [L] {
        // With the class table gone, the arguments start at index 1, as for a static method.
        lua_remove(L, 1); // the class table
        auto& methods = *static_cast<LuaMethods*>(lua_touserdata(L, lua_upvalueindex(1)));
        const Type& type = *methods.type;
        if (ScriptLimits(*type.info).IsMadeByGame()) throw Error("Only the game makes a " + type.FullName() + ".");
        if (lua_gettop(L) == 0 && (type.makeShared || type.kind == Kind::Event)) {
            auto object = MakeShared(type);
            // Copied types, such as vectors, go to the script by value. Others are held through
            // the shared pointer.
            IsCopied(type) ? Push(L, type, object.get()) : PushShared(L, object, type);
            return 1;
        }
        const auto* overload = Choose(L, methods);
        if (!overload) ThrowNoOverload(L, methods);
        int results = CallOverload(L, methods, *overload);
        // For a copied type the constructor's result is pushed again as a copy. It ends up on top,
        // and Lua takes its results from the top, so the script gets the copy.
        if (LuaHandle* made = IsCopied(type) ? HandleAt(L, -1) : nullptr) Push(L, type, made->Find());
        return results;
    });
}

// ---- Members

const Constant* FindConstant(const Type& type, std::string_view name) {
    // The class's own constants go before those of its bases, so a derived class can hide one.
    for (const Constant& constant : type.constants)
        if (constant.name == name) return &constant;
    for (const Base& base : type.bases)
        if (const Constant* found = FindConstant(base.type(), name)) return found;
    return nullptr;
}

// Pushes what the class has of that name: its LuaMember as light user data, or a function or constant.
void PushMember(lua_State* L, const Type& type, std::string_view name) {
    LuaState& state = LuaState::Of(L);
    // Fields and properties go before methods, and methods before constants. A hidden member is
    // passed over, and a method or constant of its name can still be found.
    if (MemberInfo member = type.FindMember(name); member && !member.Hidden()) {
        const Type& owner = *(member.property ? member.property->owner : member.field->owner);
        const bool canBeNull = ScriptLimits(*owner.info).CanBeNull(name);
        // The closures and tables keep this address, so the entry must not move: a deque leaves
        // its elements in place when it grows at the end.
        lua_pushlightuserdata(L, &state.members.emplace_back(LuaMember{member, OffsetOf(type, owner), canBeNull}));
        return;
    }
    LuaMethods methods{&type, name, {}};
    Collect(type, name, methods);
    if (!methods.overloads.empty()) {
        // Until here the name is a view of the caller's string, which may not last as long as the
        // entry.
        methods.name = methods.overloads[0].method->name; // a string that stays
        lua_pushlightuserdata(L, &state.methods.emplace_back(std::move(methods)));
        lua_pushcclosure(L, CallMethod, 1);
        return;
    }
    const Constant* constant = FindConstant(type, name);
    constant ? PushValue(L, constant->value) : lua_pushnil(L);
}

// The same for the key at index 2, remembered in the table that is the function's first upvalue.
void LookUp(lua_State* L, const Type& type) {
    lua_pushvalue(L, 2);
    // Done if the name is known, or if the key isn't a string, in which case the nil stays as the
    // result. Either way one value is left on top.
    if (lua_rawget(L, lua_upvalueindex(1)) != LUA_TNIL || lua_type(L, 2) != LUA_TSTRING) return;
    lua_pop(L, 1);
    PushMember(L, type, lua_tostring(L, 2));
    // A nil isn't remembered, so an unknown name is searched for again at the next use.
    if (lua_isnil(L, -1)) return;
    lua_pushvalue(L, 2);
    lua_pushvalue(L, -2);
    lua_rawset(L, lua_upvalueindex(1));
}

// AddMemberFunction puts the type there; the first upvalue is the table of members found so far.
const Type& TypeOfUpvalue(lua_State* L) { return *static_cast<Type*>(lua_touserdata(L, lua_upvalueindex(2))); }

void CheckAllowed(const LuaMember& found, bool allowed, const char* what) {
    if (!allowed) throw Error(std::string(found.member.Name()) + " can't be " + what + ".");
}

// Leaves the member's value on the stack. `handle` is null for a static member, which needs no
// object.
int ReadMember(lua_State* L, const LuaMember& found, const LuaHandle* handle) {
    CheckAllowed(found, found.member.Readable(), "read");
    void* at = handle ? handle->Find() : nullptr;
    void* self = handle ? static_cast<char*>(at) + found.offset : nullptr;
    if (const Property* property = found.member.property) {
        // Leaves the object and the key and drops what the lookup pushed, which the call would
        // otherwise take for an argument at index 3.
        lua_settop(L, 2);
        ScriptCall call(L, {}, 3);
        call.self = handle;
        property->get->invoke(*property->get, self, call);
        return call.results;
    }
    const Field& field = *found.member.field;
    if (field.shared) {
        // A static field belongs to no object, so the handle says just where it stands and has
        // nothing to keep alive.
        LuaHandle whole{.state = &LuaState::Of(L), .type = &field.type(), .address = field.shared};
        Within within{whole, field.shared};
        Push(L, field.type(), field.shared, &within);
    } else {
        // Takes the address of the whole object, not of the base that has the field, as `at` is
        // what the handle stands for.
        Within within{*handle, at};
        Push(L, field.type(), field.At(self), &within);
    }
    return 1;
}

void WriteMember(lua_State* L, const LuaMember& found, const LuaHandle* handle) { // the value at index 3
    CheckAllowed(found, found.member.Writable(), "written");
    void* self = handle ? static_cast<char*>(handle->Find()) + found.offset : nullptr;
    if (const Property* property = found.member.property) {
        // Drops the result of the lookup above the new value, so that the setter gets one
        // argument.
        lua_settop(L, 3);
        ScriptCall call(L, property->set->parameters, 3);
        property->set->invoke(*property->set, self, call);
        return;
    }
    const Field& field = *found.member.field;
    if (!found.canBeNull && lua_isnil(L, 3)) throw Error(std::string(field.name) + " can't be nil.");
    const Type& type = field.type();
    // Kinds up to Enum are read straight into the field; the others take the way through a
    // temporary below.
    if (type.kind <= Kind::Enum) return Read(L, 3, type, field.At(self));
    Scratch value(type); // what doesn't fit leaves the field as it is
    Read(L, 3, type, value.At());
    if (!type.assign) throw Error(std::string(field.name) + " can't be replaced.");
    type.assign(field.At(self), value.At());
}

// A property is judged by its getter, or by its setter if it can't be read. It must have one of
// the two.
bool IsStatic(const MemberInfo& member) {
    if (member.field) return member.field->shared;
    return (member.property->get ? member.property->get : member.property->set)->isStatic;
}

// ---- Objects

int GetFromObject(lua_State* L) {
    lua_pushvalue(L, 2);
    int known = lua_rawget(L, lua_upvalueindex(1));
    // This path does without Guarded and without a look at the object. The function itself checks
    // that when it is called.
    if (known == LUA_TFUNCTION) return 1; // most often it's a method
    return Guarded(L, [L, known] {
        if (known == LUA_TNIL) LookUp(L, TypeOfUpvalue(L));
        if (!lua_islightuserdata(L, -1)) return 1;
        auto& found = *static_cast<LuaMember*>(lua_touserdata(L, -1));
        // Constants and nil have returned by now. The object is needed for members that aren't
        // static, and LiveHandle throws if index 1 holds none.
        return ReadMember(L, found, IsStatic(found.member) ? nullptr : &LiveHandle(L, 1));
    });
}

int SetInObject(lua_State* L) {
    return Guarded(L, [L] {
        const Type& type = TypeOfUpvalue(L);
        LookUp(L, type);
        // Methods and constants aren't light user data, so a script can't assign to them through
        // an object.
        if (!lua_islightuserdata(L, -1))
            throw Error(type.FullName() + " has no field \"" + luaL_tolstring(L, 2, nullptr) + "\".");
        auto& found = *static_cast<LuaMember*>(lua_touserdata(L, -1));
        WriteMember(L, found, IsStatic(found.member) ? nullptr : &LiveHandle(L, 1));
        return 0;
    });
}

int EndHandle(lua_State* L) {
    auto* handle = static_cast<LuaHandle*>(lua_touserdata(L, 1));
    // Scene objects stand in the state's list. The last one moves into the gap and takes over the
    // number: when a of [a, b, c] ends, c gets number 0 and the list is [c, b]. If the handle is
    // itself the last, it is just removed.
    if (handle->isObject && handle->inObject) {
        auto& objects = handle->state->objects;
        objects.back()->number = handle->number;
        objects[handle->number] = objects.back();
        objects.pop_back();
    }
    // Lua frees the memory but knows nothing of destructors, so the references in it are let go
    // here.
    handle->~LuaHandle();
    handle->state = nullptr;
    return 0;
}

int AreEqual(lua_State* L) {
    return Guarded(L, [L] {
        const LuaHandle *a = HandleAt(L, 1), *b = HandleAt(L, 2);
        bool equal = a && b && a->type == b->type;
        // Whole objects are compared without Find, which would throw for a destroyed one.
        if (equal && a->isObject && b->isObject)
            equal = a->address == b->address && a->object == b->object;
        else if (equal) {
            // Parts are found anew, as they may have moved. Two copies are equal if their values
            // are, so two vectors (0, 1, 0) match wherever they stand.
            void *first = a->Find(), *second = b->Find();
            equal = first == second || (IsCopied(*a->type) && a->type->equal && a->type->equal(first, second));
        }
        lua_pushboolean(L, equal);
        return 1;
    });
}

int Describe(lua_State* L) {
    return Guarded(L, [L] {
        const LuaHandle* handle = HandleAt(L, 1);
        std::string text = handle ? handle->type->FullName() : "";
        // A destroyed object can't describe itself any more, so its class and id have to do.
        if (handle && handle->inObject && !handle->object)
            text += " " + std::to_string(handle->id) + " (ended)";
        else if (handle && handle->isObject && handle->inObject)
            text = handle->object->Describe();
        lua_pushlstring(L, text.data(), text.size());
        return 1;
    });
}

// ---- Classes and namespaces

int GetFromClass(lua_State* L) {
    return Guarded(L, [L] {
        const Type& type = TypeOfUpvalue(L);
        LookUp(L, type);
        if (lua_islightuserdata(L, -1)) {
            auto& found = *static_cast<LuaMember*>(lua_touserdata(L, -1));
            // A member that needs an object gives no result here, which the script sees as nil.
            // Static fields return at this point and aren't stored in the class table, so their
            // present value is read at each use.
            return IsStatic(found.member) ? ReadMember(L, found, nullptr) : 0;
        }
        // Tries the name as a nested class: for "B" in the class A this looks for "A.B".
        if (lua_isnil(L, -1) && lua_type(L, 2) == LUA_TSTRING)
            if (const Type* nested = Type::Find(Dotted(type) + "." + lua_tostring(L, 2))) PushClass(L, *nested);
        if (lua_isnil(L, -1)) return 1;
        lua_pushvalue(L, 2); // from now on it's found without asking
        lua_pushvalue(L, -2);
        lua_rawset(L, 1);
        return 1;
    });
}

int SetInClass(lua_State* L) {
    return Guarded(L, [L] {
        const Type& type = TypeOfUpvalue(L);
        LookUp(L, type);
        auto* found = lua_islightuserdata(L, -1) ? static_cast<LuaMember*>(lua_touserdata(L, -1)) : nullptr;
        if (!found || !IsStatic(found->member))
            throw Error(type.FullName() + " has no static field \"" + luaL_tolstring(L, 2, nullptr) + "\".");
        WriteMember(L, *found, nullptr);
        return 0;
    });
}

// Expects the metatable below the table of members on the stack, and leaves both there. Functions
// added with the same table share what they have found.
void AddMemberFunction(lua_State* L, const char* name, lua_CFunction function, const Type& type) {
    lua_pushvalue(L, -1); // the members found so far
    lua_pushlightuserdata(L, const_cast<Type*>(&type));
    lua_pushcclosure(L, function, 2);
    lua_setfield(L, -3, name);
}

// An enumeration is a plain table from names to numbers, without a metatable.
void PushEnumeration(lua_State* L, const Type& type) {
    lua_createtable(L, 0, int(type.enumerators.size()));
    for (const Enumerator& entry : type.enumerators) {
        lua_pushlstring(L, entry.name.data(), entry.name.size());
        lua_pushinteger(L, entry.value);
        lua_rawset(L, -3);
    }
}

// Pushes three tables: the class, its metatable and the members found so far. The last is popped
// once both functions hold it as an upvalue.
void MakeClass(lua_State* L, const Type& type) {
    lua_newtable(L);
    lua_newtable(L);
    lua_newtable(L);
    AddMemberFunction(L, "__index", GetFromClass, type);
    AddMemberFunction(L, "__newindex", SetInClass, type);
    lua_pop(L, 1);
    LuaMethods constructors{&type, "new", {}};
    // The offset is 0, since a constructor belongs to the class itself and not to a base.
    for (const Method& constructor : type.constructors)
        constructors.overloads.push_back(OverloadOf(constructor, /*offset=*/0));
    lua_pushlightuserdata(L, &LuaState::Of(L).methods.emplace_back(std::move(constructors)));
    lua_pushcclosure(L, Construct, 1);
    // Lets scripts make an object by calling the class like a function.
    lua_setfield(L, -2, "__call");
    lua_pushstring(L, type.FullName().c_str());
    lua_setfield(L, -2, "__name");
    lua_pushlightuserdata(L, const_cast<Type*>(&type));
    lua_rawsetp(L, -2, &classKey);
    lua_setmetatable(L, -2);
}

// Needed up here because PushNamed, GetFromNamespace and PushNamespace use each other in a circle.
void PushNamespace(lua_State* L, const std::string& name);

// The class, enumeration or namespace of a full name, or nil.
void PushNamed(lua_State* L, const std::string& name) {
    const Type* type = Type::FindExact(name);
    // Kinds before Enum have no class table, so they don't count as found.
    if (type && type->kind >= Kind::Enum) return PushClass(L, *type);
    // Some type has to have the name with a dot behind it at its start: "Cafe.Door" makes "Cafe" a
    // namespace, but not "Caf".
    bool isNamespace =
        std::ranges::any_of(Type::All(), [&](const Type* type) { return type->FullName().starts_with(name + "."); });
    isNamespace ? PushNamespace(L, name) : lua_pushnil(L);
}

int GetFromNamespace(lua_State* L) {
    return Guarded(L, [L] {
        if (lua_type(L, 2) != LUA_TSTRING) return 0;
        // The upvalue is the namespace's full name, so "Door" in "Cafe" is looked up as
        // "Cafe.Door".
        PushNamed(L, std::string(lua_tostring(L, lua_upvalueindex(1))) + "." + lua_tostring(L, 2));
        if (lua_isnil(L, -1)) return 1;
        lua_pushvalue(L, 2);
        lua_pushvalue(L, -2);
        // Stored in the namespace's own table, so Lua finds it there next time and doesn't call
        // this function.
        lua_rawset(L, 1);
        return 1;
    });
}

void PushNamespace(lua_State* L, const std::string& name) {
    lua_newtable(L);
    lua_createtable(L, 0, 1);
    lua_pushstring(L, name.c_str());
    lua_pushcclosure(L, GetFromNamespace, 1);
    lua_setfield(L, -2, "__index");
    lua_setmetatable(L, -2);
}

int IsAlive(lua_State* L) {
    const LuaHandle* handle = HandleAt(L, 1);
    // Copies and shared objects count as alive as long as the script holds them; objects and their
    // parts do until the object is destroyed. Anything that isn't a handle is alive unless it is
    // nil or missing.
    lua_pushboolean(L, handle ? !handle->inObject || handle->object : !lua_isnoneornil(L, 1));
    return 1;
}
} // namespace

void PushClass(lua_State* L, const Type& type) {
    // One table per type is kept in the registry, so a class is the same table wherever scripts
    // get it. The address of a member of the type serves as the key and must differ from the two
    // in PushMetatable.
    if (lua_rawgetp(L, LUA_REGISTRYINDEX, &type.bases) != LUA_TNIL) return;
    lua_pop(L, 1);
    type.kind == Kind::Enum ? PushEnumeration(L, type) : MakeClass(L, type);
    lua_pushvalue(L, -1);
    lua_rawsetp(L, LUA_REGISTRYINDEX, &type.bases); // see PushMetatable for its other keys
}

const Type* ClassAt(lua_State* L, int index) {
    if (!lua_istable(L, index) || !lua_getmetatable(L, index)) return nullptr;
    lua_rawgetp(L, -1, &classKey);
    // For a table that isn't a class this entry is nil, and the result is null.
    auto* type = static_cast<const Type*>(lua_touserdata(L, -1));
    lua_pop(L, 2);
    return type;
}

void AddIndex(lua_State* L, const Type& type) {
    // Holds the members found so far, shared by reading and writing, and lives on in the two
    // functions after the pop.
    lua_newtable(L);
    AddMemberFunction(L, "__index", GetFromObject, type);
    AddMemberFunction(L, "__newindex", SetInObject, type);
    lua_pop(L, 1);
}

void PushMetatable(lua_State* L, const Type& type, bool forCopies) {
    // A type can have two metatables, so each needs a key of its own.
    const void* key = forCopies ? static_cast<const void*>(&type.fields) : &type;
    if (lua_rawgetp(L, LUA_REGISTRYINDEX, key) != LUA_TNIL) return;
    lua_pop(L, 1);
    static const luaL_Reg functions[] = {{"__eq", AreEqual}, {"__tostring", Describe}, {nullptr, nullptr}};
    luaL_newlib(L, functions);
    if (!forCopies) {
        lua_pushcfunction(L, EndHandle);
        lua_setfield(L, -2, "__gc");
    }
    lua_pushboolean(L, false); // scripts can't reach it
    lua_setfield(L, -2, "__metatable");
    if (type.kind == Kind::List || type.kind == Kind::Map || type.kind == Kind::Event)
        AddCollection(L, type);
    else
        AddIndex(L, type);
    lua_pushvalue(L, -1);
    lua_rawsetp(L, LUA_REGISTRYINDEX, key);
}

void AddClasses(lua_State* L) {
    lua_register(L, "alive", IsAlive);
    AddListIteration(L);
    lua_pushglobaltable(L);
    for (const Type* type : Type::All()) {
        std::string name = Dotted(*type);
        // Takes the part before the first dot: "Cafe.Door" gives "Cafe". Without a dot, find gives
        // npos and the whole name stays.
        name = name.substr(0, name.find('.'));
        // Such a name couldn't be written as a Lua global.
        if (name.find_first_of("<'") != std::string::npos) continue;
        lua_pushstring(L, name.c_str());
        lua_pushvalue(L, -1);
        // A global that exists already is left alone, be it from Lua itself or from an earlier
        // type of the same namespace.
        if (lua_rawget(L, -3) == LUA_TNIL) {
            lua_pop(L, 1);
            PushNamed(L, name);
            lua_rawset(L, -3);
        } else
            lua_pop(L, 2);
    }
    lua_pop(L, 1);
}
} // namespace Engine
