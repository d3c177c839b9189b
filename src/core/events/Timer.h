#pragma once
#include "engine/math/Curve.h"
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include <cstdint>
#include <optional>
#include <vector>

namespace Game {
// Delayed, repeated and counted calls, on the game clock or on the real one, and the game's speed. Calls come once a
// frame at most, the latest scheduled first. Times are in seconds; ids start at 1, and 0 means no timer.
class Timer : public Engine::Component {
  public:
    using Proc = Engine::Callback<void()>;

    static void Initialize();

    static bool IsInitializeed() { return static_cast<bool>(ins); }

    // Once. Without a delay the call comes at once, and there is no timer.
    static std::uint32_t Add(float delay, const Proc& proc, bool bUseRealtime = false, bool dontDestroyOnLoad = false);
    // After the delay, then every `loop` seconds; only once when that isn't above 0.
    static std::uint32_t Add(float delay, float loop, const Proc& proc, bool bUseRealtime = false,
                             bool dontDestroyOnLoad = false);
    // Every `gap` seconds, so many times.
    static std::uint32_t Add(float gap, const Proc& proc, float loopTime, bool bUseRealtime = false,
                             bool dontDestroyOnLoad = false);

    static std::uint32_t Add(float gap, const Proc& proc, int loopTime, bool bUseRealtime = false,
                             bool dontDestroyOnLoad = false) {
        return Add(gap, proc, static_cast<float>(loopTime), bUseRealtime, dontDestroyOnLoad);
    }

    static void Delete(std::uint32_t id);
    static void ForceEnd(std::uint32_t id, bool bComplete = true); // calls it once more before, when `bComplete`
    static void ClearAll();
    static void OnDestroy(); // a new map is being loaded: only timers with `dontDestroyOnLoad` stay

    static float GetTimeScale();
    // A recovery time above 0 brings the speed back to 1 after that time; with `bLerp` along a smooth curve, whose
    // slowest point lies at `_ChangeTimeRatio` of it. A negative time only ends a slow-down or begins a lasting one.
    static void SetTimeScale(float _timeScale, float _recoverTime = 0, bool bLerp = false,
                             float _ChangeTimeRatio = 0.5f, bool IsUseRealTime = false);
    // Every SetTimeScale sets it, and curves stand still until a script clears it.
    static bool DontUpdateScale;

    DESCRIBE_CLASS(Timer, (Engine::Component)) {
        using Id = std::uint32_t;
        MEMBERS(Timer, DontUpdateScale, Initialize, IsInitializeed, Delete, ClearAll, OnDestroy, GetTimeScale)
        d.Member("ForceEnd", &Timer::ForceEnd, Engine::Defaults(true));
        d.Member("SetTimeScale", &Timer::SetTimeScale, Engine::Defaults(0.0f, false, 0.5f, false));
        d.Member("Add", Engine::Overload<Id(float, const Proc&, bool, bool)>(&Timer::Add),
                 Engine::Defaults(false, false));
        d.Member("Add", Engine::Overload<Id(float, float, const Proc&, bool, bool)>(&Timer::Add),
                 Engine::Defaults(false, false));
        d.Member("Add", Engine::Overload<Id(float, const Proc&, float, bool, bool)>(&Timer::Add),
                 Engine::Defaults(false, false));
    }

  private:
    struct Info {
        std::uint32_t id = 0;
        float loop = 0;
        float next = 0; // when it is due, on its own clock
        bool bUseRealtime = false, dontDestroyOnLoad = false;
        bool restoresScale = false;
        Proc proc;
    };

    static Engine::Ref<Timer> ins;

    static std::uint32_t Schedule(float delay, Info info);
    Info* Find(std::uint32_t id);
    void Remove(std::uint32_t id);
    void Drop(bool all);
    void Frame() override;
    void PhysicsStep() override;

    std::vector<Info> lstTimers; // by id
    std::uint32_t allocId = 1;
    std::optional<Engine::Curve> timeScaleCurve;
    float elapesTime = 0; // how far the curve has run
    bool IsUseRealTime_ = false;
};
} // namespace Game
