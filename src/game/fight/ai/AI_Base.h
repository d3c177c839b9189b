#pragma once
#include "engine/machine/Action.h"
#include "engine/math/Vec.h"

namespace Engine {
class Animator;
class CharacterMover;
class NavigationAgent;
struct StateInfo;
} // namespace Engine

namespace Online {
struct Random;
}

class SchoolAICharacter;
class SchoolAIController;

// The base of all actions in a monster's state machine.
//
//     struct AI_Roar final : AI_Base {
//         std::string animState;
//
//         void Enter() override {
//             if (!CheckLogic()) return;
//             character()->PlayAnimation(animState, 0, 0);
//             FinishAction();
//         }
//         DESCRIBE(AI_Roar, (AI_Base), animState)
//     };
//
// Online, only the room server decides. A deciding action begins with DefersToServer, reports its entry with
// OnLaterEnter and says IsSync; clients are then switched into its state, and leave it through "WaitServer".
class AI_Base : public Engine::Action {
  public:
    // These call Enter and Exit. On an object that is no monster the action just finishes.
    void OnEnter() final;
    void OnExit() final;

    // Returns true if the monster is alive. Actions add conditions of their own.
    virtual bool IsCanExecuteLogic();

    // Ends the action. Overrides restore what they changed and send their result; they may be called at any time.
    virtual void FinishAction() { Finish(); }

    // Returns true if the server publishes entries into this action's state.
    virtual bool IsSync() const { return false; }

    // Called when a hit, an effect or death takes the monster over. `isFinal` is false if it stays hurt or confused.
    virtual void Interrupt(bool isFinal) { FinishAction(); }

    // Called when a pooled monster is used again: forget whatever is kept from one entry to the next.
    virtual void OnNewLife() {}

    // Distances are horizontal. That to an object, by default the current target, is measured to its edge.
    float GetDistance(const Engine::Ref<Engine::SceneObject>& inTransform) const;
    float GetDistance(Engine::Vec3 point) const;
    float GetSrqDistance(Engine::Vec3 point) const;

    const Engine::Ref<SchoolAIController>& controller() const;
    const Engine::Ref<SchoolAICharacter>& character() const;

  protected:
    virtual void Enter() { CheckLogic(); }

    virtual void Exit() {}

    virtual void EnterWithoutMonster() { Finish(); }

    // Finishes the action and returns false unless IsCanExecuteLogic holds.
    bool CheckLogic();
    // On a client that the server has not switched here, sends "WaitServer", finishes the action and returns true.
    bool DefersToServer();
    // On a client, sends "WaitServer" and returns true.
    bool WaitsForServer();
    // Reports the entry into this state to the clients.
    void OnLaterEnter() const;

    Engine::Ref<Engine::Animator> animator() const;
    Engine::Ref<Engine::CharacterMover> characterController() const;
    const Engine::Ref<Engine::NavigationAgent>& nav() const;
    const Engine::Ref<Engine::SceneObject>& Target() const;

    Engine::Vec3 Position() const;
    // Returns what the base layer plays; empty without an animator.
    Engine::StateInfo CurrentAnimation() const;
    // Returns the monster's cursor into the fight's random table.
    Online::Random& SharedRandom() const;
    // Returns true while a lock keeps the monster from moving.
    bool IsLocked() const;
    bool HasEnabledAgent() const;
    void SetAgentEnabled(bool isEnabled) const;
    // Sends the agent on a new way without taking its speed off; it stops if there is none.
    void SendAgentTo(Engine::Vec3 goal) const;
    // Returns true if the agent has come to rest, which may be a hair outside its stopping distance.
    bool HasAgentArrived() const;

    // Turns the body to a heading in degrees, keeping its other two angles.
    void TurnToYaw(float yaw, bool isAtOnce) const;

  private:
    mutable Engine::Ref<SchoolAIController> cachedController;
    mutable Engine::Ref<SchoolAICharacter> cachedCharacter;

    DESCRIBE(AI_Base, (Engine::Action), IsCanExecuteLogic, FinishAction, IsSync)
};

// Follows one animation state that an action has just started.
class AnimationWatch {
  public:
    void Start();
    // Returns true once the state has been seen playing. In its first frame the animator still shows the old one.
    bool HasBegun(const Engine::StateInfo& playing, std::string_view state);
    // Returns true when the state has played past `endShare`, or has been left.
    bool IsOver(const Engine::StateInfo& playing, std::string_view state, float endShare);

  private:
    int startFrame = 0;
    bool wasSeen = false;
};

// An action whose OnFixedUpdate runs once for each battle step, called from the frame update.
class AI_FixedUpdate : public AI_Base {
  public:
    void OnUpdate() override;

  protected:
    void Enter() override;

  private:
    int lastCheckFrame = 0; // the level's step count at the last catch-up

    DESCRIBE(AI_FixedUpdate, (AI_Base))
};
