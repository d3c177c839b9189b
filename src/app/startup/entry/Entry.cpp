// The entry screen's two looks, and the progress of a patch.
#include "app/startup/entry/Entry.h"
#include "app/startup/entry/NoticeNode.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/UpdateNode.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/patcher/UpdaterThread.h"
#include "app/startup/voice/AvaliableUpdate.h"
#include "engine/bundle/Resources.h"
#include "engine/bundle/TextAsset.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/config/settings/Localization.h"
#include "game/package/PackageInfo.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

REGISTER(Game::Update::Entry)

namespace Game::Update {
using namespace Engine;
using Status = Updater::Status;

namespace {
constexpr std::int64_t Kilobyte = 1024;
constexpr std::int64_t Megabyte = 1024 * Kilobyte;
// At or below this total, ShowDownload leaves the status line blank and fills the bar at once.
constexpr std::int64_t MaxUnshownDownloadBytes = 10 * Kilobyte;
constexpr float SpeedSeconds = 1;
constexpr int NeverSleep = -1;
constexpr int SpecialOptionalGroup = 5; // has a question of its own

constexpr Vec2 PictureSize{1280, 960};
constexpr float MinWideScreenRatio = 2.17f;
constexpr float WideScreenDrop = 20; // canvas units

// Statuses whose tip takes no numbers. Unpacking and the two download states are missing here
// because ShowStatus fills in their figures itself.
constexpr std::pair<Status, std::string_view> PlainStatusTips[] = {
    {Status::Checking, "Tip2"},      {Status::CheckBundleCRC, "Tip2"}, {Status::Calculating, "Tip3"},
    {Status::SoundLoading, "Tip27"}, {Status::Error, "Tip6"},          {Status::Done, "Tip5"}};

// Returns the threaded updater while it runs, else null.
std::shared_ptr<UpdaterThread> RunningThread() {
    // The result shares ownership, so the updater object stays alive while the caller reads its
    // counters. Validity is tested anew on every call, so two calls in one step may pick different
    // updaters.
    const auto thread = UpdaterThread::Get();
    return thread && thread->IsValid() ? thread : nullptr;
}
} // namespace

void Entry::Created() {
    Utils::ModifyBackground(Object());
    Ins = this;

    matImageGrey = Resources::Load<Material>("Materials/UiImageGreyRes");
    objIntro = Object()->Child("Intro");
    SetIntroActive(false);
    isFirstStartup = NoticeNode::IsFirstStartup();
    rectSliderProgress = Object()->Child("PnlBG/SldProgress");

    Panels::Show(imgLoge, false);
    // A tap chooses the picture again and also restarts the wait for the next automatic choice.
    imgLoge->Object()->GetOrAdd<Button>()->OnClick().Add(this, &Entry::ChangeImgLogo);
    FitPicture(imgLoge->Rect());
    // The old timeout is kept in the same step that turns sleeping off, and Destroyed puts it
    // back.
    sleepTime = std::exchange(Device::Facts().screenSleep, NeverSleep);

    // Both node types get the patch look, but PhysicsStep refreshes the bar and the status line
    // for Update alone.
    const ENodeType node = EntryMgr::curType();
    Begin(/*isUpdate=*/node == ENodeType::Update || node == ENodeType::UnpackTempFile);
}

void Entry::Destroyed() {
    // Another Entry may have taken over Ins by now, and its reference must survive this one's end.
    if (Ins.Get() == this) Ins = nullptr;
    // The flag is static and outlives the screen. Left true, it would tell other threads that a
    // film still plays.
    isMoviePlaying = false;
    Device::Facts().screenSleep = sleepTime;
    Updater::DestroyData();
    UpdateNode::DestroyTempData();
}

void Entry::Frame() {
    const bool canConfirm = objPnl1 && objPnl1->IsActive() && objPnl2;
    if (canConfirm && Input::KeyDown(static_cast<int>(Key::Escape))) ShowPermissionConfirm();
}

// The height follows from the width alone: 1920 wide gives 1920 / 1280 * 960 = 1440, so the
// picture may be taller than the screen. At 2400 x 1080 the ratio is 2.22, and the picture also
// moves by WideScreenDrop. That move starts from the current position, so a second call on the
// same picture would move it again.
void Entry::FitPicture(UiRect& picture) {
    const Vec2 screen = Utils::GetScreenSize();
    picture.SetSize({screen.x, screen.x / PictureSize.x * PictureSize.y});
    if (screen.x / screen.y >= MinWideScreenRatio)
        picture.SetAnchoredPosition(picture.AnchoredPosition() - Vec2{0, WideScreenDrop});
}

bool Entry::IsBarBare() {
    const LangType language = Localization::GetLang();
    return language == LangType::ko_KR || language == LangType::en_US;
}

void Entry::Begin(bool isUpdate) {
    Panels::Show(Bg, !isUpdate);
    Panels::Show(imgLoge, isUpdate);
    Panels::Show(progress, isUpdate);
    Panels::Show(status, isUpdate);
    Panels::Show(progressBg, isUpdate && !IsBarBare());
    if (!isUpdate) {
        Start(ShowNotice());
        return;
    }

    // This must be known before ChangeImgLogo runs, which returns at once without it.
    // nextChangeTime then stays at -1 and no later change is due.
    hasImgs = static_cast<bool>(Resources::Load<TextAsset>("loadingImg"));
    progress->SetValue(0);
    ChangeImgLogo();
}

void Entry::ChangeImgLogo() {
    if (!hasImgs) return;
    // The picture is looked up on every change, so one that arrives during the patch replaces the
    // built-in background at a later turn.
    const Ref<Texture> intro = UpdaterIntroduce::LoadTextureByIndex(0);
    imgLoge->SetTexture(intro ? intro : Resources::Load<Texture>("Texture/EntryBg"));
    nextChangeTime = Time::Now() + changeTime;
}

void Entry::SetBg(const std::string& path) {
    if (Ins) Ins->Bg->SetTexture(Resources::Load<Texture>(path));
}

void Entry::SetProgressShow(bool show) {
    if (!Ins) return;
    Panels::Show(Ins->progressBg, show);
    Panels::Show(Ins->progress, show);
}

// The progress

std::int64_t Entry::CurrentDownloadSize() {
    const auto thread = RunningThread();
    return thread ? thread->CurrentDownloadBytes() : Updater::downloadProgress().CurrentDownloadSize();
}

std::int64_t Entry::NeedDownloadSize() {
    const auto thread = RunningThread();
    return thread ? thread->needDownloadBytes.load() : Updater::downloadProgress().NeedDownload.load();
}

float Entry::Progress() {
    const auto thread = RunningThread();
    return thread ? thread->progress.load() : Updater::progress.load();
}

// Writes to the same updater that Progress reads from, so a value set in ShowStatus is the one
// PhysicsStep shows right after.
void Entry::SetProgress(float value) {
    if (const auto thread = RunningThread())
        thread->progress = value;
    else
        Updater::progress = value;
}

void Entry::PhysicsStep() {
    if (EntryMgr::curType() != ENodeType::Update) return;
    // This comes first because it may set a new progress, which is then capped at 1 and shown in
    // the same step.
    ShowStatus();

    if (Progress() > 1) SetProgress(1);
    // Read once, so that the bars and the percentage agree even if the updater moves on in
    // between.
    const float share = Progress();
    progress->SetValue(share);
    if (txtUpdateProgress) txtUpdateProgress->SetText(Text::Format("{0:F2}%", share * 100));
    if (sliderProgress) sliderProgress->SetValue(share);

    if (nextChangeTime > 0 && Time::Now() > nextChangeTime) ChangeImgLogo();
}

void Entry::ShowStatus() {
    const Status now = Updater::status;
    if (now == Status::DownloadPack || now == Status::Downloading) {
        ShowDownload();
        return;
    }

    // Forgets the last measurement, so that the next download starts a new one instead of
    // averaging over the time in between.
    speedTime = 0;
    if (speed) speed->SetText("");
    if (now == Status::Unpacking) {
        status->SetText(Text::Format(TipLoad::Get("Tip1"), Updater::curBundles, Updater::totalBundles));
        SetProgress(Panels::Share(static_cast<float>(Updater::curBundles), static_cast<float>(Updater::totalBundles)));
    }
    // A status that is not in the table leaves the line as it was.
    for (const auto& [state, tip] : PlainStatusTips)
        if (state == now) status->SetText(TipLoad::Get(tip));
}

void Entry::ShowDownload() {
    const std::int64_t done = CurrentDownloadSize();
    const std::int64_t all = NeedDownloadSize();
    // This also catches a total of 0, which would be the divisor below.
    if (all <= MaxUnshownDownloadBytes) {
        status->SetText("");
        SetProgress(1);
        return;
    }

    status->SetText(Text::Format(TipLoad::Get("Tip4"), FormatFileSize(done), FormatFileSize(all)));
    // The casts keep the fraction: 3 MB of 12 MB gives 0.25, where whole numbers would give 0
    // until the end.
    SetProgress(static_cast<float>(done) / static_cast<float>(all));
    ShowSpeed(done);
}

// The first call after a reset only records the time and the bytes. Later calls wait until
// SpeedSeconds have passed, then show the average since the last record: 3 MB at 10 s and 5 MB at
// 11 s give "2.00MB/s".
void Entry::ShowSpeed(std::int64_t doneBytes) {
    const float seconds = Time::Real() - speedTime;
    if (!speed || (speedTime > 0 && seconds < SpeedSeconds)) return;

    if (speedTime > 0) {
        const float bytesPerSecond = static_cast<float>(doneBytes - speedBytes) / seconds;
        speed->SetText(FormatFileSize(static_cast<std::int64_t>(bytesPerSecond)) + "/s");
    }
    speedTime = Time::Real();
    speedBytes = doneBytes;
}

// Sizes below 11 bytes, 0 included, read "0.01KB", since the smallest of them would round to
// "0.00KB". The limit for MB is exclusive: 1048576 bytes still read "1024.00KB", while 1572864
// read "1.50MB".
std::string Entry::FormatFileSize(std::int64_t filesize) {
    constexpr std::int64_t MinShownBytes = 11;
    if (filesize > Megabyte) return Text::Format("{0:F2}MB", static_cast<float>(filesize) / Megabyte);
    if (filesize < MinShownBytes) return "0.01KB";
    return Text::Format("{0:F2}KB", static_cast<float>(filesize) / Kilobyte);
}

std::string Entry::GetAvaliableUpdateDescription() {
    AvaliableUpdate& offer = Updater::avaliableUpdate;
    // Both tips take the size as their one argument; only the wording depends on the group on
    // offer.
    const std::string tip = TipLoad::Get(offer.CurrentFlag == SpecialOptionalGroup ? "Tip21" : "Tip22");
    return Text::Format(tip, FormatFileSize(offer.GetCurrentFlagSize()));
}
} // namespace Game::Update
