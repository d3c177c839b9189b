#pragma once
#include "engine/math/Vec.h"
#include <string_view>

class UIBgAdaptation {
  public:
    static Engine::Vec3 GetBgOffset(std::string_view path); // of a background picture, from UIBgOffset.txt
};
