/*
 * Keeps account of what plays. Post adds an Instance to the map of playing sounds, Act and Seek
 * change it, and Render moves each one on by the clock and ends those that are over. End only
 * queues the callback, which DeliverCallbacks runs later. An Instance holds a position and the
 * time at which it was true, so it is moved on before it fades, pauses or resumes. The clock is
 * real time less the time spent asleep.
 */
#include "engine/sound/Sound.h"
#include "engine/io/Log.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Banks.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include <deque>
#include <map>
#include <unordered_map>

namespace Engine {
// The id is the 32-bit FNV-1a hash of the lower-cased name, so "Play_Hit" and "play_hit" are the
// same event. The cast keeps bytes above 127 from being widened as negative numbers where char is
// signed.
SoundName::SoundName(std::string_view name) : text(name) {
    id = 2166136261u;
    for (const char c : Text::Lower(name)) id = (id ^ static_cast<unsigned char>(c)) * 16777619u;
}
} // namespace Engine

namespace Engine::Sound {
REGISTER(Format)

namespace {
// A value on its way to another one. The curved fades go slowly near silence and fast near full volume, as the ear
// hears loudness, whether they lead up or down.
struct Glide {
    float from = 1, to = 1;
    double begin = 0, seconds = 0;
    FadeCurve curve = FadeCurve::Linear;

    double End() const { return begin + seconds; }

    // The share is measured from the quieter end in both directions: halfway between 0 and 1, Exp3
    // gives 0.5 * 0.5 * 0.5 = 0.125 whether it rises or falls.
    float At(double now) const {
        if (now >= End()) return to;
        const float passed = static_cast<float>((now - begin) / seconds);
        const float loudShare = to < from ? 1 - passed : passed;
        const float curved = curve == FadeCurve::Exp1   ? loudShare * loudShare
                             : curve == FadeCurve::Exp3 ? loudShare * loudShare * loudShare
                                                        : loudShare;
        return Lerp(std::min(from, to), std::max(from, to), curved);
    }

    // Starts from the value that holds at this moment, so a glide that is turned midway doesn't
    // jump.
    void Turn(float target, int milliseconds, FadeCurve by, double now) {
        *this = {At(now), target, now, std::max(milliseconds, 0) / 1000.0, by};
    }
};

using Parameters = std::unordered_map<std::uint32_t, Glide>;

struct Values {
    Ref<SceneObject> object;
    Parameters parameters;
    std::unordered_map<std::uint32_t, std::uint32_t> switches;
};

// One posted sound. It shares the event's data and so can play on after the bank is unloaded.
struct Instance {
    std::shared_ptr<const EventData> event;
    Ref<SceneObject> object;
    OnEnd onEnd;
    Value cookie;
    std::size_t part = 0;
    double position = 0, since = 0; // seconds into the part, as of this time
    Glide volume;
    SoundAction aim = SoundAction::Resume; // where its fade leads
    bool isPaused = false;
    bool hasBegun = false;      // a Render has seen it
    bool passesUnheard = false; // posted during a suspension, where it takes its time all the same
    Parameters parameters;
    Format format;

    int Milliseconds() const { return Round(position * 1000); }

    // The same as of now, however long ago the last Render was.
    int MillisecondsAt(double now) const { return Round((position + (isPaused ? 0 : now - since)) * 1000); }

    int Length() const { return event->parts[part].length; }
};

bool initialized = false, suspended = false;
double lost = 0, suspendedAt = 0; // real time spent asleep
std::uint32_t lastId = 0;
// Ids only grow, so the map's order is that of posting. A reference to an Instance stays good
// while other entries come and go.
std::map<std::uint32_t, Instance> playing;
std::unordered_map<int, Values> objects; // by instance id
Values forAll;
std::unordered_map<std::uint32_t, std::uint32_t> states;
std::deque<std::function<void()>> callbacks;
SamplesHook samplesHook;
FormatHook formatHook;

// Stands still while suspended. Wake adds the sleep to what is lost, so the clock goes on without
// a jump.
double Now() { return (suspended ? suspendedAt : Time::PreciseReal()) - lost; }

// The clock that a sound goes by.
double NowFor(const Instance& sound) { return sound.passesUnheard ? Time::PreciseReal() - lost : Now(); }

Instance* Find(std::uint32_t id) {
    const auto found = playing.find(id);
    return found == playing.end() ? nullptr : &found->second;
}

bool IsGone(const Ref<SceneObject>& object) { return object.Id() && !object; }

// No object means the values for all. A destroyed object tests as null too, so whoever writes must
// ask IsGone first, or the value would change for everyone. Without make, an object that was never
// given a value yields null.
Values* ValuesOf(const Ref<SceneObject>& object, bool make = false) {
    if (!object) return &forAll;
    if (make) objects.try_emplace(object.Id()).first->second.object = object;
    const auto found = objects.find(object.Id());
    return found == objects.end() ? nullptr : &found->second;
}

// A name without a value takes the new one at once, whatever the milliseconds, as there is nothing
// to glide from.
void SetIn(Parameters& parameters, std::uint32_t name, float value, int milliseconds, FadeCurve curve) {
    const auto [entry, isNew] = parameters.try_emplace(name, Glide{value, value});
    if (!isNew) entry->second.Turn(value, milliseconds, curve, Now());
}

std::optional<float> Read(const Parameters& parameters, std::uint32_t name) {
    const auto found = parameters.find(name);
    return found == parameters.end() ? std::nullopt : std::optional(found->second.At(Now()));
}

// The part that a sound's switch chooses; the present one when nothing does.
std::size_t ChosenPart(const Instance& sound) {
    const std::uint32_t group = sound.event->group;
    Values* own = ValuesOf(sound.object);
    // The object's own switch comes first, then the one for all, then the state. The first that
    // knows the group decides; if its value names no part, the present part stays.
    for (const auto* values : {own ? &own->switches : nullptr, &forAll.switches, &states}) {
        if (!values || !values->contains(group)) continue;
        const auto& parts = sound.event->parts;
        const auto part = std::ranges::find(parts, values->at(group), &EventData::Part::id);
        return part == parts.end() ? sound.part : std::size_t(part - parts.begin());
    }
    return sound.part;
}

// Takes the sound out of the map first, so a second End of the same id does nothing and the end is
// told once.
void End(std::uint32_t id) {
    auto ended = playing.extract(id);
    if (!ended) return;
    Instance& sound = ended.mapped();
    if (sound.onEnd)
        Tell([id, onEnd = std::move(sound.onEnd), cookie = std::move(sound.cookie)] { onEnd(id, cookie); });
}

// Adds the time since the last call to the position. A sound that fades into a pause plays until
// the fade ends: with that end at 0.4 s, the last call at 0.2 s and now at 0.7 s, it gains 0.2 s,
// not 0.5.
void MoveOn(Instance& sound, double now) {
    if (!sound.isPaused) {
        double until = now;
        if (sound.aim == SoundAction::Pause && now >= sound.volume.End()) {
            // The fade may have ended before since, as when a Seek came after it. The sound then
            // gains nothing instead of going back.
            until = std::max(sound.volume.End(), sound.since);
            sound.isPaused = true;
        }
        sound.position += until - sound.since;
    }
    sound.since = now;
    if (sound.event->loops && sound.Length() > 0 && sound.Milliseconds() >= sound.Length())
        sound.position = std::fmod(sound.position, sound.Length() / 1000.0);
}

// The frame in which a click opens a screen may last longer than the click's sound, which nobody would hear then. A
// sound that has lost half of itself begins anew.
void Begin(Instance& sound, double now) {
    const bool isShort = !sound.event->loops && !sound.event->isInput;
    // The flag is set on the first call for every sound, so only then can the start move. With a
    // length of 800 ms, more than 0.4 s must have passed.
    if (!std::exchange(sound.hasBegun, true) && isShort && (now - sound.since) * 2000 > sound.Length())
        sound.since = now;
}

// Input has no length to reach, so it ends by a stop, with its object or through its hook. A loop
// goes on unless its part has length 0.
bool IsOver(const Instance& sound, double now) {
    if (sound.aim == SoundAction::Stop && now >= sound.volume.End()) return true;
    if (IsGone(sound.object)) return true;
    return !sound.event->isInput && sound.Milliseconds() >= sound.Length() && !(sound.event->loops && sound.Length());
}

// Needs an id that still plays, as at() throws otherwise. The sound is moved on first, so that the
// time until now counts under its former aim.
void FadeTo(SoundAction action, std::uint32_t id, int milliseconds, FadeCurve curve) {
    Instance& sound = playing.at(id);
    const double now = NowFor(sound);
    MoveOn(sound, now);
    if (suspended) milliseconds = 0; // nobody hears the fade
    if (action == SoundAction::Stop) {
        if (milliseconds <= 0 || sound.isPaused) return End(id);
        // A second fade never lets it play longer.
        if (sound.aim == action && now + milliseconds / 1000.0 >= sound.volume.End()) return;
    } else if (sound.aim == SoundAction::Stop || sound.aim == action) {
        // A stop can't be taken back, and an action under way doesn't begin its fade again.
        return;
    }
    sound.aim = action;
    if (action == SoundAction::Resume) sound.isPaused = false;
    // True and false become the volumes 1 and 0. Resuming in the middle of a pause's fade rises
    // from the volume reached by then.
    sound.volume.Turn(action == SoundAction::Resume, milliseconds, curve, now);
    MoveOn(sound, now); // a pause without a fade begins here
}

// Lets the game's hook make the samples of the time that has passed.
void ReadInput(std::uint32_t id, double seconds) {
    // Copied, as the hook may end the sound and with it the Instance.
    const Format format = playing.at(id).format;
    const auto count = static_cast<std::size_t>(std::max(0.0, seconds * format.sampleRate));
    for (int channel = 0; channel < format.channels; ++channel) {
        std::vector<float> samples(count);
        // Stays false if the hook gives no answer, which ends the sound.
        bool goesOn = false;
        Log::Guard("audio input", [&] { goesOn = samplesHook(id, channel, samples); });
        if (!goesOn) return End(id);
    }
}

// Gathers the ids before anything is done with them, as End takes entries out of the map and would
// break a loop over it.
template <class Choose>
std::vector<std::uint32_t> Ids(Choose choose) {
    std::vector<std::uint32_t> ids;
    for (const auto& [id, sound] : playing)
        if (choose(sound)) ids.push_back(id);
    return ids;
}

std::vector<std::uint32_t> IdsOf(const SoundName& event, const Ref<SceneObject>& object) {
    // A destroyed object tests as null, so without this line it would match the event on all
    // objects.
    if (IsGone(object)) return {};
    return Ids(
        [&](const Instance& sound) { return sound.event->id == event.id && (!object || sound.object == object); });
}

// The order matters: ends found by Render are told in the same frame, and banks that a callback
// releases are unloaded in it too.
App::Stage stage(
    App::Phase::AfterLate, +[] {
        Render();
        DeliverCallbacks();
        UnloadReleasedBanks();
    });
} // namespace

bool Initialize() { return initialized = initialized || !App::IsServer(); }

bool IsInitialized() { return initialized; }

// Only the first call notes the time, so suspending twice loses nothing of the sleep.
void Suspend() {
    if (!suspended) suspendedAt = Time::PreciseReal();
    suspended = true;
}

void Wake() {
    if (!suspended) return;
    const double asleep = Time::PreciseReal() - suspendedAt;
    lost += asleep;
    suspended = false;
    // The clock of unheard sounds ran on and now falls back by the whole sleep, so their times
    // move with it. After a first sleep from 100 s to 110 s, a sound posted at 104 s gets 94 s as
    // its start; the clock says 100 s, and it has still played 6 s.
    for (auto& [id, sound] : playing) {
        if (!std::exchange(sound.passesUnheard, false)) continue;
        sound.since -= asleep;
        sound.volume.begin -= asleep;
    }
}

// A post that fails returns 0 and uses up no id. The flag for passing unheard must be set before
// since, because it chooses the clock.
std::uint32_t Post(const SoundName& event, const Ref<SceneObject>& object, OnEnd onEnd, Value cookie) {
    if (!initialized || !object) return 0;
    const auto data = FindEvent(event.id);
    if (!data) return 0;
    const std::uint32_t id = ++lastId;
    Instance& sound = playing[id];
    sound.event = data;
    sound.object = object;
    sound.onEnd = std::move(onEnd);
    sound.cookie = std::move(cookie);
    sound.passesUnheard = suspended;
    sound.since = NowFor(sound);
    sound.part = ChosenPart(sound);
    if (data->isInput && formatHook) {
        Format format;
        Log::Guard("audio input", [&] { formatHook(id, format); });
        // Looked up again, because the hook may have stopped the new sound, and the reference from
        // above would then be dead.
        if (Instance* still = Find(id)) still->format = format;
    }
    return id;
}

std::uint32_t EventOf(std::uint32_t id) {
    const Instance* sound = Find(id);
    return sound ? sound->event->id : 0;
}

bool IsHeard(std::uint32_t id) {
    const Instance* sound = Find(id);
    return sound && !sound->isPaused;
}

void Act(SoundAction action, std::uint32_t id, int milliseconds, FadeCurve curve) {
    if (Find(id)) FadeTo(action, id, milliseconds, curve);
}

void Act(SoundAction action, const SoundName& event, const Ref<SceneObject>& object, int milliseconds, FadeCurve curve,
         std::uint32_t onlyId) {
    for (const std::uint32_t id : IdsOf(event, object))
        if (!onlyId || id == onlyId) FadeTo(action, id, milliseconds, curve);
}

// Leaves fades alone. A position past the end is accepted: the next Render ends a sound that plays
// once and wraps one that loops.
void Seek(const SoundName& event, const Ref<SceneObject>& object, int milliseconds) {
    for (const std::uint32_t id : IdsOf(event, object)) {
        Instance& sound = playing.at(id);
        sound.position = std::max(milliseconds, 0) / 1000.0;
        sound.since = NowFor(sound);
    }
}

SoundResult SetParameter(const SoundName& name, float value, const Ref<SceneObject>& object, int milliseconds,
                         FadeCurve curve) {
    if (!initialized) return SoundResult::Cancelled;
    if (IsGone(object)) return SoundResult::Failed;
    SetIn(ValuesOf(object, true)->parameters, name.id, value, milliseconds, curve);
    return SoundResult::Success;
}

SoundResult SetParameterOf(std::uint32_t id, const SoundName& name, float value, int milliseconds, FadeCurve curve) {
    if (!initialized) return SoundResult::Cancelled;
    Instance* sound = Find(id);
    if (!sound) return SoundResult::Failed;
    // The first value of its own begins at the one that it went by until then.
    if (const auto present = ParameterOf(id, name)) sound->parameters.try_emplace(name.id, Glide{*present, *present});
    SetIn(sound->parameters, name.id, value, milliseconds, curve);
    return SoundResult::Success;
}

std::optional<float> Parameter(const SoundName& name) { return Read(forAll.parameters, name.id); }

std::optional<float> ParameterOf(std::uint32_t id, const SoundName& name) {
    const Instance* sound = Find(id);
    if (!sound) return {};
    if (const auto own = Read(sound->parameters, name.id)) return own;
    const Values* values = ValuesOf(sound->object);
    const auto objects = values ? Read(values->parameters, name.id) : std::nullopt;
    return objects ? objects : Parameter(name);
}

SoundResult SetSwitch(const SoundName& group, const SoundName& value, const Ref<SceneObject>& object) {
    if (!initialized) return SoundResult::Cancelled;
    if (IsGone(object)) return SoundResult::Failed;
    ValuesOf(object, true)->switches[group.id] = value.id;
    return SoundResult::Success;
}

SoundResult SetState(const SoundName& group, const SoundName& value) {
    if (!initialized) return SoundResult::Cancelled;
    states[group.id] = value.id;
    return SoundResult::Success;
}

std::vector<Playing> AllPlaying() {
    std::vector<Playing> all;
    for (const auto& [id, sound] : playing) {
        const double now = NowFor(sound);
        all.push_back({id, sound.event->id, sound.event->name, sound.event->parts[sound.part].name, sound.object,
                       sound.MillisecondsAt(now), sound.volume.At(now), sound.isPaused || suspended});
    }
    return all;
}

// Goes through a list of ids made beforehand, as the input hooks may stop or post sounds; new ones
// wait for the next Render.
void Render() {
    LoadPendingBanks();
    std::erase_if(objects, [](const auto& entry) { return !entry.second.object; });
    for (const std::uint32_t id : Ids([](const Instance&) { return true; })) {
        Instance* sound = Find(id); // the game's hooks below may have stopped it
        if (!sound) continue;
        const double now = NowFor(*sound);
        if (!sound->passesUnheard) Begin(*sound, now);
        // Taken before MoveOn, which sets since to now.
        const double passed = sound->isPaused ? 0 : now - sound->since;
        MoveOn(*sound, now);
        // Comes before IsOver, so when a part has just run out and the switch names another, that
        // one begins instead of the sound ending.
        if (const std::size_t part = ChosenPart(*sound); part != sound->part) {
            sound->part = part;
            sound->position = 0;
        }
        if (IsOver(*sound, now))
            End(id);
        else if (sound->event->isInput && passed > 0)
            ReadInput(id, passed);
    }
}

void Tell(std::function<void()> callback) { callbacks.push_back(std::move(callback)); }

void DeliverCallbacks() {
    // What the callbacks themselves cause waits for the next time.
    for (std::size_t count = callbacks.size(); count > 0 && !callbacks.empty(); --count) {
        // Taken off the queue before it runs, as it may add others or deliver the rest itself;
        // hence the loop also asks whether the queue is empty.
        const auto callback = std::move(callbacks.front());
        callbacks.pop_front();
        Log::Guard("sound callback", callback);
    }
}

void StopAll() {
    for (const std::uint32_t id : Ids([](const Instance&) { return true; })) End(id);
}

// The values for all and the states stay, and go on choosing parts for what is posted later.
void UnregisterAllObjects() {
    StopAll();
    objects.clear();
}

void SetInputHooks(SamplesHook samples, FormatHook format) {
    samplesHook = std::move(samples);
    formatHook = std::move(format);
}
} // namespace Engine::Sound
