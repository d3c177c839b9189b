#pragma once
#include "engine/math/Vec.h"
#include "features/live2d/config/Live2DAction.h"

namespace Engine {
class Live2DRenderer;
}

namespace Game {
class Live2DModel;

// An action of a model, with the renderers of the drawable that is touched for it.
class L2DActionInfo {
  public:
    using RendererPtr = Engine::Ref<Engine::Live2DRenderer>;

    static std::vector<L2DActionInfo> AllOf(const Live2DModel& model);

    std::shared_ptr<Live2D::Action> cfg;
    std::vector<RendererPtr> renderers;

    RendererPtr GetActiveRenderer() const; // the first that shows, or null

    DESCRIBE(L2DActionInfo, (), cfg, renderers, GetActiveRenderer)
};

// What one finger does on a model. Positions are in the model's own units, unless they say otherwise.
class L2DTouchInfo {
  public:
    using ParameterPtr = Engine::Ref<Engine::Live2DParameter>;

    explicit L2DTouchInfo(int index) : idx(index) {}

    int idx = 0; // 0 for the first finger, 1 for the second
    int fingerId = -1;
    std::shared_ptr<Live2D::Action> cfg;       // what the finger is on
    std::shared_ptr<Live2D::Action> curAction; // what she plays for it
    Engine::Vec3 worldPosition;
    Engine::Vec3 deltaPos;           // the finger
    Engine::Vec3 pointerPosition;    // where it went down
    Engine::Vec2 lastTouchPos;       // in pixels
    Engine::Vec2 maxDelta, minDelta; // how far it has been from there
    bool isDragging = false;
    bool isTouchHead = false; // it pats the head
    bool isTouchHand = false;
    int touchHeadCount = 0; // rubs
    bool sendPointerDown = false;
    bool hitting = false;                             // she reacts
    ParameterPtr pointerParameter, pointerParameter2; // driven by the drag, along its two axes

    L2DTouchInfo& SetAction(std::shared_ptr<Live2D::Action> action);
    // The drag has gone far enough for a second finger to join in.
    bool IsValidTouch() const;
    void Clear();

    DESCRIBE_CLASS(L2DTouchInfo, ()) {
        MEMBERS(L2DTouchInfo, idx, fingerId, cfg, curAction, worldPosition, deltaPos, pointerPosition, lastTouchPos,
                maxDelta, minDelta, isDragging, isTouchHead, isTouchHand, touchHeadCount, sendPointerDown, hitting,
                pointerParameter, pointerParameter2, SetAction, IsValidTouch, Clear)
        d.Constructor(Engine::Takes<int>{});
    }
};
} // namespace Game
