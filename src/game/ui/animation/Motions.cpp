/*
 * Moves and turns scene objects frame by frame, without tweens. The spiral and the flight each
 * have a start method that raises a flag, and their Frame works while it is set and clears it on
 * arrival. The other two need no start: one turns in each frame, the other draws its angles on
 * activation.
 */
#include "game/ui/animation/Motions.h"
#include "core/Lua.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/utils/Utils.h"

REGISTER(Game::CircleRotate, Game::TransformObjectRotation, Game::TransformObjectRotation::Range, Game::ScrewMove,
         Game::EffectFly)

using namespace Engine;

namespace Game {
void CircleRotate::Frame() {
    const float angle = degreePreSecond * Time::RealDelta();
    Object()->Turn({axis == Axis::X ? angle : 0, axis == Axis::Y ? angle : 0, axis == Axis::Z ? angle : 0});
}

void TransformObjectRotation::Enabled() {
    const auto draw = [](bool isDrawn, Range range) {
        return isDrawn ? static_cast<float>(Random::Int(range.Min, range.Max)) : 0.0f;
    };
    Object()->SetAngles({draw(X, XRange), draw(Y, YRange), draw(Z, ZRange)});
}

void ScrewMove::DoStart() {
    if (!_surround) return;
    _isStart = _isDo = true;
    // Recorded once, so a second start in mid-spiral doesn't replace the place that ReSetAll
    // returns to.
    if (!origin) origin = {_surround->LocalPosition(), _value};
}

void ScrewMove::ReSetAll() {
    if (!std::exchange(_isDo, false)) return;
    _isStart = false;
    // `_isDo` is set only together with an origin, so there is one to read here.
    _value = origin->value;
    if (_surround) _surround->SetLocalPosition(origin->localPosition);
}

void ScrewMove::Frame() {
    constexpr float degreesPerAngle = 50;
    constexpr float perCent = 0.01f;
    if (!_isStart || !_surround) return;

    // The share falls faster as it shrinks: by default 20 per cent a second at 1, 30 at 0.5 and 40
    // near 0.
    _value -= Lerp(_maxspeed, _speed, _value) * Time::Delta() * perCent;
    const float radius = Lerp(0, Distance(origin->localPosition, _centerPosition), _value);
    const Rotation turn = Rotation::FromAngles({0, 0, _angle * Time::Delta() * degreesPerAngle});
    // Only the direction is taken from the present place. The length comes from the share, so
    // errors in it don't add up.
    const Vec3 direction = (turn * (_surround->LocalPosition() - _centerPosition)).Normalized();

    _surround->SetLocalPosition(_centerPosition + direction * radius);
    _isStart = !Near(_surround->LocalPosition(), _centerPosition);
}

void EffectFly::SetPos(Vec3 start, Vec3 middle, Vec3 end) {
    SetPos(start, middle, end, Pd);
    // Must follow the call, which sets 4. Passing Pd on leaves that point as it was.
    orderNumber = 3;
}

void EffectFly::SetPos(Vec3 start, Vec3 middle1, Vec3 middle2, Vec3 end) {
    Pa = start;
    Pb = middle1;
    Pc = middle2;
    Pd = end;
    orderNumber = 4;
}

void EffectFly::SetStart() {
    elapesTime = 0;
    isFlying = true;
}

void EffectFly::Enabled() {
    if (enableFly) SetStart();
}

void EffectFly::Frame() {
    constexpr float arrivalDistance = 0.1f;
    if (!isFlying || totaltime <= 0) return;

    const bool isCubic = orderNumber == 4;
    // After 0.5 of 2 seconds the share is 0.25. The clamp holds the object at the end of the
    // curve.
    const float share = Clamp01(elapesTime / totaltime);
    Object()->SetPosition(isCubic ? Utils::CalBesselLinePosition(share, Pa, Pb, Pc, Pd)
                                  : Utils::CalBesselLinePosition(share, Pa, Pb, Pc));
    elapesTime += Time::Delta();

    if (Distance(Object()->Position(), isCubic ? Pd : Pc) > arrivalDistance) return;
    isFlying = false; // first, so that a listener can start the next flight
    FlyOver();
}

void EffectFly::FlyOver() {
    // Copied first, because EndCall may set another name for the next flight.
    const std::string function = luaFuncName;
    EndCall();
    if (!function.empty()) Lua::Call(function);
}
} // namespace Game
