#pragma once
#include "engine/scene/SceneObject.h"
#include <unordered_map>
#include <vector>

namespace Engine {
class StateMachine;
}

namespace Game {
// Parks pooled monsters and other animated objects instead of switching them off: they wait at the level's birth place
// on a layer that rays ignore, with everything switched off that would act.
class LevelGameObjectSave {
  public:
    // Parks or restores the object. Returns false if the caller must switch it off or on itself.
    bool SetGameObjectActive(const Engine::Ref<Engine::SceneObject>& object, bool IsActive);

  private:
    // What parking has changed. It is kept for the object's next parking, which then allocates nothing.
    struct StateInfo {
        bool isParked = false;
        std::vector<std::pair<Engine::Ref<Engine::SceneObject>, int>> preLayer;
        std::vector<Engine::Ref<Engine::Component>> switchedOff;
        std::vector<Engine::Ref<Engine::StateMachine>> machines; // that were enabled
    };

    static void Park(Engine::SceneObject& object, StateInfo& state);
    static void Restore(StateInfo& state);

    std::unordered_map<int, StateInfo> ObjState; // by the object's instance id
};
} // namespace Game
