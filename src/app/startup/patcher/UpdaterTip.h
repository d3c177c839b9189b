#pragma once
#include "app/startup/patcher/UpdaterErrorCode.h"
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include <deque>

namespace Engine {
class Button;
class Toggle;
class UiText;
enum class Alignment : int;
} // namespace Engine

namespace Game::Update {
// The dialog of the patching phase. OK runs the caller's action; cancel quits the app. Questions that come while one is
// open wait their turn, and none is answered but by the player or by Hide.
class UpdaterTip : public Engine::Component {
  public:
    using Action = Engine::Callback<void()>;

    static inline Engine::Ref<UpdaterTip> Ins; // made at the first question; it ends with its scene

    Engine::Ref<Engine::UiText> title;
    Engine::Ref<Engine::UiText> error;             // the message
    Engine::Ref<Engine::UiText> internetReachable; // the line with the size
    Engine::Ref<Engine::Button> btnOK;
    Engine::Ref<Engine::Button> btnCancel;
    Engine::Ref<Engine::Toggle> toggleVoice;
    Engine::Ref<Engine::UiText> txtVoice;

    // Does nothing if the dialog's prefab can't be loaded.
    static void Show(UpdaterErrorCode state, Action pEnd);
    // Ends once this question is off the screen.
    static Engine::Routine WaitShow(UpdaterErrorCode state, Action pEnd = {});
    static bool IsShow();
    // Takes the open question away; with `excuteEndCall` that counts as OK.
    static void Hide(bool excuteEndCall);
    // Drops the questions of a kind that has settled itself, open or waiting, without running their actions.
    static void Withdraw(UpdaterErrorCode state);
    // Shows the message of DownloadFailed as a toast, for downloads that go on trying while the game is played.
    static void ToastDownloadFailed();

    // Returns the open question, or None.
    UpdaterErrorCode State() const { return questions.empty() ? UpdaterErrorCode::None : questions.front()->state; }

    // Tells the player that files are damaged. Before the menu is open, the game can't go on without them: OK quits
    // then.
    static void TellDamage();

    static std::string FormatFileSize(std::int64_t filesize);
    // Returns true while the packs of the first run are being offered.
    static bool InPackUI();

    void Created() override;
    void Destroyed() override;

    DESCRIBE(UpdaterTip, (Engine::Component), title, error, internetReachable, btnOK, btnCancel, toggleVoice, txtVoice)

  private:
    struct Question {
        UpdaterErrorCode state;
        Action pEnd;
    };

    // Returns the question, which lasts until it is answered.
    static std::weak_ptr<Question> Ask(UpdaterErrorCode state, Action pEnd);
    // Shows the first question, or hides the dialog if there is none.
    void Refresh();
    void ShowSize(const std::string& tip, std::int64_t bytes) const;
    void UpdateToggleVoice(const std::string& tip);
    void OnVoiceChanged(const std::string& tip, bool isWanted) const;

    std::deque<std::shared_ptr<Question>> questions;
    Engine::Alignment defaultErrorAnchor{};
};
} // namespace Game::Update
