#pragma once
#include "core/events/GameEvent.h"
#include "engine/sound/AudioSource.h"
#include "engine/tween/Tween.h"
#include "game/config/records/Sound.h"

namespace Game {
// Plays single clips, apart from the sound engine and its banks: one music and one sound at a time.
class AudioPlayer : public Engine::Component {
  public:
    using Clip = Engine::Ref<Engine::SoundClip>;

    bool followCamera = false;                                 // its object rides with the main camera
    Engine::Callback<void(Engine::Ref<AudioPlayer>)> onFinish; // a sound has ended

    // Fades the playing music out, then the new one in.
    void PlayMusic(const Clip& clip, const AudioInfo& info);
    // Fades the music to silence; it keeps running.
    void PauseMusic(float fadeTime);
    void ResumeMusic(float fadeTime);
    void StopMusic();
    void DestroyMusic();

    void PlaySound(const Clip& clip, const AudioInfo& info, std::uint64_t soundId);
    bool IsPlayingSound(std::uint64_t soundId) const;
    void StopSound(std::uint64_t soundId);

    void Frame() override;

    void Destroyed() override { UnTrack(); }

  private:
    void StartMusic(const Clip& clip, const AudioInfo& info);
    void FadeMusic(float volume, float seconds);
    void UnTrack();

    Engine::Ref<Engine::AudioSource> musicPlayer;
    Engine::Ref<Engine::AudioSource> soundPlayer;
    Engine::Tween musicFade;
    std::uint64_t sId = 0; // of the sound; 0 for none
    float nOldVolume = 0;  // of the music before its pause

    DESCRIBE(AudioPlayer, (Engine::Component), followCamera, PauseMusic, ResumeMusic, StopMusic, DestroyMusic,
             IsPlayingSound, StopSound)
};

// The music of the patch screen: the audio source of its object, which OnUpdater_BGMusic switches on and off. The login
// screen's music takes over at the position that this one has reached.
class StartGameBGM : public Engine::Component {
  public:
    // Returns the position in seconds: the playing one, else the one saved when the component was disabled.
    static float GetSeekPosition();
    // Fades the music out, then destroys its object. Forgets the saved position.
    static void Destroy();

    void Created() override;
    void Enabled() override;
    void Disabled() override;

  private:
    void BGMEnable(const EventArguments& arguments);

    bool IsPlaying() const { return audioSrc && audioSrc->IsPlaying(); }

    static inline Engine::Ref<StartGameBGM> mInstance;
    Engine::Ref<Engine::AudioSource> audioSrc;
    bool isHandedOver = false; // Destroy has been called

    DESCRIBE(StartGameBGM, (Engine::Component), GetSeekPosition, Destroy)
};

// Gives the audio source of its object a random pitch and volume.
class AudioSourceExtend : public Engine::Component {
  public:
    float PitchMin = 0;
    float PitchMax = 0;
    float VolumeMin = 0;
    float VolumeMax = 0;

    // Both return the value that they have set.
    float RadomPitch();
    float RadomVolume();

    void Created() override;

    DESCRIBE(AudioSourceExtend, (Engine::Component), PitchMin, PitchMax, VolumeMin, VolumeMax, RadomPitch, RadomVolume)
};
} // namespace Game
