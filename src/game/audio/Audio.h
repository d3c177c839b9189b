#pragma once
#include "engine/math/Vec.h"
#include "engine/sound/Sound.h"
#include "game/audio/PlayerAudioState.h"

// The parts of the pledge screen's music. Scripts know the first one as "NULL".
#pragma push_macro("NULL")
#undef NULL
DEFINE_ENUM(PromiseBGMusicState, int, NULL, Grass, BigGirl, StageCompele, StageInCompele)
#pragma pop_macro("NULL")

namespace Game {
struct AudioInfo;

// Sound in the game's own terms: ids of Audio/audio.txt, keys of Audio/voice.txt, and the girls' lines by situation.
//
//     const Audio::PlayingId id = Audio::PlaySound(8200, girl);
//     Audio::StopSound(id, 0.3f);
//
// A play returns 0 if the id is unknown or the player has switched that kind of sound off. Times are in seconds.
class Audio {
  public:
    using Info = AudioInfo;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using PlayingId = std::uint64_t; // the sound manager's 32-bit id, widened

    DEFINE_NESTED_ENUM(Language, int, Chinese, Japanese)
    DEFINE_NESTED_ENUM(TAudio, int, Music, Sound, Voice)
    DEFINE_NESTED_ENUM(TParameter, int, RTPC, STATE, SWITCH)

    // Reads the tables anew. May run more than once.
    static void Initialize();
    static bool CheckVoice(std::string_view key);
    static std::optional<std::string> GetAudioNameFromAudioConfig(int audioId);
    static Language GetGirlLanguage(int girl);
    static void SetGirlLanguage(int girl, Language type);

    // Sound effects
    static PlayingId PlaySound(int key, const ObjectPtr& owner = {});
    static PlayingId PlaySound(std::string_view path, const ObjectPtr& owner = {});
    // Plays whatever the sound setting says.
    static PlayingId PlayInWorld(std::string_view path, Engine::Vec3 position);
    // Sound prefabs are no longer supported: logs an error and plays nothing.
    static PlayingId PlayInWorld(const ObjectPtr& sound, Engine::Vec3 position);
    static bool IsPlaying(PlayingId id);
    // A sound that was started by its id fades as its row says, any other over `paramFade`.
    static void StopSound(PlayingId id, float paramFade = 0);
    static void StopAllSound(bool isContainBGM);
    static std::string GetEventNameFromPlayingID(std::uint32_t playingId);
    static void AddDoppler(std::uint32_t playingId, float emitterFactor, float listenerFactor, float speedOfSound,
                           float dopplerFactor);
    static void RemoveDoppler(std::uint32_t playingId);
    // Forgets the plain player of a sound, without stopping it.
    static void UnTrack(PlayingId id);

    // Voices
    static std::uint32_t PlayVoiceInner(std::string_view soundName, const ObjectPtr& owner = {});
    static std::uint32_t PlayVoice(int girl, std::string_view path, const ObjectPtr& owner = {});
    static std::uint32_t PlayVoice(std::string_view key, const ObjectPtr& owner = {});

    // Draws a girl's line for a situation and plays it, unless a line that may not be interrupted still plays. A
    // negative girl means the player's current one; `playerNum` is the number of living girls in her squad.
    static PlayingId PlayAudioFormPlayer(emPlayerAudioState state, const ObjectPtr& iTarget, int curGirlIdx,
                                         int playerNum = 1);
    static PlayingId PlayAudioById(int state, int curGirlIdx);
    static PlayingId PlayAudio(emPlayerAudioState state, int curGirlIdx);
    static bool IsPlayingPlayerAudio();
    static std::optional<std::string> LastPlayerAudioName();

    // Music. A new one replaces that of the same owner; no owner means the listener.
    static std::uint32_t PlayMusic(int key, const ObjectPtr& owner = {});
    static std::uint32_t PlayMusic(std::string_view eventName, const ObjectPtr& owner = {});
    static void SeekMusicPosition(int key, float time);
    static void StopMusic(std::uint32_t playingId);
    static void StopMusic(const ObjectPtr& owner, float fadeOutTime);
    static void DestroyMusic(const ObjectPtr& owner);
    static void PauseMusic(const ObjectPtr& owner, float fadeTime);
    static void ResumeMusic(const ObjectPtr& owner, float fadeTime);
    static std::vector<std::string> GetIsPlayingMusics();
    // Both tell of the oldest music that still plays.
    static std::optional<std::string> GetIsPlayingMusic();
    static std::uint32_t GetPlayingIdFromCurrentMusic();

    // Mixing
    static std::string_view GetAudioTypeName(TAudio audioType);
    static void SetVolume(TAudio audioType, float volume, float fadeTime);
    static float GetVolume(TAudio audioType);
    // Sets a real-time parameter of one sound, or of all with id 0. The other kinds do nothing and return false.
    static bool SetParameter(std::string_view parameterName, float val, std::uint32_t playingId, float durTime,
                             TParameter paramType = TParameter::RTPC);
    static Engine::SoundResult SetSwitch(std::string_view group, std::string_view state, const ObjectPtr& object);
    static Engine::SoundResult SetSwitch(std::string_view group, std::string_view state, std::uint32_t playingId);
    static Engine::SoundResult SetState(std::string_view group, std::string_view state);

    // The states that choose the music of the login, loading and pledge screens. A negative server follows from the
    // language, a negative girl is the player's main one.
    static void SetLoginBGMusicState(int serverId, int girlId);
    static void SetGirlState(int girlId);
    // Returns a value of the state "Girl", such as "Girl_07_Name".
    static std::string GirlStateName(int girlId);
    static void SetUpdaterLoadingBGMState();
    static void SetPromiseGirlState(int girlId, PromiseBGMusicState musicState);

    DESCRIBE_CLASS(Audio, ()); // in the source

  private:
    static void PlayMusicGrass();
    static void PlayMusicBigGirl(int girlId);
    static void PlayMusicStageCompele(int girlId);
    static void PlayMusicStageInCompele(int girlId);
};
} // namespace Game
