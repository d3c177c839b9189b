#pragma once
#include "engine/render/Texture.h"
#include "engine/routine/Routine.h"
#include "engine/tween/Tween.h"
#include "game/ui/widgets/OwnedAsset.h"

namespace Engine {
struct BlurEffect;
class RawImage;
} // namespace Engine

namespace Game {
// Shows a part of the 3-D scene in the interface: its camera draws one layer into a texture for a raw image.
class UI_GameRT : public Engine::Component {
  public:
    Engine::Ref<Engine::Camera> camera;
    Engine::Ref<Engine::SceneObject> root; // what is drawn
    Engine::Ref<Engine::RenderTexture> renderTexture;
    float rtScale = 1; // the texture's size, as a share of the screen's
    Engine::Ref<Engine::BlurEffect> blurOptimized;

    // Makes the texture, unless there is one.
    void Show();
    // Lets go of the texture.
    void Destroy();
    // Moves `root` to a layer, and lets the camera see that alone.
    void SetCullingMask(const std::string& layerName) const;
    void RenderToRawImage(const Engine::Ref<Engine::RawImage>& raw) const;

    void SetActive(bool active) const { Object()->SetActive(active); }

    void SetDepth(int depth) const;
    Engine::Tween DoBlur(const Engine::Ref<Engine::BlurEffect>& blur, float startBlur, float endStart, float duration,
                         Engine::Ease ease, const Engine::Callback<void()>& pEnd) const;

    void Created() override;

    void Destroyed() override { Destroy(); }

    DESCRIBE_CLASS(UI_GameRT, (Engine::Component)) {
        MEMBERS(UI_GameRT, camera, root, rtScale, blurOptimized, Show, Destroy, SetCullingMask, RenderToRawImage,
                SetActive, SetDepth, DoBlur)
        d.Member("renderTexture", &UI_GameRT::renderTexture, Engine::NotSaved);
    }
};

// Shows what three cameras see in three raw images.
class UIWeaponRender : public Engine::Component {
  public:
    Engine::Ref<Engine::RawImage> objc, objc1, objc2;
    Engine::Ref<Engine::Camera> camera, camera1, camera2;

    void Created() override;

  private:
    OwnedAsset<Engine::RenderTexture> renderText, renderText1, renderText2;

    DESCRIBE(UIWeaponRender, (Engine::Component), objc, objc1, objc2, camera, camera1, camera2)
};

// Takes pictures of the finished frame.
class CaptureScreen : public Engine::Component {
  public:
    using Receiver = Engine::Callback<void(Engine::Ref<Engine::Texture>)>;

    static constexpr int TurnedClockwise = 1; // a mode; any other leaves the picture upright

    // Hands the picture over at the end of the frame. The next capture overwrites it.
    static void TakeShot(const Receiver& onLoaded, int mode);
    // Writes a PNG file. Throws unless the path lies in the data folder.
    static void Save(const std::string& sPath, const Engine::Ref<Engine::Texture>& tex);

  private:
    void Init();
    Engine::Routine TakeShotAsync(Receiver onLoaded, int mode);
    void Turn() const;

    static inline Engine::Ref<CaptureScreen> Ins;

    OwnedAsset<Engine::Texture> texW; // of the screen's size
    OwnedAsset<Engine::Texture> texH; // the same, turned

    DESCRIBE(CaptureScreen, (Engine::Component), TakeShot, Save)
};
} // namespace Game
