/*
 * Checks scenes and routines by what their hooks and coroutines leave behind in one shared list of
 * strings. Components and routines append a line as they run; a test then changes the scene,
 * advances it with App::Step where time or frames matter, and compares the exact lines in their
 * order. Taking the list also empties it, so a test that has set up its objects takes it once and
 * drops the result before the part it wants to look at. Other tests read references, poses and
 * routine states directly.
 */
#include "engine/Error.h"
#include "engine/reflect/Register.h"
#include "engine/routine/Routine.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
std::vector<std::string> heard;

// The exchange leaves an empty list behind, so each comparison sees only what was added since the
// call before.
std::vector<std::string> Heard() { return std::exchange(heard, {}); }

using Names = std::vector<std::string>;

// Tells its hooks, and does what a test asks in one of them.
struct Teller : Component {
    std::string name;
    Ref<SceneObject> other;
    std::vector<Ref<Component>> friends;
    // Gets the hook's name; empty in tests that only listen. A test may destroy, move or switch
    // objects in it, or throw.
    std::function<void(Teller&, std::string_view)> act;

    void Tell(std::string_view hook) {
        // The line is added before act runs, so hooks that act sets off are listed after the one
        // that caused them, and a throwing act loses nothing.
        heard.push_back(name + " " + std::string(hook));
        if (act) act(*this, hook);
    }

    void Created() override { Tell("created"); }

    void Enabled() override { Tell("enabled"); }

    void Started() override { Tell("started"); }

    void Frame() override { Tell("frame"); }

    void Disabled() override { Tell("disabled"); }

    void Destroyed() override { Tell("destroyed"); }

    void Poke(int n) { heard.push_back(name + " poked " + std::to_string(n)); }

    void Ring() { heard.push_back(name + " rings"); }
    // The fields are listed for copying, Poke and Ring so that Send and CallLater find them by
    // name. act isn't listed.
    DESCRIBE(Teller, (Component), name, other, friends, Poke, Ring)
};
REGISTER(Teller)

Ref<Teller> Add(std::string_view name, Ref<SceneObject> parent = {}) {
    Ref<SceneObject> object = Scene::New(name, parent);
    Assembly quiet; // the name is set before the first hook
    Ref<Teller> teller;
    quiet.Finish();
    // Created has to wait until the object is active: the component gets its name only after it is
    // attached, and the expected lines, such as "girl created", begin with that name.
    object->SetActive(false);
    teller = object->Add<Teller>();
    teller->name = name;
    object->SetActive(true);
    return teller;
}

TEST(Scene, HooksRunInOrder) {
    auto girl = Add("girl");
    EXPECT_EQ(Heard(), (Names{"girl created", "girl enabled"}));
    App::Step(0.02);
    // Started doesn't come with enabled but in the first step, right before the first frame.
    EXPECT_EQ(Heard(), (Names{"girl started", "girl frame"}));
    girl->Object()->SetActive(false);
    girl->Object()->SetActive(true);
    // Switching off and on repeats neither created nor started, and both hooks run inside the
    // calls, without a step.
    EXPECT_EQ(Heard(), (Names{"girl disabled", "girl enabled"}));
    Scene::Destroy(girl);
    // Destroying twice must not run the hooks twice; the list below has each of them once.
    Scene::Destroy(girl);
    // A marked component can still be reached through a reference until the step ends it, although
    // searches already pass it over.
    EXPECT_TRUE(girl);
    EXPECT_FALSE(girl->Object()->Get<Teller>()) << "searches no longer find it";
    App::Step(0.02);
    // There is no "girl frame": what is marked gets no more frames, not even in the step that
    // removes it.
    EXPECT_EQ(Heard(), (Names{"girl disabled", "girl destroyed"}));
    EXPECT_FALSE(girl);
}

TEST(Scene, AHookMayDestroyWhatIsWalked) {
    Testing::ExpectError("logged");
    auto parent = Add("parent");
    auto first = Add("first", parent->Object()), second = Add("second", parent->Object());
    Add("far");
    Heard();
    first->act = [&](Teller& self, std::string_view hook) {
        if (hook != "frame") return;
        Scene::DestroyNow(parent->Object()); // itself, its sister and its parent
        // Writes to a component that is already destroyed. This needs its memory to stay until the
        // running hook has returned.
        self.name = "still here";            // the memory goes later
        throw std::runtime_error("logged");
    };
    App::Step(0.02);
    auto all = Heard();
    // The second sister was due later in the same pass, so the walk has to notice that she is
    // gone. She still gets her destroyed hook, once.
    EXPECT_EQ(std::ranges::count(all, "second frame"), 0);
    EXPECT_EQ(std::ranges::count(all, "second destroyed"), 1);
    EXPECT_EQ(std::ranges::count(all, "far frame"), 1) << "the pass goes on after an error";
    EXPECT_FALSE(first || second || parent);
    // A reference to something destroyed tests as false and throws when it is used, instead of
    // reaching freed memory.
    EXPECT_THROW(second->Ring(), MissingReference);
}

TEST(Scene, DestroysItselfWhileCreated) {
    auto object = Scene::New("box");

    struct Hasty : Component {
        void Created() override { Scene::DestroyNow(this); }

        void Enabled() override { heard.push_back("never"); }
    };

    // Add hands back an empty reference when the component ends itself in Created, so callers
    // can't count on getting one. Enabled is then skipped.
    EXPECT_FALSE(object->Add<Hasty>());
    EXPECT_EQ(Heard(), Names{});
}

TEST(Scene, CopiesPointIntoTheCopy) {
    auto root = Add("root"), leaf = Add("leaf", root->Object()), outside = Add("outside");
    root->other = leaf->Object();
    // One friend lies inside the copied tree and one outside, to show both ways a reference is
    // treated.
    root->friends = {leaf, outside};
    Heard();
    auto copy = Scene::Copy(root, {.position = Vec3{1, 2, 3}});
    // Every created hook of the copied tree runs before the first enabled one. The lines begin
    // with the tellers' names, so the fields are filled in before any hook.
    EXPECT_EQ(Heard(), (Names{"root created", "leaf created", "root enabled", "leaf enabled"}));
    EXPECT_EQ(copy->Object()->Name(), "root(Clone)");
    // The source's reference to its own leaf becomes one to the copy's leaf, while the outside
    // friend below stays the same component.
    EXPECT_EQ(copy->other, copy->Object()->Child("leaf"));
    EXPECT_EQ(copy->friends[0]->Object(), copy->other);
    EXPECT_EQ(copy->friends[1], Ref<Component>(outside));
    EXPECT_EQ(copy->Object()->Position(), (Vec3{1, 2, 3}));
    EXPECT_THROW(Scene::Copy(Ref<SceneObject>()), MissingReference);
}

struct Wave {
    int monsters = 0;
    Ref<SceneObject> door;
    // Weak, so a wave doesn't keep the one before it alive.
    std::weak_ptr<Wave> before;
    DESCRIBE(Wave, (), monsters, door, before)
};
REGISTER(Wave)

struct Spawner : Component {
    std::vector<std::shared_ptr<Wave>> waves;
    // Each spawner makes its own record when constructed, but others stays empty until it is set.
    // The copy test below relies on this difference.
    std::shared_ptr<Wave> own = std::make_shared<Wave>(), others;
    Event<void()> spawned;
    DESCRIBE(Spawner, (Component), waves, own, others, spawned)
};
REGISTER(Spawner)

TEST(Scene, CopiesHaveRecordsOfTheirOwn) {
    Assembly whole(true);
    auto source = Scene::New("spawner");
    auto spawner = source->Add<Spawner>();
    whole.Finish();
    spawner->waves = {std::make_shared<Wave>(), std::make_shared<Wave>()};
    spawner->waves[0]->door = source;
    spawner->waves[1]->before = spawner->waves[0];
    auto live = Scene::Copy(spawner);
    EXPECT_NE(live->waves[0], spawner->waves[0]);
    EXPECT_EQ(live->waves[0]->door, live->Object());
    // Links between records are carried over as well: the new second wave points to the new first
    // one, not to the source's.
    EXPECT_EQ(live->waves[1]->before.lock(), live->waves[0]);

    live->others = std::make_shared<Wave>();
    live->own->monsters = 5;
    live->spawned.Add([] { heard.push_back("once"); });
    // The source is the parent of its own copy. The child count of 0 below shows that the copy
    // doesn't take itself in.
    auto second = Scene::Copy(live, {.parent = live->Object()}); // below its own source
    EXPECT_EQ(second->others, live->others) << "a live object's friends are its copy's, too";
    EXPECT_NE(second->own, live->own) << "… but not what each one makes for itself";
    // The copy keeps the record that its constructor made and takes over only the content, here 5
    // instead of 0.
    EXPECT_EQ(second->own->monsters, 5);
    // Listeners aren't copied; otherwise one added to the source would be called for each copy,
    // too.
    EXPECT_FALSE(second->spawned.Any());
    EXPECT_EQ(second->Object()->ChildCount(), 0);
}

struct Guard : Component, Wave { // whose second base is a plain record
    DESCRIBE(Guard, (Component, Wave))
};
REGISTER(Guard)

TEST(Scene, CopiesHaveAlsoWhatAPlainBaseDescribes) {
    const auto guard = Scene::New("guard")->Add<Guard>();
    // Set by name, which finds the field only through the Wave base that Guard lists in its
    // description.
    SetMember(*guard, "monsters", 3);
    EXPECT_EQ(Scene::Copy(guard)->monsters, 3);
}

TEST(Scene, TakesBackWhatCannotBeMade) {
    struct Broken : Component {
        Broken() { throw std::runtime_error("no such table"); }
    };

    // The exception leaves the block before whole is finished, so the assembly has to take back
    // "half", which was complete by then.
    EXPECT_THROW(
        {
            Assembly whole;
            auto half = Add("half");
            half->Object()->Add<Broken>();
        },
        std::runtime_error);
    EXPECT_FALSE(Scene::Find("half"));
    EXPECT_FALSE(Assembly::Running());
    // Not even "half created" is heard, because hooks wait while an assembly is open.
    EXPECT_EQ(Heard(), Names{});
}

TEST(Scene, WhatIsMovedAwayInTimeLivesOn) {
    auto girl = Add("girl"), trail = Add("trail", girl->Object()), hat = Add("hat", girl->Object());
    Heard();
    girl->act = [&](Teller&, std::string_view hook) {
        // Runs while the parent is being destroyed, before the walk reaches the trail, which
        // becomes a root and so escapes.
        if (hook == "disabled") trail->Object()->SetParent({});
    };
    Scene::Destroy(hat);
    Scene::DestroyNow(girl->Object());
    // The hat was marked before, yet gets each hook once, in tree order with the girl. The trail
    // is missing because it wasn't even disabled.
    EXPECT_EQ(Heard(), (Names{"girl disabled", "hat disabled", "girl destroyed", "hat destroyed"}));
    App::Step(0.02);
    EXPECT_EQ(Heard(), (Names{"trail started", "trail frame"}));
}

TEST(Scene, EndsWhatAlwaysComesBack) {
    Testing::ExpectError("Phoenix");

    struct Phoenix : Component {
        void Destroyed() override {
            // Each end makes two new ones, on the dying object and on a fresh one, so clearing the
            // scene until nothing is left would never finish without a limit.
            Object()->Add<Phoenix>();
            Scene::New("ashes")->Add<Phoenix>();
        }
    };

    Scene::New("nest")->Add<Phoenix>();
    App::End();
    EXPECT_TRUE(Scene::AllLive<SceneObject>().empty());
}

TEST(Scene, OffAndOnWithinAHookRestartsAll) {
    auto parent = Add("parent"), child = Add("child", parent->Object());
    Heard();
    parent->act = [&](Teller& self, std::string_view hook) {
        // Switches on again in the middle of switching off, when the child hasn't been told yet.
        if (hook == "disabled") self.Object()->SetActive(true);
    };
    parent->Object()->SetActive(false);
    // The inner call doesn't overtake the outer one: the child still hears disabled before anyone
    // hears enabled, so hooks stay in pairs.
    EXPECT_EQ(Heard(), (Names{"parent disabled", "child disabled", "parent enabled", "child enabled"}));
}

TEST(Scene, PosesFollowTheTree) {
    auto parent = Scene::New("parent"), child = Scene::New("child", parent);
    parent->SetPosition({10, 0, 0});
    parent->SetAngles({0, 90, 0});
    // The parent's turn of 90 degrees about y takes (0, 0, 2) to (2, 0, 0); with its position (10,
    // 0, 0) that makes (12, 0, 0).
    child->SetLocalPosition({0, 0, 2});
    EXPECT_TRUE(Near(child->Position(), Vec3{12, 0, 0}));
    child->SetParent({}, Keep::World);
    EXPECT_TRUE(Near(child->Position(), Vec3{12, 0, 0}));
    EXPECT_EQ(child->Angles().y, 90);
    parent->SetLocalScale({0, 1, 1});
    // The point is (-5, 1, 0) from the parent, and the turn puts the -5 on local z. That leaves
    // about 0 for x, which a plain division by the scale 0 would spoil.
    EXPECT_EQ(parent->ToLocal({5, 1, 0}).x, 0) << "never not-a-number";
    auto stamp = child->PoseStamp();
    child->SetPosition({});
    EXPECT_NE(child->PoseStamp(), stamp);
    // An object below itself would close a loop in the tree.
    EXPECT_THROW(parent->SetParent(parent), Error);
}

TEST(Scene, FindsByPathTagAndClass) {
    auto panel = Scene::New("Panel"), bar = Scene::New("Bar", panel), hidden = Scene::New("Hidden", panel);
    bar->SetTag("Health");
    hidden->SetActive(false);
    auto teller = hidden->Add<Teller>();
    EXPECT_EQ(Scene::Find("Panel/Bar"), bar);
    // A path without a leading slash may begin at any depth; with one, as in the next line, it
    // must begin at a root.
    EXPECT_EQ(Scene::Find("Bar"), bar);
    EXPECT_FALSE(Scene::Find("/Bar"));
    Scene::New("Hidden", panel)->SetName("Twin");
    auto second = Scene::New("Bar", Scene::New("Panel"));
    bar->SetActive(false);
    // The path fits two objects. With the first switched off, the search must not stop at the
    // first "Panel" but go on to the next.
    EXPECT_EQ(Scene::Find("Panel/Bar"), second) << "the first that is active";
    bar->SetActive(true);
    EXPECT_FALSE(Scene::Find("Panel/Hidden"));
    EXPECT_EQ(Scene::Find("Panel/Hidden", Include::Inactive), hidden);
    EXPECT_EQ(Scene::FindTagged("Health"), bar);
    EXPECT_FALSE(panel->Below<Teller>());
    EXPECT_EQ(panel->Below<Teller>(Include::Inactive), teller);
    // The class exists but is no component, which gives an empty reference and not an error.
    EXPECT_EQ(panel->Get("SceneObject"), Ref<Component>());
    EXPECT_EQ(Scene::ById(bar.Id()), Ref<Object>(bar));
}

TEST(Scene, LoadingReplacesAllButTheSurvivors) {
    Testing::ExpectError("Nowhere");
    Scene::AddSource([](std::string_view name) -> std::optional<Scene::Plan> {
        // An empty result means that this source doesn't know the name. The 3 is what the scene's
        // Index gives after loading.
        if (name != "Level") return {};
        return Scene::Plan{[] { Add("new"); }, 3};
    });
    auto old = Add("old");
    old->act = [](Teller&, std::string_view hook) {
        // Made while the old scene is being taken down, so it must go as well before the new one
        // is built.
        if (hook == "destroyed") Add("late"); // ends with its scene
    };
    auto kept = Add("kept", old->Object());
    Scene::Survive(kept->Object());
    Heard();
    // An unknown name fails before anything is removed, so the old scene is still there.
    EXPECT_FALSE(Scene::LoadNow("Nowhere"));
    EXPECT_TRUE(old);
    auto load = Scene::Load("Level");
    App::Step(0.02);
    ASSERT_TRUE(load->Done());
    auto all = Heard();
    // Only the first seven lines are fixed: the old scene ends completely before the new one
    // begins. The same step may add more hooks after them.
    EXPECT_EQ((Names{all.begin(), all.begin() + 7}),
              (Names{"old disabled", "old destroyed", "late created", "late enabled", "late disabled", "late destroyed",
                     "new created"}));
    EXPECT_TRUE(kept && !old);
    EXPECT_EQ(Scene::Active()->Index(), 3);
}

Routine Walk(Component& host) {
    heard.push_back("begin");
    co_await NextFrame();
    heard.push_back("second frame");
    co_await Seconds(0.1f);
    heard.push_back("later");
    // The awaited routine gets the host as a parameter, and its exception comes out of this
    // co_await, so the last line of Walk isn't reached.
    co_await [](Component& h) -> Routine {
        co_await NextFrame();
        heard.push_back("inner");
        throw std::runtime_error("from " + h.Object()->Name());
    }(host);
    heard.push_back("never");
}

TEST(Routine, WaitsAndPassesErrorsOn) {
    Testing::ExpectError("from girl");
    auto girl = Scene::New("girl")->Add<Component>();
    auto run = girl->Start(Walk(*girl));
    EXPECT_EQ(Heard(), Names{"begin"});
    App::Step(0.03);
    EXPECT_EQ(Heard(), Names{"second frame"});
    // Three steps make 0.09 seconds, short of the 0.1 waited for; the fourth makes 0.12 and lets
    // the routine go on.
    Testing::StepFrames(3, 0.03);
    EXPECT_EQ(Heard(), Names{});
    App::Step(0.03);
    EXPECT_EQ(Heard(), Names{"later"});
    App::Step(0.03);
    EXPECT_EQ(Heard(), Names{"inner"});
    EXPECT_EQ(run.State(), RoutineState::Failed);
}

TEST(Routine, EndsWithItsHostAndTellsWhoWaits) {
    auto girl = Scene::New("girl")->Add<Component>();

    struct Released {
        // Tells when the routine's parameters are freed, as the routine holds the only pointer.
        ~Released() { heard.push_back("released"); }
    };

    auto endless = [](std::shared_ptr<Released> held) -> Routine {
        while (true) co_await NextFrame();
    };
    auto run = girl->Start(endless(std::make_shared<Released>()));
    // Started without a host, so switching the girl off doesn't end the waiting routine, too. The
    // handle is a parameter because captures would go with the temporary lambda, while parameters
    // live in the coroutine.
    Start([](RoutineHandle other) -> Routine {
        if (co_await other == RoutineState::Stopped) heard.push_back("told");
    }(run));
    App::Step(0.02);
    girl->Object()->SetActive(false);
    // No step lies between, so both happen inside SetActive: first the routine's memory is freed,
    // then the waiting one hears of it.
    EXPECT_EQ(Heard(), (Names{"released", "told"}));
    EXPECT_FALSE(girl->Start(endless(nullptr)).IsRunning()) << "nothing starts on an inactive object";
    girl->Object()->SetActive(true);

    auto suicidal = [](Ref<SceneObject> self) -> Routine {
        co_await NextFrame();
        // Ends the host from within its own routine, which can't be cut off while it runs. It goes
        // on to the next co_await and isn't resumed there.
        Scene::DestroyNow(self);
        heard.push_back("runs on");
        co_await NextFrame();
        heard.push_back("never");
    };
    girl->Start(suicidal(girl->Object()));
    Testing::StepFrames(3, 0.02);
    EXPECT_EQ(Heard(), Names{"runs on"});
}

struct Screen : Component {
    std::string title = "The End of a Long Story"; // too long to lie in the object itself

    Routine Close() {
        // The coroutine holds only a pointer to the component, so reading title three frames later
        // needs the component's memory to outlast its destruction. Calling SetActive on the object
        // then throws, which makes the routine fail.
        Scene::DestroyNow(Object());
        co_await Frames(3);
        heard.push_back(title);
        Object()->SetActive(false);
    }
};

TEST(Routine, OutlivesItsObjectOnAnotherHost) {
    Testing::ExpectError("was used after it was destroyed");
    auto host = Scene::New("host")->Add<Component>();
    // The routine belongs to the host and not to the screen; otherwise destroying the screen would
    // stop it at its first wait.
    auto run = host->Start(Scene::New("screen")->Add<Screen>()->Close());
    Testing::StepFrames(4, 0.02);
    EXPECT_EQ(Heard(), Names{"The End of a Long Story"});
    EXPECT_EQ(run.State(), RoutineState::Failed) << "the object is gone, though";

    auto careful = []() -> Routine {
        try {
            // The first ask gives false, the second throws. The error must come out of the
            // co_await, where the routine can catch it.
            co_await Until([asked = 0]() mutable { return asked++ ? throw std::runtime_error("no answer") : false; });
        } catch (const std::runtime_error& error) {
            heard.emplace_back(error.what());
        }
    };
    Start(careful());
    App::Step(0.02);
    EXPECT_EQ(Heard(), Names{"no answer"});
}

TEST(Routine, DelayedCallsAndMessages) {
    auto girl = Add("girl");
    Heard();
    girl->Object()->SetActive(false);
    Heard();
    girl->CallLater("Ring", 0.05f);
    girl->CallLater("Ring", 0.01f, 0.01f);
    EXPECT_THROW(girl->CallLater("Poke", 1), Error) << "it takes an argument";
    App::Step(0.02);
    // A step of 0.02 reaches the call due at 0.01 but not the one due at 0.05.
    EXPECT_EQ(Heard(), Names{"girl rings"}) << "also while inactive";
    girl->CancelCalls("Ring");
    EXPECT_FALSE(girl->IsCallPending("Ring"));
    girl->Object()->Send("Poke", 5);
    // Ring takes no argument; the extra 5 is dropped and the call still made. A name that no
    // component declares, as in the next line, does nothing.
    girl->Object()->Send("Ring", 5);
    girl->Object()->Send("Unknown");
    EXPECT_EQ(Heard(), (Names{"girl poked 5", "girl rings"}));
}
} // namespace
