#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class SchoolBaseController;

// Part of an effect. While that is shown on a unit, the unit has one more bullet spawn point, with a muzzle effect.
class AddBulletSocket : public Engine::Component {
  public:
    using UnitRef = Engine::Ref<SchoolBaseController>;
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    int Idex = 1000; // the spawn point's number
    ObjectRef Socket;
    std::string FireEffPath;
    bool EffUseCtrRotation = false; // the muzzle effect takes the unit's rotation instead of the socket's
    bool EffBindSocet = false;      // the muzzle effect follows the socket's position
    float Face2TargetRadius = 0;    // metres; above 0, the socket faces the nearest enemy within them

    // A unit calls these for each effect object that it shows or removes.
    static void OnAddEffect(const UnitRef& ctr, const ObjectRef& effObj);
    static void OnRemoveEff(const UnitRef& ctr, const ObjectRef& effObj);

    void DoAdd(const UnitRef& ctr);
    void DoRemove();
    void OnSpawnBullet(int nSocketId);

    void Frame() override;

  private:
    bool IsSpawnPoint() const;
    // Returns where the enemy in range stands that is nearest to the unit; without one, where the unit does.
    Engine::Vec3 NearestEnemyPosition() const;

    UnitRef mCtr;
    float lastFindTime = 0;

    DESCRIBE(AddBulletSocket, (Engine::Component), Idex, Socket, FireEffPath, EffUseCtrRotation, EffBindSocet,
             Face2TargetRadius)
};
