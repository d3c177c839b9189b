/*
 * Shows and hides the effects of a motion as its time runs. BeginPlay lists them as not yet shown,
 * NotifyPlayTime passes on just the changes of that state, and EndPlay hides those with an end
 * above 0.
 */
#include "features/live2d/effects/Live2DEffect.h"
#include "engine/reflect/Register.h"
#include "features/live2d/effects/UILive2DEffect.h"
#include "features/live2d/model/Live2DModel.h"

REGISTER(Game::Live2DEffect)

namespace Game {
void Live2DEffect::BeginPlay(const std::optional<Live2D::NextMotionCfg>& next) {
    const bool has = next && next->motion && !next->motion->lstEffs.empty();
    cfg = has ? next->motion : nullptr;
    if (!cfg) return;
    lst.clear();
    for (const auto& effect : cfg->lstEffs) lst.push_back({effect});
}

void Live2DEffect::NotifyPlayTime(float time) {
    if (!cfg) return;
    const auto model = Object()->Get<Live2DModel>();
    for (Info& info : lst) {
        const bool isEndless = info.effect->EndTime < 0;
        // With an end below 0, an effect that has begun stays on even if the time falls back
        // before BeginTime.
        const bool isOn = isEndless ? info.enabled || time >= info.effect->BeginTime : info.effect->Holds(time);
        if (std::exchange(info.enabled, isOn) == isOn) continue;
        if (isOn)
            UILive2DEffect::Show(model, info.effect, "", /*destroy=*/false);
        else
            UILive2DEffect::Hide(model, info.effect);
    }
    // Comes after the loop, so a row that is in both lists ends up hidden.
    for (const auto& closed : cfg->lstCloseEffs) UILive2DEffect::Hide(model, closed);
}

void Live2DEffect::EndPlay() {
    const auto model = Object()->Get<Live2DModel>();
    for (const Info& info : lst)
        if (info.effect->EndTime > 0) UILive2DEffect::Hide(model, info.effect);
}

void Live2DEffect::Disabled() { UILive2DEffect::Hide(Object()->Get<Live2DModel>()); }
} // namespace Game
