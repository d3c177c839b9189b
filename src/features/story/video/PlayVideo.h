#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include "engine/timeline/Film.h"

namespace Engine {
class AudioSource;
class Button;
class RawImage;
class UiRect;
} // namespace Engine

namespace Game {
// Plays a film over the whole screen as soon as its object is shown. Whoever creates it sets the fields before:
//
//     player->videoPath = "pv";        // Raw/pv.mp4 of the downloaded files, or else of the package
//     player->callback = [] { … };     // it has ended, was skipped, or can't be played
//     player->Object()->SetActive(true);
class PlayVideo : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    std::string videoPath = "pv";
    Engine::FilmSource videoSrc = Engine::FilmSource::Address;
    bool canskip = false;
    bool canReplay = false;
    bool bRightSkipBtn = false;            // a tap shows the button that skips, instead of asking for a second tap
    bool needCloseMusicVolume = false;     // the music is silent meanwhile
    bool closeVantroAudio = false;         // … and so is the film
    Engine::Callback<void()> preparedCall; // it is ready to play
    Engine::Callback<void()> callback;

    // Authored. The canvas "Launchmp4" below has the right button, "Right", and the background, "Panel".
    Engine::Ref<Engine::Film> video;
    Engine::Ref<Engine::AudioSource> audioSource;
    Engine::Ref<Engine::RawImage> videoTex;
    Engine::Ref<Engine::Button> skipBtn; // covers the screen
    ObjectPtr skipText;                  // "Tap again to skip"

    // Starts the film anew. Returns false if it may not be played again.
    bool Replay();
    void Skip();
    void OnClick();

    void CloseShowSkipText() { bClick = false; }

    void SetPVCameraEnable(bool enable) const;
    void SetPVRawImageEnable(bool enable) const;

    void UpdateCanvasScale() {} // only for the scripts

    void DestoryVideo();
    void OnClickLaunchGameBtn(); // the end of a play

    void Created() override;
    void Destroyed() override;

  private:
    enum class Stage { Idle, Opening, Playing, Ending };

    void Init();
    std::string Locate() const;
    void LayOut();
    void ShowBackground() const;
    void PreprePlay();
    void OnPrepared();
    void End();
    void RestoreMusic();

    Stage stage = Stage::Idle;
    bool bClick = false; // the next tap skips
    bool isInited = false;
    bool isMusicSilent = false;
    Engine::Ref<Engine::Button> rightBtn;
    ObjectPtr videoBG;
    Engine::Ref<Engine::Camera> mainCamera; // off while the film shows

    DESCRIBE(PlayVideo, (Engine::Component), videoPath, videoSrc, canskip, canReplay, bRightSkipBtn,
             needCloseMusicVolume, closeVantroAudio, preparedCall, callback, video, audioSource, videoTex, skipBtn,
             skipText, Replay, Skip, OnClick, CloseShowSkipText, SetPVCameraEnable, SetPVRawImageEnable,
             UpdateCanvasScale, DestoryVideo, OnClickLaunchGameBtn)
};
} // namespace Game
