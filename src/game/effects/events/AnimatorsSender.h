#pragma once
#include "engine/scene/SceneObject.h"
#include <vector>

namespace Engine {
class Animator;
}

namespace Game {
// Drives all animators of a model at once, such as those of a weapon's parts.
class AnimatorsSender {
  public:
    using Animators = std::vector<Engine::Ref<Engine::Animator>>;

    void InitAnimatorRoot(const Engine::Ref<Engine::SceneObject>& root);

    // Gathers the animators anew, inactive ones included.
    void InitAnimators();
    const Animators& GetAnimators();

    // Plays a state of the first layer from its start.
    void Play(std::string_view animName);
    void Play(int animHash);

    void Update(float deltaTime);

    // Sets a parameter. An animator that has this value already restarts its current state.
    void AnimatorSenderBool(std::string_view animName, bool isEnable);
    void AnimatorSenderBool(int animHash, bool isEnable);

  private:
    Engine::Ref<Engine::SceneObject> objRoot;
    Animators animators;
};
} // namespace Game

// Advances the animator of its object by hand, in the frame hook and so ahead of all others.
class AnimatorUpdateControl : public Engine::Component {
  public:
    void Created() override;
    void Frame() override;

    float _sumSkippedTime = 0; // seconds that the next frame makes up for

    DESCRIBE(AnimatorUpdateControl, (Engine::Component), _sumSkippedTime)

  private:
    Engine::Ref<Engine::Animator> animator;
};
