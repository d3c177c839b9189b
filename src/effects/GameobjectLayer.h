#pragma once
#include "engine/scene/Component.h"

// Marks an object that keeps its layer, with all below it, when somebody sets that of a whole tree.
class GameobjectLayer : public Engine::Component {
    DESCRIBE_CLASS(GameobjectLayer, (Engine::Component)) {}
};
