#pragma once
#include "engine/animation/AnimationPlayer.h"
#include "engine/animation/Rig.h"
#include "engine/routine/Event.h"
#include <map>
#include <optional>

namespace Engine {
// A flat figure that plays one animation at a time on its track and blends when it switches. Its bones are scene
// objects, so anything can follow them.
class Skeleton2D final : public AnimationPlayer {
  public:
    Ref<AnimatorController> clips;      // only its clips count
    std::string bonePath = "Bones";     // below the figure
    Event<void(std::string)> onPassEnd; // with the animation's name

    std::vector<std::string> Animations() const;
    float Length(std::string_view animation) const; // 0 for an unknown one

    const std::string& Current() const { return current; }

    void SetCurrent(std::string animation); // switches; an unknown or empty name empties the track

    bool Loops() const { return loops; }

    void SetLoops(bool value) { loops = value; }

    // Seconds of the blend from one animation to another; 0 cuts, as without any.
    void SetFade(std::string_view from, std::string_view to, float seconds);
    std::optional<float> PlayedTime() const; // of all passes; nullopt on an empty track
    Ref<SceneObject> Bone(std::string_view name) const;

    void Started() override;

  private:
    struct Track {
        int clip = -1;
        double seconds = 0;
    };

    void Advance(double passed) override;
    int Find(std::string_view animation) const;
    void Add(const Track& track, float weight);

    std::string current;
    bool loops = true;
    std::map<std::string, float> fades; // by "from>to"
    Track track, left;
    double faded = 0, fadeLength = 0;
    Rig rig;

    DESCRIBE_CLASS(Skeleton2D, (AnimationPlayer)) {
        MEMBERS(Skeleton2D, clips, bonePath, onPassEnd, current, loops, fades, Animations, Length, Current, SetCurrent,
                SetLoops, SetFade, Bone)
    }
};
} // namespace Engine
