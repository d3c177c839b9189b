#pragma once
#include "engine/math/Vec.h"
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include <optional>

namespace Game {
// Turns its object steadily about one of its own axes, also while the game is paused.
class CircleRotate : public Engine::Component {
  public:
    DEFINE_NESTED_ENUM(Axis, int, X, Y, Z)

    float degreePreSecond = 10;
    Axis axis = Axis::Z;

    void Frame() override;

    DESCRIBE(CircleRotate, (Engine::Component), degreePreSecond, axis)
};

// Gives its object random whole angles at each activation. The other axes get 0.
class TransformObjectRotation : public Engine::Component {
  public:
    struct Range {
        int Min = 0;   // degrees
        int Max = 360; // excluded

        DESCRIBE(Range, (), Min, Max)
    };

    bool X = false;
    bool Y = false;
    bool Z = false;
    Range XRange;
    Range YRange;
    Range ZRange;

    void Enabled() override;

    DESCRIBE(TransformObjectRotation, (Engine::Component), X, Y, Z, XRange, YRange, ZRange)
};

// Draws an object to a centre in a shrinking spiral about the z axis.
class ScrewMove : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> _surround; // is moved
    Engine::Vec3 _centerPosition;               // in the space of its parent
    float _speed = 20;                          // per cent of the way a second, at the start
    float _maxspeed = 40;                       // … and at the centre
    float _angle = 5;                           // it turns by 50 times so many degrees a second
    float _value = 1;                           // the share of the way that is left

    void DoStart();
    // Stops, and puts the object back where it first started.
    void ReSetAll();

    void Frame() override;

  private:
    struct Origin {
        Engine::Vec3 localPosition;
        float value = 1;
    };

    std::optional<Origin> origin; // of the first start
    bool _isStart = false;
    bool _isDo = false; // there is a start to undo

    DESCRIBE(ScrewMove, (Engine::Component), _surround, _centerPosition, _speed, _maxspeed, _angle, _value, DoStart,
             ReSetAll)
};

// Flies its object along a Bézier curve of three or four points of the world, and reports the arrival.
class EffectFly : public Engine::Component {
  public:
    bool enableFly = true; // at each activation
    int orderNumber = 3;   // how many of the points count
    Engine::Vec3 Pa;
    Engine::Vec3 Pb;
    Engine::Vec3 Pc;
    Engine::Vec3 Pd;
    float totaltime = 2; // seconds
    std::string luaFuncName;
    Engine::Callback<void()> EndCall;

    void SetPos(Engine::Vec3 start, Engine::Vec3 middle, Engine::Vec3 end);
    void SetPos(Engine::Vec3 start, Engine::Vec3 middle1, Engine::Vec3 middle2, Engine::Vec3 end);

    void SetFlyTime(float time) { totaltime = time; }

    void SetLuaFuncName(std::string name) { luaFuncName = std::move(name); }

    void SetEndCall(Engine::Callback<void()> fun) { EndCall = std::move(fun); }

    void SetStart();
    // Runs `EndCall`, then the script function.
    void FlyOver();

    void Enabled() override;
    void Frame() override;

  private:
    float elapesTime = 0;
    bool isFlying = false;

    DESCRIBE_CLASS(EffectFly, (Engine::Component)) {
        using Engine::Vec3;
        MEMBERS(EffectFly, enableFly, orderNumber, Pa, Pb, Pc, Pd, totaltime, luaFuncName, EndCall, SetFlyTime,
                SetLuaFuncName, SetEndCall, SetStart, FlyOver)
        d.Member("SetPos", Engine::Overload<void(Vec3, Vec3, Vec3)>(&EffectFly::SetPos));
        d.Member("SetPos", Engine::Overload<void(Vec3, Vec3, Vec3, Vec3)>(&EffectFly::SetPos));
    }
};
} // namespace Game
