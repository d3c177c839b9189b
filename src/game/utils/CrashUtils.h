#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <string>

namespace Game {
// What crash reports tell of the game's state.
class CrashUtils {
  public:
    static void SetFaultwatchContext(const std::string& context); // the start-up step, or the asset being loaded
    static void SetFaultwatchScene(const std::string& scene);
    static void SetDownloadState(const std::string& state);
    static void SetRoleId(std::uint64_t id);

    DESCRIBE(CrashUtils, (), SetFaultwatchContext, SetFaultwatchScene, SetDownloadState, SetRoleId)
};
} // namespace Game
