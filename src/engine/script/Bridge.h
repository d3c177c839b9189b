#pragma once
// How the folder's sources share one Lua state. Nobody else includes this.
#include "engine/reflect/Call.h"
#include "engine/script/Lua.h"
#include <deque>
#include <lua.hpp>
#include <mutex>

namespace Engine {
// A way from an object to a part of it that may move: lists move their elements, and entries can be removed. So a
// script's `girl.weapons[2].scope` is found again at each use.
struct LuaStep {
    std::shared_ptr<const LuaStep> before;
    const Type* container = nullptr; // null: the part stands at `offset`
    bool fromHolder = false;         // … of what a LentThing's place points at
    std::ptrdiff_t offset = 0;
    std::size_t index = 0;     // in a list
    std::shared_ptr<void> key; // in a map
};

// What a script holds of C++: the user data behind it. There are these kinds:
//
//     of                                      isObject  inObject  object  owner   steps
//     a scene object, component or asset      yes       yes       itself
//     an object in a std::shared_ptr          yes                         itself
//     a part of one of these                            as its object's           if it may move
//     what a C++ caller lends for one call                                place   from the holder
//     a copy                                                              itself
//     a vector or the like, always copied                                         (it stands behind the handle)
//     a static field                                                              (it never ends)
struct LuaHandle {
    LuaState* state; // tells our user data from others
    const Type* type;
    void* address;               // where the steps begin, or what the handle is of
    bool isObject = false;       // pushed again, the object gives the same user data
    bool inObject = false;       // ends with `object`
    Ref<Object> object;          // that it is, or is a part of
    std::shared_ptr<void> owner; // or what keeps it alive
    std::shared_ptr<const LuaStep> steps;
    std::int32_t id = 0;    // of the object, for messages
    std::size_t number = 0; // in LuaState::objects

    void* Find() const; // throws if it has been destroyed
};

// A property or field as one class shows it to scripts.
struct LuaMember {
    MemberInfo member;
    std::ptrdiff_t offset; // from the class to the member's owner
    bool canBeNull = true;
};

// The methods of one name.
struct LuaMethods {
    struct Overload {
        const Method* method;
        std::ptrdiff_t offset;
        std::size_t least;    // arguments; defaults and outputs at the end may be left out
        std::uint32_t needed; // parameters that can't be nil, a bit for each
        std::uint32_t unused; // places of arguments that have no effect, likewise
        bool isNilIfEmpty;
    };

    const Type* type;
    std::string_view name;
    std::vector<Overload> overloads;
};

class LuaState : public std::enable_shared_from_this<LuaState> {
  public:
    lua_State* main = nullptr;    // null once closed
    lua_State* running = nullptr; // the coroutine that runs now, or `main`
    int depth = 0;                // of calls in progress
    std::uint32_t calls = 0;      // from outside that have begun
    bool closing = false;
    LuaLoader loader;
    LuaCallHook hook = nullptr;
    std::deque<LuaMember> members;
    std::deque<LuaMethods> methods;
    std::vector<LuaHandle*> objects; // the scene objects that scripts hold
    std::size_t checked = 0;

    void Release(int slot); // from any thread
    void ReleaseQueued();
    void CheckObjects();
    void Close();

    void Leave() {
        if (--depth == 0 && closing) Close();
    }

    static LuaState& Of(lua_State* L) { return **static_cast<LuaState**>(lua_getextraspace(L)); }

  private:
    std::shared_ptr<LuaState> self; // while it waits for the end of its calls
    std::mutex lock;
    std::vector<int> released;
};

// Stops endless scripts of the first state that is watched (ScriptWatch.h).
void WatchScripts(LuaState& state);
void UnwatchScripts(const LuaState& state);

// Runs the body of a function that Lua calls. An exception in it becomes a Lua error once its handling has ended.
void PushError(lua_State* L, const std::exception& error);

template <class Body>
int Guarded(lua_State* L, Body&& body) {
    try {
        return body();
    } catch (const std::exception& error) {
        PushError(L, error);
    }
    return lua_error(L);
}

// Memory for a value of a type that is known at run time only.
class Scratch {
  public:
    explicit Scratch(const Type& type);
    Scratch(const Scratch&) = delete;
    ~Scratch();

    void* At() const { return at; }

  private:
    const Type& type;
    void* at;
    alignas(std::max_align_t) std::byte room[64];
};

std::shared_ptr<void> NewCopy(const Type& type, const void* from);

// Whether scripts may leave an argument out because the method fills it. They get it back as a further result.
bool IsOutput(const Parameter& parameter);

// A script's call of a method: the arguments stand on the state's stack.
class ScriptCall final : public Call {
  public:
    std::span<const Parameter> parameters;
    const std::vector<Value>* defaults = nullptr; // of the last parameters
    const LuaHandle* self = nullptr;
    int results = 0;

    // The first argument is at stack index `first`; everything up to the top is one.
    ScriptCall(lua_State* l, std::span<const Parameter> p, int first_);
    ~ScriptCall() override;

    int Given() const { return given; }

    // Scripts may pass a table for a list that the method fills: the table gets what the list holds now.
    void FillTables();
    // Adds the outputs that the method has filled, in the order of its parameters, to its results.
    void ReturnOutputs();
    // Makes the method's own result nil if it is an empty string or list.
    void DropEmptyResult();

    bool Bool(int index) override;
    std::int64_t Integer(int index) override;
    double Number(int index) override;
    std::string_view Text(int index) override;
    void Read(int index, const Type& type, void* into) override;
    void* Itself(int index, const Type& type) override;
    void Return(bool value) override;
    void Return(std::int64_t value) override;
    void Return(double value, bool isFloat) override;
    void Return(std::string_view value) override;
    void Return(const Type& type, void* value) override;
    void ReturnItself(const Type& type, void* handle) override;

  private:
    const Value* Default(int index) const; // null for an output that was left out

    lua_State* L;
    LuaState& state;
    lua_State* before; // what ran until this call
    int first, given;

    struct Made { // of a script's table or function, for the length of the call
        std::unique_ptr<Scratch> value;
        const Type& type;
        int index; // on the stack; 0 for an output that was left out
        int place; // among the parameters
    };

    int CountPlainOutputs() const;

    std::vector<Made> made;
};

// The object or part that a value stands in; scripts then get the value itself, else a copy.
struct Within {
    const LuaHandle& handle;
    void* address; // its present one
    const Type* container = nullptr;
    std::size_t index = 0;
    const void* key = nullptr;
};

void Push(lua_State* L, const Type& type, void* at, const Within* within = nullptr);
void PushValue(lua_State* L, const Value& value);
void PushObject(lua_State* L, Object* object, const Type& atLeast);
void PushShared(lua_State* L, std::shared_ptr<void> object, const Type& type);
void PushItself(lua_State* L, const Type& type, void* at, const LuaHandle* owner); // lives as long as the owner
void PushClass(lua_State* L, const Type& type);

// `into` holds a value of the type. Throws when the script's value doesn't fit.
void Read(lua_State* L, int index, const Type& type, void* into);
// The same for an entry of a list, which can't be nil where only the game makes such objects.
void ReadEntry(lua_State* L, int index, const Type& type, void* into);
Value ReadValue(lua_State* L, int index);
int Fit(lua_State* L, int index, const Type& type); // 0 for not at all; the better, the higher
LuaHandle* HandleAt(lua_State* L, int index);       // null when it's something else
// The same, but throws for that, and for a handle that Lua has collected already: a `__gc` function can still reach it.
LuaHandle& LiveHandle(lua_State* L, int index);
const Type* ClassAt(lua_State* L, int index);
bool Holds(const Type& type, std::int64_t value); // a whole number, without loss
bool IsCopied(const Type& type);                  // vectors and such, which scripts get as copies

int CallCallback(lua_State* L); // the function that scripts get for a C++ callback

void PushMetatable(lua_State* L, const Type& type, bool forCopies); // … which hold nothing to let go of
void AddIndex(lua_State* L, const Type& type);      // … the part that reaches members, to the table on top
void AddCollection(lua_State* L, const Type& type); // … for lists, maps and events
void AddListIteration(lua_State* L);                // makes `ipairs` know the lists of C++
void AddClasses(lua_State* L);                      // the globals through which scripts reach classes
} // namespace Engine
