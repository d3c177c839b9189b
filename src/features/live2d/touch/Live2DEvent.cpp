/*
 * Turns touches, or the mouse in their place, into reactions of a Live2D model. Each frame a
 * pointer gets one of the slots in lstTouch, is located on the model's plane and goes to
 * OnPointerDown, OnPointer or OnPointerUp. A press picks an action and takes hold of its
 * parameters, moves drag them or count rubs, and the release lets them go back or stay and frees
 * the slot. The facade's listeners are told along the way and may destroy the model, so it is
 * checked again after such calls.
 */
#include "features/live2d/touch/Live2DEvent.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/live2d/Live2DRendering.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/time/Time.h"
#include "engine/tween/Tween.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/touch/Pointers.h"
#include "game/ui/CanvasCamera.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::L2DActionInfo, Game::L2DTouchInfo, Game::Live2DEvent)

namespace Game {
namespace {
// Five pixels within one move event: (3, 4) gives 9 + 16 = 25 and just suffices.
constexpr float MinDragSquaredPixels = 25;
// A move by (1, 1) gives 2 and is too short to count as a rub; (2, 0) gives 4 and counts.
constexpr float MinRubSquaredPixels = 2.5f;

// Contains also finds this name inside touch_head_love and touch_headR, so checks with it cover
// the whole family.
constexpr std::string_view headAction = "touch_head";
constexpr std::string_view loveAction = "touch_head_love";
constexpr std::string_view handAction = "touch_hand";
constexpr std::string_view giftAction = "ui_gift";

bool Contains(const std::string& text, std::string_view part) { return text.find(part) != std::string::npos; }

bool IsHand(const std::string& name) { return name == handAction || name == "touch_hand2"; }

bool IsFreeOfUi(Vec2 point) { return Utils::IsNotPointerOverUIObject(point.x, point.y); }
} // namespace

std::span<const Touch> Pointers() {
    if (const auto& touches = Input::Touches(); !touches.empty()) return touches;

    static Touch mouse;
    static int frame = -1;
    // Several callers ask within one frame. A second update would compare the pointer with itself
    // and lose the movement, so the first result stays for the rest of the frame.
    if (Time::Frame() != frame) {
        frame = Time::Frame();
        mouse.movement = Input::Pointer() - mouse.position;
        mouse.position = Input::Pointer();
        // A press or release wins over movement, so a button that goes down while the mouse moves
        // still counts as Began.
        mouse.phase = Input::PointerDown()           ? TouchPhase::Began
                      : Input::PointerUp()           ? TouchPhase::Ended
                      : mouse.movement == Vec2{0, 0} ? TouchPhase::Stationary
                                                     : TouchPhase::Moved;
    }
    const bool isDown = Input::PointerDown() || Input::PointerHeld() || Input::PointerUp();
    // With no button down the span is empty, though the position has been brought up to date. The
    // span points at the static touch, whose content changes in a later frame.
    return {&mouse, isDown ? 1u : 0u};
}

std::vector<L2DActionInfo> L2DActionInfo::AllOf(const Live2DModel& model) {
    std::vector<L2DActionInfo> infos;
    // Each action gets an entry, even without a renderer: custom regions are tested by their own
    // shape and need none.
    for (const auto& action : model.actions) {
        L2DActionInfo& info = infos.emplace_back();
        info.cfg = action;
        const auto drawable =
            model.body && !action->region->IsCustom() ? model.body->Drawable(action->region->Id()) : nullptr;
        if (drawable) info.renderers.push_back(drawable->Object()->Get<Live2DRenderer>());
    }
    return infos;
}

L2DActionInfo::RendererPtr L2DActionInfo::GetActiveRenderer() const {
    for (const auto& renderer : renderers) {
        const auto shown = renderer ? renderer->Shown() : nullptr;
        if (shown && shown->IsEnabled() && renderer->Object()->IsActive()) return renderer;
    }
    return nullptr;
}

L2DTouchInfo& L2DTouchInfo::SetAction(std::shared_ptr<Live2D::Action> action) {
    cfg = std::move(action);
    return *this;
}

bool L2DTouchInfo::IsValidTouch() const {
    // For a region 200 high and a press at y = 50, the finger has to get above 150 or below -50.
    return cfg && std::abs(deltaPos.y - pointerPosition.y) > cfg->region->rect.height / 2;
}

void L2DTouchInfo::Clear() {
    // The -1 in fingerId at the end is what makes the slot free for SlotOf. hitting and
    // sendPointerDown keep their values; OnPointerDown resets both.
    cfg = curAction = nullptr;
    isDragging = isTouchHead = isTouchHand = false;
    touchHeadCount = 0;
    maxDelta = minDelta = {};
    pointerParameter = pointerParameter2 = nullptr;
    fingerId = -1;
}

// The component

void Live2DEvent::Created() { model = Object()->Get<Live2DModel>(); }

void Live2DEvent::Reload() {
    // Needs a model. The slots are emptied without OnPointerUp, so listeners hear of no release.
    actionInfos = L2DActionInfo::AllOf(*model);
    for (L2DTouchInfo& slot : lstTouch) slot.Clear();
}

void Live2DEvent::Frame() {
    if (model && model->isTouchable) ReadTouches();
    // Runs even while she can't be touched, because a held value has to be set again each frame to
    // last.
    for (const L2DHoldParamter& hold : holdParamters)
        if (hold.param && hold.starHoldTime <= Time::Now()) hold.param->SetDelayed(hold.value);
}

void Live2DEvent::Disabled() {
    // A finger that is still on an action is released properly, so listeners get their onPointerUp
    // and the parameters are let go.
    for (L2DTouchInfo& slot : lstTouch)
        if (slot.cfg) OnPointerUp(slot);
}

void Live2DEvent::ReadTouches() {
    for (const Touch touch : Pointers()) {
        if (touch.phase == TouchPhase::Stationary) continue;
        L2DTouchInfo* slot = SlotOf(touch.finger);
        // Fingers beyond the number of slots are ignored until one is free.
        if (!slot) continue;

        Vec2 point = touch.position;
        if (VerticalScreenMode) point = VerticalScreenPoint({point.x, point.y, 0}).XY();
        // Has to come before the handlers, which hit-test and drag with worldPosition and
        // deltaPos.
        Locate(*slot, point);
        if (touch.phase == TouchPhase::Began)
            OnPointerDown(*slot, point);
        else if (touch.phase == TouchPhase::Moved)
            OnPointer(*slot, point);
        else
            OnPointerUp(*slot);
        // Has to come after the handlers, which compare the new point with the previous one.
        slot->lastTouchPos = point;
        if (!model) return; // a listener has destroyed her
    }
}

// Returns the finger's slot, or gives it a free one; null for a third finger.
L2DTouchInfo* Live2DEvent::SlotOf(int finger) {
    // The finger's own slot is looked for first; otherwise a finger in the second slot could also
    // take the first one once that is free.
    for (const int wanted : {finger, -1}) {
        const auto slot = std::ranges::find(lstTouch, wanted, &L2DTouchInfo::fingerId);
        if (slot == lstTouch.end()) continue;
        slot->fingerId = finger;
        return &*slot;
    }
    return nullptr;
}

// Where the ray through a pixel meets a model's plane.
static Vec3 OnPlaneOf(const SceneObject& object, Vec2 pixel) {
    const auto& camera = CanvasCamera::Camera();
    if (!camera) return {};
    const Ray ray = camera->ScreenToRay(pixel);
    // From z = -10 to a plane at z = 90 the depth is 100; a direction with z = 0.5 has to be
    // followed for 200. A ray parallel to the plane never meets it, so its origin is returned.
    const float depth = object.Position().z - ray.origin.z;
    return ray.direction.z != 0 ? ray.origin + ray.direction * (depth / ray.direction.z) : ray.origin;
}

void Live2DEvent::Locate(L2DTouchInfo& slot, Vec2 screenPos) const {
    slot.worldPosition = OnPlaneOf(*Object(), screenPos);
    const float scale = Object()->Scale().x;
    // deltaPos ignores the object's rotation and assumes one scale for both axes. With a scale of
    // zero it keeps its last value.
    if (scale != 0) slot.deltaPos = (slot.worldPosition - Object()->Position()) / scale;
}

// Which action a finger lands on

Live2DEvent::ActionPtr Live2DEvent::HitAction(L2DTouchInfo& slot, Vec2 screenPos) {
    if (!model->isTouchable || !model->CanTouch() || !IsFreeOfUi(screenPos)) return nullptr;
    const Vec3 local = Object()->ToLocal(slot.worldPosition);
    // The first action that fits wins, so the order of the model's actions decides where regions
    // overlap.
    for (const L2DActionInfo& info : actionInfos)
        if (IsAllowed(slot, *info.cfg) && IsHit(info, slot, local) && IsWanted(info.cfg->action)) return info.cfg;
    return nullptr;
}

bool Live2DEvent::IsAllowed(const L2DTouchInfo& slot, const Live2D::Action& action) const {
    if (action.action == giftAction) return false; // only asked for
    const L2DTouchInfo& first = lstTouch[0];
    const bool isFirst = slot.idx == 0;
    // Actions without a preAction belong to the first finger and those with one to the second.
    if (isFirst != action.preAction.empty()) return false;
    // The second finger may join only while the first is on the named action and has been dragged
    // far enough.
    if (!isFirst && !(first.cfg && first.cfg->action == action.preAction && first.IsValidTouch())) return false;

    const auto facade = Facade();
    if (action.onlyStand && !model->IsStand()) return false;
    // Here and for the level below, zero or less means no condition. A facade that is gone doesn't
    // forbid anything.
    if (action.dislikeMood > 0 && facade && facade->Mood == action.dislikeMood) return false;
    if (action.level > 0 && model->Level() < action.level) return false;
    return !(VerticalScreenMode && Contains(action.action, headAction));
}

// The screens can limit her to head or hand, and a rolling card to the actions that are made for it.
bool Live2DEvent::IsWanted(const std::string& name) const {
    const bool isHead = Contains(name, headAction);
    const bool isHand = Contains(name, handAction);
    // With both limits on, either kind will do and a rolling card isn't asked for an R. With one
    // limit, a rolling card needs the R as well.
    if (model->onlyTouchHead && model->canTouchHand) return isHead || isHand;
    if (model->canTouchHand && !isHand) return false;
    if (model->onlyTouchHead && !isHead) return false;
    return !IsRolling() || Contains(name, "R");
}

bool Live2DEvent::IsHit(const L2DActionInfo& info, const L2DTouchInfo& slot, Vec3 local) const {
    Live2D::Region& region = *info.cfg->region;
    // Custom regions are compared in model units, from deltaPos. Drawables are compared with the
    // bounds of their mesh, in the object's local space.
    if (region.IsCustom()) return region.Contain(slot.deltaPos.XY());

    const auto renderer = info.GetActiveRenderer();
    const auto holder = renderer ? renderer->Object()->Get<MeshHolder>() : nullptr;
    if (!holder || !holder->SharedMesh()) return false;
    const Box bounds = holder->SharedMesh()->Bounds();
    const Vec3 low = bounds.Min();
    const Vec3 high = bounds.Max();
    if (local.x < low.x || local.x > high.x || local.y < low.y || local.y > high.y) return false;
    // Drag and IsValidTouch measure against region.rect, so a hit on a drawable has to store its
    // bounds there. They stay as they were at the last hit.
    region.rect = {low.x, low.y, bounds.size.x, bounds.size.y};
    return true;
}

const L2DActionInfo* Live2DEvent::Named(std::string_view name) const {
    // The result points into actionInfos and is good only until the next Reload.
    const auto found = std::ranges::find_if(actionInfos, [&](const auto& info) { return info.cfg->action == name; });
    return found == actionInfos.end() ? nullptr : &*found;
}

// Locking gives the caller a reference of its own, which keeps the facade alive while its
// listeners run.
std::shared_ptr<Live2DInterface> Live2DEvent::Facade() const { return model ? model->Interface.lock() : nullptr; }

bool Live2DEvent::IsRolling() const {
    const auto facade = Facade();
    return facade && facade->bRolling();
}

// Patting

int Live2DEvent::TouchCount() {
    constexpr float askEvery = 3; // seconds
    // The count comes from Lua, and moves over the head ask for it constantly. After an answer at
    // 10.0 s, a call at 12.9 s still gets the stored one and a call at 13.0 s asks again.
    if (lastUpdateTouchCountTime && Time::Real() - *lastUpdateTouchCountTime < askEvery) return touchCount;
    lastUpdateTouchCountTime = Time::Real();
    return touchCount = Lua::Call<int>("GirlCommon.TouchHeadCount");
}

bool Live2DEvent::CanTouchHead() {
    // Models from a cartoon need neither the permission nor a remaining count. The hand is subject
    // to the same check, through IsTouchHand.
    return model && (model->isFromCartoon || (model->canTouchHead && TouchCount() > 0));
}

bool Live2DEvent::IsTouchHeadLove(const Live2D::Action& action) const {
    return action.action == loveAction || action.action == "touch_head_loveR";
}

bool Live2DEvent::IsTouchHead(L2DTouchInfo& slot) {
    const bool isHead = slot.cfg && IsTouchHeadLove(*slot.cfg) && CanTouchHead();
    // Only ever set here, never taken back: the pat has to be ended with -1 on release even if the
    // count has run out meanwhile.
    if (isHead) slot.isTouchHead = true;
    return isHead;
}

bool Live2DEvent::IsTouchHand(L2DTouchInfo& slot) {
    const bool isHand = slot.cfg && IsHand(slot.cfg->action) && CanTouchHead();
    if (isHand) slot.isTouchHand = true;
    return isHand;
}

void Live2DEvent::RaiseHead(int count) {
    // The count is 0 when a press begins a pat, 1 and up for the rubs, and -1 when it ends.
    // RaiseHand uses the same numbers.
    if (const auto facade = Facade()) facade->onTouchHead(count, facade);
}

void Live2DEvent::RaiseHand(int count) {
    if (const auto facade = Facade()) facade->onTouchHand(count, facade);
}

void Live2DEvent::SendPointerDown(L2DTouchInfo& slot) {
    const auto facade = Facade();
    if (!facade || slot.sendPointerDown) return;
    // Set before the call, so a listener that leads back here doesn't cause a second report.
    // OnPointerUp uses the flag to send the matching release.
    slot.sendPointerDown = true;
    facade->onPointerDown();
}

// A finger that holds the head of a card that has just begun or ceased to roll goes on with the other head action.
bool Live2DEvent::SwitchHeadAction(L2DTouchInfo& slot, Vec2 screenPos) {
    const auto* wanted = Named(IsRolling() ? "touch_headR" : headAction);
    if (!wanted || slot.cfg == wanted->cfg || !wanted->cfg->region->Contain(slot.deltaPos.XY())) return false;
    if (IsRolling() && !IsFreeOfUi(screenPos)) return false;
    // Keeps the action itself, because listeners called by OnPointerUp may reload actionInfos and
    // leave wanted pointing nowhere.
    const ActionPtr action = wanted->cfg;
    for (L2DTouchInfo& other : lstTouch) OnPointerUp(other);
    if (!model) return false;
    // OnPointerUp has cleared this slot too, so the action can be set only now.
    slot.cfg = action;
    model->BeginHit(slot);
    return true;
}

// A drag on the head turns into patting where the head may be patted.
bool Live2DEvent::StartLove(L2DTouchInfo& slot, Vec2 screenPos) {
    // isTouchHead keeps a pat that has begun from beginning again with each further move.
    if (!slot.isDragging || slot.isTouchHead || !IsFreeOfUi(screenPos) || !CanTouchHead()) return false;
    const auto* love = Named(IsRolling() ? "touch_head_loveR" : loveAction);
    if (!love || !love->cfg->region->Contain(slot.deltaPos.XY())) return false;
    slot.isTouchHead = true;
    slot.cfg = love->cfg;
    model->BeginHit(slot);
    return true;
}

void Live2DEvent::Rub(L2DTouchInfo& slot, Vec2 screenPos) {
    const Vec2 moved = screenPos - slot.lastTouchPos;
    if (Dot(moved, moved) < MinRubSquaredPixels) return;
    // Raised before it is reported, so the first rub is 1. The flag set by IsTouchHead or
    // IsTouchHand stays for the release.
    if (IsTouchHead(slot)) RaiseHead(++slot.touchHeadCount);
    if (IsTouchHand(slot)) RaiseHand(++slot.touchHeadCount);
}

// Press, move and release

void Live2DEvent::OnPointerDown(L2DTouchInfo& slot, Vec2 screenPos) {
    slot.hitting = slot.sendPointerDown = false;
    slot.cfg = HitAction(slot, screenPos);
    if (!slot.cfg) return;
    const auto facade = Facade();
    if (slot.cfg->sendPointerEvent && facade && facade->onPointerDown) SendPointerDown(slot);
    // The listener may have destroyed the model or emptied the slot.
    if (!model || !slot.cfg) return;

    slot.curAction = slot.cfg;
    slot.touchHeadCount = 0;
    slot.isDragging = false;
    model->BeginHit(slot);
    // Head and hand are patted, not dragged: without BeginDrags there is no parameter for Drag to
    // move.
    if (IsTouchHead(slot))
        RaiseHead(0);
    else if (IsTouchHand(slot))
        RaiseHand(0);
    else
        BeginDrags(slot);
}

void Live2DEvent::OnPointer(L2DTouchInfo& slot, Vec2 screenPos) {
    const Vec2 moved = screenPos - slot.lastTouchPos;
    // Compared with the last event, not with the press: two moves of three pixels each don't add
    // up to a drag.
    if (Dot(moved, moved) >= MinDragSquaredPixels) slot.isDragging = true;
    if (!slot.cfg) return;

    if (slot.cfg->action == headAction || slot.cfg->action == "touch_headR") {
        // Switching comes first, as it releases the slot and so resets isDragging; patting then
        // has to wait for another drag. SendPointerDown works again after a switch, since the
        // release has reset its flag.
        const bool hasSwitched = SwitchHeadAction(slot, screenPos);
        if (model && (StartLove(slot, screenPos) || hasSwitched)) SendPointerDown(slot);
    }
    if (!model || !slot.cfg) return;
    // Marks the slot even if no rub is counted, so the release still reports the end of a hand
    // touch.
    if (slot.isDragging && model->canTouchHand && IsHand(slot.cfg->action)) slot.isTouchHand = true;
    model->Hitting(slot);
    Rub(slot, screenPos);
    // Listeners of the rub may have destroyed the model or cleared the slot.
    if (model && slot.cfg) Drag(slot);
}

void Live2DEvent::OnPointerUp(L2DTouchInfo& slot) {
    const auto facade = Facade();
    // The flag is reset before the call, so a release that a listener sets off doesn't report
    // twice.
    if (std::exchange(slot.sendPointerDown, false) && facade) facade->onPointerUp();
    // The first finger's action goes on as long as the second one has one.
    if (model && (slot.idx == 1 || !lstTouch[1].cfg)) model->EndHit(slot, slot.idx);
    if (slot.isTouchHead) RaiseHead(-1);
    if (slot.isTouchHand) RaiseHand(-1);
    // Needs cfg, curAction and the parameters, so it has to run before Clear.
    if (model && slot.cfg) EndDrags(slot);
    slot.Clear();
}

// Drags

bool Live2DEvent::IsUnlocked(const Live2D::Action& action) const { return model->enableLevel >= action.lockLevel; }

void Live2DEvent::BeginDrags(L2DTouchInfo& slot) {
    // The zero point of the drag: Drag takes its delta from here, and IsValidTouch its distance.
    slot.pointerPosition = slot.deltaPos;
    slot.maxDelta = slot.minDelta = {};
    const auto take = [&](const std::vector<std::string>& ids, std::size_t index) -> ParameterPtr {
        const auto parameter = model->body && index < ids.size() ? model->body->Parameter(ids[index]) : nullptr;
        if (!parameter) return nullptr;
        parameter->ignoresPhysics = slot.cfg->disablePhysics;
        // It no longer springs back, or stays where the last drag has left it.
        Tween::KillAll(parameter);
        // A hold that stayed would set the old value again each frame, against the drag.
        std::erase_if(holdParamters, [&](const auto& hold) { return hold.param == parameter; });
        return parameter;
    };
    for (const auto& drag : slot.curAction->dragEvent) {
        slot.pointerParameter = take(drag->arrId, 0);
        slot.pointerParameter2 = take(drag->arrId, 1);
        drag->OnBeginDrag(model);
    }
}

void Live2DEvent::Drag(L2DTouchInfo& slot) {
    const ActionPtr action = slot.curAction;
    if (!action || !slot.pointerParameter || !IsUnlocked(*slot.cfg)) return;
    // Pointer actions follow at once, drag actions only after a move that was long enough to set
    // isDragging.
    if (!action->IsPointerEvent() && !(action->IsDragEvent() && slot.isDragging)) return;

    const bool isTapOnly = action->eventType == "pointer";
    const Rect& rect = action->region->rect;
    // Actions of the type "pointer" respond to the press alone, so movement counts as zero for
    // them.
    const Vec3 delta = isTapOnly ? Vec3() : slot.deltaPos - slot.pointerPosition;
    // Both start at zero, so maxDelta never gets negative nor minDelta positive: moving to x = 30
    // and then to -10 leaves 30 and -10.
    slot.maxDelta = {std::max(slot.maxDelta.x, delta.x), std::max(slot.maxDelta.y, delta.y)};
    slot.minDelta = {std::min(slot.minDelta.x, delta.x), std::min(slot.minDelta.y, delta.y)};
    for (const auto& drag : action->dragEvent) {
        using enum Live2D::MoveDir;
        // These three directions depend on where the finger is and get deltaPos; the others depend
        // on how far it has moved and get delta.
        if (drag->dir == Region && !isTapOnly)
            drag->BlendRegionValue(slot.pointerParameter, slot.pointerParameter2, rect, slot.deltaPos);
        else if (drag->dir == Center && !isTapOnly)
            drag->BlendCenterValue(slot.pointerParameter, slot.pointerParameter2, rect, slot.deltaPos);
        else if (drag->dir == DragHand && !isTapOnly)
            drag->BlendDragHand(slot.pointerParameter, slot.pointerParameter2, rect, slot.deltaPos);
        else
            drag->BlendValue(slot.pointerParameter, rect, delta, slot.minDelta, slot.maxDelta);
    }
}

void Live2DEvent::EndDrags(L2DTouchInfo& slot) {
    // The same lock as in Drag: an action that couldn't be dragged has nothing to let go.
    if (!slot.curAction || !IsUnlocked(*slot.cfg)) return;
    const bool isTapOnly = slot.curAction->eventType == "pointer";
    for (const auto& drag : slot.curAction->dragEvent) {
        for (const ParameterPtr& parameter : {slot.pointerParameter, slot.pointerParameter2}) {
            if (!parameter) continue;
            // After a drag, backTime decides what happens. After a tap, only -1 has an effect: the
            // parameter is held at factor once holdDelayTime has passed.
            if (!isTapOnly)
                Release(parameter, drag->backTime);
            else if (drag->backTime == -1)
                Hold(parameter, drag->factor, drag->holdDelayTime);
        }
        if (!isTapOnly) drag->OnDragEnd(model);
    }
}

void Live2DEvent::Hold(const ParameterPtr& parameter, float value, float delay) {
    // At most one hold per parameter, or two would set different values in one frame. Holds whose
    // parameter is gone are dropped as well.
    std::erase_if(holdParamters, [&](const auto& hold) { return !hold.param || hold.param == parameter; });
    holdParamters.push_back({parameter, value, Time::Now() + delay});
}

// Lets a parameter return to its default, stay, or go on to its maximum.
void Live2DEvent::Release(const ParameterPtr& parameter, float backTime) {
    const float value = parameter->Value();
    if (backTime == -1) {
        Hold(parameter, value, 0);
        return;
    }
    // 0.5 returns to the default within half a second; -2 goes on to the maximum within two
    // seconds. -1 has been dealt with above.
    const bool returns = backTime > 0;
    // Ends the control of the drag: the delayed value is dropped and physics applies again. After
    // a return, smoothing goes on from the default.
    const auto finish = [parameter, returns] {
        parameter->delayedValue.reset();
        parameter->smoothedValue = returns ? std::optional(parameter->Default()) : std::nullopt;
        parameter->ignoresPhysics = false;
    };
    // Keeps the value in place until the tween makes its first step.
    parameter->SetDelayed(value);
    // The tween belongs to the parameter, so the KillAll in BeginDrags can stop it when a new drag
    // takes over.
    Tween::Run(value, returns ? parameter->Default() : parameter->Max(), std::abs(backTime),
               Callback<void(float)>(parameter, &Live2DParameter::SetDelayed))
        .For(parameter)
        .OnComplete({parameter, finish});
}

// Questions of the screens

bool Live2DEvent::IsTouching() const {
    // Clear leaves hitting as it is, so with no pointer down no slot may be looked at. The minimum
    // keeps a third finger from reaching past the last slot.
    const std::size_t fingers = std::min(Pointers().size(), lstTouch.size());
    return std::ranges::any_of(lstTouch.begin(), lstTouch.begin() + fingers, &L2DTouchInfo::hitting);
}

bool Live2DEvent::IsTouchGiftRegion() const {
    const auto* gift = Named(giftAction);
    const float scale = Object()->Scale().x;
    if (!gift || scale == 0) return false;
    // HitAction never returns the gift action, so the pointers are tested directly, without
    // touching the slots.
    return std::ranges::any_of(Pointers(), [&](const Touch& touch) {
        const Vec3 place = (OnPlaneOf(*Object(), touch.position) - Object()->Position()) / scale;
        return gift->cfg->region->Contain(place.XY());
    });
}

std::optional<Vec2> Live2DEvent::GetActionRegion(const std::string& actName) const {
    const auto* info = Named(actName);
    if (!info) {
        Logger::Error("Cannot find l2d action {0}", actName);
        return std::nullopt;
    }
    Vec3 center;
    if (const auto& region = *info->cfg->region; region.IsCustom()) {
        const Vec2 middle = region.rect.Center();
        // With the object at 100 and a scale of 2, a middle of 50 lies at 200 in the world. Bounds
        // of a drawable are in the world already.
        center = Object()->Position() + Vec3{middle.x, middle.y, 0} * Object()->Scale().x;
    } else if (const auto renderer = info->GetActiveRenderer()) {
        center = renderer->Shown()->Bounds().center;
    } else {
        // Nothing of the drawable shows, so there is no place to give. Unlike an unknown name,
        // this isn't logged.
        return std::nullopt;
    }
    const auto& camera = CanvasCamera::Camera();
    return camera ? std::optional(camera->WorldToScreen(center).XY()) : std::nullopt;
}

Vec3 Live2DEvent::VerticalScreenPoint(Vec3 point) {
    const Vec2 middle = Screen::Size() / 2;
    const float scale = Utils::L2DCardAdapter(std::nullopt, /*bgScale=*/false);
    const Vec2 way = point.XY() - middle;
    // A quarter turn clockwise around the middle of the screen: at scale 1, 100 above the middle
    // becomes 100 to its right, and 100 to the right becomes 100 below. A scale of 2 halves the
    // distance.
    return {middle.x + way.y / scale, middle.y - way.x / scale, 0};
}

void Live2DEvent::CopyParamterValue(const ParameterPtr& parameter, const std::vector<ParameterPtr>& list) {
    if (!parameter) return;
    for (const ParameterPtr& other : list) {
        if (!other || other == parameter) continue;
        // Empty values are copied too, so the others are let go when the source is. It is a single
        // copy: later changes need another call.
        other->delayedValue = parameter->delayedValue;
        other->smoothedValue = parameter->smoothedValue;
        other->ignoresPhysics = parameter->ignoresPhysics;
    }
}
} // namespace Game
