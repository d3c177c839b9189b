#include "engine/scene/App.h"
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
    static Stages stages[static_cast<int>(Phase::Cleanup) + 1];
    return stages[static_cast<int>(phase)];
}

void Run(Phase phase) {
    for (auto run : StagesOf(phase)) Log::Guard("frame loop", run);
}

std::vector<std::string> arguments;
std::atomic<bool> quitting = false;
bool server = false;
int frameRate = 0;

template <class Hook>
void Tell(Hook hook) {
    for (auto& component : Scene::All<Component>())
        if (component && component->IsActive() && !component->IsPendingDestroy())
            Log::Guard("application hook", [&] { hook(*component); });
}

void Frame() {
    Run(Phase::Begin);
    RunPosted();
    Scene::FinishLoads();
    Run(Phase::Input);
    Run(Phase::UiEvents);
    while (Time::NextStep()) {
        HookList::RunStarts();
        HookList::step.Run<&Component::PhysicsStep>();
        Run(Phase::AfterStep);
    }
    Run(Phase::Agents);
    HookList::RunStarts();
    HookList::frame.Run<&Component::Frame>();
    Run(Phase::Machines);
    Run(Phase::Routines);
    Run(Phase::Tweens);
    Run(Phase::Animation);
    Run(Phase::Timelines);
    HookList::RunStarts();
    HookList::late.Run<&Component::LateFrame>();
    Run(Phase::AfterLate);
    if (!server) {
        Run(Phase::Draw);
        Run(Phase::DrawGui);
    }
    Run(Phase::EndOfFrame);
    Scene::DestroyGivenUp();
    Run(Phase::Cleanup);
    Scene::FreeDestroyed();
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
        if (frameRate > 0) std::this_thread::sleep_until(begin + std::chrono::nanoseconds(1'000'000'000 / frameRate));
    }
    End();
}

void End() {
    Tell([](Component& component) { component.Quitting(); });
    Scene::EndAll();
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
    Tell([=](Component& component) { component.FocusChanged(hasFocus); });
}

void SetPaused(bool isPaused) {
    Tell([=](Component& component) { component.Paused(isPaused); });
}
} // namespace Engine::App
