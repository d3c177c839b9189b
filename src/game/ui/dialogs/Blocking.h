#pragma once
#include "engine/scene/Component.h"

namespace Engine {
class Button;
}

namespace Game {
// Swallows all touches while the client waits for the game server. It is invisible for a second, then dims the screen.
// Its object is made from "UI/UI_Blocking.prefab".
class Blocking : public Engine::Component {
  public:
    Engine::Ref<Engine::Button> mask; // dims the screen; a tap on it says that the game is waiting

    // Blocks for `time` seconds of real time. Does nothing below the reconnect box or in a running offline fight.
    static void Show(float time, bool bForceHideMask = false);
    static void Hide();

    // While a reconnection is under way, the overlay stays up with its mask. Without an overlay this is always false.
    static bool IsReconn();
    static void SetIsReconn(bool value);

    void Started() override;
    void Frame() override;

  private:
    void ShowMask(bool show);

    static inline Engine::Ref<Blocking> ins;
    bool isReconn = false;
    bool bForceHideMask = false;
    float showTime = 0;      // seconds of game time since Show
    float nextCloseTime = 0; // real time

    DESCRIBE_CLASS(Blocking, (Engine::Component)) {
        MEMBERS(Blocking, mask, Hide)
        d.Member("Show", &Blocking::Show, Engine::Defaults(false));
        d.Property("IsReconn", &Blocking::IsReconn, &Blocking::SetIsReconn);
    }
};
} // namespace Game
