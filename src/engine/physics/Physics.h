#pragma once
#include "engine/physics/Hit.h"
#include "engine/scene/Layers.h"
#include <cstdint>
#include <limits>
#include <span>
#include <vector>

namespace Engine {
enum class Triggers : bool { Skip, Hit };

// What can be asked of the colliders, as they stand at the call: poses, sizes, layers and switches set just before
// count. A direction has any length above 0. Hits come nearest first; those at the same distance in a fixed order.
// Forms that take a buffer return the number of hits in it and allocate nothing; one that is too small keeps the
// nearest. Forms that take a list replace what is in it.
class Physics {
  public:
    static constexpr float Endless = std::numeric_limits<float>::infinity();
    static constexpr std::uint32_t Usual = ~Layers::MaskOf(Layers::IgnoreRaycast); // all other layers

    // Rays never report a collider that they start in.
    static Hit Ray(Vec3 from, Vec3 direction, float length = Endless, std::uint32_t mask = Usual,
                   Triggers triggers = Triggers::Hit);
    static int RayAll(Vec3 from, Vec3 direction, float length, std::span<Hit> hits, std::uint32_t mask = Usual,
                      Triggers triggers = Triggers::Hit);
    static int RayAll(Vec3 from, Vec3 direction, float length, std::vector<Hit>& hits, std::uint32_t mask = Usual,
                      Triggers triggers = Triggers::Hit);
    static Hit Line(Vec3 from, Vec3 to, std::uint32_t mask = Usual, Triggers triggers = Triggers::Hit);

    // Swept shapes. For one hit, they leave out what they overlap at the start; for all, they report it with distance 0
    // and point (0, 0, 0).
    static Hit Sphere(Vec3 from, float radius, Vec3 direction, float length = Endless, std::uint32_t mask = Usual,
                      Triggers triggers = Triggers::Hit);
    static int SphereAll(Vec3 from, float radius, Vec3 direction, float length, std::span<Hit> hits,
                         std::uint32_t mask = Usual, Triggers triggers = Triggers::Hit);
    static int SphereAll(Vec3 from, float radius, Vec3 direction, float length, std::vector<Hit>& hits,
                         std::uint32_t mask = Usual, Triggers triggers = Triggers::Hit);
    // A capsule is given by the centres of its round ends.
    static Hit Capsule(Vec3 a, Vec3 b, float radius, Vec3 direction, float length = Endless, std::uint32_t mask = Usual,
                       Triggers triggers = Triggers::Hit);
    static int CapsuleAll(Vec3 a, Vec3 b, float radius, Vec3 direction, float length, std::span<Hit> hits,
                          std::uint32_t mask = Usual, Triggers triggers = Triggers::Hit);
    static int CapsuleAll(Vec3 a, Vec3 b, float radius, Vec3 direction, float length, std::vector<Hit>& hits,
                          std::uint32_t mask = Usual, Triggers triggers = Triggers::Hit);

    static bool Overlap(const Ref<Collider>& a, const Ref<Collider>& b); // now

    // Such colliders neither block each other nor make contacts; casts don't care. Holds until set again.
    static void Ignore(const Ref<Collider>& a, const Ref<Collider>& b, bool ignore = true);
    static void IgnoreLayers(int a, int b, bool ignore = true);
    static bool IgnoresLayers(int a, int b);

    // Moves the bodies by one step, then finds the contacts and calls the components. The frame loop does this.
    static void Step();

    DESCRIBE_CLASS(Physics, ()) {
        constexpr auto usual = Defaults(Usual, Triggers::Hit);
        d.Member("Ray", &Physics::Ray, Defaults(Endless, Usual, Triggers::Hit));
        d.Member("Line", &Physics::Line, usual);
        d.Member("Sphere", &Physics::Sphere, Defaults(Endless, Usual, Triggers::Hit));
        d.Member("Capsule", &Physics::Capsule, Defaults(Endless, Usual, Triggers::Hit));
        d.Member("Ignore", &Physics::Ignore, Defaults(true));
        d.Member("IgnoreLayers", &Physics::IgnoreLayers, Defaults(true));
        MEMBERS(Physics, Overlap, IgnoresLayers)
    }
};
} // namespace Engine
