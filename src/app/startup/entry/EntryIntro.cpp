// The entry screen's intro panel: a comic and a film for the time of the first download.
#include "app/startup/App.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/entry/EntryComicsAnimation.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/patcher/UpdaterThread.h"
#include "core/Logger.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "features/story/video/PlayVideo.h"
#include "game/assets/Assets.h"
#include "game/audio/Audio.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using namespace Engine;

namespace {
constexpr float MovieSoundFadeSeconds = 0.5f;
constexpr float MovieBarDelaySeconds = 1;
constexpr float PictureHeightPerWidth = 960.0f / 1280;
const std::string FirstPicture = "Assets/_Game/AssetBundle/Introduce/pic0.png";

// The player is a child of the object that was made for it.
void DestroyPlayer(const Ref<PlayVideo>& player) {
    if (player) Scene::Destroy(player->Object()->Parent());
}
} // namespace

void Entry::TryShowIntro() {
    if (UpdaterIntroduce::IsEnable()) ShowIntro();
}

void Entry::ShowIntro() {
    if (!Ins || !Ins->objIntro) return;
    Ins->SetIntroActive(true);
    Ins->InitIntro();
    // InitIntro hides the comic only on its first run, so a comic left open is hidden here.
    Ins->objComics->SetActive(false);
}

void Entry::HideIntro() {
    if (Ins) Ins->SetIntroActive(false);
}

void Entry::DisableIntro() {
    if (!Ins || !UpdaterIntroduce::IsEnable()) return;
    // Creates the panel's parts if this is the first use, since the calls below work on them.
    ShowIntro();
    if (Ins->objComics) Ins->CloseComics();
    UpdateBtnGrey(/*forceGrey=*/true);
    ShowStoryMsg();

    if (!Ins->playVideo) return;
    // This comes before the player is destroyed, because it hides the player, stops the sound and
    // clears the flag that a film plays.
    Ins->OnMovieEnd();
    DestroyPlayer(std::exchange(Ins->playVideo, nullptr));
}

void Entry::ShowStoryMsg() {
    if (Ins) Panels::Show(Ins->Object()->Child("StoryMsg"), false);
}

void Entry::SetIntroActive(bool isActive) { Panels::Show(objIntro, isActive); }

void Entry::InitIntro() {
    // objComics marks the panel as built. A second pass would add every click handler and the
    // animation again.
    if (objComics) return;
    objComics = Panels::Part(objIntro, "Comics");
    objComics->SetActive(false);

    const auto onMovie = [this] {
        PlayMovie();
        App::AppFlysEventKR("gameevent_43", "gameevent_43");
    };
    btnPic = InitButton("Btns/BtmPic", {this, &Entry::OpenComics});
    btnMovie = InitButton("Btns/BtnMovie", {this, onMovie});

    comicsAnimation = Panels::Part(objComics, "Mask")->Add<EntryComicsAnimation>();
    Panels::Part<Button>(objComics, "BtnClose")->OnClick().Add(this, &Entry::CloseComics);
    Panels::Part<Button>(objComics, "BtnPre")->OnClick().Add(comicsAnimation, &EntryComicsAnimation::GotoPre);
    Panels::Part<Button>(objComics, "BtnNext")->OnClick().Add(comicsAnimation, &EntryComicsAnimation::GotoNext);

    const float width = Utils::GetScreenSize().x;
    Panels::Part<UiRect>(objComics, "BgDownload")->SetSize({width, width * PictureHeightPerWidth});
    const auto bar = Panels::Part<UiRect>(objComics, "Slider");
    bar->SetSize({Utils::GetVedioRectSize(0).x, bar->Size().y});

    // Both buttons start grey; a later call without force enables those whose files are there.
    UpdateBtnGrey(/*forceGrey=*/true);
}

// The buttons

Entry::IntroButton Entry::InitButton(const std::string& path, const Action& onClick) const {
    const auto button = Panels::Part<Button>(objIntro, path);
    SetText(button->Object()->Child("Text"), "");
    button->OnClick().Add(onClick);
    return {button, button->Object()->Child("new")};
}

void Entry::SetUsable(const IntroButton& button, bool isUsable, bool isSeen) const {
    if (!button.button) return;
    button.button->SetInteractable(isUsable);
    // No material of its own gives the image its normal look back.
    if (const auto image = button.button->Object()->Get<Image>()) image->SetMaterial(isUsable ? nullptr : matImageGrey);
    // The mark needs both: a grey button never shows it, and neither does one whose content was
    // already opened.
    Panels::Show(button.newMark, isUsable && !isSeen);
}

void Entry::UpdateBtnGrey(bool forceGrey) {
    if (!Ins) return;
    UpdateBtnPosition();
    Ins->SetUsable(Ins->btnMovie, !forceGrey && UpdaterIntroduce::HasMovieDownloadEnd(),
                   UpdaterIntroduce::IsReadIntroPv());
    Ins->SetUsable(Ins->btnPic, !forceGrey && UpdaterIntroduce::HasPicDownload(),
                   UpdaterIntroduce::IsReadIntroComics());
    CheckForceReloadLogo();
}

void Entry::UpdateBtnPosition() {
    if (!Ins || !Ins->objComics) return;
    const std::optional<Vec2> shares = UpdaterIntroduce::GetBtnPosition();
    if (!shares) return;

    // The position is a share of the screen: {0.5, 0.25} at 1920 x 1080 is the point (960, 270).
    // It is then converted to the panel's own coordinates, and if that fails the buttons stay
    // where they are.
    const Vec2 point = *shares * Vec2{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    const auto area = Ins->objIntro->Get<UiRect>();
    if (Vec2 place; Utils::ScreenPointToLocalPointInRectangle(area, point, Panels::CameraOf(Ins->objIntro), place))
        Panels::Part(Ins->objIntro, "Btns")->SetLocalPosition({place.x, place.y, 0});
}

void Entry::CheckForceReloadLogo() {
    const auto thread = UpdaterThread::Get();
    // The flag is static, so the reload happens once even if the screen is created again. Until
    // the thread's index has passed 1, each call returns here and a later one tries again.
    if (!Ins || hasReloadEntry || !thread || !thread->IsValid() || thread->introDownloadIdx <= 1) return;

    hasReloadEntry = true;
    // The bundle and the stored texture both have to go before ChangeImgLogo, or the lookup could
    // hand back the old picture.
    Assets::UnloadBundleByPath(FirstPicture, /*unloadAllLoadedObjects=*/true);
    UpdaterIntroduce::dicTextures.erase(FirstPicture);
    Ins->ChangeImgLogo();
}

// The comic

void Entry::OpenComics() {
    objComics->SetActive(true);
    Panels::Show(btnPic.newMark, false);
    UpdaterIntroduce::SetReadIntroComics();
    Panels::Show(rectSliderProgress, false);
    // The page number survives closing, so a comic opened again goes on at the page where it was
    // left.
    comicsAnimation->GotoFirst();

    TakeProgressBar(objComics->Child("Slider"));
    App::AppFlysEventKR("gameevent_42", "gameevent_42");
}

void Entry::CloseComics() {
    objComics->SetActive(false);
    // Stops the page timer, which would otherwise go on turning pages of the hidden comic.
    comicsAnimation->Close();
    Panels::Show(rectSliderProgress, true);
}

// Makes PhysicsStep drive this bar and its percentage along with the main bar. A null bar clears
// both references, and PhysicsStep then skips them.
void Entry::TakeProgressBar(const ObjectPtr& bar) {
    sliderProgress = bar ? bar->Get<Slider>() : nullptr;
    if (sliderProgress) sliderProgress->SetValue(Progress());

    const ObjectPtr text = bar ? bar->Child("Text") : nullptr;
    txtUpdateProgress = text ? text->Get<UiText>() : nullptr;
    SetText(text, "");
}

// The film

void Entry::PlayMovie() {
    // An earlier player goes first, so that two films never run side by side. If no film can be
    // loaded, playVideo is null and the screen stays as it is.
    DestroyPlayer(playVideo);
    playVideo = UpdaterIntroduce::LoadMovie();
    if (!playVideo) return;

    playVideo->videoPath = UpdaterIntroduce::MP4;
    playVideo->canskip = true;
    playVideo->canReplay = false;
    playVideo->bRightSkipBtn = true;
    playVideo->needCloseMusicVolume = true;
    SetMovePlaying(true);

    // The sound starts from the player's prepared callback and not here, and its id is kept for
    // OnMovieEnd. Both callbacks are set before the object is activated, so a player that starts
    // on activation finds them.
    const auto playSound = [this, sound = UpdaterIntroduce::GetPvSoundId()] { movieSound = Audio::PlaySound(sound); };
    playVideo->preparedCall = {this, playSound};
    playVideo->callback = {this, &Entry::OnMovieEnd};
    playVideo->Object()->SetActive(true);

    Panels::Show(rectSliderProgress, false);
    TakeProgressBar(playVideo->Object()->Child("Launchmp4/RawImage/Slider"));
    // Hidden until ShowUpdateProgress brings it up after MovieBarDelaySeconds.
    Panels::Show(sliderProgress, false);
    Panels::Show(btnMovie.newMark, false);
    UpdaterIntroduce::SetReadIntroPv();
    Start(ShowUpdateProgress(MovieBarDelaySeconds));
}

void Entry::OnMovieEnd() {
    Panels::Show(playVideo, false);
    SetMovePlaying(false);
    Panels::Show(rectSliderProgress, true);
    // Taking the id out means that a second call, as from DisableIntro after the film has ended,
    // does not stop the same sound again.
    if (const auto sound = std::exchange(movieSound, 0); Audio::IsPlaying(sound))
        Audio::StopSound(sound, MovieSoundFadeSeconds);
}

Routine Entry::ShowUpdateProgress(float time) {
    co_await Seconds(time);
    Panels::Show(sliderProgress, true);
}

// While the film plays, the updater thread is asked to run at the lowest priority, which leaves
// more time for playback; the end of the film withdraws that. Every start needs its matching end,
// or the download stays slowed.
void Entry::SetMovePlaying(bool isEnable) {
    isMoviePlaying = isEnable;
    Logger::Info("SetMovePlaying: {0}  {1}", isEnable, Time::Now());
    if (const auto thread = UpdaterThread::Get()) thread->RequestUpdateThreadPriority(/*isLowest=*/isEnable);
}
} // namespace Game::Update
