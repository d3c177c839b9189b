#pragma once
#include "engine/reflect/Type.h"
#include <functional>
#include <memory>
#include <string>

namespace Engine {
// A value that a state machine's actions share under a name. It keeps its type when it is written.
struct MachineVariable {
    std::string name;
    const Type* type = nullptr; // null takes everything
    Value value;

    void Set(const Value& newValue) { value = type ? newValue.To(*type) : newValue; }
};

// An action's parameter: unset, a fixed value, or bound to a variable of the machine. Data says 2.5, or
// {"variable": "speed"}. It is read when used, not when the state is entered, and can be copied, put aside and given
// back at any time.
//
//     Bindable<float> seconds = 1.0f;
//     if (elapsed >= seconds.Get()) …
class AnyBindable {
  public:
    const std::string& Name() const; // the variable's; empty when it isn't bound

    bool IsSet() const { return Read().HeldType(); } // unset differs from 0, empty and null

    void Bind(std::shared_ptr<MachineVariable> to) { variable = std::move(to); }

    void Unset() { *this = AnyBindable(); }

  protected:
    AnyBindable() = default;

    const Value& Read() const { return variable ? variable->value : fixed; }

    void Write(Value value); // to the variable where it is bound

  private:
    friend struct BindableForm;
    std::shared_ptr<MachineVariable> variable;
    Value fixed;
};

template <class T>
class Bindable : public AnyBindable {
  public:
    Bindable() = default;

    template <class U>
        requires(!std::is_base_of_v<AnyBindable, std::remove_cvref_t<U>> && std::is_convertible_v<U, T>)
    Bindable(U&& value) {
        Set(std::forward<U>(value));
    }

    T Get() const { return Or(T{}); } // the default when it is unset

    T Or(T otherwise) const { return IsSet() ? Read().template As<T>() : std::move(otherwise); }

    void Set(T value) { Write(Value(std::move(value))); }

    using DescribedClass = Bindable;
};

// While one lives, parameters that are read from data are bound to these variables. `find` returns null for an unknown
// name.
class BindingScope {
  public:
    using Find = std::function<std::shared_ptr<MachineVariable>(const std::string& name)>;
    explicit BindingScope(Find find);
    ~BindingScope();
    BindingScope(const BindingScope&) = delete;

  private:
    friend struct BindableForm;
    Find find;
    BindingScope* outer;
};

// Makes the parameter types known to data and tools. They need no REGISTER line.
Type* AddBindable(Type type, std::string_view name, TypeOfPart valueType);

template <class T>
struct Registration<Bindable<T>> {
    static inline Type* type = AddBindable(LifeOf<Bindable<T>>(), RawName<Bindable<T>>(), &TypeOf<T>);
};
} // namespace Engine
