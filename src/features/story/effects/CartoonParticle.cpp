/*
 * Fits parts of a comic to the screen and shifts the drawing order of its renderers. The orders
 * found at creation are the fixed base for later shifts.
 */
#include "features/story/effects/CartoonParticle.h"
#include "engine/reflect/Register.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::CartoonParticle, Game::CartoonScaleFitter, Game::Cartoon::CartoonParticleOrder)

namespace Game {
void CartoonScaleFitter::Started() {
    // In width match mode the items keep the scale they were authored with.
    if (Utils::IsWidthMatchMode()) return;
    const float scale = Utils::CartoonScaleInHeightMatchMode();
    for (const auto& item : Items)
        if (item) item->SetLocalScale({scale, scale, 1});
}

void Cartoon::CartoonParticleOrder::Created() {
    for (const auto& renderer : Object()->AllBelow<Renderer>(Include::Inactive))
        renderers[renderer.Id()] = renderer->sortingOrder;
}

// Adds to the authored order, not the present one, so calls don't pile up: authored 3 gives 103
// after SetOrder(100) and 203 after SetOrder(200). Renderers added since creation are left alone.
void Cartoon::CartoonParticleOrder::SetOrder(int order) {
    for (const auto& renderer : Object()->AllBelow<Renderer>(Include::Inactive))
        if (const auto known = renderers.find(renderer.Id()); known != renderers.end())
            renderer->sortingOrder = order + known->second;
}
} // namespace Game
