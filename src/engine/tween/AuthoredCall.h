#pragma once
#include "engine/Object.h"
#include "engine/reflect/Value.h"
#include <span>
#include <string>
#include <vector>

namespace Engine {
// A call that data describes: a method by name on a component, or on every component of a scene object that has it.
struct AuthoredCall {
    Ref<Object> target;
    std::string method;
    Value argument; // or a null value

    // Without an argument of its own it passes on the event's values, as many as the method has parameters. An error
    // is logged; a missing target is no error.
    void operator()(std::span<const Value> values = {}) const;

    DESCRIBE(AuthoredCall, (), target, method, argument)
};

// Whatever they do to the list.
void RunCalls(const std::vector<AuthoredCall>& calls, std::span<const Value> values = {});
} // namespace Engine
