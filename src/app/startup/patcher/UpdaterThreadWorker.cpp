// The threaded updater's worker: its loop, its waits and its downloads.
#include "app/startup/EntryMgr.h"
#include "app/startup/bundles/BuildBundlePack.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/patcher/LookAhead.h"
#include "app/startup/patcher/MyWebClient.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterStates.h"
#include "app/startup/patcher/UpdaterThread.h"
#include "app/startup/versions/BaseNode.h"
#include "app/startup/versions/PatchRequest.h"
#include "app/startup/versions/PatchSteps.h"
#include "app/startup/versions/VersionControl.h"
#include "core/Logger.h"
#include "engine/bundle/BundleFile.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/package/Dir.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using namespace Engine;
using namespace std::chrono_literals;

// Downloads and the slow writes out of a pack share this one name, so they must not overlap.
// DownloadPack has its pack in buff and the temporary file deleted before WriteFileFromPack takes
// the name.
constexpr std::string_view TempFile = "__temp_recv.data";
constexpr std::int64_t MaxBufferBytes = EntryMgr::BUFFERSIZE;
constexpr std::int64_t MaxUnlistedFileBytes = 1 << 30; // the intro movie's size stands in no signed file

// A run starts with failure reset, so an error that sets no other code counts as a failed
// download. Stopped must not derive from std::exception: it has to pass this handler and those
// below to reach ThreadMain.
bool UpdaterThread::RunStates() {
    try {
        failure = UpdaterErrorCode::DownloadFailed;
        fsm->Clear();
        fsm->Goto(StateBase::DownloadRemoteVersion);
        return true;
    } catch (const std::exception& error) {
        Log::Exception(error);
        return false;
    }
}

// True only if a list was read before and the server's differs now. While signedList is still
// empty, a good download is merely remembered and the result is false, so ThreadMain asks the
// player first.
bool UpdaterThread::IsReleaseReplaced() {
    const auto list = Download({.url = UncachedUrl(BundleTrust::FileName, ++randomUrlTime)});
    if (!list || std::ranges::equal(*list, signedList)) return false;

    const bool hasReadOne = !signedList.empty();
    signedList.assign(list->begin(), list->end());
    return hasReadOne;
}

void UpdaterThread::ThreadMain() {
    try {
        // After a failure it begins again with the manifest. If the server has got another release, that is the cause.
        while (!RunStates())
            if (!IsReleaseReplaced()) ShowDownloadFailHint();

        WaitWhile([this] { return fsm->Current() != nullptr; }); // a state that asks for a restart stays
        isThreadEnd = true;
    } catch (const Stopped&) {
        webClient.reset();
    }
}

void UpdaterThread::Pause(std::chrono::milliseconds time) {
    if (!Worker::Sleep(time)) throw Stopped();
}

void UpdaterThread::WaitWhile(const std::function<bool()>& condition) {
    constexpr auto PollTime = 5ms;
    // Tested before the condition, because a condition that is false from the start would never
    // reach Pause, and a stop would go unnoticed.
    if (Worker::Stopping()) throw Stopped();
    while (condition()) Pause(PollTime);
}

void UpdaterThread::WaitForNetwork() const {
    WaitWhile([this] { return isWaitChoiceNetwork.load(); });
}

void UpdaterThread::ShowDownloadFailHint() {
    // The wait flag goes up before the tip is asked for. The other way round, a quick answer could
    // clear the flag first, and the worker would then set it and wait for good.
    isWaitChoice = true;
    needShowWaitTip = true;
    WaitWhile([this] { return isWaitChoice.load(); });
}

void UpdaterThread::CacheNRVEvent(std::string eventId, std::string eventDesc, int eventVal, std::string eventBody) {
    queueNRV.Push({std::move(eventId), std::move(eventDesc), eventVal, std::move(eventBody)});
}

// Gives up at the eleventh failure. The pauses grow by 50 ms, from 100 ms after the first failure
// to 550 ms after the tenth, 3.25 seconds in all.
void UpdaterThread::Persist(const std::function<bool()>& attempt) {
    constexpr int MaxRetries = 10;
    constexpr auto PauseStep = 50ms;

    for (int failures = 1; !attempt(); ++failures) {
        // The client goes before the file: after a timeout its transfer hasn't ended and may still
        // be writing there.
        webClient.reset();
        Utils::DeleteFile(storage + std::string(TempFile));
        if (failures > MaxRetries) throw Error("download fail: " + lastUrl);

        Pause(PauseStep * (failures + 1));
        Logger::Error("download fail: {0}, auto continue.", lastUrl);
    }
}

bool UpdaterThread::Transfer(const FileOrder& order, const std::string& path) {
    constexpr auto PollTime = 100ms;

    tempDownloadBytes = 0;
    WaitForNetwork();
    if (!webClient) {
        webClient = std::make_unique<MyWebClient>();
        webClient->pDownloadProgress = [this](std::int64_t received) { tempDownloadBytes = received; };
    }

    // A size of 0 counts as unknown, so an empty bundle gets the general limit too: the buffer's
    // size for content meant for memory, 1 GiB for a stored file.
    const std::int64_t maxUnknownBytes = order.fileName.empty() ? MaxBufferBytes : MaxUnlistedFileBytes;
    webClient->Begin(order.url, path, order.size > 0 ? order.size : maxUnknownBytes);
    while (!webClient->WaitEnd(PollTime)) {
        WaitForNetwork();
        // The wait for the network can be long, and the transfer may end meanwhile. IsEnd is asked
        // first, so that a finished transfer goes back to WaitEnd and isn't given up as timed out.
        if (webClient->IsEnd() || !webClient->IsTimeout()) continue;

        Logger::Error("url={0} timeout", order.url);
        return false;
    }

    const std::string error = webClient->errorMsg();
    if (!error.empty()) Logger::Error("url={0} error={1}", order.url, error);
    return error.empty();
}

// The result is a view into buff and holds only until the next call, which overwrites it. With
// toSleep, a file of 150 KiB is read as 64, 64 and 22 KiB, with a pause of 1 ms after the first
// two.
BytesView UpdaterThread::ReadIntoBuffer(const std::string& path, bool toSleep) {
    constexpr std::size_t ChunkBytes = 64 * 1024;

    File::Stream file(path, File::Mode::Read);
    if (file.Length() > MaxBufferBytes) throw Error("the file is larger than the download buffer");

    buff.resize(file.Length());
    for (std::span<std::uint8_t> rest = buff; !rest.empty();) {
        const std::size_t count = file.Read(rest.first(std::min(rest.size(), ChunkBytes)));
        if (count == 0) throw Error("\"" + path + "\" has shrunk");

        rest = rest.subspan(count);
        if (toSleep && !rest.empty()) Pause(1ms);
    }
    return buff;
}

// A wrong checksum returns false, while a refused signature can only come as an exception, since
// nothing is read from Check. Download and StoreFromLookAhead turn either into a failed attempt.
bool UpdaterThread::IsAsOrdered(const FileOrder& order, BytesView bytes) {
    if (!PatchSteps::MatchesHash(bytes, order.hash)) {
        Logger::Error("url crc error: {0} {1} {2}", order.url, order.hash, Utils::GetByteDesc2(std::ssize(bytes)));
        return false;
    }

    if (!order.signedName.empty()) BundleTrust::Check(order.signedName, bytes, Dir::storage());
    return true;
}

// Makes one attempt. No value means failure. An empty view means that the file was stored, or that
// content meant for memory was empty, so callers must test has_value and not the length.
std::optional<BytesView> UpdaterThread::Download(const FileOrder& order) {
    try {
        Logger::Info("download:{0}", order.url);
        lastUrl = order.url;
        const std::string temp = storage + std::string(TempFile);
        if (!Transfer(order, temp)) return std::nullopt;

        if (order.fileName.empty()) {
            const BytesView bytes = ReadIntoBuffer(temp, order.toSleepWhenReadFile);
            File::Delete(temp);
            return IsAsOrdered(order, bytes) ? std::optional(bytes) : std::nullopt;
        }

        // A file that fits is checked in buff, a larger one through a FileView. That view ends
        // with this statement and so no longer holds the file when it is moved.
        const bool fitsBuffer = File::Length(temp) <= MaxBufferBytes;
        const bool isGood = fitsBuffer ? IsAsOrdered(order, ReadIntoBuffer(temp, order.toSleepWhenReadFile))
                                       : IsAsOrdered(order, FileView(temp).Bytes());
        if (!isGood) return std::nullopt;

        const std::string target = Path::Below(storage, BaseNode::StoredName(order.fileName));
        Folder::Create(Path::FolderOf(target));
        File::Move(temp, target);
        return BytesView();
    } catch (const std::exception& error) {
        Logger::Error("Exception: {0}", error.what());
        return std::nullopt;
    }
}

BytesView UpdaterThread::DownloadFile(const FileOrder& order) {
    std::optional<BytesView> bytes;
    Persist([&] {
        bytes = Download(order);
        return bytes.has_value();
    });
    return *bytes;
}

void UpdaterThread::CountDownloaded(std::int64_t bytes) {
    // Cleared before the total rises: whoever adds up both in between sees too little for a
    // moment, but not the same bytes twice.
    tempDownloadBytes = 0;
    currentDownloadBytes += bytes;
}

void UpdaterThread::QueueIfMovie(const std::string& name) {
    if (!Updater::IsNeedUnpackMP4(name)) return;

    ++moviesToUnpack;
    unpackMP4.Push(name);
}

bool UpdaterThread::StoreFromLookAhead(const FileOrder& order, LookAhead& ahead) const {
    try {
        const std::optional<Bytes> bytes = ahead.Take(order.fileName);
        return bytes && IsAsOrdered(order, *bytes) && Write(order.fileName, *bytes);
    } catch (const std::exception& error) {
        Logger::Error("Exception: {0}", error.what());
        return false;
    }
}

// Bytes fetched in advance come first, then what already lies in storage, and the network last.
// The size is counted whichever it was, or the progress would stop short.
void UpdaterThread::DownloadBundle(const std::string& name, std::int64_t size, LookAhead* ahead) {
    const FileOrder order{.url = UpdateUrl(name),
                          .hash = remoteVersion->GetBundleHash(name),
                          .signedName = name,
                          .fileName = name,
                          .size = remoteVersion->GetBundleSize(name)};
    WaitForNetwork();
    const bool isStored = (ahead && StoreFromLookAhead(order, *ahead)) || PatchSteps::IsStored(name, size);
    if (!isStored) DownloadFile(order);

    QueueIfMovie(name);
    CountDownloaded(size);
}

// Returns just the entries that were written, so a bundle whose write failed is left out. Their
// bytes are views into buff, so nothing in the loop may download, since that would overwrite them.
PackBundleInfo UpdaterThread::DownloadPack(int i, const PackFileInfo& info) {
    const BytesView pack = DownloadFile({.url = Dir::packurl() + PackInfo::NameOf(i),
                                         .hash = info.hash,
                                         .signedName = PatchSteps::SignedPackName(i),
                                         .size = info.size,
                                         .toSleepWhenReadFile = Entry::IsMoviePlaying()});
    PackBundleInfo index;
    Log::Guard(PackInfo::NameOf(i), [&] { index = BuildBundlePack::ReadIndex(pack); });

    PackBundleInfo written;
    for (PackBundleNode& node : index.lstPackNode) {
        const BytesView bytes = node.In(pack);
        const bool isWritten =
            Entry::IsMoviePlaying() ? WriteFileFromPack(node.bundleName, bytes) : Write(node.bundleName, bytes);
        Pause(1ms);
        if (!isWritten) continue;

        QueueIfMovie(node.bundleName);
        written.lstPackNode.push_back(std::move(node));
    }
    CountDownloaded(std::ssize(pack));
    return written;
}

// Spreads the load on the disk. 300,000 bytes go out as two steps of 131,072 and a rest of 37,856,
// with a flush and 100 ms after each step and 15 ms at the end. Steps 9, 19 and so on pause for 50
// ms only.
bool UpdaterThread::WriteFileFromPack(const std::string& file, BytesView content) const {
    try {
        constexpr std::size_t StepBytes = 128 * 1024;
        constexpr auto StepPause = 50ms;
        constexpr auto FilePause = 15ms;

        const std::string target = Path::Below(storage, BaseNode::StoredName(file));
        if (!target.ends_with(file)) Logger::Info("replace mp4 file: {0}", target);
        const std::string temp = storage + std::string(TempFile);

        File::Stream stream(temp, File::Mode::Create);
        for (int step = 1; content.size() > StepBytes; ++step) {
            stream.Write(content.first(StepBytes));
            stream.Flush();
            content = content.subspan(StepBytes);
            Pause(step % 10 == 9 ? StepPause : 2 * StepPause);
        }
        stream.Write(content);
        stream.Close();

        Folder::Create(Path::FolderOf(target));
        File::Move(temp, target);
        Pause(FilePause);
        return true;
    } catch (const std::exception& error) {
        Log::Exception(error);
        return false;
    }
}

void UpdaterThread::ModifyLocalVerion(std::span<const PackBundleNode> lstPackNode) {
    PatchSteps::RecordPackBundles(*localVersion, lstPackNode);
}
} // namespace Game::Update
