#pragma once
#include "engine/math/Rect.h"
#include "engine/render/Texture.h"
#include <unordered_map>

namespace Engine {
class Font;

// The letters of a font in one texture, so that a string is one mesh. It grows as needed, which moves the texture
// coordinates of all: whoever uses them compares the version.
class GlyphSheet {
  public:
    static GlyphSheet& Of(Font& font);

    const Ref<Texture>& Picture() const { return sheet; }

    std::uint32_t Version() const { return version; }

    Rect UvOf(Font& font, char32_t letter, int size); // as texture coordinates; no width for blanks

  private:
    Rect Add(const Texture& glyph);
    void Grow(int height);
    Ref<Texture> sheet;
    std::uint32_t version = 1;
    std::unordered_map<std::uint64_t, Rect> places; // in pixels, by size and letter
    int x = 0, y = 0, rowHeight = 0;                // where the next one goes
};
} // namespace Engine
