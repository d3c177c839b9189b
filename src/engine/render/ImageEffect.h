#pragma once
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
// On a camera's object: gets each finished picture and fills the target with what shall be shown instead. Several run
// in component order, each on the result of the one before. One that fails passes its picture on.
class ImageEffect : public Component {
  public:
    virtual void Apply(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target); // copies it as it is

  private:
    DESCRIBE(ImageEffect, (Component))
};

// Ready-made ones. Nothing here has a look of its own: the fields are only kept.
struct BlurEffect final : ImageEffect {
    Ref<Shader> shader;
    float size = 3; // 0 to 10
    int iterations = 2, downsampling = 1;
    DESCRIBE(BlurEffect, (ImageEffect), shader, size, iterations, downsampling)
};

struct BloomEffect : ImageEffect {
    Ref<Shader> shader;
    float threshold = 0.25f, intensity = 0.75f;
    int iterations = 1;
    DESCRIBE(BloomEffect, (ImageEffect), shader, threshold, intensity, iterations)
};

struct FastBloomEffect final : BloomEffect {
    float blurSize = 1;
    DESCRIBE(FastBloomEffect, (BloomEffect), blurSize)
};

struct FlareBloomEffect final : BloomEffect {
    DESCRIBE(FlareBloomEffect, (BloomEffect))
};

struct StackBloomEffect final : BloomEffect { // that of the post-processing stack
    DESCRIBE(StackBloomEffect, (BloomEffect))
};

struct SunShaftsEffect final : ImageEffect {
    Ref<Shader> shader;
    float strength = 1.15f;
    DESCRIBE(SunShaftsEffect, (ImageEffect), shader, strength)
};
} // namespace Engine
