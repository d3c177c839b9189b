#pragma once
#include "engine/NotBuilt.h"
#include "engine/scene/Component.h"

// The panel for trying sounds.
class WwiseOptimize : public Engine::Component {
  public:
    void Started() override { NOT_BUILT("shows the sound test panel"); }
};
