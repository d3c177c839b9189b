/*
 * Writes and reads JPEG files through libjpeg, with pictures held as four bytes per pixel. Errors
 * makes libjpeg's fatal errors into exceptions, and the Work structs release its memory in their
 * destructors, on success and on a throw alike.
 */
#include "engine/render/Jpeg.h"
#include "engine/Error.h"
#include <cstdio>
#include <cstdlib>
#include <jpeglib.h>

namespace Engine {
static jpeg_error_mgr* Errors(jpeg_error_mgr& errors) {
    jpeg_std_error(&errors);
    // The library expects this handler not to return, and the throw sees to that.
    errors.error_exit = [](j_common_ptr job) {
        char text[JMSG_LENGTH_MAX];
        job->err->format_message(job, text);
        throw Error(std::string("JPEG: ") + text);
    };
    errors.output_message = [](j_common_ptr) {}; // of small faults, which don't spoil the picture
    return &errors;
}

Bytes WriteJpeg(const Picture& picture, int quality) {
    jpeg_error_mgr errors;

    struct Work : jpeg_compress_struct {
        unsigned char* buffer = nullptr;
        unsigned long size = 0;

        ~Work() {
            jpeg_destroy_compress(this);
            // The buffer comes from libjpeg's malloc and belongs to the caller, so it needs free.
            std::free(buffer);
        }
    } work{};

    // Set before the create call, which already reports its errors through it.
    work.err = Errors(errors);
    jpeg_create_compress(&work);
    jpeg_mem_dest(&work, &work.buffer, &work.size);
    work.image_width = static_cast<JDIMENSION>(picture.width);
    work.image_height = static_cast<JDIMENSION>(picture.height);
    work.input_components = 4;
    // The fourth byte is skipped, as JPEG has no alpha.
    work.in_color_space = JCS_EXT_RGBX;
    // Needs the input colour space set above, and resets the quality, so that must follow.
    jpeg_set_defaults(&work);
    jpeg_set_quality(&work, quality, TRUE);
    jpeg_start_compress(&work, TRUE);
    while (work.next_scanline < work.image_height) {
        // Widened before multiplying: 40000 by 40000 pixels take 6.4 billion bytes, more than 32
        // bits hold.
        auto* row = const_cast<JSAMPROW>(&picture.pixels[std::size_t{work.next_scanline} * work.image_width * 4]);
        jpeg_write_scanlines(&work, &row, 1);
    }
    jpeg_finish_compress(&work);
    // The size is final once compression has been finished.
    return {work.buffer, work.buffer + work.size};
}

Picture ReadJpeg(BytesView bytes) {
    jpeg_error_mgr errors;

    struct Work : jpeg_decompress_struct {
        ~Work() { jpeg_destroy_decompress(this); }
    } work{};

    work.err = Errors(errors);
    jpeg_create_decompress(&work);
    jpeg_mem_src(&work, bytes.data(), bytes.size());
    jpeg_read_header(&work, TRUE);
    constexpr std::uint64_t Most = 1u << 28; // pixels
    // Checked from the header, before memory is taken. The limit equals 16384 by 16384 pixels, or
    // 1 GiB of output.
    if (std::uint64_t{work.image_width} * work.image_height > Most) throw Error("JPEG: the picture is too large");
    // Must come after the header, which sets a default, and before decompression starts. Alpha is
    // filled in as opaque.
    work.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&work);
    Picture picture{static_cast<int>(work.output_width), static_cast<int>(work.output_height), {}};
    const std::size_t row = std::size_t{work.output_width} * 4;
    picture.pixels.resize(row * work.output_height);
    while (work.output_scanline < work.output_height) {
        // The library moves output_scanline on with each row that it delivers.
        JSAMPROW to = &picture.pixels[row * work.output_scanline];
        jpeg_read_scanlines(&work, &to, 1);
    }
    jpeg_finish_decompress(&work);
    return picture;
}
} // namespace Engine
