#pragma once
#include "engine/scene/Component.h"

namespace Game {
// Tilts a card with the device.
class Live2DCardGyroscope : public Engine::Component {
    DESCRIBE_CLASS(Live2DCardGyroscope, (Engine::Component)) {}
};

class Live2DAudioPlay {
  public:
    static inline bool DontPlayL2dVoice = true; // of characters on cards
};
} // namespace Game
