#pragma once
#include "engine/reflect/Type.h"

namespace Engine {
// Sets a described object's field from text; throws when there is none, or when the value doesn't fit.
void SetFromText(const Type& type, void* object, std::string_view field, std::string_view value);
// Takes over what the command line says: with the prefix "device", --device.memory=2048.
void SetFromArguments(const Type& type, void* object, std::string_view prefix);
} // namespace Engine
