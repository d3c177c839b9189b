/*
 * Runs a coin from its waiting time to its flight towards the coin counter, and sees that its
 * money is handed over once. SetTime starts the wait; its timer or a tap leads to prepareFly, and
 * after a second delay OnClick either starts a flight or ends the coin without one. isPaid tells
 * who answers for the money: once a flight has taken it, Disabled no longer hands it over.
 */
#include "features/cafe/view/NCafeItemClickCoin.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/CoinFly.h"
#include "features/cafe/view/NCafeCameraController.h"
#include "game/assets/Assets.h"
#include "game/assets/Pool.h"
#include "game/maps/Map.h"
#include "game/ui/CanvasCamera.h"

using namespace Engine;

namespace Game::NCafeIC {
REGISTER(NCafeItemClickCoin)

namespace {
constexpr float FlightSeconds = 0.7f;
constexpr float PurchaseDepth = 10; // z of a purchase's coins

// The pool is looked up by the object's name; an object without one is destroyed.
void GiveBack(const Ref<SceneObject>& object) {
    if (const auto pool = Pool::Get(object->Name()))
        pool->Free(object);
    else
        Scene::Destroy(object);
}
} // namespace

void NCafeItemClickCoin::SetTime(float basetime, float offsettime) {
    Timer::Delete(timerHandler);
    offsetTime = offsettime;
    isStart = false;
    isPaid = false;
    timerHandler = Timer::Add(basetime, {this, &NCafeItemClickCoin::prepareFly});
}

void NCafeItemClickCoin::prepareFly() {
    // The timer and a tap both lead here and the first wins; otherwise more taps would keep
    // restarting the delay.
    if (std::exchange(isStart, true)) return;
    Timer::Delete(timerHandler);
    timerHandler = Timer::Add(offsetTime, {this, &NCafeItemClickCoin::OnClick});
}

void NCafeItemClickCoin::Frame() {
    if (!Input::PointerDown()) return;
    const Node touched = NCafeManager::Utils->ClickNamesIsContainx(Object()->Name());
    const auto coin = touched ? touched->Get<NCafeItemClickCoin>() : Ref<NCafeItemClickCoin>();
    if (coin && coin->identify == identify) prepareFly(); // each coin of the payment finds that out by itself
}

// Whatever ends a coin, its money isn't lost.
void NCafeItemClickCoin::Disabled() {
    // A pending timer must not call a coin that has been disabled.
    Timer::Delete(std::exchange(timerHandler, 0));
    HandOver();
}

void NCafeItemClickCoin::HandOver() {
    if (!std::exchange(isPaid, true)) Lua::Call("CoffeeCommon.MinusCacheGold", Money);
}

NCafeItemClickCoin::Node NCafeItemClickCoin::FindCounter() {
    const Node screen = Scene::Find("UI_Player");
    if (!screen) return {};
    return screen->Child(Map::isMain() ? "Panel/Resource/Resource/Coin/Icon" : "Panel/Cafe/Resource/Coin/Icon");
}

void NCafeItemClickCoin::OnClick() {
    Timer::Delete(std::exchange(timerHandler, 0));
    if (!dest) dest = FindCounter();
    // Outside the cafe area an ordinary coin skips its flight, and its money is handed over when
    // it is disabled.
    const bool isSeen = IsFromExchange || NCafeManager::Scene->Area() == NCafeAreaType::Cafe;
    if (isSeen && dest)
        CoinFly();
    else
        FinallyEnd();
}

void NCafeItemClickCoin::FinallyEnd() {
    const Node coin = Object();
    // Guarded, so that a failing script doesn't keep the coin from being given back.
    Log::Guard("CoffeeCommon.ShowReport", [] { Lua::Call("CoffeeCommon.ShowReport"); });
    if (coin) GiveBack(coin);
}

void NCafeItemClickCoin::CoinFly() {
    const Node parent = Object()->Parent();
    Vec3 start = Object()->Position();
    const auto& camera = NCafeManager::Camera->MainCamera;
    // The coin lies in the scene but flies on the canvas, so its position goes through the screen
    // from one camera to the other.
    if (!IsFromExchange && camera && CanvasCamera::Camera())
        start = CanvasCamera::Camera()->ScreenToWorld(camera->WorldToScreen(start));

    const std::string poolName = otherKey.empty() ? "CoffeeCoinFly" : otherKey;
    auto pool = Pool::Get(poolName);
    if (!pool) {
        const auto path = otherflyPath.empty() ? "NCafe/AttachItems/CoffeeCoinFly.prefab" : otherflyPath;
        const auto prefab = Assets::Load<SceneObject>(path, Cache::Unload::Temp10);
        if (prefab) pool = Pool::Create(poolName, Scene::Copy(prefab, {.parent = parent}));
    }
    const Node object = pool ? pool->Spawn(poolName) : Node();
    const auto flight = object ? object->Get<NCafeIC::CoinFly>() : Ref<NCafeIC::CoinFly>();
    if (!flight) {
        if (object) GiveBack(object);
        FinallyEnd();
        return;
    }

    Vec3 end = dest->Position();
    // Start and end share one depth, so the flight doesn't move in z.
    if (IsFromExchange) start.z = end.z = PurchaseDepth;
    object->SetParent(parent, Keep::World);
    flight->SetIsFromExchange(IsFromExchange);
    if (setLayout) object->SetLayerBelow(_layout);
    flight->Pa = start;
    flight->Pc = end;
    flight->totaltime = FlightSeconds;
    flight->isNeedDisperse = !otherKey.empty();
    flight->money = Money;
    flight->EndCall = EndCall;
    flight->Begin();
    // Set before FinallyEnd, as giving the coin back may disable it and the money would then be
    // counted twice, here and by the flight.
    isPaid = true;
    // Copied while the coin is still its own; after FinallyEnd it may be destroyed or back in its
    // pool.
    const std::string startCall = StartCall;
    FinallyEnd();
    if (!startCall.empty()) Lua::Call(startCall);
}
} // namespace Game::NCafeIC
