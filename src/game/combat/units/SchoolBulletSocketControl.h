#pragma once
#include "engine/math/Rotation.h"
#include "engine/scene/Component.h"

// Sits on a bullet socket and sweeps or slides it a step with every shot, back and forth between bounds. After a pause
// the socket starts over from its authored pose.
class SchoolBulletSocketControl : public Engine::Component {
  public:
    // Degrees about the socket's own up axis; the bounds count from its authored yaw.
    struct rotationParam {
        bool bRotation = false;
        float maxRotation = 0;
        float minRotation = 0;
        bool bStartRotationRight = true;
        float rotationPerBullet = 0;

        DESCRIBE(rotationParam, (), bRotation, maxRotation, minRotation, bStartRotationRight, rotationPerBullet)
    };

    // Along one local axis; the bounds count from the authored position.
    struct moveParam {
        bool bMove = false;
        float max = 0;
        float min = 0;
        bool bStartMovePositive = true;
        float movePerBullet = 0;

        DESCRIBE(moveParam, (), bMove, max, min, bStartMovePositive, movePerBullet)
    };

    float resetTime = 0; // seconds without a shot
    rotationParam r;
    moveParam x;
    moveParam z;

    void Created() override;

    // Moves the socket for one shot.
    void Fire();
    void resetState();

    DESCRIBE(SchoolBulletSocketControl, (Engine::Component), resetTime, r, x, z, Fire, resetState)

  private:
    // An offset that goes back and forth. The step that reaches or crosses a bound is still taken.
    struct Swing {
        float offset = 0;
        float step = 0;
        float min = 0;
        float max = 0;

        void Advance();
    };

    void init();

    Engine::Vec3 initPosition;
    Engine::Rotation initRotation;
    float lastFireTime = 0;
    Swing yaw;
    Swing alongX;
    Swing alongZ;
};
