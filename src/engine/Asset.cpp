/*
 * Adds the name in quotes to the class and id, as in: Engine::Mesh 12 "water".
 */
#include "engine/Asset.h"
#include "engine/reflect/Register.h"

namespace Engine {
REGISTER(Asset)

std::string Asset::Describe() const { return Object::Describe() + " \"" + name + "\""; }
} // namespace Engine
