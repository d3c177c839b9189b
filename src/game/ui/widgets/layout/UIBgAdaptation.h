#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <string_view>

class UIBgAdaptation : public Engine::Component {
  public:
    // Returns where a background picture stands, from UIBgOffset.txt; zero for one that isn't listed.
    static Engine::Vec3 GetBgOffset(std::string_view path);

    DESCRIBE(UIBgAdaptation, (Engine::Component), GetBgOffset)
};
