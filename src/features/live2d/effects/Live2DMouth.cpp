/*
 * Lets motions steer the mouth and the physics of a model, and sets up the parameters that swing
 * by themselves. The first two classes take the motion in BeginPlay, compare its spans with the
 * time in NotifyPlayTime and put the model back to normal in EndPlay. The third works once, when
 * it starts, and needs the model's body by then.
 */
#include "features/live2d/effects/Live2DMouth.h"
#include "engine/live2d/Live2DControllers.h"
#include "engine/reflect/Register.h"
#include "features/live2d/ScrollTexture.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/views/Live2DCardViewer.h"
#include <algorithm>

using namespace Engine;

REGISTER(Game::Live2DMouth, Game::Live2DIgnorePhysic, Game::Live2DHarmonic)

namespace Game {
void Live2DMouth::BeginPlay(const std::optional<Live2D::NextMotionCfg>& next) {
    cfg = next ? next->motion : nullptr;
    const auto model = cfg ? Object()->Get<Live2DModel>() : nullptr;
    if (!model) return;
    model->isCustomMouth = false;

    const auto facade = model->Interface.lock();
    const auto card = facade ? facade->live2dCard : nullptr;
    const auto background = card ? card->Object()->Get<ScrollTexture>() : nullptr;
    // Only a card whose background has no scrolls of its own gets this. Each motion sets it anew,
    // so one whose name doesn't end in a capital R stops the rolling.
    if (background && background->scrolls.empty()) facade->SetRolling(cfg->motion.ends_with('R'));
}

void Live2DMouth::NotifyPlayTime(float time) {
    const auto model = Object()->Get<Live2DModel>();
    if (!model) return;
    // This goes before the spans of the motion: while it holds, they aren't looked at.
    if (model->IsDisableAutoMouth()) {
        model->isCustomMouth = true;
        return;
    }
    if (!cfg || cfg->customMouth.empty()) return;
    // Both ends belong to a span: {0.2, 0.5} still counts at 0.5. One with fewer than two values
    // is passed over.
    model->isCustomMouth = std::ranges::any_of(
        cfg->customMouth, [&](const auto& span) { return span.size() >= 2 && span[0] <= time && time <= span[1]; });
}

void Live2DMouth::EndPlay() {
    if (const auto model = Object()->Get<Live2DModel>()) model->isCustomMouth = false;
}

void Live2DIgnorePhysic::BeginPlay(const std::optional<Live2D::NextMotionCfg>& next) {
    cfg = next ? next->motion : nullptr;
    if (const auto model = cfg ? Object()->Get<Live2DModel>() : nullptr) model->ignorePhysic = false;
}

void Live2DIgnorePhysic::NotifyPlayTime(float time) {
    const auto model = Object()->Get<Live2DModel>();
    if (!cfg || cfg->ignorePhysic.empty() || !model || !model->physicController) return;
    const auto& span = cfg->ignorePhysic;
    // There is just one span here, and Share brings its ends to the scale of the time before they
    // are compared. An incomplete span leaves the physics on.
    const bool isOff = span.size() >= 2 && cfg->Share(span[0]) <= time && time <= cfg->Share(span[1]);
    model->physicController->SetEnabled(!isOff);
    model->ignorePhysic = isOff;
}

void Live2DIgnorePhysic::EndPlay() {
    const auto model = Object()->Get<Live2DModel>();
    // Without this, a motion that ends inside its span would leave the physics off.
    if (!model || !model->physicController) return;
    model->physicController->SetEnabled(true);
    model->ignorePhysic = false;
}

void Live2DHarmonic::Started() {
    const auto model = Object()->Get<Live2DModel>();
    if (!model || !model->body) return;

    bool isAny = false;
    for (const auto& row : Live2DConfig::GetHarmonics()) {
        if (row->GirlId != model->girl || row->SuitId != model->suit) continue;
        const auto parameter = model->body->Parameter(row->Param);
        // A row whose parameter this body lacks is skipped, and the others still swing.
        if (!parameter) continue;
        const auto swing = parameter->Object()->Add<Live2DHarmonicParameter>();
        swing->direction = static_cast<Live2DDirection>(row->Direction);
        swing->origin = row->NormalizedOrigin;
        swing->range = row->NormalizedRange;
        swing->duration = row->Duration;
        isAny = true;
    }
    // A model without a swinging parameter gets no controller.
    if (!isAny) return;
    model->harmonicController = Object()->GetOrAdd<Live2DHarmonicController>();
    model->harmonicController->blend = Live2DMix::Override;
    model->harmonicController->timeScales = {1};
}
} // namespace Game
