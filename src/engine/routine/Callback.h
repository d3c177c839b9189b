#pragma once
#include "engine/Object.h"
#include "engine/reflect/Value.h"
#include <atomic>
#include <memory>
#include <span>
#include <type_traits>

namespace Engine {
class Call;
class Type;
struct Parameter;

// A function whose arguments and result are values: a script's, above all. Any Callback can be made from it.
class AnyFunction {
  public:
    virtual ~AnyFunction() = default;
    virtual Value Run(std::span<const Value> arguments) = 0;

    virtual bool Same(const AnyFunction& other) const { return this == &other; }
};

// The part of a Callback that doesn't depend on its signature, so that it is compiled only once.
class CallbackBase {
  public:
    CallbackBase() = default;

    CallbackBase(const CallbackBase& other) noexcept : target(other.target) {
        if (target) ++target->holders;
    }

    CallbackBase(CallbackBase&& other) noexcept : target(std::exchange(other.target, nullptr)) {}

    CallbackBase& operator=(CallbackBase other) noexcept {
        std::swap(target, other.target);
        return *this;
    }

    ~CallbackBase() {
        if (target && --target->holders == 0) delete target;
    }

    explicit operator bool() const { return target != nullptr; }

    // Returns true if the callback is not empty and the object that it is bound to, if any, still exists.
    bool Alive() const { return target && target->Alive(); }

    bool Equals(const CallbackBase& other) const {
        return target == other.target || (target && other.target && target->Same(*other.target));
    }

    // Returns the script function behind the callback, or null for a C++ function.
    std::shared_ptr<AnyFunction> Script() const { return target ? target->Script() : nullptr; }

  protected:
    struct AnyTarget {
        virtual ~AnyTarget() = default;

        virtual bool Alive() const { return true; }

        virtual bool Same(const AnyTarget& other) const { return this == &other; }

        virtual std::shared_ptr<AnyFunction> Script() const { return nullptr; }

        std::atomic<int> holders = 1;
    };

    explicit CallbackBase(AnyTarget* owned) : target(owned) {}

  private:
    template <class Signature>
    friend class Callback;

    AnyTarget* target = nullptr;
};

template <class Signature>
class Callback;

// A function, a method of an object, or a script's function. It may be empty.
//
//     Callback<void(int)> a = &Print;                   // equal whenever it's the same function
//     Callback<void(int)> b(girl, &Girl::Jump);         // … and the same object
//     Callback<void(int)> c = [=](int n) { … };         // equal to its own copies only
//     Callback<void(int)> d(this, [this](int n) { … }); // … and no longer runs once `this` is destroyed
//
// Whatever runs later (a timer, a tween, a load, a listener) must use a bound form, b or d: a lambda that merely
// captures `this` would run on a destroyed object. As an argument that is `{this, &Girl::Jump}` or
// `{this, [this] { … }}`. The object may be a Ref, pointer or reference when it belongs to the engine, or else a
// std::shared_ptr (kept alive) or std::weak_ptr.
//
// An empty callback, or one whose object is destroyed, does nothing and returns the default value.
template <class R, class... A>
class Callback<R(A...)> : public CallbackBase {
  public:
    Callback() = default;

    Callback(std::nullptr_t) {}

    Callback(R (*function)(A...)) : CallbackBase(function ? new Free(function) : nullptr) {}

    template <class F>
        requires(!std::is_same_v<std::remove_cvref_t<F>, Callback> && std::is_invocable_r_v<R, F&, A...> &&
                 !std::is_convertible_v<F, R (*)(A...)>)
    Callback(F function) : CallbackBase(new Held<F>(std::move(function))) {}

    // A lambda that captures nothing.
    template <class F>
        requires(!std::is_same_v<std::remove_cvref_t<F>, Callback> && std::is_invocable_r_v<R, F&, A...> &&
                 std::is_convertible_v<F, R (*)(A...)> && std::is_class_v<F>)
    Callback(F function) : Callback(static_cast<R (*)(A...)>(function)) {}

    template <class T, class F>
    Callback(T&& object, F function)
        : CallbackBase(new Bound<decltype(Keep(object)), F, std::is_member_function_pointer_v<F>>(
              Keep(object), std::move(function))) {}

    explicit Callback(std::shared_ptr<AnyFunction> function)
        : CallbackBase(function ? new Loose(std::move(function)) : nullptr) {}

    R operator()(A... arguments) const {
        const CallbackBase running = *this; // the function may replace this callback
        return RunOf(running, static_cast<A>(arguments)...);
    }

    // Like operator(), but faster, for callers that keep the function alive during the call.
    R Run(A... arguments) const { return RunOf(*this, static_cast<A>(arguments)...); }

    friend bool operator==(const Callback& a, const Callback& b) { return a.Equals(b); }

    static const struct CallbackAccess* Access();

  private:
    template <class Signature>
    friend class Event;

    struct Target : AnyTarget {
        virtual R Run(A... arguments) = 0;
    };

    // `callback` must be a copy of a callback with this signature.
    static R RunOf(const CallbackBase& callback, A... arguments) {
        if (callback.target) return static_cast<Target*>(callback.target)->Run(static_cast<A>(arguments)...);
        if constexpr (!std::is_void_v<R>) return R{};
    }

    struct Free : Target {
        R (*function)(A...);

        explicit Free(R (*f)(A...)) : function(f) {}

        R Run(A... arguments) override { return function(static_cast<A>(arguments)...); }

        bool Same(const AnyTarget& other) const override {
            auto* free = dynamic_cast<const Free*>(&other);
            return free && free->function == function;
        }
    };

    template <class F>
    struct Held : Target {
        F function;

        explicit Held(F f) : function(std::move(f)) {}

        R Run(A... arguments) override { return static_cast<R>(function(static_cast<A>(arguments)...)); }
    };

    template <class Object, class F, bool member>
    struct Bound : Target {
        Object object;
        F function;

        Bound(Object o, F f) : object(std::move(o)), function(std::move(f)) {}

        bool Alive() const override {
            if constexpr (requires { object.expired(); })
                return !object.expired();
            else
                return static_cast<bool>(object);
        }

        R Run(A... arguments) override {
            if (!Bound::Alive()) return R(); // void, too
            if constexpr (!member)
                return static_cast<R>(function(static_cast<A>(arguments)...));
            else if constexpr (requires { object.lock(); })
                return ((*object.lock()).*function)(static_cast<A>(arguments)...);
            else
                return ((*object).*function)(static_cast<A>(arguments)...);
        }

        bool Same(const AnyTarget& other) const override {
            if constexpr (member) {
                auto* bound = dynamic_cast<const Bound*>(&other);
                if (!bound || bound->function != function) return false;
                if constexpr (requires { object.lock(); })
                    return !object.owner_before(bound->object) && !bound->object.owner_before(object);
                else
                    return bound->object == object;
            } else
                return this == &other;
        }
    };

    struct Loose : Target {
        std::shared_ptr<AnyFunction> function;

        explicit Loose(std::shared_ptr<AnyFunction> f) : function(std::move(f)) {}

        R Run(A... arguments) override {
            const Value values[sizeof...(A) + 1] = {Value(arguments)...};
            Value result = function->Run({values, sizeof...(A)});
            if constexpr (!std::is_void_v<R>) return result ? result.template As<std::remove_cvref_t<R>>() : R{};
        }

        bool Same(const AnyTarget& other) const override {
            auto* loose = dynamic_cast<const Loose*>(&other);
            return loose && loose->function->Same(*function);
        }

        std::shared_ptr<AnyFunction> Script() const override { return function; }
    };

    template <class T>
    static auto Keep(T& object) {
        if constexpr (std::is_pointer_v<T>)
            return Ref<std::remove_cv_t<std::remove_pointer_t<T>>>(object);
        else if constexpr (std::is_base_of_v<Object, T>)
            return Ref<T>(object);
        else
            return object; // Ref, std::shared_ptr, std::weak_ptr
    }
};

// How code that knows types only at run time reaches a callback.
struct CallbackAccess {
    const Type& (*result)();
    std::span<const Parameter> parameters;
    void (*make)(void* callback, std::shared_ptr<AnyFunction> function); // null makes it empty
    void (*invoke)(const void* callback, Call& call);
    std::shared_ptr<AnyFunction> (*script)(const void* callback);
};
} // namespace Engine
