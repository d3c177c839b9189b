#pragma once
#include "engine/image/Png.h"

namespace Engine {
Bytes WriteJpeg(const Picture& picture, int quality);
Picture ReadJpeg(BytesView bytes); // throws on what is no JPEG

inline bool IsJpeg(BytesView bytes) { return bytes.size() > 2 && bytes[0] == 0xff && bytes[1] == 0xd8; }
} // namespace Engine
