// A frame with 1,000 tweens against a frame with 1,000 components that do the same work by hand.
#include "engine/tween/Tween.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include <benchmark/benchmark.h>

using namespace Engine;

namespace {
constexpr int Count = 1000;
// Each step advances the same fixed time, whatever the real time of a frame, so runs are
// comparable.
constexpr double FrameLength = 1.0 / 60;

// The handwritten counterpart of Tween::MoveLocal in Tweens: it moves from zero to Vec3::One over
// the same 1e6 seconds.
struct Mover : Component {
    float passed = 0;

    void Frame() override {
        passed += Time::Delta();
        // With 1e6 seconds to go, the end is about 60 million frames away, so the measured frames
        // all do the work of a movement still under way.
        Object()->SetLocalPosition(Lerp(Vec3{}, Vec3::One, Eased(Ease::OutQuad, passed / 1e6f)));
    }
    DESCRIBE(Mover, (Component), passed)
};
REGISTER(Mover)

void PlainUpdates(benchmark::State& state) {
    Ref<SceneObject> root = Scene::New("Root");
    for (int i = 0; i < Count; ++i) Scene::New("Mover", root)->Add<Mover>();
    for (auto _ : state) App::Step(FrameLength);
    // Counts one object in one frame as an item: 10 iterations are 10,000 items.
    state.SetItemsProcessed(state.iterations() * Count);
    // Must happen before returning, or these objects would still be stepped in the benchmarks that
    // follow.
    Scene::DestroyNow(root);
}

BENCHMARK(PlainUpdates);

void Tweens(benchmark::State& state) {
    Ref<SceneObject> root = Scene::New("Root");
    // The objects get no Mover here; the tween alone moves them, so the difference from
    // PlainUpdates is the cost of driving the movement.
    for (int i = 0; i < Count; ++i) Tween::MoveLocal(Scene::New("Mover", root), Vec3::One, 1e6f);
    for (auto _ : state) App::Step(FrameLength);
    state.SetItemsProcessed(state.iterations() * Count);
    Scene::DestroyNow(root);
    // One frame in which no time passes runs after the objects are gone, so what the tweens do
    // about lost targets falls outside the timed loop.
    App::Step(0);
}

BENCHMARK(Tweens);

void TweensOfNamedMembers(benchmark::State& state) {
    Ref<SceneObject> root = Scene::New("Root");
    // Reaches one number by its name instead of a whole vector through a dedicated function, so
    // compare it with Tweens bearing in mind that it changes only x.
    for (int i = 0; i < Count; ++i) Tween::Member(Scene::New("Mover", root), "localPosition.x", 1, 1e6f);
    for (auto _ : state) App::Step(FrameLength);
    state.SetItemsProcessed(state.iterations() * Count);
    Scene::DestroyNow(root);
    App::Step(0);
}

BENCHMARK(TweensOfNamedMembers);
} // namespace
