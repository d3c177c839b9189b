#include "core/Lua.h"
#include "engine/NotBuilt.h"

namespace Game {
int Lua::CallInt(std::string_view, const std::vector<Engine::Value>&) { return NOT_BUILT("calls a script's function"); }
} // namespace Game
