// Events and timers beside plain callbacks that do the same work.
#include "core/events/Events.h"
#include "core/events/GameEvent.h"
#include "core/events/Timer.h"
#include "engine/scene/App.h"
#include <benchmark/benchmark.h>
#include <functional>

// Every callback adds to this one variable, so its work has an effect that the compiler must keep.
static long sum = 0;

// The callbacks take exactly the types passed in: a const EventArguments& from EventPlain, nothing
// at all from TimerPlain. The arguments are passed on without being moved, because every callback
// in every round needs them.
static void Plain(benchmark::State& state, auto&&... arguments) {
    std::vector<std::function<void(decltype(arguments)...)>> callbacks;
    // Each callback captures its own i, so ten of them add 45 in a round. The other benchmarks add
    // the same numbers.
    for (int i = 0; i < state.range(0); ++i) callbacks.push_back([i](auto&&...) { sum += i; });
    for (auto _ : state) {
        for (auto& callback : callbacks) callback(arguments...);
        benchmark::DoNotOptimize(sum);
    }
}

static const Game::EventArguments arguments{1, "text"};

static void EventPlain(benchmark::State& state) { Plain(state, arguments); }

static void EventGlobal(benchmark::State& state) {
    // A new bus for each call: the library may call this function several times to find its number
    // of iterations, and the listeners go with the bus.
    Game::GameEvent bus;
    for (int i = 0; i < state.range(0); ++i)
        bus.AddEvent(Game::eEventName::OnNotifyKill, [i](const Game::EventArguments&) { sum += i; });
    for (auto _ : state) {
        bus.DispatchEvent(Game::eEventName::OnNotifyKill, arguments);
        benchmark::DoNotOptimize(sum);
    }
}

static void EventSmallBus(benchmark::State& state) {
    using Engine::Value;
    // This bus is shared and outlives the call, so it is reset before the listeners are
    // registered.
    Game::Events::OnDestroy();
    for (int i = 0; i < state.range(0); ++i)
        Game::Events::Register(Game::Events::Type::OnAssistEnd,
                               [i](const Value&, const Value&, const Value&, const Value&) { sum += i; });
    const Value argument = 1;
    for (auto _ : state) {
        Game::Events::Dispatch(Game::Events::Type::OnAssistEnd, argument);
        benchmark::DoNotOptimize(sum);
    }
}

BENCHMARK(EventPlain)->Arg(10);
BENCHMARK(EventGlobal)->Arg(10);
BENCHMARK(EventSmallBus)->Arg(10);

static void TimerPlain(benchmark::State& state) { Plain(state); }

static void TimerDue(benchmark::State& state) {
    Game::Timer::Initialize();
    Game::Timer::ClearAll();
    // The interval of 0.01 s is shorter than the step of 0.02 s, so the timers come due again in
    // the steps that are timed.
    for (int i = 0; i < state.range(0); ++i) Game::Timer::Add(0, 0.01f, [i] { sum += i; });
    for (auto _ : state) {
        Engine::App::Step(0.02);
        benchmark::DoNotOptimize(sum);
    }
}

static void TimerWaiting(benchmark::State& state) {
    Game::Timer::Initialize();
    Game::Timer::ClearAll();
    // At 0.02 s a step, a billion seconds are 50 billion steps away. No timer fires, and the loop
    // shows what mere waiting costs.
    for (int i = 0; i < state.range(0); ++i) Game::Timer::Add(1e9f, [i] { sum += i; });
    for (auto _ : state) Engine::App::Step(0.02);
}

BENCHMARK(TimerPlain)->Arg(10'000);
BENCHMARK(TimerDue)->Arg(10'000);
BENCHMARK(TimerWaiting)->Arg(10'000);
