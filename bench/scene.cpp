// What the engine adds to a plain loop: frame hooks, references and routines, each beside its reference.
#include "engine/scene/Scene.h"
#include "engine/routine/Routine.h"
#include "engine/scene/App.h"
#include <benchmark/benchmark.h>
#include <functional>

using namespace Engine;

namespace {
struct Counter : Component {
    int count = 0;

    void Frame() override { ++count; }
};

struct Plain {
    int count = 0;
    virtual ~Plain() = default;

    virtual void Frame() { ++count; }
};

void PlainHooks(benchmark::State& state) {
    std::vector<std::unique_ptr<Plain>> all;
    for (int i = 0; i < 30'000; ++i) all.push_back(std::make_unique<Plain>());
    for (auto _ : state)
        for (auto& one : all) one->Frame();
}

BENCHMARK(PlainHooks);

void FrameHooks(benchmark::State& state) { // 10,000 objects with three components: at most 2 times PlainHooks
    Ref<SceneObject> root = Scene::New("root");
    for (int i = 0; i < 10'000; ++i) {
        auto object = Scene::New("object", root);
        for (int n = 0; n < 3; ++n) object->Add<Counter>();
    }
    for (auto _ : state) App::Step(0.01);
    Scene::DestroyNow(root);
    Scene::FreeDestroyed();
}

BENCHMARK(FrameHooks);

template <class Pointer>
void UseAll(benchmark::State& state) {
    Ref<SceneObject> root = Scene::New("root");
    std::vector<Pointer> all;
    for (int i = 0; i < 200; ++i) { // as many as the nearest cache holds: measured is the use, not the way there
        auto counter = root->Add<Counter>();
        if constexpr (std::is_pointer_v<Pointer>)
            all.push_back(counter.Get());
        else
            all.push_back(counter);
    }
    for (auto _ : state)
        for (auto& one : all) benchmark::DoNotOptimize(one->count += 1);
    Scene::DestroyNow(root);
    Scene::FreeDestroyed();
}

BENCHMARK(UseAll<Counter*>);
BENCHMARK(UseAll<Ref<Counter>>); // at most 1.5 times the raw pointer

void PlainCallbacks(benchmark::State& state) {
    int count = 0;
    std::vector<std::function<void()>> all(10'000, [&] { ++count; });
    for (auto _ : state)
        for (auto& one : all) one();
}

BENCHMARK(PlainCallbacks);

Routine CountFrames(int& count) {
    while (true) {
        ++count;
        co_await NextFrame();
    }
}

void Routines(benchmark::State& state) { // 10,000 that wait for the next frame: at most 3 times PlainCallbacks
    int count = 0;
    std::vector<RoutineHandle> all;
    for (int i = 0; i < 10'000; ++i) all.push_back(Start(CountFrames(count)));
    for (auto _ : state) App::Step(0.01);
    for (auto& one : all) one.Stop();
}

BENCHMARK(Routines);
} // namespace
