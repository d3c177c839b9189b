#pragma once
#include "features/cafe/actions/NCafeFSMS_Base.h"

// The base of the walks. It finishes on arrival, or where the actor gets no nearer if the place can't be reached.
class NCafeFSMS_Moveto : public NCafeFSMS_Base {
  public:
    Engine::Bindable<bool> Beeline = false;            // in a straight line, not by the navigation mesh
    Engine::Bindable<float> Speed = 1.0f;              // a factor
    Engine::Bindable<float> StartMoveSpeedRate = 1.0f; // another one, until the walking animation has begun

    void OnUpdate() override;
    void OnExit() override;

    DESCRIBE(NCafeFSMS_Moveto, (NCafeFSMS_Base), Beeline, Speed, StartMoveSpeedRate)

  protected:
    using Facing = std::optional<Engine::Rotation>;

    // Without a facing, the actor keeps the direction in which he came.
    void DoMove(Engine::Vec3 destination, const Facing& facing);
    void UpdateMoveSpeed();

  private:
    enum class Phase : std::uint8_t { Turn, Walk, TurnToFacing, Arrived }; // of a straight walk

    float MetresPerSecond() const;
    void TurnTo(const Engine::Rotation& rotation, Phase next);
    void WalkStraight();
    void WalkByMesh();
    bool IsHeldUp();
    void SignalTurns();
    void FaceDestination();
    void Arrive();
    void ResetAnimator() const;

    Engine::Ref<Engine::NavigationAgent> navAgent;
    Engine::Vec3 destPosition;
    Facing destRotation;
    float startMoveSpeedRate = 1;
    float wayLeft = 0;        // metres, when it was last measured
    float sinceMeasured = 0;  // seconds
    bool isRotating = false;  // a turn while walking has been signalled
    bool needCalSpot = false; // one on the spot may still be

    Phase phase = Phase::Turn;
    Engine::Vec3 startPos;
    Engine::Rotation startRotation;
    Engine::Rotation endRotation;
    float rotateTime = 0; // seconds that the present turn or stretch has lasted
    float totalTime = 0;  // its length; 0 for none
};
