#pragma once
#include <cstdint>
#include <span>
#include <vector>

namespace Engine {
// Pixels of four bytes (red, green, blue, alpha), row by row from the top.
struct Picture {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;
};

std::vector<std::uint8_t> WritePng(const Picture& picture, bool withAlpha = true);
Picture ReadPng(std::span<const std::uint8_t> bytes); // raises on what is no PNG
} // namespace Engine
