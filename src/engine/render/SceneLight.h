#pragma once
#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "engine/render/InstanceList.h"
#include "engine/render/Texture.h"

namespace Engine {
DEFINE_ENUM(LightKind, int, Spot, Direction, Point)
DEFINE_ENUM(FogMode, int, Linear = 1, Exponential = 2, ExponentialSquared = 3)

// Directional ones shine along their object's forward direction.
class Light final : public Component, public InstanceList<Light> {
  public:
    LightKind kind = LightKind::Direction;
    Color color = Color::White;
    float intensity = 1, range = 10, angle = 30;
    bool castsShadows = false;

  private:
    DESCRIBE(Light, (Component), kind, color, intensity, range, angle, castsShadows)
};

// The light that a whole scene stands in.
class SceneLight {
  public:
    struct Lightmap {
        Ref<Texture> color, direction;
        DESCRIBE(Lightmap, (), color, direction)
    };

    struct Fog {
        bool isOn = false;
        FogMode mode = FogMode::ExponentialSquared;
        Color color{0.5f, 0.5f, 0.5f, 1};
        float start = 0, end = 300, density = 0.01f;
        DESCRIBE(Fog, (), isOn, mode, color, start, end, density)
    };

    static Color ambient;
    static Fog fog;
    static std::vector<Lightmap> lightmaps; // replaced as a whole

    // The light of one moment, as far as the painter shows it.
    struct Lights {
        struct Sun {
            Vec3 direction;
            Color color;
        };

        // A point or spot light, which fades towards the end of its range.
        struct Lamp {
            Vec3 place;
            Color color;
            float range;
            Vec3 direction;
            float minCosine; // of the angle to its direction; -1 shines everywhere

            Color On(Vec3 normal, Vec3 point) const;
        };

        Color ambient;
        std::vector<Sun> suns;
        std::vector<Lamp> lamps;

        // Returns the light that falls on a surface with this normal, which may have any length.
        Color On(Vec3 normal) const {
            const float perLength = 1 / __builtin_sqrtf(Dot(normal, normal));
            Color sum = ambient;
            for (const Sun& sun : suns) sum = sum + sun.color * std::max(0.0f, -Dot(normal, sun.direction) * perLength);
            return sum.WithAlpha(1);
        }

        // The same at a point of the world, which lamps may reach.
        Color On(Vec3 normal, Vec3 point) const {
            Color sum = On(normal);
            for (const Lamp& lamp : lamps) sum = sum + lamp.On(normal, point);
            return sum.WithAlpha(1);
        }
    };

    static Lights Present();
    static void Reset(); // no scene's light; that of a scene ends with it

  private:
    DESCRIBE(SceneLight, (), ambient, fog, lightmaps)
};

DEFINE_ENUM(ShadowQuality, int, Off, Hard)

// How well pictures shall look; kept for those who ask.
struct Quality {
    static int level;     // 0 to 3
    static int samples;   // 0 or 2
    static int frameRate; // the target: 30 or 60
    static ShadowQuality shadows;
    static int shadowResolution; // 0 low to 3 very high
    static float shadowDistance;
    static bool hasImageEffects; // whether the device can do them
    DESCRIBE(Quality, (), level, samples, frameRate, shadows, shadowResolution, shadowDistance, hasImageEffects)
};
} // namespace Engine
