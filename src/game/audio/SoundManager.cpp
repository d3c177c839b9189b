/*
 * Turns event names into playing sounds and controls them by playing id. Post finds the event's
 * bank in the map, takes an element from the pool, loads the bank and starts the event; when the
 * sound ends, OnSoundEnded hands the id back to the pool. The pool was given AddDelayUnload,
 * through which bank references enter the queue of delayed releases. Calls on many sounds walk the
 * pool's busy elements and tell music from the rest by looking up the id in dicMusicTrans.
 */
#include "game/audio/SoundManager.h"
#include "core/Logger.h"
#include "core/events/GameEvent.h"
#include "engine/io/File.h"
#include "engine/io/Settings.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Json.h"
#include "engine/time/Time.h"
#include "game/Hooks.h"
#include "game/audio/AkEventToBankMapping.h"
#include "game/audio/SoundListener.h"
#include "game/audio/SoundObject.h"
#include "game/utils/RunState.h"

using namespace Engine;

namespace Game {
namespace {
constexpr int TargetGoneFadeMilliseconds = 1000;
constexpr float GlobalFadeSeconds = 1; // of the global pause and resume, and of the music at a clean-up

// Runs when the sound engine reports the end of a sound that Post started, and finds the pool
// element by its playing id.
void OnSoundEnded(std::uint32_t playingId, const Value&) { SoundManager::sound_object().StopByPlayingID(playingId); }

void OnTargetGone(const SoundObject::Element& element) {
    SoundManager::StopPlayingID(element.playingID, TargetGoneFadeMilliseconds, FadeCurve::Linear);
}

} // namespace

std::unique_ptr<AkEventToBankMapping> SoundManager::event_bank_info;

// Both conditions are read at each call, so a change of isEnable takes effect with the next one.
bool SoundManager::IsOn() { return isEnable && !RunState::IsServer(); }

// The pool is built at the first call and not at program start, and is the same object from then
// on.
SoundObject& SoundManager::sound_object() {
    static SoundObject pool(&AddDelayUnload);
    return pool;
}

// The record is corrected even where isEnable is off, but not on a server. A second run reads the
// map anew, keeps the listener that exists and applies the volumes again.
void SoundManager::Initialize() {
    if (RunState::IsServer()) return;
    Log::Guard("FixRecordJson", &FixRecordJson);
    if (!isEnable) return;

    LoadConfig();
    SoundListener::Get();
    ResumeAllSound();
}

void SoundManager::FixRecordJson() { Hooks::calls->FixRecordJson(); }

void SoundManager::LoadConfig() { event_bank_info = AkEventToBankMapping::LoadConfig("", /*isMappingNameToID=*/true); }

void SoundManager::CheckAndInitEventBankInfo() {
    if (!event_bank_info) LoadConfig();
}

const AkEventToBankMapping* SoundManager::BankMap() {
    CheckAndInitEventBankInfo();
    return event_bank_info.get();
}

// UnloadAllBanks has to come first, while the pool's elements still have their registered objects
// and playing ids. The calls after it clear what the sound engine itself still holds.
void SoundManager::Clear() {
    if (!IsOn()) return;
    StopMusic(PlayingId{0}, GlobalFadeSeconds);
    UnloadAllBanks();

    Sound::DeliverCallbacks();
    Sound::StopAll();
    Sound::UnregisterAllObjects();
    Sound::UnloadFilePackages();
    Sound::ClearBanks();
    Sound::Render();
}

// The checks come before the pool is touched, so an event that the map doesn't know returns 0
// without using up an element or a bank reference.
SoundManager::PlayingId SoundManager::Post(std::string_view eventName, const ObjectPtr& target,
                                           std::optional<Vec3> position) {
    if (!IsOn() || eventName.empty() || !BankMap()) return 0;
    const std::string_view bank = event_bank_info->GetBankNameByEvent(eventName);
    if (bank.empty()) return 0;

    const SoundObject::ElementPtr element = sound_object().GetIdle(target);
    element->eventName = eventName;
    element->bankName = bank;
    if (position) element->obj->SetPosition(*position);
    static const SoundObject::TargetGone onTargetGone = &OnTargetGone;
    SoundObject::UpdateFollow(element, target, onTargetGone);

    // The entry makes the bank known to UnloadIdleBanks, which looks through this map alone. A
    // later post of the same bank overwrites the time.
    dicLoadedBank[element->bankName] = Time::Now();
    // The bank must be loaded before the event is posted, because the event's data lies in it.
    // Each post loads it again and so holds a reference of its own: three posts take three.
    Sound::LoadBank(element->bankName);
    static const Sound::OnEnd onEnded = &OnSoundEnded;
    element->Start(Sound::Post(element->eventName, element->obj, onEnded));
    return element->playingID;
}

SoundManager::PlayingId SoundManager::PostEvent(std::string_view eventName, const ObjectPtr& postGO) {
    return Post(eventName, postGO, std::nullopt);
}

// If the map gives an empty name for the id, Post returns 0.
SoundManager::PlayingId SoundManager::PostEvent(std::uint32_t eventID, const ObjectPtr& postGO) {
    return IsOn() && BankMap() ? PostEvent(event_bank_info->GetEventName(eventID), postGO) : 0;
}

SoundManager::PlayingId SoundManager::PostEvent(std::string_view eventName, Vec3 position) {
    return Post(eventName, nullptr, position);
}

// The new sound targets the pooled object of the other one. Once that other sound has ended, the
// target is null and the event is posted without one.
SoundManager::PlayingId SoundManager::PostEventFindAkObject(std::string_view eventName, PlayingId akObjectPlayingID) {
    return PostEvent(eventName, GetAkGameObjectByPlayingID(akObjectPlayingID));
}

bool SoundManager::IsPlaying(PlayingId playingId) { return GetEventIDFromPlayingID(playingId) != 0; }

// Asks the sound engine and not the pool, so it also answers for sounds that were posted outside
// the pool.
std::uint32_t SoundManager::GetEventIDFromPlayingID(PlayingId playingId) {
    return IsOn() ? Sound::EventOf(playingId) : 0;
}

// Uses the map if it is there but doesn't load it, so the name is empty before the first load.
std::string SoundManager::GetEventNameFromPlayingID(PlayingId playingId) {
    const std::uint32_t event = Sound::EventOf(playingId);
    return event != 0 && event_bank_info ? std::string(event_bank_info->GetEventName(event)) : "";
}

SoundManager::ObjectPtr SoundManager::GetAkGameObjectByPlayingID(PlayingId playingId) {
    if (!IsOn() || playingId == 0) return nullptr;
    const auto element = sound_object().GetBusyByPlayingID(playingId);
    return element ? element->obj : nullptr;
}

void SoundManager::StopPlayingID(PlayingId playingId, int fadeMilliseconds, FadeCurve curve) {
    if (IsOn()) Sound::Stop(playingId, fadeMilliseconds, curve);
}

void SoundManager::PauseAudio(PlayingId playingId, float fadeTime) {
    Sound::Act(SoundAction::Pause, playingId, Milliseconds(fadeTime));
}

void SoundManager::ResumeAudio(PlayingId playingId, float fadeTime) {
    Sound::Act(SoundAction::Resume, playingId, Milliseconds(fadeTime));
}

void SoundManager::PauseAudio(std::string_view eventName, float fadeTime) {
    if (!eventName.empty()) Sound::Act(SoundAction::Pause, eventName, ObjectPtr(), Milliseconds(fadeTime));
}

void SoundManager::ResumeAudio(std::string_view eventName, float fadeTime) {
    if (!eventName.empty()) Sound::Act(SoundAction::Resume, eventName, ObjectPtr(), Milliseconds(fadeTime));
}

// A seek needs an object, so this goes through the busy elements: if two clouds play the same
// event, both are moved to the same position.
void SoundManager::SeekAudioPosition(std::string_view eventName, float seconds) {
    if (!IsOn()) return;
    for (const auto& element : sound_object().GetBusys())
        if (element->eventName == eventName && element->obj)
            Sound::Seek(eventName, element->obj, Milliseconds(seconds));
}

// The two flags choose together. With isContainMusic and not isOnlyHandleMusic the action reaches
// all busy sounds, with both set just the music, with neither just the other sounds, and with
// isOnlyHandleMusic alone none.
void SoundManager::ExecuteActionOnAllEvent(SoundAction action, bool isContainMusic, bool isOnlyHandleMusic,
                                           float fadeTime) {
    if (!IsOn() || !AllowExcuteAction) return;
    for (const auto& element : sound_object().GetBusys()) {
        const bool isMusic = dicMusicTrans.contains(element->playingID);
        if (isMusic ? isContainMusic : !isOnlyHandleMusic)
            Sound::Act(action, element->playingID, Milliseconds(fadeTime));
    }
}

// The rain effect is told even while AllowExcuteAction holds the action back from the busy sounds.
void SoundManager::PausePlayingAudios(bool isContainMusic) {
    if (!IsOn()) return;
    ExecuteActionOnAllEvent(SoundAction::Pause, isContainMusic, /*isOnlyHandleMusic=*/false, GlobalFadeSeconds);
    GlobalEvent::dispatch(eEventName::OnCameraEffect_RainningSetEnablePlayAudio, {false});
}

void SoundManager::ResumePlayingAudios(bool isContainMusic) {
    if (!IsOn()) return;
    ExecuteActionOnAllEvent(SoundAction::Resume, isContainMusic, /*isOnlyHandleMusic=*/false, GlobalFadeSeconds);
    GlobalEvent::dispatch(eEventName::OnCameraEffect_RainningSetEnablePlayAudio, {true});
}

// Music goes through StopMusic and the loop passes over music ids, so without isContainMusic the
// music plays on.
void SoundManager::StopAll(bool isContainMusic, float fadeTime) {
    if (!IsOn()) return;
    if (isContainMusic) StopMusic(PlayingId{0}, fadeTime);
    for (const auto& element : sound_object().GetBusys())
        if (!dicMusicTrans.contains(element->playingID))
            StopPlayingID(element->playingID, Milliseconds(fadeTime), FadeCurve::Exp1);
}

void SoundManager::AddDoppler(PlayingId playingId, float speedOfSound, float dopplerFactor, float emitterFactor,
                              float listenerFactor) {
    if (!IsOn()) return;
    // An id whose sound has ended has no busy element, and the call then does nothing.
    if (const auto element = sound_object().GetBusyByPlayingID(playingId))
        SoundObject::AddDoppler(*element, speedOfSound, dopplerFactor, emitterFactor, listenerFactor);
}

void SoundManager::RemoveDoppler(PlayingId playingId) {
    if (!IsOn()) return;
    if (const auto element = sound_object().GetBusyByPlayingID(playingId)) SoundObject::RemoveDoppler(*element);
}

void SoundManager::SetAudioInputCallbacks(Sound::SamplesHook samples, Sound::FormatHook format) {
    Sound::SetInputHooks(std::move(samples), std::move(format));
}
} // namespace Game
