// A physics step with 200 units and 500 moving trigger volumes, beside the same scene in bare Bullet: at most 1.5
// times.
#include "engine/physics/Physics.h"
#include "engine/physics/CharacterMover.h"
#include "engine/scene/Scene.h"
#include <BulletCollision/CollisionDispatch/btGhostObject.h>
#include <BulletDynamics/Character/btKinematicCharacterController.h>
#include <benchmark/benchmark.h>
#include <btBulletDynamicsCommon.h>

using namespace Engine;

namespace {
// Compares the engine's physics with bare Bullet on two scenes of the same layout: a floor, a grid
// of blocks, units as capsules, and trigger volumes as spheres and boxes. OurScene and BareScene
// take their positions from the same functions of index and step, so both sides get the same
// motion, and its arithmetic is timed on both. BareStep is the reference for Step, and BareMoves
// for Moves. Rays and CastsAfterMoves measure queries on the engine's scene alone.
constexpr int Units = 200, Volumes = 500, Blocks = 100;
constexpr float Field = 60; // metres

struct Circling { // where something is at a step
    Vec3 center;
    float radius, speed;

    // The position follows from the step number alone, so no error adds up and both scenes agree
    // at any step.
    Vec3 At(int step) const {
        float angle = speed * float(step);
        return center + Vec3{Cos(angle), 0, Sin(angle)} * radius;
    }
};

Circling Path(int i) {
    auto part = [&](int factor) { return float(i * factor % 997) / 997; };
    return {{part(271) * Field, 0, part(613) * Field}, 1 + part(37) * 4, 0.02f + part(89) * 0.1f};
}

// Ten to a row and 6 metres apart: block 37 stands at x = 42, z = 18.
Vec3 BlockPlace(int i) { return {float(i % 10) * Field / 10, 0, float(i / 10) * Field / 10}; }

// Gives contacts a receiver, so that Step includes the cost of reporting them; the sum also shows
// that things did touch.
struct Listener : Component {
    int calls = 0;

    void ContactBegan(Collider&) override { ++calls; }

    void ContactLasts(Collider&) override { ++calls; }
};

struct OurScene {
    Ref<SceneObject> root = Scene::New("root");
    std::vector<Ref<SceneObject>> moving;
    std::vector<Ref<CharacterMover>> movers;

    OurScene() {
        for (int i = 0; i < Blocks; ++i) Put(BlockPlace(i))->Add<BoxCollider>();
        auto floor = Put({Field / 2, -1.5f, Field / 2});
        floor->Add<BoxCollider>()->SetSize({2 * Field, 1, 2 * Field});
        for (int i = 0; i < Units + Volumes; ++i) {
            auto object = Put(Path(i).At(0));
            // The units come first, so an index into movers is also an index into moving and the
            // argument for Path.
            if (i < Units)
                movers.push_back(object->Add<CharacterMover>());
            else if (i % 2)
                object->Add<SphereCollider>()->SetTrigger(true);
            else
                object->Add<BoxCollider>()->SetTrigger(true);
            object->Add<Listener>();
            moving.push_back(object);
        }
    }

    ~OurScene() {
        Scene::DestroyNow(root);
        Scene::FreeDestroyed();
    }

    Ref<SceneObject> Put(Vec3 place) {
        auto object = Scene::New("thing", root);
        object->SetPosition(place);
        return object;
    }
};

struct BareScene {
    // The order of these members matters: the world keeps pointers to the ones before it, and
    // members are destroyed in reverse.
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    btGhostPairCallback ghosts;
    btBoxShape box{{0.5f, 0.5f, 0.5f}}, ground{{Field, 0.5f, Field}};
    btSphereShape sphere{0.5f};
    btCapsuleShape capsule{0.5f, 1};
    std::vector<std::unique_ptr<btCollisionObject>> all;
    std::vector<btCollisionObject*> moving;
    std::vector<std::unique_ptr<btKinematicCharacterController>> movers;

    BareScene() {
        // Ghost objects learn of their overlaps through this callback, so it is set before any
        // object enters the world.
        broadphase.getOverlappingPairCache()->setInternalGhostPairCallback(&ghosts);
        for (int i = 0; i < Blocks; ++i) Put(std::make_unique<btCollisionObject>(), &box, BlockPlace(i), 0);
        Put(std::make_unique<btCollisionObject>(), &ground, {Field / 2, -1.5f, Field / 2}, 0);
        for (int i = 0; i < Units + Volumes; ++i) {
            // The three shapes are different types, so the casts bring them to the base class that
            // the character controller asks for.
            btConvexShape* shape = i < Units ? static_cast<btConvexShape*>(&capsule)
                                   : i % 2   ? &sphere
                                             : static_cast<btConvexShape*>(&box);
            auto object = std::make_unique<btPairCachingGhostObject>();
            if (i < Units)
                movers.push_back(
                    std::make_unique<btKinematicCharacterController>(object.get(), shape, 0.3f, btVector3(0, 1, 0)));
            // The plain pointer is taken before Put receives the ownership; after the move, object
            // is empty.
            moving.push_back(object.get());
            Put(std::move(object), shape, Path(i).At(0),
                i < Units ? btCollisionObject::CF_CHARACTER_OBJECT : btCollisionObject::CF_NO_CONTACT_RESPONSE);
        }
    }

    ~BareScene() {
        // The objects in all are freed before the world, which still points to them, so they have
        // to leave it first.
        for (auto& object : all) world.removeCollisionObject(object.get());
    }

    // Shape and place are set before the object is added, because Bullet computes its bounding box
    // on adding. Flags of 0 mean a still thing and are not written, as that would clear Bullet's
    // default static flag. Moving things get group 1 and mask 3, still ones group 2 and mask 1: a
    // moving one meets both kinds, but for two still ones 2 & 1 is 0.
    void Put(std::unique_ptr<btCollisionObject> object, btCollisionShape* shape, Vec3 place, int flags) {
        object->setCollisionShape(shape);
        Place(*object, place);
        if (flags) object->setCollisionFlags(flags);
        // Still things don't meet each other.
        world.addCollisionObject(object.get(), flags ? 1 : 2, flags ? 3 : 1);
        all.push_back(std::move(object));
    }

    static void Place(btCollisionObject& object, Vec3 place) {
        object.getWorldTransform().setIdentity();
        object.getWorldTransform().setOrigin({place.x, place.y, place.z});
    }
};

void BareStep(benchmark::State& state) {
    BareScene scene;
    int step = 0;
    for (auto _ : state) {
        ++step;
        for (std::size_t i = 0; i < scene.moving.size(); ++i) BareScene::Place(*scene.moving[i], Path(int(i)).At(step));
        // With 0 as the maximum of substeps, Bullet makes one step of exactly 0.05 seconds instead
        // of dividing the time into fixed ones.
        scene.world.stepSimulation(0.05f, 0);
    }
    // Bullet keeps a manifold as soon as two bounding boxes overlap, so only those with a contact
    // point count as touching.
    int touching = 0;
    for (int i = 0; i < scene.dispatcher.getNumManifolds(); ++i)
        touching += scene.dispatcher.getManifoldByIndexInternal(i)->getNumContacts() > 0;
    state.counters["touching"] = touching;
}

BENCHMARK(BareStep);

void Step(benchmark::State& state) { // at most 1.5 times BareStep
    OurScene scene;
    int step = 0;
    for (auto _ : state) {
        // The scene was built at step 0, so the first iteration already moves things.
        ++step;
        for (std::size_t i = 0; i < scene.moving.size(); ++i) scene.moving[i]->SetPosition(Path(int(i)).At(step));
        Physics::Step();
    }
    int calls = 0;
    for (auto& object : scene.moving) calls += object->Get<Listener>()->calls;
    state.counters["calls"] = benchmark::Counter(calls, benchmark::Counter::kAvgIterations);
}

BENCHMARK(Step);

void BareMoves(benchmark::State& state) {
    BareScene scene;
    int step = 0;
    for (auto _ : state) {
        ++step;
        for (std::size_t i = 0; i < scene.movers.size(); ++i) {
            // A controller wants a displacement, not a place, so this is the difference between
            // two steps on the circle, less than 0.6 metres.
            Vec3 way = Path(int(i)).At(step) - Path(int(i)).At(step - 1);
            scene.movers[i]->setWalkDirection({way.x, 0, way.z});
            scene.movers[i]->updateAction(&scene.world, 0.05f);
        }
        // The world isn't stepped here, so the overlaps that the controllers rely on are brought
        // up to date by hand.
        scene.world.performDiscreteCollisionDetection();
    }
}

BENCHMARK(BareMoves);

void Moves(benchmark::State& state) { // 200 character movers, beside Bullet's own in BareMoves
    OurScene scene;
    int step = 0;
    for (auto _ : state) {
        ++step;
        for (std::size_t i = 0; i < scene.movers.size(); ++i) {
            Vec3 way = Path(int(i)).At(step) - Path(int(i)).At(step - 1);
            // The mover gets its way down as part of the displacement, whereas Bullet's controller
            // adds gravity by itself.
            scene.movers[i]->Move({way.x, -0.5f, way.z});
        }
    }
}

BENCHMARK(Moves);

void Rays(benchmark::State& state) { // 360 into a buffer, as one ray bullet casts them
    OurScene scene;
    // One buffer serves all 360 rays, so an iteration allocates none of its own. It holds 30 hits.
    Hit hits[30];
    for (auto _ : state)
        for (int i = 0; i < 360; ++i)
            benchmark::DoNotOptimize(
                Physics::RayAll({Field / 2, 0, Field / 2}, {Sin(float(i)), 0, Cos(float(i))}, 15, hits));
}

BENCHMARK(Rays);

void CastsAfterMoves(benchmark::State& state) { // every bullet moves and looks ahead, amid much scenery
    OurScene scene;
    // The additional blocks lie 20 metres up, out of reach of the casts, which stay near height 0.
    // They only make the scene larger: 50 rows of 60.
    for (int i = 0; i < 3000; ++i) scene.Put({float(i % 60), 20, float(i / 60)})->Add<BoxCollider>();
    for (auto _ : state)
        for (std::size_t i = Units; i < scene.moving.size(); ++i) {
            // Moves and casts alternate, so each cast follows a change to the scene. Moving
            // everything first would let one update serve all 500 casts.
            scene.moving[i]->Move({0.01f, 0, 0});
            benchmark::DoNotOptimize(Physics::Sphere(scene.moving[i]->Position(), 0.2f, Vec3::Forward, 1));
        }
}

BENCHMARK(CastsAfterMoves);
} // namespace
