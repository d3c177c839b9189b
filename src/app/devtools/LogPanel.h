#pragma once
#include "engine/NotBuilt.h"

namespace Game {
// Shows the log on the device.
class LogPanel {
  public:
    static void OnLogCallback(std::string_view content, std::string_view trace, Engine::Log::Kind type) {
        NOT_BUILT("lists an entry of the log");
    }
};
} // namespace Game
