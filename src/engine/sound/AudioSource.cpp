/*
 * Plays clips by the clock: nothing is advanced from frame to frame. While a clip plays, its place
 * is the stored position plus the real time since a noted moment, times the pitch, and whether it
 * has ended is worked out from that when asked. Changes of loop, pitch or position therefore call
 * Hold first, which folds the time gone by into the stored position.
 */
#include "engine/sound/AudioSource.h"
#include "engine/bundle/AssetKind.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include <cmath>

namespace Engine {
REGISTER(SoundClip, AudioSource)

static const AssetKind soundClips({".sound"}, &TypeOf<SoundClip>, [](AssetFile& file) -> Ref<Object> {
    // The negated test also turns away NaN, which "seconds < 0" would let through.
    const float seconds = Json::Parse(Text::FromBytes(file.bytes))["length"].As<float>();
    if (!(seconds >= 0)) throw Json::Error("a length is a number of seconds");
    return new SoundClip(file.name, seconds);
});

void AudioSource::SetClip(const Ref<SoundClip>& value) {
    if (clip == value) return;
    Stop();
    clip = value;
}

void AudioSource::Play() {
    if (!clip || !IsActive()) return;
    playing = true;
    since = Time::PreciseReal();
    position = pitch < 0 ? clip->length : 0;
}

void AudioSource::Stop() {
    playing = false;
    position = 0;
}

double AudioSource::Place() const {
    return playing ? position + (Time::PreciseReal() - since) * static_cast<double>(pitch) : position;
}

bool AudioSource::IsPlaying() const {
    if (!playing || !clip) return false;
    return loops ? clip->length > 0 : pitch < 0 ? Place() > 0 : Place() < clip->length;
}

float AudioSource::Position() const {
    if (!clip || !(clip->length > 0)) return 0;
    const double place = Place(), length = clip->length;
    // Rounding down wraps backward play too: at -0.5 in a clip of 2 seconds, floor gives -1 and
    // the result is 1.5.
    if (playing && loops) return static_cast<float>(place - std::floor(place / length) * length);
    return playing && !IsPlaying() ? 0 : static_cast<float>(place);
}

void AudioSource::Hold() {
    playing = IsPlaying();
    position = Position();
    since = Time::PreciseReal();
}

void AudioSource::SetPosition(float seconds) {
    Hold();
    position = clip ? Clamp(seconds, 0, clip->length) : 0;
}

void AudioSource::SetLoops(bool value) {
    Hold();
    loops = value;
}

void AudioSource::SetVolume(float value) { volume = Clamp01(value); }

void AudioSource::SetPitch(float value) {
    // Without this, the time already played would count at the new speed: 2 seconds at pitch 1
    // would jump to 4 at pitch 2.
    Hold();
    pitch = Clamp(value, -3, 3);
}

void AudioSource::Disabled() {
    Hold();
    playing = false;
}
} // namespace Engine
