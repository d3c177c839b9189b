#pragma once
#include "engine/reflect/Type.h"
#include <string_view>
#include <vector>

namespace Game {
// The host of the game's scripts.
class Lua {
  public:
    // Calls a script's function by its dotted path. A missing function, or an error in it, is logged and gives 0.
    static void Call(std::string_view path, const std::vector<Engine::Value>& arguments = {});
    static int CallInt(std::string_view path, const std::vector<Engine::Value>& arguments);
};
} // namespace Game
