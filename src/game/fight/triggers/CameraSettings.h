#pragma once
#include "engine/scene/Component.h"

// Components with which a level's scene tunes the fight camera when it starts.

// Makes the camera look at a centre, usually a boss.
class SetCenterMode : public Engine::Component {
  public:
    int LookMode = 1;
    float Dis_LookPointToTarget = 0;
    float Dis_CamToTarget_L = 0;
    float Cam_Height = 0;
    float Mode3Para = 0;
    Engine::Ref<Engine::SceneObject> boss;

    void Started() override;

    DESCRIBE(SetCenterMode, (Engine::Component), LookMode, Dis_LookPointToTarget, Dis_CamToTarget_L, Cam_Height,
             Mode3Para, boss)
};

// Sets the clipping planes and the framing. Despite its name it re-parents nothing.
class SetParent : public Engine::Component {
  public:
    float Near = 0.3f;
    float Far = 1000;
    float CameraMovePara = 0.382f;
    float CameraPullUpPara = 2.5f;

    void Started() override;

    DESCRIBE(SetParent, (Engine::Component), Near, Far, CameraMovePara, CameraPullUpPara)
};
