#pragma once
#include "engine/io/Bytes.h"
#include <array>
#include <string_view>

namespace Engine {
std::array<std::uint8_t, 16> Md5(BytesView bytes); // as text: Text::Hex(Md5(…)) or Text::HexLower
std::array<std::uint8_t, 32> Sha256(BytesView bytes);

// Names files and stored keys and finds repeats, so it never changes.
std::int32_t TextHash(std::string_view text);
} // namespace Engine
