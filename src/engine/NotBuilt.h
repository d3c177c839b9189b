#pragma once
#include "engine/io/Log.h"
#include <string>

// The body of a method whose home isn't built yet. It logs once and returns the default:
//     int Team::Size() { return NOT_BUILT("counts the living members"); }
//     void Team::Clear() { NOT_BUILT("forgets all members"); }
#define NOT_BUILT(what)                                                                                                \
    ([](const char* operation) {                                                                                       \
        [[maybe_unused]] static const bool once =                                                                      \
            (::Engine::Log::Warning(std::string("not built yet: ") + operation + ": " + what), true);                  \
        return ::Engine::AnyDefault{};                                                                                 \
    }(__func__))

namespace Engine {
struct AnyDefault {
    template <class T>
    operator T() const {
        return T{};
    }
};
} // namespace Engine
