#pragma once
#include <memory>

namespace Game {
class CharacterCard;
class WeaponItem;

// One girl that a player brings into a fight.
class PlayerFightingData {
  public:
    std::shared_ptr<CharacterCard> mainCard;
    std::shared_ptr<WeaponItem> Weapon;
};
} // namespace Game
