#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/containers/OrderedSet.h"
#include "engine/io/File.h"
#include "engine/reflect/Describe.h"
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include <optional>

// Sound banks travel in bundles, one for each entry of a record, and are unpacked into the bank folder. The shipped
// record, in a bundle of its own, says what the bundles hold; the local one in the bank folder what has been unpacked.
class BundleWwise {
  public:
    using Names = std::vector<std::string>;
    using BundlesByKey = Engine::OrderedMap<std::string, std::string>;
    // Gets 0 to 1; `forceShow` says that files are being written.
    using ProgressCall = Engine::Callback<void(float progress, bool forceShow)>;

    struct WwiseInfo {
        std::string md5;        // carried only
        std::uint32_t size = 0; // carried only
        std::uint32_t flag = 0; // the update flag of the entry's bundle
        Names depends;          // its files, below the bank folder

        DESCRIBE(WwiseInfo, (), md5, size, flag, depends)
    };

    // A record, "RecordPath.json".
    struct StreamPath {
        std::string root;                                  // what the files' paths in the bundles begin with
        Engine::OrderedMap<std::string, std::string> path; // for each entry a value that changes with its content
        Engine::OrderedMap<std::string, WwiseInfo> wwiseInfos;

        void Remove(const std::string& key);

        DESCRIBE(StreamPath, (), root, path, wwiseInfos)
    };

    struct UnpackOptions {
        std::string bundleRoot;          // the folder of downloaded bundles, as a path or from Url
        bool isRemoveUpdateFile = false; // deletes a downloaded bundle once it is unpacked
        ProgressCall progressCall;
        bool unloadUnusedAssets = false;
        std::optional<Names> bundleNames;      // only these; without, all that have changed
        std::shared_ptr<Names> writeFailFiles; // gets the keys and paths that couldn't be written
    };

    static constexpr std::string_view WwiseDataFolder = "AutoAudio/";
    static constexpr std::string_view WwiseBytesSuffix = ".bytes";
    static constexpr std::string_view RecordWwiseFileName = "RecordPath.json";
    static constexpr std::string_view BundleSuffix = ".u";
    static constexpr std::string_view BankBundleFolder = "wwisedata/";

    static inline bool IsUseBundleWwise = true;
    static inline float unpackFailCloseTipTimeInv = 30; // seconds

    // Names. Folders end in "/".
    static std::string GetPlatformName();
    static std::string GetTwoLayerPlatformFolder(); // the bank folder, below the data folder
    static std::string GetBundleInfoName();
    static std::string GetRecordPathBundleName();
    static std::string GetWwiseSuffix(bool isAddWwiseBytesSuffixAndBundleSuffix);
    // Returns the local record, without the entries of which a file is gone.
    static StreamPath LocalRecord();
    // Returns the bundles whose sounds lie in the bank folder, by the local record.
    static Engine::OrderedSet<std::string> UnpackedBundles();
    // Turns a path in the data folder into a "file:///" address, and back; anything else stays as it is.
    static std::string Url(const std::string& path);
    static std::string GetLocalFolder(const std::string& bundleFolder);
    static std::string FormatFolder(std::string& folder);

    // Returns true if the records differ, and adds the bundles of the new and changed entries to `dicWwiseBundleName`.
    // Leaves in `oldRecord.path` the entries that vanished or changed; `isRemoveRedundantFile` deletes their files.
    static bool DifferentStreamPath(StreamPath& oldRecord, const StreamPath& newRecord, bool isRemoveRedundantFile,
                                    const std::string& wwiseUpdateFolder, const std::string& oldFileFullFolder,
                                    bool isAddWwiseBytesSuffixAndBundleSuffix, BundlesByKey& dicWwiseBundleName);
    // Moves the keys of all bundles but these to `updateFailedFiles`.
    static void ParseUnpackBundleName(const Names& bundleNames, BundlesByKey& dicWwiseBundleName,
                                      Names& updateFailedFiles);
    // Reports the bundles of a record file that are optional downloads, with their flags.
    static void SetUpdateFlag(const Engine::Callback<void(std::string, int)>& setFlagCall, std::string fileName,
                              bool isAddWwiseBytesSuffixAndBundleSuffix);

    // One run that brings the bank folder up to date. What fails is left out of the local record, for the next run.
    static Engine::Routine EnumDownloadAndPersistenceWwiseByBundle(UnpackOptions options);
    // Tells the player that sound couldn't be unpacked, and waits for his answer or the time-out.
    static Engine::Routine EnumUnpackFailInfoTip();

    // Passes on the name of the record's bundle in the manifest at an address; empty if it has none.
    static Engine::Routine EnumGetRecordJsonNameFromManifest(std::string bundleFolder, std::string ManifestName,
                                                             std::string recordJsonBundleName,
                                                             Engine::Callback<void(std::string)> call);
    // Copies the manifest at an address, and the bundles in which it differs from the saved one, into a folder.
    static Engine::Routine EnumUpdateManifestAssetBundles(std::string bundleFolder, std::string ManifestName,
                                                          std::string saveBundleFolder);

    // These throw if the file can't be written.
    static void Write(const std::string& file, Engine::BytesView content, bool checkDir);
    static void WriteFile(const std::string& fileName, Engine::File::Mode fileMode, Engine::BytesView data, int offset,
                          int len);
    static Engine::Bytes& IntToBytes(std::int32_t number, Engine::Bytes& lenBytes, int offset);
    static std::int32_t BytesToInt(Engine::BytesView lenBytes, int offset);
    static void UnloadUnusedAssets(bool unloadUnusedAssets);
};
