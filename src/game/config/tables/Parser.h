#pragma once
#include "engine/reflect/Type.h"
#include <string>
#include <string_view>

// Turns the text of a table cell, or of a "config.txt" value, into a typed value: numbers, texts, enumerations by their
// number, vectors, colours, lists such as "[1,2,3]" or "a|b", lists of lists "1,2;3" and maps "{key:value;key:{a,b}}".
namespace Game::Parser {
// False when the text doesn't fit; `value` may then be half written.
using Reader = bool (*)(std::string_view cell, void* value);
Reader ReaderOf(const Engine::Type& type); // null for types that no cell can hold
std::string NameOf(const Engine::Type& type);

// Converts into an existing value. An empty string gives the type's zero value, and so does one that doesn't fit, which
// returns false.
bool Convert(std::string_view cell, const Engine::Type& type, void* value);
void LogMisfit(std::string_view cell, const Engine::Type& type, std::string_view place = "");

// Returns the beginning of a cell, short enough for a log line.
std::string Excerpt(std::string_view cell);

// Never fails: a string that doesn't fit is logged and gives the zero value.
template <class T>
T As(std::string_view cell) {
    T value{};
    if (!Convert(cell, Engine::TypeOf<T>(), &value)) LogMisfit(cell, Engine::TypeOf<T>());
    return value;
}
} // namespace Game::Parser
