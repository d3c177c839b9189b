/*
 * Registers BatchUpdate for reflection and gives its methods bodies that pass their own name to
 * NOT_BUILT. What follows is the empty value of the result type: null, false, 0, an empty
 * container or no value. Routines end without awaiting anything. The bodies touch no field, so
 * calls don't affect one another: an id given to AddToDownloadlist changes nothing in what the
 * queries return. Callbacks that are handed in are neither kept nor called.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/voice/BatchUpdate.h"

REGISTER(Game::BatchUpdate)

auto Game::BatchUpdate::Get() -> Engine::Ref<Game::BatchUpdate> {
    // The Ref is default-made and so refers to nothing; a caller has to test it before going
    // through it.
    NOT_BUILT("Get");
    return {};
}

auto Game::BatchUpdate::Destroy() -> void { NOT_BUILT("Destroy"); }

// An empty optional says that there is no config at all, which differs from a config that lists no
// batches.
auto Game::BatchUpdate::ReadBatchUpdateConfig() -> std::optional<Game::BatchUpdateInfo> {
    NOT_BUILT("ReadBatchUpdateConfig");
    return {};
}

auto Game::BatchUpdate::GetBatchUpdatePackageNames() -> Engine::OrderedMap<std::basic_string<char>, int> {
    NOT_BUILT("GetBatchUpdatePackageNames");
    return {};
}

auto Game::BatchUpdate::GetWithoutExtensionPath(std::basic_string_view<char>) -> std::basic_string<char> {
    NOT_BUILT("GetWithoutExtensionPath");
    return {};
}

auto Game::BatchUpdate::Read() -> void { NOT_BUILT("Read"); }

auto Game::BatchUpdate::ReadProgress() -> void { NOT_BUILT("ReadProgress"); }

auto Game::BatchUpdate::SaveProgress() const -> void { NOT_BUILT("SaveProgress"); }

auto Game::BatchUpdate::GenerateBroadcaseList(const std::string&, bool) -> void { NOT_BUILT("GenerateBroadcaseList"); }

auto Game::BatchUpdate::GetDownloadingCompletedBroadcastCount(std::basic_string_view<char>) const -> int {
    NOT_BUILT("GetDownloadingCompletedBroadcastCount");
    return {};
}

auto Game::BatchUpdate::HaveNewAsset() const -> bool {
    NOT_BUILT("HaveNewAsset");
    return {};
}

// This and HaveNewAsset both return false, so neither can be read as the opposite of the other.
auto Game::BatchUpdate::IsCompletedAll() const -> bool {
    NOT_BUILT("IsCompletedAll");
    return {};
}

auto Game::BatchUpdate::EnumRun(bool) -> Engine::Routine {
    NOT_BUILT("EnumRun");
    co_return;
}

auto Game::BatchUpdate::EnumSetRemoteVersion(std::shared_ptr<Game::VersionControl>) -> Engine::Routine {
    NOT_BUILT("EnumSetRemoteVersion");
    co_return;
}

// Each version is passed as a share by value, so the coroutine's frame keeps both alive until it
// ends, whatever the caller lets go of. The two have the same type, so swapped arguments would
// compile; mind their order.
auto Game::BatchUpdate::EnumCheckAndLoadRecordJson(std::shared_ptr<Game::VersionControl>,
                                                   std::shared_ptr<Game::VersionControl>, Engine::Callback<void(bool)>)
    -> Engine::Routine {
    NOT_BUILT("EnumCheckAndLoadRecordJson");
    co_return;
}

auto Game::BatchUpdate::CopyAvaliableUpdate(const Game::AvaliableUpdate&) -> void { NOT_BUILT("CopyAvaliableUpdate"); }

// A const reference to the shared pointer is enough in a plain function, since the caller's
// pointer outlasts the call, and it spares a change of the count. Were this turned into a
// coroutine, it would have to take its arguments by value.
auto Game::BatchUpdate::CaculateDownloadProgress(const std::shared_ptr<Game::VersionControl>&, const std::string&,
                                                 const std::string&) -> void {
    NOT_BUILT("CaculateDownloadProgress");
}

// The callback comes first and the flag last, the reverse of SetIgnoreUpdateFlag.
auto Game::BatchUpdate::EnumUpdateToLocalVersionControl(Engine::Callback<void(bool)>, bool) -> Engine::Routine {
    NOT_BUILT("EnumUpdateToLocalVersionControl");
    co_return;
}

auto Game::BatchUpdate::CheckUpdateCompleted(const std::shared_ptr<Game::VersionControl>&,
                                             const std::shared_ptr<Game::VersionControl>&) -> bool {
    NOT_BUILT("CheckUpdateCompleted");
    return {};
}

auto Game::BatchUpdate::SetIgnoreUpdateFlag(bool, const Engine::Callback<void(bool)>&) -> void {
    NOT_BUILT("SetIgnoreUpdateFlag");
}

auto Game::BatchUpdate::CheckAndOpenUI() const -> void { NOT_BUILT("CheckAndOpenUI"); }

auto Game::BatchUpdate::AddCallbackProgress(const Engine::Callback<void(int, int, int)>&) -> void {
    NOT_BUILT("AddCallbackProgress");
}

// AddCallbackProgress returns no handle, so the callback itself is all that a caller has to say
// which one to remove. It needs to keep what it added.
auto Game::BatchUpdate::RemoveCallbackProgress(const Engine::Callback<void(int, int, int)>&) -> void {
    NOT_BUILT("RemoveCallbackProgress");
}

auto Game::BatchUpdate::GetUpdateDir() -> std::basic_string<char> {
    NOT_BUILT("GetUpdateDir");
    return {};
}

auto Game::BatchUpdate::AddToDownloadlist(int) -> void { NOT_BUILT("AddToDownloadlist"); }

auto Game::BatchUpdate::RemoveFromDownloadlist(int) -> void { NOT_BUILT("RemoveFromDownloadlist"); }

auto Game::BatchUpdate::CancelDownload() -> void { NOT_BUILT("CancelDownload"); }

auto Game::BatchUpdate::SetPauseDownload(bool) -> void { NOT_BUILT("SetPauseDownload"); }

// Asks about a single int, whereas SetPauseDownload takes none. The answer is false for whatever
// number comes in, also after SetPauseDownload(true).
auto Game::BatchUpdate::IsPause(int) const -> bool {
    NOT_BUILT("IsPause");
    return {};
}

auto Game::BatchUpdate::IsDownloading() const -> bool {
    NOT_BUILT("IsDownloading");
    return {};
}

// This and GetDownloadCompletedSize both return 0, so a caller that works out a share from them
// has to test for 0 first: dividing one integer by another that is 0 is undefined.
auto Game::BatchUpdate::GetDownloadingTotalSize() const -> long {
    NOT_BUILT("GetDownloadingTotalSize");
    return {};
}

auto Game::BatchUpdate::GetDownloadCompletedSize() const -> long {
    NOT_BUILT("GetDownloadCompletedSize");
    return {};
}

auto Game::BatchUpdate::ExcuteDownload() -> void { NOT_BUILT("ExcuteDownload"); }

auto Game::BatchUpdate::StopEnumDownload() -> void { NOT_BUILT("StopEnumDownload"); }

auto Game::BatchUpdate::GenerateWaitPaths() -> void { NOT_BUILT("GenerateWaitPaths"); }

// The answer is left to the callback, which isn't called here. A caller that resumes only from the
// callback would go on waiting after the routine has ended.
auto Game::BatchUpdate::EnumCheckNetwork(Engine::Callback<void(bool)>) -> Engine::Routine {
    NOT_BUILT("EnumCheckNetwork");
    co_return;
}

auto Game::BatchUpdate::Created() -> void { NOT_BUILT("Created"); }

auto Game::BatchUpdate::Enabled() -> void { NOT_BUILT("Enabled"); }

auto Game::BatchUpdate::Started() -> void { NOT_BUILT("Started"); }

auto Game::BatchUpdate::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::BatchUpdate::Disabled() -> void { NOT_BUILT("Disabled"); }

// The vector is the caller's own, so changing it alters no stored list. It is empty even if
// SaveDownloadingIds was given ids before.
auto Game::BatchUpdate::ReadDownloadingIds() -> std::vector<int> {
    NOT_BUILT("ReadDownloadingIds");
    return {};
}

auto Game::BatchUpdate::SaveDownloadingIds(const std::vector<int>&) -> void { NOT_BUILT("SaveDownloadingIds"); }

auto Game::BatchUpdate::GetEntryMgrLocalVersion() -> std::shared_ptr<Game::VersionControl> {
    NOT_BUILT("GetEntryMgrLocalVersion");
    return {};
}

// The share comes by value and is let go when the call is over. If the caller moved in the last
// one, the version is destroyed with it, and GetEntryMgrLocalVersion still returns null.
auto Game::BatchUpdate::SetEntryMgrLocalVersion(std::shared_ptr<Game::VersionControl>) -> void {
    NOT_BUILT("SetEntryMgrLocalVersion");
}

auto Game::BatchUpdate::LoadLocalVersion(Engine::Callback<void(std::shared_ptr<Game::VersionControl>)>)
    -> Engine::Routine {
    NOT_BUILT("LoadLocalVersion");
    co_return;
}

auto Game::BatchUpdate::UnloadUnusedAssetsSync() -> Engine::Routine {
    NOT_BUILT("UnloadUnusedAssetsSync");
    co_return;
}

auto Game::BatchUpdate::WriteBuildId() -> void { NOT_BUILT("WriteBuildId"); }

// The vector belongs to the caller, but its type holds shared pointers to non-const Info objects,
// so a change made through an entry would be seen by whoever else holds that Info, although the
// method is const.
auto Game::BatchUpdate::BatchesOf(std::basic_string_view<char>) const
    -> std::vector<std::shared_ptr<Game::BatchUpdateInfo::Info>> {
    NOT_BUILT("BatchesOf");
    return {};
}

// A loop over the empty result runs zero times. A test that all entries meet some condition is
// therefore true for it, while IsAllReceived returns false.
auto Game::BatchUpdate::ListedBatches() const -> std::vector<std::shared_ptr<Game::BatchUpdateInfo::Info>> {
    NOT_BUILT("ListedBatches");
    return {};
}

auto Game::BatchUpdate::IsAllReceived() const -> bool {
    NOT_BUILT("IsAllReceived");
    return {};
}

// The parameters are copied into the coroutine's frame, so the caller's object may go away while
// the routine is suspended. EnumOriginDownload takes the same type, so one set of parameters fits
// either.
auto Game::BatchUpdate::EnumDownload(Game::BatchUpdate::PararmDownload) -> Engine::Routine {
    NOT_BUILT("EnumDownload");
    co_return;
}

auto Game::BatchUpdate::EnumOriginDownload(Game::BatchUpdate::PararmDownload) -> Engine::Routine {
    NOT_BUILT("EnumOriginDownload");
    co_return;
}

auto Game::BatchUpdate::PauseAfterFailures() -> Engine::Routine {
    NOT_BUILT("PauseAfterFailures");
    co_return;
}

// Returns null, so the result needs a test before it is used. CallDownloadStart accepts the same
// pointer type and would take the null without complaint.
auto Game::BatchUpdate::StartRequest(const std::string&, const std::string&) -> std::shared_ptr<Engine::HttpRequest> {
    NOT_BUILT("StartRequest");
    return {};
}

auto Game::BatchUpdate::FinishRequest(const std::string&) -> void { NOT_BUILT("FinishRequest"); }

// Borrows the request by const reference, where BatchUpdateInfo::Info::CallStart takes a share of
// its own. Nothing here prolongs the life of the request.
auto Game::BatchUpdate::CallDownloadStart(const std::string&, const std::shared_ptr<Engine::HttpRequest>&) -> void {
    NOT_BUILT("CallDownloadStart");
}

auto Game::BatchUpdate::CallDownloadSuccess(const std::string&, long) -> void { NOT_BUILT("CallDownloadSuccess"); }

auto Game::BatchUpdate::CallDownloadFail(const std::string&) -> void { NOT_BUILT("CallDownloadFail"); }

auto Game::BatchUpdate::RetryWhenDownloadFail(const std::string&) -> void { NOT_BUILT("RetryWhenDownloadFail"); }

// Takes no list, flags or callback, unlike the Updater routine of the same name. Both hand
// NOT_BUILT the same text, so that text doesn't tell the two classes apart.
auto Game::BatchUpdate::EnumPersistenceWwiseByBundle() -> Engine::Routine {
    NOT_BUILT("EnumPersistenceWwiseByBundle");
    co_return;
}
