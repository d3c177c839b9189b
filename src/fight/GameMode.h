#pragma once
#include "engine/scene/SceneObject.h"

namespace Game {
// The flow of a level.
class GameMode : public Engine::Component {
  public:
    static inline Engine::Ref<GameMode> instance;
    static inline bool IsEnd = false;        // the level is over
    static inline bool canAutoFight = false; // in the running level

    static bool CanAutoFight() { return canAutoFight; }

    static void BeginDestructibleLogic(const Engine::Ref<Engine::SceneObject>& player);

    DESCRIBE_CLASS(GameMode, (Engine::Component)) {}
};

// What defeated monsters drop.
class DropOthers {
  public:
    static void ResetStaticDropMo(int count); // monsters of the level that drop items
    static void preLoadEffect();
};

class SingleFighting {
  public:
    static inline int Level1_0 = 999; // the first level's map

    static bool IsNewHandLevel(int id) { return id == 999 || id == 1999 || id == 2002; } // those that teach the game
};
} // namespace Game
