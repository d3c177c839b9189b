#pragma once
#include "engine/math/Vec.h"
#include "game/fight/script/Game_Base.h"
#include <vector>

// Flies the local squad in an arc to a landing point, and finishes when all girls stand. The nearest girl lands on the
// point, the others a metre from it.
class Game_PlayerJump : public Game_Base {
  public:
    using Vec3 = Engine::Vec3;

    Engine::Bindable<Engine::Ref<Engine::SceneObject>> landPoint;
    Engine::Bindable<Vec3> landPosition; // unless landPoint is set
    float jumpHeight = 1.5f;             // metres above the middle of the straight line
    Engine::Bindable<float> flyTime;     // seconds
    Engine::Bindable<float> delayTime;   // seconds from one girl's take-off to the next
    Engine::Bindable<bool> lookPos;      // they face where they fly
    bool disableColliser = false;        // their colliders are off in the air

    std::string animPath;               // the animator controller of the jump; empty for no animation
    std::string animName;               // its take-off state
    bool waitFirstAnimComplete = false; // the flight waits for that state
    std::string triggerName;            // set on landing

    static Vec3 Bezier(Vec3 P0, Vec3 P1, Vec3 P2, float t);

    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

  private:
    struct JumpInfo {
        enum class Step { Waiting, Flight, Landing, Complete };

        Engine::Ref<SchoolPlayerController> control;
        Vec3 startPosition;
        Vec3 endPosition;
        Step step = Step::Waiting;
        std::uint32_t takeOffTimer = 0;
        bool animJumping = false; // the take-off state has been seen playing
        float curFlyTime = 0;
    };

    void Prepare(JumpInfo& jump, int place);
    void TakeOff(SchoolPlayerController& girl, Vec3 direction) const;
    // Returns true once the girl's flight may start.
    bool CheckJump(JumpInfo& jump) const;
    void Advance(JumpInfo& jump) const;
    void Fly(JumpInfo& jump) const;
    void Land(JumpInfo& jump) const;

    std::vector<JumpInfo> jumpParam;

    DESCRIBE(Game_PlayerJump, (Game_Base), landPoint, landPosition, jumpHeight, flyTime, delayTime, lookPos,
             disableColliser, animPath, animName, waitFirstAnimComplete, triggerName, Bezier)
};
