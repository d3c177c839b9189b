#pragma once
#include "engine/io/Bytes.h"
#include <bit>
#include <cstring>

namespace UNet {
// What every message begins with, in both directions. The body follows.
struct FrameHeader {
    static constexpr std::uint8_t Magic = 0x88;
    static constexpr std::uint8_t Compressed = 0x80; // a flag; only servers compress, and only with a cipher

    std::uint32_t messageId = 0;
    std::uint32_t length = 0; // of the whole frame
    std::uint32_t serial = 0; // an answer has that of its request
    std::uint8_t flags = 0;
    std::uint8_t magic = Magic; // nobody checks it
    std::uint16_t retCode = 0;  // 0 for success

    static FrameHeader Of(Engine::BytesView frame) { // of at least 16 bytes
        FrameHeader header;
        std::memcpy(&header, frame.data(), sizeof header);
        return header;
    }

    void WriteTo(std::uint8_t* frame) const { std::memcpy(frame, this, sizeof *this); }
};

static_assert(sizeof(FrameHeader) == 16);
static_assert(std::endian::native == std::endian::little, "headers are written as they lie in memory");
} // namespace UNet
