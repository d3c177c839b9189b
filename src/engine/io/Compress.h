#pragma once
#include "engine/io/Bytes.h"

namespace Engine {
Bytes Compress(BytesView bytes); // to the zlib format

// Corrupt or incomplete data is an error, and so is a result of more than `most` bytes.
inline constexpr std::size_t MaxInflatedBytes = std::size_t(1) << 30;
Bytes Inflate(BytesView bytes, std::size_t most = MaxInflatedBytes);    // the zlib format
Bytes InflateRaw(BytesView bytes, std::size_t most = MaxInflatedBytes); // deflate without a header
} // namespace Engine
