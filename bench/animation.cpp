// A frame with 50 to 5,000 animators: the time for each must stay the same.
#include "engine/animation/Animator.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include <benchmark/benchmark.h>

using namespace Engine;

namespace {
// An animator stays in "stand" until somebody sets "fire", since that transition has no other way
// to begin, and the one back out of "attack" needs no trigger. The bone names must match the
// objects that Animators creates.
constexpr std::string_view text = R"({
  "parameters": {"Speed": 1.0, "fire": "trigger"},
  "clips": [{"name": "stand", "length": 2, "loop": true, "bones": [
               {"name": "Hip", "position": [[0, 0, 1, 0], [1, 0, 1.1, 0], [2, 0, 1, 0]]},
               {"name": "Head", "angles": [[0, 0, 0, 0], [1, 0, 20, 0], [2, 0, 0, 0]]}]},
            {"name": "attack", "length": 0.6}],
  "layers": [{"states": [{"name": "stand", "clip": "stand"}, {"name": "attack", "clip": "attack", "speedBy": "Speed"}],
              "transitions": [{"from": "stand", "to": "attack", "when": ["fire"], "fade": 0.1},
                              {"from": "attack", "to": "stand", "after": 1, "fade": 0.1}]}]})";

void Animators(benchmark::State& state, bool withBones) {
    // Parsed once, on the first call and outside the timed loop; every size and both variants then
    // share the one controller.
    static const Ref<AnimatorController> controller = AnimatorController::Read(text, "bench.controller");
    Ref<SceneObject> root = Scene::New("Root");
    std::vector<Ref<Animator>> animators;
    for (int i = 0; i < state.range(0); ++i) {
        Ref<SceneObject> model = Scene::New("Model", root);
        // The inner New runs first, so Hip hangs below the model and Head below Hip, the two names
        // that the clip "stand" moves.
        if (withBones) Scene::New("Head", Scene::New("Hip", model));
        animators.push_back(model->Add<Animator>());
        animators.back()->SetController(controller);
    }
    std::size_t next = 0;
    for (auto _ : state) {
        // Integer division: 50 animators give 1 trigger a frame, 5,000 give 100. As next runs on
        // from frame to frame and wraps round, each animator has its turn every 50 frames,
        // whatever the size.
        for (std::size_t i = 0; i < animators.size() / 50; ++i) // each attacks now and then
            animators[next++ % animators.size()]->SetTrigger("fire");
        App::Step(1.0 / 60);
    }
    // Rate and invert together give elapsed time divided by this number, so the counter is the
    // time for one animator in one frame. 500 animators over 1,000 frames divide it by 500,000.
    state.counters["each"] = benchmark::Counter(static_cast<double>(state.iterations() * state.range(0)),
                                                benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
    Scene::DestroyNow(root);
    App::Step(0);
}

BENCHMARK_CAPTURE(Animators, WithoutSkeleton, false)->Arg(50)->Arg(500)->Arg(5000);
BENCHMARK_CAPTURE(Animators, WithBones, true)->Arg(50)->Arg(500)->Arg(5000);
} // namespace
