#pragma once
#include "engine/scene/SceneObject.h"
#include <vector>

namespace Online {
// What a level does differently when it starts as a battle royale.
class BattleRoyale {
  public:
    // Draws from the big world's birth points, using each once before any is used again.
    static std::vector<Engine::Ref<Engine::SceneObject>> DrawBirthPoints(std::size_t count);
    // Writes the local time, as "month_day_hh_mm_ss", into the record of each squad's leader.
    static void RecordStartTime();
};
} // namespace Online
