/*
 * Checks which contact calls colliders get, in what order and in which step. PutBox gives its
 * object a Listener, which writes its calls to the shared list `heard`; Step clears that list,
 * runs one physics step and returns what was written. A contact between two listeners thus shows
 * up as two lines, one from each side. Tests that run App::Step instead read `heard` directly,
 * with Flyer moving the objects.
 */
#include "engine/physics/CharacterMover.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "testing/Log.h"
#include <functional>
#include <gmock/gmock.h>

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

static std::vector<std::string> heard;
// Lets a test act in the midst of the calls. It may capture a test's locals by reference, so it
// must be reset before they go.
static std::function<void(Collider&)> whenBegan;

struct Listener : Component {
    void Note(std::string_view what, Collider& other) {
        heard.push_back(Object()->Name() + " " + std::string(what) + " " + other.Object()->Name());
    }

    void ContactBegan(Collider& other) override {
        Note("began", other);
        if (whenBegan) whenBegan(other);
    }

    void ContactLasts(Collider& other) override { Note("lasts", other); }

    void ContactEnded(Collider& other) override { Note("ended", other); }
    DESCRIBE(Listener, (Component))
};

struct Flyer : Component {
    // One to the right per step; from beyond 5 it jumps back, as from 6 to -3, so it keeps
    // crossing the same stretch.
    void PhysicsStep() override { Object()->Move({Object()->Position().x > 5 ? -9.0f : 1.0f, 0, 0}); }
    DESCRIBE(Flyer, (Component))
};
REGISTER(Listener, Flyer)

template <class T>
static Ref<T> PutBox(std::string_view name, Vec3 position, bool trigger) {
    auto object = Scene::New(name);
    object->SetPosition(position);
    object->Add<Listener>();
    auto collider = object->Add<T>();
    collider->SetTrigger(trigger);
    return collider;
}

static std::vector<std::string> Step() {
    heard.clear();
    Physics::Step();
    return heard;
}

TEST(Contacts, BeginLastAndEnd) {
    auto girl = PutBox<CharacterMover>("girl", {}, false);
    auto item = PutBox<SphereCollider>("item", {5, 0, 0}, true);
    EXPECT_THAT(Step(), IsEmpty());
    girl->Object()->SetPosition({5, 0, 0}); // a teleport counts
    // Moving alone calls nobody; contacts are only found in the step.
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_THAT(Step(), ElementsAre("girl began item", "item began girl"));
    EXPECT_THAT(Step(), ElementsAre("girl lasts item", "item lasts girl"));
    item->Object()->SetPosition({5.1f, 0, 0});
    EXPECT_THAT(Step(), ElementsAre("girl lasts item", "item lasts girl"));
    girl->Object()->SetPosition({});
    EXPECT_THAT(Step(), ElementsAre("girl ended item", "item ended girl"));
    EXPECT_THAT(Step(), IsEmpty());
}

TEST(Contacts, AreFoundInEachStepOfAFrameAfterTheHooks) {
    PutBox<BoxCollider>("wall", {2.5f, 0, 0}, false);
    PutBox<SphereCollider>("bullet", {}, true)->Object()->Add<Flyer>();
    App::Step(0.151);
    // Three steps put the bullet at 1, 2 and 3. The wall spans 2 to 3 and the bullet's radius is
    // 0.5, so they meet at 2 and still touch at 3. Were contacts found before the hooks, the last
    // position seen would be 2, and `lasts` would be missing.
    EXPECT_THAT(heard, ElementsAre("wall began bullet", "bullet began wall", "wall lasts bullet", "bullet lasts wall"));
}

TEST(Contacts, WhoMeetsWhom) {
    struct {
        std::string_view name;
        bool firstTrigger, secondTrigger, moves, sameObject;
        std::size_t calls;
    } cases[] = {{"two solids", false, false, true, false, 0},
                 {"scenery", true, false, false, false, 0},
                 {"a trigger that moves", true, false, true, false, 2},
                 {"two triggers", true, true, true, false, 2}};

    float place = 0;
    for (auto& one : cases) {
        SCOPED_TRACE(one.name);
        // Ten apart, as the earlier `b` boxes stay in the scene.
        auto a = PutBox<BoxCollider>("a", {place += 10, 0, 0}, one.firstTrigger);
        PutBox<BoxCollider>("b", {place, 0, 0}, one.secondTrigger);
        if (one.moves) a->Object()->Move({0.1f, 0, 0});
        EXPECT_EQ(Step().size(), one.calls);
        Scene::DestroyNow(a->Object());
    }
}

TEST(Contacts, EndSilentlyWhenOneSideIsGone) {
    auto girl = PutBox<CharacterMover>("girl", {}, false);
    auto item = PutBox<SphereCollider>("item", {}, true);
    Step();
    item->SetEnabled(false);
    EXPECT_THAT(Step(), IsEmpty());
    item->SetEnabled(true); // appears over a standing unit
    EXPECT_THAT(Step(), ElementsAre("girl began item", "item began girl"));
    // Off and on again between two steps makes a new contact, not a lasting one.
    item->Object()->SetActive(false);
    item->Object()->SetActive(true);
    EXPECT_THAT(Step(), ElementsAre("girl began item", "item began girl"));
    Scene::DestroyNow(item->Object());
    EXPECT_THAT(Step(), IsEmpty());
}

TEST(Contacts, HandlersMayDestroyAnything) {
    Testing::ExpectError("a fault");
    auto girl = PutBox<CharacterMover>("girl", {}, false);
    auto first = PutBox<SphereCollider>("first", {}, true), second = PutBox<SphereCollider>("second", {}, true);
    whenBegan = [&](Collider& other) {
        if (other.Object()->Name() == "first") Scene::DestroyNow(girl->Object());
    };
    // The girl is destroyed within her own call, so neither the call to `first` nor her contact
    // with `second` follows.
    EXPECT_THAT(Step(), ElementsAre("girl began first"));
    whenBegan = [](Collider&) { throw std::runtime_error("a fault"); };
    PutBox<CharacterMover>("boss", {}, false);
    // Two contacts with two sides each: a handler that throws, after its line is written, doesn't
    // keep the others from being called.
    EXPECT_EQ(Step().size(), 4u);
    whenBegan = nullptr;
}

TEST(Contacts, OfCollidersThatIgnoreEachOther) {
    auto girl = PutBox<CharacterMover>("girl", {}, false);
    auto item = PutBox<SphereCollider>("item", {}, true);
    Physics::Ignore(girl, girl);
    Physics::Ignore(girl, item);
    Physics::Ignore(item, girl);
    EXPECT_THAT(Step(), IsEmpty());
    girl->SetEnabled(false);
    girl->SetEnabled(true);
    EXPECT_THAT(Step(), IsEmpty());
    EXPECT_TRUE(Physics::Ray({-5, 0, 0}, {1, 0, 0}));
    // One call lifts what two calls set, and the order of the pair doesn't matter.
    Physics::Ignore(item, girl, false);
    EXPECT_EQ(Step().size(), 2u);
    item->Object()->SetLayer(9);
    Physics::IgnoreLayers(0, 9);
    // A contact that ends because of the layers is told to both sides, unlike one whose collider
    // is gone.
    EXPECT_THAT(Step(), ElementsAre("item ended girl", "girl ended item"));
    Physics::IgnoreLayers(9, 0, false);
    EXPECT_EQ(Step().size(), 2u);
}

// Many bullets that cross each other, each time at other addresses.
TEST(Contacts, ComeInTheSameOrderInEveryRun) {
    auto run = [](std::size_t waste) {
        std::vector<std::unique_ptr<char[]>> between;
        auto root = Scene::New("root");
        for (int i = 0; i < 60; ++i) {
            float side = i % 2 ? 1.0f : -1.0f;
            auto bullet = PutBox<SphereCollider>(std::to_string(i), {side * float(i % 7), 0, 0.1f * float(i)}, true);
            bullet->Object()->SetParent(root);
            bullet->Object()->Add<Flyer>();
            // Blocks of 200 to 328 bytes, nine after each bullet in the second run, are kept so
            // that later objects land at other addresses.
            for (std::size_t k = 0; k < waste; ++k) between.push_back(std::make_unique<char[]>(200 + 16 * (k % 30)));
        }
        heard.clear();
        App::Step(0.5);
        Scene::DestroyNow(root);
        return heard;
    };
    auto first = run(0);
    // Guards against two runs that agree only because little was heard.
    EXPECT_GT(first.size(), 100u);
    EXPECT_TRUE(first == run(9));
}

TEST(Contacts, OfFlatColliders) {
    // The difference in depth must not keep the two apart.
    auto area = PutBox<FlatCollider>("area", {0, 0, 5}, true),
         button = PutBox<FlatCollider>("button", {9, 0, 0}, false);
    EXPECT_THAT(Step(), IsEmpty());
    button->Object()->SetPosition({0.5f, 0, 0});
    EXPECT_THAT(Step(), ElementsAre("area began button", "button began area"));
}
