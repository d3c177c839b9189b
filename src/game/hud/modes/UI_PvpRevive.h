#pragma once
#include "engine/scene/Component.h"

namespace Engine {
class UiText;
}

namespace Game {
// The panel that a player sees while her squad is down.
class UI_PvpRevive : public Engine::Component {
  public:
    static inline Engine::Ref<UI_PvpRevive> Ins;

    // Shows a word of encouragement on the live panel, whatever the time.
    static void SetTime(float time);

    void Created() override;
    void Destroyed() override;

    DESCRIBE(UI_PvpRevive, (Engine::Component), Ins, SetTime)

  private:
    Engine::Ref<Engine::UiText> txtTime;
};
} // namespace Game
