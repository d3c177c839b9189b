#pragma once
#include "engine/render/Camera.h"
#include "engine/ui/UiPart.h"

namespace Engine {
class Graphic;

DEFINE_ENUM(CanvasMode, int, Overlay, Camera, World)

// Draws the graphics on its object and below, later siblings in front.
class Canvas final : public UiPart, public InstanceList<Canvas> {
  public:
    // The nearest one on an object or above it.
    static Ref<Canvas> Of(const Ref<SceneObject>& object) { return object->Above<Canvas>(); }

    Ref<Canvas> Outermost() const;
    // What its screen points go through; null for an overlay, whose world unit is a pixel.
    Ref<Engine::Camera> EventCamera() const;

    float ScaleFactor() const { return scaleFactor; } // pixels to a canvas unit

    UI_SETTING(CanvasMode, Mode, mode, CanvasMode::Overlay)
    UI_SETTING(Ref<Engine::Camera>, Camera, camera) // is kept in overlay mode; camera mode without one is overlay, too
    UI_SETTING(float, PlaneDistance, planeDistance, 100)

  public:
    int sortingOrder = 0;          // higher ones are in front; of equal ones, the nearer, then the later in the tree
    bool overridesSorting = false; // else a canvas inside another takes part in that one's order
    // Which vertex channels reach the shaders beyond position, colour and uv0: bits for uv1, uv2, uv3, normal, tangent.
    int extraChannels = 0;

    void Created() override;
    void Changed() override;
    void Fit(); // to the screen, or to what its camera sees

    // A graphic in its place in the drawing order.
    struct Shown {
        Graphic* graphic;
        UiScope scope;
    };

    // The canvases that a camera shows, or the overlay ones without one, from the back to the front; one inside another
    // only if it sorts for itself.
    static std::vector<Ref<Canvas>> ShownBy(const Engine::Camera* camera);
    // Its graphics that the camera shows, from the back to the front. Valid until somebody's code runs.
    std::vector<Shown> Graphics(const Engine::Camera* camera) const;
    float DistanceFrom(const Engine::Camera& camera) const;
    // The layer of a canvas holds for its graphics, whatever theirs are. Overlay canvases, without a camera, always
    // show.
    bool IsSeenBy(const Engine::Camera* camera) const;

  private:
    bool IsOverlay() const { return mode == CanvasMode::Overlay || (mode == CanvasMode::Camera && !camera); }

    float scaleFactor = 1;

    DESCRIBE_CLASS(Canvas, (UiPart)) {
        DESCRIBE_SETTING(Canvas, Mode, mode)
        DESCRIBE_SETTING(Canvas, Camera, camera)
        DESCRIBE_SETTING(Canvas, PlaneDistance, planeDistance)
        MEMBERS(Canvas, sortingOrder, overridesSorting, extraChannels, Of, Outermost, EventCamera, ScaleFactor)
    }
};

// Gives the canvas of its object the same size on every screen: as wide as the reference at match 0, as high at 1.
class CanvasScaler final : public UiPart {
  public:
    void Changed() override;
    UI_SETTING(Vec2, Reference, reference, 1280, 720)
    UI_SETTING(float, Match, match, 0)

  private:
    DESCRIBE_CLASS(CanvasScaler, (UiPart)) {
        DESCRIBE_SETTING(CanvasScaler, Reference, reference)
        DESCRIBE_SETTING(CanvasScaler, Match, match)
    }
};

// Fades its object and all below.
class CanvasGroup final : public UiPart {
  public:
    float alpha = 1;

    void Apply(UiScope& scope) const override { scope.alpha *= alpha; }

  private:
    DESCRIBE(CanvasGroup, (UiPart), alpha)
};
} // namespace Engine
