#pragma once
#include "engine/reflect/Describe.h"
#include <memory>

namespace Game {
// The tables of the rhythm mini-game.
class GMusicLoader {
  public:
    void Destroy(); // forgets them
    DESCRIBE(GMusicLoader, (), Destroy)
};

// The rhythm mini-game.
class GMiniMusicMgr {
  public:
    std::shared_ptr<GMusicLoader> loader; // none until it loads its tables
    void OnDestroy();                     // ends its scene
    DESCRIBE(GMiniMusicMgr, (), loader, OnDestroy)
};
} // namespace Game
