#pragma once
#include <stdexcept>

namespace Engine {
// The engine layer's own errors. Catching std::exception at a boundary catches every one of them.
struct Error : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// An object, component or asset was used after it was destroyed, or through a null Ref.
struct MissingReference : Error {
    using Error::Error;
};
} // namespace Engine
