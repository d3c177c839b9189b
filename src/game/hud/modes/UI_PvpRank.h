#pragma once
#include "engine/scene/SceneObject.h"
#include <vector>

namespace Engine {
class UiText;
}

namespace Game {
// Lists each player's share of the damage, in online fights.
class UI_PvpRank : public Engine::Component {
  public:
    void Created() override;
    void Started() override;
    void LateFrame() override;

    DESCRIBE(UI_PvpRank, (Engine::Component))

  private:
    Engine::Ref<Engine::SceneObject> DamageRank;
    Engine::Ref<Engine::SceneObject> rankItem;
    std::vector<Engine::Ref<Engine::UiText>> ranks; // in room order
};
} // namespace Game
