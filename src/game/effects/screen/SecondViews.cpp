/*
 * Three effects that render the scene again into temporary textures and blit the result. The
 * overdraw view and the outlines use helper cameras, which Imitate sets up like a source camera,
 * while the screenshot borrows the main camera itself. Textures go back to the pool once the blits
 * that read them are done; the screenshot's result is held until the component is disabled.
 */
#include "game/effects/screen/SecondViews.h"
#include "engine/reflect/Register.h"
#include "engine/render/Drawing.h"
#include "engine/render/Screen.h"
#include "engine/scene/Layers.h"
#include "engine/ui/Image.h"
#include "game/assets/Assets.h"
#include "game/effects/screen/HelperCameras.h"

REGISTER(CameraOverdrawRender, CameraScreenShot, OutlineRendererTexture)

using namespace Engine;
namespace HelperCameras = Game::HelperCameras;

namespace {
constexpr int DepthBits = 24;
constexpr float Thousandth = 0.001f;

// Leaves the camera without a target. The temporary texture can then be given back, and
// HelperCameras::Destroy won't find it in the camera. A camera that had a target of its own would
// lose it.
void RenderInto(Camera& camera, const Ref<RenderTexture>& texture, const Ref<Shader>& replacement = {}) {
    camera.target = texture;
    camera.Render(replacement);
    camera.target = nullptr;
}

void TakePose(const Ref<Camera>& camera, const Ref<Camera>& from) {
    if (!camera || !from) return;
    camera->Object()->SetPosition(from->Object()->Position());
    camera->Object()->SetRotation(from->Object()->Rotation());
}

// Makes a helper camera see what `source` sees, on a plain background.
void Imitate(const Ref<Camera>& helper, const Ref<Camera>& source, Color background) {
    // The copy comes first, because it would overwrite the settings below.
    helper->CopyFrom(*source);
    helper->target = nullptr;
    helper->clearing = Clearing::Color;
    helper->background = background;
    TakePose(helper, source);
}

Ref<RenderTexture> Temporary(int width, int height) {
    return RenderTexture::Temporary(width, height, 0, TextureFormat::Argb32);
}
} // namespace

Ref<Camera> CameraOverdrawRender::OverdrawCamera() {
    if (!overdrawCamera) overdrawCamera = HelperCameras::New("OverdrawCamera", Color::Black);
    return overdrawCamera;
}

// Needs a Camera on the same object. The settings are copied anew for each picture, so the view
// follows that camera's changes.
void CameraOverdrawRender::SetupOverdrawCamera() { Imitate(OverdrawCamera(), Object()->Get<Camera>(), Color::Black); }

void CameraOverdrawRender::Apply(const Ref<RenderTexture>&, const Ref<RenderTexture>& target) {
    const auto view = RenderTexture::Temporary(Screen::Width(), Screen::Height(), DepthBits);
    // Must come before the rendering: it also creates the camera that is dereferenced next.
    SetupOverdrawCamera();
    RenderInto(*overdrawCamera, view, overdrawShader);
    Drawing::Blit(view, target, colorMaterial);
    RenderTexture::GiveBack(view);
}

void CameraOverdrawRender::Destroyed() { HelperCameras::Destroy(overdrawCamera); }

void CameraScreenShot::Enabled() {
    done = false;
    // The raw image gets this texture at once, but it is filled only in LateFrame.
    rt = RenderTexture::Temporary(Screen::Width(), Screen::Height(), 0, TextureFormat::Default, /*samples=*/4);
    if (screenShot) screenShot->SetTexture(rt);
}

void CameraScreenShot::LateFrame() {
    // The flag is set before the attempt, so there is one attempt per enabling even if KaCa
    // returns early.
    if (!std::exchange(done, true)) KaCa();
}

void CameraScreenShot::KaCa() {
    const Ref<Camera> camera = Camera::Main();
    // A main camera that already renders into a texture is left alone, since RenderInto would
    // clear its target.
    if (!rt || !camera || camera->target) return;

    const auto picture = RenderTexture::Temporary(rt->Width(), rt->Height(), DepthBits);
    RenderInto(*camera, picture);
    Drawing::Blit(picture, rt, filterMtl);
    RenderTexture::GiveBack(picture);
}

// `rt` becomes null as the texture is given back, so a later KaCa returns without drawing into it.
void CameraScreenShot::Disabled() { RenderTexture::GiveBack(std::exchange(rt, nullptr)); }

void OutlineRendererTexture::Created() {
    if (!MainCamera) MainCamera = Camera::Main();
    BindCamera(MainCamera);
    BindYuLanCamera(MainCamera);
    yulanMat = Game::Assets::Load<Material>("Assets/_Game/AssetBundle/Shaders/Shader_major/NCafeYuLanRT.mat",
                                            Game::Cache::Unload::Temp10);
}

void OutlineRendererTexture::Destroyed() {
    for (const CameraRef& helper : {outlineCamera, YuLanCamera, backCamera}) HelperCameras::Destroy(helper);
}

// Stores the camera even when it is null, and then leaves the helper as it was. An existing helper
// is set up again rather than replaced, so this can be called for each change of camera.
void OutlineRendererTexture::Bind(const CameraRef& camera, CameraRef& helper, std::string_view name,
                                  std::string_view layer) {
    MainCamera = camera;
    if (!camera) return;
    if (!helper) helper = HelperCameras::New(name, {});
    helper->Object()->SetMark(ToolMark::HiddenInLists);
    Imitate(helper, camera, {});
    helper->layers = static_cast<int>(Layers::Mask({layer}));
    // Set again because Imitate has copied the source's values over those from HelperCameras::New.
    helper->hasHdr = helper->hasMultisampling = false;
}

void OutlineRendererTexture::BindCamera(const CameraRef& camera) {
    Bind(camera, outlineCamera, "outlineCamera", cullingMask);
}

void OutlineRendererTexture::BindYuLanCamera(const CameraRef& camera) {
    Bind(camera, YuLanCamera, "yulanCamera", yulanMask);
}

void OutlineRendererTexture::BindBackCamera(const CameraRef& camera) {
    // Once the back camera exists, this does nothing, not even change MainCamera. Later moves come
    // from Follow.
    if (useBackRender && !backCamera) Bind(camera, backCamera, "backCamera", backRenderMask);
}

void OutlineRendererTexture::Follow() {
    if (useOutline) TakePose(outlineCamera, MainCamera);
    if (useBackRender) TakePose(backCamera, MainCamera);
}

void OutlineRendererTexture::Apply(const TextureRef& picture, const TextureRef& target) {
    // The extra textures have half the picture's size: 1920 x 1080 gives 960 x 540, a quarter of
    // the pixels.
    const int width = picture->Width() / 2;
    const int height = picture->Height() / 2;
    const TextureRef previewed = useYulan && YuLanCamera && yulanMat ? WithPreview(picture, width, height) : nullptr;
    // The preview comes first, so that the outline is laid over the picture that already contains
    // it.
    const TextureRef& source = previewed ? previewed : picture;

    if (useOutline && outlineMat && outlineCamera)
        Outline(source, target, width, height);
    else
        Drawing::Blit(source, target);
    if (previewed) RenderTexture::GiveBack(previewed);
}

// Returns a temporary texture, which the caller gives back.
Ref<RenderTexture> OutlineRendererTexture::WithPreview(const TextureRef& picture, int width, int height) {
    // Used twice: first for the bare view of the previewed layer, then for the finished picture.
    // The lines must be drawn from it before the second use overwrites it.
    const TextureRef item = Temporary(width, height);
    const TextureRef lines = Temporary(width, height);
    // Only the pose is refreshed here; other settings of the camera date from the last
    // BindYuLanCamera.
    TakePose(YuLanCamera, MainCamera);
    RenderInto(*YuLanCamera, item);
    Drawing::Blit(item, lines, yulanMat, /*pass=*/0);

    // A width of 1 becomes a radius of 0.001.
    yulanMat->SetFloat("_Radius", yulanWidth * Thousandth);
    yulanMat->SetTexture("_LineTex", lines);
    Drawing::Blit(picture, item, yulanMat, YuLanRenderType);
    RenderTexture::GiveBack(lines);
    return item;
}

void OutlineRendererTexture::Outline(const TextureRef& picture, const TextureRef& target, int width, int height) {
    // Creates the back camera if `useBackRender` was switched on since the last picture.
    BindBackCamera(MainCamera);
    Follow();
    const TextureRef layer = Temporary(width, height);
    const TextureRef outline = Temporary(width, height);
    RenderInto(*outlineCamera, layer);

    outlineMat->SetColor("_Color", outlineColor);
    outlineMat->SetFloat("_Radius", outlineWidth * Thousandth);
    outlineMat->SetFloat("_BlendFactor", blendFactor);
    outlineMat->SetInt("_Iterations", iterations);
    // The outline is extracted before the back camera reuses `layer`, which would wipe out the
    // objects it is made from.
    Drawing::Blit(layer, outline, outlineMat, /*pass=*/0);
    outlineMat->SetTexture("_RealTex", outline);

    if (useBackRender && backCamera) {
        RenderInto(*backCamera, layer);
        outlineMat->SetTexture("_BackRenderTex", layer);
    }
    Drawing::Blit(picture, target, outlineMat, /*pass=*/1);
    // Both textures are still read by the material in the last pass, so they can't be given back
    // earlier.
    RenderTexture::GiveBack(layer);
    RenderTexture::GiveBack(outline);
}
