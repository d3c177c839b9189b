#pragma once
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

namespace Engine {
class Painter;

// The pass that draws a frame, on clients only. It always finds out what each camera sees, and runs the hooks and image
// effects; pixels are painted when somebody reads them.
class Drawing {
  public:
    // What else takes part, such as UI.
    struct Guest {
        void (*prepare)(); // before the cameras: layouts and meshes that have changed
        // Over the picture of a camera. After all cameras, and with a null camera, over the finished frame.
        void (*paint)(Painter& painter, const Camera* camera);
    };

    static void Invite(const Guest& guest);

    // What stands in for the shaders of all objects.
    struct Look {
        Ref<Shader> replacement;
        std::string tag;
        bool invertsCulling = false;
    };

    static void Frame();
    static void Draw(Camera& camera, Look look, bool now);

    // Copies a picture as it is, fitted to the target's size: through all passes of a material, or one. No shader runs,
    // so every pass is a plain copy. No target is the screen.
    static void Blit(const Ref<Texture>& from, const Ref<RenderTexture>& to, const Ref<Material>& material = {},
                     int pass = -1);

    static void DebugLine(Vec3 from, Vec3 to, Color color) {} // only editors show them

  private:
    static constexpr int AllEffects = INT_MAX;
    static std::vector<Ref<Renderer>> See(const Camera& camera, const Look& look);
    static void TellObjects(Camera& camera, const std::vector<Ref<Renderer>>& seen);
    static void TellHidden();
    static void Paint(Camera& camera, RenderTexture& picture, const Look& look, int effects);
    static void RunEffects(Camera& camera, RenderTexture& picture, const Look& look, int most, bool paints);
};
} // namespace Engine
