#pragma once
#include "game/combat/bullets/SchoolMoveBullet.h"

namespace Game {
class SchoolChain;

// Flies out for the row's life time, then back, and drags the first unit that it hit on the way out to its launcher.
// MoveParams: outward speed, return speed.
class SchoolHookBullet : public SchoolMoveBullet {
  public:
    void Init() override;
    void OnStart(const ShotOrigin& origin) override;
    // Far from the start of its chain, this only turns the hook back.
    void _Destroy() override;
    void OnHitObstruct(const Engine::Ref<Engine::Collider>& col) override;
    void OnHitNPC(const ObjectRef& NpcObj) override;

    float MoveSpeed() const override { return bGoForward ? ForwardSpeed : BackSpped; }

    void BaseMove() override;

    void DoCatchObj(const UnitRef& NpcCon);

  private:
    void FlyBack();
    void DragCatch();
    // Returns the object where the chain starts; null without a chain.
    ObjectRef ChainStart() const;

    float GoForwardTime = 0; // when the outward flight ends
    float ForwardSpeed = 0;
    float BackSpped = 0;
    bool bGoForward = false;
    ObjectRef CatchObj;
    float sqrDesDis = 0; // squared distance from the launcher at which the catch is delivered
    Engine::Ref<SchoolChain> Chain;

    DESCRIBE(SchoolHookBullet, (SchoolMoveBullet), DoCatchObj)
};
} // namespace Game
