/*
 * Turns a press on the stick, or an offset set from code, into the shared events onMove and
 * onMoveStop. A press stores its pointer data, and Frame steers from that until release, loss of
 * focus or disabling clears it. The static methods work on the instance that was created last.
 */
#include "features/cafe/control/GirlJoystick.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/ui/UiRect.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

using namespace Engine;

REGISTER(GirlJoystick)

void GirlJoystick::Created() {
    stick.Init(Object());
    Ins = this;
    const auto panel = Game::EventTriggerListener::Get(stick.Panel()->Object());
    panel->onPointerDown.Add(this, &GirlJoystick::OnMovePointerDown);
    panel->onDrag.Add(this, &GirlJoystick::OnMoveDrag);
    panel->onPointerUp.Add(this, &GirlJoystick::OnMovePointerUp);
}

Vec2 GirlJoystick::GetMoveOffset() { return Ins ? Ins->stick.Offset() : Vec2(); }

float GirlJoystick::GetMoveAngle() {
    const Vec2 offset = GetMoveOffset();
    // At rest there is no direction, and -1 keeps that apart from a real angle of 0.
    return offset == Vec2() ? -1 : OffsetToAngle(offset);
}

void GirlJoystick::SetMoveOffset(Vec2 offset) {
    if (!Ins || !Ins->IsActive()) return;
    Ins->stick.Show(offset);
    if (offset == Vec2())
        onMoveStop();
    else
        onMove(offset.Normalized());
}

void GirlJoystick::StopMove() {
    if (Ins) Ins->OnMovePointerUp(nullptr);
}

void GirlJoystick::OnMovePointerDown(Pointer data) {
    if (!data) return;
    moveData = data;
    onMove(stick.Follow(*data));
    stick.ShowArrow();
}

void GirlJoystick::OnMoveDrag(Pointer data) {
    // A drag only renews the data, and Frame does the steering. One that arrives after StopMove is
    // ignored, so it can't start the movement again.
    if (moveData && data) moveData = std::move(data);
}

void GirlJoystick::OnMovePointerUp(Pointer) {
    moveData = nullptr;
    if (stick) stick.Release();
    onMoveStop();
}

void GirlJoystick::Frame() {
    if (moveData) {
        onMove(stick.Follow(*moveData));
        return;
    }
    // Keys move the knob without raising onMove: on a panel 200 wide, a full key puts it 100 from
    // the middle.
    const Vec2 keys(Input::Axis("Horizontal"), Input::Axis("Vertical"));
    stick.Knob()->SetAnchoredPosition(keys * (stick.Panel()->Width() / 2));
}

void GirlJoystick::FocusChanged(bool) { StopMove(); }

void GirlJoystick::Disabled() { OnMovePointerUp(nullptr); }
