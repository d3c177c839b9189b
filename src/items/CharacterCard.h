/*
 * The shared pointers need only the declared names, so users of TemplateInfo's members must
 * include their definitions.
 */
#pragma once
#include <memory>

namespace Game {
struct CharacterCardItemBaseInfo;
struct WeaponItemBaseInfo;

class CharacterCard {
  public:
    std::shared_ptr<CharacterCardItemBaseInfo> TemplateInfo;
};

class WeaponItem {
  public:
    std::shared_ptr<WeaponItemBaseInfo> TemplateInfo;
};
} // namespace Game
