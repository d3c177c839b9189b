#pragma once
#include "core/SimpleDictionary.h"
#include "engine/reflect/Describe.h"
#include <optional>
#include <string>

namespace Game {
// The tokens by which the attribution SDK knows the game's events.
class AdjustConfig {
  public:
    static inline std::string configPath = "AdjustConfig";
    static inline bool isResource = true; // the table is built into the app

    // Reads the table anew. Of two rows with one key the first stays.
    static void LoadConfig();
    // Returns "eventName+field", or the name alone for a blank field.
    static std::string GetKey(const std::string& eventName, const std::string& field);
    static std::optional<std::string> GetEventToken(const std::string& eventName, const std::string& field);

    DESCRIBE(AdjustConfig, (), LoadConfig, GetKey, GetEventToken)

  private:
    static inline std::optional<SimpleDictionary<std::string, std::string>> dicConfig;
};
} // namespace Game
