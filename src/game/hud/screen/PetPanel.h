#pragma once
#include "game/hud/screen/BuffIcons.h"
#include <memory>

namespace Game {
class FightHp;
class PlayerFightingData;

// The squad's pet on the fight screen: portrait, name, hit points and buffs. Once it has died, it stays so.
class PetPanel {
  public:
    PetPanel(const Engine::Ref<Engine::SceneObject>& root, std::shared_ptr<PlayerFightingData> pet);

    // Follows the pet. The screen calls it in every frame.
    void UpdateState();
    void HaveBuffState(const std::string& iconPath, int skillId, int super, const DamageCompent* dmg);
    void RemoveBuff(int skillId);

  private:
    void ShowDead();
    void ShowHitPoints(int current, int maximum);

    std::shared_ptr<PlayerFightingData> player;
    Engine::Ref<Engine::SceneObject> Dead;
    Engine::Ref<FightHp> hpEff;
    Engine::Ref<Engine::UiText> HpTxt;
    BuffIcons buffs;

    int lastCurHp = 0;
    int lastMaxHp = 0; // 0 before the first update
    bool isDie = false;
};
} // namespace Game
