// The files and answers that the version checks fetch. BaseNodeChecks.cpp draws the conclusions.
#include "app/startup/versions/BaseNode.h"
#include "app/startup/App.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/PatchRequest.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/versions/VersionRecords.h"
#include "core/Logger.h"
#include "engine/device/Device.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/text/Json.h"
#include "game/account/Login.h"
#include "game/net/EnvirPackage.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using namespace Engine;

namespace {
// Throws unless the bytes are such a record.
template <class Record>
Record ReadRecord(BytesView bytes) {
    auto record = Json::Read<Record>(Text::FromBytes(bytes));
    if (!record) throw Error("the answer is empty");
    return *std::move(record);
}

std::string UpdateFileUrl(std::string_view name) { return UncachedUrl(name, DrawUrlNumber()); }

void TakeOver(ServerVersionMinimal answer) {
    PackageInfo& package = *PackageInfo::Instance;
    package.ClearUrl();
    for (const std::string& url : answer.updateurl) package.AddUrl(url);
    SwitchUpdateServer();
    Dir::SetUpdatePrefix("");

    if (answer.buildversion == 0) {
        Logger::Info("DownloadVersionList buildversion is 0. dont update");
        package.enableUpdate = false;
    }
    EntryMgr::Ins->serverminimal = std::make_shared<ServerVersionMinimal>(std::move(answer));
}

PatchRequest CheckUpdateRequest() {
    const std::string version = std::to_string(PackageInfo::Instance->versionCode);
    const std::string platform = Device::Facts().platform == Platform::Android ? "Android" : "IOS";
    const std::string& envir = EnvirPackage::Ins->cur;
    const std::string url = Text::Format("{0}/checkupdate", EnvirPackage::Ins->GetServerList());

    Logger::Info("DownloadVersionList start : {0}.{1}.{2}. url:{3}", version, platform, envir, url);
    return {url, Json::Write(Json::Node::Object({{"version", version}, {"platform", platform}, {"envir", envir}}))};
}
} // namespace

Progress& BaseNode::progress() { return *EntryMgr::Ins->downloadProgress; }

std::string BaseNode::StoredName(std::string_view name) {
    constexpr std::string_view MovieEnding = "__mp4.u";
    if (!name.ends_with(MovieEnding)) return std::string(name);

    name.remove_suffix(MovieEnding.size());
    return std::string(name) + ".mp4";
}

bool BaseNode::SaveFile(const std::string& path, BytesView contents, int sizes, int beginIdx) {
    try {
        const std::string target = StoredName(path);
        if (target != path) Logger::Info("replace mp4 file: {0}", target);

        if (beginIdx < 0 || beginIdx > std::ssize(contents))
            throw Error("there are no such bytes for \"" + target + "\"");
        contents = contents.subspan(beginIdx);
        if (sizes > 0 && sizes < std::ssize(contents)) contents = contents.first(sizes);

        if (const std::string folder = Path::FolderOf(target); !folder.empty()) Folder::Create(folder);
        File::Write(target, contents);
        return true;
    } catch (const std::exception& error) {
        Log::Exception(error);
        return false;
    }
}

Routine BaseNode::PauseAfterFailure(Asking asking) {
    constexpr float PauseStepSeconds = 0.2f;
    constexpr float MaxPauseSeconds = 2;

    ++failuresInARow;
    if (asking == Asking::NowAndThen && failuresInARow % MaxSilentFailures == 0)
        co_await UpdaterTip::WaitShow(UpdaterErrorCode::DownloadFailed);
    else
        co_await Seconds(std::min(PauseStepSeconds * static_cast<float>(failuresInARow), MaxPauseSeconds));
}

Routine BaseNode::LoadLocalVersion(VersionCall loadVersion) {
    PatchRequest request("file://" + Dir::storage() + VersionControl::FileName);
    co_await request.Send();
    if (!request.Error().empty()) Logger::Warn("local version load error:{0}", request.Error());

    co_await NextFrame();
    if (!request.Error().empty() || request.Bytes().empty()) co_return;

    Logger::Warn("local version file size:{0}", request.Bytes().size());
    if (const auto version = VersionControl::FromBytes(request.Bytes())) loadVersion(version);
}

Routine BaseNode::RequireLocalVersion() {
    if (!App::UseBundle) EntryMgr::Ins->SetLocalVersion(std::make_shared<VersionControl>());

    while (!EntryMgr::Ins->localVersion()) {
        co_await LoadLocalVersion([](std::shared_ptr<VersionControl> read) { EntryMgr::Ins->SetLocalVersion(read); });
        if (EntryMgr::Ins->localVersion()) break;

        Logger::Error("The data folder has no usable \"{0}\".", VersionControl::FileName);
        Utils::DeleteFile(Dir::storage() + VersionControl::FileName);
        co_await UpdaterTip::WaitShow(UpdaterErrorCode::UnpackError);
        Utils::QuitGame();
    }
}

Routine BaseNode::DownloadRemoteVersion(VersionCall call) {
    RemoteBuild remote;
    co_await remote.Download();
    if (remote.version) call(remote.version);
}

Routine BaseNode::DownloadMiniVersionFiles(bool dontShowTip, bool& isDone) {
    if (!UpdaterDB::IsUnpacked()) App::AppFlysEventKR("gameevent_31", "gameevent_31");
    PatchRequest request(Dir::GetMiniVersionUrl() + "?time=" + Text::Exact(Utils::GetTimeStamp()));
    co_await request.Send();

    const bool isRead = request.Use([](BytesView bytes) {
        const auto minimal = std::make_shared<VersionMinimal>(ReadRecord<VersionMinimal>(bytes));
        Logger::Info("DownloadMiniVersionFiles ok.");
        Dir::SetUpdatePrefix(minimal->PathPrefix);
        EntryMgr::Ins->minimal = minimal;
        failuresInARow = 0;
    });
    if (!isRead) {
        // A first failure is no fault of the game's: a server may be slow to start, or a phone to find its network.
        constexpr std::string_view message = "Download mini version information failed : {0}. Reason : {1}";
        if (dontShowTip)
            Logger::Warn(message, request.Url(), request.Error());
        else
            Logger::Error(message, request.Url(), request.Error());
        SwitchUpdateServer();
        if (dontShowTip)
            co_await PauseAfterFailure(Asking::Never);
        else
            co_await UpdaterTip::WaitShow(UpdaterErrorCode::NetworkNotAvailable);
    }
    isDone = isRead || dontShowTip;
}

Routine BaseNode::DownloadVersionList(bool dontShowTip, bool& isDone) {
    const Asking asking = dontShowTip ? Asking::Never : Asking::NowAndThen;
    isDone = false;
    PatchRequest request = CheckUpdateRequest();
    co_await request.Send();

    if (!request.Error().empty() && !dontShowTip) {
        EnvirPackage::Ins->PeekServerList();
        Logger::Error("Download VersionList failed : {0}. Reason : {1}", request.Url(), request.Error());
        SwitchUpdateServer();
        co_await UpdaterTip::WaitShow(UpdaterErrorCode::NetworkNotAvailable);
        co_return;
    }

    const bool isAnswered = request.Error().empty();
    ServerVersion answer;
    const bool isRead = request.Use([&](BytesView bytes) { answer = ReadRecord<ServerVersion>(bytes); });
    if (isRead)
        Logger::Info("DownloadVersionList msg : {0}.", answer.msg);
    else if (isAnswered)
        Logger::Error("{0}", request.Error());

    if (answer.msg == "0" && answer.urllist) {
        TakeOver(*std::move(answer.urllist));
        failuresInARow = 0;
    } else {
        EnvirPackage::Ins->PeekServerList();
        co_await PauseAfterFailure(asking);
    }
    isDone = isRead;
}

Routine BaseNode::DownloadCRCFile(bool& isDone) {
    for (int attempt = 1; attempt <= MaxSilentFailures; ++attempt) {
        PatchRequest request(UpdateFileUrl("versioncrc.json"));
        co_await request.Send();

        isDone = request.Use([](BytesView bytes) {
            const VersionCRC list = ReadRecord<VersionCRC>(bytes);
            Logger::Info("DownloadCRCFile ok.");
            if (const auto& server = EntryMgr::Ins->serverminimal) server->crc = list.CRC;
        });
        if (isDone) co_return;

        Logger::Error("DownloadCRCFile information failed : {0}. Reason : {1}", request.Url(), request.Error());
        SwitchUpdateServer();
        co_await NextFrame();
    }
    co_await UpdaterTip::WaitShow(UpdaterErrorCode::NetworkNotAvailable);
}

Routine BaseNode::GetDownloadApkurl(PatchCheck& check) {
    constexpr int MaxAttempts = 3;
    VersionUpdate table;
    if (PackageInfo::Instance->isNewCheckUpdate) {
        if (const auto& server = EntryMgr::Ins->serverminimal) table.channel2apkurl = server->apklist;
    } else {
        for (int attempt = 1; attempt <= MaxAttempts; ++attempt) {
            PatchRequest request(UpdateFileUrl("apkurl.json"));
            co_await request.Send();
            if (request.Use([&](BytesView bytes) { table = ReadRecord<VersionUpdate>(bytes); })) break;

            Logger::Error("get apk url error : {0}. Reason : {1}", request.Url(), request.Error());
            if (attempt < MaxAttempts) co_await PauseAfterFailure(Asking::Never);
        }
    }

    const std::string subChannel = Login::CallNRVMethod("getUoSubChannelId", "", "");
    check = {PatchCheck::Result::NewPackage, 0, table.GetUrl(PackageInfo::Instance->GetPlatform() + subChannel)};
}

Routine BaseNode::CheckRemoveVersion() {
    bool isDone = false;
    if (!EntryMgr::Ins->minimal) co_await DownloadMiniVersionFiles(/*dontShowTip=*/true, isDone);
    if (!EntryMgr::Ins->minimal) {
        Logger::Error("download minimal failed.");
        co_return;
    }
    if (EntryMgr::Ins->remoteVersion) co_return;

    co_await DownloadRemoteVersion([](std::shared_ptr<VersionControl> read) { EntryMgr::Ins->remoteVersion = read; });
    if (!EntryMgr::Ins->remoteVersion) Logger::Error("[tryUpdaterWhilePlaying] download remote version fail");
}
} // namespace Game::Update
