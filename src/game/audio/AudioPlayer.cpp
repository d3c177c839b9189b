/*
 * Plays clips through audio sources that are added on first use. AudioPlayer has one source for
 * looping music, its volume moved by a single tween, and one for sounds, whose end Frame notices
 * by polling. StartGameBGM keeps a single surviving object whose music is switched by an event,
 * and saves its position so that GetSeekPosition can still tell it later. AudioSourceExtend gives
 * a source a random pitch and volume when it is created.
 */
#include "game/audio/AudioPlayer.h"
#include "engine/io/Settings.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/audio/Audio.h"

REGISTER(Game::AudioPlayer, Game::StartGameBGM, Game::AudioSourceExtend)

using namespace Engine;

namespace Game {
namespace {
constexpr float MusicEndFadeSeconds = 1;
constexpr float HandOverSeconds = 2;
const std::string UpdaterBGMState = "UpdaterBGMState"; // the setting that holds the saved position

void Play(AudioSource& source, const Ref<SoundClip>& clip, const AudioInfo& info, float volume) {
    source.SetClip(clip);
    source.SetVolume(volume);
    source.spread = info.spread;
    source.minDistance = info.minDistance;
    source.maxDistance = info.maxDistance;
    source.Play();
}
} // namespace

void AudioPlayer::PlayMusic(const Clip& clip, const AudioInfo& info) {
    if (!musicPlayer) {
        musicPlayer = Object()->Add<AudioSource>();
        musicPlayer->SetLoops(true);
        musicPlayer->hasLinearRollOff = true;
    }
    if (!musicPlayer->IsPlaying()) {
        StartMusic(clip, info);
        return;
    }

    FadeMusic(0, info.fadeOut);
    // Attached after FadeMusic, because that call replaces the tween. The clip and info are
    // captured by value, since the caller's references may be gone when the fade ends.
    musicFade.OnComplete({this, [this, clip, info] { StartMusic(clip, info); }});
}

void AudioPlayer::StartMusic(const Clip& clip, const AudioInfo& info) {
    // Starts silent, so that the fade-in below can raise it to the row's volume.
    Play(*musicPlayer, clip, info, /*volume=*/0);
    FadeMusic(info.volume, info.fadeIn);
}

void AudioPlayer::FadeMusic(float volume, float seconds) {
    // One tween at a time may own the volume; two would pull it towards different targets.
    musicFade.Kill();
    musicFade = Tween::Member(musicPlayer, "volume", volume, seconds);
}

void AudioPlayer::PauseMusic(float fadeTime) {
    if (!musicPlayer) return;
    musicFade.Complete();
    musicFade.Complete(); // completing the fade-out of a change has started its fade-in

    // Read only after the fades are completed, so that ResumeMusic returns to the full volume and
    // not to one caught halfway. The source isn't stopped here, just faded to silence.
    nOldVolume = musicPlayer->Volume();
    FadeMusic(0, fadeTime);
}

void AudioPlayer::ResumeMusic(float fadeTime) {
    if (musicPlayer) FadeMusic(nOldVolume, fadeTime);
}

void AudioPlayer::StopMusic() {
    // Ended first, so that a pending change can't start its new music after the stop.
    musicFade.Kill();
    if (musicPlayer) musicPlayer->Stop();
}

void AudioPlayer::DestroyMusic() {
    PauseMusic(MusicEndFadeSeconds);
    UnTrack();
}

void AudioPlayer::PlaySound(const Clip& clip, const AudioInfo& info, std::uint64_t soundId) {
    if (!soundPlayer) {
        soundPlayer = Object()->Add<AudioSource>();
        soundPlayer->SetLoops(info.loop);
        soundPlayer->spatialBlend = 1;
        soundPlayer->hasLinearRollOff = true;
    }

    // Has to come before the new id is stored, or it would give up the new sound. onFinish isn't
    // called for a sound replaced this way.
    UnTrack();
    sId = soundId;
    Play(*soundPlayer, clip, info, info.volume);
}

bool AudioPlayer::IsPlayingSound(std::uint64_t soundId) const {
    return soundId == sId && soundPlayer && soundPlayer->IsPlaying();
}

void AudioPlayer::StopSound(std::uint64_t soundId) {
    // An id that this player no longer holds is ignored, so a late stop can't cut off the sound
    // that followed. Frame then reports the end of the stopped sound.
    if (IsPlayingSound(soundId)) soundPlayer->Stop();
}

void AudioPlayer::UnTrack() {
    // The id is zeroed before the call goes out, so a repeated UnTrack does nothing.
    if (sId != 0) Audio::UnTrack(std::exchange(sId, 0));
}

void AudioPlayer::Frame() {
    if (const Ref<Camera> camera = followCamera ? Camera::Main() : nullptr) {
        Object()->SetPosition(camera->Object()->Position());
        Object()->SetRotation(camera->Object()->Rotation());
    }

    if (sId == 0 || !soundPlayer || soundPlayer->IsPlaying()) return;
    // The id is given up before the callback, so that onFinish can start another sound here
    // without losing its id, and runs once per sound.
    UnTrack();
    onFinish(this);
}

void StartGameBGM::Created() {
    // A second instance removes itself and leaves audioSrc unset, which is why Disabled and
    // BGMEnable check for it.
    if (mInstance) {
        Scene::Destroy(Object());
        Log::Error("StartGameBGM");
        return;
    }

    Scene::Survive(Object());
    mInstance = this;
    audioSrc = Object()->Get<AudioSource>();
}

void StartGameBGM::Enabled() { GlobalEvent::add(eEventName::OnUpdater_BGMusic, {this, &StartGameBGM::BGMEnable}); }

void StartGameBGM::Disabled() {
    GlobalEvent::remove(eEventName::OnUpdater_BGMusic, {this, &StartGameBGM::BGMEnable});

    // A source that was switched off along with this object no longer plays, but keeps its position.
    if (audioSrc && audioSrc->Position() > 0 && !isHandedOver)
        Settings::SetFloat(UpdaterBGMState, audioSrc->Position());
}

void StartGameBGM::BGMEnable(const EventArguments& arguments) {
    if (!audioSrc) return;
    if (arguments.empty() || !arguments[0].As<bool>()) {
        audioSrc->Stop();
        return;
    }

    audioSrc->SetEnabled(true);
    if (!audioSrc->IsPlaying()) audioSrc->Play();
    audioSrc->priority = 1;
}

float StartGameBGM::GetSeekPosition() {
    if (!mInstance) return 0;
    // The live position while the music plays, otherwise the one that Disabled saved.
    return mInstance->IsPlaying() ? mInstance->audioSrc->Position() : Settings::GetFloat(UpdaterBGMState);
}

void StartGameBGM::Destroy() {
    if (!mInstance) return;
    if (mInstance->IsPlaying()) Tween::Member(mInstance->audioSrc, "volume", 0, HandOverSeconds);
    // Keeps Disabled from saving the position again when the object goes, after the setting has
    // been deleted below. The object is destroyed after the same two seconds as the fade, so the
    // music isn't cut short.
    mInstance->isHandedOver = true;
    Scene::Destroy(mInstance->Object(), HandOverSeconds);
    Settings::Delete(UpdaterBGMState);
}

void AudioSourceExtend::Created() {
    RadomPitch();
    RadomVolume();
}

float AudioSourceExtend::RadomPitch() {
    const Ref<AudioSource> source = Object()->GetOrAdd<AudioSource>();
    source->SetPitch(Random::Float(PitchMin, PitchMax));
    return source->Pitch();
}

float AudioSourceExtend::RadomVolume() {
    const Ref<AudioSource> source = Object()->GetOrAdd<AudioSource>();
    source->SetVolume(Random::Float(VolumeMin, VolumeMax));
    return source->Volume();
}
} // namespace Game
