#pragma once
#include "engine/physics/World.h"
#include <BulletCollision/BroadphaseCollision/btOverlappingPairCache.h>
#include <unordered_map>

class btDynamicsWorld;

namespace Engine {
// Moves the bodies of one world with Bullet's dynamics. Bullet's own search for what is near depends on addresses, so
// pairs come from the world's tree, in a fixed order; only what is near a body costs anything.
class BodySolver {
  public:
    explicit BodySolver(PhysicsWorld& world);
    ~BodySolver();
    void Add(Body& body);
    void Remove(Body& body);
    Body* Above(const SceneObject& object) const; // the nearest active one, on the object too
    void ShapeChanged(Body& body);
    void Forget(PlacedCollider& placed); // it ends, or changes its body
    void Step(float seconds);

  private:
    struct Held;
    struct Obstacle;
    class Pairs;
    struct Bullet;

    void Rebuild(Held& held);
    void TakeOver(Held& held);
    void GiveBack(Held& held);
    void FindPairs();
    void FindObstacles(Held& held);
    Obstacle& ObstacleOf(PlacedCollider& placed);

    PhysicsWorld& world;
    std::unique_ptr<Bullet> bullet;
    std::vector<std::unique_ptr<Held>> all; // in order of activation
    std::unordered_map<const SceneObject*, Body*> byObject;
    std::unordered_map<PlacedCollider*, std::unique_ptr<Obstacle>> obstacles; // only looked up, never walked
    std::vector<std::pair<btBroadphaseProxy*, btBroadphaseProxy*>> wanted;
};
} // namespace Engine
