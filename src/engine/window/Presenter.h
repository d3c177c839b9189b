#pragma once
#include "engine/math/Vec.h"
#include <SDL.h>
#include <memory>

namespace Engine {
class RenderTexture;

// Shows the game's picture in a window. A graphics card stretches it over its place. Without one the picture is copied
// into the window's surface, since the software that stands in for a card takes longer than painting the picture.
class Presenter {
  public:
    explicit Presenter(SDL_Window& window);
    ~Presenter();

    void Show(const RenderTexture& picture);

    // Returns the part of a window that holds the picture: all of it, unless the window is narrower than the screens of
    // the game are made for.
    static SDL_Rect PlaceIn(Int2 window);

  private:
    template <class T>
    using Owned = std::unique_ptr<T, void (*)(T*)>;

    void ShowByCard(const RenderTexture& picture, const SDL_Rect& place);
    void Copy(const RenderTexture& picture, const SDL_Rect& place);

    SDL_Window& window;
    Owned<SDL_Renderer> renderer{nullptr, SDL_DestroyRenderer}; // of a graphics card
    Owned<SDL_Texture> texture{nullptr, SDL_DestroyTexture};
    Int2 textureSize;
};
} // namespace Engine
