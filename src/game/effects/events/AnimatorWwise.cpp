/*
 * Plays the sounds of animation events and stops them when their time is over. A fired
 * AnimatorWwiseEvent posts its sound through AnimatorWwise::PostEvent, which records the playing
 * sound in a watcher component on the handler's object. The watcher's LateFrame asks IsDisappear
 * about each sound, waits out a delay and then stops it, and it turns the watcher off once nothing
 * is left. StopSounds and DestroyAll skip that delay.
 */
#include "game/effects/events/AnimatorWwise.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/audio/SoundManager.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/online/FightConfig.h"

REGISTER(AnimatorWwiseEvent, AnimatorWwiseEvent::SoundPath, AnimatorWwise, StopWwiseEvent)

using namespace Engine;
using Game::SoundManager;

constexpr float CheckPlayingIDTimeInterval = 3; // seconds
constexpr int MaxRandomSounds = 1000;

std::vector<std::string> AnimatorWwiseEvent::PreLoadPathList() const {
    std::vector<std::string> paths = objsSoundPath;
    // Slots that ResetRandomSound added have empty paths until they are filled in, and there is
    // nothing to preload for them.
    std::erase(paths, "");
    return paths;
}

void AnimatorWwiseEvent::OnFire(AnimatorEventHandler& handler, int layerIndex, int stateNameHash, float fireTime) {
    if (Online::FightConfig::IsServer() || eventName.empty()) return;
    if (!AnimatorEventHandler::EnableAnimatorWwise || handler.IsDisableAnimatorWwises) return;
    if (onlySelf && !handler.InLocalTeam()) return;
    // The record shares ownership of the event, so the watcher can read its settings for as long
    // as the sound is tracked.
    AnimatorWwise::PostEvent({shared_from_this(), this}, handler, layerIndex, stateNameHash, fireTime);
}

bool AnimatorWwiseEvent::IsEquals(const AnimatorEventBase* obj) const {
    const auto* other = dynamic_cast<const AnimatorWwiseEvent*>(obj);
    return other && AnimatorEventBase::IsEquals(obj) && akEventId == other->akEventId &&
           curPlayId == other->curPlayId && objsSoundPath == other->objsSoundPath && eventName == other->eventName &&
           disappearIfStateChanged == other->disappearIfStateChanged;
}

void AnimatorWwiseEvent::ResetRandomSound(int count) {
    // Clamped before the cast, since a negative count would become a huge size: -3 gives 0, and
    // 5000 gives 1000.
    const auto length = static_cast<std::size_t>(std::clamp(count, 0, MaxRandomSounds));
    while (prefabRandomSounds.size() < length)
        prefabRandomSounds.push_back({.pathIndex = static_cast<int>(prefabRandomSounds.size())});
    // The loop above has done any growing, with each new entry pointing to its own index, so this
    // only cuts off a surplus. The paths and volumes then get the same length, and new volumes are
    // 1.
    prefabRandomSounds.resize(length);
    objsSoundPath.resize(length);
    objsVolume.resize(length, 1);
}

std::uint32_t AnimatorWwiseEvent::PostEvent(const Ref<SceneObject>& object) const {
    // Only the position at this moment is passed on here, not the object.
    if (isPlayAtPosition) return SoundManager::PostEvent(eventName, object->Position());
    return SoundManager::PostEvent(eventName, object);
}

Ref<AnimatorWwise> AnimatorWwise::PostEvent(const Record& record, AnimatorEventHandler& handler, int layerIndex,
                                            int stateHash, float fireTime) {
    const Ref<AnimatorWwise> watcher = handler.Object()->GetOrAdd<AnimatorWwise>();
    watcher->m_handler = handler;
    watcher->SetEnabled(true);

    const std::uint32_t playingId = record->PostEvent(handler.Object());
    // With 0 there is no sound to track. The watcher is already enabled, but its next LateFrame
    // turns it off if it holds nothing else.
    if (playingId == 0) return watcher;

    std::vector<WwiseData>& all = watcher->dicData;
    // Firings of the same event share one entry, which keeps the layer and state of the first. New
    // sounds go to the end, so the front is the oldest.
    auto data = std::ranges::find(all, record, &WwiseData::record);
    if (data == all.end()) data = all.insert(all.end(), {record, layerIndex, stateHash});
    data->elems.push_back({playingId, fireTime});
    return watcher;
}

void AnimatorWwise::LateFrame() {
    for (WwiseData& data : dicData) {
        // A negative setLoopDisappearTime counts as 0: -1 with a destroyDelay of 0.5 gives 0.5,
        // and 2 gives 2.5.
        const float delay = std::max(data.record->setLoopDisappearTime, 0.0f) + data.record->destroyDelay;
        // Going backwards lets the erase below leave the unvisited indexes valid, and asks the
        // oldest sound last, as IsDisappear needs.
        for (std::size_t i = data.elems.size(); i-- > 0;) {
            Element& element = data.elems[i];
            // The stop time is set once and never taken back, so returning to the state doesn't
            // save the sound. With no delay it stops in this same pass.
            if (!element.stopTime && IsDisappear(data, element)) element.stopTime = Time::Now() + delay;
            if (!element.stopTime || *element.stopTime > Time::Now()) continue;
            StopPlay(data, element);
            data.elems.erase(data.elems.begin() + i);
        }
    }

    std::erase_if(dicData, [](const WwiseData& data) { return data.elems.empty(); });
    if (dicData.empty()) SetEnabled(false);
}

bool AnimatorWwise::IsDisappear(WwiseData& data, const Element& element) const {
    const AnimatorWwiseEvent& record = *data.record;
    // Comes first, because the state check at the end uses m_handler.
    if (!m_handler || m_handler->IsDisableAnimatorWwises) return true;
    // A duration of 0 or less sets no limit. A sound created at 5 with a duration of 2 is over
    // from 7 on.
    if (record.duration > 0 && Time::Now() >= element.createTime + record.duration) return true;

    // One lastCheckTime serves all sounds of the entry, which limits how often the sound engine is
    // asked.
    if (Time::Now() - data.lastCheckTime > CheckPlayingIDTimeInterval) {
        if (!SoundManager::IsPlaying(element.playingId)) return true;
        // The oldest sound is asked last. Otherwise ended ones would pile up behind a newer one that still plays.
        if (&element == &data.elems.front()) data.lastCheckTime = Time::Now();
    }

    if (!record.disappearIfStateChanged) return false;
    // A negative layer has no state to compare with, so it counts as changed, and the handler
    // isn't asked about it.
    return data.belongedLayerIndex < 0 ||
           m_handler->GetCurrentStateInfo(data.belongedLayerIndex).pathHash != data.belongedStateHash;
}

void AnimatorWwise::StopPlay(const WwiseData& data, const Element& element) {
    SoundManager::StopPlayingID(element.playingId, SoundManager::Milliseconds(data.record->fadeoutTime),
                                FadeCurve::Exp1);
}

void AnimatorWwise::StopSounds() {
    for (const WwiseData& data : dicData)
        for (const Element& element : data.elems) StopPlay(data, element);
    // Forgotten at once, so LateFrame can't stop them a second time; the fade-out is left to the
    // sound engine.
    dicData.clear();
}

void AnimatorWwise::DestroyAll() {
    for (const Ref<AnimatorWwise>& watcher : Scene::All<AnimatorWwise>()) watcher->StopSounds();
}

void StopWwiseEvent::StopWwise(const std::vector<Value>& pars) {
    // Expects the type and then the root object; a shorter list is ignored.
    if (pars.size() < 2) return;
    const auto root = pars[1].As<Ref<SceneObject>>();
    std::vector<int>* indexes = dicWwiseIndexs.Find(pars[0].As<StopWwiseEventType>());
    // Find gives a pointer to the stored list, so this empties the original. It does so only if
    // this object is the root or lies below it.
    if (indexes && root && root->IsOrIsAbove(Object())) indexes->clear();
}
