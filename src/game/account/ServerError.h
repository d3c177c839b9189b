#pragma once
#include "game/config/settings/Localization.h"

namespace Game {
// Returns what the player reads of a return code of the game server.
inline std::string ServerErrorText(int code) { return Localization::Get("ui.Error." + std::to_string(code)); }
} // namespace Game
