/*
 * Turns fingers and keys into the move events that the fight listens to, and keeps the squad's
 * formation in step with them. A press stores its pointer data, a drag only replaces them, and
 * Frame works from the latest, so a finger that rests still raises onMove in each frame. Fingers
 * that were down before the joystick appeared take a path of their own through CheckTouchControll.
 * When the game ends a press, through lost focus, disabling or a changed setting, OnMovePointerUp
 * gets null and leaves the formation as it is.
 */
#include "game/hud/controls/FightJoystick.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiRect.h"
#include "game/config/settings/GameSetting.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FloatJoystick.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/hud/screen/HudTools.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(FightJoystick)

constexpr float GatheredMetres = 3;
constexpr int HuddleUpdates = 10; // for which a squad that has stopped doesn't spread out

// The squad keeps its spacing while it moves, and may huddle once it has stopped.

static void OpenFormation() {
    if (const auto team = Fight::GetLocalTeam()) team->IsOpenTeamVec = true;
}

static void CloseFormation(TeamFighting& team) {
    team.IsOpenTeamVec = false;
    FightJoystick::onMoveStop();
    team.CloseTeamVecTime = HuddleUpdates;
}

// An empty place in the squad counts as gathered, but a squad without a centre doesn't. A single
// girl 4 metres away is enough to keep the formation open.
static bool IsGathered(const TeamFighting& team) {
    return team.center && std::ranges::all_of(team.members, [&](const auto& member) {
               return !member || Distance(member->Position(), team.center->Object()->Position()) <= GatheredMetres;
           });
}

// Life

void FightJoystick::Created() {
    stick.Init(Object());
    Ins = this;

    const auto panel = EventTriggerListener::Get(stick.Panel()->Object());
    panel->onPointerDown.Add(this, &FightJoystick::OnMovePointerDown);
    panel->onDrag.Add(this, &FightJoystick::OnMoveDrag);
    panel->onPointerUp.Add(this, &FightJoystick::OnMovePointerUp);
    // Both regions start hidden because HeedSettings acts only on a difference: with an option off
    // and no component there, it wouldn't touch the region.
    Hud::Show(moveRegion, false);
    Hud::Show(moveskillRegion, false);
    HeedSettings();
}

void FightJoystick::HeedSettings() {
    const bool floats = moveRegion && GameSetting::Instance().FloatJoystick();
    // Whether the component exists is the record of the last setting, so the call costs little in
    // each frame. This relies on the reference reading as null after DestroyNow.
    if (floats != static_cast<bool>(floatJoystick)) {
        // Ends a press that began under the old setting, before UpdateMovePosition would carry it
        // on under the new one.
        if (moveData) OnMovePointerUp(nullptr);
        Hud::Show(moveRegion, floats);
        if (floats) {
            floatJoystick = moveRegion->Add<FloatJoystick>();
            floatJoystick->Init(moveRegion, this);
        } else {
            Scene::DestroyNow(floatJoystick);
        }
    }

    const bool swipes = moveskillRegion && GameSetting::Instance().SlipMoveSkill();
    if (swipes != static_cast<bool>(swipe)) {
        Hud::Show(moveskillRegion, swipes);
        if (swipes) {
            swipe = moveskillRegion->Add<FloatMoveSkill>();
            swipe->Init(moveskillRegion);
        } else {
            Scene::DestroyNow(swipe);
        }
    }
}

void FightJoystick::Enabled() {
    if (stick && Input::HasTouch()) CheckTouchControll();
}

void FightJoystick::Frame() {
    // Comes first, since a changed setting may end the press that the next line reads.
    HeedSettings();
    if (moveData) UpdateMovePosition(*moveData);
    if (earlyFinger) CheckTouchControll();
}

void FightJoystick::FocusChanged(bool) { StopMove(); }

void FightJoystick::Disabled() {
    // Otherwise Enabled would look for this old finger instead of any finger on the panel.
    earlyFinger.reset();
    if (stick) OnMovePointerUp(nullptr);
}

// Questions

Vec2 FightJoystick::GetMoveOffset() { return Ins ? Ins->stick.Offset() : Vec2(); }

float FightJoystick::GetMoveAngle() { return Near(GetMoveOffset(), Vec2()) ? -1 : OffsetToAngle(GetMoveOffset()); }

float FightJoystick::OffsetToAngle(Vec2 offset) { return MoveStick::OffsetToAngle(offset); }

// Keys

void FightJoystick::SetMoveOffset(Vec2 offset) {
    if (!Ins) return;

    const bool isMoving = !Near(offset, Vec2());
    // Only the step from moving to zero closes the formation. Keys that send zero in each frame
    // would otherwise start the huddle's countdown over and over.
    const bool wasMoving = !Near(std::exchange(oldOffset, offset), Vec2());
    if (isMoving)
        OpenFormation();
    else if (const auto team = Fight::GetLocalTeam(); team && wasMoving)
        CloseFormation(*team);
    // The formation follows the keys even while the joystick is hidden; the knob and the move
    // events below need it active.
    if (!Ins->IsActive()) return;

    Ins->stick.Show(offset);
    if (isMoving)
        onMove(offset.Normalized());
    else
        onMoveStop();
}

void FightJoystick::StopMove() {
    if (Ins) Ins->OnMovePointerUp(nullptr);
    // Raised here too, so that movement stops even when there is no joystick. With one, listeners
    // hear it twice.
    onMoveStop();
}

void FightJoystick::StopAttack() { onFightStop(); }

// Fingers

void FightJoystick::OnMovePointerDown(Pointer data) {
    if (!data) return;

    moveData = data;
    UpdateMovePosition(*data);
    ShowPressed();
}

void FightJoystick::OnMoveDrag(Pointer data) {
    // A drag may still arrive after the game has ended the press, and must not bring it back to
    // life.
    if (moveData) moveData = std::move(data);
}

void FightJoystick::OnMovePointerUp(Pointer data) {
    moveData = nullptr;
    stick.Release();
    onMoveStop();

    // Only a release by the player may close the formation, and then only if the squad is already
    // together.
    const auto team = data ? Fight::GetLocalTeam() : nullptr;
    if (team && IsGathered(*team)) CloseFormation(*team);
}

void FightJoystick::ShowPressed() {
    if (!floatJoystick) stick.ShowArrow();
    OpenFormation();
}

void FightJoystick::UpdateMovePosition(const PointerData& data) {
    // The floating panel moves first, so that the knob is then placed against the panel's new
    // position.
    if (floatJoystick && !stick.IsResting(data)) floatJoystick->UpdatePos(Hud::PointerIn(*stick.Panel(), data));
    onMove(stick.Follow(data));
}

Vec2 FightJoystick::MoveKnob(Vec2 point, Vec2 screenPosition) {
    if (floatJoystick) floatJoystick->UpdatePos(point);
    return stick.Follow(point, screenPosition);
}

void FightJoystick::CheckTouchControll() {
    // At first any finger on the panel will do. Once one is chosen, only its number counts, so it
    // may leave the panel and other fingers are ignored.
    const auto touch = std::ranges::find_if(Input::Touches(), [this](const Touch& one) {
        if (one.phase >= TouchPhase::Ended) return false;
        return earlyFinger ? one.finger == *earlyFinger : IsOnPanel(one.position);
    });
    if (touch == Input::Touches().end()) {
        // Empty data rather than null, because here the player has lifted the finger and the
        // formation may close.
        if (earlyFinger) OnMovePointerUp(std::make_shared<PointerData>());
        earlyFinger.reset();
        return;
    }

    earlyFinger = touch->finger;
    onMove(MoveKnob(Panels::LocalPoint(stick.Panel()->Object(), touch->position), touch->position));
    ShowPressed();
}

bool FightJoystick::IsOnPanel(Vec2 screenPosition) const {
    const Vec2 point = Panels::LocalPoint(stick.Panel()->Object(), screenPosition);
    // The panel is a circle: at a width of 200, a point 60 units from the centre is on it, while
    // one at 80 by 80, about 113 away, is not.
    return Distance(point, stick.Panel()->AnchoredPosition()) <= stick.Panel()->Width() / 2;
}
} // namespace Game
