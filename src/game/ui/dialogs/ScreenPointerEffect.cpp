/*
 * Shows pooled particle effects under the fingers and gives them back once they have played out.
 * Initialize switches on a panel of the message layer, Created builds one pool per effect, and
 * Frame keeps a record per finger. Lifting a finger empties its record at once and leaves the
 * effects to timers, so the next touch can start while the old effects still fade.
 */
#include "game/ui/dialogs/ScreenPointerEffect.h"
#include "core/events/Timer.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/UiRect.h"
#include "game/assets/Pool.h"
#include "game/maps/Map.h"
#include "game/ui/dialogs/Loading.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/layout/UIDepth.h"

REGISTER(Game::ScreenPointerEffect)

using namespace Engine;

namespace Game {
constexpr int EffectSortingOrder = 10000;
constexpr float BurstSeconds = 1.25f; // after the finger went down
constexpr float TrailSeconds = 0.5f;  // after the finger was lifted

// An absent effect is normal, since a plain tap has no trail; it needs no timer.
static void FreeLater(const Ref<Pool>& pool, const Ref<SceneObject>& effect, float seconds) {
    if (!effect) return;

    // The tap may well start a map load, which the message layer can outlive.
    const Timer::Proc free(pool, [pool, effect] { pool->Free(effect); });
    Timer::Add(seconds, free, /*bUseRealtime=*/false, /*dontDestroyOnLoad=*/true);
}

void ScreenPointerEffect::Initialize() {
    if (!ins && MessageBox::ins) Panels::Show(MessageBox::ins->Object()->Child("PanelScreenEffect"), true);
}

void ScreenPointerEffect::Created() {
    ins = this;
    poolDown = CreatePool("screen_pointer_eff", tplDown, "Particle/other/G4_UI/other/e_ui_cp01.prefab");
    poolDrag = CreatePool("screen_drag_eff", tplDrag, "Particle/other/G4_UI/other/e_ui_cp02.prefab");
}

// The effect, its transform and its sorting order must be set on the holder before the pool is
// created, because the holder serves as the pool's prefab. If the effect can't be instantiated,
// the pool is still made, from a holder without it.
Ref<Pool> ScreenPointerEffect::CreatePool(const std::string& name, const Ref<SceneObject>& holder,
                                          std::string_view path) {
    if (const Ref<SceneObject> effect = Panels::Instantiate(path, holder)) {
        effect->SetLocalPosition({});
        effect->SetLocalScale(Vec3::One);
    }
    holder->Add<UIDepth>()->SetOrder(EffectSortingOrder, /*ui=*/false, /*overrides=*/true);

    const Ref<Pool> pool = Pool::Create(name, holder);
    pool->Object()->SetParent(Object(), Keep::Local);
    return pool;
}

void ScreenPointerEffect::ShowEff(Vec2 screenPos) {
    if (!ins) return;
    // A temporary record is enough: freeing it right away starts the timer with the full 1.25
    // seconds, and no trail exists.
    TouchInfo click;
    ins->ShowBurst(click, screenPos);
    ins->Free(click);
}

void ScreenPointerEffect::Frame() {
    if (Input::Touches().empty()) return;
    const bool isQuiet = Map::isFight() || Loading::IsOpen();

    for (const Touch& touch : Input::Touches()) {
        TouchInfo& info = lstTouch[touch.finger];
        // Comes before the quiet check, so that a finger lifted after a fight or a loading screen
        // has begun still gives back its effects.
        if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled) Free(info);
        if (isQuiet) continue;

        if (touch.phase == TouchPhase::Began) ShowBurst(info, touch.position);
        if (touch.phase == TouchPhase::Moved) {
            // The trail is spawned at the first movement rather than at the press. A finger that
            // went down in a quiet time can thus get a trail without a burst.
            if (!info.dragEff) info.dragEff = poolDrag->Spawn();
            Place(info.dragEff, touch.position);
        }
    }
}

void ScreenPointerEffect::ShowBurst(TouchInfo& info, Vec2 screenPos) {
    if (!info.pointerEff) info.pointerEff = poolDown->Spawn();
    info.startTime = Time::Now();
    Place(info.pointerEff, screenPos);
}

void ScreenPointerEffect::Place(const Ref<SceneObject>& effect, Vec2 screenPos) const {
    effect->GetOrAdd<UiRect>()->SetAnchoredPosition(Panels::LocalPoint(Object(), screenPos));
}

// Both references are emptied before their timers run, so nothing is freed twice. The burst's time
// counts from the press: down at 10.0 and lifted at 10.5 leaves 10.0 + 1.25 - 10.5 = 0.75 seconds.
// The trail's time counts from the lift.
void ScreenPointerEffect::Free(TouchInfo& info) {
    FreeLater(poolDrag, std::exchange(info.dragEff, nullptr), TrailSeconds);
    FreeLater(poolDown, std::exchange(info.pointerEff, nullptr), info.startTime + BurstSeconds - Time::Now());
}
} // namespace Game
