#include "core/Lua.h"
#include "engine/NotBuilt.h"

namespace Game {
void Lua::Call(std::string_view, const std::vector<Engine::Value>&) { NOT_BUILT("calls a script's function"); }
int Lua::CallInt(std::string_view, const std::vector<Engine::Value>&) { return NOT_BUILT("calls a script's function"); }
} // namespace Game
