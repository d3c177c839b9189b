#pragma once
#include "engine/Asset.h"
#include "engine/io/Bytes.h"
#include "engine/math/Color32.h"
#include "engine/math/Rect.h"
#include <memory>
#include <span>
#include <vector>

namespace Engine {
class ShapeQueue;

DEFINE_ENUM(TextureFormat, int, Default, DefaultHdr, Argb32, Rgb565, R8, Rgb24, Etc2)
DEFINE_ENUM(TextureFilter, int, Point, Bilinear, Trilinear)
DEFINE_ENUM(TextureWrap, int, Repeat, Clamp)

// A picture that renderers show. Row 0 is the bottom row.
class Texture : public Asset {
  public:
    explicit Texture(int width = 0, int height = 0, std::string name = {});

    ~Texture() override { Texture::BeforeChange(); }

    TextureFormat format = TextureFormat::Argb32;
    TextureFilter filter = TextureFilter::Bilinear;
    TextureWrap wrap = TextureWrap::Repeat;
    int mipmaps = 1, anisotropy = 1;

    int Width() const { return width; }

    int Height() const { return height; }

    std::span<const Color32> Pixels() const; // row by row; empty while a render texture isn't created

    // The same for shapes, which read the pixels when they are filled: until then, those of a render texture may wait.
    std::span<const Color32> PixelsToShow() const;

    virtual Rect VisiblePart() const { return {0, 0, float(width), float(height)}; } // all else is transparent

    Color Pixel(int x, int y) const; // of the nearest one at the edge
    void SetPixel(int x, int y, Color color);
    void SetPixels(std::span<const Color32> all);

    void Apply() {} // callers end a change with it; the painter reads the pixels themselves

    // Copies a rectangle of the render target (see RenderTexture::Active) to a place in this texture.
    void ReadTarget(const Rect& area, int x, int y);

    Bytes ToPng() const;
    Bytes ToJpeg(int quality = 75) const;
    void Read(BytesView file); // PNG or JPEG; the texture takes the picture's size

    std::size_t PayloadSize() const override { return pixels.size() * sizeof(Color32); }

    static constexpr bool IsSupported(TextureFormat) { return true; } // by the device

  protected:
    void Resize(int newWidth, int newHeight);

    virtual void Paint() const {} // what is due; its shapes may wait

    virtual void FlushShapes() const {}

    // Comes first wherever pixels are changed. Shapes that show the texture see the old ones.
    virtual void BeforeChange();

    int width, height;
    mutable std::vector<Color32> pixels;

  private:
    friend ShapeQueue;
    mutable int waitingReaders = 0; // how often shapes that aren't filled yet show it

    DESCRIBE_CLASS(Texture, (Asset)) {
        MEMBERS(Texture, format, filter, wrap, mipmaps, anisotropy, Pixel, SetPixel, Apply)
        d.Property("width", &Texture::Width);
        d.Property("height", &Texture::Height);
    }
};

// A texture that cameras draw into. What a pass of the frame loop drew is painted when somebody looks at the pixels.
class RenderTexture final : public Texture {
  public:
    explicit RenderTexture(int width = 256, int height = 256, int depthBits = 24,
                           TextureFormat format = TextureFormat::Default, int samples = 1, std::string name = {});
    ~RenderTexture() override;

    int DepthBits() const { return depthBits; }

    int Samples() const { return samples; }

    bool IsCreated() const { return created; } // the first drawing creates it, too

    void Create() { created = true; }

    void Release();                      // the pixels go, the settings stay
    void SetSize(int width, int height); // of a released one
    static RenderTexture& Screen();      // the finished frame

    // From a pool, to be given back, often in the same frame.
    static Ref<RenderTexture> Temporary(int width, int height, int depthBits = 0,
                                        TextureFormat format = TextureFormat::Default, int samples = 1);
    static void GiveBack(const Ref<RenderTexture>& texture);

    // Where pixels are read from and pictures are copied to; null is the screen.
    static Ref<RenderTexture> Active();
    static void SetActive(const Ref<RenderTexture>& texture);

    struct Canvas {
        int width, height;
        std::span<Color32> pixels;
        std::span<float> depth; // 1 is far; empty when it has none
    };

    Canvas ToPaint();   // for changing the pixels at once
    Canvas ForShapes(); // for shapes that wait in the queue

    ShapeQueue& Shapes() { return *shapes; }

    Rect VisiblePart() const override;

    // Runs as soon as somebody looks. What an earlier pass has left unpainted is forgotten.
    void PaintLater(std::uint32_t pass, std::function<void(RenderTexture&)> paint);

  private:
    void Paint() const override;
    void FlushShapes() const override;
    void BeforeChange() override;

    int depthBits, samples;
    bool created = false, lent = false;
    mutable bool painting = false;
    std::vector<float> depth;
    const std::unique_ptr<ShapeQueue> shapes;
    std::uint32_t paintPass = 0;
    mutable std::vector<std::function<void(RenderTexture&)>> unpainted; // in drawing order

    DESCRIBE_CLASS(RenderTexture, (Texture)) {
        MEMBERS(RenderTexture, IsCreated, Create, Release)
        d.Property("depthBits", &RenderTexture::DepthBits);
        d.Property("samples", &RenderTexture::Samples);
        d.Member("Temporary", &RenderTexture::Temporary, Defaults(0, TextureFormat::Default, 1));
        d.Member("GiveBack", &RenderTexture::GiveBack);
    }
};
} // namespace Engine
