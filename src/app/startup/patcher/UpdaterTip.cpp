/*
 * Keeps the questions of the patching phase in a queue and shows the first of them in one dialog,
 * which is built from a prefab when it is first needed. Asking adds to the queue; OK, Hide and
 * Withdraw take from it, and when the front changes, Refresh fills the dialog anew from a table of
 * text keys. The queue alone owns the questions, so a routine that waits for one watches a weak
 * pointer and ends when that expires. The voice switch also changes the planned download size that
 * Updater holds.
 */
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/App.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/Updater.h"
#include "core/Logger.h"
#include "engine/bundle/Resources.h"
#include "engine/device/Device.h"
#include "engine/io/Settings.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/config/settings/Localization.h"
#include "game/package/PackageInfo.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

REGISTER(Game::Update::UpdaterTip)

namespace Game::Update {
using namespace Engine;

namespace {
// The keys of a question's texts. Without one, the cancel button or the size line is hidden.
struct Look {
    UpdaterErrorCode state;
    const char* message;
    const char* ok;
    const char* cancel;
    const char* size;
};

constexpr Look Looks[] = {
    {UpdaterErrorCode::NetworkNotAvailable, "Tip7", "Tip8", "Tip18"},
    {UpdaterErrorCode::NetworkNotStable, "Tip10", "Tip8", "Tip18", "Tip9"},
    {UpdaterErrorCode::NetworkWiff, "Tip10", "Tip8", "Tip18", "Tip11"},
    {UpdaterErrorCode::GotoDownloadApk, "Tip13", "Tip14"},
    {UpdaterErrorCode::UnpackError, "Tip15", "Tip14", "Tip18"},
    {UpdaterErrorCode::RestartUpdateCompleted, "Tip42", "Tip14"},
    {UpdaterErrorCode::OutdatedServer, "outdatedServer", "Tip23", "Tip20"},
    {UpdaterErrorCode::CantWrite, "cantWrite", "Tip23", "Tip20"},
};
constexpr Look FailureLook{UpdaterErrorCode::DownloadFailed, "Tip19", "Tip23", "Tip20"}; // also of all other states

// Returns a reference to the constant itself and not a copy, since Refresh recognizes the fallback
// by its address.
const Look& LookOf(UpdaterErrorCode state) {
    const Look* look = std::ranges::find(Looks, state, &Look::state);
    return look == std::end(Looks) ? FailureLook : *look;
}

void SetLabel(const Ref<Button>& button, const char* key) {
    Panels::Part<UiText>(button->Object(), "Text")->SetText(TipLoad::Get(key));
}

// Tells installations apart in reports, and says nothing about the device.
std::string InstallationId() {
    const std::string key = "updater_installation_id";
    // Made at the first report and kept in the settings, so that later reports carry the same one.
    if (!Settings::Has(key)) Settings::SetText(key, Engine::Random::Guid(/*dashes=*/false));
    return Settings::GetText(key);
}

// Called for a state that has no row of its own in the table. All of them are logged, but only
// DownloadFailed is sent as an event too.
void ReportFailure(UpdaterErrorCode state) {
    if (state == UpdaterErrorCode::DownloadFailed)
        Game::App::AppFlysEventKR("gameevent_44", InstallationId() + "_" + Device::Facts().model);
    Logger::Error("invalid update state: {0}", state);
}

void OnOK() {
    if (UpdaterTip::InPackUI()) Game::App::AppFlysEventKR("gameevent_33", "gameevent_33");
    UpdaterTip::Hide(/*excuteEndCall=*/true);
}

void OnCancel() {
    Log::Info("updater tip quit.");
    if (UpdaterTip::InPackUI()) Game::App::AppFlysEventKR("gameevent_34", "gameevent_34");
    Utils::QuitGame();
}
} // namespace

void UpdaterTip::Created() {
    // Ask tests Ins right after it has copied the prefab, so it must be set here and not later.
    Ins = this;
    title->SetText(TipLoad::Get("Tip24"));
    defaultErrorAnchor = error->Alignment();
    btnOK->OnClick().Add(&OnOK);
    btnCancel->OnClick().Add(&OnCancel);
}

// Freeing the questions lets the routines in WaitShow end when the scene takes the dialog with it.
// The actions aren't run.
void UpdaterTip::Destroyed() { questions.clear(); }

std::weak_ptr<UpdaterTip::Question> UpdaterTip::Ask(UpdaterErrorCode state, Action pEnd) {
    // It is built into the app, since it is needed while the bundles are being replaced.
    if (const auto prefab = Ins ? nullptr : Engine::Resources::Load<Engine::SceneObject>("Prefabs/UI/UI_UpdateTip"))
        Engine::Scene::Copy(prefab);
    if (!Ins) return {};

    const auto question = std::make_shared<Question>(Question{state, std::move(pEnd)});
    Ins->questions.push_back(question);
    // A later question only joins the queue. Refreshing for it would draw the open one again and,
    // for a failure, report it twice.
    if (Ins->questions.size() == 1) Ins->Refresh();
    return question;
}

void UpdaterTip::Show(UpdaterErrorCode state, Action pEnd) { Ask(state, std::move(pEnd)); }

Routine UpdaterTip::WaitShow(UpdaterErrorCode state, Action pEnd) {
    const std::weak_ptr<Question> question = Ask(state, std::move(pEnd));
    if (question.expired()) co_await NextFrame(); // or a caller that asks until it succeeds would never yield
    while (!question.expired()) co_await NextFrame();
}

bool UpdaterTip::IsShow() { return Ins && !Ins->questions.empty(); }

void UpdaterTip::Hide(bool excuteEndCall) {
    if (!IsShow()) return;

    // Copied, since pop_front destroys the question. It runs last, when the queue and the dialog
    // are in order again, because it may ask the next question itself.
    const Action pEnd = Ins->questions.front()->pEnd;
    Ins->questions.pop_front();
    Ins->Refresh();
    if (excuteEndCall) pEnd();
}

void UpdaterTip::Withdraw(UpdaterErrorCode state) {
    if (!IsShow()) return;

    // Read before the erasing, after which State would name the next question. Withdrawing one
    // that only waits leaves the open dialog alone.
    const bool isOpen = Ins->State() == state;
    std::erase_if(Ins->questions, [&](const auto& question) { return question->state == state; });
    if (isOpen) Ins->Refresh();
}

void UpdaterTip::ToastDownloadFailed() { MessageBox::Simple(TipLoad::Get(FailureLook.message)); }

void UpdaterTip::TellDamage() {
    if (!EntryMgr::Ins || EntryMgr::curType() == ENodeType::UpdateEnd) {
        MessageBox::Simple(TipLoad::Get(LookOf(UpdaterErrorCode::UnpackError).message));
        return;
    }
    if (IsShow() && Ins->State() == UpdaterErrorCode::UnpackError) return;

    Show(UpdaterErrorCode::UnpackError, &Utils::QuitGame);
    // Show creates nothing if the prefab can't be loaded, so Ins may still be null here.
    if (Ins) Scene::Survive(Ins->Object()); // the login's map may be loading
}

std::string UpdaterTip::FormatFileSize(std::int64_t filesize) { return Entry::FormatFileSize(filesize); }

bool UpdaterTip::InPackUI() { return EntryMgr::Ins && Updater::packVoice().CanShow; }

void UpdaterTip::Refresh() {
    Object()->SetActive(!questions.empty());
    if (questions.empty()) return;

    const Look& look = LookOf(State());
    const bool isFailure = &look == &FailureLook;
    const bool isKorean = PackageInfo::Instance && PackageInfo::Instance->langType == LangType::ko_KR;
    if (isFailure) ReportFailure(State());
    error->SetText(TipLoad::Get(look.message));
    error->SetAlignment(isFailure && isKorean ? Alignment::Left : defaultErrorAnchor);

    SetLabel(btnOK, look.ok);
    if (look.cancel) SetLabel(btnCancel, look.cancel);
    Panels::Show(btnCancel, look.cancel && !BaseNode::IsCheckUpdateOnEntryScene);

    // Hidden first, because only a question with a size line gets as far as UpdateToggleVoice, and
    // the switch may still be visible from the one before.
    Panels::Show(toggleVoice, false);
    Panels::Show(internetReachable, look.size != nullptr);
    if (!look.size) return;

    const Progress& progress = Updater::downloadProgress();
    ShowSize(look.size, progress.NeedDownload - progress.AlreadyDownload);
    UpdateToggleVoice(look.size);
}

void UpdaterTip::ShowSize(const std::string& tip, std::int64_t bytes) const {
    internetReachable->SetText(Text::Format(TipLoad::Get(tip), FormatFileSize(bytes)));
}

void UpdaterTip::UpdateToggleVoice(const std::string& tip) {
    const PackVoice& voice = Updater::packVoice();
    const bool isOffered = voice.CanShow && voice.Size > 0;
    Log::Info(Text::Format("voice pack offered: {0}", isOffered));
    Panels::Show(toggleVoice, isOffered);
    txtVoice->SetText(TipLoad::Get("Tip26"));

    // The old handler goes before the switch is set, or setting it would count as the player's
    // choice. Handlers would also pile up with each refresh.
    toggleVoice->onValueChanged.Clear();
    toggleVoice->SetIsOn(voice.NeedUpdate());
    toggleVoice->onValueChanged.Add(this, [this, tip](bool isOn) { OnVoiceChanged(tip, isOn); });
}

void UpdaterTip::OnVoiceChanged(const std::string& tip, bool isWanted) const {
    PackVoice& voice = Updater::packVoice();
    const bool wasWanted = voice.NeedUpdate();
    voice.SetNeedUpdate(isWanted);
    // The same choice made again mustn't move the total twice. With 5 MiB needed and a voice pack
    // of 1 MiB, switching it off leaves 4, and switching it on gives 5 again.
    if (isWanted == wasWanted) return;

    Progress& progress = Updater::downloadProgress();
    progress.NeedDownload += isWanted ? voice.Size.load() : -voice.Size;
    ShowSize(tip, progress.NeedDownload);
}
} // namespace Game::Update
