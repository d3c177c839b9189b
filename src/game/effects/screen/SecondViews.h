#pragma once
#include "engine/math/Color.h"
#include "engine/render/ImageEffect.h"

// Effects that render the scene once more, in another way.
namespace Engine {
class RawImage;
}

// Replaces the picture by a view in which one shader draws everything.
class CameraOverdrawRender : public Engine::ImageEffect {
  public:
    Engine::Ref<Engine::Shader> overdrawShader;
    Engine::Ref<Engine::Material> colorMaterial; // may be null

    // Returns the second camera, which is created on first use.
    Engine::Ref<Engine::Camera> OverdrawCamera();
    void SetupOverdrawCamera();

    void Apply(const Engine::Ref<Engine::RenderTexture>& picture,
               const Engine::Ref<Engine::RenderTexture>& target) override;
    void Destroyed() override;

  private:
    Engine::Ref<Engine::Camera> overdrawCamera;

    DESCRIBE_CLASS(CameraOverdrawRender, (Engine::ImageEffect)) {
        MEMBERS(CameraOverdrawRender, overdrawShader, colorMaterial, SetupOverdrawCamera)
        d.Property("OverdrawCamera", &CameraOverdrawRender::OverdrawCamera);
    }
};

// Takes one picture through the main camera each time it is enabled, and shows it on a raw image.
class CameraScreenShot : public Engine::Component {
  public:
    Engine::Ref<Engine::RawImage> screenShot;
    Engine::Ref<Engine::Material> filterMtl; // may be null

    // Takes the picture.
    void KaCa();

    void Enabled() override;
    void LateFrame() override;
    void Disabled() override;

  private:
    Engine::Ref<Engine::RenderTexture> rt;
    bool done = false;

    DESCRIBE(CameraScreenShot, (Engine::Component), screenShot, filterMtl, KaCa)
};

// On the cafe's camera: highlights the item being previewed, and outlines the objects of one layer.
class OutlineRendererTexture : public Engine::ImageEffect {
  public:
    using CameraRef = Engine::Ref<Engine::Camera>;
    using TextureRef = Engine::Ref<Engine::RenderTexture>;

    CameraRef MainCamera; // the main camera unless set

    bool useOutline = false;
    std::string cullingMask = "Outline";
    Engine::Ref<Engine::Material> outlineMat;
    Engine::Color outlineColor;
    float outlineWidth = 0; // thousandths of the picture
    int iterations = 0;
    float blendFactor = 0.6f;
    bool useBackRender = false; // the outline material also gets a picture of the back layer
    std::string backRenderMask = "backRender";

    bool useYulan = true; // the preview highlight
    std::string yulanMask = "Distortion";
    int YuLanRenderType = 2; // the material's pass that composites
    float yulanWidth = 1;    // thousandths of the picture

    void SetUseOutline(bool paramUseOutline) { useOutline = paramUseOutline; }

    // Each makes `camera` the MainCamera and sets up one of the helper cameras like it.
    void BindCamera(const CameraRef& camera);
    void BindYuLanCamera(const CameraRef& camera);
    void BindBackCamera(const CameraRef& camera);

    // Moves the outline's cameras to the MainCamera.
    void Follow();

    void Created() override;
    void Apply(const TextureRef& picture, const TextureRef& target) override;
    void Destroyed() override;

  private:
    void Bind(const CameraRef& camera, CameraRef& helper, std::string_view name, std::string_view layer);
    TextureRef WithPreview(const TextureRef& picture, int width, int height);
    void Outline(const TextureRef& picture, const TextureRef& target, int width, int height);

    CameraRef outlineCamera;
    CameraRef YuLanCamera;
    CameraRef backCamera;
    Engine::Ref<Engine::Material> yulanMat;

    DESCRIBE(OutlineRendererTexture, (Engine::ImageEffect), MainCamera, useOutline, cullingMask, outlineMat,
             outlineColor, outlineWidth, iterations, blendFactor, useBackRender, backRenderMask, useYulan, yulanMask,
             YuLanRenderType, yulanWidth, SetUseOutline, BindCamera, BindYuLanCamera, BindBackCamera, Follow)
};
