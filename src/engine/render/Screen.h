#pragma once
#include "engine/math/Vec.h"
#include "engine/render/Texture.h"

// The screen's size in whole pixels, which may change during a run: read it anew each time. Without a display it is
// 1280 by 720 until set.
namespace Engine::Screen {
int Width();
int Height();

inline Vec2 Size() { return {float(Width()), float(Height())}; }

void SetResolution(int width, int height); // keeps the full-screen mode
void SetResolution(int width, int height, bool fullScreen);
bool IsFullScreen();

// A new texture with the finished frame in 24-bit colour; the caller destroys it.
Ref<Texture> Capture();
} // namespace Engine::Screen
