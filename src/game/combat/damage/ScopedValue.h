#pragma once
#include <type_traits>
#include <utility>

namespace Game {
// Gives a variable a value for the length of a scope. The variable must outlive it.
template <class T>
class ScopedValue {
  public:
    ScopedValue(T& variable, std::type_identity_t<T> value)
        : variable(variable), before(std::exchange(variable, std::move(value))) {}

    ScopedValue(const ScopedValue&) = delete;

    ~ScopedValue() { variable = std::move(before); }

  private:
    T& variable;
    T before;
};
} // namespace Game
