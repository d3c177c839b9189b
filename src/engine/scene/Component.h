#pragma once
#include "engine/Object.h"

namespace Engine {
class Camera;
class Collider;
class Routine;
class RoutineHandle;
class RoutineRun;
class SceneObject;

// A part of a scene object. Subclasses override the hooks that they need; the engine finds out by itself which ones a
// class has, so a hook that isn't overridden costs nothing.
class Component : public Object {
  public:
    Component() = default;
    ~Component() override;

    const Ref<SceneObject>& Object() const { return object; } // the object it sits on

    std::string Describe() const override;

    bool IsEnabled() const { return enabled; } // the component's own flag

    void SetEnabled(bool value); // acts inside the call, hooks included
    bool IsActive() const;       // enabled, on an active object
    bool
    IsPendingDestroy() const; // will be destroyed in this frame, alone or with its object: no more steps and contacts

    // See engine/routine/Routine.h. A routine ends with this component, or when its object becomes inactive.
    RoutineHandle Start(Routine routine);
    RoutineHandle Start(std::string_view method); // by the name in the class description
    void Stop(std::string_view method);
    void StopRoutines();
    // Calls a method without arguments after some seconds of game time, and again after every `interval` above 0.
    void CallLater(std::string_view method, float seconds, float interval = 0);
    bool IsCallPending(std::string_view method = {}) const; // any call, without a name
    void CancelCalls(std::string_view method = {});
    void StopEverything(); // routines and delayed calls

    // The life of a component.
    virtual void Created() {} // once; on an inactive object, when that first becomes active

    virtual void Enabled() {} // each time it becomes enabled on an active object

    virtual void Started() {} // once, before the first step or frame

    virtual void PhysicsStep() {} // 20 a second of game time

    virtual void Frame() {}

    virtual void LateFrame() {} // after everything that moves or poses objects

    virtual void Disabled() {}

    virtual void Destroyed() {}

    virtual void FocusChanged(bool hasFocus) {}

    virtual void Paused(bool isPaused) {}

    virtual void Quitting() {}

    // A collider of this object and another one, at least one of them a trigger, overlap.
    virtual void ContactBegan(Collider& other) {}

    virtual void ContactLasts(Collider& other) {}

    virtual void ContactEnded(Collider& other) {}

    // Drawing, on clients only.
    virtual void BeforeDraw(Camera& camera) {} // this object is about to be drawn

    virtual void BecameVisible() {} // to any camera; disabled components hear it, too

    virtual void BecameHidden() {}

    // Which of the repeated hooks a class overrides, as bits.
    enum Hook : std::uint32_t { StepHook = 1, FrameHook = 2, LateHook = 4, ContactHooks = 8, DrawHooks = 16 };

    template <class T>
    static constexpr std::uint32_t HooksOf() {
        // A member that isn't redeclared still belongs to Component. One that can't be named was redeclared.
#define ENGINE_KEEPS(hook) (requires { requires std::is_same_v<decltype(&T::hook), decltype(&Component::hook)>; })
        return (ENGINE_KEEPS(PhysicsStep) ? 0 : StepHook) | (ENGINE_KEEPS(Frame) ? 0 : FrameHook) |
               (ENGINE_KEEPS(LateFrame) ? 0 : LateHook) |
               (ENGINE_KEEPS(ContactBegan) && ENGINE_KEEPS(ContactLasts) && ENGINE_KEEPS(ContactEnded) ? 0
                                                                                                       : ContactHooks) |
               (ENGINE_KEEPS(BeforeDraw) && ENGINE_KEEPS(BecameVisible) && ENGINE_KEEPS(BecameHidden) ? 0 : DrawHooks);
#undef ENGINE_KEEPS
    }

    bool Has(Hook hook) const { return hooks & hook; }

  private:
    friend class SceneObject;
    friend class Scene;
    friend class Assembly;
    friend class HookList;
    friend class RoutineRun;
    // Run Created, Enabled and Disabled where they are due.
    void Create();
    void Wake();
    void Rest();
    void JoinLists(); // the lists of repeated hooks, unless it is marked for destruction
    void Leave();
    void RunDestroyed(); // Destroyed, when it is due
    Ref<SceneObject> object;
    std::uint32_t hooks = 0;
    std::int32_t slots[3] = {-1, -1, -1}; // in the lists of the three repeated hooks
    bool enabled = true;
    bool created = false; // Created() has run
    bool running = false; // Enabled() has run, Disabled() not yet
    bool started = false; // Started() has run
    bool removed = false; // is being destroyed without its object: searches don't find it
    bool ending = false;  // is being destroyed, and can't be enabled any more
    bool ended = false;   // Destroyed() has run, if it was due
    bool busy = false;    // may have routines or delayed calls

    DESCRIBE_CLASS(Component, (::Engine::Object)) {
        d.Property("enabled", &Component::IsEnabled, &Component::SetEnabled);
        d.Property("object", &Component::Object);
        d.Property("IsActive", &Component::IsActive);
        d.Member("Start", Overload<RoutineHandle(Routine)>(&Component::Start));
        d.Member("StopRoutines", &Component::StopRoutines);
        d.Member("CallLater", &Component::CallLater, Defaults(0.0f));
        MEMBERS(Component, Created, Enabled, Started, PhysicsStep, Frame, LateFrame, Disabled, Destroyed, FocusChanged,
                Paused, Quitting)
        d.Member("CancelCalls", &Component::CancelCalls, Defaults(std::string_view()));
    }
};
} // namespace Engine
