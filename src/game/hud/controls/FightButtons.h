#pragma once
#include "engine/scene/SceneObject.h"
#include <array>

namespace Game {
// Which buttons of a fight's screen the keys and a gamepad press. Null stands for what the screen doesn't have.
struct FightButtons {
    Engine::Ref<Engine::SceneObject> fire;
    Engine::Ref<Engine::SceneObject> dash;
    std::array<Engine::Ref<Engine::SceneObject>, 3> skills;
};
} // namespace Game
