#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

namespace Engine {
class Body;
}

// Makes a dropped gold box burst upwards each time it is enabled, and fall fast from the top of its flight.
class GoldBoxCollider : public Engine::Component {
  public:
    // The first velocity is drawn from these ranges, in metres a second.
    float RandX = 0;
    float RandZ = 0;
    float MinY = 0;
    float MaxY = 0;

    // An explosion at the box's own position adds to it.
    float BoomForceMin = 0;
    float BoomForceMax = 0;
    float BoomRadius = 0;
    float BoomDiss = 0; // its upward shift

    // At the top, the vertical speed is set to DownY, and an impulse from the range is added.
    float DownY = 0;
    float DownMinY = 0;
    float DownMaxY = 0;

    // Pushes the box along `offset`, the way from the killer to the drop.
    void DoOffsetPosition(Engine::Vec3 offset);

    void Enabled() override;
    void PhysicsStep() override;

  private:
    Engine::Ref<Engine::Body> dbody;
    float topPos = 0; // the height in the previous step
    bool bDrop = false;

    DESCRIBE(GoldBoxCollider, (Engine::Component), RandX, RandZ, MinY, MaxY, BoomForceMin, BoomForceMax, BoomRadius,
             BoomDiss, DownY, DownMinY, DownMaxY, DoOffsetPosition)
};
