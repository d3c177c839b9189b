#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/containers/OrderedSet.h"
#include "engine/math/Vec.h"
#include "engine/sound/Banks.h"
#include <array>

namespace Game {
class AkEventToBankMapping;
class SoundObject;

// The one layer between the game and the sound engine. Every sound is an event posted here:
//
//     const std::uint32_t id = SoundManager::PostEvent("Play_Rain", cloud); // follows the cloud; 0 if nothing started
//     SoundManager::StopPlayingID(id, 300, Engine::FadeCurve::Exp1);
//
// A post takes a reference on its event's bank, which is given back some minutes after the sound has ended. Fades are
// in seconds unless a parameter says milliseconds. Where sound is off, as on the room server, calls return at once.
class SoundManager {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Result = Engine::SoundResult;
    using PlayingId = std::uint32_t;

    enum class Language { English, Chinese, Janpanese };

    // A bank reference that is to be given back.
    struct DelayUnload {
        std::string bankName;
        float exacuteTime = 0; // game time
    };

    static constexpr float BankLingerSeconds = 300;
    static constexpr int MaxIdleSoundObjects = 30; // that a map entry leaves
    static constexpr std::string_view MusicRTPC = "Music", SoundRTPC = "Sound", VoiceRTPC = "Voice";
    static constexpr float RTPCBaseValue = 100; // of a volume at full scale
    static constexpr std::array<std::string_view, 3> LanguageNames = {"English(US)", "Chinese(PRC)", "Japanses"};

    static inline bool isEnable = true;            // the master switch
    static inline bool useObjectPool = true;       // else released sound objects are destroyed
    static inline bool musicFollowListener = true; // music without a target follows the listener
    static inline bool AllowExcuteAction = true;   // else the global pause and resume leave all sounds alone
    static inline bool IsOpenMusicLog = false;     // logs each release of `MusicBank`
    static inline std::string MusicBank = "Music";
    static inline Engine::OrderedSet<std::string> AudioAsset; // paths, for a developer's list

    // Posting and playing sounds (SoundManager.cpp)

    // Loads the bank map, creates the listener and applies the player's volumes. May run more than once.
    static void Initialize();
    // Drops the sound files whose bundles lie packed in the data folder from the record of unpacked ones.
    static void FixRecordJson();
    static void LoadConfig();
    static void CheckAndInitEventBankInfo();
    // Ends all sounds and unloads all banks.
    static void Clear();

    // Each returns the playing id, or 0 if nothing started. A sound fades out when its target is hidden or destroyed.
    static PlayingId PostEvent(std::string_view eventName, const ObjectPtr& postGO = {});
    static PlayingId PostEvent(std::uint32_t eventID, const ObjectPtr& postGO);
    static PlayingId PostEvent(std::string_view eventName, Engine::Vec3 position);
    // Posts at the place of another playing sound.
    static PlayingId PostEventFindAkObject(std::string_view eventName, PlayingId akObjectPlayingID);

    static bool IsPlaying(PlayingId playingId);
    // Both return 0 or an empty name once the sound has ended.
    static std::uint32_t GetEventIDFromPlayingID(PlayingId playingId);
    static std::string GetEventNameFromPlayingID(PlayingId playingId);
    // Returns the pooled object that a sound plays on, or null.
    static ObjectPtr GetAkGameObjectByPlayingID(PlayingId playingId);

    static void StopPlayingID(PlayingId playingId, int fadeMilliseconds = 0,
                              Engine::FadeCurve curve = Engine::FadeCurve::Exp3);
    static void PauseAudio(PlayingId playingId, float fadeTime);
    static void ResumeAudio(PlayingId playingId, float fadeTime);
    // These three act on every instance of the event.
    static void PauseAudio(std::string_view eventName, float fadeTime);
    static void ResumeAudio(std::string_view eventName, float fadeTime);
    static void SeekAudioPosition(std::string_view eventName, float seconds);

    static void ExecuteActionOnAllEvent(Engine::SoundAction action, bool isContainMusic, bool isOnlyHandleMusic,
                                        float fadeTime);
    // Both also tell the rain effect, which plays a sound of its own.
    static void PausePlayingAudios(bool isContainMusic);
    static void ResumePlayingAudios(bool isContainMusic);
    static void StopAll(bool isContainMusic, float fadeTime);

    static void AddDoppler(PlayingId playingId, float speedOfSound, float dopplerFactor, float emitterFactor,
                           float listenerFactor);
    static void RemoveDoppler(PlayingId playingId);
    static void SetAudioInputCallbacks(Engine::Sound::SamplesHook samples, Engine::Sound::FormatHook format);

    // Banks (SoundManagerBanks.cpp)

    static std::string GetBankNameFromEvent(std::string_view eventName);
    static std::vector<std::string> GetAllEvents();
    // Returns whether the bank map knows the event, and logs an error if it doesn't.
    static bool IsValidEvent(std::string_view eventName);

    // Loads a bank that isn't held yet, for good unless posts use it too. Calls back whatever the result.
    static void LoadBank(std::string_view bankName, bool isAsync, const Engine::Callback<void()>& callOnCompleted = {});
    static bool IsLoadBankInBankManager(std::string_view bankName);
    // Gives back one reference.
    static void UnloadBank(std::string_view bankName, bool isStopEvent);
    // Stops every sound and gives back the references that were waiting for their time.
    static void UnloadAllBanks();
    // Unloads every posted bank that no playing sound uses. Called when a map has been entered.
    static void UnloadIdleBanks();
    // Schedules the release of one reference.
    static void AddDelayUnload(std::string_view bankName);
    // Gives back the references that are due. Returns the seconds until the next one is, or 0 if none waits.
    static float UnloadDueBanks();
    static void LogDelayUnload(std::string_view bankName, bool isNullCook, std::string_view match);

    static Result PrepareBank(Engine::Sound::Preparation what, const Engine::SoundName& bank);
    static Result PrepareEvent(Engine::Sound::Preparation what, std::span<const Engine::SoundName> events);
    static Result UnprepareEvent(std::string_view eventName);
    static Result ClearPreparedEvents();

    static Result ClearAllPrepareEvents() { return ClearPreparedEvents(); }

    // Starts preparing an event and posts it without waiting, outside the pool and without a bank reference.
    static PlayingId PlayPrepareEvent(std::string_view eventName, ObjectPtr postGO);

    // Music, volumes and languages (SoundManagerMixing.cpp). A null target means the listener.

    // With `isCloseSameFollow`, the music that the target had fades out.
    static PlayingId PlayMusic(std::string_view eventName, ObjectPtr follow, bool isCloseSameFollow);
    // Id 0 stops all music. An id that wasn't started as music is logged and plays on.
    static void StopMusic(PlayingId playingId, float fadeOutTime);
    static void StopMusic(const ObjectPtr& follow, float fadeOutTime);
    static void PauseMusic(PlayingId playingId, float fadeOutTime);
    static void PauseMusic(const ObjectPtr& follow, float fadeOutTime);
    static void ResumeMusic(PlayingId playingId, float fadeInTime);
    static void ResumeMusic(const ObjectPtr& follow, float fadeInTime);
    // The music that still plays, oldest first.
    static std::vector<std::string> GetIsPlayingMusicEvents();
    static std::vector<PlayingId> GetPlayingIdsFromMusic();

    static void SetCurrentMusicRTPC(std::string_view rtpc, float volume, float fadeTime);
    static Result SetRTPCValueByPlayingID(const Engine::SoundName& rtpc, float value, PlayingId playingId,
                                          int fadeMilliseconds);

    static std::uint32_t GetRTPCIDFromEvent(std::string_view) { return 0; }

    static Result SetSwitch(std::string_view group, std::string_view state, const ObjectPtr& object);
    static Result SetSwitch(std::string_view group, std::string_view state, PlayingId playingId);
    static Result SetState(std::string_view group, std::string_view state);

    // Sets a volume to a share of what the player has chosen, unless the player has switched it off.
    static void SetVolume(std::string_view busName, float val, float fadeTime, Engine::FadeCurve curve);
    static float GetVolume(std::string_view busName);
    static Result SetRTPCValue(std::string_view busName, float val, float fadeTime, Engine::FadeCurve curve);
    // Returns -1 for a parameter that was never set.
    static float GetRTPCValue(std::string_view busName);
    // The player's volume of a bus; 1 for any other parameter.
    static float GetScale(std::string_view busName);
    static float GetSoundScale();
    static float GetAudioScale();
    static float GetVoiceScale();
    static bool SetOnOff(std::string_view busName, bool isOn, float fadeTime);
    static void SetOnAllSound(bool isOn, float fadeTime);

    static void SetMusicRTPC(bool isOn, float fadeTime) { SetOnOff(MusicRTPC, isOn, fadeTime); }

    // Switch the music, the sound effects, the voices, or all three as the settings say.
    static void OnMusicSettingChanged();
    static void OnSoundSettingChanged();
    static void OnVoiceSettingChanged();
    static void ResumeAllSound();

    static void OnScaleChanged() { ResumeAllSound(); }

    // Also stops the voices and gives back their banks, which the next post loads in the new language.
    static bool SetCurrentLanguage(Language language);
    static Language GetCurrentLanguage();
    static bool IsLanguageBank(std::string_view bankName);

    static SoundObject& sound_object(); // the pool

    static const std::vector<DelayUnload>& DelayUnloads() { return delayUnloads; }

    static int Milliseconds(float seconds) { return Engine::Cut(seconds * 1000); }

  private:
    static bool IsOn();
    // Loads the map if it is absent. Returns null if that fails.
    static const AkEventToBankMapping* BankMap();
    static PlayingId Post(std::string_view eventName, const ObjectPtr& target, std::optional<Engine::Vec3> position);
    static std::vector<PlayingId> GetMusicIdsFromTransform(const ObjectPtr& follow);
    static ObjectPtr MusicTarget(const ObjectPtr& follow);

    static std::unique_ptr<AkEventToBankMapping> event_bank_info;
    static inline Engine::OrderedMap<std::string, float> dicLoadedBank;   // posted banks, with the latest post's time
    static inline Engine::OrderedMap<PlayingId, ObjectPtr> dicMusicTrans; // music ids in start order, with targets
    static inline std::vector<DelayUnload> delayUnloads;                  // oldest first
};
} // namespace Game
