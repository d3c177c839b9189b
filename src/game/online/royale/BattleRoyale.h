#pragma once
#include "engine/scene/SceneObject.h"
#include <vector>

namespace Online {
// What a level does differently when it starts and ends as a battle royale.
class BattleRoyale {
  public:
    static constexpr std::string_view MusicGroup = "Bgm_Fight_012_Interactive"; // of its switches and states

    // Draws so many different birth points, or as many as the map has.
    static std::vector<Engine::Ref<Engine::SceneObject>> DrawBirthPoints(std::size_t count);
    // Writes the local time, as "month_day_hh_mm_ss", into the record of each squad's leader.
    static void RecordStartTime();
    // Forgets the map's loot and world objects.
    static void End();
};
} // namespace Online
