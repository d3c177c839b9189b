#pragma once
#include "engine/io/Bytes.h"
#include <functional>

namespace Engine {
// Pixels of four bytes (red, green, blue, alpha), row by row from the top.
struct Picture {
    int width = 0, height = 0;
    Bytes pixels;
};

Bytes WritePng(const Picture& picture, bool withAlpha = true);
Picture ReadPng(BytesView bytes); // throws on what is no PNG

// Reads row by row from the bottom, straight to where `makeRoom` says: it gets the width and height, and returns room
// for four bytes a pixel.
void ReadPngUpwards(BytesView bytes, const std::function<std::uint8_t*(int width, int height)>& makeRoom);
} // namespace Engine
