#pragma once
#include "engine/scene/SceneObject.h"
#include <string>

namespace Game::NCafeIC {
// A coin on its way to the gold counter, along a curve. Its object has the children "e_cafe_moneyadd", the effect of
// its arrival, and "animation_TextAdd", from which the label with the amount is made.
class CoinFly : public Engine::Component {
  public:
    using Node = Engine::Ref<Engine::SceneObject>;

    Engine::Vec3 Pa;             // start
    Engine::Vec3 Pb;             // control point of the curve
    Engine::Vec3 Pc;             // end
    float Offset = 0;            // how far the control point may stray
    bool isNeedDisperse = false; // it first jumps aside
    float disperseTime = 0.3f;   // seconds
    float waitTime = 0;          // seconds after that
    float totaltime = 1;         // seconds of the curve
    int money = 0;
    std::string EndCall; // a function of the scripts

    bool IsFromExchange() const { return isFromExchange; }

    // Puts a purchase's coin in front of the screens, and a customer's among them.
    void SetIsFromExchange(bool value);

    void Begin(); // with these values
    void Created() override;
    void Frame() override;
    void Disabled() override;

    DESCRIBE_CLASS(CoinFly, (Engine::Component)) {
        MEMBERS(CoinFly, Pa, Pb, Pc, Offset, isNeedDisperse, disperseTime, waitTime, totaltime, money, EndCall)
        d.Property("IsFromExchange", &CoinFly::IsFromExchange, &CoinFly::SetIsFromExchange);
    }

  private:
    void DrawControlPoint();
    void Disperse();
    void ShowAmount();
    void Arrive();
    void HandOver(); // its money

    bool isFromExchange = false;
    bool isFlying = false;
    float time = 0;
    std::uint32_t labelTimer = 0;
    Node label; // while it shows
};
} // namespace Game::NCafeIC
