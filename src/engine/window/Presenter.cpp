/*
 * Brings the finished picture into the window in one of two ways, chosen once in the constructor.
 * With a renderer, the picture goes into a streaming texture that is stretched over its place;
 * without one, it is copied or scaled into the window's surface. Both ways turn the rows over,
 * because the picture starts with its lowest row, and both take their place from PlaceIn.
 */
#include "engine/window/Presenter.h"
#include "engine/Error.h"
#include "engine/paint/PixelWords.h"
#include "engine/render/Texture.h"
#include <algorithm>
#include <array>
#include <cstring>
#include <string_view>

namespace Engine {
namespace {
constexpr Int2 NarrowestShape{4, 3};

// Returns true if the renderer of the current context draws with the processor, although it counts as accelerated.
bool IsSoftwareGl() {
    using GetString = const char* (*)(unsigned name);
    constexpr unsigned RendererName = 0x1F01;
    constexpr std::array<std::string_view, 3> SoftwareNames{"llvmpipe", "softpipe", "swrast"};
    // Asks the context that creating the renderer has made current. Without one, or without a
    // readable name, the answer is false and the renderer counts as a card.
    if (!SDL_GL_GetCurrentContext()) return false;
    const auto getString = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
    const char* const found = getString ? getString(RendererName) : nullptr;
    const std::string_view name = found ? found : "";
    return std::ranges::any_of(SoftwareNames, [&](std::string_view one) { return name.find(one) != name.npos; });
}

bool HasCard(SDL_Renderer& renderer) {
    SDL_RendererInfo info;
    const bool isAccelerated = SDL_GetRendererInfo(&renderer, &info) == 0 && info.flags & SDL_RENDERER_ACCELERATED;
    return isAccelerated && !IsSoftwareGl();
}

// Copies a row of pixels, whose lowest byte is red, into one whose lowest byte is blue.
WIDE_LOOPS void CopyTurned(const Color32* from, void* into, int count) {
    const auto* const source = reinterpret_cast<const PixelWords::Word*>(from);
    auto* __restrict const target = static_cast<PixelWords::Word*>(into);
    // Green and alpha stay, red and blue change places: 0xFF332211 becomes 0xFF112233.
    for (int i = 0; i < count; ++i)
        target[i] = (source[i] & 0xFF00FF00) | (source[i] & 0xFF) << 16 | (source[i] >> 16 & 0xFF);
}

// Copies a picture, whose first row is its lowest, into a surface that begins with its highest.
void CopyRows(const RenderTexture& picture, const SDL_Surface& surface, Int2 corner) {
    const int width = picture.Width();
    const int height = picture.Height();
    const Color32* row = picture.Pixels().data();
    char* const pixels = static_cast<char*>(surface.pixels) + corner.x * sizeof(Color32);
    // Fills the target from its lowest row upwards. With corner.y 10 and a height of 3 the rows go
    // to 12, 11 and 10. Nothing is clipped, so the picture must fit.
    for (int y = corner.y + height - 1; y >= corner.y; --y, row += width)
        CopyTurned(row, pixels + std::ptrdiff_t(y) * surface.pitch, width);
}
} // namespace

Presenter::Presenter(SDL_Window& shown) : window(shown) {
    renderer.reset(SDL_CreateRenderer(&window, -1, 0));
    if (!renderer || HasCard(*renderer)) return;
    // The renderer has to go before the surface is asked for, since SDL doesn't allow both on one
    // window.
    renderer.reset();
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0"); // else the surface is shown by the same software
    if (!SDL_GetWindowSurface(&window)) renderer.reset(SDL_CreateRenderer(&window, -1, 0)); // Wayland has none
}

// Members are destroyed in reverse order, so the texture goes before the renderer that it belongs
// to.
Presenter::~Presenter() = default;

SDL_Rect Presenter::PlaceIn(Int2 size) {
    // A window of 1280 by 720 is filled, as 960 exceeds 720. One of 600 by 800 gets a height of
    // 450, with bars of 175 above and below.
    const int height = std::min(size.y, size.x * NarrowestShape.y / NarrowestShape.x);
    return {0, (size.y - height) / 2, size.x, height};
}

void Presenter::Show(const RenderTexture& picture) {
    if (picture.Pixels().empty()) return;
    Int2 size;
    SDL_GetWindowSize(&window, &size.x, &size.y);
    const SDL_Rect place = PlaceIn(size);
    if (renderer)
        ShowByCard(picture, place);
    else
        Copy(picture, place);
}

void Presenter::ShowByCard(const RenderTexture& picture, const SDL_Rect& place) {
    const Int2 size{picture.Width(), picture.Height()};
    // The texture is kept until the picture's size changes.
    if (size != textureSize) {
        texture.reset(
            SDL_CreateTexture(renderer.get(), SDL_PIXELFORMAT_XBGR8888, SDL_TEXTUREACCESS_STREAMING, size.x, size.y));
        if (!texture) throw Error(std::string("The picture can't be shown: ") + SDL_GetError());
        textureSize = size;
    }

    // The picture's first row is its lowest.
    void* rows = nullptr;
    int rowBytes = 0;
    if (SDL_LockTexture(texture.get(), nullptr, &rows, &rowBytes) != 0) return;
    const Color32* row = picture.Pixels().data();
    // Copied row by row, because rowBytes may be larger than a row of pixels.
    for (int y = size.y - 1; y >= 0; --y, row += size.x)
        std::memcpy(static_cast<char*>(rows) + std::ptrdiff_t(y) * rowBytes, row, size.x * sizeof(Color32));
    SDL_UnlockTexture(texture.get());

    // Also wipes the bars, which the copy below doesn't cover.
    SDL_RenderClear(renderer.get());
    SDL_RenderCopy(renderer.get(), texture.get(), nullptr, &place);
    SDL_RenderPresent(renderer.get());
}

void Presenter::Copy(const RenderTexture& picture, const SDL_Rect& place) {
    // Fetched anew for each picture, since a resize makes the old surface invalid.
    SDL_Surface* const surface = SDL_GetWindowSurface(&window);
    if (!surface) return; // the window is being closed

    const bool hasBars = place.h < surface->h;
    if (hasBars) SDL_FillRect(surface, nullptr, 0);
    // The surface is checked too, as its size may differ from the one that Show has read.
    const bool fits = picture.Width() == place.w && picture.Height() == place.h && place.w <= surface->w &&
                      place.y + place.h <= surface->h;
    if (fits && surface->format->format == SDL_PIXELFORMAT_RGB888) {
        CopyRows(picture, *surface, {place.x, place.y});
    } else {
        const Owned<SDL_Surface> copy(
            SDL_CreateRGBSurfaceWithFormat(0, picture.Width(), picture.Height(), 32, SDL_PIXELFORMAT_RGB888),
            SDL_FreeSurface);
        if (!copy) return;
        CopyRows(picture, *copy, {});
        // A copy, because SDL writes the clipped rectangle back into it.
        SDL_Rect target = place;
        SDL_BlitScaled(copy.get(), nullptr, surface, &target);
    }
    SDL_UpdateWindowSurface(&window);
}
} // namespace Engine
