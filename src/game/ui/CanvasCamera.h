#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/render/Camera.h"
#include "engine/routine/Event.h"
#include "engine/ui/UiEvents.h"

namespace Engine {
struct BloomEffect;
}

namespace Game {
// The camera that draws the user interface. It is made once and outlives the scenes.
class CanvasCamera {
  public:
    using CameraPtr = Engine::Ref<Engine::Camera>;

    // Does nothing once it has succeeded.
    static void Initialize();

    // Forgets the root of the scene that is ending.
    static void Clear();

    // Comes first in Clear, for what shows models in front of the interface.
    static inline Engine::Event<void()> BeforeClear;

    static const CameraPtr& Camera() { return camera; }

    static void SetCamera(const CameraPtr& value) { camera = value; }

    // Returns the scene's object "UI", below which screens are placed; it is made when missing.
    static Engine::Ref<Engine::SceneObject> Root();

    // Lets this camera draw a panel: its canvas, and the effects in it. Does nothing while there is no camera.
    static void ShowPanel(const Engine::Ref<Engine::SceneObject>& panel);

    static float ScreenAspectRatio();
    static bool IsPointerOverUI();
    static void SetBlurCameraEnabled(bool enable);

    // Returns the UI under the pointer, front first. The list is valid until the next call.
    static const std::vector<Engine::UiHit>& GetPointedObject();

    static inline Engine::Ref<Engine::BloomEffect> Bloom;
    static inline CameraPtr BlurCamera;

    DESCRIBE_CLASS(CanvasCamera, ()) {
        MEMBERS(CanvasCamera, Initialize, Clear, ShowPanel, SetBlurCameraEnabled, GetPointedObject, Bloom, BlurCamera)
        d.Property("Camera", &CanvasCamera::Camera, &CanvasCamera::SetCamera);
        d.Property("Root", &CanvasCamera::Root);
        d.Property("ScreenAspectRatio", &CanvasCamera::ScreenAspectRatio);
        d.Property("IsPointerOverUI", &CanvasCamera::IsPointerOverUI);
    }

  private:
    static inline CameraPtr camera;
    static inline Engine::Ref<Engine::SceneObject> root;
    static inline std::vector<Engine::UiHit> ret;
};

// The camera behind all others, which films and stills are shown through. It outlives the scenes, too.
class BackgoundCamera {
  public:
    static void Initialize();
    static void Blur(bool show);

    static inline Engine::Ref<Engine::Camera> Camera;

    DESCRIBE(BackgoundCamera, (), Initialize, Blur, Camera)
};

// Shows a 3-D effect over or under the UI, through a camera of its own that stands far from everything else.
class UIEffectCamera : public Engine::Component {
  public:
    // Shows the effect of a prefab path; `order` is the camera's depth. Each path has one camera, which is reused.
    static void Spawn(const std::string& effect, float x, float y, float scale, float order);
    static void HideAll();

    void Init(const std::string& path);
    void Show(float x, float y, float scale, float order);

    void Created() override;
    void Destroyed() override;

    DESCRIBE(UIEffectCamera, (Engine::Component), Spawn, HideAll, Init, Show)

  private:
    static inline Engine::OrderedMap<std::string, Engine::Ref<UIEffectCamera>> loaded;
    static inline float positionX = 0; // of the next new camera

    Engine::Ref<Engine::Camera> renderCamera;
    Engine::Ref<Engine::SceneObject> anchor;
    std::string id;
};
} // namespace Game
