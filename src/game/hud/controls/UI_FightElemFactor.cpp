/*
 * Places the fight's controls by adding saved offsets to their authored positions, scaling them
 * and, if wanted, mirroring them. The offsets are kept unmirrored, and the sign of x changes only
 * when a position is written or measured on the screen. Outside a fight, Frame also collects
 * touches in one Gesture and turns them into commands for the script screen, which can change the
 * layout through UpdateData. Destroyed then writes back the same task values that ReadControls
 * reads, so the two must agree on order and units.
 */
#include "game/hud/controls/UI_FightElemFactor.h"
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Controls.h"
#include "game/account/Player.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/screen/HudTools.h"
#include "game/maps/Map.h"
#include "game/ui/animation/UIMultipleAnimation.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(UI_FightElemFactor, UI_FightCollider)

namespace {
struct ControlPath {
    const char* usual;
    const char* inBattleRoyale = usual;
};

// The position in this table is the index used for the saved tasks and by the script screen.
// Another order would give a player's saved places to the wrong controls.
constexpr ControlPath ControlPaths[UI_FightElemFactor::maxElement] = {
    {"MoveJoy/Move"},
    {"Content/Shooter/Btns/Skills/Skill1"},
    {"Content/Shooter/Btns/Skills/Skill2"},
    {"Content/Shooter/Btns/Skills/Skill3", "Content/Shooter/Btns/Skills/Dodge"},
    {"Content/Shooter/Btns/Skills/SkillGirl", "Content/Shooter/Btns/Skills/WeaponSwap"},
    {"Content/Shooter/Btns/Skills/Weapon", "Content/Shooter/Btns/Skills/WeaponShot"},
    {"Content/Shooter/Btns/Skills/RegionCancel"},
    {"Top/Support"}};

constexpr int MirroredInside[] = {1, 2, 4, 5, 6}; // the buttons, but not that of the move skill
constexpr int TasksPerControl = 3;
// Tasks are written as whole numbers, so a scale of 1.25 is stored as 12500.
constexpr float SavedScaleUnit = 10000;
constexpr Vec2 Mirror{-1, 1};
constexpr float ReachShare = 0.45f; // of a control's size, from its middle: round ones have empty corners

constexpr int CoveredAnimation = 0;
constexpr int FreeAnimation = 1;

template <class Result = void>
Result CallEditor(std::string_view command, const auto&... arguments) {
    return Lua::Call<Result>("UI.Call", "UI_UserDefined", command, arguments...);
}
} // namespace

// Loading and saving

bool UI_FightElemFactor::IsSavedMirrored() {
    return Player::me && Player::me->GetTaskValue(groupID, StartTaskID - 1) == 1;
}

void UI_FightElemFactor::Started() {
    // Without a player isSettingUI stays false, so Frame and Destroyed do nothing either.
    if (!Player::me) return;

    isSettingUI = !Map::isFight();
    btns = Part<UiRect>(Object(), "Content/Shooter/Btns");
    ReadControls();
    // Must come before SetIsReverse, which also flips the offsets of the colliders found here.
    if (isSettingUI) FindColliders();

    SetIsReverse(IsSavedMirrored());
    Refresh();
    // Comes last, because it measures where Refresh has put each control.
    for (int i = 0; i < maxElement; ++i) BringOntoScreen(i);
}

void UI_FightElemFactor::ReadControls() {
    const bool isBattleRoyale = Object()->Name() == "UI_BattleFight";
    for (int i = 0; i < maxElement; ++i) {
        const auto saved = [&](int part) {
            // Control 1, for example, reads its x, y and scale from tasks 1006, 1007 and 1008.
            return static_cast<float>(Player::me->GetTaskValue(groupID, StartTaskID + i * TasksPerControl + part));
        };

        const auto rect =
            Part<UiRect>(Object(), isBattleRoyale ? ControlPaths[i].inBattleRoyale : ControlPaths[i].usual);
        // A stored 0 stands for the normal scale; taken literally it would shrink the control to
        // nothing.
        const float scale = saved(2) == 0 ? 1 : saved(2) / SavedScaleUnit;
        // The authored position is taken before the first Refresh, while no offset has been added
        // to it yet.
        controls[i] = {rect, rect->AnchoredPosition(), {saved(0), saved(1), scale}};
    }
}

void UI_FightElemFactor::BringOntoScreen(int index) {
    Control& control = controls[index];
    const auto screen = Object()->Get<UiRect>();
    // A control with no offset and normal scale stays where the prefab puts it, even if that is
    // near the edge.
    if (!screen || !control.rect || control.data == Vec3{0, 0, 1}) return;

    // A control 100 wide at scale 1 has a reach of 45, so on a screen 1280 wide its middle may lie
    // up to 595 from the centre. One that is larger than the screen gets a limit of 0 and is
    // centred.
    const float reach = control.rect->Width() * control.data.z * ReachShare;
    const Vec2 limit{std::max(screen->Width() / 2 - reach, 0.0f), std::max(screen->Height() / 2 - reach, 0.0f)};
    const Vec2 place = Object()->ToLocal(control.rect->Object()->Position()).XY();
    const Vec2 inside{Clamp(place.x, -limit.x, limit.x), Clamp(place.y, -limit.y, limit.y)};
    // The step is measured on the screen but added to unmirrored data, so its x is turned round on
    // a mirrored layout.
    const Vec2 step = isReverse ? (inside - place) * Mirror : inside - place;
    control.data += Vec3{step.x, step.y, 0};
    UpdatePosoffsetAndScale(index);
}

void UI_FightElemFactor::Destroyed() {
    if (!isSettingUI || !Player::me) return;

    // Runs through x, y and scale of each control in turn, as ReadControls expects; fractions are
    // lost.
    int task = StartTaskID;
    for (const Control& control : controls)
        for (const float value : {control.data.x, control.data.y, control.data.z * SavedScaleUnit})
            Player::me->SetTaskValue(groupID, task++, Floor(value));
    Player::me->SetTaskValue(groupID, StartTaskID - 1, isReverse ? 1 : 0);
}

// The layout

void UI_FightElemFactor::UpdateData(int index, Vec3 data) {
    const auto slider = Object()->Below<Slider>();
    if (!slider) return;

    controls.at(index).data = {data.x, data.y, Clamp(data.z, slider->Min(), slider->Max())};
    UpdatePosoffsetAndScale(index);
}

void UI_FightElemFactor::Refresh() {
    for (int i = 0; i < maxElement; ++i) UpdatePosoffsetAndScale(i);
}

// A control that this screen lacks is skipped here, which is why UpdatePosoffset and UpdateScale
// can use the rect unchecked.
void UI_FightElemFactor::UpdatePosoffsetAndScale(int index) {
    const Control& control = controls.at(index);
    if (!control.rect) return;

    UpdatePosoffset(index, control.data.XY());
    UpdateScale(index, control.data.z);
    if (const auto button = control.rect->Object()->Get<FightSkillAim>(); button && !isSettingUI)
        button->UpdateOrginal();
}

void UI_FightElemFactor::UpdatePosoffset(int index, Vec2 offset) {
    const Control& control = controls.at(index);
    // Computed afresh from the authored position, so repeated calls don't add up. With 100
    // authored and an offset of -40 the control goes to 60, or to -60 when mirrored.
    const Vec2 position = control.authoredPosition + offset;
    control.rect->SetAnchoredPosition(isReverse ? position * Mirror : position);
}

void UI_FightElemFactor::UpdatePosoffset(int index, float x, float y) { UpdatePosoffset(index, Vec2{x, y}); }

void UI_FightElemFactor::UpdateScale(int index, float scale) {
    controls.at(index).rect->Object()->SetLocalScale(Vec3::One * scale);
}

void UI_FightElemFactor::SetIsReverse(bool value) {
    // The flips below are relative, so doing them twice for the same value would undo them.
    // Without the group the flag stays as it was.
    if (!btns || std::exchange(isReverse, value) == value) return;

    btns->Object()->SetLocalPosition(btns->Object()->LocalPosition() * Vec3{-1, 1, 1});
    for (const int index : MirroredInside) MirrorParts(controls[index].rect->Object());
}

// Flips the direct children and the collider. On a fight screen no colliders are collected, so
// there the lookup finds nothing.
void UI_FightElemFactor::MirrorParts(const ObjectPtr& control) {
    for (const ObjectPtr& child : control->Children())
        if (const auto rect = child->Get<UiRect>()) rect->SetAnchoredPosition(rect->AnchoredPosition() * Mirror);

    if (const auto* collider = colliders.Find(control)) (*collider)->SetOffset((*collider)->Offset() * Mirror);
}

// Overlaps

void UI_FightElemFactor::FindColliders() {
    for (const auto& collider : Object()->AllBelow<FlatCollider>()) {
        colliders.Add(collider->Object(), collider);
        // An existing body keeps its settings. The others get one that neither falls nor moves,
        // since ChangeSelectCollider relies on every listed object having a body.
        if (collider->Object()->Get<FlatBody>()) continue;

        const auto body = collider->Object()->Add<FlatBody>();
        body->SetFixed(true);
        body->SetGravity(0);
    }
}

bool UI_FightElemFactor::IsClear(const ObjectPtr& control) const {
    const auto* collider = colliders.Find(control);
    Hit nearest[1];
    // A cast over no distance tests the place where the collider is now. One slot is enough, as
    // only the presence of a hit matters. A control without a collider counts as clear.
    return !collider || (*collider)->Cast({-1, 0}, /*distance=*/0, nearest) == 0;
}

bool UI_FightElemFactor::CheckIsCollideWithOthers(const ObjectPtr& control, Vec2 delta) {
    const Vec3 position = control->LocalPosition();
    // Tries the change on the object itself and puts it back before returning; the saved data
    // isn't touched.
    control->SetLocalPosition(position + Vec3{delta.x, delta.y, 0});
    const bool isClear = IsClear(control);
    control->SetLocalPosition(position);
    return isClear;
}

bool UI_FightElemFactor::CheckIsCollideWithOthers(const ObjectPtr& control, float scaleNew) {
    const Vec3 scale = control->LocalScale();
    control->SetLocalScale(Vec3::One * scaleNew);
    const bool isClear = IsClear(control);
    control->SetLocalScale(scale);
    return isClear;
}

void UI_FightElemFactor::ChangeSelectCollider(const ObjectPtr& control) {
    for (const auto& [object, collider] : colliders) object->Get<FlatBody>()->SetFixed(object != control);
}

// Gestures

void UI_FightElemFactor::Frame() {
    if (!isSettingUI) return;

    const std::vector<Touch>& touches = Input::Touches();
    const bool isNewFinger = touches.size() == 1 && touches[0].phase == TouchPhase::Began; // maybe just after the last
    // Clearing the gesture also keeps further empty frames from reporting its end again.
    if (isNewFinger || touches.empty() || touches.size() > 2) EndGesture();
    if (touches.size() == 1) FollowFinger(touches[0]);
    if (touches.size() == 2) Pinch(touches[0], touches[1]);
}

void UI_FightElemFactor::EndGesture() {
    if (gesture.lastMouse) CallEditor("TryRollBackCurrent", true);
    gesture = {};
}

void UI_FightElemFactor::FollowFinger(const Touch& touch) {
    // After a pinch the remaining finger is taken up here, but startMouse is still set and
    // lastMouse is empty. It therefore neither chooses nor drags until a new gesture begins.
    if (!gesture.lastFinger) {
        gesture.lastFinger = touch.finger;
        gesture.lastMouse.reset();
    }
    if (touch.finger != gesture.lastFinger) return;

    if (!gesture.startMouse)
        ChooseControl(touch.position);
    else if (gesture.lastMouse)
        DragControl(touch.position);
}

void UI_FightElemFactor::ChooseControl(Vec2 point) {
    // Set even if no control is found, so that one press is looked up only once.
    gesture.startMouse = point;
    for (const UiHit& hit : std::vector(Utils::GetPointerUIObject())) { // a copy, since scripts run meanwhile
        const auto button = hit.object->Above<Button>();
        // Goes on through the hits until the script accepts a button. If it accepts none,
        // lastMouse stays empty and the finger drags nothing.
        if (!button || !CallEditor<bool>("ChooseOneBtn", button->Object(), true)) continue;

        CallEditor("MarkCurrent");
        gesture.lastMouse = point;
        return;
    }
}

void UI_FightElemFactor::DragControl(Vec2 point) {
    const int index = CallEditor<int>("GetChooseIndex");
    if (index < 0 || index >= maxElement) return;
    // lastMouse is still the previous point here, so a movement counts as a drag one call later.
    // From then on a second finger can't turn it into a pinch.
    if (Distance(*gesture.lastMouse, *gesture.startMouse) > 1) gesture.isDrag = true;

    const ObjectPtr parent = controls[index].rect->Object()->Parent();
    // Both points are converted to the parent's space, so the step is in the units of the
    // control's position and not in pixels.
    const Vec2 step = Panels::LocalPoint(parent, point) - Panels::LocalPoint(parent, *gesture.lastMouse);
    gesture.lastMouse = point;
    CallEditor("ChangePos", step.x, step.y);
}

void UI_FightElemFactor::Pinch(const Touch& first, const Touch& second) {
    if (gesture.isDrag) return;

    gesture.lastFinger.reset();
    // The old span is kept while both fingers rest, so the next change is measured from it.
    if (first.phase == TouchPhase::Stationary && second.phase == TouchPhase::Stationary) return;

    const float span = Distance(first.position, second.position);
    // The first call has no earlier span to compare with and only records one.
    if (gesture.lastLen) CallEditor("ChangeScaleDelta", (span - *gesture.lastLen) * touchScale);
    gesture.lastLen = span;
}

void UI_FightCollider::Started() {
    // As a trigger it reports contacts without pushing other controls away.
    Object()->Get<FlatCollider>()->SetTrigger(true);
    anim->Restart(FreeAnimation);
}

void UI_FightCollider::ContactBegan(Collider&) { anim->Restart(CoveredAnimation); }

void UI_FightCollider::ContactEnded(Collider&) { anim->Restart(FreeAnimation); }
} // namespace Game
