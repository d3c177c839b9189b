#pragma once
#include "engine/animation/AnimationPlayer.h"
#include "engine/animation/Rig.h"

namespace Engine {
// Plays single clips, without states.
class SimpleAnimation final : public AnimationPlayer {
  public:
    Ref<AnimatorController> clips; // only its clips count
    std::string clip;              // the one to play; the first when empty
    bool playsByItself = true;
    float speed = 1;

    bool Play(std::string_view name = {}); // from the beginning; returns whether there is such a clip
    void Stop();                           // the pose stays as it is

    bool IsPlaying() const { return playing; }

    float Seconds() const { return static_cast<float>(seconds); }

    void Sample(float seconds); // takes the pose of a time at once

    void Started() override;
    void Enabled() override;
    void Disabled() override;

  private:
    void Advance(double passed) override;
    int Find() const;
    void Show();
    Rig rig;
    double seconds = 0;
    bool playing = false, started = false;

    DESCRIBE_CLASS(SimpleAnimation, (AnimationPlayer)) {
        MEMBERS(SimpleAnimation, clips, clip, playsByItself, speed, Stop, IsPlaying, Seconds, Sample)
        d.Member("Play", &SimpleAnimation::Play, Defaults(std::string_view()));
    }
};
} // namespace Engine
