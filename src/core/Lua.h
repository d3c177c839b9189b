#pragma once
#include "engine/reflect/Value.h"
#include <span>
#include <string_view>

namespace Game {
// The host of the game's scripts.
class Lua {
  public:
    // Calls a global function of the scripts by its dotted path: Lua::Call("UI.Call", "UI_Login", "ClearAuthInfo").
    template <class... A>
    static void Call(std::string_view path, const A&... arguments) {
        const Engine::Value values[sizeof...(A) + 1] = {Engine::Value(arguments)...};
        CallWith(path, {values, sizeof...(A)});
    }
    static void CallWith(std::string_view path, std::span<const Engine::Value> arguments);
};
} // namespace Game
