#pragma once
#include "engine/math/Matrix.h"
#include "engine/paint/ClipArea.h"
#include "engine/render/Material.h"
#include "engine/render/SceneLight.h"

namespace Engine {
class Camera;
class Font;
class Mesh;
class Renderer;
class ShapeQueue;

// Paints triangles into a picture: flat-shaded, in a colour and a texture, with a depth buffer. Cameras paint the world
// with it; UI is painted with it in the space that Screen() sets up.
class Painter {
  public:
    struct Corner {
        Vec3 position;
        Vec2 uv;
        Color color = Color::White;
    };

    // One channel of a part of a texture, stretched over a place in the corners' space. Where it is 0, and outside, a
    // surface isn't painted.
    struct Stencil {
        Ref<Texture> texture;
        int channel = 0;
        Rect part, place;
    };

    struct Surface {
        Ref<Texture> texture; // null paints a plain colour
        Color color = Color::White;
        Vec2 offset, scale{1, 1};  // of the texture
        bool isTransparent = true; // is blended, and leaves the depth alone
        bool isCutOut = false;     // leaves out what is more than half transparent
        bool isCopied = false;     // takes the place of what is there, its alpha too
        bool isLit = false;
        bool hasBackSide = true; // is seen from both sides
        bool testsDepth = true;
        float grey = 0;          // share of its colours that is replaced by their brightness
        bool fadesByUv2 = false; // meshes: the second texture coordinates' x is each corner's opacity
        float source = BlendFactor::SourceAlpha, target = BlendFactor::OneMinusSourceAlpha; // when it is transparent
        std::optional<Stencil> stencil;
        int onlyChannel = -1; // paints its alpha into this channel alone

        // Returns true if it is mixed with what is there by its alpha, so that it changes nothing where that is 0.
        bool IsBlendedOver() const {
            return isTransparent && !isCopied && onlyChannel < 0 && source == BlendFactor::SourceAlpha &&
                   target == BlendFactor::OneMinusSourceAlpha;
        }
    };

    Painter(RenderTexture& picture, const Camera& camera);
    // One unit is one pixel, (0, 0) is the lower left corner, and there is no depth.
    explicit Painter(RenderTexture& picture);

    const Camera* InCamera() const { return camera; }

    Int2 Size() const { return {canvas.width, canvas.height}; }

    void Clear(Color color);
    void ClearDepth();

    // From now on corners are in the space of this matrix, until the next call.
    void SetSpace(const Matrix& toWorld);
    void SetClip(ClipArea pixels); // nothing is painted outside

    void SetClip(const Rect& pixels) { SetClip(ClipArea(pixels)); }

    void ResetClip();

    void Triangle(const Corner& a, const Corner& b, const Corner& c, const Surface& surface);
    void Triangles(std::span<const Corner> corners, std::span<const int> triangles, const Surface& surface);
    static std::vector<Corner> CornersOf(const Mesh& mesh, std::span<const Vec3> vertices); // these in place of its own
    // Corners in the order bottom left, top left, top right, bottom right.
    void Quad(const std::array<Corner, 4>& corners, const Surface& surface);
    void Rectangle(const Rect& place, const Surface& surface, const Rect& uv = {0, 0, 1, 1});

    void Rectangle(const Rect& place, Color color, const Ref<Texture>& texture = {}, const Rect& uv = {0, 0, 1, 1}) {
        Rectangle(place, {.texture = texture, .color = color}, uv);
    }

    // One line of text; `start` is on its base line. Returns where the next one would begin.
    Vec2 Text(Font& font, int size, std::string_view text, Vec2 start, Color color);

    // How the renderer's material in a slot looks, with its overrides.
    Surface SurfaceOf(const Renderer& renderer, int slot) const;

  private:
    struct Clipped;
    Clipped Transform(const Corner& corner, const Surface& surface) const;
    bool IsSeen(const Clipped& a, const Clipped& b, const Clipped& c, const Surface& surface) const;
    bool IsFrontClockwise() const;
    static bool AreUpright(std::span<const Clipped> corners, std::span<const int, 6> indexes);
    template <class Shapes>
    void Enqueue(std::unique_ptr<Shapes> shapes, const Surface& surface);
    bool PaintFlat(std::span<const Clipped> corners, std::span<const int> triangles, const Surface& surface);
    const SceneLight::Lights& Lights();
    Color LightOn(const Corner& a, const Corner& b, const Corner& c);
    bool IsByLamp(const Corner& a, const Corner& b, const Corner& c);
    void PaintByLamps(std::array<Corner, 3> triangle, const Surface& surface, int halvings = 0);
    std::span<const int> PaintSmall(std::span<const Corner> corners, std::span<const int> triangles,
                                    const Surface& surface);

    RenderTexture::Canvas canvas;
    ShapeQueue& queue;
    const Camera* camera = nullptr;
    Matrix worldToClip, toWorld = Matrix::Identity, toClip;
    bool isMirrored = false;
    ClipArea clip{{}};
    bool isClipped = false;                   // SetClip was called since the last ResetClip
    std::optional<SceneLight::Lights> lights; // gathered at the first lit surface
};
} // namespace Engine
