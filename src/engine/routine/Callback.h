#pragma once
#include "engine/Object.h"
#include "engine/reflect/Value.h"
#include <memory>
#include <span>
#include <type_traits>

namespace Engine {
class Call;
class Type;
struct Parameter;

// A function whose arguments and result are values: a script's, above all. Callbacks of every type can be made of it.
class AnyFunction {
  public:
    virtual ~AnyFunction() = default;
    virtual Value Run(std::span<const Value> arguments) = 0;

    virtual bool Same(const AnyFunction& other) const { return this == &other; }
};

template <class Signature>
class Callback;

// A function, an operation on an object, or a script's function. It may be empty.
//
//     Callback<void(int)> a = &Print;                 // equal whenever it's the same function
//     Callback<void(int)> b(girl, &Girl::Jump);       // … and the same object
//     Callback<void(int)> c = [=](int n) { … };       // equal to its own copies only
//     Callback<void(int)> d(girl, [=](int n) { … });  // … and ends with the girl
//
// An empty callback, or one whose object is destroyed, does nothing and answers the default. An object may be given as
// Ref, pointer or reference when it belongs to the engine, or as std::shared_ptr (kept alive) or std::weak_ptr.
template <class R, class... A>
class Callback<R(A...)> {
  public:
    Callback() = default;

    Callback(std::nullptr_t) {}

    Callback(R (*function)(A...)) {
        if (function) target = std::make_shared<Free>(function);
    }

    template <class F>
        requires(!std::is_same_v<std::remove_cvref_t<F>, Callback> && std::is_invocable_r_v<R, F&, A...> &&
                 !std::is_convertible_v<F, R (*)(A...)>)
    Callback(F function) : target(std::make_shared<Held<F>>(std::move(function))) {}

    template <class F>
        requires(!std::is_same_v<std::remove_cvref_t<F>, Callback> && std::is_invocable_r_v<R, F&, A...> &&
                 std::is_convertible_v<F, R (*)(A...)> && std::is_class_v<F>)
    Callback(F function) : Callback(static_cast<R (*)(A...)>(function)) {} // a lambda that captures nothing

    template <class T, class F>
    Callback(T&& object, F function) {
        if constexpr (std::is_member_function_pointer_v<F>)
            target = std::make_shared<Bound<decltype(Keep(object)), F, true>>(Keep(object), function);
        else
            target = std::make_shared<Bound<decltype(Keep(object)), F, false>>(Keep(object), std::move(function));
    }

    explicit Callback(std::shared_ptr<AnyFunction> function) {
        if (function) target = std::make_shared<Loose>(std::move(function));
    }

    R operator()(A... arguments) const {
        if (const auto running = target)
            return running->Run(static_cast<A>(arguments)...); // it may be replaced meanwhile
        if constexpr (!std::is_void_v<R>) return R{};
    }

    // The same for callers that keep the function alive meanwhile, by a copy or otherwise. Counting it costs more than
    // calling it.
    R Run(A... arguments) const {
        if (target) return target->Run(static_cast<A>(arguments)...);
        if constexpr (!std::is_void_v<R>) return R{};
    }

    explicit operator bool() const { return target != nullptr; }

    bool Alive() const { return target && target->Alive(); } // there is one, and its object lives

    friend bool operator==(const Callback& a, const Callback& b) {
        return a.target == b.target || (a.target && b.target && a.target->Same(*b.target));
    }

    std::shared_ptr<AnyFunction> Script() const {
        return target ? target->Script() : nullptr;
    } // null for C++ functions

    static const struct CallbackAccess* Access();

  private:
    struct Target {
        virtual ~Target() = default;
        virtual R Run(A... arguments) = 0;

        virtual bool Alive() const { return true; }

        virtual bool Same(const Target& other) const { return this == &other; }

        virtual std::shared_ptr<AnyFunction> Script() const { return nullptr; }
    };

    struct Free : Target {
        R (*function)(A...);

        explicit Free(R (*f)(A...)) : function(f) {}

        R Run(A... arguments) override { return function(static_cast<A>(arguments)...); }

        bool Same(const Target& other) const override {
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

        bool Same(const Target& other) const override {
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

        bool Same(const Target& other) const override {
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

    std::shared_ptr<Target> target;
};

// Callbacks seen from code that works by type.
struct CallbackAccess {
    const Type& (*result)();
    std::span<const Parameter> parameters;
    void (*make)(void* callback, std::shared_ptr<AnyFunction> function); // null makes it empty
    void (*invoke)(const void* callback, Call& call);
    std::shared_ptr<AnyFunction> (*script)(const void* callback);
};
} // namespace Engine
