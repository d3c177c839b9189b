#pragma once
#include "engine/scene/SceneObject.h"
#include <unordered_map>

namespace Online {
// Shows developers where the room server has the units: an online client draws a cube for each one that is reported.
class FightDebug {
  public:
    struct Data {
        Engine::Ref<Engine::SceneObject> obj;
        int updateFrame = 0; // the level's step at the last report
    };

    // Returns the marker of a live unit, which is made on first use.
    static Data& FindByIndex(std::uint16_t unitIndex);
    // Destroys all markers.
    static void End();

    static inline bool isOpen = false; // the room server reports the positions in every step

    DESCRIBE(FightDebug, (), isOpen, End)

  private:
    static inline Engine::Ref<Engine::SceneObject> pRoot;
    static std::unordered_map<std::uint16_t, Data> posDic;
};
} // namespace Online
