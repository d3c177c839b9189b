/*
 * Loads font files with FreeType and turns letters into small white textures with the letter in
 * their alpha. GlyphOf makes each glyph on first use and keeps it by size and letter, and Width
 * adds up the same glyphs. One FreeType face serves all sizes, so whatever reads measures or loads
 * letters from it must call SetSize first.
 */
#include "engine/render/Font.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include <ft2build.h>
#include FT_FREETYPE_H

namespace Engine {
REGISTER(Font)

static constexpr int BlanksInTab = 4;

struct Font::Face {
    Bytes file; // FreeType reads from it all the time
    FT_Face face = nullptr;
    int size = 0;

    explicit Face(Bytes bytes) : file(std::move(bytes)) {
        // One library for all fonts, made with the first of them and kept until the process ends.
        static FT_Library library = [] {
            FT_Library made = nullptr;
            FT_Init_FreeType(&made);
            return made;
        }();
        if (FT_New_Memory_Face(library, file.data(), static_cast<FT_Long>(file.size()), 0, &face))
            throw Error("This is no font file.");
    }

    // Runs before the members are destroyed, so the file's bytes are still there when FreeType
    // lets go of the face.
    ~Face() { FT_Done_Face(face); }
};

Font::Font(Bytes file, std::string name) : Asset(std::move(name)), face(std::make_unique<Face>(std::move(file))) {}

Font::~Font() {
    for (auto& [key, glyph] : glyphs) Scene::DestroyNow(glyph.picture);
}

Ref<Font> Font::Default() {
    // The reference itself is never destroyed, so no font is torn down among the statics at exit.
    static auto& font = *new Ref<Font>;
    if (!font)
        for (const char* path :
             {"/usr/share/fonts/truetype/wqy/wqy-microhei.ttc", "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"})
            if (File::Exists(path)) {
                font = new Font(File::ReadBytes(path), "Default");
                break;
            }
    if (!font) throw Error("The machine has no font: install the package fonts-dejavu-core.");
    return font;
}

void Font::SetSize(int size) {
    size = Clamp(size, 1, 1000);
    // The face remembers its last size, which saves setting it again for each letter of a text.
    if (face->size == size) return;
    FT_Set_Pixel_Sizes(face->face, 0, static_cast<FT_UInt>(size));
    face->size = size;
}

bool Font::Has(char32_t letter) const { return FT_Get_Char_Index(face->face, letter) != 0; }

const Font::Glyph& Font::GlyphOf(char32_t letter, int size) {
    // The size fills the upper 32 bits and the letter the lower, so one letter has a separate
    // glyph for each size.
    auto [place, isNew] = glyphs.try_emplace(std::uint64_t(std::uint32_t(size)) << 32 | letter);
    Glyph& glyph = place->second;
    // The call may add the blank to the map; references into an unordered_map survive that,
    // iterators wouldn't. A blank of 9 pixels gives a tab of 36.
    if (isNew && letter == '\t') glyph.advance = BlanksInTab * GlyphOf(' ', size).advance; // fonts lack it
    if (!isNew || letter == '\t' || !Has(letter)) return glyph; // better nothing than the font's empty box
    SetSize(size);
    // The empty glyph stays in the map, so a letter that fails to load isn't tried again.
    if (FT_Load_Char(face->face, letter, FT_LOAD_RENDER)) return glyph;
    const auto& slot = *face->face->glyph;
    const FT_Bitmap& bitmap = slot.bitmap;
    int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
    // FreeType counts in 64ths of a pixel; adding 32 rounds to the nearest: 672 (10.5 pixels)
    // gives 11.
    glyph.advance = static_cast<int>((slot.advance.x + 32) >> 6);
    // One less each way, for the rim that is added below.
    glyph.offset = {slot.bitmap_left - 1, slot.bitmap_top - height - 1};
    if (width == 0 || height == 0 || bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) return glyph;
    std::vector<Color32> pixels; // with a blank rim, which keeps edges smooth at other scales
    // The bitmap's rows run from the top, the texture's from the bottom, so the last row goes
    // first. Going from height to -1 adds a rim row at both ends.
    for (int y = height; y >= -1; --y)
        for (int x = -1; x <= width; ++x) {
            bool isRim = x < 0 || y < 0 || x == width || y == height;
            pixels.emplace_back(255, 255, 255, isRim ? 0 : bitmap.buffer[y * bitmap.pitch + x]);
        }
    glyph.picture = new Texture(width + 2, height + 2, "Glyph");
    glyph.picture->wrap = TextureWrap::Clamp;
    glyph.picture->SetPixels(pixels);
    return glyph;
}

int Font::Width(std::string_view line, int size) {
    int width = 0;
    while (!line.empty()) width += GlyphOf(Text::TakeCharacter(line), size).advance;
    return width;
}

int Font::LineHeight(int size) {
    SetSize(size);
    // Rounded up, so that lines don't overlap: 1165 64ths (18.2 pixels) give 19.
    return static_cast<int>((face->face->size->metrics.height + 63) >> 6);
}

int Font::Ascent(int size) {
    SetSize(size);
    return static_cast<int>((face->face->size->metrics.ascender + 63) >> 6);
}
} // namespace Engine
