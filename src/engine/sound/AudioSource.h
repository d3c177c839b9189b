#pragma once
#include "engine/Asset.h"
#include "engine/render/InstanceList.h"
#include "engine/scene/Component.h"

namespace Engine {
// A recording that an AudioSource plays. Its file (".sound") tells its length in seconds, and may name the Ogg Vorbis
// file among the banks that a loudspeaker plays:
//     {"length": 93.5, "recording": "intro.ogg"}
// The channels and the samples a second are for the profiler, and needn't be told.
class SoundClip final : public Asset {
  public:
    explicit SoundClip(std::string name = {}, float seconds = 0) : Asset(std::move(name)), length(seconds) {}

    float length; // seconds
    std::string recording;
    int channels = 2;
    int frequency = 44100; // samples a second

    int Samples() const { return static_cast<int>(length * static_cast<float>(frequency)); }

  private:
    DESCRIBE(SoundClip, (Asset), length, recording, channels, frequency)
};

// Plays a single clip, apart from the sound engine and its banks, in unscaled time. It ends by itself when the clip is
// over, and when its component or object is switched off.
class AudioSource final : public Component, public InstanceList<AudioSource> {
  public:
    int priority = 128;
    float spread = 0;       // degrees
    float spatialBlend = 0; // 0 is everywhere the same, 1 comes from the object's place
    bool hasLinearRollOff = false;
    float minDistance = 1, maxDistance = 500;

    const Ref<SoundClip>& Clip() const { return clip; }

    void SetClip(const Ref<SoundClip>& value); // another one stops the present one
    void Play();                               // from the beginning; with a negative pitch, from the end
    void Stop();                               // and goes back to the beginning
    bool IsPlaying() const;
    float Position() const; // seconds; stays where a clip was switched off
    void SetPosition(float seconds);

    bool Loops() const { return loops; }

    void SetLoops(bool value);

    float Volume() const { return volume; }

    void SetVolume(float value); // 0 to 1

    float Pitch() const { return pitch; }

    void SetPitch(float value); // -3 to 3, and the speed with it

    void Disabled() override;

  private:
    double Place() const; // seconds from the beginning, not held within the clip
    void Hold();          // takes the present position as the one to go on from
    Ref<SoundClip> clip;
    bool playing = false, loops = false;
    float volume = 1, pitch = 1;
    double position = 0, since = 0;

    DESCRIBE_CLASS(AudioSource, (Component)) {
        MEMBERS(AudioSource, priority, spread, spatialBlend, hasLinearRollOff, minDistance, maxDistance, Play, Stop,
                IsPlaying)
        d.Member("clip", &AudioSource::clip, Hidden);
        d.Member("loops", &AudioSource::loops, Hidden);
        d.Member("volume", &AudioSource::volume, Hidden);
        d.Member("pitch", &AudioSource::pitch, Hidden);
        d.Property("clip", &AudioSource::Clip, &AudioSource::SetClip);
        d.Property("loops", &AudioSource::Loops, &AudioSource::SetLoops);
        d.Property("volume", &AudioSource::Volume, &AudioSource::SetVolume);
        d.Property("pitch", &AudioSource::Pitch, &AudioSource::SetPitch);
        d.Property("position", &AudioSource::Position, &AudioSource::SetPosition);
    }
};
} // namespace Engine
