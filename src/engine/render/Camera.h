#pragma once
#include "engine/math/Box.h"
#include "engine/math/Matrix.h"
#include "engine/render/InstanceList.h"
#include "engine/render/Texture.h"
#include <optional>

namespace Engine {
class Renderer;
class Shader;

DEFINE_ENUM(Clearing, int, Sky = 1, Color = 2, Depth = 3, Nothing = 4)

// What a camera keeps apart from its object's pose.
struct CameraSettings {
    float depth = 0; // cameras draw by rising depth
    int layers = -1; // a bit for each layer; layer 31 makes it negative
    Engine::Clearing clearing = Engine::Clearing::Sky;
    Color background{0.19f, 0.3f, 0.47f, 0};
    bool isParallel = false;
    float halfHeight = 5;   // of a parallel one's view
    float fieldOfView = 60; // vertical, in degrees
    float near = 0.3f, far = 1000;
    float aspect = 0;          // width by height; 0 takes the target's
    float fullAspect = 0;      // a narrower target shows more above and below instead of less at the sides
    Ref<RenderTexture> target; // null for the screen
    bool hasHdr = true, hasMultisampling = true, hasOcclusionCulling = true, hasDepthTexture = false;
    std::optional<Matrix> worldToCamera, projection; // set by hand, they overrule pose and lens
};

// All questions are answered by switched-off cameras and on the room server, too. Screen positions are in pixels from
// the lower left corner; their z is the distance in front of the camera.
class Camera final : public Component, public CameraSettings, public InstanceList<Camera> {
  public:
    // The first enabled one on an active object with the tag "MainCamera"; null is a normal result.
    static Ref<Camera> Main();
    // The enabled ones in drawing order, and their number.
    static int All(std::vector<Ref<Camera>>& into);

    static Ref<Camera> Current() { return current; } // the one that is drawing, or drew last

    void CopyFrom(const Camera& other) { static_cast<CameraSettings&>(*this) = other; }

    int Width() const; // of its picture, in pixels
    int Height() const;
    float Aspect() const;    // as it is in use
    float ViewAngle() const; // the field of view in use

    Matrix WorldToCamera() const; // camera space looks along -z
    Matrix Projection() const;    // depth runs from -1 to 1

    // The same for the device, whose pictures have their first row at the bottom and depth from -1 to 1, too.
    static Matrix DeviceProjection(const Matrix& projection) { return projection; }

    ViewVolume View() const;

    Vec3 WorldToScreen(Vec3 point) const; // z is negative behind the camera
    Vec3 ScreenToWorld(Vec3 point) const;
    Ray ScreenToRay(Vec2 point) const; // from the near plane

    // Draws once, at once, also when it is disabled. With a shader, it stands in for that of every object; a tag then
    // leaves only the objects whose own shader has it.
    void Render();
    void Render(const Ref<Shader>& replacement, const std::string& tag = {});

    std::vector<Ref<Renderer>> Drawn() const { return drawn; } // in the last pass, in drawing order

    static bool invertsCulling; // around one drawing, by hand

    void Disabled() override;

  private:
    friend class Drawing;
    static Ref<Camera> current;
    std::vector<Ref<Renderer>> drawn;

    DESCRIBE_CLASS(Camera, (Component)) {
        MEMBERS(Camera, depth, layers, clearing, background, isParallel, halfHeight, fieldOfView, near, far, aspect,
                fullAspect, target, hasHdr, hasMultisampling, hasOcclusionCulling, hasDepthTexture, worldToCamera,
                projection)
        MEMBERS(Camera, Main, Current, CopyFrom, WorldToCamera, Projection, WorldToScreen, ScreenToWorld, ScreenToRay,
                Drawn, invertsCulling)
        d.Property("width", &Camera::Width);
        d.Property("height", &Camera::Height);
        d.Member("Render", Overload<void()>(&Camera::Render));
    }
};
} // namespace Engine
