/*
 * Carries light settings from events and stored fields to materials, renderers and the global
 * scene light. The vehicle component listens for flashes from its creation on and writes them into
 * materials that it gathers in a later frame. The prefab component works both ways: saving reads
 * renderers and scene into its fields, and loading writes them back.
 */
#include "game/effects/props/SceneLighting.h"
#include "core/events/Events.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"

REGISTER(Game::RoadRenderManager, Game::VehicleRenderManager, Game::LightingMap, Game::SceneLightingColor,
         PrefabLightmapData, PrefabLightmapData::RendererInfo)

using namespace Engine;

namespace Game {
constexpr float VehicleFlashRange = 1.5f; // metres

void SetFlashLight(ShaderValues& values, Vec3 position, float range, Color color) {
    values.SetVector("_PointLightPosXYZRangeW", {position.x, position.y, position.z, range});
    values.SetColor("_PointLightColor", color);
}

void ClearFlashLight(ShaderValues& values) { values.SetVector("_PointLightPosXYZRangeW", {}); }

void VehicleRenderManager::Created() {
    Events::Register(Events::Type::RoleOnFireFlashLightEnable, {this, &VehicleRenderManager::SetMatFlashLightEnable});
    Events::Register(Events::Type::RoleOnFireFlashLightDisable, {this, &VehicleRenderManager::SetMatFlashLightDisable});
}

void VehicleRenderManager::Frame() {
    // The search is repeated each frame until it finds a material, and then ends for good, so
    // renderers added later are not lit.
    if (!mats.empty()) return;
    for (const auto& renderer : Object()->AllBelow<SkinnedMeshRenderer>())
        std::ranges::copy(renderer->OwnMaterials(), std::back_inserter(mats));
}

void VehicleRenderManager::SetMatFlashLightEnable(Argument position, Argument color, Argument, Argument) {
    // Materials may be destroyed while they are listed, hence the test of each.
    for (const Ref<Material>& material : mats)
        if (material) SetFlashLight(*material, position.As<Vec3>(), VehicleFlashRange, color.As<Color>());
}

void VehicleRenderManager::SetMatFlashLightDisable(Argument, Argument, Argument, Argument) {
    for (const Ref<Material>& material : mats)
        if (material) ClearFlashLight(*material);
}

void LightingMap::Change() {
    if (lightmaps.empty()) return;
    // The scene's list is replaced, not extended, because renderers refer to lightmaps by their
    // index.
    SceneLight::lightmaps.clear();
    for (const Ref<Texture>& texture : lightmaps) SceneLight::lightmaps.push_back({.color = texture});
}
} // namespace Game

void PrefabLightmapData::Created() {
    // Counts only the components on this very object, itself included, so 1 is the normal result.
    if (Object()->All<PrefabLightmapData>().size() > 1)
        Log::Error("Redundant PrefabLightmapData: " + Object()->Name());
    else
        LoadLightmap();
}

void PrefabLightmapData::LoadLightmap() {
    for (const RendererInfo& info : m_RendererInfo) {
        if (!info.renderer) continue;
        info.renderer->lightmap = info.lightmapIndex;
        info.renderer->lightmapPlace = info.lightmapOffsetScale;
    }
    // Ambient light and fog belong to the whole scene, so the prefab loaded last decides them.
    SceneLight::ambient = ambientLight;
    // The values go by position: switch, mode, colour, start, end, density.
    SceneLight::fog = {fog, fogMode, fogColor, fogStartDistance, fogEndDistance, fogDensity};
}

void PrefabLightmapData::SaveLightmap() {
    m_RendererInfo.clear();
    for (const auto& renderer : Object()->AllBelow<MeshRenderer>())
        if (renderer->lightmap != -1)
            m_RendererInfo.push_back({renderer, renderer->lightmap, renderer->lightmapPlace, -1});

    ambientLight = SceneLight::ambient;
    fog = SceneLight::fog.isOn;
    fogMode = SceneLight::fog.mode;
    fogColor = SceneLight::fog.color;
    fogStartDistance = SceneLight::fog.start;
    fogEndDistance = SceneLight::fog.end;
    fogDensity = SceneLight::fog.density;
}
