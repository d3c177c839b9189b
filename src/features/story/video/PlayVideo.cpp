/*
 * Runs a film from layout to clean-up as a small state machine: Opening while the film prepares,
 * Playing, Ending for a short delay, then Idle. Init wires the buttons and the film's events once
 * and starts the first play; Replay starts later ones through PreprePlay. A normal end, a failure
 * and a skip all meet in End, which hands over to OnClickLaunchGameBtn for the callback and the
 * hiding of the object. The main camera and the music are switched off on the way and have to be
 * given back on every way out, including destruction.
 */
#include "features/story/video/PlayVideo.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/sound/AudioSource.h"
#include "engine/text/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "game/assets/Assets.h"
#include "game/audio/SoundManager.h"
#include "game/config/settings/GameSetting.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "game/scripting/LuaUtils.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::PlayVideo)

namespace Game {
namespace {
constexpr float EndDelay = 0.1f; // seconds
constexpr float BackgroundDelay = 0.1f;
constexpr float MusicFade = 0.5f;
constexpr float StandardAspect = 1.7777778f;
// For a picture 720 high, the background is 720 * 16/9 * 234/192 = 1560 wide.
constexpr float BackgroundPerVideo = 234.0f / 192; // widths
constexpr std::string_view Downloaded = "Raw/";

// Names come from scripts: they may only reach the two folders of films.
bool IsBelow(std::string_view path) {
    // The colon rules out drive letters and addresses with a scheme. Two dots are refused
    // anywhere, so "a..b" is no valid name either.
    return !path.empty() && path[0] != '/' && path.find("..") == std::string_view::npos &&
           path.find(':') == std::string_view::npos && path.find('\\') == std::string_view::npos;
}

std::string WithEnding(std::string path) { return path.ends_with(".mp4") ? path : path + ".mp4"; }
} // namespace

void PlayVideo::Created() { Init(); }

// The object may go in the middle of a film, when End has not run, so the camera is switched on
// here too. The film is stopped before its texture is given back, and the image lets go of the
// texture first.
void PlayVideo::Destroyed() {
    if (mainCamera) mainCamera->SetEnabled(true);
    DestoryVideo();
    if (const auto texture = videoTex ? videoTex->Texture().As<RenderTexture>() : nullptr) {
        videoTex->SetTexture(nullptr);
        RenderTexture::GiveBack(texture);
    }
}

void PlayVideo::Init() {
    const auto listenAlone = [](const Ref<Button>& button, const Callback<void()>& call) {
        if (!button) return;
        // Listeners that the button already has would otherwise run beside ours.
        button->OnClick().Clear();
        button->OnClick().Add(call);
    };
    const ObjectPtr right = Object()->Child("Launchmp4/Right");
    rightBtn = right ? right->Get<Button>() : nullptr;
    videoBG = Object()->Child("Launchmp4/Panel");
    if (canskip) listenAlone(skipBtn, {this, &PlayVideo::OnClick});
    listenAlone(rightBtn, {this, &PlayVideo::Skip});
    // Set even if there is no film, so that Replay does not run Init a second time.
    isInited = true;
    if (!video) return;

    video->source = videoSrc;
    video->address = videoSrc == FilmSource::Address ? Locate() : "";
    // A clip that was assigned beforehand is kept, and videoPath is not loaded then.
    if (videoSrc == FilmSource::Clip && !video->clip) {
        video->clip = Assets::Load<FilmClip>(videoPath, Cache::Unload::Temp10);
        if (!video->clip) Logger::Error("Load VideoClip error:{0}", videoPath);
    }
    LayOut();
    video->sound = audioSource;
    // Subscribed here and not in PreprePlay, since each replay would add the listeners once more.
    video->whenPrepared.Add({this, [this](Ref<Film>) { OnPrepared(); }});
    video->whenEnded.Add({this, [this](Ref<Film>) { End(); }});
    // A film that fails takes the same way as a skipped one, so whoever waits for the callback
    // still gets it.
    video->whenFailed.Add({this, [this](Ref<Film>, const std::string& reason) {
                               Logger::Error("PlayVideo:{0}", reason);
                               Skip();
                           }});
    PreprePlay();
}

// Returns the film's file: a downloaded one, or else that of the package, or of the content that is played unpacked.
std::string PlayVideo::Locate() const {
    // "pv" gives the name "pv.mp4" and the raw path "Raw/pv.mp4"; "Raw/pv" gives "Raw/pv.mp4" for
    // both.
    if (!IsBelow(videoPath)) {
        Logger::Error("PlayVideo: \"{0}\" is no film's name", videoPath);
        return {};
    }
    const std::string name = WithEnding(videoPath);
    const std::string raw = videoPath.starts_with(Downloaded) ? name : std::string(Downloaded) + name;
    // The order is the precedence: a file in the storage folder hides one of the same name in the
    // package. Folder and name are joined without a separator, so each folder has to end with a
    // slash.
    for (const std::string& folder : {Dir::Storage(), Dir::GetStreamingAssetsPath(), Path::AppFolder() + "/"})
        for (const std::string& file : {folder + raw, folder + name})
            if (File::Exists(file)) return file;
    return Dir::GetStreamingAssetsPath() + raw;
}

// The largest picture of 16:9 that fits the screen, with the button on its right edge.
void PlayVideo::LayOut() {
    const ObjectPtr canvas = Object()->Child("Launchmp4");
    const auto scaler = canvas ? canvas->Get<CanvasScaler>() : nullptr;
    const float match = scaler ? scaler->Match() : 0;
    const Vec2 size = Utils::GetVedioRectSize(match);
    // The texture is measured in units of the canvas, not in pixels of the screen.
    video->texture = RenderTexture::Temporary(Cut(size.x), Cut(size.y), 0);
    if (videoTex) {
        videoTex->SetTexture(video->texture);
        videoTex->Rect().SetSize(size);
    }
    const Vec2 screen = Screen::Size();
    // The canvas is 1280 wide if it matches the width, or else 720 high. At 2340 by 1080 and a
    // match of 1 it is 1560 by 720; beside a picture of 1280 by 720 the button moves left by (1560
    // - 1280) / 2 = 140.
    const Vec2 whole = match < 0.01f ? Vec2{1280, screen.y / screen.x * 1280} : Vec2{screen.x / screen.y * 720, 720};
    // The shift is relative to the present place, so a second call would move the button twice.
    if (rightBtn) rightBtn->Rect().SetAnchoredPosition(rightBtn->Rect().AnchoredPosition() - (whole - size) * 0.5f);
    ShowBackground();
}

// Needs the film's texture, whose height it reads, so LayOut creates that first. A wide screen
// gets a centred image of fixed size; on others the anchors span the whole parent.
void PlayVideo::ShowBackground() const {
    const auto image = videoBG ? videoBG->Get<RawImage>() : nullptr;
    if (!image) return;
    const bool isWide = Screen::Size().x / Screen::Size().y > StandardAspect;
    image->SetTexture(LuaUtils::LoadTexture2D(isWide ? "BG/pv_bg.png" : "BG/bg_normal.png"));
    image->SetColor(Color::White);
    UiRect& rect = image->Rect();
    rect.SetAnchorMin(isWide ? Vec2{0.5f, 0.5f} : Vec2());
    rect.SetAnchorMax(isWide ? Vec2{0.5f, 0.5f} : Vec2{1, 1});
    const auto height = static_cast<float>(video->texture->Height());
    rect.SetSize(isWide ? Vec2{height * StandardAspect * BackgroundPerVideo, height} : Vec2());
}

void PlayVideo::PreprePlay() {
    // Has to come before Skip or Prepare below, because End ignores a film that is Idle and
    // OnPrepared accepts one that is Opening.
    stage = Stage::Opening;
    if (needCloseMusicVolume) {
        SoundManager::SetOnOff(SoundManager::MusicRTPC, /*isOn=*/false, MusicFade);
        isMusicSilent = true;
    }
    if (audioSource) audioSource->SetVolume(closeVantroAudio ? 0 : GameSetting::Instance().SoundScale());
    // The picture stays hidden until OnPrepared, when there is something to show.
    SetPVRawImageEnable(false);
    if (videoSrc == FilmSource::Clip && !video->clip)
        Skip();
    else
        video->Prepare();
}

void PlayVideo::OnPrepared() {
    // A skip during the preparation has moved the stage on; a late event must not switch the
    // camera off again.
    if (stage != Stage::Opening) return;
    stage = Stage::Playing;
    // Kept in a field because Camera::Main does not find the camera while it is off.
    mainCamera = Camera::Main();
    if (mainCamera) mainCamera->SetEnabled(false);
    SetPVRawImageEnable(true);
    if (preparedCall) preparedCall();
    video->Play();
    Timer::Add(BackgroundDelay, {videoBG, [background = videoBG] { background->SetActive(true); }});
}

// Comes once for each play, however it ends.
void PlayVideo::End() {
    // Several events can report the end of one play; the stage lets the first through.
    if (stage == Stage::Ending || stage == Stage::Idle) return;
    stage = Stage::Ending;
    if (mainCamera) mainCamera->SetEnabled(true);
    // The method is given by name, so renaming it means changing this string too.
    CallLater("OnClickLaunchGameBtn", EndDelay);
}

void PlayVideo::Skip() {
    if (!video) return;
    video->Stop();
    End();
}

// With bRightSkipBtn, taps show and hide the right button, which does the skipping. Otherwise the
// first tap shows the hint and the second skips, unless CloseShowSkipText has taken the first one
// back.
void PlayVideo::OnClick() {
    if (bRightSkipBtn) {
        if (rightBtn) rightBtn->Object()->SetActive(!rightBtn->Object()->IsSwitchedOn());
    } else if (bClick) {
        Skip();
    } else {
        bClick = true;
        if (skipText) skipText->SetActive(true);
    }
}

void PlayVideo::OnClickLaunchGameBtn() {
    stage = Stage::Idle;
    // The callback may destroy this object. The reference tells, and no member may be touched
    // after that.
    const Ref<PlayVideo> self = this;
    if (callback) callback();
    if (!self) return;
    // Needed for films that can be replayed, as those do not pass through DestoryVideo here.
    RestoreMusic();
    if (!canReplay) DestoryVideo();
    Object()->SetActive(false);
}

void PlayVideo::RestoreMusic() {
    // The flag is cleared as it is read, so repeated calls do nothing until the music is silenced
    // again.
    if (std::exchange(isMusicSilent, false)) SoundManager::OnMusicSettingChanged();
}

void PlayVideo::DestoryVideo() {
    // The entry screen's film plays before there are any scripts.
    if (Game::Lua::IsInit()) Game::Lua::Call("PlayerLogic.ShowMoviePanel", false);
    if (video) {
        video->Stop();
        video->clip = nullptr;
        video->SetEnabled(false);
    }
    RestoreMusic();
}

bool PlayVideo::Replay() {
    if (!canReplay) return false;
    // Activating comes first, as it may be what creates the component; isInited tells afterwards
    // whether Init still has to run. Init starts the film itself.
    Object()->SetActive(true);
    if (!isInited) {
        Init();
    } else if (video) {
        video->Stop();
        if (videoBG) videoBG->SetActive(false);
        PreprePlay();
    }
    return true;
}

void PlayVideo::SetPVCameraEnable(bool enable) const {
    // Inactive objects are searched too, or a camera below one could not be reached.
    if (const auto camera = Object()->Below<Camera>(Include::Inactive)) camera->SetEnabled(enable);
}

void PlayVideo::SetPVRawImageEnable(bool enable) const {
    if (videoTex) videoTex->SetEnabled(enable);
}
} // namespace Game
