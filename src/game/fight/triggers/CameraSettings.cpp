/*
 * Hands the values stored in a level's scene to the fight camera once, at the start, so later
 * changes to these components do not reach it.
 */
#include "game/fight/triggers/CameraSettings.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "game/camera/FightingCamera.h"
#include "game/fight/level/GameMode.h"

using Game::FightingCamera;

REGISTER(SetCenterMode, SetParent)

namespace {
Engine::Ref<FightingCamera> FightCamera() {
    return Game::GameMode::instance ? Game::GameMode::instance->fightCamera : nullptr;
}
} // namespace

void SetCenterMode::Started() {
    const auto camera = FightCamera();
    // Nothing tries again later: without a camera at this moment the settings are dropped.
    if (!camera) return;

    camera->LookCenterMode = LookMode;
    camera->Dis_LookPointToTarget = Dis_LookPointToTarget;
    camera->Dis_CamToTarget_L = Dis_CamToTarget_L;
    camera->LookCenter_CamHeight = Cam_Height;
    camera->Mode3Para = Mode3Para;
    camera->CenterTrans = boss;
}

void SetParent::Started() {
    if (const auto camera = FightCamera()) camera->SetClippingPlanes(Near, Far);
    // Both are static members, so they are set even without a camera.
    FightingCamera::CameraMovePara = CameraMovePara;
    FightingCamera::CameraPullUpPara = CameraPullUpPara;
}
