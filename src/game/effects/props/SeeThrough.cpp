/*
 * Checks after each frame whether the unit stands between the main camera and the centre of the
 * local squad, and changes its materials only when the answer changes. The list of saved looks
 * doubles as the state: filled means translucent.
 */
#include "game/effects/props/SeeThrough.h"
#include "engine/math/Vec.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "game/fight/squad/TeamFighting.h"

using namespace Engine;
REGISTER(SeeThrough)

void SeeThrough::LateFrame() {
    if (const bool hides = HidesSquad(); hides == solid.empty()) Show(hides);
}

bool SeeThrough::HidesSquad() const {
    const auto camera = Camera::Main();
    const auto squad = Game::TeamFighting::GetLocalTeam();
    if (!camera || !squad || !squad->center) return false;

    const Vec3 eye = camera->Object()->Position();
    const Vec3 view = squad->CenterPosition() - eye;
    // The middle is taken to lie one radius above the object's origin.
    const Vec3 way = Object()->Position() + Vec3::Up * radius - eye;
    const float depth = Dot(way, view.Normalized());
    // With the squad 10 metres away, a middle 6 ahead and 1 aside hides it at radius 1.5; one 12
    // ahead is behind it.
    return depth > 0 && depth < view.Length() && Distance(way, view.Normalized() * depth) < radius;
}

void SeeThrough::Show(bool translucent) {
    // Restoring comes first and empties the list, so a translucent look is never saved as the
    // solid one.
    for (const Look& look : std::exchange(solid, {})) {
        if (!look.material) continue;
        look.material->SetMainColor(look.material->MainColor().WithAlpha(look.alpha));
        look.material->SetQueue(look.queue);
    }
    if (!translucent) return;

    for (const auto& renderer : Object()->AllBelow<SkinnedMeshRenderer>()) {
        for (const Ref<Material>& material : renderer->OwnMaterials()) {
            if (!material || !material->Has("_Color")) continue;
            solid.push_back({material, material->MainColor().a, material->Queue()});
            material->SetMainColor(material->MainColor().WithAlpha(alpha));
            material->SetQueue(Material::Transparent);
        }
    }
}
