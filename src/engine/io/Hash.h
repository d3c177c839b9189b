#pragma once
#include "engine/io/Bytes.h"
#include <array>
#include <string>
#include <string_view>

namespace Engine {
std::array<std::uint8_t, 16> Md5(BytesView bytes); // as text: Text::Hex(Md5(…)) or Text::HexLower
using Sha256Digest = std::array<std::uint8_t, 32>;
Sha256Digest Sha256(BytesView bytes);
// The CRC-32 of IEEE 802.3; `before` is that of the bytes in front. It finds accidents, not forgeries.
std::uint32_t Crc32(BytesView bytes, std::uint32_t before = 0);

// These read a file of any size in blocks, and throw if it can't be read.
Sha256Digest Sha256OfFile(const std::string& path);
std::uint32_t Crc32OfFile(const std::string& path);

// Names files and stored keys and finds repeats, so it never changes.
std::int32_t TextHash(std::string_view text);
} // namespace Engine
