/*
 * Drives the start of the app up to the login, an update or a running map. DoEntry is the spine:
 * it loads the package settings, prepares the writable folder and opens the assets before it asks
 * for a patch. The result in PatchCheck picks the way on: a patch or a new package ends DoEntry
 * early, the other results lead to the client or server start. The coroutines share the local
 * version in EntryMgr and the flags isPermissionEnd and isNoticeEnd, which are set from outside
 * and polled here.
 */
#include "app/startup/entry/NoticeNode.h"
#include "app/startup/App.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "core/LogAlways.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"
#include "engine/scene/Scene.h"
#include "game/assets/Assets.h"
#include "game/audio/Audio.h"
#include "game/audio/SoundManager.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "game/utils/CrashUtils.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using Engine::NextFrame, Engine::Routine, Engine::Seconds, Engine::Until;
using Online::FightConfig;

namespace {
constexpr int OptionalProtectedGroup = 5; // its bundles may be missing

constexpr int UsualMusic = 1;
constexpr int EnglishMusic = 1100;
constexpr int KoreanMusic = 1078;
constexpr int MaxMusicTries = 4;
constexpr float MusicDelaySeconds = 0.1f;
constexpr float MusicRetrySeconds = 0.2f;
constexpr int LoginMusicGirl = 100;

PackageInfo& Package() { return *PackageInfo::Instance; }

// Must be evaluated anew at each use, since enableUpdate can change between the call in DoEntry
// and the one in SkipStartUpdate.
bool IsUpdateEnabled() { return App::UseBundle && !FightConfig::IsServerStart() && Package().enableUpdate; }

Routine OpenAssets(std::shared_ptr<IVersionControl> manifest) {
    // The flag is held by a shared pointer, so the callback can still write to it if this
    // coroutine is gone by then.
    const auto isOpen = std::make_shared<bool>(false);
    Assets::Initialize(std::move(manifest), [isOpen] {
        App::OnPrepared();
        *isOpen = true;
    });
    co_await Until([&] { return *isOpen; });
}

void RecomputeHash(const std::string& name, BundleNode& node) {
    // The CRC is stored as decimal text: a value of 255 becomes "255", not "ff".
    node.hash = std::to_string(Engine::Crc32OfFile(Dir::Storage() + name));
    if (!Package().disablegm) Logger::Info("重新计算文件crc值: {0} {1}", name, node.hash);
}
} // namespace

void NoticeNode::OnEnter() {
    // The flag is static and outlives the node, so it is reset here, or a value from an earlier
    // pass through the flow would remain.
    IsStartUpdate = false;
    EntryMgr::Ins->Start(EntryMgr::Guarded(DoEntry()));
}

bool NoticeNode::IsEntryScene() { return Engine::Scene::Active()->Name() == "Entry"; }

Routine NoticeNode::DoEntry() {
    co_await PackageInfo::Load();
    InitThirdSdkByPlatform();
    // The room server needs the tables and scripts in its folder. It has nobody to ask if they can't be written.
    if (!FightConfig::IsServerStart())
        co_await OnInit();
    else
        co_await (Package().isNewPack ? InstallBundleStates() : OnInitOldPack());

    co_await (Package().isNewPack ? InitAssetsNew() : InitAssets());
    co_await Until([this] { return !IsEntryScene() || FightConfig::IsServerStart() || isPermissionEnd; });

    CrashUtils::SetFaultwatchContext("updater-EntryNoticeNode");
    // Taken before the check, which can clear enableUpdate. SkipStartUpdate gets this value and
    // can tell updating that was switched off just now from updating that was off all along.
    const bool isAsked = IsUpdateEnabled() && Package().enableStartUpdate;
    PatchCheck check;
    if (isAsked) co_await CheckStartVersion(check);

    switch (check.result) {
    case PatchCheck::Result::NotMade:
        co_await SkipStartUpdate(/*changedUpdate=*/isAsked);
        break;
    case PatchCheck::Result::UpToDate:
        break;
    case PatchCheck::Result::Patch:
        co_await BeginStartUpdate();
        co_return;
    case PatchCheck::Result::NewPackage:
        co_await WaitForNotices();
        ShowNewPackageTip(check.packageUrl);
        co_return;
    }

    co_await (FightConfig::IsServerStart() ? DoServerInit() : DoClientInit());
}

// Another scene than the entry scene has no screen that would ever end them.
Routine NoticeNode::WaitForNotices() {
    co_await Until([this] { return isNoticeEnd || !IsEntryScene(); });
}

void NoticeNode::InitThirdSdkByPlatform() {
    if (Package().langType != LangType::ja_JP) return;
    // A failure is only logged. If it got out, it would end DoEntry before the folder and the
    // assets are ready.
    try {
        Utils::InitAdjustEvent();
    } catch (const std::exception& error) {
        Logger::Error("InitThirdSdkByPlatform:{0}", error.what());
    }
}

Routine NoticeNode::InitAssets() {
    if (App::UseBundle)
        co_await LoadLocalVersion([](std::shared_ptr<VersionControl> local) {
            // A local version that can't be loaded becomes an empty one instead of null, so later
            // steps still have a manifest to search.
            EntryMgr::Ins->SetLocalVersion(local ? std::move(local) : std::make_shared<VersionControl>());
        });
    co_await OpenAssets(EntryMgr::Ins->localVersion());
}

Routine NoticeNode::InitAssetsNew() {
    LogAlways("InitAssetsNew");
    const auto bundles = BuildBundleMgr::Create();
    EntryMgr::Ins->buildBundleMgr = bundles;
    bundles->Init();
    co_await OpenAssets(bundles->bundleStateAll);
    co_await NextFrame();
}

// The check-update service may turn updating off, which ends this early.
Routine NoticeNode::CheckStartVersion(PatchCheck& check) {
    // BeginStartUpdate adds to this total, so it has to start from zero.
    progress().NeedDownload = 0;
    // Both loops repeat until EntryMgr holds the answer, which the code after them relies on.
    // dontShowTip is worked out at each try, so tips can appear as soon as the notices have ended,
    // even if the first try came earlier.
    if (Package().isNewCheckUpdate) {
        while (!EntryMgr::Ins->serverminimal) co_await AskCheckUpdateService();
        if (!Package().enableUpdate) co_return;
        co_await RunUntilDone(DownloadCRCFile);
    } else {
        while (!EntryMgr::Ins->minimal)
            co_await RunUntilDone(
                [this](bool& isDone) { return DownloadMiniVersionFiles(/*dontShowTip=*/!isNoticeEnd, isDone); });
    }
    co_await UpdateDownloadSize(check);
}

Routine NoticeNode::AskCheckUpdateService() {
    return RunUntilDone([this](bool& isDone) { return DownloadVersionList(/*dontShowTip=*/!isNoticeEnd, isDone); });
}

Routine NoticeNode::BeginStartUpdate() {
    co_await UpdaterIntroduce::DownloadIntroJson();
    // The assignment also yields the new total: 5000000 bytes of patch and 200000 of intro files
    // make bytes 5200000, the figure that goes to the crash context and the event.
    const std::int64_t bytes = progress().NeedDownload += UpdaterIntroduce::GetNeedDownLoadSize();
    CrashUtils::SetDownloadState(Utils::GetByteDesc2(bytes));

    co_await WaitForNotices();
    if (Entry::Ins) Entry::Ins->Begin(/*isUpdate=*/true);
    // This path doesn't get to App::InitSystems() in DoClientInit, so sound is started here, ahead
    // of EnumPlayMusic.
    Audio::Initialize();
    co_await NextFrame();
    SoundManager::Initialize();
    co_await NextFrame();
    co_await EnumPlayMusic();

    Entry::TryShowIntro();
    App::AppFlysEventKR("gameevent_32", std::to_string(bytes));
    co_await ShowDownloadTip();

    // Set before Goto, so that the flag is right however soon the next node is entered.
    IsStartUpdate = true;
    EntryMgr::Ins->Goto(ENodeType::Update);
}

Routine NoticeNode::SkipStartUpdate(bool changedUpdate) {
    // With updating off, the sounds are unpacked and only then is the CRC mark set: an interrupted
    // run does it again, a finished one skips both branches at the next start. The build version
    // is filled in only where none is stored, so a known one isn't overwritten.
    if (!Package().enableUpdate && !UpdaterDB::IsCheckCRC()) {
        const auto local = EntryMgr::Ins->localVersion();
        if (changedUpdate && local && UpdaterDB::GetBuildVersion().empty())
            UpdaterDB::SetBuildVersion(local->GetVersionString());

        const auto onUnpacked = [changedUpdate] {
            if (changedUpdate) Logger::Info("buildversion is 0. completed unpack wwise~");
        };
        co_await Updater::EnumPersistenceWwiseByBundle(std::nullopt, /*changedState=*/true, /*canShowProgress=*/true,
                                                       onUnpacked);
        UpdaterDB::SetCheckCRCOK(true);
    } else if (IsUpdateEnabled()) {
        if (Package().isNewCheckUpdate && !EntryMgr::Ins->serverminimal) co_await AskCheckUpdateService();
        if (Package().langType == LangType::zh_TC) co_await WaitForNotices();
    }
}

Routine NoticeNode::EnumPlayMusic() {
    const LangType language = Package().langType;
    if (language == LangType::en_US || language == LangType::ko_KR) {
        const int music = language == LangType::en_US ? EnglishMusic : KoreanMusic;
        co_await Seconds(MusicDelaySeconds);
        // A result of 0 counts as failure. If all 4 tries fail, the waits add up to 0.1 + 4 * 0.2
        // = 0.9 seconds, and the flow goes on without music.
        for (int tries = 0; tries < MaxMusicTries && Audio::PlayMusic(music) == 0; ++tries) {
            co_await Seconds(MusicRetrySeconds);
            Logger::Warn("Audio.PlayMusic {0} failed.", music);
        }
    } else {
        Audio::PlayMusic(UsualMusic);
    }
    Audio::SetLoginBGMusicState(/*serverId=*/-1, LoginMusicGirl);
}

Routine NoticeNode::DoClientInit() {
    co_await CheckCRC(EntryMgr::Ins->localVersion());
    co_await App::InitSystems();

    // The systems have been started behind the notices, so the login can follow as soon as these
    // end.
    if (IsEntryScene()) {
        co_await WaitForNotices();
        EntryMgr::Ins->Goto(ENodeType::Login);
        co_return;
    }

    // Nothing below uses EntryMgr or the fields of this node any more, and added code must keep to
    // that.
    EntryMgr::Destroy();
    Map::InitSingle();
    Map::current->EnterGame();
}

// The room server stops after its subsystems: it waits for no notices and goes to no login.
Routine NoticeNode::DoServerInit() {
    co_await App::InitSubSystems4Server();
    co_await NextFrame();
    EntryMgr::Destroy();
}

// This only makes the next comparison fetch what differs. Whether a bundle may be opened is up to its signature.
Routine NoticeNode::CheckCRC(std::shared_ptr<VersionControl> ctrl) {
    // Reconcile has then set these hashes to Absent to have the bundles fetched. Recomputing them
    // would overwrite that mark.
    if (hasCheckBundle || !ctrl) co_return;

    for (const std::string& name : CheckBundles) {
        BundleNode* node = ctrl->GetBundleNode(name);
        if (!node) continue;

        if (Engine::File::Exists(Dir::Storage() + name)) {
            // The guard keeps a failure to one bundle: its hash stays as it was and the loop goes
            // on. The pause after it spreads the reading of whole files over several frames.
            Engine::Log::Guard(name, [&] { RecomputeHash(name, *node); });
            co_await NextFrame();
        } else if (node->flag != OptionalProtectedGroup) {
            // The mark makes a missing file count as different. A missing bundle of the optional
            // group keeps its manifest hash and so isn't reported as changed.
            node->hash = BundleNode::Absent;
        }
    }
}
} // namespace Game::Update
