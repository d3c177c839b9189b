/*
 * Carries what cameras draw into textures that the interface or a receiver can use. The scene view
 * borrows a temporary texture between showing and destroying, so it must be shown before its
 * texture is given to an image. The weapon view makes three textures of its own at creation and
 * keeps them. Captures run as a routine on one shared object, which waits for the end of the
 * frame, reads the screen and hands over the picture, turned if asked.
 */
#include "game/ui/widgets/views/RenderViews.h"
#include "core/InDataFolder.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/ImageEffect.h"
#include "engine/render/Screen.h"
#include "engine/scene/Layers.h"
#include "engine/ui/Image.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"

REGISTER(Game::UI_GameRT, Game::UIWeaponRender, Game::CaptureScreen)

using namespace Engine;

namespace Game {
// A part of the scene

void UI_GameRT::Created() {
    if (camera) blurOptimized = camera->Object()->Get<BlurEffect>();
}

void UI_GameRT::Show() {
    // A texture that exists is kept, so a new rtScale takes effect only after Destroy.
    if (renderTexture) return;
    // At least one pixel, so that a tiny scale still gives a valid size.
    const auto scaled = [this](int pixels) { return std::max(Cut(rtScale * pixels), 1); };
    renderTexture = RenderTexture::Temporary(scaled(Screen::Width()), scaled(Screen::Height()), /*depthBits=*/0,
                                             TextureFormat::Argb32);
    camera->target = renderTexture;
}

void UI_GameRT::Destroy() {
    if (!renderTexture) return;
    // Detached first, since a texture that was given back may go to another user. A target that
    // was set to something else in the meantime stays.
    if (camera && camera->target == renderTexture) camera->target = nullptr;
    RenderTexture::GiveBack(std::exchange(renderTexture, nullptr));
}

void UI_GameRT::SetCullingMask(const std::string& layerName) const {
    const int layer = Engine::Layers::Number(layerName);
    // Has to come before the shift, which is undefined for a negative count.
    if (layer < 0) {
        Logger::Error("UI_GameRT: there is no layer \"{0}\"", layerName);
        return;
    }
    // The mask has one bit for each layer: layer 5 gives 32.
    camera->layers = static_cast<int>(1u << layer);
    Utils::setLayer(root, layer);
}

void UI_GameRT::RenderToRawImage(const Ref<RawImage>& raw) const { raw->SetTexture(renderTexture); }

void UI_GameRT::SetDepth(int depth) const { camera->depth = static_cast<float>(depth); }

Tween UI_GameRT::DoBlur(const Ref<BlurEffect>& blur, float startBlur, float endStart, float duration, Ease ease,
                        const Callback<void()>& pEnd) const {
    // Set at once, so that the tween starts from this value.
    blur->size = startBlur;
    return Tween::Member(blur, "size", endStart, duration).Ease(ease).OnComplete(pEnd);
}

// Weapons

static void Connect(const Ref<Camera>& camera, OwnedAsset<RenderTexture>& texture, const Ref<RawImage>& image) {
    // The size is that of the screen at this moment. The texture is made even if the camera or the
    // image is not set.
    texture.Reset(new RenderTexture(Screen::Width(), Screen::Height(), /*depthBits=*/0));
    if (camera) camera->target = texture.Get();
    if (image) image->SetTexture(texture.Get());
}

void UIWeaponRender::Created() {
    Connect(camera, renderText, objc);
    Connect(camera1, renderText1, objc1);
    Connect(camera2, renderText2, objc2);
}

// Captures

void CaptureScreen::TakeShot(const Receiver& onLoaded, int mode) {
    // On a server the receiver is never called.
    if (!onLoaded || RunState::IsServer()) return;
    if (!Ins) Ins = Scene::New("CaptureScreen")->Add<CaptureScreen>();
    Ins->Start(Ins->TakeShotAsync(onLoaded, mode));
}

void CaptureScreen::Save(const std::string& sPath, const Ref<Texture>& tex) {
    // Throws before anything is written.
    CheckInDataFolder(sPath);
    File::Write(sPath, tex->ToPng());
}

void CaptureScreen::Init() {
    texW.Reset(new Texture(Screen::Width(), Screen::Height()));
    texH.Reset(new Texture(Screen::Height(), Screen::Width()));
    texW->format = texH->format = TextureFormat::Rgb24;
}

// The receiver is taken by value, because the routine goes on after the caller has returned and a
// reference could dangle.
Routine CaptureScreen::TakeShotAsync(Receiver onLoaded, int mode) {
    co_await EndOfFrame();
    // The textures are reused from capture to capture and made anew only when the screen's size
    // has changed.
    if (!texW || texW->Width() != Screen::Width() || texW->Height() != Screen::Height()) Init();

    texW->ReadTarget({0, 0, Screen::Size().x, Screen::Size().y}, 0, 0);
    if (mode == TurnedClockwise) Turn();
    onLoaded(mode == TurnedClockwise ? texH.Get() : texW.Get());
}

void CaptureScreen::Turn() const {
    const std::span<const Color32> upright = texW->Pixels();
    const std::size_t width = texW->Width();
    const std::size_t height = texW->Height();

    std::vector<Color32> turned(upright.size());
    // The turned picture is height wide, so the pixel at x, y goes to column y of row width - 1 -
    // x. In a picture of 3 by 2, index 0 goes to 2 * 2 + 0 = 4, and index 5 (x = 2, y = 1) to 0 *
    // 2 + 1 = 1.
    for (std::size_t y = 0; y < height; ++y)
        for (std::size_t x = 0; x < width; ++x) turned[(width - 1 - x) * height + y] = upright[y * width + x];
    texH->SetPixels(turned);
}
} // namespace Game
