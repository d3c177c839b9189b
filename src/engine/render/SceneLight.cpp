#include "engine/render/SceneLight.h"
#include "engine/reflect/Register.h"

namespace Engine {
REGISTER(Light, SceneLight, SceneLight::Lightmap, SceneLight::Fog, Quality)

Color SceneLight::ambient{0.5f, 0.5f, 0.5f, 1};
SceneLight::Fog SceneLight::fog;
std::vector<SceneLight::Lightmap> SceneLight::lightmaps;

int Quality::level = 2;
int Quality::samples = 0;
int Quality::frameRate = 30;
ShadowQuality Quality::shadows = ShadowQuality::Off;
int Quality::shadowResolution = 1;
float Quality::shadowDistance = 50;
bool Quality::hasImageEffects = true;

SceneLight::Lights SceneLight::Present() {
    Lights lights{ambient};
    Light::ForEachActive([&](const Light& light) {
        if (light.kind == LightKind::Direction)
            lights.suns.push_back({light.Object()->Forward(), light.color * light.intensity});
    });
    if (lights.suns.empty()) lights.suns.push_back({{0.4f, -0.8f, 0.45f}, Color::White * 0.6f});
    return lights;
}
} // namespace Engine
