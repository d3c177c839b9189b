/*
 * Packs each letter asked for into its font's texture, in rows from left to right, and tells where
 * it lies. UvOf looks a letter up and has Add copy in a new one, which calls Grow when the texture
 * is too low. Growing or emptying the sheet raises the version, because texture coordinates handed
 * out before are wrong from then on.
 */
#include "engine/ui/GlyphSheet.h"
#include "engine/render/Font.h"
#include "engine/scene/Scene.h"

namespace Engine {
static constexpr int Width = 1024, FirstHeight = 128, MaxHeight = 4096;

GlyphSheet& GlyphSheet::Of(Font& font) {
    static auto& sheets = *new std::unordered_map<Ref<Font>, GlyphSheet>;
    if (auto found = sheets.find(font); found != sheets.end()) return found->second;
    std::erase_if(sheets, [](auto& entry) { // a good time to forget fonts that have ended
        if (entry.first) return false;
        if (entry.second.sheet) Scene::DestroyNow(entry.second.sheet);
        return true;
    });
    return sheets[font];
}

Rect GlyphSheet::UvOf(Font& font, char32_t letter, int size) {
    // Size and letter share one key: size 14 and 'A' give 14 << 32 | 65. A letter without a
    // picture keeps its empty entry, so the font is not asked again until the list is emptied.
    auto [found, isNew] = places.try_emplace(std::uint64_t(std::uint32_t(size)) << 32 | letter);
    if (isNew)
        if (auto glyph = font.GlyphOf(letter, size).picture) {
            Rect place = Add(*glyph); // may empty the list
            // Add may have removed the entry made above, so `found` must be set anew.
            found = places.insert_or_assign(std::uint64_t(std::uint32_t(size)) << 32 | letter, place).first;
        }
    const Rect& place = found->second;
    if (place.width == 0) return {};
    auto height = static_cast<float>(sheet->Height());
    return {place.xMin / Width, place.yMin / height, place.width / Width, place.height / height};
}

Rect GlyphSheet::Add(const Texture& glyph) {
    int width = std::min(glyph.Width(), Width), height = std::min(glyph.Height(), MaxHeight);
    if (x + width > Width) {
        x = 0;
        y += rowHeight;
        rowHeight = 0;
    }
    if (y + height > MaxHeight) { // full: what is still shown comes back by itself
        places.clear();
        x = y = rowHeight = 0;
        ++version;
    }
    // With y at 120 and a glyph 20 high, 128 doubles to 256. The check above keeps this within
    // MaxHeight.
    int needed = sheet ? sheet->Height() : FirstHeight;
    while (needed < y + height) needed *= 2;
    if (!sheet || needed > sheet->Height()) Grow(needed);
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) sheet->SetPixel(x + column, y + row, glyph.Pixel(column, row));
    Rect place{float(x), float(y), float(width), float(height)};
    x += width;
    rowHeight = std::max(rowHeight, height);
    return place;
}

void GlyphSheet::Grow(int height) {
    std::vector<Color32> pixels;
    if (sheet) pixels.assign(sheet->Pixels().begin(), sheet->Pixels().end());
    // The width never changes, so old rows keep their index and new ones are just appended.
    pixels.resize(std::size_t(Width) * std::size_t(height), Color32(255, 255, 255, 0));
    if (sheet) Scene::DestroyNow(sheet);
    sheet = new Texture(Width, height, "Letters");
    sheet->wrap = TextureWrap::Clamp;
    sheet->SetPixels(pixels);
    ++version;
}
} // namespace Engine
