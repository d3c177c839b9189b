#pragma once
#include "engine/io/Bytes.h"

namespace Engine {
// Pixels of four bytes (red, green, blue, alpha), row by row from the top.
struct Picture {
    int width = 0, height = 0;
    Bytes pixels;
};

Bytes WritePng(const Picture& picture, bool withAlpha = true);
Picture ReadPng(BytesView bytes); // throws on what is no PNG
} // namespace Engine
