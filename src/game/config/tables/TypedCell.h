#pragma once
#include "engine/reflect/Value.h"
#include <string_view>

// Cells of tables whose first row says by a tag what each column holds: "INT", "STRARR", "VECTOR". The same notation
// means other things than to Game::Parser: here an "INTARR" keeps minus signs, and an empty item counts as 0.
namespace Game::TypedCell {
// Under an unknown tag the value is the text itself, and so it is, with a log line, when it doesn't fit.
Engine::Value Convert(std::string_view tag, std::string_view cell);
} // namespace Game::TypedCell
