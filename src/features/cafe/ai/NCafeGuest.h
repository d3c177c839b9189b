#pragma once
#include "features/cafe/ai/NCafeAiChar.h"

namespace Game {
struct NCafeGuestSeat;

DEFINE_ENUM(CoinType, int, CoffeeCoin, CoffeeCoinEx, BuyCoin)

// A customer. The scripts decide what he does; this tells where he sits, until when he eats, and what he pays.
class NCafeGuest : public NCafeAiChar {
  public:
    using Earnings = std::vector<int>; // gold, coffee coins, popularity

    std::shared_ptr<NCafeGuestSeat> Seat; // null while he queues

    NCafeAIType Type() const override { return NCafeAIType::Guest; }

    void Init() {} // for scripts

    void RefreshGuest(int id, std::uint32_t guid, const std::shared_ptr<NCafeGuestSeat>& seat);
    void DoBizLogic(const std::shared_ptr<NCafeGuestSeat>& seat); // he gets a seat: his queueing is done
    void DoHUDAction();                                           // lets the scripts show something now and then
    void ReturnSeat();

    // Server time at which he has finished. The time that the player spends on decorating doesn't count.
    std::uint64_t EatEndTime() const { return eatEndTime + static_cast<std::uint64_t>(editorTime); }

    void CalcEatCoffeeTime();

    // The points of his seat: the cheapest to reach from the counter, and the first from which the door is in reach.
    // Without one they log an error, and give the origin.
    void RandomSeatTrans(Engine::Vec3& position, Rotation& rotation);
    void RandomLeaveTrans(Engine::Vec3& position, Rotation& rotation);

    Node GetSeatBizPoint() const { return GetSpecialPoint("biz_"); } // where he sits

    Node GetSeatDropPoint() const { return GetSpecialPoint("drop_"); } // where his cup and his coins lie

    Node GetDropTransform() override { return GetSeatDropPoint(); }

    void DiyFinishUpdatePos() override;

    void SetEarn(int gold1, int coffeecoin1, int hot1, int gold2, int coffeecoin2, int hot2);

    const Earnings& GetEarnBase() const { return earn_base; }

    const Earnings& GetEarnEx() const { return earn_ex; }

    // Coins (NCafeGuestCoins.cpp). A burst splits its gold among `max` coins; they collect themselves after
    // `baseTime` seconds, or when one of them is tapped.
    void GenerateCoins(bool isEx) const;
    static void GenerateCoins(bool isEx, int GoldSum, int max, Engine::Vec3 objPosition, float baseTime,
                              bool isFromExchange);
    // Coins that fly to a place of the screen. The calls are names of scripts' functions, or empty. A layout of -1
    // leaves their layer alone.
    static void BuyCoins(bool isEx, int GoldSum, int max, const Node& startTrans, const Node& destTrans, float baseTime,
                         bool isFromExchange, const std::string& startCall, const std::string& endCall,
                         const std::string& coinPath, int layout);

    void OnObjectDestroy() override;
    void Frame() override;

    DESCRIBE_CLASS(NCafeGuest, (NCafeAiChar)); // in the source

  private:
    Node GetSpecialPoint(const std::string& prefix) const;
    std::vector<Node> StandingPoints() const;

    float editorTime = 0;         // seconds
    std::uint64_t eatEndTime = 0; // server time, without that
    std::uint32_t timer = 0;
    Earnings earn_base = {0, 0, 0};
    Earnings earn_ex = {0, 0, 0};
};
} // namespace Game
