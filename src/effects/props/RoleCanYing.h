#pragma once
#include "engine/NotBuilt.h"
#include "engine/scene/Component.h"

// A trail of afterimages behind a figure.
class RoleCanYing : public Engine::Component {
  public:
    void NotifyEnableCanYing() { NOT_BUILT("starts leaving afterimages"); }

    void NotifyDisableCanYing() { NOT_BUILT("stops leaving afterimages"); }
};
