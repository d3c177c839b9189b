// The coins that customers leave on their table, and those of a purchase.
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "features/cafe/ai/NCafeGuest.h"
#include "features/cafe/scene/NCafeItemEditorMode.h"
#include "features/cafe/view/NCafeItemClickCoin.h"
#include "game/assets/Assets.h"
#include "game/assets/Pool.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game {
namespace {
using Node = Ref<SceneObject>;

// Takes the place of a base time of 0.
constexpr float MinDelay = 0.01f;       // seconds
constexpr float TableDelay = 4.7f;      // until a payment collects itself
constexpr float TableOffset = 0.3f;     // between two coins of a payment
constexpr float PurchaseOffset = 0.03f; // between two coins of a purchase
constexpr float PurchaseDepth = 10;     // z of a purchase's coins
constexpr float TableHeight = 0.08f;    // above the drop point, in metres
constexpr float TableScatter = 0.1f;    // around it
constexpr int MaxCoins = 100;           // of one payment, whatever a script asks for

// Coin templates by CoinType.
constexpr const char* CoinPaths[] = {"NCafe/AttachItems/CoffeeCoin.prefab", "NCafe/AttachItems/CoffeeCoinEx.prefab",
                                     "NCafe/AttachItems/BuyCoin.prefab"};

// Grows by one per burst, so the coins of one burst share a number that tells them from those of
// the others.
std::uint32_t lastBurst = 0;

// The static reference outlives a scene but its object doesn't, so a new parent is made when the
// old one is gone.
Node CoinParent() {
    static Node parent; // ends with its scene
    if (!parent) parent = Scene::New("CoinParent");
    return parent;
}

// The path matters only when no pool of that name exists yet; afterwards the name alone decides
// which coins come. If the template can't be loaded the result is null, and Scatter then makes no
// coins.
Ref<Pool> CoinPool(const std::string& name, const std::string& path) {
    if (const auto pool = Pool::Get(name)) return pool;
    const auto coin = Assets::Load<SceneObject>(path, Cache::Unload::Temp10);
    return coin ? Pool::Create(name, Scene::Copy(coin, {.parent = CoinParent()})) : Ref<Pool>();
}

// GoldSum is the total of the whole burst, not of a coin. The offset is the step in time from one
// coin to the next.
struct Burst {
    Ref<Pool> pool;
    int GoldSum = 0;
    int max = 0; // coins
    Vec3 position;
    float baseTime = 0;
    float offsetTime = 0;
    bool isFromExchange = false;
};

// Puts the coins there, and calls a function with each before its time begins to run.
void Scatter(const Burst& burst, const auto& prepare) {
    const std::uint32_t identify = ++lastBurst;
    if (!burst.pool) return;

    // With a max of 0 or less the loop doesn't run, so the division by max below never meets a
    // zero.
    for (int i = 0; i < burst.max; ++i) {
        const Node object = burst.pool->Spawn(burst.pool->id);
        if (!object) return;
        object->GetOrAdd<NCafeItemEditorMode>();
        object->SetParent(CoinParent(), Keep::Local);
        // The sizes go 0.6, 0.8, 1.0 and so on. The scale is set outright, so a coin from the pool
        // doesn't keep the size of its last use.
        object->SetLocalScale(Vec3(1, 1, 1) * (0.6f + 0.2f * static_cast<float>(i)));

        const Vec2 scatter = Random::InDisc();
        Vec3 position = burst.position + Vec3(scatter.x * TableScatter, TableHeight, scatter.y * TableScatter);
        // Coins of an exchange aren't scattered: they all start at the same x and y, at a fixed
        // depth.
        if (burst.isFromExchange) position = {burst.position.x, burst.position.y, PurchaseDepth};
        object->SetPosition(position);

        const auto coin = object->Get<NCafeIC::NCafeItemClickCoin>();
        if (!coin) continue;
        const int share = burst.GoldSum / burst.max;
        const bool isLast = i == burst.max - 1;
        coin->identify = identify;
        // The last coin takes what the division leaves over, so the shares add up to the sum: 100
        // gold in 3 coins gives 33, 33 and 34.
        coin->Money = isLast ? burst.GoldSum - share * (burst.max - 1) : share;
        coin->IsFromExchange = burst.isFromExchange;
        prepare(*coin);
        // With an offset of 0.3 the coins get 0, 0.3, 0.6 and so on as their second value.
        coin->SetTime(burst.baseTime == 0 ? MinDelay : burst.baseTime, burst.offsetTime * static_cast<float>(i));
    }
}
} // namespace

void NCafeGuest::GenerateCoins(bool isEx) const {
    const Node place = GetSeatDropPoint();
    if (!place) return;
    // The upper bound is left out, so there are 3 or 4 coins.
    const int count = Random::Int(3, 5);
    // Index 0 is the gold. The base and extra amounts are paid as one sum, and the coffee coins
    // and popularity aren't part of it.
    GenerateCoins(isEx, earn_base[0] + earn_ex[0], count, place->Position(), TableDelay, /*isFromExchange=*/false);
}

void NCafeGuest::GenerateCoins(bool isEx, int GoldSum, int max, Vec3 objPosition, float baseTime, bool isFromExchange) {
    const CoinType kind = isEx ? CoinType::CoffeeCoinEx : CoinType::CoffeeCoin;
    // The count is capped before Scatter divides by it, so a smaller number of coins still carries
    // the whole sum.
    const Burst burst{.pool = CoinPool(isEx ? "CoffeeCoinEx" : "CoffeeCoin", CoinPaths[static_cast<int>(kind)]),
                      .GoldSum = GoldSum,
                      .max = std::min(max, MaxCoins),
                      .position = objPosition,
                      .baseTime = baseTime,
                      .offsetTime = TableOffset,
                      .isFromExchange = isFromExchange};
    Scatter(burst, [](NCafeIC::NCafeItemClickCoin&) {});
}

// The first parameter is ignored. The pool goes by coinPath, while its template is always the
// BuyCoin prefab, so each path gets a pool of its own.
void NCafeGuest::BuyCoins(bool, int GoldSum, int max, const Node& startTrans, const Node& destTrans, float baseTime,
                          bool isFromExchange, const std::string& startCall, const std::string& endCall,
                          const std::string& coinPath, int layout) {
    if (!startTrans) return;
    const Burst burst{.pool = CoinPool(coinPath, CoinPaths[static_cast<int>(CoinType::BuyCoin)]),
                      .GoldSum = GoldSum,
                      .max = std::min(max, MaxCoins),
                      .position = startTrans->Position(),
                      .baseTime = baseTime,
                      .offsetTime = PurchaseOffset,
                      .isFromExchange = isFromExchange};
    // The captured references are good enough, since Scatter runs this before it returns and
    // doesn't keep it.
    Scatter(burst, [&](NCafeIC::NCafeItemClickCoin& coin) {
        coin.dest = destTrans;
        coin.otherKey = Text::Replace(coinPath, ".prefab", "");
        coin.otherflyPath = coinPath;
        coin.StartCall = startCall;
        coin.EndCall = endCall;
        // Written in both cases, because a coin from the pool may still have the flag of an
        // earlier purchase.
        coin.setLayout = layout != -1;
        if (coin.setLayout) coin._layout = layout;
    });
}

static void CreateCoin(const std::string& flyCoinPath, const Node& startTrans, int num, const Node& destTrans,
                       int layout) {
    // One coin per full 1500, at most 20: 6000 gives 4 coins of 1500, and 45000 gives 20 coins of
    // 2250. The base time of 0 turns into MinDelay.
    NCafeGuest::BuyCoins(false, num, std::min(num / 1500, 20), startTrans, destTrans, 0, true, "",
                         "GameManager.OnBuyCoinFlyEnd", flyCoinPath, layout);
}

EXTEND_CLASS(Utils) { d.Member("CreateCoin", &CreateCoin); }
} // namespace Game
