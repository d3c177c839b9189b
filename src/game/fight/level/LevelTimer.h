#pragma once
#include "engine/routine/Callback.h"
#include <cstdint>

namespace Game {
// Delayed and repeated calls on the level's clock, GameMode::GameTime. They come from the level's physics step, the
// latest added first, and end with the level. Times are in seconds; ids are never reused, and 0 means no timer.
class LevelTimer {
  public:
    using Proc = Engine::Callback<void()>;

    // Calls once. Without a delay the call comes at once, and there is no timer.
    static std::uint32_t Add(float delay, const Proc& proc);
    // Calls after the delay, in the next step at the earliest, and then every `loop` seconds if that is above 0.
    static std::uint32_t Add(float delay, float loop, const Proc& proc);
    static void Delete(std::uint32_t id);
    static void ClearAll();
    // Fires the timers that are due, each at most once.
    static void OnFixedUpdate();

    DESCRIBE_CLASS(LevelTimer, ()) {
        d.Member("Add", Engine::Overload<std::uint32_t(float, const Proc&)>(&LevelTimer::Add));
        d.Member("Add", Engine::Overload<std::uint32_t(float, float, const Proc&)>(&LevelTimer::Add));
        MEMBERS(LevelTimer, Delete, ClearAll)
    }
};
} // namespace Game
