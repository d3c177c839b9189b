/*
 * Runs the game frame by frame: Frame calls the stages registered for each phase, with the
 * physics, frame and late hooks of the components in between. Step and Run both set the clock
 * through Time::BeginFrame before they enter Frame. Run repeats this until the quitting flag is
 * set and then calls End, while a program that uses Step calls End itself. Stages and hooks rely
 * on the order of calls inside Frame.
 */
#include "engine/scene/App.h"
#include "engine/device/Device.h"
#include "engine/io/Log.h"
#include "engine/io/Profiler.h"
#include "engine/io/Settings.h"
#include "engine/scene/Hooks.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include <atomic>
#include <chrono>
#include <csignal>
#include <thread>

namespace Engine::App {
namespace {
using Stages = std::vector<void (*)()>;

Stages& StagesOf(Phase phase) {
    // A local static exists from the first call on, so Stage objects in other source files can
    // register during static initialization, whichever file comes first. Within a phase, stages
    // run in the order of registration.
    static Stages stages[static_cast<int>(Phase::Cleanup) + 1];
    return stages[static_cast<int>(phase)];
}

struct PhaseSample {
    Profiler::Area area;
    std::string_view name;
};

using enum Profiler::Area;

// What the profiler's log calls each phase, in their order.
constexpr PhaseSample phaseSamples[] = {
    {Cpu, "begin"},         {Cpu, "input"},          {Cpu, "UI events"},     {Physics, "bodies"},
    {Cpu, "agents"},        {Cpu, "state machines"}, {Cpu, "delayed calls"}, {Cpu, "routines"},
    {Cpu, "tweens"},        {Cpu, "animation"},      {Cpu, "timelines"},     {Cpu, "after late hooks"},
    {Rendering, "cameras"}, {Rendering, "GUI"},      {Cpu, "end of frame"},  {Cpu, "window and sound"},
};
// Checks the count only: a phase put in the middle of the enum needs its name at the same place
// here.
static_assert(std::size(phaseSamples) == static_cast<std::size_t>(Phase::Cleanup) + 1);

void Run(Phase phase) {
    const auto& [area, name] = phaseSamples[static_cast<std::size_t>(phase)];
    const Profiler::Sample sample(area, name);
    for (auto run : StagesOf(phase)) Log::Guard("frame loop", run);
}

template <auto Hook>
void RunHooks(HookList& hooks, std::string_view name) {
    const Profiler::Sample sample(Cpu, name);
    // Starts come before each list, so a component enabled by a Frame hook gets Started and
    // LateFrame in this same frame, but its first Frame in the next.
    HookList::RunStarts();
    hooks.Run<Hook>();
}

std::vector<std::string> arguments;
// Atomic, since the signal handler sets it. Nothing clears it, so another Run would go straight to
// End.
std::atomic<bool> quitting = false;
bool server = false;
int frameRate = 0;

template <class Hook>
void NotifyAll(Hook hook) {
    for (auto& component : Scene::All<Component>())
        if (component && component->IsActive() && !component->IsPendingDestroy())
            Log::Guard("application hook", [&] { hook(*component); });
}

// A killed game loses only the changes of its last seconds. After a failure the next attempt is that at the end.
void SaveSettingsNowAndThen() {
    constexpr double PeriodSeconds = 2;
    static double next = 0;
    static bool isWritable = true;
    if (!isWritable || Time::PreciseReal() < next) return;
    next = Time::PreciseReal() + PeriodSeconds;
    isWritable = Log::Guard("saving the settings", Settings::Save);
}

void Frame() {
    Run(Phase::Begin);
    RunPosted();
    Scene::FinishLoads();
    Run(Phase::Input);
    Run(Phase::UiEvents);
    while (Time::NextStep()) {
        RunHooks<&Component::PhysicsStep>(HookList::step, "step hooks");
        Run(Phase::AfterStep);
    }
    Run(Phase::Agents);
    RunHooks<&Component::Frame>(HookList::frame, "frame hooks");
    Run(Phase::Machines);
    Run(Phase::DelayedCalls);
    Run(Phase::Routines);
    Run(Phase::Tweens);
    Run(Phase::Animation);
    Run(Phase::Timelines);
    RunHooks<&Component::LateFrame>(HookList::late, "late hooks");
    Run(Phase::AfterLate);
    if (!server) {
        Run(Phase::Draw);
        Run(Phase::DrawGui);
    }
    Run(Phase::EndOfFrame);
    Scene::DestroyPending();
    Run(Phase::Cleanup);
    {
        const Profiler::Sample sample(Cpu, "clean-up");
        Scene::FreeDestroyed();
    }
    SaveSettingsNowAndThen();
    Profiler::EndFrame();
}
} // namespace

Stage::Stage(Phase phase, void (*run)()) { StagesOf(phase).push_back(run); }

void Step(double seconds) {
    Time::BeginFrame(seconds);
    Frame();
}

void Run() {
    using Clock = std::chrono::steady_clock;
    while (!quitting) {
        auto begin = Clock::now();
        Time::BeginFrame();
        Frame();
        // Counted from the frame's begin, so its work is part of the period: at 60 a second that
        // is 16,666,666 ns, and a frame that took 10 ms sleeps for about 6.7 ms more.
        if (frameRate > 0) std::this_thread::sleep_until(begin + std::chrono::nanoseconds(1'000'000'000 / frameRate));
    }
    End();
}

void End() {
    // Quitting runs while the objects still stand, and the save comes last to include what the
    // hooks changed.
    NotifyAll([](Component& component) { component.Quitting(); });
    Scene::EndAll();
    Log::Guard("saving the settings", Settings::Save);
}

void SetFrameRate(int framesPerSecond) { frameRate = framesPerSecond; }

void Quit() { quitting = true; }

void QuitOnSignals() {
    for (const int signal : {SIGTERM, SIGINT}) std::signal(signal, [](int) { Quit(); });
}

bool IsQuitting() { return quitting; }

void SetArguments(int count, char** values) { arguments.assign(values, values + count); }

const std::vector<std::string>& Arguments() { return arguments; }

void SetServer(bool isServer) { server = isServer; }

bool IsServer() { return server; }

void SetFocus(bool hasFocus) {
    NotifyAll([=](Component& component) { component.FocusChanged(hasFocus); });
}

void SetPaused(bool isPaused) {
    // Set before the hooks, so that a Paused hook that reads the facts finds the new state.
    Device::Facts().isInBackground = isPaused;
    NotifyAll([=](Component& component) { component.Paused(isPaused); });
}
} // namespace Engine::App
