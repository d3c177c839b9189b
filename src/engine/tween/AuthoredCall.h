#pragma once
#include "engine/Object.h"
#include "engine/reflect/Value.h"
#include <string>
#include <vector>

namespace Engine {
// A call that data describes: an operation by name on a component, or on every component of a scene object that has it.
struct AuthoredCall {
    Ref<Object> target;
    std::string operation;
    Value argument;          // or none
    void operator()() const; // an error is logged; a missing target is none

    DESCRIBE(AuthoredCall, (), target, operation, argument)
};

inline void RunAll(const std::vector<AuthoredCall>& calls) {
    for (const AuthoredCall& call : std::vector(calls)) call(); // whatever they do to the list
}
} // namespace Engine
