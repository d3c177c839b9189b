#pragma once
#include "core/events/GameEvent.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include <array>

namespace Engine {
class CanvasGroup;
class Image;
class Sprite;
class TweenAnimation;
class UiRect;
} // namespace Engine

namespace Game {
class FightKillAni;
class TeamFighting;

// Counts the kills of one squad that follow each other within five seconds.
class FightKill {
  public:
    static constexpr float fTotalCD = 5; // seconds after a kill in which the next one continues the combo

    // Returns a counter that listens to the kills until Destroy.
    static std::shared_ptr<FightKill> Create(std::weak_ptr<TeamFighting> team);
    void Destroy();

    void FixedUpdate(float deltaTime);

    // The arguments are the unit that died and the one that killed it.
    void OnNotifyKillMonsterSuccess(const EventArguments& args);

    int nKillCount = 0;
    bool IsKillCountChange = false; // set by each kill, cleared by whoever reacts to it
    float fCdTime = -1;             // seconds left of the combo; negative without one

    DESCRIBE(FightKill, (), nKillCount, IsKillCountChange, fCdTime)

  private:
    bool IsLocal() const;

    std::weak_ptr<TeamFighting> team;
    GameEventHandler listener;
};

// Shows the combo of the local squad. It blinks towards the end of the combo and then fades out.
class FightKillAni : public Engine::Component {
  public:
    static Engine::Ref<FightKillAni> Instance() { return _Ins; }

    // Returns the combo that is showing, or 0.
    static int GetSkillCount();

    int KillCount() const;

    void ShowKill();
    void ShowTimeLeft(float seconds);
    void UpdateNumShow();
    void TryBeginTweening();
    void EndTweening();
    void OnPunchComplete();

    void Started() override;
    void Destroyed() override;

    DESCRIBE_CLASS(FightKillAni, (Engine::Component)) {
        MEMBERS(FightKillAni, GetSkillCount, UpdateNumShow, TryBeginTweening, EndTweening, OnPunchComplete)
        d.Property("Instance", &FightKillAni::Instance);
        d.Property("KillCount", &FightKillAni::KillCount);
    }

  private:
    static constexpr int MaxDigits = 4;

    struct NumInfo {
        Engine::Ref<Engine::Image> image;
        char shown = 0;
    };

    void FadeOut();
    void LayOut(int digitCount);
    void SetBlinkAlpha(float alpha);

    static inline Engine::Ref<FightKillAni> _Ins;

    Engine::Ref<Engine::Image> ImgBg;
    std::array<Engine::Ref<Engine::SceneObject>, 3> backgrounds;
    Engine::Ref<Engine::UiRect> rectPunch;
    Engine::Ref<Engine::TweenAnimation> tPunch;
    Engine::Ref<Engine::CanvasGroup> group;
    std::array<NumInfo, MaxDigits> nums;
    std::array<Engine::Ref<Engine::Sprite>, 10> sprites;

    Engine::Tween fadder;
    Engine::Tween blink;
    bool isFading = true; // or faded
};
} // namespace Game
