#pragma once
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include <functional>

namespace Engine {
class Painter;

// The pass that draws a frame, on clients only. It always finds out what each camera sees, and runs the hooks and image
// effects; pixels are painted when somebody reads them.
class Drawing {
  public:
    // A canvas among the renderers that a camera shows. Of the same sorting order, what is farther away comes first.
    struct Sheet {
        int order = 0;
        float distance = 0; // from the camera
        bool isInWorld =
            false; // may be anywhere; else it fills the view, and parts what is before it from what is behind
        std::function<void(Painter&)> paint;
    };

    // What else takes part, such as UI.
    struct Guest {
        void (*prepare)(); // before the cameras: layouts and meshes that have changed
        void (*addSheets)(const Camera& camera, std::vector<Sheet>& sheets);
        void (*paintOver)(Painter& painter); // over the finished frame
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

    // Copies a picture, fitted to the target's size: through all passes of a material, or one. No shader runs, so every
    // pass is a plain copy, which only heeds the material's "_GrayFactor" (1 is all grey) and "_DakenFactor" (1 changes
    // nothing, 0 is black). No target is the screen.
    static void Blit(const Ref<Texture>& from, const Ref<RenderTexture>& to, const Ref<Material>& material = {},
                     int pass = -1);

    // Shows a line of the world for some seconds, or for one frame, while debug lines are switched on.
    static void DebugLine(Vec3 from, Vec3 to, Color color, float seconds = 0);
    static inline bool showsDebugLines = false;

  private:
    struct Effect;
    struct Piece;
    static std::vector<Piece> PiecesOf(const Camera& camera, const Look& look, std::vector<Sheet>& sheets);
    static std::vector<Ref<Renderer>> See(const Camera& camera, const Look& look);
    static void TellObjects(Camera& camera, const std::vector<Ref<Renderer>>& seen);
    static void TellHidden();
    static void Paint(Camera& camera, RenderTexture& picture, const Look& look);
    static void RunEffects(Camera& camera, RenderTexture& picture, const Look& look, bool now);
};
} // namespace Engine
