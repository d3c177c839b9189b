#pragma once
#include "engine/scene/Component.h"
#include <map>
#include <vector>

namespace Engine {
class Animator;
}

namespace Game {
// While it is active, its animator belongs to the group of its object's name.
class RelevantAnimator : public Engine::Component {
  public:
    void Play(const std::string& state);

    void Enabled() override;
    void Disabled() override;

  private:
    friend class RelevantAnimatorMgr;
    std::string group; // the name under which it is registered

    DESCRIBE(RelevantAnimator, (Engine::Component), Play)
};

// Named groups of animators that play a state together, for instance at a unit's animation event.
class RelevantAnimatorMgr {
  public:
    using Group = std::vector<Engine::Ref<RelevantAnimator>>;

    static RelevantAnimatorMgr& Ins();

    Group& GetController(const std::string& name) { return map[name]; }

    void Register(RelevantAnimator& relevant);
    void UnRegister(RelevantAnimator& relevant);
    void Active(const std::string& name, const std::string& state);

  private:
    std::map<std::string, Group> map;
};
} // namespace Game

// Starts an animator by a bool parameter after a delay, so that many copies of one object don't move in step.
class DelayPlayAnimation : public Engine::Component {
  public:
    float delayTime = 2;                // seconds
    bool bRandom = true;                // the delay is anything up to `delayTime`
    Engine::Ref<Engine::Animator> anim; // else the object's own
    std::string animParam = "play";

    void Play();

    void Created() override;
    void Started() override;
    void Frame() override;

  private:
    float delay = 0; // seconds left

    DESCRIBE(DelayPlayAnimation, (Engine::Component), delayTime, bRandom, anim, animParam, Play)
};
