// Hooks, routines and messages that create, move, switch and destroy whatever they meet, in the middle of every walk.
#include "engine/reflect/Register.h"
#include "engine/routine/Routine.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "testing/Log.h"
#include <gtest/gtest.h>
#include <random>

using namespace Engine;

namespace {
struct Imp : Component {
    // What has happened to this imp so far; the hooks check these before they change them.
    // DESCRIBE leaves them out, so Scene::Copy doesn't carry them over and a copy starts with all
    // of them false.
    bool created = false, enabled = false, started = false, ended = false;
    Ref<Imp> friendly;
    std::shared_ptr<int> mine = std::make_shared<int>(7);

    void Created() override;
    void Enabled() override;
    void Started() override;

    void PhysicsStep() override { Run(); }

    void Frame() override { Run(); }

    void LateFrame() override { Run(); }

    void Disabled() override;
    void Destroyed() override;
    void Poke();
    Routine Wander(int steps);
    void Run();
    DESCRIBE(Imp, (Component), friendly, Poke)
};
REGISTER(Imp)

std::mt19937 dice;
// depth counts the deeds nested at the moment, living the imps between Created and Destroyed, made
// those created over all seeds. An imp whose object was never active counts in neither of the last
// two.
int depth, living, made;
std::vector<Ref<Imp>> imps;
std::vector<RoutineHandle> runs;

int Roll(int sides) { return static_cast<int>(dice() % static_cast<unsigned>(sides)); }

Ref<Imp> Any() {
    std::erase_if(imps, [](auto& imp) { return !imp; });
    return imps.empty() ? nullptr : imps[static_cast<std::size_t>(Roll(int(imps.size())))];
}

void Act(const Ref<Imp>& imp) {
    const Ref<SceneObject> object = imp->Object();
    switch (Roll(24)) {
    case 0:
        return Scene::DestroyNow(object);
    case 1:
        return Scene::DestroyNow(imp);
    case 2:
        return Scene::Destroy(object);
    case 3:
        return Scene::Destroy(imp);
    case 4:
        return Scene::Destroy(object, 0.1f);
    case 5:
        return object->SetActive(!object->IsSwitchedOn());
    case 6:
        object->SetActive(false);
        return object->SetActive(true);
    case 7:
        return imp->SetEnabled(!imp->IsEnabled());
    case 8:
        return object->SetParent({}, Keep::Local);
    case 9:
    case 10:
        // other may be imp itself or sit below object, so this also asks for a parent that would
        // close a circle.
        if (auto other = Any()) object->SetParent(other->Object(), Keep::Local);
        return;
    case 11:
    case 12:
        if (living < 150) Scene::New("imp", Roll(2) ? object : nullptr)->Add<Imp>();
        return;
    case 13:
        if (living < 150) object->Add<Imp>();
        return;
    case 14:
        if (living < 150) Scene::Copy(imp, {.parent = Roll(2) ? object : nullptr});
        return;
    case 15:
    case 16:
        // The body uses imp's members while the run belongs to other, so either may be destroyed
        // before it is over.
        if (auto other = Any()) runs.push_back(other->Start(imp->Wander(Roll(6))));
        return;
    case 17:
        if (!runs.empty()) runs[static_cast<std::size_t>(Roll(int(runs.size())))].Stop();
        return;
    case 18:
        return imp->CallLater("Poke", 0.03f, Roll(2) ? 0.05f : 0);
    case 19:
        return object->SendBelow("Poke");
    case 20:
        return object->StopEverything();
    case 21:
        // Passes through Chance and out of the hook that called it. The hooks update flags and
        // counts ahead of Chance, so these stay right.
        throw std::runtime_error("a fault of the game's");
    case 22:
        return Roll(4) ? void() : Scene::Survive(object);
    case 23:
        if (!Roll(30)) Scene::LoadNow("Next");
        return;
    }
}

void Chance() {
    // One call in four acts, and only at a depth of 0 to 3, so at most four deeds nest; otherwise
    // hooks that set off hooks could go on without end.
    if (depth > 3 || Roll(4)) return;

    struct Deeper {
        Deeper() { ++depth; }

        ~Deeper() { --depth; }
    } deeper;

    if (auto imp = Any()) Act(imp);
}

void Imp::Created() {
    EXPECT_FALSE(created || ended);
    created = true;
    ++living;
    ++made;
    imps.push_back(this);
    Chance();
}

void Imp::Enabled() {
    EXPECT_TRUE(created && !enabled && !ended && IsActive());
    enabled = true;
    Chance();
}

void Imp::Started() {
    EXPECT_TRUE(enabled && !started);
    started = true;
    Chance();
}

void Imp::Run() {
    // The strictest check: once a deed has disabled, switched off or marked an imp, even in the
    // middle of a pass, no list may call it while that lasts.
    EXPECT_TRUE(started && enabled && !ended && IsActive() && !IsPendingDestroy());
    Chance();
}

void Imp::Disabled() {
    EXPECT_TRUE(enabled && !ended);
    enabled = false;
    Chance();
}

void Imp::Destroyed() {
    EXPECT_TRUE(created && !enabled && !ended);
    ended = true;
    --living;
    Chance();
}

void Imp::Poke() { Chance(); }

Routine Imp::Wander(int steps) {
    struct Leaves {
        // Runs at the end, after a throw and when the routine is dropped at a wait. Destructors
        // are noexcept, so a throw from Chance that got past the Guard would end the program.
        ~Leaves() { Log::Guard("leaving", &Chance); }
    } leaves;

    for (int i = 0; i < steps; ++i) {
        EXPECT_EQ(*mine, 7) << "the memory stays while its routine runs";
        Chance();
        switch (Roll(7)) {
        case 0:
            co_await NextFrame();
            break;
        case 1:
            co_await Frames(Roll(3));
            break;
        case 2:
            co_await Seconds(0.05f);
            break;
        case 3:
            co_await EndOfFrame();
            break;
        case 4:
            co_await Wander(Roll(3));
            break;
        case 5:
            co_await Until([] {
                Chance();
                return !Roll(3);
            });
            break;
        case 6:
            co_await RoutineHandle(runs.empty() ? RoutineHandle() : runs[std::size_t(Roll(int(runs.size())))]);
            break;
        }
    }
}

TEST(Chaos, LeavesEveryHookInItsOrder) {
    Testing::AllowError(""); // the imps throw and misuse the engine on purpose
    Scene::AddSource([](std::string_view) -> std::optional<Scene::Plan> {
        return Scene::Plan{[] {
            for (int i = 0; i < 20; ++i) Scene::New("imp")->Add<Imp>();
        }};
    });
    int seeds = 20;
    // Text that isn't a number gives 0 seeds, and then the check of made below fails.
    if (const char* wanted = std::getenv("CHAOS_SEEDS")) seeds = std::atoi(wanted);
    for (int seed = 0; seed < seeds && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        dice.seed(static_cast<unsigned>(seed));
        Scene::LoadNow("First");
        for (int frame = 0; frame < 60; ++frame) {
            if (living < 5) Scene::New("imp")->Add<Imp>();
            App::Step(0.03);
        }
        App::End();
        runs.clear();
        // Each Created was matched by a Destroyed, also for objects that Survive was called on.
        EXPECT_EQ(living, 0);
    }
    // Shows that enough went on: 20 seeds with 20 first imps make only 400, so the rest must come
    // from deeds, loads and refills.
    EXPECT_GT(made, 1000);
}
} // namespace
