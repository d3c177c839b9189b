#pragma once
#include "engine/Object.h"
#include <memory>

class SchoolPlayerController;

namespace Game {
class CharacterCard;
class WeaponItem;

// One girl that a player brings into a fight.
class PlayerFightingData {
  public:
    int GirlID = 0;
    Engine::Ref<SchoolPlayerController> controller; // may be gone
    std::shared_ptr<CharacterCard> mainCard;
    std::shared_ptr<WeaponItem> Weapon;
};
} // namespace Game
