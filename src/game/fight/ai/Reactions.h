#pragma once
#include "game/fight/ai/AI_Base.h"
#include <vector>

// The actions of the states that the body sends a monster into: "Hurt", "Break" and "DeathFly". That of "Chaos" is a
// walk, in fight/moves/Walks.h.

// Plays the hurt animation that the body has chosen, and waits for it and for any freeze, paralysis or stun.
class AI_Hurt : public AI_Base {
  public:
    std::string nextState = "Think"; // the event sent afterwards, unless the monster is confused or dead

    // Starts the animation over, except that of a monster that is being thrown.
    void PlayHurtAnim();

    void OnUpdate() override;
    void FinishAction() override;
    void Interrupt(bool isFinal) override;

    bool IsSync() const override { return true; }

  protected:
    void Enter() override;
    void Exit() override;

  private:
    void OnFinish();
    void FinishFunc();

    bool bIsFirst = false; // the animator has not shown the hurt yet
    bool isExit = false;   // OnFinish has run for this entry

    DESCRIBE(AI_Hurt, (AI_Base), nextState, PlayHurtAnim)
};

// Presents a broken guard with effects, a camera shake and slow motion, and sends "Think" once the monster stands.
class AI_Break : public AI_Base {
  public:
    std::vector<std::string> breakStartAnimName; // by stance; the first stands in for missing ones
    std::vector<std::string> breakEndAnimName;
    Engine::Vec3 shakeCamera = Engine::Vec3::One; // its length is the strength
    float shakeCameraTime = 1;                    // seconds; the slow motion begins after it
    int shakeVibrato = 10;
    float shakeRandomness = 90;
    float fakeMotionBlurTime = 0.5f; // seconds
    std::string breakEffPath;
    float breakEffScale = 1;
    std::string breakCameraEffPath = "Particle/monster/mon_120/e_break.prefab";
    float timeScale = 1;    // below 1 for slow motion
    float pauseTime = 0.2f; // seconds of it
    bool bCheckBreakNavMesh = true;

    // Plays the end animation, or finishes at once without one.
    void BreakDownOver();

    void OnUpdate() override;
    void FinishAction() override;

    bool IsSync() const override { return true; }

  protected:
    void Enter() override;

  private:
    bool PlayForStance(const std::vector<std::string>& names) const;
    void ShowEffect() const;
    void ShowCameraEffects() const;

    bool bEnd = false; // the end animation is playing

    DESCRIBE(AI_Break, (AI_Base), breakStartAnimName, breakEndAnimName, shakeCamera, shakeCameraTime, shakeVibrato,
             shakeRandomness, fakeMotionBlurTime, breakEffPath, breakEffScale, breakCameraEffPath, timeScale, pauseTime,
             bCheckBreakNavMesh, BreakDownOver)
};

// Throws a killed monster through the air, and has its body removed afterwards.
class AI_DeathFly : public AI_Base {
  public:
    static constexpr float DefaultFlyTime = 0.7f;

    std::string animName = "deathFly";
    float flyTime = DefaultFlyTime; // seconds
    float flySpeed = 3;             // metres a second; computed on entry
    float flyDeceleration = 0;
    float gravity = 1;
    float FlyDisPre = 1; // the share of flyDistance that it flies

    // Set by the body before the entry.
    Engine::Vec3 flyDir;
    float flyDistance = 0;

    void OnUpdate() override;

    bool IsCanExecuteLogic() override { return character() && controller(); }

  protected:
    void Enter() override;

  private:
    void Move() const;

    float elapedTime = 0;

    DESCRIBE(AI_DeathFly, (AI_Base), animName, flyTime, flySpeed, flyDeceleration, gravity, FlyDisPre, flyDir,
             flyDistance)
};
