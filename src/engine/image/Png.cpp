/*
 * Converts between PNG files in memory and pixels of four bytes, through libpng's simplified
 * interface. Both readers share Read, which checks the size the header claims before it asks for
 * room and decodes into it. Failures become an Error, and Image frees libpng's state on every way
 * out.
 */
#include "engine/image/Png.h"
#include "engine/Error.h"
#include <png.h>
#include <string>

namespace Engine {
namespace {
// 268,435,456 pixels, or 1 GiB at four bytes each. The limit also keeps width, height and the
// bytes of a row within a signed 32-bit number.
constexpr std::uint64_t MaxPixels = 1 << 28;

struct Image : png_image {
    Image() : png_image{} { version = PNG_IMAGE_VERSION; }

    ~Image() { png_image_free(this); }

    void Check(int done) const {
        if (!done) throw Error(std::string("PNG: ") + message);
    }
};
} // namespace

Bytes WritePng(const Picture& picture, bool withAlpha) {
    // The signs are checked first, since a negative size would turn into a huge one in the casts
    // below.
    if (picture.width <= 0 || picture.height <= 0 ||
        picture.pixels.size() !=
            std::size_t{4} * static_cast<std::size_t>(picture.width) * static_cast<std::size_t>(picture.height))
        throw Error("PNG: the picture's pixels don't fill its size");
    Image image;
    image.width = static_cast<png_uint_32>(picture.width);
    image.height = static_cast<png_uint_32>(picture.height);
    image.format = withAlpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    Bytes opaque;
    if (!withAlpha) // or the library would blend the pixels with a background
        for (std::size_t i = 0; i < picture.pixels.size(); ++i)
            if (i % 4 != 3) opaque.push_back(picture.pixels[i]);
    const std::uint8_t* pixels = withAlpha ? picture.pixels.data() : opaque.data();
    // Room for the worst case; the write then sets `size` to what it used, and the rest is cut
    // off.
    Bytes bytes(PNG_IMAGE_PNG_SIZE_MAX(image));
    png_alloc_size_t size = bytes.size();
    image.Check(png_image_write_to_memory(&image, bytes.data(), &size, 0, pixels, 0, nullptr));
    bytes.resize(size);
    return bytes;
}

static void Read(BytesView bytes, const std::function<std::uint8_t*(int width, int height)>& makeRoom, bool isUpwards) {
    Image image;
    image.Check(png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()));
    const std::uint64_t count = std::uint64_t{image.width} * image.height;
    if (count > MaxPixels) throw Error("PNG: the picture is too large");
    // A byte of the file stands for 1032 bytes at most, and those for eight pixels each.
    if (count / 8 / 1032 > bytes.size()) throw Error("PNG: the file is too short for its picture");

    // Set after the header is read, because that step stores the file's own format here.
    image.format = PNG_FORMAT_RGBA;
    std::uint8_t* pixels = makeRoom(static_cast<int>(image.width), static_cast<int>(image.height));
    const auto rowBytes = static_cast<png_int_32>(PNG_IMAGE_ROW_STRIDE(image));
    // With a negative row length libpng puts the file's top row at the end of the buffer; `pixels`
    // still points to the buffer's start.
    image.Check(png_image_finish_read(&image, nullptr, pixels, isUpwards ? -rowBytes : rowBytes, nullptr));
}

Picture ReadPng(BytesView bytes) {
    Picture picture;
    const auto makeRoom = [&](int width, int height) {
        picture = {width, height,
                   Bytes(std::size_t{4} * static_cast<std::size_t>(width) * static_cast<std::size_t>(height))};
        return picture.pixels.data();
    };
    Read(bytes, makeRoom, /*isUpwards=*/false);
    return picture;
}

void ReadPngUpwards(BytesView bytes, const std::function<std::uint8_t*(int width, int height)>& makeRoom) {
    Read(bytes, makeRoom, /*isUpwards=*/true);
}
} // namespace Engine
