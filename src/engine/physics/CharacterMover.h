#pragma once
#include "engine/physics/Collider.h"

namespace Engine {
// What a move touched, as bits.
DEFINE_ENUM(Touched, int, Nothing = 0, Side = 1, Top = 2, Bottom = 4)

constexpr Touched operator|(Touched a, Touched b) { return Touched(int(a) | int(b)); }

constexpr bool operator&(Touched a, Touched b) { return int(a) & int(b); }

// The upright capsule that is the body of every unit. Writing the object's position places it there, walls or not.
class CharacterMover : public Collider {
  public:
    ColliderKind Kind() const override { return ColliderKind::Mover; }

    float Radius() const { return radius; }

    void SetRadius(float value) { Set(radius, value); }

    float Height() const { return height; } // with both round ends

    void SetHeight(float value) { Set(height, value); }

    float StepOffset() const { return stepOffset; } // how high it climbs

    void SetStepOffset(float value) { stepOffset = value; }

    bool Recovers() const { return recovers; } // does a move begin by leaving what it overlaps?

    void SetRecovers(bool value) { recovers = value; }

    // Moves at once: slides along what blocks it and climbs steps. While the mover is off, nothing happens.
    Touched Move(Vec3 motion);

    bool Grounded() const { return grounded; } // what the last move found

  private:
    Solid Outline() const override;
    float radius = 0.5f, height = 2, stepOffset = 0.3f;
    bool recovers = true, grounded = false;

    DESCRIBE_CLASS(CharacterMover, (Collider)) {
        d.Member("radius", &CharacterMover::radius, Hidden);
        d.Member("height", &CharacterMover::height, Hidden);
        d.Property("radius", &CharacterMover::Radius, &CharacterMover::SetRadius);
        d.Property("height", &CharacterMover::Height, &CharacterMover::SetHeight);
        MEMBERS(CharacterMover, stepOffset, recovers, Move, Grounded)
    }
};
} // namespace Engine
