/*
 * Holds pictures as pixels in memory, and render textures whose drawing is put off until somebody
 * reads them. PaintLater collects the work of a pass; Pixels runs it through Paint and then fills
 * the queued shapes, while PixelsToShow leaves those shapes waiting. Changes such as SetPixel or
 * Resize call BeforeChange first, so that shapes still waiting to show the texture get the old
 * pixels. One pool, shared by the whole program, holds the screen, the active target and the
 * temporary textures that were given back.
 */
#include "engine/render/Texture.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/paint/ShapeQueue.h"
#include "engine/reflect/Register.h"
#include "engine/render/Jpeg.h"
#include "engine/scene/Scene.h"

namespace Engine {
REGISTER(Color32, Texture, RenderTexture)

namespace {
constexpr int LargestSide = 16384;
static_assert(sizeof(Color32) == 4, "pictures are read into colours");

// Checks the sides before multiplying, so a negative one can't become a huge count. A side of 0 is
// allowed and gives 0; the largest result is 16384 x 16384 = 268435456.
std::size_t CountOf(int width, int height) {
    if (width < 0 || height < 0 || width > LargestSide || height > LargestSide)
        throw Error("A texture can't have " + std::to_string(width) + " x " + std::to_string(height) + " pixels.");
    return static_cast<std::size_t>(width) * static_cast<std::size_t>(height);
}

Bytes Flipped(const Texture& texture) { // files begin with the top row
    auto pixels = texture.Pixels();
    auto row = static_cast<std::size_t>(texture.Width());
    Bytes bytes(CountOf(texture.Width(), texture.Height()) * 4);
    std::size_t at = bytes.size();
    for (std::size_t i = 0; i < pixels.size(); ++i) {
        // Starts past the end and steps back a row whenever a new one begins, so the bottom row
        // lands last. For 2 x 3 pixels, 24 bytes, the rows go to 16, 8 and 0. Without pixels the
        // loop doesn't run, so there is no remainder by a width of 0.
        if (i % row == 0) at -= row * 4;
        std::uint8_t* to = &bytes[at + i % row * 4];
        to[0] = pixels[i].r;
        to[1] = pixels[i].g;
        to[2] = pixels[i].b;
        to[3] = pixels[i].a;
    }
    return bytes;
}
} // namespace

Texture::Texture(int w, int h, std::string name) : Asset(std::move(name)), width(w), height(h) {
    pixels.resize(CountOf(w, h));
}

void Texture::BeforeChange() {
    if (waitingReaders > 0) ShapeQueue::FlushReadersOf(*this);
}

void Texture::Resize(int newWidth, int newHeight) {
    // Called only for its check: a bad size throws before anything has changed.
    CountOf(newWidth, newHeight);
    BeforeChange();
    width = newWidth;
    height = newHeight;
    // The pixels stay empty until SetPixels, Read or ForShapes fills them; SetPixel does nothing
    // until then.
    pixels.clear();
}

std::span<const Color32> Texture::Pixels() const {
    // Painting comes first, because the work that it runs may queue shapes, which the flush then
    // fills.
    Paint();
    FlushShapes();
    return pixels;
}

std::span<const Color32> Texture::PixelsToShow() const {
    Paint();
    return pixels;
}

Color Texture::Pixel(int x, int y) const {
    auto all = Pixels();
    if (all.empty()) return {};
    x = Clamp(x, 0, width - 1);
    y = Clamp(y, 0, height - 1);
    return all[static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)];
}

void Texture::SetPixel(int x, int y, Color color) {
    // Places outside are ignored and not clamped, which lets ReadTarget copy a rectangle that only
    // partly fits.
    if (x < 0 || y < 0 || x >= width || y >= height || pixels.empty()) return;
    BeforeChange();
    pixels[static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)] = color;
}

void Texture::SetPixels(std::span<const Color32> all) {
    if (all.size() != CountOf(width, height)) throw Error(Describe() + " needs a colour for each of its pixels.");
    BeforeChange();
    pixels.assign(all.begin(), all.end());
}

void Texture::ReadTarget(const Rect& area, int x, int y) {
    const Ref<RenderTexture> active = RenderTexture::Active();
    const RenderTexture& source = active ? *active : RenderTexture::Screen();
    auto all = source.Pixels();
    int left = Round(area.xMin), bottom = Round(area.yMin);
    for (int row = 0; row < Round(area.height); ++row)
        for (int column = 0; column < Round(area.width); ++column) {
            int fromX = left + column, fromY = bottom + row;
            // Places outside the source leave this texture as it was. With xMin = -1 and a width
            // of 3, column 0 is skipped, and source columns 0 and 1 go to x + 1 and x + 2.
            if (fromX < 0 || fromY < 0 || fromX >= source.Width() || fromY >= source.Height()) continue;
            SetPixel(x + column, y + row, all.empty() ? Color::Black : source.Pixel(fromX, fromY));
        }
}

Bytes Texture::ToPng() const { return WritePng({width, height, Flipped(*this)}, format != TextureFormat::Rgb24); }

// Large blocks of new memory cost more than decoding, so the pixels are read to where they stay.
void Texture::Read(BytesView file) {
    int newWidth = 0;
    int newHeight = 0;
    // Decoding fills this separate vector, so a file that throws on the way leaves the texture
    // untouched.
    std::vector<Color32> read;
    const auto makeRoom = [&](int w, int h) {
        read.resize(CountOf(w, h));
        newWidth = w;
        newHeight = h;
        return reinterpret_cast<std::uint8_t*>(read.data());
    };

    if (IsJpeg(file)) {
        const Picture picture = ReadJpeg(file);
        std::uint8_t* to = makeRoom(picture.width, picture.height);
        const std::size_t rowBytes = static_cast<std::size_t>(picture.width) * sizeof(Color32);
        // Copies the last row first, since row 0 of a texture is the bottom one; copy_n returns
        // where the next row goes.
        for (std::size_t end = picture.pixels.size(); end > 0; end -= rowBytes)
            to = std::copy_n(&picture.pixels[end - rowBytes], rowBytes, to);
    } else {
        ReadPngUpwards(file, makeRoom);
    }
    // Must come before the move: it lets waiting shapes read the old pixels, and then clears the
    // vector.
    Resize(newWidth, newHeight);
    pixels = std::move(read);
}

Bytes Texture::ToJpeg(int quality) const {
    if (width == 0 || height == 0) throw Error(Describe() + " has no pixels.");
    return WriteJpeg({width, height, Flipped(*this)}, Clamp(quality, 1, 100));
}

namespace {
struct Pool {
    std::vector<Ref<RenderTexture>> free;
    Ref<RenderTexture> active, screen;
};

Pool& ThePool() {
    // Never deleted, so the Refs in it aren't torn down at exit, when other statics may already be
    // gone.
    static Pool& pool = *new Pool;
    return pool;
}
} // namespace

RenderTexture::RenderTexture(int w, int h, int bits, TextureFormat pixelFormat, int sampleCount, std::string name)
    : Texture(0, 0, std::move(name)), depthBits(bits), samples(sampleCount),
      shapes(std::make_unique<ShapeQueue>(*this)) {
    format = pixelFormat;
    wrap = TextureWrap::Clamp;
    // The base starts at 0 x 0 and the size is set here, because Resize calls BeforeChange, which
    // needs the shape queue.
    Resize(w, h);
}

RenderTexture::~RenderTexture() {
    Texture::BeforeChange(); // while its own shapes are still there
}

void RenderTexture::Release() {
    created = false;
    unpainted.clear();
    BeforeChange();
    pixels = {};
    depth = {};
}

void RenderTexture::SetSize(int newWidth, int newHeight) {
    if (created) throw Error(Describe() + " must be released before its size changes.");
    Resize(newWidth, newHeight);
}

RenderTexture& RenderTexture::Screen() {
    Ref<RenderTexture>& screen = ThePool().screen;
    // Also true after the screen was destroyed; a new one then starts at the default size.
    if (!screen) screen = new RenderTexture(1280, 720, 24, TextureFormat::Rgb24, 1, "Screen");
    return *screen;
}

Ref<RenderTexture> RenderTexture::Temporary(int width, int height, int depthBits, TextureFormat format, int samples) {
    auto& free = ThePool().free;
    std::erase_if(free, [](const auto& texture) { return !texture; }); // somebody has destroyed it
    auto found = std::ranges::find_if(free, [&](const Ref<RenderTexture>& one) {
        return one->width == width && one->height == height && one->depthBits == depthBits && one->format == format &&
               one->samples == samples;
    });
    Ref<RenderTexture> texture;
    if (found == free.end())
        texture = new RenderTexture(width, height, depthBits, format, samples, "Temporary");
    else {
        texture = *found;
        free.erase(found);
    }
    // Counts as created at once, so it can be read before anything is drawn. A reused texture
    // still has the pixels of its last use: draw over all of them.
    texture->lent = texture->created = true;
    return texture;
}

void RenderTexture::GiveBack(const Ref<RenderTexture>& texture) {
    // Textures from elsewhere are ignored, and so is a second return, which would put the same one
    // in the pool twice.
    if (!texture || !texture->lent) return;
    texture->lent = false;
    texture->unpainted.clear();
    auto& free = ThePool().free;
    free.push_back(texture);
    // At most 16 wait for reuse; a 17th makes the one that has waited longest go.
    if (free.size() <= 16) return;
    Scene::DestroyNow(free.front());
    free.erase(free.begin());
}

Ref<RenderTexture> RenderTexture::Active() { return ThePool().active; }

void RenderTexture::SetActive(const Ref<RenderTexture>& texture) { ThePool().active = texture; }

RenderTexture::Canvas RenderTexture::ToPaint() {
    // Fills the waiting shapes first, so that what the caller paints now lands on top of them.
    BeforeChange();
    return ForShapes();
}

// Makes room without calling BeforeChange, so queued shapes keep waiting. Memory is replaced only
// when the count is wrong, and new depth starts at 1, the far end. The spans hold only until the
// texture is resized or released.
RenderTexture::Canvas RenderTexture::ForShapes() {
    created = true;
    std::size_t count = CountOf(width, height);
    if (pixels.size() != count) pixels.assign(count, Color32());
    if (depthBits > 0 && depth.size() != count) depth.assign(count, 1);
    return {width, height, pixels, depth};
}

void RenderTexture::PaintLater(std::uint32_t pass, std::function<void(RenderTexture&)> paint) {
    created = true;
    // Stores the new pass and compares the old one. Calls with passes 7, 7 and 8 leave only the
    // last function; the two of pass 7 would have run together.
    if (std::exchange(paintPass, pass) != pass) unpainted.clear();
    unpainted.push_back(std::move(paint));
}

void RenderTexture::FlushShapes() const { shapes->Flush(); }

void RenderTexture::BeforeChange() {
    // Its own shapes are filled before those of others that show this texture, so that these see
    // the finished picture.
    shapes->Flush();
    shapes->ForgetBackground();
    Texture::BeforeChange();
}

Rect RenderTexture::VisiblePart() const {
    const ClipArea::Pixels area = shapes->VisibleArea();
    return {float(area.left), float(area.bottom), float(area.right - area.left), float(area.top - area.bottom)};
}

void RenderTexture::Paint() const {
    // A paint function may read this very texture and come back here; the flag ends that
    // recursion.
    if (!created || painting) return;
    auto& self = const_cast<RenderTexture&>(*this); // its look doesn't change: the pixels were due
    // Makes room even when nothing is due, so a created texture of more than 0 pixels never reads
    // as empty.
    self.ForShapes();
    painting = true;
    // Taken out before the loop, as a paint function may call PaintLater and change the list; what
    // it adds waits for the next look.
    auto due = std::exchange(unpainted, {});
    for (auto& paint : due) Log::Guard("painting", [&] { paint(self); });
    due.clear();
    if (unpainted.empty()) unpainted = std::move(due); // with its memory
    painting = false;
}
} // namespace Engine
