/*
 * Runs a shader's progress on chosen drawables in step with a motion. BeginPlay looks up the
 * drawables and the material of each new row and keeps them by Id, so later motions with that row
 * use them again. It then hands out the materials; NotifyPlayTime sets their progress, and
 * EndAllPlay takes it back to 0. Reload forgets the targets, so that the next motion looks them up
 * afresh.
 */
#include "features/live2d/effects/Live2DShaderEffect.h"
#include "engine/live2d/Live2DRendering.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "features/live2d/model/Live2DModel.h"
#include "game/assets/Assets.h"
#include <algorithm>

using namespace Engine;

REGISTER(Game::Live2DShaderEffect)

namespace Game {
void Live2DShaderEffect::Target::Show(bool isShown) const {
    for (const auto& renderer : renderers)
        if (renderer && renderer->Object()->IsSwitchedOn() != isShown) renderer->Object()->SetActive(isShown);
}

Live2DShaderEffect::Target Live2DShaderEffect::Find(const Live2D::ShaderEffect& row) const {
    Target target;
    const auto model = Object()->Get<Live2DModel>();
    if (!model || !model->body) return target;
    for (const auto& drawable : model->body->Drawables()) {
        // Drawables that are inactive at this moment stay out of the target for as long as it is
        // kept.
        if (!drawable || !drawable->Object()->IsActive()) continue;
        if (std::ranges::count(row.PSDs, drawable->Object()->Name()))
            target.renderers.push_back(drawable->Object()->Get<Live2DRenderer>());
    }
    const auto asset = Assets::Load<Material>("Assets/_Game/" + row.ShaderPath, Assets::Way::Temp10);
    // With a copy for each row, the progress of one doesn't reach others that use the same asset.
    if (asset) target.material = asset->Copy();
    return target;
}

// Calls call(row, target) for each row of the motion whose material is there.
template <class Call>
void Live2DShaderEffect::ForEachTarget(const Call& call) {
    if (!cfg) return;
    for (const auto& row : cfg->lstShaderEffect)
        if (const Target* target = targets.Find(row->Id); target && target->material) call(*row, *target);
}

void Live2DShaderEffect::BeginPlay(const std::optional<Live2D::NextMotionCfg>& next) {
    const bool has = next && next->motion && !next->motion->lstShaderEffect.empty();
    cfg = has ? next->motion : nullptr;
    if (!cfg) return;
    for (const auto& row : cfg->lstShaderEffect)
        if (!row->PSDs.empty() && !targets.contains(row->Id)) targets[row->Id] = Find(*row);
    ForEachTarget([](const auto&, const Target& target) {
        for (const auto& renderer : target.renderers)
            if (renderer) renderer->SetMaterial(target.material);
    });
}

void Live2DShaderEffect::NotifyPlayTime(float time) {
    ForEachTarget([&](const Live2D::ShaderEffect& row, const Target& target) {
        const bool isOn = row.Holds(time);
        const float length = row.EndTime - row.BeginTime;
        // A part from 0.2 to 0.6 has the progress 0.1 / 0.4 = 0.25 at 0.3. A part without length
        // counts as complete, which avoids dividing by zero.
        const float progress = length > 0 ? (time - row.BeginTime) / length : 1;
        target.material->SetFloat("_Progress", isOn ? progress : 0);
        // Outside its part, a row with HideAfter of 1 or more hides its drawables, before the part
        // as well as after it. With 0 they are left as they are.
        if (isOn || row.HideAfter >= 1) target.Show(isOn);
    });
}

void Live2DShaderEffect::EndAllPlay() {
    ForEachTarget([](const Live2D::ShaderEffect& row, const Target& target) {
        target.material->SetFloat("_Progress", 0);
        target.Show(row.HideAfter <= 0);
    });
}

void Live2DShaderEffect::Reload() {
    // Has to come before the targets are cleared: Find skips inactive drawables, so hidden ones
    // would be lost to the next lookup.
    for (const auto& [id, target] : targets) target.Show(true);
    targets.clear();
    cfg = nullptr;
}
} // namespace Game
