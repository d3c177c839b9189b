#pragma once
#include "engine/Asset.h"
#include "engine/io/Bytes.h"
#include "engine/math/Vec.h"
#include <memory>
#include <unordered_map>

namespace Engine {
class Texture;

// Letters as small pictures, and the measures that texts are laid out by. Sizes are in pixels.
class Font final : public Asset {
  public:
    // From a font file; throws on any other.
    explicit Font(Bytes file, std::string name = {});
    ~Font() override;
    static Ref<Font> Default(); // the machine's own

    struct Glyph {
        int advance = 0;      // to the next letter
        Int2 offset;          // from the place on the base line to the picture's lower left corner
        Ref<Texture> picture; // white, its alpha is the letter; null for blanks
    };

    const Glyph& GlyphOf(char32_t letter, int size);
    bool Has(char32_t letter) const;
    int Width(std::string_view line, int size);
    int LineHeight(int size);
    int Ascent(int size); // of the base line below the top of a line

  private:
    struct Face;
    void SetSize(int size);
    std::unique_ptr<Face> face;
    std::unordered_map<std::uint64_t, Glyph> glyphs; // by size and letter
    DESCRIBE(Font, (Asset), Has, Width, LineHeight, Ascent)
};
} // namespace Engine
