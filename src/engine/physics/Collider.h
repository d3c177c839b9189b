#pragma once
#include "engine/math/Box.h"
#include "engine/physics/Body.h"
#include "engine/physics/Hit.h"
#include <span>

namespace Engine {
struct PlacedCollider;
struct Solid;
class TriangleSource;

DEFINE_ENUM(ColliderKind, int, Sphere, Capsule, Box, Mesh, Mover, Flat)

// A shape that casts hit, that blocks movers and bodies, or, as a trigger, only tells who is in it. Measures are in the
// object's local units. What is set counts from the next cast on.
class Collider : public Component {
  public:
    virtual ColliderKind Kind() const = 0;

    Vec3 Center() const { return center; }

    void SetCenter(Vec3 value) { Set(center, value); }

    bool IsTrigger() const { return trigger; }

    void SetTrigger(bool value) { Set(trigger, value); }

    Box Bounds() const;       // in the world; only known while it is active
    Ref<Body> InBody() const; // the nearest body on the object or above it

    // This collider alone; not when the ray starts within it.
    Hit Ray(Vec3 from, Vec3 direction, float length) const;

    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

  protected:
    template <class T>
    void Set(T& field, T value) {
        field = value;
        Changed();
    }

    void Changed();

    Vec3 center;
    bool trigger = false;

  private:
    friend class PhysicsWorld;
    friend class CharacterMover;
    friend class FlatCollider;
    virtual Solid Outline() const = 0; // in the world, as it stands now; not of meshes

    virtual const TriangleSource* Triangles() const { return nullptr; }

    PlacedCollider* placed = nullptr; // while it is active
    bool ignoresSome = false;         // see Physics::Ignore

    DESCRIBE_CLASS(Collider, (Component)) {
        d.Member("center", &Collider::center, Hidden);
        d.Member("isTrigger", &Collider::trigger, Hidden);
        d.Property("center", &Collider::Center, &Collider::SetCenter);
        d.Property("isTrigger", &Collider::IsTrigger, &Collider::SetTrigger);
        MEMBERS(Collider, Kind, Bounds, InBody, Ray)
    }
};

class SphereCollider : public Collider {
  public:
    ColliderKind Kind() const override { return ColliderKind::Sphere; }

    float Radius() const { return radius; }

    void SetRadius(float value) { Set(radius, value); }

  private:
    Solid Outline() const override;
    float radius = 0.5f;

    DESCRIBE_CLASS(SphereCollider, (Collider)) {
        d.Member("radius", &SphereCollider::radius, Hidden);
        d.Property("radius", &SphereCollider::Radius, &SphereCollider::SetRadius);
    }
};

class CapsuleCollider : public Collider {
  public:
    ColliderKind Kind() const override { return ColliderKind::Capsule; }

    float Radius() const { return radius; }

    void SetRadius(float value) { Set(radius, value); }

    float Height() const { return height; } // with both round ends

    void SetHeight(float value) { Set(height, value); }

    int Axis() const { return axis; } // along which it stands: 0 for x, 1 for y, 2 for z

    void SetAxis(int value) { Set(axis, value); }

  private:
    Solid Outline() const override;
    float radius = 0.5f, height = 2;
    int axis = 1;

    DESCRIBE_CLASS(CapsuleCollider, (Collider)) {
        d.Member("radius", &CapsuleCollider::radius, Hidden);
        d.Member("height", &CapsuleCollider::height, Hidden);
        d.Member("axis", &CapsuleCollider::axis, Hidden);
        d.Property("radius", &CapsuleCollider::Radius, &CapsuleCollider::SetRadius);
        d.Property("height", &CapsuleCollider::Height, &CapsuleCollider::SetHeight);
        d.Property("axis", &CapsuleCollider::Axis, &CapsuleCollider::SetAxis);
    }
};

class BoxCollider : public Collider {
  public:
    ColliderKind Kind() const override { return ColliderKind::Box; }

    Vec3 Size() const { return size; }

    void SetSize(Vec3 value) { Set(size, value); }

  private:
    Solid Outline() const override;
    Vec3 size = Vec3::One;

    DESCRIBE_CLASS(BoxCollider, (Collider)) {
        d.Member("size", &BoxCollider::size, Hidden);
        d.Property("size", &BoxCollider::Size, &BoxCollider::SetSize);
    }
};

// Its mesh is read at the cast, not when it is assigned. Triangles are only met from the side that they face.
class MeshCollider : public Collider {
  public:
    ColliderKind Kind() const override { return ColliderKind::Mesh; }

    Ref<Engine::Object> Mesh() const { return mesh; }

    void SetMesh(Ref<Engine::Object> value) { Set(mesh, value); } // a TriangleSource

  private:
    Solid Outline() const override;
    const TriangleSource* Triangles() const override;
    Ref<Engine::Object> mesh;

    DESCRIBE_CLASS(MeshCollider, (Collider)) {
        d.Member("mesh", &MeshCollider::mesh, Hidden);
        d.Property("mesh", &MeshCollider::Mesh, &MeshCollider::SetMesh);
    }
};

// For UI objects: a rectangle in the plane z = 0, in a world of its own, where depth doesn't count.
class FlatCollider : public Collider {
  public:
    ColliderKind Kind() const override { return ColliderKind::Flat; }

    Vec2 Offset() const { return center.XY(); }

    void SetOffset(Vec2 value) { SetCenter({value.x, value.y, 0}); }

    Vec2 Size() const { return size; }

    void SetSize(Vec2 value) { Set(size, value); }

    bool Covers(Vec2 point) const;
    // Moves a copy of it along the direction. Returns how many other colliders that touches; the nearest are in `hits`.
    int Cast(Vec2 direction, float distance, std::span<Hit> hits) const;

  private:
    Solid Outline() const override;
    Vec2 size{1, 1};

    DESCRIBE_CLASS(FlatCollider, (Collider)) {
        d.Member("size", &FlatCollider::size, Hidden);
        d.Property("size", &FlatCollider::Size, &FlatCollider::SetSize);
        d.Property("offset", &FlatCollider::Offset, &FlatCollider::SetOffset);
        MEMBERS(FlatCollider, Covers)
    }
};
} // namespace Engine
