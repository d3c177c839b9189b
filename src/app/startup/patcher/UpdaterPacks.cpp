// The per-frame updater's first run of a small package.
#include "app/startup/App.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/bundles/BuildBundlePack.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/versions/PatchRequest.h"
#include "app/startup/versions/PatchSteps.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "core/Logger.h"
#include "engine/io/Hash.h"
#include "engine/net/Http.h"
#include "game/account/Login.h"
#include "game/package/Dir.h"

namespace Game {
using namespace Engine;
using namespace Update;

// Two frames while the movie plays, otherwise none. WritePack waits so around each file, which
// leaves the movie frames between the disk writes.
static Frames PauseForMovie() { return {Entry::IsMoviePlaying() ? 2 : 0}; }

// Writes all bundles of a pack that can be written, and leaves the reason of a failure in `problem`.
static Routine WritePack(BytesView pack, std::vector<PackBundleNode>& nodes, std::string& problem) {
    // A bad index leaves `nodes` empty, so the loop below does nothing and `problem` reaches the
    // caller.
    try {
        nodes = BuildBundlePack::ReadIndex(pack).lstPackNode;
    } catch (const std::exception& error) {
        problem = Text::Format("data length error. {0}", error.what());
    }

    // A failed bundle doesn't stop the loop. If the first and third of three fail, the second is
    // still written and `problem` names the third.
    for (const PackBundleNode& node : nodes) {
        // This is a view into the pack, not a copy, so the caller must keep the pack's bytes alive
        // until this routine ends. DownLoadPackFilesOne does so by holding the request.
        const BytesView bytes = node.In(pack);
        co_await PauseForMovie();
        const bool isWritten = Updater::Write(node.bundleName, bytes);
        co_await PauseForMovie();
        if (!isWritten || !Updater::UnpackMP4FromBundle(node.bundleName, bytes))
            problem = node.bundleName + " can't be written";
    }
}

Routine Updater::DoUnpack(std::string version) {
    status = Status::DownloadPack;
    progress = 0;
    Logger::Warn("DoUnpack: {0}", version);
    packVoice().CanShow = false;

    App::AppFlysEventKR("gameevent_41", "gameevent_41");
    Login::OnEvent("download.start", "StartDownload", 0, "{}");
    App::AppFlysEventKR("af_update1", "AFInAppEventType.UPDATE");

    // The packs are those of the server's build, which may be newer than the package.
    RemoteBuild remote;
    co_await DownloadRemoteBuild(remote);
    // The manifest is used only after hasFailed was tested. A build without pack info is logged
    // and doesn't set hasFailed, so the steps after the download still run.
    if (!hasFailed && remote.version->packInfo)
        co_await DownLoadPackFiles(*remote.version->packInfo);
    else if (!hasFailed)
        Logger::Error("CalcDownloadCount info == null");

    Logger::Warn("smallApk download end.");
    if (hasFailed) {
        Logger::Warn("break update, staus == Error!");
        co_return;
    }

    Logger::Warn("unpack big file end.");
    // A failed run has returned above, so the version is marked only when the run got through.
    // Packs finished before a failure keep their own marks in UpdaterDB.
    UpdaterDB::SetUnpacked(version);
    App::AppFlysEventKR("gameevent_45", "gameevent_45");
    Login::OnEvent("download.finish", "FinishDownload", 0, "{}");
    App::AppFlysEventKR("af_update2", "AFInAppEventType.UPDATE");
    App::AppAdjustEvent("ad_event_1", "");
}

Routine Updater::DownLoadPackFiles(PackInfo info) {
    constexpr std::int64_t MaxBytesPerRelease = 64 * 1024 * 1024; // before unused memory is given back
    constexpr float FinalPauseSeconds = 0.5f;

    PatchSteps::CountPacks(info, packVoice(), downloadProgress());
    std::int64_t bytesSinceRelease = 0;
    for (const int number : PatchSteps::MissingPacks(info)) {
        // The reference points into `info`, which this routine holds by value, so it stays valid
        // across the waits.
        const PackFileInfo& pack = info.files.at(PackInfo::KeyOf(number));
        // A voice pack that isn't wanted is neither fetched nor marked as done.
        if (pack.isVoice && !packVoice().NeedUpdate()) continue;

        co_await DownLoadPackFilesOne(pack, number);
        if (hasFailed) co_return;

        if (bytesSinceRelease == 0) App::AppFlysEventKR("gameevent_36", "gameevent_36");
        if (PatchSteps::IsSavedAfterPack(number)) SaveLocalVersion();
        bytesSinceRelease += pack.size;
        // With packs of 30 MB the sum is 60 after the second, which is within the limit, and 90
        // after the third, which releases memory and starts again from 0.
        if (bytesSinceRelease > MaxBytesPerRelease) {
            co_await UnloadUnusedAssetsSync();
            bytesSinceRelease = 0;
        }
        HttpRequest::ForgetCookies();
        co_await NextFrame();
    }
    // A build without packs needs no save or pause. One with packs gets both, even if none of them
    // was missing.
    if (info.count < 1) co_return;

    // This saves what the packs have recorded in the manifest since the last save inside the loop.
    SaveLocalVersion();
    co_await UnloadUnusedAssetsSync();
    co_await Seconds(FinalPauseSeconds);
}

Routine Updater::DownLoadPackFilesOne(PackFileInfo packInfo, int i) {
    PatchRequest request(Dir::packurl() + PackInfo::NameOf(i), PatchRequest::Into::SharedBuffer);
    Logger::Warn("DownLoadPackFiles url: {0}", request.Url());
    request.ShowIn(downloadProgress(), packInfo.size);
    co_await request.Send();

    // The check covers the pack as a whole, under its signed name and with its listed hash, before
    // any bundle is taken out of it.
    const auto check = [&](BytesView bytes) {
        PatchSteps::CheckDownload(PatchSteps::SignedPackName(i), bytes, packInfo.hash);
    };
    // Use only checks here. The writing follows outside, because WritePack waits between files and
    // a plain callback can't.
    if (!request.Use(check)) {
        Logger::Error("Download bundle {0} ... [Failed]. {1} hash:{2} cur:{3}", request.Url(), request.Error(),
                      packInfo.hash, Crc32(request.Bytes()));
        SetError(UpdaterErrorCode::DownloadFailed);
        co_return;
    }

    Logger::Info("Download bundle {0} ... {1} [Success].", request.Url(), request.Bytes().size());
    std::vector<PackBundleNode> nodes;
    std::string problem;
    co_await WritePack(request.Bytes(), nodes, problem);
    // Some bundles may be on disk by now, but the manifest doesn't record them and the pack isn't
    // marked as done.
    if (!problem.empty()) {
        Logger::Error("Download bundle {0} ... write file [Failed]. {1}", request.Url(), problem);
        SetError(UpdaterErrorCode::DownloadFailed);
        co_return;
    }

    // Reached only when the whole pack was written, so the manifest and the mark below don't claim
    // bundles that are missing.
    ModifyLocalVerion(nodes);
    UpdaterDB::SetPackValue(i, UpdaterDB::PackDone);
    downloadProgress().AlreadyDownload += packInfo.size;
    downloadProgress().UpdateWww(nullptr, 0);
}

void Updater::ModifyLocalVerion(std::span<const PackBundleNode> lstPackNode) {
    Logger::Info("ModifyLocalVerion 1: {0}", lstPackNode.size());
    PatchSteps::RecordPackBundles(*EntryMgr::Ins->localVersion(), lstPackNode);
}

// Several routines can share one list: with 8 bundles and a `len` of 3, a start of 1 takes 1, 4
// and 7, and starts of 0 and 2 take the others.
Routine Updater::UnpackBundle(Names bundles, int start, int len) {
    constexpr int BundlesPerRelease = 256;
    // A step of 0 would never end, and a negative start would turn into a huge unsigned index.
    if (start < 0 || len < 1) throw Error("UnpackBundle needs a start of 0 or more, and a step of 1 or more");

    for (std::size_t index = start; index < bundles.size(); index += len) {
        PatchRequest request(Dir::unpack() + bundles[index]);
        co_await request.Send();
        const auto write = [&](BytesView bytes) {
            if (!Write(bundles[index], bytes)) throw Error("it can't be written");
        };
        // A failure is only logged. The counters below still advance, and hasFailed stays as it
        // is.
        if (request.Use(write))
            Logger::Info("Unpack bundle {0} ... [Success].", request.Url());
        else
            Logger::Error("Unpack bundle {0} ... [Failed]. {1}", request.Url(), request.Error());

        // Each bundle adds its share of the whole list, not of this routine's part, so routines
        // that split the list reach 1 together. With 8 bundles each one adds 0.125.
        progress += 1 / static_cast<float>(bundles.size());
        ++unpackBundles;
        // The counter is static and counts across routines; memory is released when it reaches
        // 255, 511 and so on.
        if (++curBundles % BundlesPerRelease == BundlesPerRelease - 1) co_await UnloadUnusedAssetsSync();
    }
    Logger::Info("unpack bundle end, curBundle:{0} unpackBundle:{1} count:{2}", curBundles, unpackBundles,
                 bundles.size());
}
} // namespace Game
