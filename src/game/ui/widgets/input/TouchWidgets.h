#pragma once
#include "engine/math/Vec.h"
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include <optional>
#include <vector>

namespace Engine {
class Canvas;
}

namespace Game {
// A probe: tells of every press what lies under it, first UI and then 3D objects. Its child "Mask" shows while it is
// enabled, and is never listed.
class TouchHelper : public Engine::Component {
  public:
    using Objects = std::vector<Engine::Ref<Engine::SceneObject>>;

    void SetClickCallBack(Engine::Callback<void(Objects)> callback) { ClickCallback = std::move(callback); }

    // Probes a point of the screen.
    void OnClick(float x, float y) const;

    void Enabled() override;
    void Frame() override;
    void Disabled() override;

  private:
    Engine::Callback<void(Objects)> ClickCallback;

    DESCRIBE(TouchHelper, (Engine::Component), SetClickCallBack, OnClick)
};
} // namespace Game

// Lets two fingers zoom a picture around the point between them. The picture always fills its parent's rectangle.
class UITouchScale : public Engine::Component {
  public:
    float maxscale = 1.5f;
    float minscale = 0.5f;                          // becomes the scale at which the picture just covers its frame
    float changerate = 1;                           // scale for each hundred pixels
    Engine::Ref<Engine::Canvas> canvas;             // whose camera sees it; else the one above the picture
    Engine::Ref<Engine::SceneObject> ZoomTransform; // the picture; else the own object

    // Pushes the picture back until it covers its frame.
    void SelfAdapt() const;

    void Created() override;
    void Frame() override;

    void Disabled() override { lastDistance.reset(); }

  private:
    void Zoom(Engine::Vec2 firstTouch, Engine::Vec2 secondTouch);

    Engine::Vec2 zoomSize;
    Engine::Vec2 parentSize;
    std::optional<float> lastDistance; // pixels between the fingers, while two are down

    DESCRIBE(UITouchScale, (Engine::Component), maxscale, minscale, changerate, canvas, ZoomTransform, SelfAdapt)
};
