/*
 * Works out where a camera belongs on the line from a centre through the player, moves it part of
 * the way there on each call and aims it along that line. The two online states decide which
 * follow method of the camera runs per update, and share the sampling of its delay line in the
 * fixed update.
 */
#include "game/camera/LookCenterControl.h"
#include "engine/reflect/Register.h"
#include "game/camera/FightingCamera.h"

namespace Game {
using namespace Engine;
REGISTER(LookCenterControl)

constexpr int AroundCenter = 1;
constexpr int BehindPlayer = 2;
constexpr int Widening = 3;
constexpr float SharePerFrame = 0.2f;

void LookCenterControl::UpdatePos(const ObjectPtr& cameraTrans, const ObjectPtr& player, std::optional<Vec3> playerPos,
                                  const ObjectPtr&, int LookCenterMode, const ObjectPtr& CenterTrans,
                                  float Dis_LookPointToTarget, float Dis_CamToTarget_L, float LookCenter_CamHeight,
                                  float Mode3Para) {
    if (!playerPos || !player || !CenterTrans || LookCenterMode < AroundCenter || LookCenterMode > Widening) return;

    // With the player exactly on the centre the direction is zero, so the target falls straight
    // above the anchor.
    const Vec3 outward = player->Position() - CenterTrans->Position();
    const Vec3 direction = outward.Normalized();
    const Vec3 anchor = LookCenterMode == BehindPlayer ? player->Position() : CenterTrans->Position();
    const float distance = Dis_CamToTarget_L + (LookCenterMode == Widening ? outward.Length() * Mode3Para : 0);
    const Vec3 lookPoint = anchor + direction * Dis_LookPointToTarget;

    interpolation(cameraTrans, anchor + direction * distance + Vec3::Up * LookCenter_CamHeight, lookPoint);
    // Aimed from the position just reached, not from the target, so the look point stays in the
    // middle of the view while the camera still lags behind.
    cameraTrans->SetRotation(Rotation::Along(lookPoint - cameraTrans->Position()));
}

void LookCenterControl::interpolation(const ObjectPtr& CamTrans, Vec3 TargetPos, Vec3) {
    CamTrans->SetPosition(Lerp(CamTrans->Position(), TargetPos, SharePerFrame));
}

Ref<FightingCamera> FightCameraState::cameraIns() const { return hostIns.As<Ref<FightingCamera>>(); }

void FightCameraState::OnFixedUpdate() { cameraIns()->SampleDelayLine(); }

void Sp3cCameraState::OnUpdate() { cameraIns()->FollowPlayer(); }

void Sp9cCameraState::OnUpdate() { cameraIns()->FollowLookCenter(); }
} // namespace Game
