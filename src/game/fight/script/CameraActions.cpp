// The level actions that take the fight camera away from the squad, and give it back.
#include "engine/math/Curve.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/camera/FightingCamera.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/script/Game_Base.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/online/FightConfig.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;

namespace {
// Rises from 0 to 1 in so many seconds.
Curve ProgressCurve(float seconds) { return Curve::Smooth({{0, 0}, {seconds, 1}}); }

// How far a timed move has come.
class TimedMove {
  public:
    void Start(float seconds) {
        elapsed = 0;
        curve = seconds > 0 ? ProgressCurve(seconds) : Curve();
    }

    // A move without length or speed is over at once.
    void Start(float distance, float speed) { Start(speed > 0 ? distance / speed : 0); }

    // Adds the frame's time and returns the share, exactly 1 at the end.
    float Advance() {
        elapsed += Time::Delta();
        return elapsed >= curve.LastTime() ? 1 : curve.At(elapsed);
    }

  private:
    Curve curve;
    float elapsed = 0;
};
} // namespace

// Flies the camera to an object, snaps it there, or makes it the object's child.
class Game_CameraMoveTo final : public Game_Base {
  public:
    ObjectParameter MoveToTarget;
    ObjectParameter OrgPos; // the camera's home keeps the squad's offset from this point
    Bindable<bool> MakeCameraChild;
    Bindable<bool> ignoreVertical = false; // a snap keeps the camera's height
    Bindable<bool> ignoreRotation = false;
    Bindable<float> maxSpeed = 10.0f;       // metres a second; 0 or less snaps
    Bindable<bool> needLockCamera = true;   // stops the following until a Game_CameraMoveBack
    Bindable<bool> isSetRealCamera = false; // moves the camera's home too

    void OnEnter() override {
        isMoving = false;
        if (CheckOnlineLevel()) return;
        Game_Base::OnEnter();

        const auto target = MoveToTarget.Get();
        const bool isRoomServer = Online::FightConfig::IsServer() && Online::FightConfig::IsOnline();
        if (isRoomServer || !target || !Camera().cameraTrans) {
            FinishAction();
        } else if (MakeCameraChild.Get()) {
            Attach(target);
            FinishAction();
        } else {
            BeginMove(*target);
        }
    }

    void OnUpdate() override {
        const auto target = MoveToTarget.Get();
        if (target) {
            movetoPos = target->Position();
            movetoRot = target->Rotation();
        }

        const float share = move.Advance();
        if (share < 1)
            Place(Lerp(cameraPos, movetoPos, share), Lerp(cameraRot, movetoRot, share));
        else
            FinishAction();
    }

    void FinishAction() override {
        if (std::exchange(isMoving, false)) Place(movetoPos, movetoRot);
        Game_Base::FinishAction();
    }

    DESCRIBE(Game_CameraMoveTo, (Game_Base), MoveToTarget, OrgPos, MakeCameraChild, ignoreVertical, ignoreRotation,
             maxSpeed, needLockCamera, isSetRealCamera)

  private:
    FightingCamera& Camera() const { return *gameMode->fightCamera; }

    void Attach(const Ref<SceneObject>& target) const {
        Utils::SetParent(target, Camera().cameraTrans, /*bReset=*/true, /*bNotScale=*/false);
        if (isSetRealCamera.Get())
            Utils::SetParent(target, Camera().cameraRealTrans, /*bReset=*/true, /*bNotScale=*/false);
    }

    void BeginMove(const SceneObject& target) {
        const auto team = playerTeam();
        if (OrgPos.Get() && team) offset = team->center->Object()->Position() - OrgPos.Get()->Position();

        cameraPos = Camera().cameraTrans->Position();
        cameraRot = Camera().cameraTrans->Rotation();
        movetoPos = target.Position();
        movetoRot = target.Rotation();
        if (ignoreVertical.Get()) movetoPos.y = cameraPos.y;

        isMoving = true;
        if (needLockCamera.Get()) Camera().notUpdateCameraPos = true;
        move.Start(Distance(cameraPos, movetoPos), maxSpeed.Get());
        if (maxSpeed.Get() <= 0) FinishAction();
    }

    void Place(Vec3 position, Rotation rotation) const {
        const auto place = [&](SceneObject& object, Vec3 point) {
            object.SetPosition(point);
            if (!ignoreRotation.Get()) object.SetRotation(rotation);
        };
        if (!Camera().notMoveCamera) place(*Camera().cameraTrans, position);
        if (isSetRealCamera.Get()) place(*Camera().cameraRealTrans, position + offset);
    }

    bool isMoving = false;
    TimedMove move;
    Vec3 cameraPos; // at the start
    Rotation cameraRot;
    Vec3 movetoPos;
    Rotation movetoRot;
    Vec3 offset;
};

// Returns the camera to its home and lets it follow the squad again.
class Game_CameraMoveBack final : public Game_Base {
  public:
    Bindable<float> MoveTime;
    bool isNeedMoveBack = true;
    Bindable<bool> isNeedResetFov = true;

    void OnEnter() override {
        Game_Base::OnEnter();
        elapesTime = 0;
        FightingCamera& camera = *gameMode->fightCamera;
        camera.notUpdateCameraPos = false;
        if (!isNeedMoveBack) return;

        if (MoveTime.Get() > 0) {
            constexpr float MainFov = 0;
            const float fov = isNeedResetFov.Get() ? MainFov : camera.GetCamera()->fieldOfView;
            camera.MoveBackCamera(ProgressCurve(MoveTime.Get()), fov);
            return;
        }
        camera.cameraTrans->SetRotation(camera.cameraRealTrans->Rotation());
        camera.cameraTrans->SetPosition(camera.cameraRealTrans->Position());
        FinishAction();
    }

    void OnUpdate() override {
        elapesTime += Time::Delta();
        if (elapesTime >= MoveTime.Get()) FinishAction();
    }

    DESCRIBE(Game_CameraMoveBack, (Game_Base), MoveTime, isNeedMoveBack, isNeedResetFov)

  private:
    float elapesTime = 0;
};

// Sets the field of view. With a time it glides there from the main one, and holds it until the state is left.
class Game_SetCameraFov final : public Game_Base {
  public:
    Bindable<float> Fov = 35.0f; // degrees; 0 or less is the camera's main one
    Bindable<float> moveTime = 0.0f;

    void OnEnter() override {
        Game_Base::OnEnter();
        const auto camera = gameMode->fightCamera;
        if (camera && Fov.Get() <= 0) Fov.Set(camera->mainCameraFov);
        move.Start(moveTime.Get());
        if (camera && moveTime.Get() > 0) return;

        if (camera) camera->SetCameraFOV(Fov.Get());
        FinishAction();
    }

    void OnUpdate() override {
        FightingCamera& camera = *gameMode->fightCamera;
        camera.SetCameraFOV(Lerp(camera.mainCameraFov, Fov.Get(), move.Advance()));
    }

    DESCRIBE(Game_SetCameraFov, (Game_Base), Fov, moveTime)

  private:
    TimedMove move;
};

// Slides the camera's home to a position relative to its parent.
class Game_SetRealCameraPos final : public Game_Base {
  public:
    Vec3 targetPos;
    float maxSpeed = 0; // metres a second

    void OnEnter() override {
        Game_Base::OnEnter();
        cameraPos = Home().LocalPosition();
        move.Start(Distance(targetPos, cameraPos), maxSpeed);
    }

    void OnUpdate() override {
        const float share = move.Advance();
        Home().SetLocalPosition(share < 1 ? Lerp(cameraPos, targetPos, share) : targetPos);
        if (share >= 1) FinishAction();
    }

    DESCRIBE(Game_SetRealCameraPos, (Game_Base), targetPos, maxSpeed)

  private:
    SceneObject& Home() const { return *gameMode->fightCamera->cameraRealTrans; }

    TimedMove move;
    Vec3 cameraPos; // at the start
};

REGISTER(Game_CameraMoveTo, Game_CameraMoveBack, Game_SetCameraFov, Game_SetRealCameraPos)
