// The first run of a package: brings the writable folder in line with what the package ships.
#include "app/startup/App.h"
#include "app/startup/bundles/BuildBundleDownloadMgr.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/entry/NoticeNode.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/UpdaterCommon.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "core/LogAlways.h"
#include "engine/io/File.h"
#include "engine/io/Settings.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "game/package/ShippedFile.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using namespace Engine;
using Names = NoticeNode::Names;
using Def = BuildBundleDef;

namespace {
// Keys of the settings. The two flags are 0 while their work is due, and 1 once all of it has succeeded.
const std::string LastPackTime = "Flow_LastPackTime";
const std::string IsFirstEntry = "Flow_IsFirstEntry";
const std::string IsUnpackAudio = "Flow_IsUnpackAudio";

// Lists of bundles in the package.
constexpr std::string_view InitFilesName = "init_files.txt";
constexpr std::string_view FirstFileName = "first_files.txt";
constexpr std::string_view Allin_FirstUnpackSoundFileName = "allin_firstunpacksound.txt";

PackageInfo& ThisPackage() { return *PackageInfo::Instance; }

bool IsAnotherPackage() { return ThisPackage().time != Settings::GetText(LastPackTime); }

bool ShipsEverything() {
    return ThisPackage().packType == EPackType::AllIn || ThisPackage().packType == EPackType::DontUpdate;
}

void SetFlag(const std::string& key, int value) {
    Settings::SetInt(key, value);
    Settings::Save();
}

bool WasRead(const ShippedFile& file) {
    if (!file.IsRead()) Logger::Warn("Faild to read {0}.", file.Address());
    return file.IsRead();
}

// The disk is full or read-only, most likely. It ends the attempt, and the player is asked.
[[noreturn]] void FailToWrite(const std::string& name) { throw Error("can't write " + name + " into the data folder"); }

// Returns true if nothing has failed. Otherwise logs an error, since a shipped package drops WasRead's warnings.
bool CheckWhole(const Names& failed) {
    if (!failed.empty())
        Logger::Error("Can't install {0} from the package; the next start tries again.", Text::Join(failed, ", "));
    return failed.empty();
}

Routine ReadList(std::string_view name, Names& names, Names& failed) {
    const ShippedFile list(name);
    co_await list;
    if (WasRead(list))
        names = list.Lines();
    else
        failed.emplace_back(name);
}

// Unpacks the sounds that the entry screen needs. A package that lists none has none.
Routine UnpackFirstSounds() {
    std::optional<Names> soundBundles;
    Names missingList;
    if (ShipsEverything()) co_await ReadList(Allin_FirstUnpackSoundFileName, soundBundles.emplace(), missingList);
    co_await Updater::EnumPersistenceWwiseByBundle(soundBundles, /*changedState=*/false, /*canShowProgress=*/false);
}

// What the new package ships takes the place of downloaded copies; all other downloads are kept. Returns the names of
// the replaced bundles.
Names MergeStates(BundleStateAll& stored, const BundleStateAll::States& shipped) {
    for (const auto& state : stored.lstBundleState) state->storePos = BundleStorePos::PersistentDataPath;

    Names replaced;
    for (const auto& state : shipped) {
        const auto known = stored.GetBundleStateByName(state->bundleID);
        if (state->storePos != BundleStorePos::StreamingAssets) {
            if (known) known->storePos = state->storePos;
        } else if (known) {
            *known = *state;
            replaced.push_back(state->bundleID);
        } else {
            stored.AddBundle(state);
        }
    }
    return replaced;
}

// The package's own state takes its place, and the next version check enters the downloaded bundles again.
void DropDamagedState() {
    const std::string path = Def::PathOf(Def::BundleStateName);
    const auto check = [&] {
        if (!BundleStateListSeriallizer::CheckCRC(File::ReadBytes(path))) throw Error("it is damaged");
    };
    if (File::Exists(path) && !Log::Guard(path, check)) File::Delete(path);
}

// Returns false if the merged state can't be saved.
bool SaveMergedStates(BundleStateAll& stored, BytesView shippedFile) {
    ByteStream shipped(Bytes(shippedFile.begin(), shippedFile.end()));
    for (const std::string& name : MergeStates(stored, BundleStateListSeriallizer::LoadFromStram(shipped)))
        File::Delete(Def::PathOf(name));

    LogAlways("update bundle state.");
    return BundleStateListSeriallizer::SaveToBinaryFile(stored.lstBundleState, Def::PathOf(Def::BundleStateName));
}

// Unpacks a pack that the package ships.
Routine UnpackShipped(std::string name, Names& failed) {
    const ShippedFile pack(std::string(Def::Bundles) + name);
    co_await pack;
    if (!WasRead(pack) || !BuildBundlePack::Unpack(pack.Bytes(), BuildBundleDownloadMgr::GetAudioStoragePath()))
        failed.push_back(name);
}

// Unpacks a downloaded pack again. A damaged one is deleted, so that the next version check fetches it. Returns false
// after a logged failure.
bool UnpackDownloaded(const std::string& name) {
    bool isUnpacked = true;
    const auto unpack = [&] {
        if (BundleTrust::IsDamaged(name, Def::Storage()))
            File::Delete(Def::PathOf(name));
        else
            isUnpacked = BuildBundlePack::UnpackFile(Def::PathOf(name), BuildBundleDownloadMgr::GetAudioStoragePath());
    };
    return Log::Guard(name, unpack) && isUnpacked;
}

// Returns true if no file of the sound pack is missing or cut off, or there is no such pack.
bool AreSoundsWhole(const std::string& packFile) {
    bool areWhole = false;
    Log::Guard(packFile, [&] {
        areWhole = !File::Exists(packFile) ||
                   BuildBundlePack::IsUnpacked(packFile, BuildBundleDownloadMgr::GetAudioStoragePath());
    });
    return areWhole;
}

// Unpacks the sound packs whose files aren't whole, and with `isNewPackage` all that the package ships.
Routine UnpackSounds(bool isNewPackage, Names& failed) {
    const auto states = BuildBundleMgr::LoadBundleStateAll();
    for (const auto& state : states->lstBundleState) {
        if (state->fileType != FileType::Package) continue;

        const std::string& name = state->bundleID;
        if (state->storePos == BundleStorePos::StreamingAssets) {
            const std::string shipped = Dir::GetStreamingAssetsPath().append(Def::Bundles).append(name);
            if (isNewPackage || !AreSoundsWhole(shipped)) co_await UnpackShipped(name, failed);
        } else if (!AreSoundsWhole(Def::PathOf(name)) && !UnpackDownloaded(name)) {
            failed.push_back(name);
        }
    }
}
} // namespace

bool NoticeNode::IsFirstStartup() { return Settings::GetText(LastPackTime).empty(); }

Routine NoticeNode::OnInit() {
    while (!hasInstalled) {
        co_await TryInit();
        if (!hasInstalled) co_await UpdaterTip::WaitShow(UpdaterErrorCode::CantWrite);
    }
    Dir::SetBaseUpdateUrl(ThisPackage().PeekUrl());
}

Routine NoticeNode::TryInit() try {
    co_await (ThisPackage().isNewPack ? OnInitNewPack() : OnInitOldPack());
    hasInstalled = true;
} catch (const std::exception& error) {

    Log::Exception(error);
}

Routine NoticeNode::CopyFiles(Names files, Names& failed) {
    for (const std::string& entry : files) {
        const std::string name = Text::Trim(entry);
        if (name.empty()) continue;

        const ShippedFile file(name);
        co_await file;
        if (!WasRead(file)) {
            failed.push_back(name);
            continue;
        }

        const std::string target = Path::Below(Dir::storage(), name);
        Logger::Info("CopyFromStreamingAsset {0} {1}", name, target);
        if (!SaveFile(target, file.Bytes())) FailToWrite(name);
    }
}

// Old-style packages

Routine NoticeNode::OnInitOldPack() {
    UpdaterDB::Initialize();
    if (!App::UseBundle) co_return;

    VersionControl::CheckOldVersion();
    if (IsAnotherPackage() || !CheckFileIntegrity()) {
        Settings::SetInt(IsFirstEntry, 0);
        Settings::SetText(LastPackTime, ThisPackage().time);
        UpdaterDB::SetCheckCRCOK(false);
        Settings::Save();
        LogAlways("set IsFirstEntry 0");
    }
    if (Settings::GetInt(IsFirstEntry) == 0) co_await RunFirstEntry();
}

bool NoticeNode::CheckFileIntegrity() {
    for (const std::string& name : Utils::MergeArray({VersionControl::FileName}, CheckBundles)) {
        const bool isBundle = name != VersionControl::FileName;
        if (File::Exists(Dir::storage() + name) && !(isBundle && BundleTrust::IsDamaged(name, Dir::storage())))
            continue;
        LogAlways("--> Dir.storage not countains file: {0}, do init.", name);
        return false;
    }
    return true;
}

// The package's manifest is reconciled in memory and written last, so that an interrupted run finds the old one again.
Routine NoticeNode::RunFirstEntry() {
    std::shared_ptr<VersionControl> persistVersion;
    const auto keep = [&](std::shared_ptr<VersionControl> version) { persistVersion = std::move(version); };
    if (File::Exists(Dir::storage() + VersionControl::FileName))
        co_await UpdaterCommon::LoadVersion("", keep, /*isLocal=*/true, VersionControl::FileName);

    LogAlways("get IsFirstEntry 0");
    const ShippedFile manifest(VersionControl::FileName);
    co_await manifest;
    const auto local = WasRead(manifest) ? VersionControl::FromBytes(manifest.Bytes()) : nullptr;

    Names failed;
    if (local) {
        co_await CopyFromStreamingAsset(*local, failed);
        Reconcile(*local, persistVersion.get());
    }
    if (!local)
        failed.emplace_back(VersionControl::FileName);
    else if (!local->SaveToStorage())
        FailToWrite(std::string(VersionControl::FileName));
    if (local) co_await UnpackFirstSounds();
    if (CheckWhole(failed)) SetFlag(IsFirstEntry, 1);
}

Routine NoticeNode::CopyFromStreamingAsset(VersionControl& local, Names& failed) {
    Names listed;
    if (!ShipsEverything())
        co_await ReadList(ThisPackage().packType == EPackType::Login ? InitFilesName : FirstFileName, listed, failed);
    for (const std::string& name : listed) streamingBundles.Add(name);

    Names files;
    for (const auto& [name, node] : local.abinfo) {
        if (ShipsEverything() && node.instream) streamingBundles.Add(name);
        if (name.ends_with("__mp4.u")) files.push_back(name);
    }

    // A package need not ship films and intro files: the updater fetches what is missing.
    Names missingMedia;
    if (UpdaterIntroduce::IsOpen(PackageInfo::Instance)) files = Utils::MergeArray(files, UpdaterIntroduce::lstFiles());
    co_await CopyFiles(CheckBundles, failed);
    co_await CopyFiles(files, missingMedia);
}

void NoticeNode::Reconcile(VersionControl& local, const VersionControl* persistVersion) {
    for (auto& [name, node] : local.abinfo) {
        const BundleNode* before = persistVersion ? persistVersion->GetBundleNode(name) : nullptr;
        const bool hasChanged = before && before->hash != node.hash;
        if (streamingBundles.contains(name)) {
            if (hasChanged) DeleteBundle(name);
            continue;
        }

        // Sound bundles are deleted once they are unpacked.
        const bool isThere = name.starts_with("wwisedata/") || File::Exists(Dir::storage() + name);
        if (!before || hasChanged || !isThere) node.hash = BundleNode::Absent;
        node.updated = true;
    }

    if (!UpdaterDB::HasCheckCRC() && ThisPackage().langType == LangType::ja_JP) {
        for (const std::string& name : CheckBundles)
            if (BundleNode* node = local.GetBundleNode(name)) node->hash = BundleNode::Absent;
        hasCheckBundle = true;
        UpdaterDB::SetHasCheckCRC();
    }

    UpdaterDB::SetCompletedBuildVersion(local.buildVersion);
    if (UpdaterIntroduce::IsOpen(PackageInfo::Instance)) Logger::Info("ignore buildversion");
    local.buildVersion = 0;
    LogAlways("local.buildVersion = {0}", local.buildVersion);
}

void NoticeNode::DeleteBundle(const std::string& name) {
    if (!Utils::IsContains(CheckBundles, name)) File::Delete(Path::Below(Dir::storage(), name));
}

// New-style packages

Routine NoticeNode::OnInitNewPack() {
    co_await InstallBundleStates();
    const bool isNewPackage = Settings::GetInt(IsUnpackAudio) == 0;
    Names failed;
    co_await UnpackSounds(isNewPackage, failed);
    if (CheckWhole(failed) && isNewPackage) SetFlag(IsUnpackAudio, 1);
}

// The stored state is replaced only by the merged one, and the package's time is stored last: whenever the app is
// ended, the next start still knows all downloads.
Routine NoticeNode::InstallBundleStates() {
    const auto isStored = [](const std::string& name) { return File::Exists(Dir::Storage() + name); };
    const bool hasChanged = App::UseBundle && IsAnotherPackage();
    DropDamagedState();
    if (!hasChanged && std::ranges::all_of(BuildBundleMgr::ConstFiles, isStored)) co_return;

    const auto stored = BuildBundleMgr::LoadBundleStateAll();
    const bool isMerged = !stored->lstBundleState.empty();
    const std::string stateFile = std::string(Def::Bundles).append(Def::BundleStateName);
    Names files = BuildBundleMgr::ConstFiles;
    if (isMerged) std::erase(files, stateFile);

    Names failed;
    co_await CopyFiles(files, failed);
    if (isMerged) {
        const ShippedFile shipped(stateFile);
        co_await shipped;
        if (!WasRead(shipped))
            failed.push_back(stateFile);
        else if (!SaveMergedStates(*stored, shipped.Bytes()))
            FailToWrite(stateFile);
    }
    if (!CheckWhole(failed) || !hasChanged) co_return;

    Settings::SetText(LastPackTime, ThisPackage().time);
    Settings::SetInt(IsFirstEntry, 1);
    SetFlag(IsUnpackAudio, 0);
}
} // namespace Game::Update
