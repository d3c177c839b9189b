/*
 * Plays one clip at a time by moving a clock in seconds and posing a rig from it. Play rewinds the
 * clock and starts it, Advance moves it by the time passed times the speed, and Show poses the rig
 * for wherever it stands. The clip is looked up by name anew each time, so a changed name takes
 * effect without Play.
 */
#include "engine/animation/SimpleAnimation.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
REGISTER(SimpleAnimation)

int SimpleAnimation::Find() const {
    if (!clips) return -1;
    for (int i = 0; i < clips->ClipCount(); ++i)
        if (clip.empty() || clips->Clip(i).name == clip) return i;
    return -1;
}

bool SimpleAnimation::Play(std::string_view name) {
    if (!name.empty()) clip = name;
    seconds = 0;
    return playing = Find() >= 0;
}

void SimpleAnimation::Stop() { playing = false; }

void SimpleAnimation::Started() {
    started = true;
    if (playsByItself && !playing) Play();
}

// An Enabled that comes before Started plays nothing and leaves it to Started; later ones begin
// the clip again.
void SimpleAnimation::Enabled() {
    AnimationPlayer::Enabled();
    if (started && playsByItself) Play();
}

void SimpleAnimation::Disabled() {
    AnimationPlayer::Disabled();
    playing = false;
}

void SimpleAnimation::Sample(float at) {
    seconds = at;
    Show();
}

void SimpleAnimation::Show() {
    const int index = Find();
    if (index < 0) return;
    const AnimationClip& shown = clips->Clip(index);
    rig.Bind(*clips, Object());
    rig.Add(*clips, index, SecondsAt(shown, seconds / shown.length), 1);
    rig.Show();
}

void SimpleAnimation::Advance(double passed) {
    const int index = playing ? Find() : -1;
    if (index < 0) return;
    const auto shown = clips->Clips()[static_cast<std::size_t>(index)].clip;
    const double before = seconds;
    seconds += passed * speed;
    std::vector<DueCall> due;
    Collect(shown, before / shown->length, seconds / shown->length, due);
    // At rest on its last moment, whose calls belong to the pass as well.
    if (!shown->loops && (speed < 0 ? seconds <= 0 : seconds >= shown->length)) {
        if (seconds == shown->length) Collect(shown, 1, 1.0 + 1e-9, due);
        playing = false;
    }
    Show();
    // Comes last, because a call may use Play or Stop, and the settling above would undo that.
    RunCalls(std::move(due));
}
} // namespace Engine
