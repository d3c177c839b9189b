#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

namespace Engine {
class BodySolver;

// Lets an object fall, be thrown and come to rest on what is solid. Its shape is that of all its colliders that aren't
// triggers, those of its children included. Writing the object's pose places it there.
class Body : public Component {
  public:
    float Mass() const { return mass; }

    void SetMass(float value);

    float Gravity() const { return gravity; } // a factor: 1 is the usual one, 0 none

    void SetGravity(float value) { gravity = value; }

    bool IsFixed() const { return fixed; } // stands where it is put

    void SetFixed(bool value);

    Vec3 Velocity() const { return velocity; } // metres a second

    void SetVelocity(Vec3 value);
    void Push(Vec3 impulse); // changes the velocity by impulse / mass
    // Pushes away from a point, less with the distance, up to the radius. The shift lowers the point, so that the body
    // flies higher. From the body's own position it goes straight up.
    void Explode(float strength, Vec3 point, float radius, float upwardShift = 0);
    // Computes the centre of mass and the inertia anew from the colliders.
    void ResetMass();

    void Enabled() override;
    void Disabled() override;

    virtual bool IsFlat() const { return false; }

  private:
    friend class BodySolver;
    float mass = 1, gravity = 1;
    bool fixed = false;
    Vec3 velocity;
    int place = -1;     // in the solver's list, while it is active
    bool woken = false; // the velocity was set since the last step

    DESCRIBE_CLASS(Body, (Component)) {
        d.Member("mass", &Body::mass, Hidden);
        d.Member("fixed", &Body::fixed, Hidden);
        d.Property("mass", &Body::Mass, &Body::SetMass);
        d.Property("fixed", &Body::IsFixed, &Body::SetFixed);
        d.Property("velocity", &Body::Velocity, &Body::SetVelocity);
        MEMBERS(Body, gravity, Push, ResetMass)
        d.Member("Explode", &Body::Explode, Defaults(0.0f));
    }
};

// The same for UI objects with flat colliders: it moves and turns in the plane.
class FlatBody : public Body {
  public:
    bool IsFlat() const override { return true; }
    DESCRIBE(FlatBody, (Body))
};
} // namespace Engine
