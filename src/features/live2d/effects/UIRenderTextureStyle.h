#pragma once
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include <string>

namespace Game {
DEFINE_ENUM(UIRenderTextureType, int, live2d9book = 1)

// A text that is written into a picture.
struct UIRenderTextureStyle {
    UIRenderTextureType type = UIRenderTextureType::live2d9book;
    int fontSize = 0;
    Engine::Vec2 offset, sizeDelta;
    std::string content;
    float lineSpacing = 0;
    int sizeX = 0, sizeY = 0; // on a screen of 1280 by 720
    int hashValue = 0;        // 0 until it is known

    // Names the picture's file. Later changes of the style don't change it.
    int GetHashValue();

    DESCRIBE(UIRenderTextureStyle, (), type, fontSize, offset, sizeDelta, content, lineSpacing, sizeX, sizeY, hashValue,
             GetHashValue)
};
} // namespace Game
