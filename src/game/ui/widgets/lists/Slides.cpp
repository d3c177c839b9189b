/*
 * Slides pages and banner pictures in by swapping two objects between the roles of shown and
 * waiting. A slide moves both at once, and the roles change when it ends, before the caller's
 * callback runs, so the callback already sees the new roles. The page selector drops a running
 * slide when a new one starts; the banner completes it.
 */
#include "game/ui/widgets/lists/Slides.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

REGISTER(Game::SlideSelector, NoticeBannerPlayer)

using namespace Engine;

namespace Game {
void SlideSelector::Created() {
    if (!templ) return;
    center = templ->GetOrAdd<UiRect>()->AnchoredPosition();
    templ->SetActive(false);
    front = Spawn();
    back = Spawn();
}

Ref<SceneObject> SlideSelector::Spawn() const {
    const Ref<SceneObject> page = Scene::Copy(templ, {.parent = templ->Parent()});
    page->SetLocalScale(Vec3::One);
    page->SetLocalPosition({});
    return page;
}

void SlideSelector::DoAnim(float duration, bool left2right, const Callback<void()>& onComplete) {
    if (!front || !back) return;
    // Killed without completing, a running slide neither swaps the pages nor calls its callback,
    // so the same page comes in again.
    slide.Kill();
    back->SetActive(true);

    const Ref<UiRect> incoming = back->Get<UiRect>();
    if (std::exchange(isFirst, false)) {
        incoming->SetAnchoredPosition(center);
        Swap(onComplete);
        return;
    }

    const Vec2 way{left2right ? offset : -offset, 0};
    // With an offset of 100, left to right, the page enters from 100 left of the centre and the
    // front one leaves to 100 right of it.
    incoming->SetAnchoredPosition(center - way);
    slide = Tween::Sequence()
                .Then(UiTween::Move(incoming, center, duration).Snap())
                .Join(UiTween::Move(front->Get<UiRect>(), center + way, duration).Snap())
                .OnComplete({Ref(this), [this, onComplete] { Swap(onComplete); }});
}

void SlideSelector::Swap(const Callback<void()>& onComplete) {
    std::swap(front, back);
    Panels::Show(back, false);
    onComplete();
}

void SlideSelector::DoHide(float /*duration*/) {
    slide.Kill();
    Panels::Show(front, false);
    Panels::Show(back, false);
    // Nothing is left to slide out, so the next page shows at once.
    isFirst = true;
}
} // namespace Game

void NoticeBannerPlayer::Created() {
    using Game::Panels::Part;
    slots[Current] = {Part(Object(), "Mask1"), Part(Object(), "Mask1/Pic1")};
    slots[Next] = {Part(Object(), "Mask2"), Part(Object(), "Mask2/Pic2")};
    for (const Slot& slot : slots) slot.node->GetOrAdd<UiRect>()->Follow();
    TweenX = std::abs(slots[Current].node->LocalPosition().x - slots[Next].node->LocalPosition().x);
}

void NoticeBannerPlayer::Slide(float way, const Callback<void()>& callback) {
    CompleteSlide();
    slots[Current].node->SetLocalPosition({});
    // For a way of -300, this slot goes from 300 to 0 while the current one goes from 0 to -300.
    slots[Next].node->SetLocalPosition({-way, 0, 0});

    const auto arrive = [this, callback] {
        std::swap(slots[Current], slots[Next]);
        callback();
    };
    sequence = Tween::Sequence()
                   .Then(Tween::MoveLocal(slots[Current].node, {way, 0, 0}, PlayInterval))
                   .Join(Tween::MoveLocal(slots[Next].node, {}, PlayInterval))
                   .OnComplete({Ref(this), arrive});
}

void NoticeBannerPlayer::SetImage(Role role, const std::string& imgPath) {
    // Settles first which slot has the role; the swap at the end of a running slide would
    // otherwise leave the picture under the other one.
    CompleteSlide();
    Game::Utils::SetRawImage(slots[role].picture, imgPath);
}
