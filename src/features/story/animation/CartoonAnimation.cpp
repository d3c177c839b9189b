/*
 * Keeps a record per running animation, by id, and passes its end on to CartoonMgr. Tweens and
 * timers report through the callback from Reporter, taps go through Complete, and Update looks for
 * ended voices and dead tweens. Report erases the record before anything else runs, so Update
 * can't find the same end again. Clear raises the generation, so callbacks made before it do
 * nothing.
 */
#include "features/story/animation/CartoonAnimation.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "features/story/CartoonMgr.h"
#include "game/assets/Assets.h"
#include "game/audio/Audio.h"

using namespace Engine;

namespace Game::Cartoon {
Pace Pace::Named(const std::string& word) {
    if (word.empty()) return {};
    if (const auto ease = TypeOf<Ease>().EnumValue(word, /*inAnyCase=*/true)) return {static_cast<Ease>(*ease), {}};
    if (Text::EqualInAnyCase(word, "Unset")) return {Ease::Default, {}};
    // A name without a curve still gives a usable pace: Apply finds curve empty and falls back to
    // the linear ease.
    return {Ease::Linear, LoadCurve(word)};
}

std::optional<Curve> Pace::LoadCurve(const std::string& name) {
    const auto prefab = Assets::Load<SceneObject>("Curve/" + name + ".prefab", Cache::Unload::Temp10);
    if (!prefab) return {};
    if (const auto holder = prefab->Get<CartoonCurve>()) return holder->curve;
    Logger::Error("{0}未加挂CartoonCurve组件", name);
    return {};
}

CartoonAnimation::Done CartoonAnimation::Reporter(int id) {
    return [id, begun = generation] {
        if (begun == generation) Report(id);
    };
}

// The record goes first, since the report may start anything.
void CartoonAnimation::Report(int id) {
    if (const AnimationInfo* info = anims.Find(id)) {
        // Copied, because info points into the map and the erase ends it.
        const Done cleanUp = info->cleanUp;
        anims.erase(id);
        if (cleanUp) cleanUp();
    }
    CartoonMgr::OnAnimationFinished(id);
}

void CartoonAnimation::Start(int id, const Tween& tween, const Done& cleanUp, Tap tap) {
    tween.OnComplete(Reporter(id));
    AnimationInfo info(AnimationType::Glide, 0, tap == Tap::Completes, cleanUp);
    info.tween = tween;
    anims[id] = std::move(info);
}

void CartoonAnimation::StartTimer(int id, float seconds, const Done& cleanUp) {
    // Recorded before the timer starts, because Report needs cleanUp if the timer ends within the
    // call. Report has then erased the record, and setting the handle would bring an entry back
    // under that id.
    anims[id] = {AnimationType::Timer, 0, /*endsByTap=*/false, cleanUp};
    const std::uint32_t timer = Timer::Add(seconds, Reporter(id)); // 0 when it has ended within the call
    if (timer != 0) anims[id].handle = timer;
}

void CartoonAnimation::OnPlayVoice(int id, std::uint32_t playingId) {
    anims[id] = {AnimationType::Audio, playingId, /*endsByTap=*/true};
}

void CartoonAnimation::Complete(const AnimationInfo& info, int id) {
    switch (info.type) {
    case AnimationType::Glide:
        info.tween.Complete();
        break;
    case AnimationType::Timer:
        Timer::ForceEnd(info.handle, /*bComplete=*/true);
        break;
    case AnimationType::Audio:
        Audio::StopSound(info.handle);
        // Stopping a voice doesn't go through a Reporter callback, as the end of a tween or timer
        // does, so it is reported here.
        Report(id);
        break;
    case AnimationType::Movie:
        break; // it ends when its film does
    }
}

void CartoonAnimation::SetAnimationComplete(int id) {
    const AnimationInfo* info = anims.Find(id);
    // Complete gets a copy, since Report erases the record while Complete is still running.
    if (info && info->canComplete) Complete(AnimationInfo(*info), id);
}

void CartoonAnimation::SetAllAnimationComplete() {
    const unsigned begun = generation;
    // The ids are gathered first, as reports may add or erase records during the loop; each is
    // looked up again before use.
    std::vector<int> ids;
    for (const auto& [id, info] : anims) ids.push_back(id);
    for (const int id : ids) {
        if (begun != generation) return; // a report has ended the document
        if (const AnimationInfo* info = anims.Find(id)) Complete(AnimationInfo(*info), id);
    }
}

void CartoonAnimation::Update() {
    const unsigned begun = generation;
    std::vector<int> over;
    for (const auto& [id, info] : anims) {
        // Timers and films count as running here, as their ends come through their own callbacks.
        const bool hasEnded = info.type == AnimationType::Glide   ? !info.tween.IsAlive()
                              : info.type == AnimationType::Audio ? !Audio::IsPlaying(info.handle)
                                                                  : false;
        if (hasEnded) over.push_back(id);
    }
    for (const int id : over)
        if (begun == generation && anims.contains(id)) Report(id);
}

void CartoonAnimation::Clear() {
    // Raised before tweens and timers are stopped, so that a late callback of theirs reports
    // nothing.
    ++generation;
    for (const auto& [id, info] : std::exchange(anims, {})) {
        if (info.type == AnimationType::Glide) info.tween.Kill();
        if (info.type == AnimationType::Timer) Timer::ForceEnd(info.handle, /*bComplete=*/false);
        if (info.type == AnimationType::Audio) Audio::StopSound(info.handle);
        if (info.cleanUp) Log::Guard("the end of an animation", [&, &end = info.cleanUp] { end(); });
    }
}

// Update() reports them.
void CartoonAnimation::OnDestoryCartoonObj(const ObjectPtr& object) { Tween::KillAll(object); }
} // namespace Game::Cartoon
