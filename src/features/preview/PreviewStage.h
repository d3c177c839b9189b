#pragma once
#include "engine/render/Camera.h"
#include "engine/routine/Callback.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/animation/Motions.h"

namespace Game {
// Where models stand in front of the interface: the canvas camera's children "Anchor", for what is shown, and "Cache".
// All previews share them.
class PreviewStage : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Action = Engine::Callback<void()>;

    Engine::Ref<Engine::Camera> previewCamera;
    ObjectPtr anchor;
    ObjectPtr cache;
    Engine::Ref<CircleRotate> rotator; // turns the anchor while it is enabled

    void Created() override;

  protected:
    void Rotate(bool isRotating);
    void MoveAnchor(Engine::Vec3 offset, float duration, const Action& onFinish);
    void SetStageActive(bool isActive);
    // Load a model as the parent's last child; AddModel puts it on the layer "ShowModel". Null if it can't be loaded.
    static ObjectPtr LoadModel(const std::string& path, const ObjectPtr& parent);
    static ObjectPtr AddModel(const std::string& path, const ObjectPtr& parent);
    static void DestroyChildren(const ObjectPtr& parent);

    DESCRIBE(PreviewStage, (Engine::Component), previewCamera, anchor, cache, rotator)
};

// The methods that every preview offers to scripts. Without its component on the canvas camera they do nothing.
template <class Preview>
class PreviewOperations : public PreviewStage {
  public:
    static inline Engine::Ref<Preview> ins;

    static void Initialize() {
        if (CanvasCamera::Camera()) ins = CanvasCamera::Camera()->Object()->template Get<Preview>();
    }

    static void ToggleRotate(bool rotating) {
        if (ins) ins->Rotate(rotating);
    }

    static void SetRotation(float x, float y, float z) {
        if (ins) ins->anchor->SetLocalAngles({x, y, z});
    }

    static void SetScale(float x) {
        if (ins) ins->anchor->SetLocalScale(Engine::Vec3::One * x);
    }

    // Glides, or jumps if the duration isn't above 0, and then calls `onFinish`.
    static void Move(Engine::Vec3 offset, float duration, const Action& onFinish) {
        if (ins) ins->MoveAnchor(offset, duration, onFinish);
    }
};
} // namespace Game
