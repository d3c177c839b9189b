#pragma once
#include "engine/scene/Component.h"

namespace Engine {
class Camera;
class RawImage;
} // namespace Engine

namespace Game::Timeline {
// Draws its camera into a texture, which up to three images of the timeline show.
class TL_CameraRendererToTexture : public Engine::Component {
  public:
    Engine::Ref<Engine::RawImage> targetImage1;
    Engine::Ref<Engine::RawImage> targetImage2;
    Engine::Ref<Engine::RawImage> targetImage3;
    Engine::Ref<Engine::Camera> curCamera; // else the one beside it

    void Enabled() override;
    void Disabled() override;

    DESCRIBE(TL_CameraRendererToTexture, (Engine::Component), targetImage1, targetImage2, targetImage3, curCamera)
};

// Lets its camera follow one of the cameras beside it: "Camera007" or "Camera7" for the number 7, which a timeline may
// change at any time.
class TL_CopyCameraParams : public Engine::Component {
  public:
    int cameraId = 0;

    void Created() override;
    void LateFrame() override;

  private:
    int curCameraId = -1;
    Engine::Ref<Engine::Camera> selfCamera;
    Engine::Ref<Engine::Camera> targetCamera;

    DESCRIBE(TL_CopyCameraParams, (Engine::Component), cameraId)
};
} // namespace Game::Timeline
