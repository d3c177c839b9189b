/*
 * Flies a coin from Pa to Pc along a curve bent by Pb, then reports its money to the scripts. The
 * caller fills in the public values and calls Begin; after that Frame moves the object and watches
 * for arrival. While isFlying is set the money is still owed, and HandOver clears it whether the
 * coin arrives or is disabled first. The label with the amount is an object of its own, taken from
 * a pool that the coins share.
 */
#include "features/cafe/view/CoinFly.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/tween/Tween.h"
#include "game/assets/Pool.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/layout/UIDepth.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game::NCafeIC {
REGISTER(CoinFly)

namespace {
// Layers of the interface.
constexpr int PurchaseLayer = 13;
constexpr int CustomerLayer = 19;

constexpr int PurchaseOrder = 1001; // in front of the screens

constexpr float LabelDelay = 0.1f; // seconds
constexpr float LabelSeconds = 2;
constexpr float EffectSeconds = 1;
constexpr float ArrivalDistance = 0.1f;
constexpr const char* LabelName = "animation_TextAdd";
constexpr const char* EffectName = "e_cafe_moneyadd";

void Show(const Ref<SceneObject>& object, const char* child, bool isShown) {
    if (const auto part = object->Child(child)) part->SetActive(isShown);
}
} // namespace

void CoinFly::Created() {
    Show(Object(), EffectName, false);
    Show(Object(), LabelName, false);
}

void CoinFly::SetIsFromExchange(bool value) {
    // Set this before Begin, which reads it to decide whether a label is due.
    isFromExchange = value;
    Object()->SetLayerBelow(value ? PurchaseLayer : CustomerLayer);
    const auto depth = Object()->GetOrAdd<UIDepth>();
    depth->order = value ? PurchaseOrder : 0;
    depth->isUI = false;
    depth->NeedUpdate = true;
}

void CoinFly::DrawControlPoint() {
    constexpr float MinShare = 0.2f;
    constexpr float MaxShare = 0.8f;
    // With Offset 0 the control point lies on the straight line between Pa and Pc; with Offset 2
    // the random vector is scaled by 10 to 30.
    const float stray = Random::Float(Offset * 5, Offset * 15);
    Pb = Pa + (Pc - Pa) * Random::Float(MinShare, MaxShare) + Random::InSphere() * stray;
}

void CoinFly::Begin() {
    // An object that has flown before still shows its arrival effect, so the children are hidden
    // again.
    Created();
    DrawControlPoint();
    Object()->SetPosition(Pa);
    isFlying = true;
    time = 0;
    if (isNeedDisperse) Disperse();
    if (!isFromExchange && Object()->Name().find("BuyCoinFly") == std::string::npos)
        labelTimer = Timer::Add(LabelDelay, {this, &CoinFly::ShowAmount});
}

// Jumps some pixels aside, on a screen 1280 wide.
void CoinFly::Disperse() {
    const auto& camera = CanvasCamera::Camera();
    if (!camera) return;
    const float angle = static_cast<float>(Random::Int(0, 360));
    // The length grows with the screen: at a width of 1920 the factor is 1.5, which gives 75 to
    // 112.5 pixels.
    const float length = Random::Float(50, 75) * static_cast<float>(Screen::Width()) / 1280;
    const Vec3 shift = Rotation::About(Vec3::Forward, angle) * Vec3(1, 1, 1).Normalized() * length;
    const Vec3 aside = camera->ScreenToWorld(camera->WorldToScreen(Pa) + shift);
    Tween::Move(Object(), aside, disperseTime).OnComplete({this, [this] {
                                                               // The curve has to start where the jump ended. Pb
                                                               // was drawn from the old Pa, so it is drawn anew.
                                                               Pa = Object()->Position();
                                                               DrawControlPoint();
                                                           }});
}

void CoinFly::ShowAmount() {
    labelTimer = 0;
    auto pool = Pool::Get(LabelName);
    if (!pool) {
        // The coin's own child serves as the model just until the pool exists; later labels come
        // from the pool.
        const Node source = Object()->Child(LabelName);
        if (!source) return;
        const Node prefab = Scene::Copy(source, {.parent = Object()->Parent()});
        prefab->SetName(LabelName);
        pool = Pool::Create(LabelName, prefab);
    }

    const Node shown = pool->Spawn(LabelName);
    if (!shown) return;
    // Under the coin's parent the label stays in place while the coin flies on, and can outlast
    // it.
    shown->SetParent(Object()->Parent(), Keep::Local);
    shown->SetLayerBelow(CustomerLayer);
    shown->SetPosition(Pa);
    shown->SetLocalAngles({0, 0, 1});
    if (const auto text = shown->Below<TextMesh>()) text->text = "+ " + std::to_string(money);
    Timer::Add(LabelSeconds, {shown, [shown, pool] {
                                  if (pool) pool->Free(shown);
                              }});
}

void CoinFly::Frame() {
    if (!isFlying) return;
    // The curve waits for the jump: with a disperseTime of 0.3, a waitTime of 0.2 and a totaltime
    // of 1 it runs from 0.5 to 1.5 seconds.
    const float start = isNeedDisperse ? disperseTime + waitTime : 0;
    if (time >= start) Object()->SetPosition(Utils::CalBesselLinePosition((time - start) / totaltime, Pa, Pb, Pc));
    time += Time::Delta();
    if (Distance(Object()->Position(), Pc) <= ArrivalDistance) Arrive();
}

void CoinFly::Arrive() {
    // This clears isFlying, so Frame can't arrive a second time while the effect plays.
    HandOver();
    Show(Object(), EffectName, true);
    Timer::Add(EffectSeconds, {this, [this] {
                                   if (const auto pool = Pool::Get(Object()->Name()))
                                       pool->Free(Object());
                                   else
                                       Scene::Destroy(Object());
                               }});
}

void CoinFly::HandOver() {
    // Arrival and the later disabling both come through here; the exchange lets the first one pay
    // and turns the second away.
    if (!std::exchange(isFlying, false)) return;
    if (!EndCall.empty()) Log::Guard(EndCall, [this] { Lua::Call(EndCall); });
    Log::Guard("CoffeeCommon.MinusCacheGold", [this] { Lua::Call("CoffeeCommon.MinusCacheGold", money); });
}

// A flight that is cut short still pays.
void CoinFly::Disabled() {
    Timer::Delete(std::exchange(labelTimer, 0));
    HandOver();
}
} // namespace Game::NCafeIC
