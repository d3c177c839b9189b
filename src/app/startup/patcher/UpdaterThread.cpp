// The threaded updater's side on the main thread.
#include "app/startup/patcher/UpdaterThread.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/patcher/MyWebClient.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterStates.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/PatchRequest.h"
#include "app/startup/versions/PatchSteps.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "core/LogAlways.h"
#include "engine/device/Device.h"
#include "engine/io/File.h"
#include "engine/time/Time.h"
#include "game/package/Dir.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using namespace Engine;

// Defined here, like the destructor, because the header only declares FsmMgr and MyWebClient, and
// the unique_ptr members need the complete types.
UpdaterThread::UpdaterThread() = default;

UpdaterThread::~UpdaterThread() = default;

std::shared_ptr<UpdaterThread> UpdaterThread::Get() { return EntryMgr::Ins ? EntryMgr::Ins->updateThread : nullptr; }

// The machine is built once and kept for later runs. Destroy doesn't drop it either, so IsValid
// stays true from the first run on.
void UpdaterThread::Init() {
    if (fsm) return;

    fsm = std::make_unique<FsmMgr>();
    AddUpdaterStates(*fsm, *this);
}

void UpdaterThread::Begin(std::int64_t totalBytes, Completion pEnd) {
    if (thread) return;

    const EntryMgr& entry = *EntryMgr::Ins;
    // Thrown before anything is changed, so a failed start leaves the updater as it was.
    if (!entry.localVersion()) throw Error("the threaded updater needs the local manifest");

    Init();
    // Cleared up front, so that a run that stops midway doesn't leave an earlier good result
    // standing.
    UpdaterDB::SetCheckCRCOK(false);
    beginNetwork = Device::Facts().network;
    pUpdateEnd = std::move(pEnd);
    storage = Dir::Storage();
    localVersion = entry.localVersion();
    flow = {entry.downloadProgress, entry.packVoice, entry.GetNoRestartVersion(), BaseNode::IsCheckUpdateOnEntryScene};
    randomUrlTime = DrawUrlNumber();

    // These may still be set from an earlier run, and a leftover isThreadEnd would make OnUpdate
    // finish the new run at once.
    for (std::atomic<bool>* flag : {&needShowWaitTip, &bWaitQuitWhenUpdateCompleted, &needUpdateGrey, &needSaveVersion,
                                    &isThreadEnd, &isWaitChoice})
        *flag = false;
    needDownloadBytes = totalBytes;
    currentDownloadBytes = 0;
    progress = 0;
    checkCRCTimes = 0;
    isChecked = false;
    signedList.clear();
    unpackMP4.Clear();
    moviesToUnpack = 0;

    // Must come last: the worker reads the fields set above without a lock, and starting it is
    // what makes them visible to it.
    thread = Worker("updater", [this] { ThreadMain(); });
    thread.SetPriority(Worker::Priority::Highest);
}

void UpdaterThread::Destroy() {
    if (thread) LogAlways("Destroy thread");
    // Waits for the worker to end. Only then may the web client, the buffer and the manifests it
    // uses be dropped.
    thread = {};
    finishing.Stop();

    webClient.reset();
    buff = Bytes();
    localVersion.reset();
    remoteVersion.reset();
}

// Adds the file in transfer to the finished ones and caps the sum: with 100 needed, 90 finished
// and 20 in transfer it returns 100.
std::int64_t UpdaterThread::CurrentDownloadBytes() const {
    return std::min<std::int64_t>(needDownloadBytes, currentDownloadBytes + tempDownloadBytes);
}

void UpdaterThread::RequestUpdateThreadPriority(bool isLowest) {
    if (thread) thread.SetPriority(isLowest ? Worker::Priority::Lowest : Worker::Priority::Highest);
}

void UpdaterThread::OnUpdate() {
    // Reads and clears the flag in one step, so a request that the worker makes right after it is
    // kept for the next frame.
    if (needShowWaitTip.exchange(false))
        EntryMgr::Ins->Start(AskAndClear(shared_from_this(), failure, &UpdaterThread::isWaitChoice));
    HandleQuitGameUpdateCompleted();
    if (thread && isThreadEnd) {
        // Joins the ended worker, which hands its data back to the main thread. The empty handle
        // also keeps this branch from running again.
        thread = {};
        finishing = EntryMgr::Ins->Start(EntryMgr::Guarded(BeginUnpackWWiseBundle(shared_from_this())));
    }

    if (eUnpackWwiseState == ThreadUnpackWwiseState::Request) {
        // Changed before the routine starts, so that the next frame doesn't start a second one.
        eUnpackWwiseState = ThreadUnpackWwiseState::Doing;
        const auto end = [self = shared_from_this()] { self->eUnpackWwiseState = ThreadUnpackWwiseState::End; };
        EntryMgr::Ins->Start(Updater::EnumPersistenceWwiseByBundle(std::nullopt, /*changedState=*/false,
                                                                   /*canShowProgress=*/false, end));
    }
    if (needUpdateGrey.exchange(false)) Entry::UpdateBtnGrey(/*forceGrey=*/false);
    UnpackNextMovie();

    IUpdaterBase::OnUpdate();
    SendNRVEvent();
    if (needSaveVersion && !Entry::IsMoviePlaying()) SaveLocalVersion();
    if (thread) CheckCarrierDataNetwork();
}

void UpdaterThread::HandleQuitGameUpdateCompleted() {
    if (!GetQuitGameUpdateCompleted()) return;

    // Cleared before the tip is shown, or each later frame would show it again.
    RequestQuitGameUpdateCompleted(false);
    UpdaterTip::Show(UpdaterErrorCode::RestartUpdateCompleted, &Utils::QuitGame);
}

// Holds `self` by value, so that the updater outlives the wait for the answer. For a new package
// it returns without clearing the flag, and the worker goes on waiting.
Routine UpdaterThread::AskAndClear(std::shared_ptr<UpdaterThread> self, UpdaterErrorCode question,
                                   std::atomic<bool> UpdaterThread::*isWaiting) {
    if (question == UpdaterErrorCode::GotoDownloadApk) {
        co_await BaseNode::EndForNewPackage();
        co_return;
    }
    co_await UpdaterTip::WaitShow(question);
    (*self).*isWaiting = false;
}

// Handles at most one movie per call, which spreads the work over several frames.
void UpdaterThread::UnpackNextMovie() {
    const std::optional<std::string> name = unpackMP4.Pop();
    if (!name) return;

    // Without its bundle, the check of all bundles finds that the movie has to come again.
    if (File::Exists(storage + *name) && !Updater::UnpackMP4FromBundle(*name)) Utils::DeleteFile(storage + *name);
    // Lowered only after the movie is unpacked or its bundle deleted. Lowering it at the Pop would
    // let the manifest be saved too early.
    --moviesToUnpack;
}

void UpdaterThread::SendNRVEvent() {
    while (const auto event = queueNRV.Pop())
        Login::OnEvent(event->eventid, event->eventdesc, event->eventval, event->eventbody);
}

void UpdaterThread::SaveLocalVersion() {
    if (!localVersion) return;

    // A movie's bundle is never saved as present before the movie is out of it.
    const std::lock_guard guard(*localVersion);
    // Leaves needSaveVersion set, so that OnUpdate tries again in a later frame.
    if (moviesToUnpack > 0) return;

    localVersion->SaveToStorage();
    needSaveVersion = false;
}

void UpdaterThread::CheckCarrierDataNetwork() {
    constexpr float WifiCheckSeconds = 0.5f;
    constexpr float CarrierCheckSeconds = 2;
    // A run that began without a network isn't watched at all.
    if (beginNetwork == NetworkKind::None) return;

    const bool wasOnWifi = beginNetwork == NetworkKind::Local;
    if (Time::Now() - checkNetworkTime <= (wasOnWifi ? WifiCheckSeconds : CarrierCheckSeconds)) return;
    checkNetworkTime = Time::Now();

    const NetworkKind network = Device::Facts().network;
    if (network == NetworkKind::Local) {
        beginNetwork = network;
        // The waiting flag isn't cleared here. AskAndClear does that once its wait for the tip has
        // ended.
        if (isWaitChoiceNetwork) UpdaterTip::Withdraw(UpdaterErrorCode::NetworkNotStable);
    } else if (network == NetworkKind::Carrier && wasOnWifi) {
        // Remembers mobile data as the current network, so one loss of Wi-Fi asks only once. A gap
        // without any network changes nothing here, so going from Wi-Fi over no network to mobile
        // data still asks.
        beginNetwork = network;
        isWaitChoiceNetwork = true;
        Logger::Warn("network change to ReachableViaCarrierDataNetwork");
        EntryMgr::Ins->Start(
            AskAndClear(shared_from_this(), UpdaterErrorCode::NetworkNotStable, &UpdaterThread::isWaitChoiceNetwork));
    }
}

// Finishes the run after the worker has been joined, so it may free the buffer and read the
// results without a lock. The completion is called last, once the banks are unpacked and the
// result of the check is passed on. Destroy can stop this routine earlier, and then the completion
// isn't called.
Routine UpdaterThread::BeginUnpackWWiseBundle(std::shared_ptr<UpdaterThread> self) {
    EntryMgr::Ins->remoteVersion = self->remoteVersion;
    self->buff = Bytes();
    EntryMgr::DestroyDownloadCache();
    co_await NextFrame();

    Entry::DisableIntro();
    Entry::SetProgressShow(false);
    co_await NextFrame();

    co_await Updater::EnumPersistenceWwiseByBundle(std::nullopt, /*changedState=*/true, /*canShowProgress=*/true);
    co_await NextFrame();

    EntryMgr::DestroyDownloadCache();
    PatchSteps::EndUpdate(self->isChecked);
    self->pUpdateEnd(self->remoteVersion);
}
} // namespace Game::Update
