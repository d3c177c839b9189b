#pragma once
#include <string_view>

namespace Engine {
class Type;

// Lets scripts find a type under a further full name, as a `using` does in C++. Call it while the program loads.
bool AddAlias(std::string_view name, const Type& type);
} // namespace Engine
