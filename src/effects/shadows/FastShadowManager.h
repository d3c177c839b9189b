#pragma once
#include "engine/scene/Component.h"

class SchoolBaseController;

// Gives a unit a simple shadow on the ground.
class FastShadowComponent : public Engine::Component {
  public:
    float girth = 0.7f; // metres from its middle to each side

    DESCRIBE(FastShadowComponent, (Engine::Component), girth)
};

// Draws the simple shadows of all units, which it knows by their index.
class FastShadowManager {
  public:
    static void AddShadowSimple(SchoolBaseController& controller);
    static void DeleteShadowSimple(SchoolBaseController& controller);
    static void EnableShadowSimple(int npcId);
    static void DisEnableShadowSimple(int npcId);
    static bool Contain(int npcId);
};
