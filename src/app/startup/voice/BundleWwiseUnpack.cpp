// Unpacking sound banks from their bundles.
#include "app/startup/bundles/StoredJson.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/voice/BundleWwise.h"
#include "core/Logger.h"
#include "engine/bundle/TextAsset.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/config/settings/Localization.h"
#include "game/package/Dir.h"
#include "game/ui/dialogs/MessageBox.h"

using namespace Engine;
using namespace Game;

namespace {
using Names = BundleWwise::Names;

constexpr std::int64_t MiB = 1024 * 1024;
// WriteBank counts bytes across entries and asks for an unload of unused assets when they reach
// this.
constexpr std::int64_t MaxBytesBetweenUnloads = 32 * MiB;
// The local record is written in stages, so that a long run frees the room of the bundles that it has unpacked.
constexpr std::int64_t MaxStageBytes = 80 * MiB;
constexpr std::int64_t MaxStageBytesToDelete = 64 * MiB;
constexpr float MaxSecondsBetweenFrames = 1;
constexpr float ProgressBeforeWriting = 0.18f;

// A patch deletes its sound bundles once they are unpacked; the package's may be older than that.
bool IsOutdated(const std::string& shippedBundle, const std::string& name) {
    // The hash comes last because it reads the whole file. A name that the storage doesn't list
    // never counts as outdated.
    return BundleTrust::Lists(name, Dir::storage()) && File::Exists(shippedBundle) &&
           !BundleTrust::IsCurrent(name, Sha256OfFile(shippedBundle), Dir::storage());
}

// A sound bundle, open for as long as this lives: the downloaded one, or else the package's.
class SoundBundle {
  public:
    Ref<Bundle> bundle; // null if it can't be opened
    std::string path;
    bool isDownloaded = false;

    SoundBundle(const std::string& downloadFolder, const std::string& name) {
        // A name that leads out of the folder is refused before a path is built from it. The
        // bundle stays null, which callers treat like a missing one.
        if (!Path::StaysBelow(name)) return;

        isDownloaded = File::Exists(downloadFolder + name);
        path = (isDownloaded ? downloadFolder : Dir::GetStreamingAssetsPath()) + name;
        if (!isDownloaded && IsOutdated(path, name)) return; // the next version check fetches it again

        std::string reason; // not logged: a voice that the player doesn't have is missing by design
        bundle = Bundle::Open(path, /*crc=*/0, /*start=*/0, &reason);
    }

    // A copy would unload the same bundle a second time.
    SoundBundle(const SoundBundle&) = delete;

    ~SoundBundle() {
        if (bundle) bundle->Unload(/*withObjects=*/true);
    }
};

// One run.
class Unpacker {
  public:
    // The list of failures is shared with the caller, who can read it after the run. Without one
    // the run makes its own, so that the other methods can add to it unchecked.
    explicit Unpacker(BundleWwise::UnpackOptions wanted) : options(std::move(wanted)) {
        if (!options.writeFailFiles) options.writeFailFiles = std::make_shared<Names>();
    }

    // Unpacks the entries in which the shipped record differs from the local one, then makes it
    // the local one, less the entries that didn't get through. Without a readable shipped record
    // it stops before it touches a bank or the local record.
    Routine Run() {
        const float start = Time::Real();
        Report(0.1f);
        Logger::Info("begin EnumDownloadAndPersistenceWwiseByBundle ");
        Report(0.12f);
        if (!ReadShippedRecord()) co_return;

        BundleWwise::StreamPath local = BundleWwise::LocalRecord();
        Report(0.16f);
        // Fills `entries` with what is new, changed or lost. The result is kept apart, since the
        // records can differ when no entry does, for instance in the root alone.
        isChanged = BundleWwise::DifferentStreamPath(local, shipped, /*isRemoveRedundantFile=*/false,
                                                     std::string(BundleWwise::BankBundleFolder), bankFolder,
                                                     /*isAddWwiseBytesSuffixAndBundleSuffix=*/true, entries);
        Logger::Info("EnumDownloadAndPersistenceWwiseByBundle timelen={0}", Time::Real() - start);
        Report(ProgressBeforeWriting);

        // Entries that the caller didn't ask for must end up in updateFailedFiles: WriteRecord
        // lists all others as unpacked, and a later run would pass them over.
        if (options.bundleNames) BundleWwise::ParseUnpackBundleName(*options.bundleNames, entries, updateFailedFiles);
        for (const auto& [key, bundleName] : entries) keys.push_back(key);
        if (!keys.empty()) co_await EnumUpdateBundlesAndWriteAsset();
        Report(1);
        // Needed when no stage was flushed, such as for a change of the root alone. After a flush
        // with the same content, the comparison in WriteRecord avoids a second write.
        WriteRecord(updateFailedFiles);
    }

  private:
    void Report(float progress) const { options.progressCall(progress, /*forceShow=*/false); }

    // Takes fractions: with 4 entries, halfway through the second is 1.5, so 0.18 + 0.82 / 4 * 1.5
    // = 0.4875. There must be at least one key.
    float ProgressAt(float entriesDone) const {
        return ProgressBeforeWriting + (1 - ProgressBeforeWriting) / static_cast<float>(keys.size()) * entriesDone;
    }

    bool ReadShippedRecord() {
        const SoundBundle record(downloadFolder, BundleWwise::GetRecordPathBundleName());
        if (!record.bundle) {
            Log::Info("d3");
            return false;
        }
        Report(0.14f);

        const Names paths = record.bundle->Paths();
        const auto asset = paths.empty() ? nullptr : record.bundle->Load<TextAsset>(paths[0]);
        std::optional<BundleWwise::StreamPath> read;
        if (asset) Log::Guard(record.path, [&] { read = Json::Read<BundleWwise::StreamPath>(asset->Text()); });
        if (!read) {
            Logger::Error("read recordjson bundle error.");
            // Once a broken download is gone, the next run turns to the package's record.
            if (record.isDownloaded) Log::Guard(record.path, [&] { File::Delete(record.path); }); // likewise
            return false;
        }

        shipped = std::move(*read);
        // Kept as they are, so that a record without gaps can be written byte for byte.
        shippedBytes = asset->Bytes();
        return true;
    }

    // Makes the shipped record the local one, but for these entries.
    bool WriteRecord(const Names& leftOut) try {
        if (leftOut.empty() && !isChanged) return true;

        BundleWwise::StreamPath record = shipped;
        for (const std::string& key : leftOut) record.Remove(key);
        const std::string rest = Json::Write(record);
        // This is just a view, so `rest` has to live until the write is done.
        const BytesView content = leftOut.empty() ? BytesView(shippedBytes) : Text::BytesOf(rest);
        // Voices that the player does without are left out at each start.
        if (File::Exists(recordPath) && std::ranges::equal(File::ReadBytes(recordPath), content)) return true;

        Folder::Create(bankFolder);
        File::WriteLast(recordPath, content);
        return true;
    } catch (const std::exception& error) {

        Logger::Error("write file failed. retry {0}  except:{1}", recordPath, error.what());
        options.writeFailFiles->push_back(recordPath);
        return false;
    }

    Routine EnumUpdateBundlesAndWriteAsset() {
        BundleWwise::UnloadUnusedAssets(options.unloadUnusedAssets);
        std::size_t next = 0;
        while (next < keys.size()) {
            co_await UnpackEntry(next);
            ++next;
            // With 35 MiB for each entry, the second passes the limit for deletion (70 > 64). If
            // no bundle is to be deleted, the third passes the one for the stage (105 > 80).
            const bool isStageFull = waitFileSize > MaxStageBytes || waitDelFileSize > MaxStageBytesToDelete;
            if (hasDiskFailed || (isStageFull && !FlushStage(next))) break;
        }

        // After an early end these are the entries that weren't reached, else none. They must be
        // added before the last flush, which then takes what to leave out from this list alone.
        updateFailedFiles.insert(updateFailedFiles.end(), keys.begin() + next, keys.end());
        if (!stage.empty()) FlushStage(keys.size());
        BundleWwise::UnloadUnusedAssets(options.unloadUnusedAssets);
        if (!deleteFiles.empty())
            Logger::Info("Delete updatefiles(num={0}): \n{1} ", deleteFiles.size(), Text::Join(deleteFiles, "\n"));
        Logger::Info("writefiles(num={0})", writtenCount);
        if (!options.writeFailFiles->empty()) co_await Updater::UnloadUnusedAssetsSync();
    }

    // Leaves the entry either in `stage`, for the next flush to record, or in updateFailedFiles,
    // which keeps it out of the record so that a later run tries it again. Its bundle stays open
    // through all the waits.
    Routine UnpackEntry(std::size_t index) {
        const std::string& key = keys[index];
        Report(ProgressAt(index));
        const SoundBundle source(downloadFolder, Text::Lower(entries.at(key)));
        const BundleWwise::WwiseInfo* info = shipped.wwiseInfos.Find(key);
        if (!source.bundle || !info) {
            updateFailedFiles.push_back(key);
            co_return;
        }

        entryFiles.clear();
        entryBytes = 0;
        co_await WriteFiles(index, source.bundle, source.path, info->depends);

        // Gives back the room of the files that this entry has already written. The one that
        // failed isn't among them, since WriteBank adds a file after its write has succeeded.
        if (hasDiskFailed) {
            for (const std::string& file : entryFiles) Log::Guard(file, [&] { File::Delete(file); });
            options.writeFailFiles->push_back(key);
        } else {
            writtenCount += entryFiles.size();
            waitFileSize += entryBytes;
        }

        // Counts distinct names: depends of {a, a} need one file, while {a, b} with a alone
        // written is one short.
        if (hasDiskFailed ||
            entryFiles.size() < OrderedSet<std::string>(info->depends.begin(), info->depends.end()).size()) {
            updateFailedFiles.push_back(key);
        } else if (options.isRemoveUpdateFile && source.isDownloaded) {
            // The bundle must outlive the writing of the record, so it is noted here and deleted
            // in FlushStage. The package's bundles are never noted.
            stage[key] = source.path;
            waitDelFileSize += entryBytes;
        } else {
            stage[key] = "";
        }
        co_await NextFrame();
    }

    // Takes copies, so that nothing it uses after a wait depends on the caller's variables.
    Routine WriteFiles(std::size_t index, Ref<Bundle> bundle, std::string bundlePath, Names depends) {
        const Names assets = bundle->Paths();
        if (assets.size() != depends.size())
            Log::Info(Text::Format("{0} deps.Count({1}) != abNames.Length {2}, deps:{3}, abNames:{4}", keys[index],
                                   depends.size(), assets.size(), Text::Join(depends, ","), Text::Join(assets, ",")));
        // Asset names are in lower case, but a file must be written as the record spells it.
        OrderedMap<std::string, std::string> byLowerName;
        for (const std::string& name : depends) byLowerName[Text::Lower(name)] = name;
        options.progressCall(ProgressAt(index + 0.5f), /*forceShow=*/true);

        for (std::size_t i = 0; i < assets.size() && bundle; ++i) {
            const auto asset = bundle->Load<TextAsset>(assets[i]);
            const std::string name = asset ? FileNameOf(assets[i], byLowerName, bundlePath) : "";
            if (!name.empty() && !WriteBank(name, asset->Bytes())) co_return;

            // With unloadUnusedAssets off it waits after every second asset (i = 1, 3, 5). In both
            // modes it waits once more than a second has passed since the last time.
            const bool isBehindTheGame = !options.unloadUnusedAssets;
            if ((isBehindTheGame && i % 2 == 1) || Time::Real() - lastWait > MaxSecondsBetweenFrames) {
                options.progressCall(ProgressAt(index + 0.5f + 0.5f * i / assets.size()), /*forceShow=*/true);
                lastWait = Time::Real();
                co_await NextFrame();
            }
        }
    }

    // Returns the file that the record lists for an asset, or logs that there is none and returns an empty name.
    std::string FileNameOf(std::string_view asset, const OrderedMap<std::string, std::string>& byLowerName,
                           const std::string& bundlePath) const {
        if (!asset.ends_with(BundleWwise::WwiseBytesSuffix)) {
            Log::Error("assetbundle name error." + bundlePath);
            return {};
        }

        // With the root "R\", the asset "r/c.bytes" loses its suffix and then "r/", and the "c"
        // that is left finds "C".
        asset.remove_suffix(BundleWwise::WwiseBytesSuffix.size());
        const std::string root = Text::Lower(Path::WithSlashes(shipped.root));
        if (asset.starts_with(root)) asset.remove_prefix(root.size());
        const std::string name = byLowerName.Get(asset);
        if (Path::StaysBelow(name)) return name;

        Log::Error("assetbundle error. abName:" + std::string(asset));
        return {};
    }

    // Returns false if the entry can't go on.
    bool WriteBank(const std::string& name, BytesView bytes) {
        const std::string file = Path::Below(bankFolder, name);
        try {
            Folder::Create(Path::FolderOf(file));
        } catch (const std::exception&) {
            // Unlike a failed write this leaves hasDiskFailed unset, so the entry is given up but
            // the run goes on.
            Logger::Error("Create Directory Failed. {0}", Path::FolderOf(file));
            return false;
        }

        try {
            BundleWwise::Write(file, bytes, /*checkDir=*/false);
        } catch (const std::exception& error) {
            Logger::Error("Write File{0} Failed. {1}", file, error.what());
            hasDiskFailed = true;
            return false;
        }

        entryFiles.Add(file);
        entryBytes += std::ssize(bytes);
        bytesSinceUnload += std::ssize(bytes);
        if (bytesSinceUnload >= MaxBytesBetweenUnloads) {
            bytesSinceUnload = 0;
            BundleWwise::UnloadUnusedAssets(options.unloadUnusedAssets);
        }
        return true;
    }

    // Records the entries before `next`, and only then deletes their bundles.
    bool FlushStage(std::size_t next) {
        // With keys a, b, c, d, `next` at 2 and a failed, this is a, c, d. The record then lists b
        // and whatever was up to date before.
        Names leftOut = updateFailedFiles;
        leftOut.insert(leftOut.end(), keys.begin() + next, keys.end());
        const bool isRecorded = WriteRecord(leftOut);

        // If the record wasn't written, the bundles stay and their keys count as failed. If it
        // was, a kill before a deletion merely leaves a bundle that is no longer needed.
        for (const auto& [key, bundlePath] : std::exchange(stage, {})) {
            if (!isRecorded)
                updateFailedFiles.push_back(key);
            else if (!bundlePath.empty() && Log::Guard(bundlePath, [&path = bundlePath] { File::Delete(path); }))
                deleteFiles.push_back(bundlePath);
        }
        waitFileSize = 0;
        waitDelFileSize = 0;
        return isRecorded;
    }

    // Must stay above downloadFolder, which is initialised from it: members are set up in the
    // order of their declaration. So must bankFolder above recordPath.
    BundleWwise::UnpackOptions options;
    const std::string downloadFolder = BundleWwise::GetLocalFolder(options.bundleRoot);
    const std::string bankFolder = Dir::storage() + BundleWwise::GetTwoLayerPlatformFolder();
    const std::string recordPath = bankFolder + std::string(BundleWwise::RecordWwiseFileName);

    BundleWwise::StreamPath shipped;
    Bytes shippedBytes;
    bool isChanged = false;
    BundleWwise::BundlesByKey entries; // to unpack
    Names keys;                        // theirs, in order
    Names updateFailedFiles;           // the keys that stay out of the local record
    bool hasDiskFailed = false;        // which ends the run

    // Of the entry at hand.
    OrderedSet<std::string> entryFiles;
    std::int64_t entryBytes = 0;

    // The entries that are written but not yet recorded, each with the bundle to delete then, if any.
    OrderedMap<std::string, std::string> stage;
    std::int64_t waitFileSize = 0;
    std::int64_t waitDelFileSize = 0;

    Names deleteFiles;
    std::size_t writtenCount = 0;
    std::int64_t bytesSinceUnload = 0;
    float lastWait = Time::Real();
};
} // namespace

// Keeps the Unpacker in its own frame, so that it lives through all the waits of Run.
Routine BundleWwise::EnumDownloadAndPersistenceWwiseByBundle(UnpackOptions options) {
    Unpacker unpacker(std::move(options));
    co_await unpacker.Run();
}

Routine BundleWwise::EnumUnpackFailInfoTip() {
    if (!Assets::IsInit()) co_return;

    // Shared with the callback of the dialog, which may outlive this routine.
    const auto isAnswered = std::make_shared<bool>(false);
    const auto onSure = [isAnswered] {
        Logger::Info("ui.wwiseparse.fail");
        *isAnswered = true;
    };
    MessageBox::HideDialog();
    MessageBox::Dialog(Localization::Get("ui.error"), Localization::Get("ui.wwiseparse.fail"),
                       Localization::Get("ui.sure"), onSure);
    MessageBox::SetIsOverlay(true);

    const float end = Time::Real() + unpackFailCloseTipTimeInv;
    while (!*isAnswered && Time::Real() < end) co_await NextFrame();
    if (!*isAnswered) MessageBox::HideDialog();
}
