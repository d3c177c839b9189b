#pragma once
#include "game/combat/bullets/SchoolMoveBullet.h"

// The moving bullets that differ only in their path. Each reads it from the MoveParams of its row.
namespace Game {
// Flies straight. MoveParams: the speed, or a curve of (seconds since the start, speed) pairs.
class SchoolLineBullet : public SchoolMoveBullet {
  public:
    // Set by the skill after the start: the bullet circles a centre that flies straight.
    bool isRoundBullet = false;
    float palstance = 0; // degrees a second
    float radius = 0;    // metres

    void Init() override;
    void _Destroy() override;
    void SetLandingPos(std::optional<Vec3> TargetPos) override;
    void ChasingFrame(float deltaTime) override;
    float MoveSpeed() const override;
    void BaseMove() override;

  private:
    Vec3 WayIn(float seconds, Vec3 direction) const;
    // Lets the shot hit a wall that its launcher stands against with the muzzle beyond it. Returns true if that ends
    // it.
    bool HitsWallBeforeMuzzle();

    std::optional<Vec3> standardPoint; // the centre of the circle
    Vec3 standardForward;              // where that flies

    DESCRIBE(SchoolLineBullet, (SchoolMoveBullet), isRoundBullet, palstance, radius)
};

// The base of the bullets that fly straight towards the cast's target position. Their path is level unless the first of
// the MoveParams is exactly 1.
class SchoolPointBullet : public SchoolMoveBullet {
  public:
    void Init() override;
    void OnStart(const ShotOrigin& origin) override;

    void DoSetLandingPos(std::optional<Vec3> TargetPos) override { LandingPos = TargetPos; }

    void BaseMove() override;

  protected:
    Vec3 BronPos; // where the flight began
    Vec3 way;     // from there to its end

  private:
    std::optional<Vec3> LandingPos;
    Vec3 BaseMoveDir;

    DESCRIBE(SchoolPointBullet, (SchoolMoveBullet))
};

// Ends at the target position. MoveParams: the speed.
class SchoolFixedSpeedBullet : public SchoolPointBullet {
  public:
    void CustomFixedUpdate() override;

    float MoveSpeed() const override { return MoveParam(0); }

    DESCRIBE(SchoolFixedSpeedBullet, (SchoolPointBullet))
};

// Reaches the target position in exactly its life time.
class SchoolFixedTimeBullet : public SchoolPointBullet {
  public:
    void OnStart(const ShotOrigin& origin) override;

    float MoveSpeed() const override { return moveSpeed; }

  private:
    float moveSpeed = 0;

    DESCRIBE(SchoolFixedTimeBullet, (SchoolPointBullet))
};

// A lob that comes down when the row's life time is over. MoveParams: horizontal speed, first climb speed, share of
// the life time spent climbing.
class SchoolClimbBullet : public SchoolMoveBullet {
  public:
    void Init() override;
    void OnStart(const ShotOrigin& origin) override;

    float MoveSpeed() const override { return MoveParam(0); }

    void BaseMove() override;
    void DoHomingRandom(Engine::Rotation rotation) override;

  protected:
    // Sets the direction, the landing point and the climb.
    virtual void PlanLob();
    // Climbs from `nClimbSpeed` to a halt in `upTime` seconds, then falls so as to reach the landing height in time.
    void SetSlimbAccInfo(float nClimbSpeed, float upTime);

    Vec3 BaseMoveDir = Vec3::Forward;
    std::optional<Vec3> LandingPos;

  private:
    float ClimbSpeed = 0; // upwards
    float ClimbUpAcc = 0;
    float ClimbDownAcc = 0;

    DESCRIBE(SchoolClimbBullet, (SchoolMoveBullet))
};

// A lob onto the target position. MoveParams: first climb speed, share of the life time spent climbing, 1 to hit what
// it touches on the way.
class SchoolFixedLandingBullet : public SchoolClimbBullet {
  public:
    void DoSetLandingPos(std::optional<Vec3> TargetPos) override { LandingPos = TargetPos; }

    float MoveSpeed() const override { return moveSpeed; }

    bool IsRspTrigger() const { return MoveParam(2) == 1; }

    void ContactBegan(Engine::Collider& other) override;

  private:
    void PlanLob() override;

    float moveSpeed = 0;

    DESCRIBE(SchoolFixedLandingBullet, (SchoolClimbBullet))
};

// Bounces along the road. MoveParams: horizontal speed, jump speed, downward acceleration.
class SchoolJumpBullet : public SchoolMoveBullet {
  public:
    void OnStart(const ShotOrigin& origin) override;

    float MoveSpeed() const override { return MoveParam(0); }

    float YSpeed() const { return MoveParam(1); }

    float YAcc() const { return MoveParam(2); }

    void BaseMove() override;
    void ContactBegan(Engine::Collider& other) override;

  private:
    Vec3 BaseMoveDir = Vec3::Forward;
    float ClimbSpeed = 0; // upwards

    DESCRIBE(SchoolJumpBullet, (SchoolMoveBullet))
};

// Follows the points of the row's CustomTrack. MoveParams: sideways scale, forward scale, number of loops.
class SchoolCustomBullet : public SchoolMoveBullet {
  public:
    void OnStart(const ShotOrigin& origin) override;
    void BaseMove() override;

    float nScaleX() const { return MoveParam(0, 1); }

    float nScaleY() const { return MoveParam(1, 1); }

    float nLoop() const { return MoveParam(2, 1); }

  private:
    // Starts the track anew from where the bullet is, as if it stood on that point.
    void BeginLoop(int index);

    std::vector<Vec3> track; // scaled, and turned as the bullet faced at its start
    Vec3 start;              // of the current loop
    float moveTime = 0;      // seconds spent in it
    float oneTime = 0;       // seconds of one loop
    int lastIndex = -1;      // the point where the bullet is
    float pointFraction = 0; // of the way to the next point

    DESCRIBE(SchoolCustomBullet, (SchoolMoveBullet))
};
} // namespace Game
