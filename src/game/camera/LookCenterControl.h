#pragma once
#include "core/events/FsmMgr.h"
#include "engine/scene/SceneObject.h"
#include <optional>

namespace Game {
class FightingCamera;

// Keeps a camera on the line from a centre, such as a boss, through the player, and lets it look along that line.
// Mode 1 measures its distance from the centre and mode 2 from the player; in mode 3 it is measured from the centre and
// grows with the player's own distance.
class LookCenterControl {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // Does nothing without `playerPos` or a centre.
    static void UpdatePos(const ObjectPtr& cameraTrans, const ObjectPtr& player, std::optional<Engine::Vec3> playerPos,
                          const ObjectPtr& boss, int LookCenterMode, const ObjectPtr& CenterTrans,
                          float Dis_LookPointToTarget, float Dis_CamToTarget_L, float LookCenter_CamHeight,
                          float Mode3Para);

    // Moves a fifth of the way, whatever the length of the frame.
    static void interpolation(const ObjectPtr& CamTrans, Engine::Vec3 TargetPos, Engine::Vec3 LookPos);

    static void SetIsInMoveSkill() { IsInMoveSkill = true; }

    static inline bool IsInMoveSkill = false;

    DESCRIBE(LookCenterControl, (), UpdatePos, interpolation, SetIsInMoveSkill, IsInMoveSkill)
};

// What the two states of the camera in online fights have in common.
class FightCameraState : public GameState {
  public:
    void OnFixedUpdate() override;

  protected:
    Engine::Ref<FightingCamera> cameraIns() const;
};

// Follows the squad, and heeds neither locks nor scripted moves.
class Sp3cCameraState final : public FightCameraState {
  public:
    void OnUpdate() override;
};

// Circles the look centre.
class Sp9cCameraState final : public FightCameraState {
  public:
    void OnUpdate() override;
};
} // namespace Game
