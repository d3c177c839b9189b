#pragma once
#include "engine/sound/Sound.h"
#include "game/fight/cutscenes/ZvEvent.h"

// A sound event at a place. Only the cut-scene's own end stops it.
class ZvPlayAudio : public ZvEvent {
  public:
    float volumeScale = 1; // these two are only kept
    float pitchScale = 1;
    ObjectPtr target;     // where it sounds
    std::string clipPath; // no longer plays anything
    std::string eventName;
    bool isStopInEnd = true;
    float fadeOutTime = 1; // seconds
    Engine::FadeCurve fadeOutCurveType = Engine::FadeCurve::Exp3;

    void OnFire() override;

  private:
    void OnFinished() override;

    std::uint32_t currAudioId = 0;

    DESCRIBE(ZvPlayAudio, (ZvEvent), volumeScale, pitchScale, target, clipPath, eventName, isStopInEnd, fadeOutTime,
             fadeOutCurveType)
};

// Music until the end of the cut-scene, then perhaps the one from before.
class ZvPlayMusic : public ZvEvent {
  public:
    ObjectPtr target; // follows this object; the listener without one
    int musicId = -1; // from 1 on, else the event `musicPath`
    std::string musicPath;
    bool isRestoreMusicInEnd = false;

    void OnFire() override;

  private:
    void OnFinished() override;

    std::uint32_t playingID = 0;
    bool isPlay = false;
    std::string beforeMusic;

    DESCRIBE(ZvPlayMusic, (ZvEvent), target, musicId, musicPath, isRestoreMusicInEnd)
};
