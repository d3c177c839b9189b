#pragma once
#include "game/combat/bullets/SchoolMoveBullet.h"

namespace Game {
class SchoolLightning;

// The head of a beam from the launcher's spawn point. It flies to the ground, sweeps along it while it steers round
// walls and casts the row's carry skill, and pulls the beam in at the end of its life.
class SchoolRayBullet : public SchoolMoveBullet {
  public:
    enum class SweepDirection { TowardsEnemy, LauncherForward, SpawnPointForward };

    float Step1Len() const { return MoveParam(0); } // seconds of the flight to the ground

    float Step2Speed() const { return MoveParam(1); } // metres a second of the sweep

    float Step2SkillDelay() const { return MoveParam(2); } // seconds between two casts of the carry skill

    float Step2EndLen() const { return MoveParam(3); } // seconds of pulling the beam in

    SweepDirection step2DirType() const; // the fifth of the MoveParams

    void Init() override;
    void OnStart(const ShotOrigin& origin) override;
    void _Destroy() override;
    // Starts to pull the beam in; the bullet ends after that.
    void EndBullet() override;

    void DoSetLandingPos(std::optional<Vec3> TargetPos) override { Step1Landing = TargetPos; }

    bool isCanBindStorm() const override;

    float MoveSpeed() const override { return IsStep1 ? Step1Speed : Step2Speed(); }

    void BaseMove() override;

    void ContactBegan(Engine::Collider& other) override {}

    void ContactLasts(Engine::Collider& other) override;

    // Moves one step in the clear direction that is nearest to the present one.
    void MoveWithAutoTurn();

  private:
    void MakeGroundEffect();
    void PlaceGroundEffect(Vec3 ground);
    void BeginSweep();
    void FaceEnemy();
    void Sweep();

    bool IsStep1 = false;
    float Step1Time = 0; // when the flight to the ground ends
    float Step1Speed = 0;
    std::optional<Vec3> Step1Landing;
    std::optional<Vec3> step2Dir;
    float nNextSkill = 0; // seconds until the next cast
    Engine::Ref<SchoolLightning> Lightning;
    ObjectRef endlineEffect;

    DESCRIBE(SchoolRayBullet, (SchoolMoveBullet))
};

// Names the effect that a ray bullet shows on the ground below its head: a prefab, or else the path of one.
class SchoolRayEndEffect : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> Effect;
    std::string EffectPath;

    DESCRIBE(SchoolRayEndEffect, (Engine::Component), Effect, EffectPath)
};
} // namespace Game
