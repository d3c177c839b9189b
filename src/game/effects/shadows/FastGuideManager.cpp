/*
 * Keeps the registered guides and turns the first active one into a mesh of textured quads, each
 * tagged with the material that draws it. LateFrame rebuilds the mesh only when `m_isDirty` is
 * set, and leaves it alone otherwise. The ammunition event changes a float of the ring's material
 * directly and needs no rebuild.
 */
#include "game/effects/shadows/FastGuideManager.h"
#include "core/events/Events.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"

REGISTER(FastGuideManager)

using namespace Engine;

Ref<FastGuideManager> FastGuideManager::Manager() {
    // A manager that already stands in the scene is taken before a new one is created, so this
    // doesn't add a second.
    if (!_manager) _manager = Scene::First<FastGuideManager>();
    if (!_manager) _manager = Scene::New("FastGuideManager")->Add<FastGuideManager>();
    return _manager;
}

void FastGuideManager::Created() {
    Game::Events::Register(Game::Events::Type::OnWeaponBulletChange,
                           {this, &FastGuideManager::ChangeCompassFillAmount});
}

void FastGuideManager::AddGuideSimple(int id, FastShadowComponent& simple) {
    // A reference to the slot itself, so the assignment below fills the dictionary. A slot whose
    // guide has been destroyed counts as free, but the dead entry stays in `guides`, which is why
    // LateFrame tests for null.
    Ref<FastShadowComponent>& entry = mapGuides.GetOrAdd(id);
    if (entry) return;
    entry = simple;
    simple.m_isNull = false;
    guides.push_back(entry);
}

bool FastGuideManager::Contain(const FastShadowComponent& shadowItem) const {
    return std::ranges::any_of(guides, [&](const auto& guide) { return guide == &shadowItem; });
}

void FastGuideManager::LoadResMaterial() {
    // In the order of Part, whose values index both arrays. An empty path leaves its material as
    // it is.
    const std::array paths{&m_compass_materialPath, &m_compassext_materialPath, &m_enemy_materialPath,
                           &m_nonenemy_materialPath};
    for (int part = 0; part < PartCount; ++part)
        if (!paths[part]->empty()) m_materials[part].Load(*paths[part]);
}

void FastGuideManager::ChangeCompassFillAmount(Argument rate, Argument, Argument, Argument) {
    if (m_materials[Ring]) m_materials[Ring]->SetFloat("_FillAmount", rate.As<float>());
}

void FastGuideManager::LateFrame() {
    // The flag stays set until the compass and ring materials are loaded, so an early request
    // isn't lost. The marker materials aren't waited for.
    if (!m_isDirty || !m_materials[Compass] || !m_materials[Ring]) return;
    m_isDirty = false;

    // Without an active guide the list stays empty, and the mesh is shown with no quads instead of
    // the old ones.
    quads.clear();
    const auto found = std::ranges::find_if(guides, [](const auto& guide) { return guide && guide->IsActive(); });
    if (found != guides.end()) {
        const FastShadowComponent& guide = **found;
        // Turns the picture upside down: a yMin of 0.25 with a height of 0.5 becomes a start of
        // 0.75 and a height of -0.5, which runs down to 0.25.
        const Rect uv{guide.uvs.xMin, 1 - guide.uvs.yMin, guide.uvs.width, -guide.uvs.height};
        quads.push_back({guide.corners_guide_compass, uv, Compass});
        quads.push_back({guide.corners_guide_compass_ext, uv, Ring});
        // Enemies fill the first places. With a count of 2, markers 0 and 1 use the enemy material
        // and the rest up to MaxMarkers use the other one.
        for (int i = 0; i < FastShadowComponent::MaxMarkers; ++i)
            quads.push_back(
                {guide.corners_guide_enemy[i], uv, i < guide.corners_guide_enemy_count ? Enemies : Friends});
    }

    std::array<Ref<Material>, PartCount> materials;
    std::ranges::transform(m_materials, materials.begin(), &Game::OwnedMaterial::Get);
    mesh.Show(*Object(), materials, quads);
}
