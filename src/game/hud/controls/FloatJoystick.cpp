/*
 * Turns touches in two screen regions into movement and swipes. In FloatJoystick, a press moves
 * the hidden joystick under the finger, shows it and hands the press on to FightJoystick;
 * UpdatePos then keeps the latest offset, and the release hides the joystick and may cast the move
 * skill along that offset. FloatMoveSkill compares only the points of press and release. Both use
 * IsSwipe, and in both Init must run first, since it registers the handlers.
 */
#include "game/hud/controls/FloatJoystick.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "game/config/settings/GameSetting.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/controls/UI_FightElemFactor.h"
#include "game/hud/modes/UI_BattleFight.h"
#include "game/hud/screen/HudTools.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(FloatJoystick, FloatMoveSkill)

constexpr float Radius = 150; // canvas units
constexpr float LineThickness = 5;
constexpr float MaxSwipeSeconds = 0.3f;
constexpr float MinSwipeLength = 150;

static bool IsSwipe(Vec2 way, float downTime) {
    // 180 units in 0.25 s are a swipe; 180 in 0.35 s are too slow, and exactly 150 is too short.
    // The length is in the caller's units: the joystick's offset for FloatJoystick, pixels for
    // FloatMoveSkill.
    return Time::Now() - downTime <= MaxSwipeSeconds && way.Length() > MinSwipeLength;
}

void FloatJoystick::Init(const Ref<SceneObject>& MoveJoyRegion, const Ref<FightJoystick>& joy) {
    joystick = joy;
    rectMove = Part<UiRect>(joy->Object(), "Move");
    const auto base = rectMove->Object();
    line = Part<UiRect>(base, "Line");
    images = {Part<Image>(base, "Bg"), Part<Image>(base, "Touch"), Part<Image>(base, "Arrow/Arrow")};
    // Must come before SetMoveOpacity(0) below, or the stored opacities would all be 0 and the
    // joystick could never be shown again.
    std::ranges::transform(images, opacities.begin(), [](const auto& image) { return image->Color().a; });
    images[0]->takesHits = false; // a press begins in the region, also where the hidden joystick lies

    const auto region = EventTriggerListener::Get(MoveJoyRegion);
    region->onPointerDown.Add(this, &FloatJoystick::ShowMoveJoy);
    region->onPointerUp.Add(this, &FloatJoystick::HideMoveJoy);

    Hud::Show(line, false);
    SetMoveOpacity(0);
    if (!GameSetting::Instance().FloatJoystick()) MoveJoyRegion->SetActive(false);
    isMirrored = UI_FightElemFactor::IsSavedMirrored();
    if (isMirrored) MirrorRegion();
}

// Flips the sign of x, so a second call undoes the first. Destroyed relies on this.
void FloatJoystick::MirrorRegion() { Object()->SetLocalPosition(Object()->LocalPosition() * Vec3{-1, 1, 1}); }

void FloatJoystick::Destroyed() {
    // Without Init there is nothing to put back.
    if (!rectMove) return;

    SetMoveOpacity(1);
    Hud::Show(line, false);
    images[0]->takesHits = true;
    // No home means that no press has moved the joystick.
    if (home) Place(home->anchor, home->position);
    if (isMirrored) MirrorRegion();
}

// Both anchors get the same point, and the position counts from it, so the two belong together.
void FloatJoystick::Place(Vec2 anchor, Vec2 position) {
    rectMove->SetAnchorMin(anchor);
    rectMove->SetAnchorMax(anchor);
    rectMove->SetAnchoredPosition(position);
}

void FloatJoystick::SetMoveOpacity(float opacity) {
    // Scales the authored opacity: an image with 0.5 on the prefab gets 0.5 for 1 and 0 for 0.
    for (std::size_t i = 0; i < images.size(); ++i)
        images[i]->SetColor(images[i]->Color().WithAlpha(opacity * opacities[i]));
}

void FloatJoystick::ShowMoveJoy(Pointer data) {
    if (!data || !GameSetting::Instance().FloatJoystick()) return;

    downTime = Time::Now();
    // Stored at the first press only, since by the next one the joystick has already left its
    // place.
    if (!home) home = {rectMove->AnchorMin(), rectMove->AnchoredPosition()};
    // Comes before the press is handed on, so that FightJoystick finds its panel already under the
    // finger.
    Place({0.5f, 0.5f}, Panels::LocalPoint(rectMove->Object()->Parent(), data->position));

    joystick->OnMovePointerDown(data);
    SetMoveOpacity(1);
    Hud::Show(line, true);
}

void FloatJoystick::UpdatePos(Vec2 pos) {
    lastPos = pos;
    const float distance = pos.Length();
    line->Object()->SetLocalAngles({0, 0, Atan2(pos.y, pos.x) * DegreesPerRadian});
    // The line turns to the finger but ends at the radius: an offset of 200 draws it 150 long.
    line->SetSize({std::min(distance, Radius), LineThickness});

    if (distance > Radius) rectMove->SetAnchoredPosition(rectMove->AnchoredPosition() + pos * (distance / Radius - 1));
}

void FloatJoystick::HideMoveJoy(Pointer data) {
    if (!GameSetting::Instance().FloatJoystick()) return;

    // The data is moved away here, so the swipe below works from lastPos and downTime.
    joystick->OnMovePointerUp(std::move(data));
    SetMoveOpacity(0);
    Hud::Show(line, false);

    if (GameSetting::Instance().SlipMoveSkill() && IsSwipe(lastPos, downTime))
        UI_FightProxy::OnUseSkillByIdx(UI_Fight::MoveSkillIndex, lastPos);
    downTime = 0;
}

void FloatMoveSkill::Init(const Ref<SceneObject>& MoveSkillRegion) {
    const auto region = EventTriggerListener::Get(MoveSkillRegion);
    region->onPointerDown.Add(this, &FloatMoveSkill::OnPoinerDown);
    region->onPointerUp.Add(this, &FloatMoveSkill::OnPointerUp);
}

void FloatMoveSkill::OnPoinerDown(Pointer data) {
    if (!data) return;

    downPoint = data->position;
    downTime = Time::Now();
}

static Ref<FightSkillAim> MoveSkillButton() {
    // The battle royale screen goes first where both exist. The result may be null, which
    // OnPointerUp checks.
    if (Online::FightConfig::isEC() && UI_BattleFight::Ins) return UI_BattleFight::Ins->Dodge();
    return UI_Fight::Ins ? UI_Fight::Ins->SkillMove() : nullptr;
}

void FloatMoveSkill::OnPointerUp(Pointer data) {
    // A release without data counts as no movement and so is never a swipe.
    const Vec2 way = data ? data->position - downPoint : Vec2();
    const auto button = MoveSkillButton();
    // IsSwipe stands first so that downTime is cleared on every release, also when the region is
    // inactive or there is no button.
    if (!IsSwipe(way, std::exchange(downTime, 0)) || !Object()->IsActive() || !button) return;

    if (button->IsCD())
        Hud::Tell("ui.UI_Fight.SkillNotReady");
    else
        button->FireSkill(/*isKeybord=*/true, way.Normalized());
}
} // namespace Game
