#pragma once
#include "engine/scene/SceneObject.h"
#include <memory>
#include <vector>

namespace Engine {
class Button;
class Image;
class UiText;
} // namespace Engine

namespace Game {
class WeaponItem;

// The ammunition gauge of the battle-royale screen.
class WeaponHp {
  public:
    static constexpr int weaponMax = 100; // bullets of a full gauge

    explicit WeaponHp(const Engine::Ref<Engine::SceneObject>& root);

    // Returns the bullets left in the local player's weapon.
    int bulletNum() const;

    void UpdateBulletNumber() const { Show(bulletNum()); }

    void Show(int bullets) const;

  private:
    Engine::Ref<Engine::Image> weaponHp;
    Engine::Ref<Engine::UiText> weaponNum;
};
} // namespace Game

// The button of the battle-royale screen that takes the next weapon, and the icons of those that are carried.
class WeaponSwap : public Engine::Component {
  public:
    // Shows the weapons of the local player.
    void UpdateWeaponInfo();

    // Shows weapons, starting with the one in hand.
    void Show(const std::vector<std::shared_ptr<Game::WeaponItem>>& weapons, std::size_t inHand) const;

    void ClickChangeWeapon();

    void Created() override;
    void Started() override;

    // Set on the prefab.
    Engine::Ref<Engine::Button> btn;
    Engine::Ref<Engine::Image> Pressed;
    std::vector<Engine::Ref<Engine::Image>> weaponIcons;

    DESCRIBE(WeaponSwap, (Engine::Component), UpdateWeaponInfo, ClickChangeWeapon, btn, Pressed, weaponIcons)

  private:
    int weaponSwapCD = 0; // seconds
    bool canSwapWeapon = true;
};
