#pragma once
#include "engine/scene/Component.h"

namespace Game {
// Rebuilds a tree of nested layouts, with one more pass at the end of a frame for each level of nesting.
class RebuildLayout : public Engine::Component {
  public:
    // Runs the first pass at once. Logs an error if the object has no rectangle.
    static void Begin(const Engine::Ref<Engine::SceneObject>& obj);

  private:
    Engine::Routine Process();
    // Rebuilds every layout at and below `object`. Returns `depth` plus the deepest nesting found.
    static int Foreach(const Engine::SceneObject& object, int depth);

    DESCRIBE(RebuildLayout, (Engine::Component), Begin)
};
} // namespace Game
