#define AL_ALEXT_PROTOTYPES
#include "engine/loudspeaker/Loudspeaker.h"
#include "engine/io/Console.h"
#include "engine/io/Log.h"
#include "engine/io/Worker.h"
#include "engine/loudspeaker/Recording.h"
#include "engine/render/Camera.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Banks.h"
#include "engine/sound/SoundComponents.h"
#include "engine/time/Time.h"
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <cmath>
#include <fcntl.h>
#include <map>
#include <unistd.h>

namespace Engine {
namespace {
constexpr int SampleRate = 48000;
constexpr float Headroom = 0.55f;        // for many sounds at once; the device's limiter catches the rest
constexpr float MaxDriftSeconds = 0.15f; // between the device's clock and the engine's
constexpr float MusicSeconds = 5;        // a recording of this length is kept in step with the engine
constexpr float MaxMusicDetune = 0.002f; // by which it is played faster or slower for that, which nobody hears
constexpr float TwinSeconds = 0.05f;     // within which sounds begin at one moment
constexpr std::size_t MaxVoices = 64;
constexpr double ReconnectSeconds = 2; // between attempts to find a device again

// A recording on its way into the device.
struct Loaded {
    std::atomic<bool> isReady = false;
    Recording recording;
    std::string error;
    ALuint buffer = 0;
    float seconds = 0;

    void Read(const std::string& path) {
        try {
            recording = Recording::Read(path);
        } catch (const std::exception& failure) {
            error = failure.what();
            Sound::DropDamaged(path);
        }
        isReady = true;
    }
};

// What shall be heard at this moment.
struct Wanted {
    std::string recording; // its name
    float position = 0;    // seconds into it
    float volume = 1;
    float pitch = 1;
    bool loops = false;
    bool isPaused = false;
    std::optional<Vec3> place; // null is everywhere the same
    float minDistance = 0;
    float maxDistance = 0; // where it can't be heard any more

    float VolumeAt(Vec3 ear) const {
        if (!place) return volume;
        const float beyond = (*place - ear).Length() - minDistance;
        return volume * (1 - Clamp01(beyond / std::max(maxDistance - minDistance, 1.0f)));
    }
};

using VoiceKey = std::pair<std::uint32_t, int>; // a playing id, or the id of an audio source's component

std::map<VoiceKey, Wanted> AllWanted() {
    std::map<VoiceKey, Wanted> all;
    for (const Sound::Playing& sound : Sound::AllPlaying()) {
        const auto event = Sound::FindEvent(sound.event);
        const auto part = event ? std::ranges::find(event->parts, sound.part, &Sound::EventData::Part::name)
                                : std::vector<Sound::EventData::Part>::const_iterator();
        if (!event || part == event->parts.end() || part->recording.empty()) continue;

        const float bus = event->bus.empty() ? 100 : Sound::ParameterOf(sound.id, event->bus).value_or(100);
        Wanted wanted{.recording = part->recording,
                      .position = static_cast<float>(sound.position) / 1000,
                      .volume = sound.volume * event->volume * Clamp01(bus / 100),
                      .loops = event->loops,
                      .isPaused = sound.isPaused};
        if (event->range > 0 && sound.object) {
            wanted.place = sound.object->Position();
            wanted.minDistance = event->range / 4;
            wanted.maxDistance = event->range;
        }
        all[{sound.id, 0}] = std::move(wanted);
    }

    AudioSource::ForEachActive([&](const AudioSource& source) {
        if (!source.IsPlaying() || source.Clip()->recording.empty()) return;
        Wanted wanted{.recording = source.Clip()->recording,
                      .position = source.Position(),
                      .volume = source.Volume(),
                      .pitch = source.Pitch(),
                      .loops = source.Loops()};
        if (source.spatialBlend > 0) {
            wanted.place = source.Object()->Position();
            wanted.minDistance = source.minDistance;
            wanted.maxDistance = source.maxDistance;
        }
        all[{0, source.InstanceId()}] = std::move(wanted);
    });
    return all;
}

// While it exists, nothing reaches the process's error stream: the system's sound libraries write a dozen lines to it
// when there is no device.
class QuietErrors {
  public:
    QuietErrors() : kept(dup(STDERR_FILENO)) {
        const int nowhere = open("/dev/null", O_WRONLY);
        dup2(nowhere, STDERR_FILENO);
        close(nowhere);
    }

    QuietErrors(const QuietErrors&) = delete;

    ~QuietErrors() {
        dup2(kept, STDERR_FILENO);
        close(kept);
    }

  private:
    int kept;
};

ALCdevice* OpenUsualDevice() {
    const QuietErrors quiet;
    return alcOpenDevice(nullptr);
}
} // namespace

class Loudspeaker::Device {
  public:
    explicit Device(bool isLoopback) : isLoopback(isLoopback) {
        Connect();
        open = this;
    }

    Device(const Device&) = delete;

    ~Device() {
        open = nullptr;
        if (device) Disconnect();
    }

    bool IsConnected() const { return device; }

    void Render(float* samples, int count) { alcRenderSamplesSOFT(device, samples, count); }

    static inline Device* open = nullptr;

  private:
    struct Voice {
        ALuint source = 0;
        std::string recording; // its name
    };

    using Voices = std::map<VoiceKey, Voice>;

    static void Update() {
        if (!open) return;
        Log::Guard("loudspeaker", [] {
            open->KeepConnected();
            if (open->device) open->CatchUp();
        });
    }

    // Leaves `device` null if there is no usable one.
    void Connect() {
        device = isLoopback ? alcLoopbackOpenDeviceSOFT(nullptr) : OpenUsualDevice();
        if (!device) return;

        const ALCint usual[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
        const ALCint loopback[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                                   ALC_FLOAT_SOFT,           ALC_FREQUENCY,   SampleRate,
                                   ALC_OUTPUT_LIMITER_SOFT,  ALC_TRUE,        0};
        context = alcCreateContext(device, isLoopback ? loopback : usual);
        if (!context) {
            alcCloseDevice(std::exchange(device, nullptr));
            return;
        }
        alcMakeContextCurrent(context);
        alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
        alListenerf(AL_GAIN, Headroom);
    }

    // The recordings are read anew afterwards, since the device holds their samples.
    void Disconnect() {
        while (!voices.empty()) End(voices.begin());
        for (const auto& [name, loaded] : recordings)
            if (loaded->buffer) alDeleteBuffers(1, &loaded->buffer);
        recordings.clear();
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(std::exchange(context, nullptr));
        alcCloseDevice(std::exchange(device, nullptr));
    }

    // The system's sound server may begin after the game, or end and come back, and a device may be unplugged.
    void KeepConnected() {
        ALCint isConnected = isLoopback;
        if (device && !isLoopback) alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
        if (isConnected || Time::PreciseReal() < nextAttempt) return;

        nextAttempt = Time::PreciseReal() + ReconnectSeconds;
        if (device) Disconnect();
        Connect();
    }

    void CatchUp() {
        PlaceListener();
        const std::map<VoiceKey, Wanted> wanted = AllWanted();
        for (auto voice = voices.begin(); voice != voices.end();) {
            const auto present = voice++;
            const auto sound = wanted.find(present->first);
            if (sound == wanted.end() || sound->second.recording != present->second.recording) End(present);
        }
        for (const auto& [key, sound] : wanted) {
            const Loaded* loaded = Load(sound.recording);
            if (!loaded || !loaded->buffer) continue;
            if (!voices.contains(key)) {
                if (sound.isPaused || IsAlmostOver(sound, *loaded) || HasTwin(sound, wanted)) continue;
                if (!Begin(key, sound.recording, *loaded)) break;
            }
            Adjust(voices[key].source, sound, *loaded);
        }
    }

    // Returns true for the last moment of a sound, which isn't worth beginning with: one that was merged with an equal
    // one ends a moment after it.
    static bool IsAlmostOver(const Wanted& sound, const Loaded& loaded) {
        return !sound.loops && sound.position > TwinSeconds && sound.position > loaded.seconds - TwinSeconds;
    }

    // Returns true if the same recording is heard from the same moment on, about as loud. Ten coins that are picked up
    // at once would otherwise be ten times as loud as one.
    bool HasTwin(const Wanted& sound, const std::map<VoiceKey, Wanted>& wanted) const {
        return std::ranges::any_of(voices, [&](const auto& voice) {
            const auto other = wanted.find(voice.first);
            return other != wanted.end() && other->second.recording == sound.recording && !sound.loops &&
                   std::abs(other->second.position - sound.position) < TwinSeconds &&
                   other->second.VolumeAt(ear) > sound.VolumeAt(ear) / 2;
        });
    }

    void PlaceListener() {
        const auto listener = Scene::First<AudioListener>();
        const auto camera = Camera::Main();
        if (!listener && !camera) return;

        const SceneObject& head = listener ? *listener->Object() : *camera->Object();
        ear = head.Position();
        const Vec3 ahead = head.Forward(), up = head.Up();
        alListener3f(AL_POSITION, ear.x, ear.y, -ear.z); // the device looks along its negative z axis
        const ALfloat directions[] = {ahead.x, ahead.y, -ahead.z, up.x, up.y, -up.z};
        alListenerfv(AL_ORIENTATION, directions);
    }

    // Returns null until the recording is there. A broken one is logged once, and stays silent.
    const Loaded* Load(const std::string& name) {
        std::shared_ptr<Loaded>& loaded = recordings[name];
        if (!loaded) {
            loaded = std::make_shared<Loaded>();
            const std::string path = Sound::RecordingFile(name);
            if (isLoopback)
                loaded->Read(path);
            else
                Worker::Run([path, loaded = loaded] { loaded->Read(path); });
        }
        if (!loaded->isReady) return nullptr;
        if (!loaded->error.empty()) Log::Error("recording \"" + name + "\": " + std::exchange(loaded->error, {}));

        Recording recording = std::exchange(loaded->recording, {});
        if (!recording.samples.empty()) {
            alGenBuffers(1, &loaded->buffer);
            alBufferData(loaded->buffer, AL_FORMAT_MONO16, recording.samples.data(),
                         static_cast<ALsizei>(recording.samples.size() * sizeof(std::int16_t)), recording.sampleRate);
            loaded->seconds = static_cast<float>(recording.samples.size()) / static_cast<float>(recording.sampleRate);
        }
        return loaded.get();
    }

    // Returns false if the device plays as many sounds as it can.
    bool Begin(const VoiceKey& key, const std::string& recording, const Loaded& loaded) {
        ALuint source = 0;
        alGetError();
        if (voices.size() < MaxVoices) alGenSources(1, &source);
        if (!source || alGetError() != AL_NO_ERROR) return false;
        alSourcei(source, AL_BUFFER, static_cast<ALint>(loaded.buffer));
        voices[key] = {source, recording};
        return true;
    }

    void End(Voices::iterator voice) {
        alDeleteSources(1, &voice->second.source);
        voices.erase(voice);
    }

    static void Adjust(ALuint source, const Wanted& sound, const Loaded& loaded) {
        alSourcef(source, AL_GAIN, sound.volume);
        alSourcei(source, AL_LOOPING, sound.loops);
        alSourcei(source, AL_SOURCE_RELATIVE, !sound.place);
        const Vec3 place = sound.place.value_or(Vec3());
        alSource3f(source, AL_POSITION, place.x, place.y, -place.z);
        alSourcef(source, AL_REFERENCE_DISTANCE, sound.minDistance);
        alSourcef(source, AL_MAX_DISTANCE, std::max(sound.maxDistance, sound.minDistance + 1));
        alSourcef(source, AL_ROLLOFF_FACTOR, sound.place ? 1 : 0);

        ALint state = 0;
        alGetSourcei(source, AL_SOURCE_STATE, &state);
        if (sound.isPaused) {
            if (state == AL_PLAYING) alSourcePause(source);
            return;
        }
        const float position = sound.loops ? std::fmod(sound.position, loaded.seconds) : sound.position;
        if (position >= loaded.seconds) return; // the event lasts longer than its recording
        const bool isFinished = state == AL_STOPPED && position > loaded.seconds - MaxDriftSeconds;
        if (isFinished && !sound.loops) return; // by the device's clock

        float now = 0;
        alGetSourcef(source, AL_SEC_OFFSET, &now);
        float drift = now - position;
        if (sound.loops) drift = std::remainder(drift, loaded.seconds);
        // Notes and dancers are in step with music. A short sound that begins late had better begin with its first
        // sample.
        const bool isMusic = loaded.seconds >= MusicSeconds;
        if (std::abs(drift) > MaxDriftSeconds || (isMusic && state != AL_PLAYING))
            alSourcef(source, AL_SEC_OFFSET, position);
        const float detune = isMusic ? std::clamp(drift / 20, -MaxMusicDetune, MaxMusicDetune) : 0;
        alSourcef(source, AL_PITCH, std::clamp(std::abs(sound.pitch), 0.1f, 3.0f) * (1 - detune));
        if (state != AL_PLAYING) alSourcePlay(source);
    }

    static inline const App::Stage update{App::Phase::Cleanup, &Update};

    bool isLoopback;
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    std::map<std::string, std::shared_ptr<Loaded>> recordings; // by name
    Voices voices;
    double nextAttempt = 0; // to connect again, in real time
    Vec3 ear;
};

Loudspeaker::Loudspeaker() : device(std::make_unique<Device>(/*isLoopback=*/false)) {
    if (!device->IsConnected())
        App::WriteLine("There is no usable sound device. The game is silent until there is one.");
}

Loudspeaker::Loudspeaker(Loopback) : device(std::make_unique<Device>(/*isLoopback=*/true)) {}

Loudspeaker::~Loudspeaker() = default;

std::vector<float> Loudspeaker::Samples(int count) {
    std::vector<float> samples(static_cast<std::size_t>(count) * 2);
    device->Render(samples.data(), count);
    return samples;
}
} // namespace Engine
