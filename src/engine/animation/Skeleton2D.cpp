/*
 * Poses the bones below a figure from one running animation, and from the one before it while a
 * blend lasts. SetCurrent moves the running track to left and starts a new one. Advance moves both
 * clocks, mixes the poses by the time since the switch, and then reports the passes that ended.
 */
#include "engine/animation/Skeleton2D.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
REGISTER(Skeleton2D)

int Skeleton2D::Find(std::string_view animation) const {
    for (int i = 0; clips && i < clips->ClipCount(); ++i)
        if (clips->Clip(i).name == animation) return i;
    return -1;
}

std::vector<std::string> Skeleton2D::Animations() const {
    std::vector<std::string> names;
    for (int i = 0; clips && i < clips->ClipCount(); ++i) names.push_back(clips->ClipName(i));
    return names;
}

float Skeleton2D::Length(std::string_view animation) const {
    const int clip = Find(animation);
    return clip < 0 ? 0 : clips->ClipLength(clip);
}

void Skeleton2D::Started() {
    if (track.clip < 0) SetCurrent(current); // as authored
}

void Skeleton2D::SetCurrent(std::string animation) {
    // Looked up first, as the key needs the old name, which the next line replaces.
    const auto fade = fades.find(current + ">" + animation);
    current = std::move(animation);
    left = track;
    track = {Find(current), 0};
    faded = 0;
    fadeLength = fade == fades.end() || left.clip < 0 ? 0 : fade->second;
}

void Skeleton2D::SetFade(std::string_view from, std::string_view to, float seconds) {
    fades[std::string(from) + ">" + std::string(to)] = seconds;
}

std::optional<float> Skeleton2D::PlayedTime() const {
    return track.clip < 0 ? std::nullopt : std::optional(static_cast<float>(track.seconds));
}

Ref<SceneObject> Skeleton2D::Bone(std::string_view name) const {
    const Ref<SceneObject> root = Object()->Child(bonePath);
    if (root)
        for (auto& bone : root->Descendants())
            if (bone->Name() == name) return bone;
    return {};
}

void Skeleton2D::Add(const Track& moment, float weight) {
    const float length = clips->ClipLength(moment.clip);
    const double share = moment.seconds / length;
    // After 2.25 passes a looping animation stands at 0.25, one that doesn't loop at its end, 1.
    const double within = loops ? share - std::floor(share) : Clamp(share, 0, 1);
    rig.Add(*clips, moment.clip, static_cast<float>(within * length), weight);
}

void Skeleton2D::Advance(double passed) {
    if (!clips || track.clip < 0) return;
    const double length = clips->ClipLength(track.clip), before = track.seconds;
    track.seconds += passed;
    left.seconds += passed;
    faded += passed;
    const Ref<SceneObject> bones = Object()->Child(bonePath);
    rig.Bind(*clips, bones ? bones : Object());
    if (faded < fadeLength) Add(left, 1);
    // 0.05 seconds into a blend of 0.2, the new pose goes in with weight 0.25 after the old one
    // with 1.
    Add(track, faded < fadeLength ? static_cast<float>(faded / fadeLength) : 1);
    rig.Show();

    // Counts the pass ends crossed: with a length of 1, a step from 0.9 to 2.1 has two. Without
    // looping, only the first end counts.
    const double first = std::floor(before / length), last = std::floor(track.seconds / length);
    const int ends = loops ? Cut(last - first) : first < 1 && last >= 1;
    // A copy, since a handler may call SetCurrent.
    const std::string name = current;
    for (int i = 0; i < ends; ++i) onPassEnd(name);
}
} // namespace Engine
