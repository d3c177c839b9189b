#pragma once
#include "engine/animation/AnimatorController.h"
#include "engine/scene/Component.h"
#include <cmath>

namespace Engine {
// A component that is advanced once a frame, after the frame hooks and tweens and before the late hooks, in scaled
// time.
class AnimationPlayer : public Component {
  public:
    void Enabled() override;
    void Disabled() override;
    static void AdvanceAll(); // for the frame loop

    // Authored calls that were passed, to be run when the pose is shown: they may do anything, also to the player.
    struct DueCall {
        std::shared_ptr<const AnimationClip> clip;
        std::size_t index;
    };

  protected:
    virtual void Advance(double seconds) = 0;
    // The calls between two play shares, each once in each pass.
    static void Collect(const std::shared_ptr<const AnimationClip>& clip, double from, double to,
                        std::vector<DueCall>& due);
    void RunCalls(std::vector<DueCall> due);

  private:
    std::int32_t slot = -1;

    DESCRIBE_CLASS(AnimationPlayer, (Component)) {}
};

// Where in the clip a play share stands, in seconds. A clip without loop rests at its end.
inline float SecondsAt(const AnimationClip& clip, double share) {
    if (clip.loops)
        share -= std::floor(share);
    else
        share = Clamp(share, 0, 1);
    return static_cast<float>(share * clip.length);
}
} // namespace Engine
