// A frame of agents that walk among walls. The cost grows in proportion to their number: the field grows with it.
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include <benchmark/benchmark.h>

using namespace Engine;

namespace {
// Times frames of walking agents at three crowd sizes, and single path searches. Field lays out a
// square floor with walls, starts the agents at their places for turn 0, and takes everything down
// again when it goes out of scope. Frame gives out first goals before its timed loop, then renews
// them in turn while it steps the app; Paths only searches and steps nothing. Places come from
// arithmetic on agent and turn, so runs are repeatable.
constexpr float Room = 4; // metres between agents, on average

struct Field {
    float side;
    Ref<NavigationMesh> mesh;
    PlacedMesh placed;
    std::vector<Ref<NavigationAgent>> agents;

    // The side grows with the root of the count, which leaves 16 square metres for an agent at any
    // size: 500 agents get a side of about 89 metres.
    explicit Field(int count) : side(Sqrt(float(count)) * Room) {
        NavigationSource source;
        source.blocks.push_back({{side / 2, -0.5f, side / 2}, {side, 1, side}});
        for (float x = 4; x < side; x += 8)
            for (float z = 4; z < side; z += 8)
                source.blocks.push_back({{x, 1, z}, {3, 2, 1}, Rotation::Identity, NavigationSource::Blocked});
        mesh = NavigationMesh::Make("field", std::move(source));
        placed = Navigation::AddMesh(mesh);
        for (int i = 0; i < count; ++i) {
            auto object = Scene::New("agent");
            object->SetPosition(Place(i, 0));
            agents.push_back(object->Add<NavigationAgent>());
            agents.back()->radius = 0.3f;
        }
    }

    ~Field() {
        placed.Remove();
        for (auto& agent : agents) Scene::DestroyNow(agent->Object());
        Scene::DestroyNow(mesh);
        Scene::FreeDestroyed();
    }

    // The remainder modulo 9973 gives a part from 0 to just below 1. Agent 1 on turn 0 has 32 *
    // 271 % 9973 = 8672, so its x is 0.87 of the side.
    Vec3 Place(int agent, int turn) const {
        auto part = [&](int factor) { return float((agent * 31 + turn * 17 + 1) * factor % 9973) / 9973; };
        return {part(271) * side, 0, part(613) * side};
    }

    // Some 20 metres away, as a monster's goal is.
    Vec3 Goal(int agent, int turn) const {
        Vec3 from = agents[std::size_t(agent)]->Object()->Position(), way = Place(agent, turn) - from;
        // A way of 50 metres is scaled by 20 / 50 = 0.4, one of 10 metres is kept whole. The inner
        // maximum prevents a division by zero when the agent already stands on the place.
        return from + way * std::min(1.0f, 20 / std::max(1.0f, way.Length()));
    }
};

void Frame(benchmark::State& state, AvoidanceQuality quality) {
    Field field(static_cast<int>(state.range(0)));
    int frame = 0, count = static_cast<int>(field.agents.size());
    for (int i = 0; i < count; ++i) {
        field.agents[std::size_t(i)]->avoidance = quality;
        field.agents[std::size_t(i)]->SetDestination(field.Goal(i, 1));
    }
    for (auto _ : state) {
        // Each one gets a new goal every five seconds.
        for (int i = frame % 100; i < count; i += 100)
            field.agents[std::size_t(i)]->SetDestination(field.Goal(i, 2 + frame / 100));
        App::Step(0.05);
        ++frame;
    }
    int walking = 0;
    for (auto& agent : field.agents) walking += agent->IsWalking();
    state.counters["walking"] = walking;
    // The inverted rate is the time for one agent in one frame; it stays level from 50 to 5000
    // agents if the cost is proportional.
    state.counters["each"] =
        benchmark::Counter(double(count), benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

BENCHMARK_CAPTURE(Frame, FullAvoidance, AvoidanceQuality::High)->Arg(50)->Arg(500)->Arg(5000)->MinWarmUpTime(0.2);
BENCHMARK_CAPTURE(Frame, NoAvoidance, AvoidanceQuality::None)->Arg(50)->Arg(500)->Arg(5000)->MinWarmUpTime(0.2);

void Paths(benchmark::State& state) {
    Field field(500);
    NavigationPath path;
    int i = 0;
    for (auto _ : state) {
        ++i;
        benchmark::DoNotOptimize(Navigation::FindPath(field.Place(i, 0), field.Place(i, 1), ~0u, path));
    }
}

BENCHMARK(Paths);
} // namespace
