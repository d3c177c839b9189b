/*
 * Runs the mix: starts, pauses and stops music, fades the bus volumes and changes the voice
 * language. Music is tracked in dicMusicTrans, which maps a playing id to the object it follows,
 * so calls that name an object first look up its ids and then use the calls by id. Volumes pass
 * through SetRTPCValue, with the player's settings giving both the scale and the switch of a bus.
 * A setting must be stored before its change handler is called, because the handler reads it back.
 */
#include "core/Logger.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/audio/SoundListener.h"
#include "game/audio/SoundManager.h"
#include "game/audio/SoundObject.h"
#include "game/config/settings/GameSetting.h"
#include "game/utils/RunState.h"

using namespace Engine;

namespace Game {
namespace {
constexpr float MusicChangeFadeSeconds = 1;
constexpr float SettingFadeSeconds = 1;

// Whether the player wants to hear a bus. Other parameters have no switch.
bool IsSwitchedOn(std::string_view busName) {
    const GameSetting& settings = GameSetting::Instance();
    if (busName == SoundManager::MusicRTPC) return settings.MusicSetting();
    if (busName == SoundManager::SoundRTPC) return settings.SoundSetting();
    if (busName == SoundManager::VoiceRTPC) return settings.GirlVoice();
    return true;
}

// The target is worked out afresh from the settings: the bus's full scaled level when it is on, 0
// when it is off.
void ApplySwitch(std::string_view busName) {
    SoundManager::SetOnOff(busName, IsSwitchedOn(busName), SettingFadeSeconds);
}
} // namespace

// Music

SoundManager::ObjectPtr SoundManager::MusicTarget(const ObjectPtr& follow) {
    // A null follow stands for the listener's object while musicFollowListener is set. Otherwise
    // it stays null, and PlayMusic posts at the origin.
    if (follow || !musicFollowListener) return follow;
    return SoundListener::Get()->Object();
}

std::vector<SoundManager::PlayingId> SoundManager::GetMusicIdsFromTransform(const ObjectPtr& follow) {
    std::vector<PlayingId> ids;
    if (!IsOn()) return ids;
    const ObjectPtr wanted = MusicTarget(follow);
    // The stored targets went through MusicTarget as well, so a null follow finds the music that
    // was started with null, as long as musicFollowListener hasn't changed since.
    for (const auto& [id, target] : dicMusicTrans)
        if (target.Get() == wanted.Get()) ids.push_back(id);
    return ids;
}

SoundManager::PlayingId SoundManager::PlayMusic(std::string_view eventName, ObjectPtr follow, bool isCloseSameFollow) {
    if (!IsOn()) return 0;
    follow = MusicTarget(follow);
    // This must come before the new id is recorded, or the new piece would be found by its target
    // and stopped too. The old one fades out while the new one is already playing.
    if (isCloseSameFollow) StopMusic(follow, MusicChangeFadeSeconds);

    const PlayingId id = follow ? PostEvent(eventName, follow) : PostEvent(eventName, Vec3{});
    // An id of 0 means that nothing was posted. It must not get into the map, since StopMusic
    // takes 0 to mean all music.
    if (id != 0) dicMusicTrans[id] = follow;
    return id;
}

// Music is forgotten as soon as its fade-out begins. While it fades it can no longer be found by
// its target, and a second stop of the same id ends in the error branch.
void SoundManager::StopMusic(PlayingId playingId, float fadeOutTime) {
    if (!IsOn()) return;
    if (playingId == 0) {
        for (const auto& [id, target] : dicMusicTrans) StopPlayingID(id, Milliseconds(fadeOutTime));
        dicMusicTrans.clear();
    } else if (dicMusicTrans.erase(playingId)) {
        StopPlayingID(playingId, Milliseconds(fadeOutTime));
    } else {
        Logger::Error("StopMusic faild:{0} Time:{1}", GetEventNameFromPlayingID(playingId), Time::Now());
    }
}

// The entry stays in dicMusicTrans, so a later ResumeMusic by target still finds the paused piece.
void SoundManager::PauseMusic(PlayingId playingId, float fadeOutTime) {
    if (!IsOn()) return;
    Logger::Info("Wwise PauseMusic : {0} Time:{1}  realtime:{2}", GetEventNameFromPlayingID(playingId), Time::Now(),
                 Time::Real());
    PauseAudio(playingId, fadeOutTime);
}

void SoundManager::ResumeMusic(PlayingId playingId, float fadeInTime) {
    if (!IsOn()) return;
    Logger::Info("Wwise ResumeMusic : {0} Time:{1}", GetEventNameFromPlayingID(playingId), Time::Now());
    ResumeAudio(playingId, fadeInTime);
}

void SoundManager::StopMusic(const ObjectPtr& follow, float fadeOutTime) {
    // The ids come as a separate vector because stopping by id erases from dicMusicTrans, which
    // would break a loop over the map itself. A target without music gives an empty list, so
    // nothing stops.
    for (const PlayingId id : GetMusicIdsFromTransform(follow)) StopMusic(id, fadeOutTime);
}

void SoundManager::PauseMusic(const ObjectPtr& follow, float fadeOutTime) {
    for (const PlayingId id : GetMusicIdsFromTransform(follow)) PauseMusic(id, fadeOutTime);
}

void SoundManager::ResumeMusic(const ObjectPtr& follow, float fadeInTime) {
    for (const PlayingId id : GetMusicIdsFromTransform(follow)) ResumeMusic(id, fadeInTime);
}

std::vector<SoundManager::PlayingId> SoundManager::GetPlayingIdsFromMusic() {
    std::vector<PlayingId> ids;
    // An entry can outlast its sound, so each id is checked before it counts as playing.
    for (const auto& [id, target] : dicMusicTrans)
        if (IsPlaying(id)) ids.push_back(id);
    return ids;
}

std::vector<std::string> SoundManager::GetIsPlayingMusicEvents() {
    std::vector<std::string> names;
    for (const PlayingId id : GetPlayingIdsFromMusic()) names.push_back(GetEventNameFromPlayingID(id));
    return names;
}

// Parameters, switches and states

void SoundManager::SetCurrentMusicRTPC(std::string_view rtpc, float volume, float fadeTime) {
    // Only the pieces playing now get the value; music started later doesn't inherit it. Pieces
    // already fading out after StopMusic are left alone as well.
    for (const PlayingId id : GetPlayingIdsFromMusic())
        SetRTPCValueByPlayingID(rtpc, volume, id, Milliseconds(fadeTime));
}

SoundResult SoundManager::SetRTPCValueByPlayingID(const SoundName& rtpc, float value, PlayingId playingId,
                                                  int fadeMilliseconds) {
    if (!IsOn()) return SoundResult::Cancelled;
    // Id 0 sets the parameter without an object, the same form that SetRTPCValue uses for a bus.
    if (playingId == 0) return Sound::SetParameter(rtpc, value, nullptr, fadeMilliseconds);
    return Sound::SetParameterOf(playingId, rtpc, value, fadeMilliseconds);
}

SoundResult SoundManager::SetSwitch(std::string_view group, std::string_view state, const ObjectPtr& object) {
    return Sound::SetSwitch(group, state, object);
}

SoundResult SoundManager::SetSwitch(std::string_view group, std::string_view state, PlayingId playingId) {
    // The switch belongs to the emitting object and not to the one sound, so sounds that share the
    // object because they follow the same target get it too.
    return Sound::SetSwitch(group, state, GetAkGameObjectByPlayingID(playingId));
}

SoundResult SoundManager::SetState(std::string_view group, std::string_view state) {
    return Sound::SetState(group, state);
}

// Volumes

SoundResult SoundManager::SetRTPCValue(std::string_view busName, float val, float fadeTime, FadeCurve curve) {
    // A server has nothing to mix, so the call counts as done, and SetOnOff returns true there.
    if (RunState::IsServer()) return SoundResult::Success;
    const SoundResult result = Sound::SetParameter(busName, val, nullptr, std::max(Milliseconds(fadeTime), 0), curve);
    if (result != SoundResult::Success) Logger::Info("SetRTPCValue {0} -> {1} result: {2}", busName, val, result);
    return result;
}

float SoundManager::GetRTPCValue(std::string_view busName) { return Sound::Parameter(busName).value_or(-1); }

// val is a share of the player's own scale: with a scale of 0.8 and a base value of 100, 0.5 sets
// 40. While the bus is switched off the value is dropped, not kept for later, and switching on
// goes to the full scale.
void SoundManager::SetVolume(std::string_view busName, float val, float fadeTime, FadeCurve curve) {
    if (IsSwitchedOn(busName)) SetRTPCValue(busName, GetScale(busName) * val * RTPCBaseValue, fadeTime, curve);
}

float SoundManager::GetVolume(std::string_view busName) {
    const float scale = GetScale(busName);
    // Reverses SetVolume: 40 / (0.8 * 100) is 0.5. A scale of 0 can't be divided by, so it gives
    // 1. The cap matters when the scale was lowered after the value was set: 80 at a scale of 0.4
    // would give 2.
    return scale > 0 ? std::min(GetRTPCValue(busName) / (scale * RTPCBaseValue), 1.0f) : 1;
}

float SoundManager::GetScale(std::string_view busName) {
    // The names cross over here: the music bus takes the setting called SoundScale, and the sound
    // bus the one called AudioScale.
    if (busName == MusicRTPC) return GetSoundScale();
    if (busName == SoundRTPC) return GetAudioScale();
    if (busName == VoiceRTPC) return GetVoiceScale();
    return 1;
}

float SoundManager::GetSoundScale() { return GameSetting::Instance().SoundScale(); }

float SoundManager::GetAudioScale() { return GameSetting::Instance().AudioScale(); }

float SoundManager::GetVoiceScale() { return GameSetting::Instance().VoiceScale(); }

// The player's switch isn't consulted, so passing true raises even a bus that the player turned
// off. ApplySwitch is the route that respects it.
bool SoundManager::SetOnOff(std::string_view busName, bool isOn, float fadeTime) {
    const float value = isOn ? GetScale(busName) * RTPCBaseValue : 0;
    return SetRTPCValue(busName, value, fadeTime, FadeCurve::Exp3) == SoundResult::Success;
}

void SoundManager::SetOnAllSound(bool isOn, float fadeTime) {
    for (const std::string_view bus : {MusicRTPC, SoundRTPC, VoiceRTPC}) SetOnOff(bus, isOn, fadeTime);
}

void SoundManager::OnMusicSettingChanged() { ApplySwitch(MusicRTPC); }

void SoundManager::OnSoundSettingChanged() { ApplySwitch(SoundRTPC); }

void SoundManager::OnVoiceSettingChanged() { ApplySwitch(VoiceRTPC); }

// Brings the buses back after SetOnAllSound(false), but a bus that the player switched off stays
// at 0.
void SoundManager::ResumeAllSound() {
    for (const std::string_view bus : {MusicRTPC, SoundRTPC, VoiceRTPC}) ApplySwitch(bus);
}

// Languages

bool SoundManager::IsLanguageBank(std::string_view bankName) { return bankName.find("Voice") != bankName.npos; }

bool SoundManager::SetCurrentLanguage(Language language) {
    if (!IsOn()) return false;
    // A negative value turns into a huge unsigned index, so the one range check rejects it too.
    const auto index = static_cast<std::size_t>(language);
    if (index >= LanguageNames.size()) {
        Logger::Error("SetLanguage - failed-->{0}", static_cast<int>(language));
        return false;
    }

    Sound::SetLanguage(LanguageNames[index]);
    Logger::Warn("AkSoundEngine.SetCurrentLanguage({0}) result:{1}", LanguageNames[index], Sound::Language());

    // Voices that are still playing use banks of the old language, so they are stopped and their
    // references given back at once, without the usual wait.
    for (const auto& element : sound_object().GetBusys()) {
        if (!IsLanguageBank(element->bankName)) continue;
        StopPlayingID(element->playingID);
        // Without its bank's name, the sound's end doesn't give the same reference back again.
        UnloadBank(std::exchange(element->bankName, ""), /*isStopEvent=*/false);
    }
    const auto isVoice = [](const DelayUnload& waiting) { return IsLanguageBank(waiting.bankName); };
    // Voice banks that are only waiting to be unloaded go now as well. Their entries are erased
    // afterwards, or the wait would give the same references back a second time.
    for (const DelayUnload& waiting : delayUnloads)
        if (isVoice(waiting)) UnloadBank(waiting.bankName, /*isStopEvent=*/false);
    std::erase_if(delayUnloads, isVoice);
    // Comes after all the references are returned, so that the next voice loads its bank in the
    // new language.
    Sound::UnloadReleasedBanks();

    return Sound::Language() == LanguageNames[index];
}

SoundManager::Language SoundManager::GetCurrentLanguage() {
    const auto found = std::ranges::find(LanguageNames, Sound::Language());
    // The position in LanguageNames is the enum's value, so the two must keep the same order. A
    // language that isn't in the table is reported as English.
    return found == LanguageNames.end() ? Language::English : static_cast<Language>(found - LanguageNames.begin());
}
} // namespace Game
