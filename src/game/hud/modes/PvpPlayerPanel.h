#pragma once
#include "engine/scene/SceneObject.h"
#include <array>
#include <memory>

namespace Engine {
class Image;
class Sprite;
class UiText;
} // namespace Engine

namespace Online {
class RoomPlayer;
}

namespace Game {
class FightHp;

// One team-mate on UI_FightPvp: her name and portrait, her squad's hit points and girls, and how she is playing.
class PvpPlayerPanel {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    // Fills a copy of the screen's panel. Throws if that lacks a part.
    PvpPlayerPanel(const ObjectRef& panel, std::shared_ptr<Online::RoomPlayer> teamMate);

    // Shows the player's present state. Call it in each physics step.
    void Refresh();
    void ShowEmoji(const Engine::Ref<Engine::Sprite>& emoji);

    const std::shared_ptr<Online::RoomPlayer> player;
    const ObjectRef ChatPop; // the bubble of her emoji
    const ObjectRef Select;  // marks her while she is watched

  private:
    // One girl of her squad.
    struct Dot {
        ObjectRef dead;
        ObjectRef img;
    };

    void ShowIdentity(const ObjectRef& panel);
    void BindBar(const ObjectRef& panel);
    void BindDots(const ObjectRef& panel);
    void RefreshBar();
    void UpdateState();

    ObjectRef AutoFight;
    ObjectRef Offline;
    ObjectRef Dead;
    Engine::Ref<Engine::Image> EmojiImg;
    std::array<Dot, 3> Dots;

    Engine::Ref<FightHp> hpEff;
    Engine::Ref<Engine::Image> HpIcon;
    Engine::Ref<Engine::Image> Shield;
    Engine::Ref<Engine::UiText> HpTxt;
    int lastHp = 0;      // the squad's, in the last step
    int shownTotal = -1; // hit points and shield, as HpTxt has them
};
} // namespace Game
