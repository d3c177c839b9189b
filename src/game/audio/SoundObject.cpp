/*
 * Lends out what a sound needs while it plays: an element with its data and a scene object that
 * emits it, both reused through idle queues. GetIdle makes an element busy, Start records its
 * playing id, and Release takes it back along with its object and its hold on a bank. Sounds with
 * the same target share one object, which counts its users. A SoundObjectFollow on that object
 * copies the target's place each frame and reports once when the target is gone.
 */
#include "game/audio/SoundObject.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/sound/SoundComponents.h"
#include "engine/time/Time.h"
#include "game/audio/SoundListener.h"
#include "game/audio/SoundManager.h"

REGISTER(Game::SoundObjectFollow)

using namespace Engine;

namespace Game {
constexpr float SweepIntervalSeconds = 5;
// How long an element may stay busy without Start being called before the sweep takes it back.
constexpr float MaxUnpostedSeconds = 10;

void SoundObject::Element::Start(std::uint32_t paramPlayingID) {
    playingID = paramPlayingID;
    isPosted = true;
}

SoundObject::ElementPtr SoundObject::GetIdle(const ObjectPtr& objFollow) {
    // Before making a new element, tries to win back those whose sounds have ended. The interval
    // keeps a burst of new sounds from scanning the list each time.
    if (idleAudios.empty() && Time::Now() - removeInvalidBusyTime > SweepIntervalSeconds) RemoveInvalidBusy();
    if (idleAudios.empty()) idleAudios.push_back(std::make_shared<Element>());
    SoundListener::Create(); // starts the sound engine

    const ElementPtr element = std::move(idleAudios.front());
    idleAudios.pop_front();
    // The index names this use and not the element, so Stop with an index from an earlier use
    // finds nothing.
    element->index = incrementIndex++;
    element->createTime = Time::Now();
    element->playingID = 0;
    element->isPosted = false;
    // A hash of 0 means no target, and such a sound gets an object to itself.
    element->hash = objFollow ? objFollow.Id() : 0;
    element->obj = awObject.GetIdle(element->hash);

    busyAudios.push_back(element);
    return element;
}

void SoundObject::UpdateFollow(const ElementPtr& element, const ObjectPtr& target, TargetGone callbackWhenNullTarget) {
    if (!target) return;
    element->follow = element->obj->GetOrAdd<SoundObjectFollow>();
    element->follow->SetEnabled(true);
    element->follow->Set(target, std::move(callbackWhenNullTarget), element);
}

void SoundObject::RemoveInvalidBusy() {
    removeInvalidBusyTime = Time::Now();
    // Runs backwards because Release erases from busyAudios, and that shifts only entries already
    // visited.
    for (std::size_t i = busyAudios.size(); i-- > 0;) {
        const Element& element = *busyAudios[i];
        if (SoundManager::IsPlaying(element.playingID)) continue;
        // A posted sound that no longer plays has ended. One that isn't posted yet doesn't play
        // either, so it is given time first.
        if (element.isPosted || Time::Now() - element.createTime > MaxUnpostedSeconds) Release(busyAudios[i]);
    }
}

void SoundObject::Stop(int index) { Release(GetBusy(index)); }

void SoundObject::StopByPlayingID(std::uint32_t playingID) { Release(GetBusyByPlayingID(playingID)); }

// Takes the pointer by value, so the element outlives its removal from busyAudios even when the
// argument is that very entry. Null is ignored, which lets Stop pass on a failed search.
void SoundObject::Release(ElementPtr element) {
    if (!element) return;
    std::erase(busyAudios, element);

    // Doppler and follower are detached before the object goes back, since it may then be
    // destroyed or lent to another sound.
    RemoveDoppler(*element);
    if (const auto follow = std::exchange(element->follow, nullptr)) follow->RemoveParam(element);
    awObject.pushToIdle(element->hash, element->obj);

    // The name stands for one reference to the bank. SetCurrentLanguage empties it when it returns
    // that reference early, and then nothing is given back here.
    if (!element->bankName.empty()) callDelayUnload(element->bankName);
    element->bankName.clear();
    idleAudios.push_back(std::move(element));
}

SoundObject::ElementPtr SoundObject::GetBusy(int index) const {
    const auto found = std::ranges::find(busyAudios, index, &Element::index);
    return found == busyAudios.end() ? nullptr : *found;
}

SoundObject::ElementPtr SoundObject::GetBusyByPlayingID(std::uint32_t playingID) const {
    const auto found = std::ranges::find(busyAudios, playingID, &Element::playingID);
    return found == busyAudios.end() ? nullptr : *found;
}

void SoundObject::AddDoppler(Element& element, float speedOfSound, float dopplerFactor, float emitterFactor,
                             float listenerFactor) {
    if (element.hasDoppler || !element.obj) return;
    const Ref<SoundDoppler> doppler = element.obj->GetOrAdd<SoundDoppler>();
    doppler->SetEnabled(true);
    doppler->SetData(speedOfSound, dopplerFactor, emitterFactor, listenerFactor, element.playingID);
    element.hasDoppler = true;
}

void SoundObject::RemoveDoppler(Element& element) {
    // The flag is cleared in the same step, so a second call does nothing. The component is only
    // disabled, and AddDoppler finds it again.
    if (!std::exchange(element.hasDoppler, false) || !element.obj) return;
    element.obj->GetOrAdd<SoundDoppler>()->SetEnabled(false);
}

SoundObject::ObjectPtr SoundObject::AwObject::GetIdle(int hash) {
    if (hash == 0) return TakeUnused();

    // An entry whose object has been destroyed doesn't count, and a new object is taken for the
    // target.
    if (Shared* shared = dicFollow.Find(hash); shared && shared->object) {
        ++shared->users;
        return shared->object;
    }

    const ObjectPtr object = TakeUnused();
    dicFollow.Add(hash, {.object = object, .users = 1});
    return object;
}

SoundObject::ObjectPtr SoundObject::AwObject::TakeUnused() {
    while (!idleObjects.empty()) {
        const ObjectPtr object = std::move(idleObjects.front());
        idleObjects.pop_front();
        // Objects can be destroyed while they wait in the queue, so dead ones are dropped.
        if (!object) continue;
        object->SetActive(true);
        return object;
    }

    if (!soundObjParent) {
        soundObjParent = Scene::New("SoundObjects");
        Scene::Survive(soundObjParent);
    }
    const ObjectPtr object = Scene::New("SO" + std::to_string(++createSONum), soundObjParent);
    object->Add<SoundEmitter>();
    return object;
}

void SoundObject::AwObject::pushToIdle(int hash, const ObjectPtr& obj) {
    // With two sounds on one car, the first release lowers users from 2 to 1 and leaves the object
    // in place; the second removes the entry and frees the object. An entry that now holds a
    // different object isn't touched.
    if (Shared* shared = dicFollow.Find(hash); shared && shared->object == obj) {
        if (--shared->users > 0) return;
        dicFollow.Remove(hash);
    }
    if (!obj) return;

    // An enabled follower would go on moving the object for its next user.
    if (const auto follow = obj->Get<SoundObjectFollow>()) follow->SetEnabled(false);
    if (!SoundManager::useObjectPool) {
        Scene::Destroy(obj);
        return;
    }
    obj->SetActive(false);
    idleObjects.push_back(obj);
}

void SoundObject::AwObject::removeRedundancyObject(int idleAudioMaxCount) {
    // A negative limit counts as 0 and empties the queue. Objects go from the back, while
    // TakeUnused takes from the front.
    while (std::ssize(idleObjects) > std::max(idleAudioMaxCount, 0)) {
        Scene::Destroy(idleObjects.back());
        idleObjects.pop_back();
    }
}

void SoundObjectFollow::Set(const Ref<SceneObject>& follow, SoundObject::TargetGone callWhenNull,
                            const SoundObject::ElementPtr& element) {
    target = follow;
    // One follower serves all the sounds on its object: the newest callback replaces the last one,
    // while the elements add up.
    callbackWhenNullTarget = std::move(callWhenNull);
    paramCallbacks.push_back(element);
    Follow(); // so that the sound doesn't begin where the object was last used
}

void SoundObjectFollow::Follow() {
    Object()->SetPosition(target->Position());
    Object()->SetRotation(target->Rotation());
}

void SoundObjectFollow::Frame() {
    // A target that is merely inactive counts as gone, just like a destroyed one.
    if (target && target->IsActive()) {
        Follow();
        return;
    }

    // Taking the callback out makes it run once, not again in each later frame.
    const SoundObject::TargetGone callback = std::exchange(callbackWhenNullTarget, nullptr);
    if (!callback) return;
    // Loops over a copy, because a callback that releases its element changes paramCallbacks
    // through RemoveParam.
    for (const SoundObject::ElementPtr& element : std::vector(paramCallbacks)) callback(*element);
}
} // namespace Game
