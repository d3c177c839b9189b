/*
 * Holds the settings for a scene's light and for quality, and gathers the active lights for
 * shading. Present sorts directional lights into suns and the others into lamps; Lights::On then
 * adds them up, asking Lamp::On for each lamp. Reset restores the scene's settings when a scene is
 * replaced and leaves Quality alone.
 */
#include "engine/render/SceneLight.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneChange.h"

namespace Engine {
REGISTER(Light, SceneLight, SceneLight::Lightmap, SceneLight::Fog, Quality)

static constexpr Color UsualAmbient{0.5f, 0.5f, 0.5f, 1};
Color SceneLight::ambient = UsualAmbient;
SceneLight::Fog SceneLight::fog;
std::vector<SceneLight::Lightmap> SceneLight::lightmaps;

int Quality::level = 2;
int Quality::samples = 0;
int Quality::frameRate = 30;
ShadowQuality Quality::shadows = ShadowQuality::Off;
int Quality::shadowResolution = 1;
float Quality::shadowDistance = 50;
bool Quality::hasImageEffects = true;

void SceneLight::Reset() {
    ambient = UsualAmbient;
    fog = {};
    lightmaps.clear();
}

// The value itself is of no use; initialising it registers Reset.
static const bool endsWithScene = (WhenSceneReplaced().Add(&SceneLight::Reset), true);

Color SceneLight::Lights::Lamp::On(Vec3 normal, Vec3 point) const {
    const Vec3 way = place - point;
    const float distance = way.Length();
    // Also covers a range of 0, so the division by range below is never by zero.
    if (distance >= range) return {0, 0, 0, 0};

    // At the lamp's very place there is no way to measure, so the point counts as straight ahead
    // of it.
    const Vec3 towards = distance > 0 ? way / distance : direction * -1.0f;
    if (-Dot(towards, direction) < minCosine) return {0, 0, 0, 0};
    const float slant = std::max(Dot(normal.Normalized(), towards), 0.0f);
    // Squared below: halfway through the range, 0.5 * 0.5 leaves a quarter of the light.
    const float nearness = 1 - distance / range;
    return color * (slant * nearness * nearness);
}

SceneLight::Lights SceneLight::Present() {
    Lights lights{ambient};
    Light::ForEachActive([&](const Light& light) {
        const SceneObject& object = *light.Object();
        const Color color = light.color * light.intensity;
        if (light.kind == LightKind::Direction) {
            lights.suns.push_back({object.Forward(), color});
        } else {
            // The angle spans the whole cone, so 30 degrees allow 15 to each side, a cosine of
            // about 0.966.
            const float minCosine = light.kind == LightKind::Spot ? Cos(light.angle / 2 * Degree) : -1;
            lights.lamps.push_back({object.Position(), color, light.range, object.Forward(), minCosine});
        }
    });
    // Without a directional light a dim white sun steps in, even where lamps are present.
    if (lights.suns.empty()) lights.suns.push_back({{0.4f, -0.8f, 0.45f}, Color::White * 0.6f});
    return lights;
}
} // namespace Engine
