#pragma once
#include "core/events/FsmMgr.h"
#include "engine/math/Curve.h"
#include "engine/routine/Event.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include <array>
#include <optional>

namespace Engine {
class Animator;
}

namespace Game {
class CameraDarkenRender;

// The camera rig of a battle, on the level's GameMode object:
//
//     this object
//       pivot (cameraParentTrans)          follows the squad
//         realCamera (cameraRealTrans)     the pose that the camera strives for
//         main camera (cameraTrans)
//           Highlight Camera               draws chosen units over a darkened scene
//
// It also turns the joysticks' screen directions into world directions for the fight's input. Following is in
// FightingCamera.cpp; skill animations, scripted moves, darkening, shakes and end views are in FightingCameraViews.cpp.
class FightingCamera : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Vec2 = Engine::Vec2;
    using Vec3 = Engine::Vec3;
    using JoystickHandler = Engine::Event<void(Vec3)>; // a world direction, or zero

    DEFINE_NESTED_ENUM(CameraAction, int, Sp3cCameraState, Sp9cCameraState)

    static constexpr float DefaultNearPlane = 0.3f;
    static constexpr float DefaultFarPlane = 1000;

    // The rig

    // Builds the pivot from the level's camera prefab and hangs the main camera below it.
    void InitCamera();

    // Sets the pose that the next InitCamera starts from.
    void SetDefaultTrans(const ObjectPtr& trans) { defaultTrans = trans; }

    const Engine::Ref<Engine::Camera>& GetCamera() const { return mainCamera; }

    void SetCameraFOV(float fov);
    void SetClippingPlanes(float near, float far);
    void SetDefaultClippingPlanes();
    void RecoverClippingPlanes();

    // Input

    // Listens to FightJoystick until this component is destroyed.
    void BindInput();
    void OnMove(Vec2 dir);
    void OnMoveStop();
    void OnFight(Vec2 dir);
    void OnFightStop();

    // Convert between a direction on the screen and one on the ground. The results have length 1 or 0.
    Vec3 GetRealDirection(Vec2 dir) const;
    Vec2 GetScreenDirection(Vec3 dir) const;

    // The same for any camera's object.
    static Vec2 ScreenDirection(const ObjectPtr& camera, Vec3 dir);

    // Following

    // Makes the camera strive for the pose of an object; null unlocks it.
    void LockTransform(const ObjectPtr& target) { lockTrans = target; }

    // Puts the pivot at a place at once.
    void MoveTo(Vec3 pos);

    bool IsLookCenterMode() const { return LookCenterMode >= 1 && LookCenterMode <= 3; }

    // The oldest of the squad's last ten positions; setting it records a new one.
    std::optional<Vec3> delayPlayerPos() const;
    void SetDelayPlayerPos(Vec3 position);

    // Returns where the squad was half a second ago, smoothed between physics steps.
    std::optional<Vec3> GetDelayPos() const;

    // Moves one frame towards a view of both the squad and its targets. Returns false if there is nothing to look at.
    bool CameraLookBoss();

    // The steps of the follow, which the online states run, too.
    void SampleDelayLine();
    void FollowPlayer();
    void FollowLookCenter();

    // Special views

    // Hides the HUD and lets an animated rig carry the camera until its animation ends.
    void PlayCameraAnimator(const std::string& path);

    // Sets how long the flight back from such an animation takes; 0 jumps.
    void SetCameraRecover(float smoothTime) { cameraSmoothTime = smoothTime; }

    void ResetCamera();

    // `moveTime` maps seconds to the share of the way. A field of view of 0 means the normal one.
    void MoveToCamera(const ObjectPtr& tPos, const Engine::Curve& moveTime, float _fov);
    void MoveToCamera(Vec3 Pos, Engine::Rotation rot, const Engine::Curve& moveTime, float _fov);
    void MoveBackCamera(const Engine::Curve& moveTime, float _fov);
    void UpdateMoveCamera(float deltaTime);

    // Darkens all but the highlighted units. A factor of 1 is no darkening.
    void DarkenCamera(const Engine::Curve& curve);
    void DarkenCamera(float duration, float darken);
    void RecoverCamera(float duration);
    void FadeCamera(float duration, float darken);
    void FadeCameraComplete();

    // A shake is dropped during a scripted move, and when a longer one is running.
    void ShakeCamera(float strength, float time, int vibrato, float randomness, bool fadeout, bool IsInDependentOfTime);
    void ShakeCameraByDirection(Vec3 direction, float time, int vibrato, float randomness, bool fadeout,
                                bool IsInDependentOfTime);
    void CancelShakeCamera();

    // Flies towards the level's last kill in slow motion.
    void SetMainCameraPos(Vec3 mospos, Engine::Rotation roa);

    // Moves to the view at the end of a level, in which the girls face the camera.
    void LookAtCamera(bool isPass);

    // Turns the camera to the squad's centre.
    void changeRoa();

    void Created() override;
    void Frame() override;
    void PhysicsStep() override;
    void Destroyed() override;

    static inline JoystickHandler On_JoystickMove;
    static inline JoystickHandler On_JoystickAttackStart;
    static inline JoystickHandler On_JoystickAttackEnd;

    // How the view of the targets is framed. Distances are in metres.
    static inline float CameraMovePara = 0.382f; // share of the way to the targets at which the focus lies
    static inline float CameraPullUpPara = 2.5f; // how strongly the camera backs off
    static inline float DisAnchor = 4;           // the distance at which it doesn't
    static inline float ClosestDis = 1;
    static inline float LongtestDis = 7;

    // The last-kill view. Times are real seconds.
    static inline float TimeScaleRate = 0.2f;
    static inline float MoveToTime = 0.8f;
    static inline float ReturnTime = 0.8f;
    static inline float AllMoveTime = 4;
    static inline float ChangeKey = 0.5f; // the part of the curve that the flight plays
    static inline int FakeId = 0;         // a row of FakeMotionInfo
    static inline Vec3 MoveToPos;
    static inline Vec3 MoveToBeginPos;

    ObjectPtr playerTrans; // the local squad's centre
    ObjectPtr cameraParentTrans;
    ObjectPtr cameraRealTrans;
    ObjectPtr cameraTrans;
    ObjectPtr cameraAnimParentTrans; // free for scripts
    float mainCameraFov = 0;         // the normal field of view

    bool notUpdateCameraPos = false; // stops the normal follow
    bool notMoveCamera = false;      // an animation or scripted move owns the camera
    bool LockCamera = false;         // stops the view of the targets

    // Written by the squad in every frame.
    ObjectPtr boss; // the girl or target farthest from the focus
    Vec3 VectorSum; // the mean position of the targets
    bool haveTarget = false;
    float nearDis = 2; // scales the backing off

    // See LookCenterControl.
    int LookCenterMode = 0;
    ObjectPtr CenterTrans;
    float Dis_LookPointToTarget = 0;
    float Dis_CamToTarget_L = 0;
    float Mode3Para = 0;
    float LookCenter_CamHeight = 0;

    Engine::Curve curveCameraDarken;
    float ShakeRemainTime = 0;
    bool isEnd = false;   // an end view has frozen the follow
    bool EndMove = false; // the last-kill flight runs

    DESCRIBE_CLASS(FightingCamera, (Engine::Component)) {
        using Self = FightingCamera;
        using Engine::Curve;
        using Engine::Overload;
        MEMBERS(Self, InitCamera, SetDefaultTrans, GetCamera, SetCameraFOV, SetClippingPlanes, SetDefaultClippingPlanes,
                RecoverClippingPlanes, BindInput, OnMove, OnMoveStop, OnFight, OnFightStop, GetRealDirection,
                GetScreenDirection, LockTransform, MoveTo, GetDelayPos, CameraLookBoss)
        MEMBERS(Self, PlayCameraAnimator, SetCameraRecover, ResetCamera, MoveBackCamera, UpdateMoveCamera,
                RecoverCamera, FadeCamera, FadeCameraComplete, ShakeCamera, ShakeCameraByDirection, CancelShakeCamera,
                SetMainCameraPos, LookAtCamera, changeRoa)
        d.Member("MoveToCamera", Overload<void(const ObjectPtr&, const Curve&, float)>(&Self::MoveToCamera));
        d.Member("MoveToCamera", Overload<void(Vec3, Engine::Rotation, const Curve&, float)>(&Self::MoveToCamera));
        d.Member("DarkenCamera", Overload<void(const Curve&)>(&Self::DarkenCamera));
        d.Member("DarkenCamera", Overload<void(float, float)>(&Self::DarkenCamera));
        d.Property("IsLookCenterMode", &Self::IsLookCenterMode);
        d.Property("delayPlayerPos", &Self::delayPlayerPos, &Self::SetDelayPlayerPos);

        MEMBERS(Self, On_JoystickMove, On_JoystickAttackStart, On_JoystickAttackEnd, CameraMovePara, CameraPullUpPara,
                DisAnchor, ClosestDis, LongtestDis, TimeScaleRate, MoveToTime, ReturnTime, AllMoveTime, ChangeKey,
                FakeId, MoveToPos, MoveToBeginPos)
        MEMBERS(Self, playerTrans, cameraParentTrans, cameraRealTrans, cameraTrans, cameraAnimParentTrans,
                mainCameraFov, notUpdateCameraPos, notMoveCamera, LockCamera, boss, VectorSum, haveTarget, nearDis)
        MEMBERS(Self, LookCenterMode, CenterTrans, Dis_LookPointToTarget, Dis_CamToTarget_L, Mode3Para,
                LookCenter_CamHeight, curveCameraDarken, ShakeRemainTime, isEnd, EndMove, defaultTrans, lockTrans)
    }

  private:
    // The squad's positions at the last physics steps.
    struct DelayLine {
        std::array<Vec3, 10> positions; // oldest first
        bool isFilled = false;
        float sampleTime = 0;
    };

    struct ScriptedMove {
        Engine::Curve time;
        Vec3 fromPosition;
        Engine::Rotation fromRotation;
        Vec3 toPosition;
        Engine::Rotation toRotation;
        float fov = 0;
        float elapsed = 0;
        bool isBack = false; // towards realCamera
    };

    struct Fade {
        bool followsCurve = false; // curveCameraDarken; else it runs straight from `from` to `to`
        float from = 1;
        float to = 1;
        float seconds = 0;
        float elapsed = 0;
    };

    void InitFsm();
    void ChooseState();
    void Follow();
    void FollowWithAnimation();
    void ApplyShake();
    void PlaceCameraAtRest();

    Engine::Ref<Engine::Animator> LoadSkillAnimation(const std::string& path);
    Engine::Routine EndSkillAnimationWhenOver();
    void BeginMove(ScriptedMove next);
    void BeginFade(Fade next);
    void UpdateFade();
    void ReadLastKillTuning();
    void UpdateLastKill();
    void EndSlowMotion();

    FsmMgr fsmMgr; // has a current state in online fights only
    Engine::Ref<Engine::Camera> mainCamera;
    Engine::Ref<Engine::Camera> highlightCamera;
    ObjectPtr defaultTrans;
    ObjectPtr lockTrans;
    DelayLine delayLine;
    float saveNearClipPlane = DefaultNearPlane;
    float saveFarClipPlane = DefaultFarPlane;

    SimpleDictionary<std::string, Engine::Ref<Engine::Animator>> skillCamAnims; // by prefab path
    Engine::Ref<Engine::Animator> animator;                                     // the one that played last
    bool isAnimating = false;
    float cameraSmoothTime = 0.5f;
    std::optional<ScriptedMove> move;

    Engine::Ref<CameraDarkenRender> cdr;
    std::optional<Fade> fade;
    float curFade = 1;

    Engine::Tween tweenCameraShake;
    Vec3 catchShakePos;   // the shake's present offset
    Vec3 ShakeVectorTemp; // the offset that the camera has already

    float nowEndMoveTime = 0;
    bool isSlowMotion = false;
};
} // namespace Game
