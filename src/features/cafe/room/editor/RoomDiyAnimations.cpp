/*
 * Moves things in the furniture editor and around it. The list of furniture slides in and out,
 * keeps the selected piece and shows its picture under the finger until a ray finds a surface to
 * put it on. Two helpers run a fading slide of a panel and moves at a given speed, and the last
 * class drives an object around a closed loop of points. Running tweens are kept and killed before
 * new ones start, so that two don't pull at the same thing.
 */
#include "features/cafe/room/editor/RoomDiyAnimations.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/UiTweens.h"
#include "features/cafe/room/editor/RoomDiyInput.h"
#include "features/cafe/room/house/RoomDiyManager.h"

REGISTER(Game::UI_RoomDiyObjsAnimation, Game::UI_RoomDiyObjsAnimation::ObjDragStatus, Game::UI_RoomDiyAnimation,
         Game::RoomDiyAnimation, Game::DiyRunningAnimation, Game::DiyParticle)

namespace Game {
using Engine::Tween, Engine::Vec2, Engine::Vec3;

Engine::Ref<UI_RoomDiyObjsAnimation> UI_RoomDiyObjsAnimation::Instance;

void UI_RoomDiyObjsAnimation::Created() {
    Instance = this;
    const auto rectOf = [this](const char* path) {
        const auto object = Object()->Child(path);
        if (!object) throw Engine::Error(Engine::Text::Format("The list of furniture lacks \"{0}\".", path));
        return object->Get<Engine::UiRect>();
    };
    regionRect = rectOf("Panel/Objs");
    dragRect = rectOf("Panel/ImgDrag");
    // Measured once, at creation: `Slide` uses this width as the closed position, so later changes
    // of the panel's size don't count.
    fReginWidth = regionRect->Size().x;
    regionRect->SetAnchoredPosition({fReginWidth, 0}); // closed
}

void UI_RoomDiyObjsAnimation::Destroyed() {
    slide.Kill();
    // A new list may have registered itself before the old one goes; its entry must survive.
    if (Instance == this) Instance = nullptr;
}

void UI_RoomDiyObjsAnimation::Init(const Engine::Ref<Engine::Camera>& camera,
                                   const Engine::Callback<void(int)>& onSelected) {
    uiCamera = camera;
    pOnObjSelected = onSelected;
}

void UI_RoomDiyObjsAnimation::SetSelectedObjId(Id objId) {
    if (objId == CurrentObjId) return;
    // Stored before the callback runs, so `GetSelectedObjData` already gives the new piece there.
    // The same id again calls nothing.
    CurrentObjId = objId;
    if (pOnObjSelected)
        pOnObjSelected(static_cast<int>(objId));
    else
        Engine::Log::Error("pOnObjSelected is null.");
}

std::shared_ptr<DiyObjData> UI_RoomDiyObjsAnimation::GetSelectedObjData() const {
    return GirlsRooms().GetObjInfo(CurrentObjId);
}

void UI_RoomDiyObjsAnimation::OnBeginDragObj() {
    const auto piece = GetSelectedObjData();
    if (!piece || !piece->CanDrag()) return;
    dragRect->Object()->SetActive(true);
    dragRect->Object()->SetLocalScale(Vec3::One);
}

void UI_RoomDiyObjsAnimation::SetDragObjPosition(Vec2 position) { dragRect->SetAnchoredPosition(position); }

void UI_RoomDiyObjsAnimation::SetDragObjSprite(const Engine::Ref<Engine::Sprite>& sprite) {
    if (const auto image = dragRect->Object()->Get<Engine::Image>()) image->SetOverrideSprite(sprite);
}

void UI_RoomDiyObjsAnimation::OnEndDragObj() { dragRect->Object()->SetActive(false); }

bool UI_RoomDiyObjsAnimation::OnPutObj(const Engine::Ray& ray) {
    constexpr float Reach = 1000;
    const Engine::Hit hit = Engine::Physics::Ray(ray.origin, ray.direction, Reach, Engine::Layers::Everything);
    // The ray asks all layers, so a hit on something with another tag ends the attempt, and the
    // piece isn't put down.
    if (!hit || hit.collider->Object()->Tag() != "CoffeeDiyRoom") return false;
    const Id surface = RoomDiyInput::IdIn(hit.collider->Object(), "grid_");
    if (surface == 0) return false;
    if (RoomDiyInput::Instance) RoomDiyInput::Instance->SetPointerDownObjId(CurrentObjId);
    GirlsRooms().OnDiyGridSelected(surface, hit.point, /*isAdd=*/true);
    return true;
}

void UI_RoomDiyObjsAnimation::Slide(bool opens, float speed, const Done& onComplete) {
    slide.Kill();
    _isOpened = opens;
    const float end = opens ? 0 : fReginWidth;
    // The time follows from the way that is left, so a half-open list keeps its speed: 300 units
    // to go at 1200 a second take 0.25 seconds. A speed of 0 or less gives no time at all.
    const float way = std::abs(end - regionRect->AnchoredPosition().x);
    slide = Engine::UiTween::Move(regionRect, {end, 0}, speed > 0 ? way / speed : 0).OnComplete(onComplete);
}

void UI_RoomDiyAnimation::DoAnimation(const Engine::Ref<Engine::UiRect>& obj, float startY, float endY, float time,
                                      const Engine::Callback<void()>& onEnd) {
    constexpr float Faint = 0.25f;
    if (!obj) return;
    sequence.Kill();
    // A panel more than one unit off its start is first brought there in half the time. From 100,
    // with a start of 0, an end of -200 and 0.4 seconds, it goes to 0 in 0.2 and then to -200 in
    // 0.4. The inner call starts at the present height, so it doesn't come through here again.
    if (const float y = obj->AnchoredPosition().y; std::abs(y - startY) > 1) { // there first
        DoAnimation(obj, y, startY, time / 2, Engine::Callback<void()>([=, this] {
                        obj->SetAnchoredPosition({0, startY});
                        DoAnimation(obj, startY, endY, time, onEnd);
                    }));
        return;
    }

    // Moving down fades from full to faint, moving up from faint to full.
    const bool goesDown = startY > endY;
    const auto group = obj->Object()->GetOrAdd<Engine::CanvasGroup>();
    obj->SetAnchoredPosition({0, startY});
    group->alpha = goesDown ? 1 : Faint;
    sequence = Tween::Sequence()
                   .Then(Engine::UiTween::Move(obj, {0, endY}, time))
                   .Join(Engine::UiTween::Fade(group, goesDown ? Faint : 1, time))
                   .OnComplete(onEnd);
}

Tween RoomDiyAnimation::DoMoveBySpeed(const ObjectPtr& object, Vec3 start, Vec3 end, float speed,
                                      const Call& onComplete, const Call& onUpdate) {
    // `start` only serves to work out the time and isn't set on the object: 6 units at a speed of
    // 2 take 3 seconds.
    const float seconds = speed > 0 ? Engine::Distance(start, end) / speed : 0;
    return Tween::Move(object, end, seconds).OnUpdate(onUpdate).OnComplete(onComplete);
}

Tween RoomDiyAnimation::DoUniqueMoveBySpeed(const ObjectPtr& object, Vec3 start, Vec3 end, float speed,
                                            const Call& onComplete, const Call& onUpdate) {
    // Ends the last such move first, so that only one runs at a time.
    OnDestroy();
    UniqueMoveTween = DoMoveBySpeed(object, start, end, speed, onComplete, onUpdate);
    return UniqueMoveTween;
}

// The field is emptied before the kill, so whatever the kill sets off finds no tween here.
void RoomDiyAnimation::OnDestroy() { std::exchange(UniqueMoveTween, {}).Kill(); }

void DiyRunningAnimation::Frame() {
    if (!car || points.size() < 2) return;
    const float seconds = Engine::Time::Delta();
    // One phase a frame, in this order: wait, turn, move, then pick the next leg. A phase whose
    // time is 0 is skipped, so the divisions below don't meet a zero.
    if (delay > 0) {
        delay -= seconds;
    } else if (currentRotateTime < maxRotateTime) {
        currentRotateTime += seconds;
        car->SetRotation(Engine::Slerp(startRotate, endRotate, Engine::Clamp01(currentRotateTime / maxRotateTime)));
    } else if (currentMoveTime < maxMoveTime) {
        currentMoveTime += seconds;
        const Vec3 place = Engine::Lerp(startMovePos, endMovePos, currentMoveTime / maxMoveTime);
        const Vec3 old = car->Position();
        // An axis that is switched off keeps the object's own value, for instance its height.
        car->SetPosition({moveX ? place.x : old.x, moveY ? place.y : old.y, moveZ ? place.z : old.z});
    } else {
        GotoNext();
    }
}

void DiyRunningAnimation::GotoNext() {
    const int count = static_cast<int>(points.size());
    // Wraps around at the end: with three points, 0, 1 and 2 are followed by 0. The leg runs from
    // the new `currentPos` to the point after it.
    const auto next = [count](int index) { return index + 1 >= count || index + 1 < 0 ? 0 : index + 1; };
    currentPos = next(currentPos);
    const auto &from = points[currentPos], &to = points[next(currentPos)];
    currentMoveTime = currentRotateTime = 0;
    if (!from || !to) return;
    startMovePos = from->Position();
    endMovePos = to->Position();
    maxMoveTime = moveSpeed > 0 ? Engine::Distance(startMovePos, endMovePos) / moveSpeed : 0;
    // The turn starts from the way the object looks now, not from the last leg's direction. A
    // difference of 90 degrees at a `rotateSpeed` of 45 takes 2 seconds.
    startRotate = car->Rotation();
    endRotate = Engine::Rotation::Along(endMovePos - startMovePos);
    maxRotateTime = rotateSpeed > 0 ? Engine::Angle(startRotate, endRotate) / rotateSpeed : 0;
}
} // namespace Game
