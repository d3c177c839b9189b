#pragma once
#include "engine/reflect/Type.h"
#include <string>

// The inverse of Game::Parser: the cell of a value. Throws an error for types that have no cell form.
namespace Game::ParserToString {
std::string As(const Engine::Type& type, const void* value);

template <class T>
std::string As(const T& value) {
    return As(Engine::TypeOf<T>(), &value);
}
} // namespace Game::ParserToString
