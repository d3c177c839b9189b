#pragma once
#include "game/fight/moves/AI_MoveBase.h"

// The walks that other code knows by class. AI_Patrol, AI_Escape, AI_Spin and AI_MoveTowards are in Walks.cpp.

// Chases the current target until it is within the monster's attack range.
class AI_Move : public AI_MoveBase {
  public:
    void OnUpdate() override;

  protected:
    void Enter() override;

  private:
    float time = 0; // seconds since clients last heard where the monster is

    DESCRIBE(AI_Move, (AI_MoveBase))
};

// A short walk to a point of the action's own choice, which also ends when the monster is stuck.
class AI_Roam : public AI_MoveBase {
  public:
    void OnUpdate() override;

  protected:
    explicit AI_Roam(float stuckSeconds) : checkErrTime(stuckSeconds) {}

    void Exit() override;

    // Starts the walk; for the zero point it waits `delayExit` and ends.
    void RoamTo(Engine::Vec3 point);
    // Returns a point round the body's patrol home that the monster can walk straight to, or else one close to home.
    Engine::Vec3 PickAroundHome();

    float patrolMinRange = 1; // metres
    float patrolMaxRange = 1.6f;
    float minCompleteDis = 0.05f; // squared metres
    float delayExit = 0.5f;       // seconds
    bool bIsLookTarget = false;

  private:
    bool IsStuck();

    const float checkErrTime; // seconds between tests for being stuck
    float nextCheckErrTime = 0;
    Engine::Vec3 lastCheckErrPos;
    bool bNeedDelayExit = false;

    DESCRIBE(AI_Roam, (AI_MoveBase), patrolMinRange, patrolMaxRange, minCompleteDis, delayExit, bIsLookTarget)
};

// Lets a confused monster wander about until the confusion ends.
class AI_Chaos : public AI_Roam {
  public:
    std::string nextState = "Think"; // the event sent afterwards

    AI_Chaos();

    void FinishAction() override;
    void Interrupt(bool isFinal) override;

  protected:
    void Enter() override;

  private:
    DESCRIBE(AI_Chaos, (AI_Roam), nextState)
};
