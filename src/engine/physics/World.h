#pragma once
#include "engine/physics/Collider.h"
#include "engine/physics/MeshShape.h"
#include "engine/physics/Physics.h"
#include "engine/scene/SceneObject.h"
#include <BulletCollision/BroadphaseCollision/btDbvt.h>
#include <deque>
#include <memory>
#include <unordered_set>

namespace Engine {
class BodySolver;

// An active collider's place in the world. Its memory is reused, but never freed, so that contacts can look at it.
struct PlacedCollider : PoseWatch {
    std::uint32_t serial = 0; // in order of activation; 0 while unused
    Collider* collider = nullptr;
    SceneObject* object = nullptr;
    Body* body = nullptr; // the nearest one above
    Solid solid;
    std::unique_ptr<MeshShape> mesh; // instead of the solid
    Vec3 meshScale;
    std::uint32_t meshStamp = 0;
    Box bounds;
    btDbvtNode* leaf = nullptr; // null when it has no shape, or lies nowhere
    int index = 0;              // in the list of active ones
    std::uint32_t placings = 0; // how often it was placed
    int layer = 0;
    bool trigger = false;
    bool mobile = false;  // has a mover or body, or has moved since it became active
    bool changed = false; // since the last physics step
};

// The active colliders, what is near what, and the contacts. There are two such worlds, one for flat colliders.
class PhysicsWorld {
  public:
    static PhysicsWorld& Space();
    static PhysicsWorld& Flat();
    static PhysicsWorld& Of(const Collider& collider);

    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Refresh(); // takes over what has changed in the scene

    void Outdated(const PlacedCollider& placed) { // something but the pose has changed
        active[std::size_t(placed.index)].pose = 0;
        outdated = true;
    }

    void BodiesChanged(const Body& body); // it came or went: colliders look for their bodies anew
    void Step(float seconds);
    BodySolver& Bodies(); // made when the first body is

    struct Probe {
        Vec3 from, direction; // of length 1
        float length;
        std::uint32_t mask;
        Triggers triggers;
        const Solid* swept = nullptr; // null for a ray
        const PlacedCollider* except = nullptr;
    };

    struct Found : Impact {
        PlacedCollider* placed;

        Hit AsHit() const { return {point, normal, distance, placed->collider}; }
    };

    // Nearest first; the result holds until the next cast.
    std::span<const Found> Cast(const Probe& probe, bool onlyNearest);
    static bool Meet(const Probe& probe, const PlacedCollider& placed, float length, Impact& impact);
    static bool Overlap(const PlacedCollider& a, const PlacedCollider& b);
    static bool Overlap(const Collider& a, const Collider& b); // as the scene stands

    // Whether two colliders take notice of each other at all.
    static bool Touch(const PlacedCollider& a, const PlacedCollider& b);
    static void Ignore(Collider& a, Collider& b, bool ignore);
    static void IgnoreLayers(int a, int b, bool ignore);

    static bool IgnoresLayers(int a, int b) { return layers[a] & (1u << b); }

    static void Forget(const Collider& collider);

    template <class Visit>
    void ForEach(Visit visit) {
        for (const Active& one : active) visit(*one.placed);
    }

    // Calls visit(PlacedCollider&) for those whose bounds may meet the box.
    template <class Visit>
    void Near(const Box& box, Visit visit) {
        Vec3 min = box.Min(), max = box.Max();
        btDbvtVolume volume = btDbvtVolume::FromMM({min.x, min.y, min.z}, {max.x, max.y, max.z});
        Walk([&](const btDbvtNode& node) { return Intersect(node.volume, volume); }, visit);
    }

  private:
    // What has to be looked at when more than poses has changed, side by side.
    struct Active {
        PlacedCollider* placed;
        const SceneObject* object;
        std::uint32_t pose; // the object's stamp when it was placed; 0 when something else has changed
    };

    struct Contact {
        std::uint32_t first, second; // serials
        PlacedCollider *a, *b;

        bool Holds() const { return a->serial == first && b->serial == second; }

        auto Key() const { return std::pair(first, second); }
    };

    template <class Reach, class Visit>
    void Walk(Reach reaches, Visit&& visit) {
        std::size_t bottom = stack.size();
        if (tree.m_root) stack.push_back(tree.m_root);
        while (stack.size() > bottom) {
            const btDbvtNode* node = stack.back();
            stack.pop_back();
            if (!reaches(*node)) continue;
            if (node->isleaf())
                visit(*static_cast<PlacedCollider*>(node->data));
            else
                stack.insert(stack.end(), {node->childs[1], node->childs[0]});
        }
    }

    void Place(PlacedCollider& placed, bool isNew = false);
    void PlaceMesh(PlacedCollider& placed, const TriangleSource* source);
    void PutIntoTree(PlacedCollider& placed);
    void FindContacts();
    static void Tell(const Contact& contact, void (Component::*hook)(Collider&));

    std::deque<PlacedCollider> memory;
    std::vector<PlacedCollider*> unused, changed;
    std::vector<PoseWatch*> moved; // since the last look
    std::vector<Active> active;
    btDbvt tree;
    std::vector<const btDbvtNode*> stack;
    std::vector<Found> found;
    std::vector<Contact> contacts, before; // in order of their serials
    std::unique_ptr<BodySolver> bodies;
    std::uint32_t lastSerial = 0, seenMeshes = 0;
    int insertions = 0;
    bool outdated = false;

    static inline std::uint32_t layers[32] = {};                  // which others each one ignores
    static inline std::unordered_set<std::uint64_t> ignoredPairs; // of instance ids
};
} // namespace Engine
