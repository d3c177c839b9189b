#pragma once
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include <array>

namespace Engine {
class UiRect;
}

namespace Game {
// Shows one page, and slides the next one in. A script fills `Back` and then calls DoAnim.
class SlideSelector : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> templ; // "template" in panel files
    float offset = 100;                     // how far the pages slide

    const Engine::Ref<Engine::SceneObject>& Front() const { return front; }

    const Engine::Ref<Engine::SceneObject>& Back() const { return back; }

    // Brings `Back` to the front; the first page shows at once. During a slide it starts that one over.
    void DoAnim(float duration, bool left2right, const Engine::Callback<void()>& onComplete);
    // Hides both pages, at once.
    void DoHide(float duration);
    Engine::Ref<Engine::SceneObject> Spawn() const;

    void Created() override;

    void Disabled() override { slide.Kill(/*complete=*/true); }

  private:
    void Swap(const Engine::Callback<void()>& onComplete);

    Engine::Ref<Engine::SceneObject> front;
    Engine::Ref<Engine::SceneObject> back;
    Engine::Vec2 center;
    bool isFirst = true;
    Engine::Tween slide;

    DESCRIBE_CLASS(SlideSelector, (Engine::Component)) {
        MEMBERS(SlideSelector, offset, DoHide, Spawn)
        d.Member("template", &SlideSelector::templ);
        d.Member("DoAnim", &SlideSelector::DoAnim, Engine::Defaults(nullptr));
        d.Property("Front", &SlideSelector::Front);
        d.Property("Back", &SlideSelector::Back);
    }
};
} // namespace Game

// A banner of notice pictures with two slots, "Mask1/Pic1" and "Mask2/Pic2": one shows while the other waits. Every
// operation first completes a slide that is running.
class NoticeBannerPlayer : public Engine::Component {
  public:
    float PlayInterval = 0.5f; // seconds of a slide

    void PlayMoveToLeft(const Engine::Callback<void()>& callback) { Slide(-TweenX, callback); }

    void PlayMoveToRight(const Engine::Callback<void()>& callback) { Slide(TweenX, callback); }

    void SetCurrentImage(const std::string& imgPath) { SetImage(Current, imgPath); }

    void SetNextImage(const std::string& imgPath) { SetImage(Next, imgPath); }

    void Created() override;

    void Disabled() override { CompleteSlide(); }

  private:
    enum Role { Current, Next };

    struct Slot {
        Engine::Ref<Engine::SceneObject> node;
        Engine::Ref<Engine::SceneObject> picture;
    };

    void Slide(float way, const Engine::Callback<void()>& callback);
    void SetImage(Role role, const std::string& imgPath);

    void CompleteSlide() { std::exchange(sequence, {}).Complete(); }

    std::array<Slot, 2> slots; // by role
    float TweenX = 0;          // the distance between them
    Engine::Tween sequence;

    DESCRIBE_CLASS(NoticeBannerPlayer, (Engine::Component)) {
        MEMBERS(NoticeBannerPlayer, PlayInterval, SetCurrentImage, SetNextImage)
        d.Member("PlayMoveToLeft", &NoticeBannerPlayer::PlayMoveToLeft, Engine::Defaults(nullptr));
        d.Member("PlayMoveToRight", &NoticeBannerPlayer::PlayMoveToRight, Engine::Defaults(nullptr));
    }
};
