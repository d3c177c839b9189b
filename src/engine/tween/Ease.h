#pragma once
#include "engine/reflect/Describe.h"
#include <string_view>

namespace Engine {
// How a share of the time becomes a share of the way. Data and scripts store the numbers, or the names in any case.
DEFINE_ENUM(Ease, int, Default = 0, Linear = 1, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic,
            OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo,
            InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack,
            InBounce, OutBounce, InOutBounce, Flash, InFlash, OutFlash, InOutFlash, OwnCurve = 37)

// `share` lies between 0 and 1. Returns exactly 0 at 0 and exactly 1 at 1, and may leave that range on the way.
float Eased(Ease ease, float share);
Ease EaseNamed(std::string_view nameOrNumber); // an unknown one is an error
} // namespace Engine
