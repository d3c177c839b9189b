#include "core/Lua.h"
#include "engine/NotBuilt.h"

namespace Game {
void Lua::CallWith(std::string_view, std::span<const Engine::Value>) { NOT_BUILT("calls a function of the scripts"); }
} // namespace Game
