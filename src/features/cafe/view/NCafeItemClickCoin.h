#pragma once
#include "features/cafe/view/NCafeItemClick.h"

namespace Game::NCafeIC {
// A coin that waits, and then flies to the gold counter. A tap collects all coins of its payment.
class NCafeItemClickCoin : public NCafeItemClick {
  public:
    using Node = Engine::Ref<Engine::SceneObject>;

    std::uint32_t identify = 0;  // the same for all coins of a payment
    int Money = 0;               // what it is worth
    bool IsFromExchange = false; // of a purchase, not of a customer
    Node dest;                   // the counter; it is looked up without one

    // What a purchase sets: the flying coin's pool, its prefab and layer, and scripts' functions for both ends.
    std::string otherKey;
    std::string otherflyPath;
    bool setLayout = false;
    int _layout = -1;
    std::string StartCall;
    std::string EndCall;

    // Collects itself after `basetime` seconds, and flies `offsettime` seconds later.
    void SetTime(float basetime, float offsettime);
    void prepareFly();
    void OnClick() override;

    void Frame() override;
    void Disabled() override;

    DESCRIBE(NCafeItemClickCoin, (NCafeItemClick), identify, Money, IsFromExchange, dest, otherKey, otherflyPath,
             setLayout, _layout, StartCall, EndCall, SetTime, prepareFly, CoinFly, FinallyEnd)

  private:
    static Node FindCounter();
    void CoinFly();
    void FinallyEnd(); // gives it back to its pool
    void HandOver();   // its money, unless that is done

    float offsetTime = 0;
    bool isStart = false; // it is being collected
    bool isPaid = true;   // its money is handed over, or flies
    std::uint32_t timerHandler = 0;
};
} // namespace Game::NCafeIC
