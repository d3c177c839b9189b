// The voice downloader's download list, its requests, and the unpacking of what they bring.
#include "app/startup/patcher/MyWebClient.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/PatchRequest.h"
#include "app/startup/voice/BatchUpdate.h"
#include "app/startup/voice/BundleWwise.h"
#include "core/Logger.h"
#include "core/events/EventName.h"
#include "core/events/GameEvent.h"
#include "engine/device/Device.h"
#include "engine/net/Http.h"
#include "engine/time/Time.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/config/settings/Localization.h"
#include "game/package/Dir.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;

constexpr int OriginTimeoutSeconds = 10;
constexpr float FirstRetrySeconds = 0.25f; // doubled with each further failure in a row
constexpr float MaxRetrySeconds = 30;
// CallDownloadFail compares before it counts, so the sixth failure in a row shows the message and
// the seventh is silent again.
constexpr int MaxSilentFailures = 5; // in a row; the player is told of the next

static void Announce(eEventName event) {
    Log::Guard("a listener of the voice download", [&] { GlobalEvent::dispatch(event); });
}

// The list

std::vector<std::shared_ptr<BatchUpdate::Info>> BatchUpdate::ListedBatches() const {
    std::vector<std::shared_ptr<Info>> batches;
    // An id without a pack in the config is skipped, so it neither adds to the sizes nor holds up
    // IsAllReceived.
    for (const int id : DownloadingIds)
        if (auto batch = config.dicInfo.Get(id)) batches.push_back(std::move(batch));
    return batches;
}

void BatchUpdate::AddToDownloadlist(int batchId) {
    const auto batch = config.dicInfo.Get(batchId);
    if (!batch) {
        Logger::Error("dont find wwise batch {0}", batchId);
        return;
    }

    for (auto& [file, request] : batch->dicWaitPath) {
        request = dicDownloadRequest.Get(file); // another pack's, which counts for this one too
        if (!request) Enqueue(file);
    }
    // A pack with nothing missing still joins the list, but isn't marked as downloading.
    batch->isDownloading = !batch->IsCompleted();
    // Ends the waiting time after earlier failures, so that EnumDownload may start requests at
    // once.
    failuresInARow = 0;
    // SetPauseDownload comes here with ids that are listed already, and these must not be listed
    // twice.
    if (std::ranges::count(DownloadingIds, batchId) == 0) DownloadingIds.push_back(batchId);
    SaveDownloadingIds(DownloadingIds);
    ExcuteDownload();
}

void BatchUpdate::RemoveFromDownloadlist(int batchId) {
    const auto batch = config.dicInfo.Get(batchId);
    if (!batch) {
        Logger::Error("dont find wwise batch {0}", batchId);
        return;
    }

    batch->isDownloading = false;
    // Only queued files are dropped. Requests that already run go on, and FinishRequest still
    // stores what they bring.
    std::erase_if(waitPaths, [&](const std::string& file) { return GetDownloadingCompletedBroadcastCount(file) == 0; });
    std::erase(DownloadingIds, batchId);
    SaveDownloadingIds(DownloadingIds);
}

void BatchUpdate::CancelDownload() {
    // Walks a copy, because each removal erases from DownloadingIds.
    for (const int id : std::vector(DownloadingIds)) RemoveFromDownloadlist(id);
    // Clears the ids that RemoveFromDownloadlist leaves behind when it finds no pack for them.
    DownloadingIds.clear();
    SaveDownloadingIds(DownloadingIds);
}

void BatchUpdate::SetPauseDownload(bool isPause) {
    if (isPause) {
        // The routine stops first, so that it starts nothing while the requests are dropped.
        // DownloadingIds stays as it is, since resuming reads from it which packs to add again.
        StopEnumDownload();
        for (const auto& [id, batch] : config.dicInfo) batch->isDownloading = false;
        DropRequests();
        // Comes after DropRequests, which may put files back into the queue.
        waitPaths.clear();
        return;
    }

    for (const int id : std::vector(DownloadingIds)) {
        const auto batch = config.dicInfo.Get(id);
        if (!batch)
            Logger::Error("config error");
        else if (!batch->IsCompleted())
            AddToDownloadlist(id);
    }
}

bool BatchUpdate::IsPause(int id) const {
    const auto batch = config.dicInfo.Get(id);
    // Paused means listed but not downloading; a pack that isn't listed is not paused.
    return batch && !batch->isDownloading && std::ranges::count(DownloadingIds, id) > 0;
}

bool BatchUpdate::IsDownloading() const { return std::ranges::any_of(ListedBatches(), &Info::isDownloading); }

// An empty list counts as received, since all_of is true for it.
bool BatchUpdate::IsAllReceived() const { return std::ranges::all_of(ListedBatches(), &Info::IsCompleted); }

std::int64_t BatchUpdate::GetDownloadingTotalSize() const {
    std::int64_t bytes = 0;
    for (const auto& batch : ListedBatches()) bytes += batch->totalBytes;
    return bytes;
}

std::int64_t BatchUpdate::GetDownloadCompletedSize() const {
    std::int64_t bytes = 0;
    // A running request that two packs share is counted in both.
    for (const auto& batch : ListedBatches()) bytes += batch->DownloadedBytes();
    return bytes;
}

// The files

void BatchUpdate::Enqueue(const std::string& file) {
    if (file.ends_with(BundleWwise::BundleSuffix) && std::ranges::count(waitPaths, file) == 0)
        waitPaths.push_back(file);
}

void BatchUpdate::GenerateWaitPaths() {
    // Starts afresh from the packs marked as downloading. The old requests are only forgotten
    // here, not released as in DropRequests.
    waitPaths.clear();
    dicDownloadRequest.clear();
    successPaths.clear();
    failedPaths.clear();
    for (const auto& [id, batch] : config.dicInfo)
        if (batch->isDownloading)
            for (const auto& [file, request] : batch->dicWaitPath) Enqueue(file);
}

void BatchUpdate::ExcuteDownload() {
    // Running requests count as work too, since only EnumDownload collects their replies.
    const bool hasWork = !waitPaths.empty() || !dicDownloadRequest.empty();
    // One routine serves the whole queue. If it runs already, it sees newly queued files on its
    // next pass.
    if (!hasWork || !IsActive() || coroutDownload.IsRunning()) return;

    PararmDownload param{.prefixUpdatePath = GetUpdateDir()};
    if (DownloadFunction == "EnumOriginDownload") {
        // With a limit of 0 no request would ever start, and the loop in EnumDownload would wait
        // forever on a queue that never shrinks.
        param.maxRequests = std::max(concurrentNumber, 1);
        param.timeoutSeconds = OriginTimeoutSeconds;
    }
    coroutDownload = Start(EnumDownload(std::move(param)));
}

void BatchUpdate::StopEnumDownload() { coroutDownload.Stop(); }

Routine BatchUpdate::EnumDownload(PararmDownload param) {
    // Shared with the callback, so that the flag outlives this routine if the routine is stopped
    // before the answer.
    const auto goesOn = std::make_shared<bool>(true);
    if (param.ischeckNet) co_await EnumCheckNetwork([goesOn](bool answer) { *goesOn = answer; });

    while (*goesOn && (!waitPaths.empty() || !dicDownloadRequest.empty())) {
        // After a failure no new request starts before retryTime, but those that run are still
        // collected below in each frame.
        const bool isPausing = failuresInARow > 0 && Time::Real() < retryTime;
        while (!isPausing && !waitPaths.empty() && std::ssize(dicDownloadRequest) < param.maxRequests)
            StartNextRequest(param);
        co_await NextFrame();

        // Over a copy, since a listener may change the list.
        for (const auto& [file, request] : OrderedMap(dicDownloadRequest))
            if (dicDownloadRequest.Get(file) == request && request->Done()) FinishRequest(file, *request);
    }
}

void BatchUpdate::StartNextRequest(const PararmDownload& param) {
    // Taken from the back, so the file queued last goes first. A failed file that was queued again
    // is therefore the next to be tried, unless others were added after it.
    const std::string file = std::move(waitPaths.back());
    waitPaths.pop_back();

    const RequestPtr request =
        Utils::HandlerVantroWebRequest(param.prefixUpdatePath + Update::NameInUrl(file), nullptr);
    request->SetTimeout(param.timeoutSeconds);
    request->SetIdleTimeout(Update::MyWebClient::timeout);
    // The request is entered and handed to the packs before it is sent, so that DownloadedBytes
    // can count it from its first byte.
    dicDownloadRequest[file] = request;
    CallDownloadStart(file, request);
    request->Send();
}

// Returns why the reply can't be stored, or nothing once it is.
static std::string StoreReply(const std::string& file, const HttpRequest& request) try {
    if (!request.ErrorText().empty()) return request.ErrorText();

    // The check comes before the write, so that a bundle on which it throws never reaches the
    // storage folder. The exception becomes the error text, and the file is treated like a failed
    // request.
    BundleTrust::Check(file, request.Body(), Dir::storage());
    BundleWwise::Write(Path::Below(Dir::storage(), file), request.Body(), /*checkDir=*/true);
    return {};
} catch (const std::exception& error) {

    return error.what();
}

void BatchUpdate::FinishRequest(const std::string& file, const HttpRequest& request) {
    // Must go first: a failure may pause the download, and DropRequests would release this request
    // and handle its file a second time if it were still in the map.
    dicDownloadRequest.erase(file);
    const std::string error = StoreReply(file, request);
    if (error.empty()) {
        CallDownloadSuccess(file, std::ssize(request.Body()));
        return;
    }

    Logger::Error("wwise download error: {0}---{1}", file, error);
    HttpRequest::ForgetCookies(request.Address());
    CallDownloadFail(file);
}

void BatchUpdate::DropRequests() {
    // The packs let go of the requests before these are released, so that DownloadedBytes no
    // longer asks them.
    for (const auto& [id, batch] : config.dicInfo) batch->SetWaitNull();
    // The exchange empties the member at once, while the loop keeps the old map alive until its
    // end.
    for (const auto& [file, request] : std::exchange(dicDownloadRequest, {})) {
        HttpRequest::ForgetCookies(request->Address());
        request->Release();
        RetryWhenDownloadFail(file);
    }
}

void BatchUpdate::CallDownloadStart(const std::string& file, const RequestPtr& request) {
    Logger::Warn("CallDownloadStart{0}", file);
    avaliabeUpdate.Get().AddCompletedPath(file);
    for (const auto& batch : BatchesOf(file)) batch->CallStart(file, request);
}

void BatchUpdate::CallDownloadSuccess(const std::string& file, std::int64_t bytes) {
    Logger::Warn("CallDownloadSuccess{0} bytes count:{1}", file, bytes);
    // One success ends the row of failures, so the next failure waits the shortest time again.
    failuresInARow = 0;
    successPaths.push_back(file);
    // The packs must strike the file off before IsAllReceived is asked, or the last file would
    // never complete the list.
    for (const auto& batch : BatchesOf(file)) batch->CallSuccess(file, bytes);

    // Kept as a value, because the list may have changed by the time the save ends.
    const bool isAllReceived = IsAllReceived();
    const auto onSaved = [this, isAllReceived](bool isSaved) {
        if (isSaved && isAllReceived) remoteVersion.reset();
    };
    // Files can finish faster than the versions are saved. The newer save replaces the older, so
    // that one runs at a time.
    coroutToLocalVersion.Stop();
    coroutToLocalVersion = Start(EnumUpdateToLocalVersionControl({this, onSaved}, /*checkUpdateComplete=*/false));
    RequestUnpacking();
    if (!isAllReceived) return;

    // Cleared before the event, so that a listener that adds a new pack doesn't have its saved
    // list wiped afterwards.
    SaveDownloadingIds({});
    Announce(eEventName::OnWwiseUpdate_DownloadAllComplete);
}

void BatchUpdate::CallDownloadFail(const std::string& file) {
    Logger::Warn("CallDownloadFail{0}", file);
    failedPaths.Add(file);
    for (const auto& batch : BatchesOf(file)) batch->CallFailed(file);

    if (failuresInARow == MaxSilentFailures) Update::UpdaterTip::ToastDownloadFailed();
    // Uses the count before this failure: the first waits 0.25 seconds, the fourth 0.25 * 8 = 2,
    // and the eighth would wait 32 but is held to 30.
    retryTime = Time::Real() + std::min(std::ldexp(FirstRetrySeconds, failuresInARow), MaxRetrySeconds);
    ++failuresInARow;

    // After a pause the file is queued again only by SetPauseDownload(false). Otherwise it is
    // queued right away, and EnumDownload holds it back until retryTime.
    if (pauseWhenDownloadFail)
        SetPauseDownload(true);
    else
        RetryWhenDownloadFail(file);
}

void BatchUpdate::RetryWhenDownloadFail(const std::string& file) {
    if (GetDownloadingCompletedBroadcastCount(file) > 0) Enqueue(file);
}

Routine BatchUpdate::EnumCheckNetwork(ResultCall calledIsContinue) {
    const NetworkKind network = Device::Facts().network;
    // Only a carrier network needs the player's consent. A local one passes without a question,
    // and the remaining kinds refuse without one.
    if (network != NetworkKind::Carrier) {
        calledIsContinue(network == NetworkKind::Local);
        co_return;
    }

    // Empty while the dialog is open, then false or true. It is shared with the buttons, which may
    // be pressed after this routine has been stopped.
    const auto answer = std::make_shared<std::optional<bool>>();
    const auto onCancel = [answer] { *answer = false; };
    const auto onSure = [answer] { *answer = true; };
    MessageBox::Dialog(Localization::Get("ui.error"), Localization::Get("ui.Error.11011"),
                       Localization::Get("ui.cancel"), onCancel, Localization::Get("ui.sure"), onSure);
    while (!answer->has_value()) co_await NextFrame();
    calledIsContinue(**answer);
}

// Unpacking

void BatchUpdate::RequestUnpacking() {
    // A request during a run only raises the count; the running routine finds it there when it has
    // finished its pass.
    ++unpackingRequests;
    StartUnpacking();
}

void BatchUpdate::StartUnpacking() {
    if (IsUnpacking() && !coroutUnpack.IsRunning()) coroutUnpack = Start(EnumPersistenceWwiseByBundle());
}

Routine BatchUpdate::EnumPersistenceWwiseByBundle() {
    Logger::Info("EnumPersistenceWwiseByBundle 1");
    co_await NextFrame(); // so that the end of the download is always announced before that of the unpacking
    // One list gathers the failures of all passes, so the player gets at most one message, at the
    // end.
    const auto unwritten = std::make_shared<Names>();
    while (IsUnpacking()) {
        // If bundles are switched off nothing is unpacked, but the requests are still used up and
        // the end is still announced.
        if (BundleWwise::IsUseBundleWwise) {
            Logger::Info("EnumPersistenceWwiseByBundle 2 unpackingRequests:COUNT={0}", unpackingRequests);
            co_await BundleWwise::EnumDownloadAndPersistenceWwiseByBundle(
                {.bundleRoot = BundleWwise::Url(Dir::storage()),
                 .isRemoveUpdateFile = true,
                 .writeFailFiles = unwritten});
        }

        // A count of 1 becomes 0 and ends the loop, while 4 becomes 1 and leads to a single
        // further pass.
        unpackingRequests = unpackingRequests > 1 ? 1 : 0; // one more run serves all that came meanwhile
        // Stays silent while another pass is due or listed files are missing, so unpacking between
        // two downloads isn't taken for the end.
        if (!IsUnpacking() && IsAllReceived()) Announce(eEventName::OnWwiseUpdate_AllComplete);
    }
    if (!unwritten->empty()) MessageBox::Simple(Localization::Get("ui.wwiseparse.fail"));
}
} // namespace Game
