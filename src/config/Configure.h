#pragma once
#include "config/Parser.h"
#include "core/SimpleDictionary.h"
#include <string>
#include <string_view>

// "config.txt": the system's switches and tuning values, by section and key. Names match exactly.
namespace Game::Configure {
using Section = SimpleDictionary<std::string, std::string>;
extern SimpleDictionary<std::string, Section> content;

void Initialize(); // reads the file anew

const std::string* Find(std::string_view session, std::string_view key); // null when it isn't there
std::string Get(std::string_view session, std::string_view key, std::string_view otherwise = "");
// A value that doesn't fit is logged and gives zero, not the default.
template <class T>
    requires(!std::is_convertible_v<T, const char*>)
T Get(std::string_view session, std::string_view key, T otherwise) {
    const std::string* value = Find(session, key);
    return value ? Parser::As<T>(*value) : otherwise;
}
} // namespace Game::Configure
