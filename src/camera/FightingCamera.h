#pragma once
#include "engine/scene/SceneObject.h"

namespace Game {
class FightingCamera {
  public:
    static inline Engine::Ref<Engine::SceneObject> playerTrans; // whom it follows
};
} // namespace Game
