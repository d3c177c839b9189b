#pragma once
#include "engine/math/Rotation.h"
#include "game/fight/ai/AI_Base.h"

// The base of the actions that walk a monster over the navigation mesh, to a fixed point or after its target. It drives
// the agent and the walk animation, crosses links, and ends the whole state when the walk is over for any reason.
// A derived action calls BeginMove on entry, sets the destination and calls StartMovement.
class AI_MoveBase : public AI_Base {
  public:
    static constexpr float checkInternal = 0.2f; // seconds between checks of arrival and path

    std::string blendString = "blendSpeed"; // the animator's float that gets the agent's speed
    std::string walkParameter = "bMove";    // its bool that is set while walking
    std::string walkRandom;                 // its int that gets a number below 100 for each walk
    float animStandSpeed = 1;               // metres a second at which the walk plays at its normal rate
    bool bAllowGameEndExecute = false;      // graphs hold it; it has no effect

    void OnUpdate() override;
    void FinishAction() override;
    bool IsCanExecuteLogic() override;

    bool IsSync() const override { return true; }

    void FinishMove() { FinishAction(); }

  protected:
    void Enter() override { BeginMove(); }

    void Exit() override { StopWalking(); }

    // Readies the monster to walk. Returns false, after finishing, if it may not walk here and now.
    bool BeginMove();
    // Starts or restarts the walk.
    void StartMovement();

    bool bUseTarget = true; // follows the current target instead of going to `destination`
    Engine::Vec3 destination;
    float abortDis = 0; // metres from the destination, or from the target's edge, that count as arrival
    bool bLookAtTarget = false;
    bool bLookAtPoint = true;
    bool bHaveCompeleted = false;
    float elapsedTime = 0; // towards the next check

  private:
    // The way over a navigation link.
    struct Crossing {
        Engine::Vec3 end;
        Engine::Vec3 direction;
        Engine::Rotation facing;
        float deadline = 0; // game time at which the monster is put at the end
        float easedSeconds = 0;
    };

    float RemainingDistance() const;
    void AimAtTarget();
    void AnimateWalk() const;
    void Check();
    void SurroundSquad();
    void StopWalking();

    bool UpdateLink();
    void BeginCrossing();
    void AdvanceCrossing();
    void EaseTilt();
    void EndCrossing();

    float startTime = 0;
    bool bNeedWaitFinish = false;         // it was finished too soon after its entry
    float simplePathDes = 2;              // metres round the destination in which the mesh is searched
    std::optional<bool> surroundsOnRight; // the side that it has chosen for this walk
    std::optional<Crossing> crossing;

    DESCRIBE(AI_MoveBase, (AI_Base), blendString, walkParameter, walkRandom, animStandSpeed, bAllowGameEndExecute)
};
