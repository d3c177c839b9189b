#pragma once
#include "engine/machine/Action.h"
#include "engine/routine/Callback.h"
#include "features/cafe/ai/NCafeAiChar.h"

namespace Engine {
class NavigationAgent;
}

// The base of all actions in the state machines of the cafe's actors. Most do their work at once:
//
//     struct NCafeFSMS_Wave final : NCafeFSMS_Instant {
//         Engine::Bindable<std::string> hand;
//
//         void Run() override { Character->SendEvent("wave" + hand.Get()); }
//         DESCRIBE(NCafeFSMS_Wave, (NCafeFSMS_Instant), hand)
//     };
//     REGISTER(NCafeFSMS_Wave)
//
// An action that can't do its work logs why and finishes, so that the actor goes on. The state that ends an actor's
// action has a NCafeFSMS_FinishAction, which hands him back to the think loop.
class NCafeFSMS_Base : public Engine::Action {
  public:
    Engine::Ref<Game::NCafeAiChar> Character; // who acts

    // Finds him and calls Enter. On an object that is no actor, the action just finishes.
    void OnEnter() final;

    DESCRIBE_CLASS(NCafeFSMS_Base, (Engine::Action)) {
        d.Member("Character", &NCafeFSMS_Base::Character, Engine::NotSaved);
    }

  protected:
    virtual void Enter() = 0;

    // Returns the actor as one of a kind, or null.
    template <class T>
    Engine::Ref<T> As() const {
        return Character.As<T>();
    }

    Engine::Ref<Engine::NavigationAgent> Agent() const;
};

// Finishes when it has done its work.
class NCafeFSMS_Instant : public NCafeFSMS_Base {
  protected:
    virtual void Run() = 0;

  private:
    void Enter() final {
        Run();
        Finish();
    }

    DESCRIBE_CLASS(NCafeFSMS_Instant, (NCafeFSMS_Base)) {}
};

// Finishes after some seconds of game time.
class NCafeFSMS_Timed : public NCafeFSMS_Base {
  public:
    void OnUpdate() override;

  protected:
    // Begins the work and returns how long it lasts.
    virtual float Begin() = 0;

  private:
    void Enter() final;

    float left = 0; // seconds

    DESCRIBE_CLASS(NCafeFSMS_Timed, (NCafeFSMS_Base)) {}
};

// Draws an index by the weights in a list; -1 if none is above 0.
int DrawCafeWeight(const std::vector<Engine::Bindable<int>>& weights);
