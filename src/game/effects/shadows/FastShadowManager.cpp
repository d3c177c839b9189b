/*
 * Keeps the registered shadows and turns their corners into one mesh. A map finds a shadow by its
 * unit's index, while a list without duplicates gives the order of the quads; adding and deleting
 * must keep both in step. The static calls change a shadow's flags or corners and mark the mesh as
 * dirty, and LateFrame rebuilds it once for all changes. Nothing is drawn before the material is
 * loaded.
 */
#include "game/effects/shadows/FastShadowManager.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "game/assets/Assets.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/effects/GameQualityManager.h"
#include "game/online/FightConfig.h"

using namespace Engine;

// At four vertices each, 16250 quads would need exactly 65,000, so the check in LateFrame refuses
// this number too.
constexpr std::size_t MaxShadows = 16250; // a mesh holds fewer than 65,000 vertices

template <class Reader>
void FastShadowManager::DescribeMembers(Reader& d) {
    MEMBERS(FastShadowManager, m_MaterialPath, Manager, DeleteShadowSimple, DeleteShadowSimpleById,
            DisEnableShadowSimple, EnableShadowSimple, HideShadowSimple, IsFull, LoadResMaterial)
    d.Member("AddShadowSimple", Overload<void(SchoolBaseController&)>(&FastShadowManager::AddShadowSimple));
    d.Member("Contain", Overload<bool(int)>(&FastShadowManager::Contain));
}

REGISTER(FastShadowManager)

Ref<FastShadowManager> FastShadowManager::Manager() {
    // Tested before _manager, so callers get null under these settings even if a manager exists.
    if (Game::GameQualityManager::_RealShadow || Game::GameQualityManager::_RealReflection) return {};
    if (!_manager) _manager = Scene::First<FastShadowManager>();
    if (!_manager) _manager = Scene::New("FastShadowManager")->Add<FastShadowManager>();
    return _manager;
}

void FastShadowManager::AddShadowSimple(SchoolBaseController& controller) {
    const auto shadow = controller.Object()->Get<FastShadowComponent>();
    // Manager() also fills _manager, which the last line relies on.
    if (!shadow || !Manager()) return;
    shadow->npcIndex = controller.Index();
    shadow->SetEnabled(true);
    _manager->AddShadowSimple(shadow->npcIndex, *shadow);
}

void FastShadowManager::AddShadowSimple(int npcId, FastShadowComponent& simple) {
    // Done before the early return, so adding a registered shadow again also ends its hiding.
    simple.IsDisable = false;
    Ref<FastShadowComponent>& entry = MapShadows.GetOrAdd(npcId);
    // A destroyed shadow tests as null, so its index can be taken over by a new one.
    if (entry) return;
    entry = simple;
    simple.m_isNull = false;
    // A component that is already listed under another index must not be drawn twice.
    if (!Contain(simple)) shadows.push_back(entry);
}

void FastShadowManager::DeleteShadowSimple(SchoolBaseController& controller) {
    DeleteShadowSimpleById(controller.Index());
}

void FastShadowManager::DeleteShadowSimpleById(int idx) {
    const auto shadow = ToChange(idx);
    if (!shadow) return;
    shadow->ClearShadow();
    // Keeps the component's LateFrame from projecting again, as it may live on after its removal.
    shadow->m_isNull = true;
    _manager->MapShadows.Remove(idx);
    std::erase(_manager->shadows, shadow);
}

// Looks at the key alone, which stays in the map when a shadow is destroyed; ToChange tests the
// shadow itself.
bool FastShadowManager::Contain(int npcId) { return _manager && _manager->MapShadows.ContainsKey(npcId); }

bool FastShadowManager::Contain(const FastShadowComponent& shadowItem) const {
    return std::ranges::any_of(shadows, [&](const auto& shadow) { return shadow == &shadowItem; });
}

Ref<FastShadowComponent> FastShadowManager::ToChange(int npcId) {
    const auto* shadow = _manager ? _manager->MapShadows.Find(npcId) : nullptr;
    if (!shadow || !*shadow) return {};
    _manager->m_isDirty = true;
    return *shadow;
}

void FastShadowManager::DisEnableShadowSimple(int npcId) {
    const auto shadow = ToChange(npcId);
    if (!shadow) return;
    // The quad stays in the mesh with all corners at the origin, so it has no area and the number
    // of quads is unchanged. IsDisable then keeps LateFrame from filling the corners again.
    shadow->ClearShadow();
    shadow->IsDisable = true;
}

void FastShadowManager::EnableShadowSimple(int npcId) {
    if (const auto shadow = ToChange(npcId)) shadow->m_isNull = shadow->IsDisable = false;
}

void FastShadowManager::HideShadowSimple(int npcId) {
    if (const auto shadow = ToChange(npcId)) shadow->ClearShadow();
}

bool FastShadowManager::LoadResMaterial() {
    if (m_MaterialPath.empty()) return false;
    // A server still gets true but no material, so its LateFrame never builds a mesh.
    if (!Online::FightConfig::IsServer())
        m_shadowMaterial = Game::Assets::Load<Material>(m_MaterialPath, Game::Cache::Unload::Temp10);
    return true;
}

void FastShadowManager::LateFrame() {
    if (std::erase_if(shadows, [](const auto& shadow) { return !shadow; })) m_isDirty = true;
    // Without a material the dirty mark is kept, and the mesh is built once loading is done.
    if (!m_isDirty || !m_shadowMaterial) return;

    m_isDirty = false;
    numShadows = static_cast<int>(shadows.size());
    // One mesh has one layer, so the first shadow's object decides for all.
    if (!shadows.empty()) Object()->SetLayer(shadows.front()->Object()->Layer());

    quads.clear();
    // Beyond the limit the list stays empty and no shadow is shown at all.
    if (shadows.size() >= MaxShadows)
        Game::Logger::Error("Too many shadows. limit is {0}", MaxShadows);
    else
        for (const auto& shadow : shadows) quads.push_back({shadow->corners, shadow->uvs});
    mesh.Show(*Object(), {&m_shadowMaterial, 1}, quads);
}
