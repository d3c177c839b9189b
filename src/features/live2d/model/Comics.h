#pragma once
#include <optional>
#include <string>

namespace Game {
// What the models ask the comic player. That lies above them, so it sets these functions when the program loads.
struct Comics {
    static inline bool (*isPlaying)() = nullptr;
    // Returns the name by which the present comic chooses animators; nullopt without a comic player.
    static inline std::optional<std::string> (*controllerName)() = nullptr;
    static inline bool (*isAutoPlaying)() = nullptr; // it turns the pages by itself

    static bool IsPlaying() { return isPlaying && isPlaying(); }

    static bool IsAutoPlaying() { return isAutoPlaying && isAutoPlaying(); }
};
} // namespace Game
