#pragma once
#include "engine/render/Renderer.h"
#include "engine/render/SceneLight.h"

// Components by which a scene or a prefab sets up its light.
namespace Game {
// Write the point light of a muzzle flash, as shaders know it. Clearing leaves the colour.
void SetFlashLight(Engine::ShaderValues& values, Engine::Vec3 position, float range, Engine::Color color);
void ClearFlashLight(Engine::ShaderValues& values);

// What a scene with roads wants of reflection and shadows, as far as the quality allows.
class RoadRenderManager : public Engine::Component {
  public:
    static inline Engine::Ref<RoadRenderManager> _roadRenderManager; // the last one created

    bool realShadow = true;
    float shadowIntensity = 0.3f;
    bool realReflection = true;
    float reflectionIntensity = 0.1f;
    int reflectionLayerMask = 0x00414901;
    bool rain = false;
    float editorRoadBrightness = 1; // for the authoring tools

    void Created() override { _roadRenderManager = this; }

    DESCRIBE(RoadRenderManager, (Engine::Component), _roadRenderManager, realShadow, shadowIntensity, realReflection,
             reflectionIntensity, reflectionLayerMask, rain, editorRoadBrightness)
};

// Lets muzzle flashes light up a vehicle.
class VehicleRenderManager : public Engine::Component {
  public:
    using Argument = const Engine::Value&;

    // Listeners for Game::Events.
    void SetMatFlashLightEnable(Argument position, Argument color, Argument, Argument);
    void SetMatFlashLightDisable(Argument, Argument, Argument, Argument);

    void Created() override;
    void Frame() override;

  private:
    std::vector<Engine::Ref<Engine::Material>> mats;

    DESCRIBE(VehicleRenderManager, (Engine::Component), SetMatFlashLightEnable, SetMatFlashLightDisable)
};

// Installs a scene's lightmaps when it is enabled.
class LightingMap : public Engine::Component {
  public:
    std::vector<Engine::Ref<Engine::Texture>> lightmaps;

    // An empty list leaves the scene's lightmaps as they are.
    void Change();

    void Enabled() override { Change(); }

    DESCRIBE(LightingMap, (Engine::Component), lightmaps, Change)
};

// Sets the ambient light when it is enabled.
class SceneLightingColor : public Engine::Component {
  public:
    Engine::Color color;

    void Enabled() override { Engine::SceneLight::ambient = color; }

    DESCRIBE(SceneLightingColor, (Engine::Component), color)
};
} // namespace Game

// The baked light of a prefab: where its renderers lie in the lightmaps, and the ambient light and fog that go with
// them.
class PrefabLightmapData : public Engine::Component {
  public:
    struct RendererInfo {
        Engine::Ref<Engine::Renderer> renderer;
        int lightmapIndex = 0;
        Engine::Vec4 lightmapOffsetScale;
        int realtimeLightmapIndex = 0; // stored, but never applied
        Engine::Vec4 realtimeLightmapOffsetScale;

        DESCRIBE(RendererInfo, (), renderer, lightmapIndex, lightmapOffsetScale, realtimeLightmapIndex,
                 realtimeLightmapOffsetScale)
    };

    std::vector<RendererInfo> m_RendererInfo;
    Engine::Color ambientLight;
    bool fog = true;
    Engine::Color fogColor;
    Engine::FogMode fogMode{};
    float fogStartDistance = 0;
    float fogEndDistance = 0;
    float fogDensity = 0;

    // Applies the fields to the renderers and the scene.
    void LoadLightmap();

    // Fills the fields from the renderers and the scene.
    void SaveLightmap();

    void Created() override;

    void Enabled() override { LoadLightmap(); }

    DESCRIBE(PrefabLightmapData, (Engine::Component), m_RendererInfo, ambientLight, fog, fogColor, fogMode,
             fogStartDistance, fogEndDistance, fogDensity, LoadLightmap, SaveLightmap)
};
