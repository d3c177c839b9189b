#pragma once
#include "engine/routine/Callback.h"
#include <optional>
#include <string>
#include <vector>

// The sound engine. Nothing is heard: it knows what plays, for how long and with which values, and can be asked.
//
//     std::uint32_t id = Sound::Post("Play_Hit", object, onEnd); // 0: nothing started, try again later
//     Sound::Stop(id, 300);                                      // fades out in 300 milliseconds
//     bool plays = Sound::EventOf(id) != 0;
//
// What can be posted stands in banks (Banks.h). Until the engine is initialised, which never happens on the room
// server, calls do nothing and return 0 or a failure. Everything here belongs to the main thread.
namespace Engine {
class SceneObject;

DEFINE_ENUM(SoundResult, int, Success = 1, Failed = 2, Cancelled = 53)
DEFINE_ENUM(SoundAction, int, Stop, Pause, Resume)
DEFINE_ENUM(FadeCurve, int, Linear = 0, Exp1 = 1, Exp3 = 8) // unknown numbers in stored data fade linearly

// An event, bank, parameter, switch or state: by name, in any case of letters, or by the number that stands for it.
struct SoundName {
    std::uint32_t id = 0;
    std::string_view text; // for the length of a call; empty when given by number

    SoundName(std::uint32_t number) : id(number) {}

    SoundName(std::string_view name);

    SoundName(const char* name) : SoundName(std::string_view(name)) {}

    SoundName(const std::string& name) : SoundName(std::string_view(name)) {}
};

namespace Sound {
bool Initialize(); // returns false on the room server
bool IsInitialized();
// Everything stands still, as while the phone shows another app. What is posted meanwhile passes unheard: only what
// still lasts at the end is heard then.
void Suspend();
void Wake();

// Playing ids are never 0 and never used again. The end is told exactly once, also after a stop, and never inside a
// call of this engine other than DeliverCallbacks.
using OnEnd = Callback<void(std::uint32_t id, const Value& cookie)>;
std::uint32_t Post(const SoundName& event, const Ref<SceneObject>& object, OnEnd onEnd = {}, Value cookie = {});
std::uint32_t EventOf(std::uint32_t id); // the event's number; 0 once the sound has ended. A paused one keeps it
bool IsHeard(std::uint32_t id);          // plays, and isn't paused

// Unknown ids are ignored.
void Act(SoundAction action, std::uint32_t id, int milliseconds = 0, FadeCurve curve = FadeCurve::Exp3);

inline void Stop(std::uint32_t id, int milliseconds = 0, FadeCurve curve = FadeCurve::Exp3) {
    Act(SoundAction::Stop, id, milliseconds, curve);
}

// All instances of an event on an object, or on all objects when there is none; if wanted, only that of one playing id.
void Act(SoundAction action, const SoundName& event, const Ref<SceneObject>& object, int milliseconds = 0,
         FadeCurve curve = FadeCurve::Exp3, std::uint32_t onlyId = 0);
void Seek(const SoundName& event, const Ref<SceneObject>& object, int milliseconds);

// Parameters: for all, for an object, or for one playing id; at once or within some milliseconds.
SoundResult SetParameter(const SoundName& name, float value, const Ref<SceneObject>& object = {}, int milliseconds = 0,
                         FadeCurve curve = FadeCurve::Exp3);
SoundResult SetParameterOf(std::uint32_t id, const SoundName& name, float value, int milliseconds = 0,
                           FadeCurve curve = FadeCurve::Exp3);
std::optional<float> Parameter(const SoundName& name); // the value for all; nullopt when it was never set
// What a sound goes by: its own value, else its object's, else the one for all.
std::optional<float> ParameterOf(std::uint32_t id, const SoundName& name);
// A switch of an object, or of null: then of all objects without one of their own. A state holds for all sound.
SoundResult SetSwitch(const SoundName& group, const SoundName& value, const Ref<SceneObject>& object = {});
SoundResult SetState(const SoundName& group, const SoundName& value);

// What plays, in order of posting.
struct Playing {
    std::uint32_t id = 0, event = 0;
    std::string name, part; // the part that its switch has chosen
    Ref<SceneObject> object;
    int position = 0; // milliseconds into the event or its part
    float volume = 1; // below 1 while it fades
    bool isPaused = false;
};

std::vector<Playing> AllPlaying();

// Each also runs once a frame.
void Render(); // brings all sounds up to the present
void DeliverCallbacks();

void StopAll();
void UnregisterAllObjects(); // stops their sounds and forgets their values; they can be posted on again

inline void UnloadFilePackages() {} // banks are single files, so there is none

// Sound that the game makes itself, for events marked "input". The format is asked for at the start, the samples of
// each channel in every frame; the sound ends when it returns false.
struct Format {
    int channels = 1, sampleRate = 48000;
    DESCRIBE(Format, (), channels, sampleRate)
};

using SamplesHook = Callback<bool(std::uint32_t id, int channel, std::vector<float>& samples)>;
using FormatHook = Callback<void(std::uint32_t id, Format& format)>;
void SetInputHooks(SamplesHook samples, FormatHook format);
} // namespace Sound
} // namespace Engine
