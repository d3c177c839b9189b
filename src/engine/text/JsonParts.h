#pragma once
#include "engine/text/Json.h"

namespace Engine::Json {
using TakeItem = std::function<void(std::size_t index, const Node& item)>;

// Like Parse, for an object whose list `name` is long: its items are handed over one by one instead of being in memory
// all at once, and the result lacks them.
Node ParseInParts(std::string_view text, std::string_view name, const TakeItem& take);
} // namespace Engine::Json
