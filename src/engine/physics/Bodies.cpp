/*
 * Moves bodies with Bullet and writes the results back to their scene objects. Step gathers the
 * colliders of stale bodies, lets TakeOver carry outside changes into Bullet, runs the parts of
 * the step and has GiveBack return poses and velocities. During each part, Bullet asks Pairs what
 * overlaps, and FindPairs answers from the bodies and from the colliders that PhysicsWorld finds
 * near them. Pose stamps tell a move made by others from one that GiveBack made itself.
 */
#include "engine/physics/Bodies.h"
#include "engine/physics/Body.h"
#include "engine/physics/BulletVector.h"
#include <algorithm>
#include <btBulletDynamicsCommon.h>
#include <cmath>

namespace Engine {
namespace {
constexpr int Parts = 4; // of a step: a fast body must not jump over a thin floor
constexpr float Fall = -9.81f;

btTransform Pose(Rotation turn, Vec3 position) {
    return btTransform(btQuaternion(turn.x, turn.y, turn.z, turn.w), Bt(position));
}

std::unique_ptr<btCollisionShape> ShapeOf(const Solid& solid) {
    // Sizes of 0 are raised to 0.001, so that a shape always has some extent.
    float radius = std::max(solid.radius, 0.001f);
    if (solid.core == Solid::Point) return std::make_unique<btSphereShape>(radius);
    // Bullet measures a capsule between the centres of its two round ends, so the radius isn't
    // added to the length.
    if (solid.core == Solid::Line) return std::make_unique<btCapsuleShape>(radius, solid.half.y * 2);
    Vec3 half = solid.half;
    return std::make_unique<btBoxShape>(
        btVector3(std::max(half.x, 0.001f), std::max(half.y, 0.001f), std::max(half.z, 0.001f)));
}

btBroadphaseProxy* NewProxy(const btVector3& min, const btVector3& max, void* object) {
    static int lastId = 0;
    // All proxies get the same group and mask, so Bullet's own filter lets each pair through and
    // FindPairs alone decides.
    auto* proxy = new btBroadphaseProxy(min, max, object, 1, 1);
    // The numbers rise in the order of creation. FindPairs sorts by them and not by addresses,
    // which differ from run to run.
    proxy->m_uniqueId = ++lastId;
    return proxy;
}
} // namespace

// A body as Bullet sees it. Bullet keeps the addresses of rigid and shape, so a Held must not move
// in memory. The compound shape doesn't own its children: parts keeps them alive, and must not
// lose one that is still in the shape.
struct BodySolver::Held {
    Body* body;
    SceneObject* object;
    btCompoundShape shape;
    std::vector<std::unique_ptr<btCollisionShape>> parts;
    std::vector<PlacedCollider*> colliders;
    btRigidBody rigid{0, nullptr, &shape};
    Vec3 center;            // of mass, from the object's position, as the object is turned
    std::uint32_t pose = 0; // the object's stamp when both agreed
    bool stale = true;
};

// A solid collider without a body, as Bullet sees it while a body is near.
struct BodySolver::Obstacle {
    // Empty for a mesh, which brings its own Bullet shape.
    std::unique_ptr<btCollisionShape> own;
    btCollisionObject object;
    std::unique_ptr<btBroadphaseProxy> proxy;
    std::uint32_t pose = 0;
};

// Takes the place of Bullet's own search for overlaps. It only stores the boxes and the pairs; the
// search itself is left to the solver.
class BodySolver::Pairs : public btBroadphaseInterface {
  public:
    explicit Pairs(BodySolver& bodySolver) : solver(bodySolver) {}

    btHashedOverlappingPairCache cache;

    btBroadphaseProxy* createProxy(const btVector3& min, const btVector3& max, int, void* object, int, int,
                                   btDispatcher*) override {
        return NewProxy(min, max, object);
    }

    void destroyProxy(btBroadphaseProxy* proxy, btDispatcher* dispatcher) override {
        // Pairs point to their proxies, so they have to go first.
        cache.removeOverlappingPairsContainingProxy(proxy, dispatcher);
        delete proxy;
    }

    void setAabb(btBroadphaseProxy* proxy, const btVector3& min, const btVector3& max, btDispatcher*) override {
        proxy->m_aabbMin = min;
        proxy->m_aabbMax = max;
    }

    void getAabb(btBroadphaseProxy* proxy, btVector3& min, btVector3& max) const override {
        min = proxy->m_aabbMin;
        max = proxy->m_aabbMax;
    }

    void calculateOverlappingPairs(btDispatcher*) override { solver.FindPairs(); }

    btOverlappingPairCache* getOverlappingPairCache() override { return &cache; }

    const btOverlappingPairCache* getOverlappingPairCache() const override { return &cache; }

    // Casts go through PhysicsWorld.
    void rayTest(const btVector3&, const btVector3&, btBroadphaseRayCallback&, const btVector3&,
                 const btVector3&) override {}

    void aabbTest(const btVector3&, const btVector3&, btBroadphaseAabbCallback&) override {}

    void getBroadphaseAabb(btVector3& min, btVector3& max) const override { min = max = {0, 0, 0}; }

    void printStats() override {}

  private:
    BodySolver& solver;
};

struct BodySolver::Bullet {
    explicit Bullet(BodySolver& solver) : pairs(solver) {}

    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    Pairs pairs;
    btSequentialImpulseConstraintSolver constraints;
    // Comes last because it uses the other four, and so is also destroyed before them.
    btDiscreteDynamicsWorld dynamics{&dispatcher, &pairs, &constraints, &configuration};
};

BodySolver::BodySolver(PhysicsWorld& physicsWorld) : world(physicsWorld), bullet(std::make_unique<Bullet>(*this)) {}

BodySolver::~BodySolver() = default;

void BodySolver::Add(Body& body) {
    auto held = std::make_unique<Held>();
    held->body = &body;
    held->object = body.Object().Get();
    // Place is the body's index in all, and -1 while it isn't held. Bullet doesn't get the body
    // yet: a new Held is stale, so the next Step builds it first.
    body.place = static_cast<int>(all.size());
    byObject[held->object] = &body;
    all.push_back(std::move(held));
    world.BodiesChanged(body);
}

void BodySolver::Remove(Body& body) {
    if (body.place < 0) return;
    auto at = all.begin() + body.place;
    if ((*at)->rigid.isInWorld()) bullet->dynamics.removeRigidBody(&(*at)->rigid);
    // The bodies behind it move up by one: if 1 of the places 0 to 3 goes, 2 and 3 become 1 and 2.
    for (at = all.erase(at); at != all.end(); ++at) --(*at)->body->place;
    body.place = -1;
    std::erase_if(byObject, [&](auto& entry) { return entry.second == &body; });
    world.BodiesChanged(body);
}

// Returns the nearest body on the way from the object up through its parents, starting with the
// object itself, or null if there is none.
Body* BodySolver::Above(const SceneObject& object) const {
    if (byObject.empty()) return nullptr;
    for (Ref<SceneObject> at = const_cast<SceneObject*>(&object); at; at = at->Parent())
        if (auto found = byObject.find(at.Get()); found != byObject.end()) return found->second;
    return nullptr;
}

void BodySolver::ShapeChanged(Body& body) {
    if (body.place >= 0) all[std::size_t(body.place)]->stale = true;
}

// Has to run while the collider still exists, since held.colliders and obstacles know it by its
// address.
void BodySolver::Forget(PlacedCollider& placed) {
    if (placed.body && placed.body->place >= 0) {
        Held& held = *all[std::size_t(placed.body->place)];
        held.stale = true;
        std::erase(held.colliders, &placed);
    }
    auto found = obstacles.find(&placed);
    if (found == obstacles.end()) return;
    for (auto& held : all) held->rigid.activate(); // one may have rested on it
    // The cache holds the obstacle's proxy, which the erase below destroys.
    bullet->pairs.cache.removeOverlappingPairsContainingProxy(found->second->proxy.get(), &bullet->dispatcher);
    obstacles.erase(found);
}

void BodySolver::Rebuild(Held& held) {
    Body& body = *held.body;
    // Leaving the world drops the contacts with the old parts before these are destroyed. Adding
    // the body again at the end gives it a new proxy.
    if (held.rigid.isInWorld()) bullet->dynamics.removeRigidBody(&held.rigid);
    while (held.shape.getNumChildShapes()) held.shape.removeChildShapeByIndex(held.shape.getNumChildShapes() - 1);
    held.parts.clear();
    held.stale = false;
    // The centre may change, so TakeOver has to work out the pose again even if the object hasn't
    // moved.
    held.pose = 0;

    Vec3 position = held.object->Position(), weighted;
    Rotation back = held.object->Rotation().Inverse();
    float weight = 0;
    for (PlacedCollider* placed : held.colliders) {
        Vec3 size = placed->bounds.size;
        // Each collider weighs as much as the box around it. Volumes of 1 at x = 0 and 3 at x = 4
        // put the centre at 12 / 4 = 3. The lower limit lets flat colliders count, and keeps the
        // sum above 0.
        float volume = std::max(size.x * size.y * size.z, 1e-6f);
        weighted += placed->bounds.center * volume;
        weight += volume;
    }
    // Bounds lie in the world, so the result is turned back into the object's own directions.
    // Without colliders, the centre is the object's position.
    held.center = weight > 0 ? back * (weighted / weight - position) : Vec3{};
    for (PlacedCollider* placed : held.colliders) {
        Solid solid = placed->solid;
        if (placed->mesh) // a falling mesh counts as the box around it
            solid = {Solid::Block, placed->bounds.center, Rotation::Identity, placed->bounds.size * 0.5f};
        held.parts.push_back(ShapeOf(solid));
        // Bullet turns a body about its origin, so the parts are placed around the centre of mass.
        held.shape.addChildShape(Pose(back * solid.turn, back * (solid.center - position) - held.center),
                                 held.parts.back().get());
    }
    btVector3 inertia(0, 0, 0);
    // To Bullet, a mass of 0 means a body that never moves. The lower limit keeps that for fixed
    // ones.
    float mass = body.fixed ? 0 : std::max(body.mass, 1e-4f);
    if (mass > 0 && !held.parts.empty()) held.shape.calculateLocalInertia(mass, inertia);
    held.rigid.setMassProps(mass, inertia);
    held.rigid.updateInertiaTensor();
    // Otherwise, adding the body to the world would give it the world's gravity in place of the
    // one that TakeOver sets.
    held.rigid.setFlags(BT_DISABLE_WORLD_GRAVITY);
    // A flat body moves only along x and y, and turns only about z.
    if (body.IsFlat()) {
        held.rigid.setLinearFactor({1, 1, 0});
        held.rigid.setAngularFactor({0, 0, 1});
    }
    bullet->dynamics.addRigidBody(&held.rigid);
    held.rigid.activate(true);
}

// What was written to the object and the body since the last step.
void BodySolver::TakeOver(Held& held) {
    Body& body = *held.body;
    if (held.stale) Rebuild(held);
    // The stamps differ if something other than GiveBack has moved the object. Its pose then
    // replaces Bullet's, shifted from the object's position to the centre of mass.
    if (held.object->PoseStamp() != held.pose) {
        Rotation turn = held.object->Rotation();
        btTransform pose = Pose(turn, held.object->Position() + turn * held.center);
        if (body.IsFlat()) pose.getOrigin().setZ(0);
        held.rigid.setWorldTransform(pose);
        held.rigid.setInterpolationWorldTransform(pose);
        held.pose = held.object->PoseStamp();
        held.rigid.activate(true);
    }
    held.rigid.setGravity({0, Fall * body.gravity, 0});
    // The body's velocity counts only if it was woken. Otherwise Bullet goes on with its own,
    // which GiveBack has copied to the body.
    if (body.woken) {
        held.rigid.setLinearVelocity(Bt(body.velocity));
        held.rigid.activate(true);
        body.woken = false;
    }
}

void BodySolver::GiveBack(Held& held) {
    Body& body = *held.body;
    if (body.fixed) return;
    body.velocity = From(held.rigid.getLinearVelocity());
    // A resting body hasn't moved, so its object and stamp are left alone. Its velocity has
    // already been copied above.
    if (!held.rigid.isActive()) return;
    const btTransform& pose = held.rigid.getWorldTransform();
    btQuaternion q = pose.getRotation();
    Rotation turn{q.x(), q.y(), q.z(), q.w()};
    // Undoes the shift by the centre that TakeOver made.
    Vec3 position = From(pose.getOrigin()) - turn * held.center;
    // Bullet has flat bodies at z = 0, while their objects keep the depth that they were given.
    if (body.IsFlat()) position.z = held.object->Position().z;
    held.object->SetRotation(turn);
    held.object->SetPosition(position);
    held.object->LocalToWorld(); // so that the stamp tells the next change
    held.pose = held.object->PoseStamp();
}

void BodySolver::Step(float seconds) {
    if (all.empty()) return;
    for (auto& held : all)
        if (held->stale) {
            // The list is gathered before TakeOver, which rebuilds the shape from it and clears
            // the stale mark.
            held->colliders.clear();
            world.ForEach([&](PlacedCollider& placed) {
                if (placed.body == held->body && !placed.trigger && placed.leaf) held->colliders.push_back(&placed);
            });
        }
    // All bodies are taken over before the first part, so that none meets another in an outdated
    // pose.
    for (auto& held : all) TakeOver(*held);
    // A step of 0.02 s becomes four of 0.005 s. The 0 tells Bullet to take each length as it is,
    // without cutting it into fixed steps of its own.
    for (int i = 0; i < Parts; ++i) bullet->dynamics.stepSimulation(seconds / Parts, 0);
    for (auto& held : all) GiveBack(*held);
}

// Lists the pairs that should exist now and brings Bullet's cache in line with them. Bullet calls
// it through Pairs in each part of a step, after it has renewed the bodies' boxes.
void BodySolver::FindPairs() {
    wanted.clear();
    for (std::size_t i = 0; i < all.size(); ++i) {
        Held& one = *all[i];
        if (!one.body->fixed) FindObstacles(one);
        // Starting behind i gives each pair once. Two fixed bodies are left out, as neither can
        // move.
        for (std::size_t k = i + 1; k < all.size(); ++k) {
            Held& other = *all[k];
            btBroadphaseProxy *a = one.rigid.getBroadphaseProxy(), *b = other.rigid.getBroadphaseProxy();
            if ((one.body->fixed && other.body->fixed) ||
                !TestAabbAgainstAabb2(a->m_aabbMin, a->m_aabbMax, b->m_aabbMin, b->m_aabbMax) ||
                one.colliders.empty() || other.colliders.empty() ||
                !PhysicsWorld::Touch(*one.colliders[0], *other.colliders[0]))
                continue;
            wanted.emplace_back(a, b);
        }
    }
    // The lower number comes first, as in Bullet's own pairs, so that the binary search below can
    // find them.
    for (auto& [a, b] : wanted)
        if (a->m_uniqueId > b->m_uniqueId) std::swap(a, b);
    auto byId = [](const auto& x, const auto& y) {
        return std::pair(x.first->m_uniqueId, x.second->m_uniqueId) <
               std::pair(y.first->m_uniqueId, y.second->m_uniqueId);
    };
    std::ranges::sort(wanted, byId);
    auto& cache = bullet->pairs.cache;
    // Goes backwards because the cache fills a gap with its last pair, which has then been looked
    // at already.
    for (int i = cache.getNumOverlappingPairs() - 1; i >= 0; --i) {
        const btBroadphasePair& pair = cache.getOverlappingPairArray()[i];
        auto ids = std::pair(pair.m_pProxy0, pair.m_pProxy1);
        if (std::ranges::binary_search(wanted, ids, byId)) continue;
        for (auto* proxy : {ids.first, ids.second}) // it may have rested on what has gone
            static_cast<btCollisionObject*>(proxy->m_clientObject)->activate();
        cache.removeOverlappingPair(ids.first, ids.second, &bullet->dispatcher);
    }
    // For a pair that it already has, the cache returns the existing one, so lasting contacts keep
    // their state.
    for (auto& [a, b] : wanted) cache.addOverlappingPair(a, b);
}

// Adds the pairs of one body with colliders that have no body. One that may touch any of the
// body's own colliders is enough.
void BodySolver::FindObstacles(Held& held) {
    btBroadphaseProxy* proxy = held.rigid.getBroadphaseProxy();
    std::vector<PlacedCollider*> near;
    world.Near(Box::Between(From(proxy->m_aabbMin), From(proxy->m_aabbMax)), [&](PlacedCollider& placed) {
        if (placed.trigger || placed.body) return;
        if (std::ranges::any_of(held.colliders, [&](auto* own) { return PhysicsWorld::Touch(*own, placed); }))
            near.push_back(&placed);
    });
    std::ranges::sort(near, {}, &PlacedCollider::serial); // Bullet numbers them in this order
    for (PlacedCollider* placed : near) {
        // A sleeping body wouldn't notice this by itself.
        if (placed->changed) held.rigid.activate(true); // the ground has moved
        wanted.emplace_back(proxy, ObstacleOf(*placed).proxy.get());
    }
}

BodySolver::Obstacle& BodySolver::ObstacleOf(PlacedCollider& placed) {
    std::unique_ptr<Obstacle>& obstacle = obstacles[&placed];
    // The obstacle stays as it is until the collider's placings differ from those it was built
    // from.
    if (obstacle && obstacle->pose == placed.placings) return *obstacle;
    if (!obstacle) {
        obstacle = std::make_unique<Obstacle>();
        // FindPairs gets from a proxy back to its collision object, so the proxy points to the one
        // in this obstacle. The obstacle is held by pointer and keeps its address when the map
        // grows.
        obstacle->proxy.reset(NewProxy({0, 0, 0}, {0, 0, 0}, &obstacle->object));
        obstacle->object.setBroadphaseHandle(obstacle->proxy.get());
    } else
        bullet->pairs.cache.cleanProxyFromPairs(obstacle->proxy.get(), &bullet->dispatcher);
    obstacle->pose = placed.placings;
    obstacle->own = placed.mesh ? nullptr : ShapeOf(placed.solid);
    obstacle->object.setCollisionShape(placed.mesh ? &placed.mesh->Bullet() : obstacle->own.get());
    obstacle->object.setWorldTransform(placed.mesh ? Pose(placed.mesh->turn, placed.mesh->position)
                                                   : Pose(placed.solid.turn, placed.solid.center));
    // Obstacles are never added to Bullet's world, which therefore doesn't renew their boxes.
    obstacle->object.getCollisionShape()->getAabb(obstacle->object.getWorldTransform(), obstacle->proxy->m_aabbMin,
                                                  obstacle->proxy->m_aabbMax);
    return *obstacle;
}
} // namespace Engine
