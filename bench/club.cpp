// Turning the club's ball with all its 1,353 cells and 100 labels: by a finger, and by hand with ClubWorld disabled. A
// drag may take half as long again, and allocates nothing.
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "features/world/club/ClubWorld.h"
#include "testing/Memory.h"
#include <benchmark/benchmark.h>

using namespace Engine;
using namespace Game;

namespace {
constexpr int Cells = 1353;
constexpr int Labels = 100;
constexpr double FrameSeconds = 1.0 / 60;

Ref<ClubWorld> NewWorld() {
    const auto eye = Scene::New("Camera");
    eye->SetTag("MainCamera");
    eye->Add<Camera>();
    eye->SetPosition({0, 76, -24});
    eye->SetAngles({42, 0, 0});

    const auto object = Scene::New("Club");
    // The object stays inactive while the component gets its ball and settings, and is switched on
    // only when they are complete.
    object->SetActive(false);
    const Ref<ClubWorld> world = object->Add<ClubWorld>();
    world->selectEffPath.clear();
    world->startMoveTime = 0.1f;
    world->ball = Scene::New("ball", object);
    world->infoScaleCurve = Curve::Straight();
    object->SetActive(true);
    world->OnEnter([] {});
    for (int i = 0; i < 60; ++i) App::Step(FrameSeconds);

    const auto canvas = Scene::New("Canvas");
    canvas->Add<UiRect>();
    canvas->Add<Canvas>();
    const auto labels = Scene::New("Labels", canvas);
    labels->Add<UiRect>();
    for (int id = 1; id <= Cells; ++id) {
        const auto pivot = Scene::New("pivot", world->ball);
        // Remainder and quotient by 37 both run from 0 to 36, so the tilts run from -18 to 18
        // degrees, and no two cells share a pair. Cell 100 has remainder 26 and quotient 2, which
        // gives 8 and -16.
        pivot->SetLocalAngles({static_cast<float>(id % 37) - 18, 0, static_cast<float>(id / 37) - 18});
        const auto cell = Scene::New("cell", pivot);
        const auto box = cell->Add<BoxCollider>();
        // The box sits 53.6 above its pivot, so tilting the pivot carries it along a sphere of
        // that radius around the ball's centre.
        box->SetCenter({0, 53.6f, 0});
        box->SetSize({0.9f, 0.5f, 0.9f});
        cell->Add<MeshRenderer>();
        world->GridParents[id] = std::make_shared<ClubGridInfo>(ClubGridInfo{pivot, cell, cell->Add<ClubGrid>()});
        // Only cells 1 to 100 get a label, named after the cell's id. The labels have to exist
        // before InitInfo receives their parent.
        if (id <= Labels) Scene::New(std::to_string(id), labels)->Add<UiRect>();
    }
    world->InitInfo(labels);
    return world;
}

void Turn(benchmark::State& state, bool byFinger) {
    // Both variants turn the same world, which is built on the first call. Each call therefore
    // sets the enabled state anew, as the call before may have left the other one.
    static const Ref<ClubWorld> world = NewWorld();
    world->SetEnabled(byFinger);
    InputFeed::Press(0, {300, 300});
    int frame = 0;
    const auto step = [&] {
        // Odd frames put the finger at 340 and even ones at 300, so it moves 40 in every frame and
        // never wanders off. By hand the same shift becomes an angle of 0.4 or 0 degrees.
        const float shift = ++frame % 2 == 0 ? 0 : 40;
        InputFeed::Move(0, {300 + shift, 300}); // it allocates
        if (!byFinger) world->ball->SetAngles({0, 0, shift / 100});
        App::Step(FrameSeconds);
    };
    // Ten frames go by untimed, so that what is allocated only at the start of a drag stays out of
    // the count. They must come before the count is read.
    for (int i = 0; i < 10; ++i) step();

    const std::size_t before = Testing::Allocations();
    for (auto _ : state) step();
    // The average over the iterations, so the counter shows allocations in one frame. Both
    // variants include those of InputFeed::Move.
    state.counters["allocations"] = {double(Testing::Allocations() - before), benchmark::Counter::kAvgIterations};
    // The finger goes up and a frame passes, so that the next call can press it again from a clean
    // start.
    InputFeed::Lift(0, {300, 300});
    App::Step(FrameSeconds);
}

BENCHMARK_CAPTURE(Turn, ByHand, false);
BENCHMARK_CAPTURE(Turn, ByFinger, true);
} // namespace
