/*
 * Forwards the screen's size, resizing and capture to the shared screen render texture, so that
 * only the full-screen flag is kept here.
 */
#include "engine/render/Screen.h"

namespace Engine::Screen {
static bool fullScreen = true;

int Width() { return RenderTexture::Screen().Width(); }

int Height() { return RenderTexture::Screen().Height(); }

bool IsFullScreen() { return fullScreen; }

void SetResolution(int width, int height) {
    RenderTexture& screen = RenderTexture::Screen();
    if (width == screen.Width() && height == screen.Height()) return;
    // SetSize throws while the texture is created, so the release has to come first.
    screen.Release();
    screen.SetSize(std::max(width, 1), std::max(height, 1));
}

void SetResolution(int width, int height, bool full) {
    fullScreen = full;
    SetResolution(width, height);
}

Ref<Texture> Capture() {
    auto* picture = new Texture(Width(), Height(), "Screen");
    picture->format = TextureFormat::Rgb24;
    // An empty span means the screen isn't created; SetPixels would throw on it, as the count
    // doesn't match.
    if (auto pixels = RenderTexture::Screen().Pixels(); !pixels.empty()) picture->SetPixels(pixels);
    return picture;
}
} // namespace Engine::Screen
