#pragma once
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"

struct lua_State;

namespace Engine {
class LuaState;

// A script failed, or a value of it can't be converted. The text tells the place in the script.
struct LuaError : Error {
    using Error::Error;
};

// A script's function or table that C++ holds. It may end at any moment and on any thread: the state lets go of the
// value in its next Tick.
class LuaReference final : public AnyFunction {
  public:
    LuaReference(lua_State* stack, int index);
    ~LuaReference() override;
    Value Run(std::span<const Value> arguments) override;
    bool Same(const AnyFunction& other) const override;
    bool Push(lua_State* stack) const; // false when it belongs to another state

  private:
    friend class LuaStack;
    std::shared_ptr<LuaState> state;
    int slot;
    const void* identity;
};

// One call of a function or one look at a value, on the state's own stack. It leaves nothing there.
class LuaStack {
  public:
    explicit LuaStack(LuaState& state);
    explicit LuaStack(const LuaReference* held); // the function to call or the table to read
    LuaStack(const LuaStack&) = delete;
    ~LuaStack();

    template <class A>
    void Push(const A& value);
    void PushEach(std::span<const Value> values);
    void Reserve(std::size_t values);      // needed for more than eight
    void Run(int arguments, bool results); // calls the function below them; its first result replaces it
    void Index();                     // replaces a table and a key by the value there; nil when it can't be indexed
    void Walk(std::string_view path); // pushes the value at a dotted path from the globals, or nil
    void Store();                     // takes a key and a value into the table below them
    std::int64_t Length() const;
    bool IsNil() const;
    template <class T>
    T Top() const; // nil gives the default

  private:
    void PushNil();
    void PushBool(bool value);
    void PushInteger(std::int64_t value);
    void PushNumber(double value);
    void PushText(std::string_view text);
    void PushAny(const Type& type, const void* value);
    void ReadTop(const Type& type, void* into) const;
    std::shared_ptr<LuaReference> Hold() const; // null unless it's a function

    bool Closed() const { return !L; }

    bool TopBool(bool& value) const; // false when it's something else
    bool TopInteger(std::int64_t& value) const;
    bool TopNumber(double& value) const;

    LuaState* state;
    lua_State* L; // null once the state is closed: then nothing happens, and each result is the default
    int bottom = 0;
};

// A script's function. It converts to any Callback, and the same function gives equal callbacks each time.
class LuaFunction {
  public:
    LuaFunction() = default;

    explicit LuaFunction(std::shared_ptr<AnyFunction> f) : function(std::dynamic_pointer_cast<LuaReference>(f)) {}

    explicit operator bool() const { return function != nullptr; }

    friend bool operator==(const LuaFunction& a, const LuaFunction& b) {
        return a.function == b.function || (a.function && b.function && a.function->Same(*b.function));
    }

    // Takes any number of values, or one list of Engine::Value. nullptr is nil. Returns the first result as T. Throws
    // LuaError when the script fails or the result doesn't fit.
    template <class T = void, class... A>
    T Call(const A&... arguments) const {
        LuaStack stack(function.get());
        if constexpr (sizeof...(A) > 8) stack.Reserve(sizeof...(A));
        if constexpr (sizeof...(A) == 1 && (std::is_convertible_v<const A&, std::span<const Value>> && ...)) {
            std::span<const Value> values(arguments...);
            stack.PushEach(values);
            stack.Run(int(values.size()), !std::is_void_v<T>);
        } else {
            (stack.Push(arguments), ...);
            stack.Run(sizeof...(A), !std::is_void_v<T>);
        }
        if constexpr (!std::is_void_v<T>) return stack.Top<T>();
    }

    // Logs an error and returns the default.
    template <class T = void, class... A>
    T TryCall(const A&... arguments) const {
        if constexpr (std::is_void_v<T>)
            Log::Guard("script call", [&] { Call(arguments...); });
        else {
            T result{};
            Log::Guard("script call", [&] { result = Call<T>(arguments...); });
            return result;
        }
    }

    template <class Signature>
    operator Callback<Signature>() const {
        Callback<Signature> callback;
        if (function) Callback<Signature>::Access()->make(&callback, function);
        return callback;
    }

    static const CallbackAccess* Access(); // as a type, it is one more callback

  private:
    std::shared_ptr<LuaReference> function;
};

// A script's table. Keys are texts, whole numbers or any other value.
class LuaTable {
  public:
    LuaTable() = default;

    explicit LuaTable(std::shared_ptr<LuaReference> t) : table(std::move(t)) {}

    explicit operator bool() const { return table != nullptr; }

    const LuaReference* Held() const { return table.get(); }

    // Returns nullopt for nil.
    template <class T, class Key>
    std::optional<T> Get(const Key& key) const {
        if (!table) return std::nullopt;
        LuaStack stack(table.get());
        stack.Push(key);
        stack.Index();
        if (stack.IsNil()) return std::nullopt;
        return stack.Top<T>();
    }

    template <class Key, class T>
    void Set(const Key& key, const T& value) {
        LuaStack stack(table.get());
        stack.Push(key);
        stack.Push(value);
        stack.Store();
    }

    std::int64_t Length() const { return table ? LuaStack(table.get()).Length() : 0; }

  private:
    std::shared_ptr<LuaReference> table;
};

// Told of a method that a script has called: the class through which it was reached, its name, the arguments.
using LuaCallHook = void (*)(const Type& type, std::string_view method, std::span<const Value> arguments);
// Gives the text of a module by the name that `require` was given, or null.
using LuaLoader = Callback<std::optional<std::string>(const std::string& name)>;

// Runs scripts, which see every described class under its full name. Main thread only.
//
//     lua.Find<LuaFunction>("UI.Open").Call("UI_Main", nullptr, 500);
//
// In scripts: Game.Timer.Add(…), girl:Jump(3), girl.weapon.damage = 5, list[0], #list, list:Add(x), list:ForEach(f),
// map[key], event:Add(f), and alive(girl), which is false once a scene object is destroyed.
class Lua {
  public:
    Lua(); // with the standard libraries
    Lua(const Lua&) = delete;
    ~Lua(); // functions of it that are still held do nothing from now on

    void Run(std::string_view text, const std::string& name); // throws LuaError

    template <class T = LuaTable>
    T RunFor(std::string_view text, const std::string& name) { // … and returns what the script returns
        LuaStack stack(*state);
        Load(stack, text, name);
        stack.Run(0, true);
        return stack.Top<T>();
    }

    // A global or the value at a dotted path, looked up as names. The default when a step is missing.
    template <class T>
    T Find(std::string_view path) const {
        LuaStack stack(*state);
        stack.Walk(path);
        return stack.Top<T>();
    }

    template <class T>
    void SetGlobal(const std::string& name, const T& value) {
        Globals().Set(name, value);
    }

    LuaTable NewTable();
    LuaTable Globals() const;

    void SetLoader(LuaLoader loader);   // asked for modules that are neither loaded nor built in
    void SetCallHook(LuaCallHook hook); // null removes it
    void Tick();                        // once in every physics step

  private:
    void Load(LuaStack& stack, std::string_view text, const std::string& name);
    std::shared_ptr<LuaState> state;
};

template <class A>
void LuaStack::Push(const A& value) {
    if (Closed()) return;
    if constexpr (std::is_same_v<A, std::nullptr_t>)
        PushNil();
    else if constexpr (std::is_same_v<A, bool>)
        PushBool(value);
    else if constexpr (std::is_integral_v<A> || std::is_enum_v<A>)
        PushInteger(static_cast<std::int64_t>(value));
    else if constexpr (std::is_floating_point_v<A>)
        PushNumber(value);
    else if constexpr (std::is_convertible_v<const A&, const char*>)
        value ? PushText(static_cast<const char*>(value)) : PushNil();
    else if constexpr (std::is_convertible_v<const A&, std::string_view>)
        PushText(value);
    else if constexpr (std::is_pointer_v<A>) {
        Ref<Object> object(const_cast<std::remove_const_t<std::remove_pointer_t<A>>*>(value));
        PushAny(TypeOf<Ref<Object>>(), &object);
    } else
        PushAny(TypeOf<A>(), &value);
}

template <class T>
T LuaStack::Top() const {
    if constexpr (!std::is_same_v<T, LuaFunction> && requires { T::Access(); }) {
        T callback;
        if (auto function = Hold()) T::Access()->make(&callback, std::move(function));
        return callback;
    } else {
        if constexpr (std::is_same_v<T, bool>) {
            if (bool value; TopBool(value)) return value;
        } else if constexpr (std::is_integral_v<T>) {
            if (std::int64_t value; TopInteger(value) && std::int64_t(T(value)) == value) return T(value);
        } else if constexpr (std::is_floating_point_v<T>) {
            if (double value; TopNumber(value)) return T(value);
        }
        T value{};
        if (!Closed() && !IsNil()) ReadTop(TypeOf<T>(), &value);
        return value;
    }
}
} // namespace Engine
