#pragma once
#include "engine/Object.h"
#include "engine/math/Vec.h"
#include <optional>

class SchoolPlayerController;

namespace Engine {
class SceneObject;
}

namespace Game {
// Picks the short moves by which a girl without a player circles her target while she attacks it.
class Sidestep {
  public:
    static constexpr float UsualSafeDistance = 3.5f; // metres

    // Call it in each physics step of an attack. A few times a second it returns a free place to step to: roughly
    // towards the target, or away from one that is nearer than the safe distance.
    std::optional<Engine::Vec3> Try(const SchoolPlayerController& girl, const Engine::Ref<Engine::SceneObject>& target,
                                    float squaredSafeDistance = UsualSafeDistance * UsualSafeDistance);

  private:
    float avoidElapseTime = 0; // seconds since the last try
    int notAvoidMoveCount = 0; // tries that were blocked
};
} // namespace Game
