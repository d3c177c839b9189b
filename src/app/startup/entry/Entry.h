#pragma once
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include <atomic>
#include <string>

namespace Engine {
class Button;
class Material;
class RawImage;
class Slider;
class UiRect;
class UiText;
} // namespace Engine

namespace Game {
class PlayVideo;
}

namespace Game::Update {
class EntryComicsAnimation;

// The screen of the entry scene. At first it asks for permissions and shows the launch notices; during a patch it shows
// a picture, a bar and a status line, and offers the intro comic and film. The static methods do nothing without it.
class Entry : public Engine::Component {
  public:
    using Action = Engine::Callback<void()>;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static inline Engine::Ref<Entry> Ins;

    Engine::Ref<Engine::Slider> progress;
    ObjectPtr progressBg;
    Engine::Ref<Engine::UiText> status;
    Engine::Ref<Engine::UiText> speed;     // may be null
    Engine::Ref<Engine::RawImage> Bg;      // behind the notices
    Engine::Ref<Engine::RawImage> imgLoge; // behind the patch
    float changeTime = 2;                  // seconds after which that picture is chosen again

    // The two looks (Entry.cpp)

    // Switches to the look of a patch, or to the notices and starts them.
    void Begin(bool isUpdate);
    void ChangeImgLogo();
    // Shows a built-in texture behind the notices.
    static void SetBg(const std::string& path);
    static void SetProgressShow(bool show);

    // Of the updater that is running.
    static std::int64_t CurrentDownloadSize();
    static std::int64_t NeedDownloadSize();
    static float Progress();
    static void SetProgress(float value);

    // Returns "12.50KB" or "1.25MB".
    static std::string FormatFileSize(std::int64_t filesize);
    // Returns the question about the optional download that is being offered.
    static std::string GetAvaliableUpdateDescription();
    // Sizes a 4:3 picture to the screen's width.
    static void FitPicture(Engine::UiRect& picture);
    // Returns true in the languages whose progress bars have no frame.
    static bool IsBarBare();

    // Notices and permission prompts (EntryNotice.cpp)

    Engine::Routine ShowNotice();
    // Returns true if the explanation of the permissions is due.
    bool CheckShowPermission() const;
    // Shows the language's explanation. Where there is none, it counts as answered.
    void ShowPermission();
    void ShowPermissionNotice();
    void ShowPermissionConfirm();
    void ShowPermissionKR(const ObjectPtr& root);
    // Answers the explanation, if it is shown.
    void ClosePermission();
    // Shows the prompt after a refusal for good. The texts are keys of tips.
    void ShowPermissionRefuseNoDisplay(const Action& callOnClick, const std::string& tipText,
                                       const std::string& tipTitle, const std::string& tipButton);
    // Asks the system for the storage until the user grants it.
    Engine::Routine EnumAnroidOriginalPermission();
    static void SetText(const ObjectPtr& trans, const std::string& content);

    // The intro panel (EntryIntro.cpp)

    // Shows the panel if the package has an intro.
    static void TryShowIntro();
    static void ShowIntro();
    static void HideIntro();
    // Greys both buttons and ends the film.
    static void DisableIntro();
    // The story message is no longer in use: this keeps it hidden.
    static void ShowStoryMsg();
    // Greys the buttons whose files are still missing, or both.
    static void UpdateBtnGrey(bool forceGrey);
    static void UpdateBtnPosition();
    // Shows the first intro picture anew once it has been downloaded.
    static void CheckForceReloadLogo();

    // Any thread may ask.
    static bool IsMoviePlaying() { return isMoviePlaying; }

    void SetIntroActive(bool isActive);
    void InitIntro();
    void PlayMovie();
    void SetMovePlaying(bool isEnable);
    Engine::Routine ShowUpdateProgress(float time);

    void Created() override;
    void PhysicsStep() override;
    void Frame() override;
    void Destroyed() override;

    DESCRIBE(Entry, (Engine::Component), progress, progressBg, status, speed, Bg, imgLoge, changeTime, FormatFileSize)

  private:
    struct IntroButton {
        Engine::Ref<Engine::Button> button;
        ObjectPtr newMark;
    };

    void ShowStatus();
    void ShowDownload();
    void ShowSpeed(std::int64_t doneBytes);

    Engine::Routine WaitForPermissionPrompt();
    void ShowRefusedForGood();

    IntroButton InitButton(const std::string& path, const Action& onClick) const;
    void SetUsable(const IntroButton& button, bool isUsable, bool isSeen) const;
    void OpenComics();
    void CloseComics();
    void OnMovieEnd();
    void TakeProgressBar(const ObjectPtr& bar);

    static inline std::atomic<bool> isMoviePlaying = false;
    static inline bool hasReloadEntry = false;

    bool hasImgs = false;      // the built-in text "loadingImg" exists
    float nextChangeTime = -1; // not above 0 is never
    int sleepTime = 0;         // the screen's timeout before
    ObjectPtr rectSliderProgress;
    float speedTime = 0;         // real time at which the speed was last shown
    std::int64_t speedBytes = 0; // done by then

    bool isFirstStartup = false;
    bool permissionOK = false;           // the open prompt has been answered
    bool executedShowPermission = false; // in this run
    ObjectPtr transRoot;                 // the prompt, with its first and its second panel
    ObjectPtr objPnl1;
    ObjectPtr objPnl2;

    ObjectPtr objIntro;
    ObjectPtr objComics; // null until InitIntro
    IntroButton btnPic;
    IntroButton btnMovie;
    Engine::Ref<Engine::Material> matImageGrey;
    Engine::Ref<EntryComicsAnimation> comicsAnimation;
    Engine::Ref<PlayVideo> playVideo;
    std::uint64_t movieSound = 0;                  // its playing id
    Engine::Ref<Engine::Slider> sliderProgress;    // the bar within the comic or the film
    Engine::Ref<Engine::UiText> txtUpdateProgress; // its percentage
};
} // namespace Game::Update
