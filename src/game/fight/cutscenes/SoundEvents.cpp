#include "game/fight/cutscenes/SoundEvents.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "game/audio/Audio.h"
#include "game/audio/SoundManager.h"

using namespace Engine;
using Game::Audio;
using Game::SoundManager;

REGISTER(ZvPlayAudio, ZvPlayMusic)

void ZvPlayAudio::OnFire() {
    if (!Object()->IsActive()) return;
    if (clipPath.empty() && eventName.empty()) {
        Game::Logger::Warn("[CG] ZvPlayAudio audio clip path is empty");
        return;
    }
    ListenToFinish();
    if (!eventName.empty()) currAudioId = SoundManager::PostEvent(eventName, target ? target->Position() : Vec3());
}

void ZvPlayAudio::OnFinished() {
    const std::uint32_t playing = std::exchange(currAudioId, 0);
    if (isStopInEnd && playing != 0)
        SoundManager::StopPlayingID(playing, static_cast<int>(fadeOutTime * 1000), fadeOutCurveType);
}

void ZvPlayMusic::OnFire() {
    ListenToFinish();
    beforeMusic = Audio::GetIsPlayingMusic().value_or("");
    isPlay = musicId >= 1 || !musicPath.empty();
    if (isPlay) playingID = musicId >= 1 ? Audio::PlayMusic(musicId, target) : Audio::PlayMusic(musicPath, target);
}

void ZvPlayMusic::OnFinished() {
    if (!std::exchange(isPlay, false)) return;
    if (playingID == 0)
        Audio::StopMusic(target, /*fadeOutTime=*/1);
    else
        Audio::StopMusic(playingID);
    if (isRestoreMusicInEnd && !beforeMusic.empty()) Audio::PlayMusic(beforeMusic);
}
