#pragma once
#include "engine/scene/Component.h"

namespace Game {
// UI below it keeps presses from the world.
class BlockMouseInput : public Engine::Component {
    DESCRIBE_CLASS(BlockMouseInput, (Engine::Component)) {}
};

// UI below it doesn't count as UI for the world.
class IgnoreMouseInput : public Engine::Component {
    DESCRIBE_CLASS(IgnoreMouseInput, (Engine::Component)) {}
};
} // namespace Game
