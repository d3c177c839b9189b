/*
 * Turns the way an object walks into fading footprints and draws those of all walkers as one mesh.
 * Each SnowDecal enters itself in the scene's manager when it starts, then measures its way and
 * ages its footprints every frame. The manager reads these lists each frame and rebuilds the mesh
 * from nothing, with the remaining strength of each footprint in the second texture coordinates. A
 * walker leaves the manager's list when it is destroyed.
 */
#include "game/effects/props/SnowDecal.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"
#include "game/config/settings/Configure.h"
#include "game/maps/Map.h"

namespace Game {
REGISTER(SnowDecal, SnowDecalMgr)

using Engine::Vec2, Engine::Vec3;

bool SnowDecal::IsSnowMap() {
    return std::ranges::count(Configure::Get("SnowStepMaps", "snowMaps", std::vector<int>()), Map::id()) > 0;
}

void SnowDecal::Started() {
    SnowDecalMgr::Manager(testMat)->Add(this);
    InitStepInfo();
}

void SnowDecal::Destroyed() {
    // Looks the manager up with First, since Manager() would create a new one if the old one is
    // already gone.
    if (const auto manager = Engine::Scene::First<SnowDecalMgr>()) manager->Remove(this);
}

void SnowDecal::InitStepInfo() {
    nowMoveDis = 0;
    // Frame flips the side before it places a footprint, so the first one lands at -1, on the
    // left.
    IsLeftStep = 1;
    PrePos = Object()->Position();
}

// With a life of 1.5 seconds, an age of 0.3 gives 0.8. The clamp holds a footprint at 0 if it is
// overdue but still in the list.
float SnowDecal::Remaining(const Step& step) const { return Engine::Clamp01(1 - step.AliveTime / StepAliveTime); }

void SnowDecal::Frame() {
    const Vec3 position = Object()->Position();
    // Adds up the way frame by frame, so a curve counts in full and not just the distance between
    // its ends.
    nowMoveDis += Distance(position, PrePos);
    PrePos = position;

    for (Step& step : steps) step.AliveTime += Engine::Time::Delta();
    // Footprints join at the back and age alike, so the front one is the oldest. At most one is
    // added a frame, and at most one is dropped.
    if (!steps.empty() && steps.front().AliveTime >= StepAliveTime) steps.pop_front();

    if (nowMoveDis <= footStep) return;
    // The surplus is dropped: with 0.25 m a frame, the footprint comes at 0.75 m and counting
    // restarts at 0. Even a long jump leaves just one.
    nowMoveDis = 0;
    IsLeftStep = -IsLeftStep;
    steps.push_back({.center = PrePos + Object()->Right() * (footWidth * IsLeftStep)});
}

Engine::Ref<SnowDecalMgr> SnowDecalMgr::Manager(const Engine::Ref<Engine::Material>& material) {
    auto manager = Engine::Scene::First<SnowDecalMgr>();
    if (!manager) manager = Engine::Scene::New("FastDecalManager")->Add<SnowDecalMgr>();
    // A walker without a material leaves the manager's present one in place.
    if (material) manager->m_shadowMaterial = material;
    return manager;
}

bool SnowDecalMgr::LoadResMaterial() {
    if (m_MaterialPath.empty()) return false;
    m_shadowMaterial = Assets::Load<Engine::Material>(m_MaterialPath, Assets::Way::Temp10);
    return true;
}

// Lays a flat rectangle along the world's x and z axes, whichever way the walker faces;
// DecalSize.y has no effect. A size of 0.15 by 0.1 puts the corners 0.075 and 0.05 from the
// centre.
void SnowDecalMgr::AddQuad(const SnowDecal& decal, const SnowDecal::Step& step) {
    const Vec3 half = decal.DecalSize * 0.5f;
    const Vec3 right{half.x, 0, 0}, forward{0, 0, half.z};
    // Taken before the corners are added, as the indices count from here: the second footprint
    // gets 4, 5, 6, 6, 7, 4.
    const int first = static_cast<int>(_verts.size());
    for (const Vec3 corner : {right + forward, right - forward, -right - forward, forward - right})
        _verts.push_back(step.center + corner);
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}}) _uvs.push_back(corner);
    const float remaining = decal.Remaining(step);
    _uv2.insert(_uv2.end(), 4, {remaining, remaining});
    for (const int corner : {0, 1, 2, 2, 3, 0}) _indices.push_back(first + corner);
}

void SnowDecalMgr::GenerateMesh() {
    if (!_filter) {
        _filter = Object()->GetOrAdd<Engine::MeshHolder>();
        // A renderer that is already on the object keeps its own material.
        if (!Object()->Get<Engine::MeshRenderer>())
            Object()->Add<Engine::MeshRenderer>()->SetSharedMaterial(m_shadowMaterial);
    }
    _verts.clear();
    _uvs.clear();
    _uv2.clear();
    _indices.clear();
    for (const auto& decal : SnowDecalList)
        if (decal)
            for (const SnowDecal::Step& step : decal->Steps()) AddQuad(*decal, step);

    const auto& mesh = _filter->OwnMesh();
    mesh->SetName("snowDecal mesh");
    // When footprints vanish the vertex list gets shorter, and old triangles would point past its
    // end. So the mesh is emptied first, and the new triangles follow their vertices.
    mesh->Clear();
    mesh->SetVertices(_verts);
    mesh->SetTriangles(_indices);
    mesh->data.uv = _uvs;
    mesh->data.uv2 = _uv2;
    mesh->ComputeBounds();
}
} // namespace Game
