#pragma once
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include <optional>

namespace Game {
// The overlay of the forced tutorial: four dark panels that close in around the control to touch. The guide's logic is
// the script screen "UI_Guide".
class UI_Guide : public Engine::Component {
  public:
    using Action = Engine::Callback<void()>;

    static inline Engine::Ref<UI_Guide> Ins;
    float fTime = 0.35f; // seconds that the panels move

    // Asks the script screen to hide an open guide, or to show it again.
    static void SetGuideActive(bool active);
    static bool IsEnable();
    // Returns true while the mask is fully shown.
    static bool IsInForceGuide();

    // Moves the panels to these anchored positions.
    void PlayInAnimation(Engine::Vec2 posLeft, Engine::Vec2 posRight, Engine::Vec2 posTop, Engine::Vec2 posBottom,
                         const Action& pAnimationEnd);
    // Plays the last movement backwards.
    void PlayOutAnimation(const Action& pAnimationEnd);

    // Tells of every press whether it hit the control whose path ends in `path`.
    void SetPointerDownCall(const Engine::Callback<void(bool)>& pCall, const std::string& path);
    void ClearPointerDownCall();
    bool IsClickThisUI(const std::string& path) const;

    // Calls back every few frames for as long as the control stands still.
    void SetUIStaticTimeCall(const Action& pCall, const Engine::Ref<Engine::SceneObject>& GuideButton);
    void ClearUIStaticTimeCall();

    void Created() override;
    void Frame() override;
    void Destroyed() override;

  private:
    static constexpr int StillFrames = 3;

    void WatchButton();

    static inline bool isActive = true; // as far as SetGuideActive knows
    Engine::Tween seq;
    Engine::Callback<void(bool)> pOnPointerDown;
    std::string pOnPointerDownPath;
    Action UIStaticTime;
    Engine::Ref<Engine::SceneObject> guideButton;
    std::optional<Engine::Vec3> oldPos; // of the control when the frames began to be counted
    int FrameCount = StillFrames;

    DESCRIBE_CLASS(UI_Guide, (Engine::Component)) {
        MEMBERS(UI_Guide, Ins, fTime, SetGuideActive, IsEnable, IsInForceGuide, SetPointerDownCall,
                ClearPointerDownCall, IsClickThisUI, SetUIStaticTimeCall, ClearUIStaticTimeCall)
        d.Member("PlayInAnimation", &UI_Guide::PlayInAnimation, Engine::Defaults(nullptr));
        d.Member("PlayOutAnimation", &UI_Guide::PlayOutAnimation, Engine::Defaults(nullptr));
    }
};
} // namespace Game
