#pragma once
#include "engine/scene/SceneObject.h"

namespace Engine {
class Material;
class Mesh;
} // namespace Engine

namespace Game {
// The wall around the battle royale's safe circle. It moves on between the server's records, and tells the fight screen
// how long the circle stays and whether the local player is outside.
class CircleMeshRender : public Engine::Component {
  public:
    static constexpr int VertCount = 72; // segments
    static constexpr float Height = 12;  // metres

    // Builds the wall around a centre, reaching as far above the local leader as below.
    void UpdateMesh(Engine::Vec3 center, float range);

    void Created() override;
    void PhysicsStep() override;
    void Frame() override;
    void Destroyed() override;

    Engine::Vec3 NowCenter;
    float NowRange = 0;
    Engine::Vec3 NextCenter;
    float NextRange = 0;
    Engine::Vec3 CenterChangeDir;
    float CenterChangeSpeed = 0; // metres a second
    float RangeChangeSpeed = 0;
    float NowRemainTime = 0; // seconds until the shrinking ends; negative: until it begins

    DESCRIBE(CircleMeshRender, (Engine::Component), NowCenter, NowRange, NextCenter, NextRange, NowRemainTime,
             UpdateMesh)

  private:
    static constexpr float RebuildPeriodSeconds = 0.05f;
    static constexpr float TipPeriodSeconds = 1;

    void CheckPlayerIsInDuQuan(Engine::Vec3 leaderPosition) const;

    Engine::Ref<Engine::Mesh> CircleMesh;
    Engine::Ref<Engine::Material> circleMat;
    float secondsToTip = TipPeriodSeconds;
    float secondsToRebuild = RebuildPeriodSeconds;
};

// A client's view of the safe circle: it makes the wall, and moves the music on as the circle shrinks.
class CircleMeshMgr {
  public:
    // Takes over a stage record. `RemainTime` is as in CircleMeshRender.
    void UpdateInfo(Engine::Vec3 center, float Range, Engine::Vec3 TargetCenter, float TargetRange, float RemainTime);

    // Returns null before the first record.
    Engine::Ref<CircleMeshRender> GetRenderer() const { return render; }

    int NowCircleChangeCount = 0; // shrinks that have begun

  private:
    void Init();
    void OnShrinkBegan();

    Engine::Ref<CircleMeshRender> render;
    bool IsCircleChange = false; // the circle has waited since the last shrink
};
} // namespace Game
