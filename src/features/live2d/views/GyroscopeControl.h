#pragma once
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

// Lets layers of a picture follow the tilt of the device. When it rests, they glide back to the centre.
class GyroscopeControl : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    DEFINE_NESTED_ENUM(MoveState, int, Stop, Moving, BackCenter)

    struct ObjMove {
        std::vector<ObjectPtr> groupMove;
        float scale = 0; // how far they follow
        DESCRIBE(ObjMove, (), groupMove, scale)
    };

    std::vector<ObjMove> LayerMove;
    bool haveLive2D = false; // the object "Live2D" follows as well, once there is one
    bool IsOpen = true;
    float Live2DMoveScale = 0.35f;
    float scope = 3;        // multiplies the tilt
    float maxDev = 18;      // the greatest tilt, before that
    float isDirSame = 1;    // -1 moves the other way
    float resetTime = 0.3f; // seconds to the centre
    float moveSmooth = 5;

    void SetOpen(bool set) { IsOpen = set; }

    bool CanUse() const { return IsOpen && haveGyroscope; }

    virtual void OnInitGyro();
    virtual void FindLive2DInvoke();
    virtual void FindLive2DCancel();
    virtual void OnUpdate();
    virtual void DoLayerMove(Engine::Vec3 Pian);
    virtual void OnLeave();

    void FindLive2D();

    void Enabled() override { OnInitGyro(); }

    void Frame() override { OnUpdate(); }

    void Disabled() override { OnLeave(); }

  protected:
    // Moves an object a part of its way.
    void Follow(const ObjectPtr& object, Engine::Vec3 to) const;

  private:
    void Move();
    void BackToCenter();

    bool haveGyroscope = false;
    MoveState moveState = MoveState::Stop;
    Engine::Vec3 allPian; // the tilt
    Engine::Tween tween;
    ObjectPtr Live2D;

    DESCRIBE_CLASS(GyroscopeControl, (Engine::Component)) {
        MEMBERS(GyroscopeControl, LayerMove, haveLive2D, IsOpen, Live2DMoveScale, scope, maxDev, isDirSame, resetTime,
                moveSmooth, SetOpen, OnInitGyro, FindLive2DInvoke, FindLive2DCancel, OnUpdate, DoLayerMove, OnLeave,
                FindLive2D)
        d.Property("CanUse", &GyroscopeControl::CanUse);
    }
};
