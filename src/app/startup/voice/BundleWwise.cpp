// The names and records of sound banks.
#include "app/startup/voice/BundleWwise.h"
#include "app/startup/bundles/StoredJson.h"
#include "core/Logger.h"
#include "engine/bundle/Resources.h"
#include "engine/io/ByteStream.h"
#include "engine/reflect/Register.h"
#include "engine/sound/Banks.h"
#include "engine/text/Json.h"
#include "game/package/Dir.h"

using namespace Engine;
using Game::Dir, Game::Logger;
REGISTER(BundleWwise::WwiseInfo, BundleWwise::StreamPath)

constexpr std::string_view FileScheme = "file:///";
constexpr std::uint32_t FirstOptionalFlag = 2;

// Names

std::string BundleWwise::GetPlatformName() { return std::string(Sound::PlatformName); }

std::string BundleWwise::GetTwoLayerPlatformFolder() { return std::string(WwiseDataFolder) + GetPlatformName() + "/"; }

std::string BundleWwise::GetBundleInfoName() { return "WwiseData"; }

// Builds "WwiseData/RecordPath.json.bytes", then turns it into
// "wwisedata/recordpath_json_bytes.u". The suffix is added last, or its dot would become an
// underscore as well.
std::string BundleWwise::GetRecordPathBundleName() {
    const std::string asset = Text::Format("{0}/{1}{2}", GetBundleInfoName(), RecordWwiseFileName, WwiseBytesSuffix);
    return Text::Lower(Text::Replace(asset, ".", "_")).append(BundleSuffix);
}

BundleWwise::StreamPath BundleWwise::LocalRecord() {
    const std::string folder = Dir::storage() + GetTwoLayerPlatformFolder();
    // Without a readable record an empty one is used, so each shipped entry counts as new.
    StreamPath record =
        Game::ReadStoredJson<StreamPath>(folder + std::string(RecordWwiseFileName)).value_or(StreamPath());
    // Names for which StaysBelow is false are not looked up, and so don't count as gone.
    const auto isGone = [&](const std::string& name) { return Path::StaysBelow(name) && !File::Exists(folder + name); };
    // Walks a copy, because Remove erases from the same map. One missing file is enough to drop
    // the whole entry, and DifferentStreamPath then asks for its bundle again.
    for (const auto& [key, info] : OrderedMap(record.wwiseInfos))
        if (std::ranges::any_of(info.depends, isGone)) record.Remove(key);
    return record;
}

OrderedSet<std::string> BundleWwise::UnpackedBundles() {
    OrderedSet<std::string> names;
    // A key "Voice/A" gives "wwisedata/voice/a.u".
    for (const auto& [key, version] : LocalRecord().path)
        names.Add(Text::Lower(std::string(BankBundleFolder) + key).append(BundleSuffix));
    return names;
}

std::string BundleWwise::GetWwiseSuffix(bool isAddWwiseBytesSuffixAndBundleSuffix) {
    // Covers only the bundle suffix; SetUpdateFlag adds ".bytes" to the record's file name itself.
    return std::string(isAddWwiseBytesSuffixAndBundleSuffix ? BundleSuffix : "");
}

std::string BundleWwise::Url(const std::string& path) {
    // An address that has the scheme already is left alone, so calling this twice does no harm.
    const bool needsScheme = path.find(Path::DataFolder()) != path.npos && path.find(FileScheme) == path.npos;
    return needsScheme ? std::string(FileScheme) + path : path;
}

std::string BundleWwise::GetLocalFolder(const std::string& bundleFolder) {
    const std::string withSlashes = Path::WithSlashes(bundleFolder);
    for (const std::string& known : {Path::DataFolder(), Path::AppFolder()})
        if (const auto at = withSlashes.find(Path::WithSlashes(known)); at != withSlashes.npos)
            return bundleFolder.substr(at);
    return bundleFolder;
}

std::string BundleWwise::FormatFolder(std::string& folder) {
    // Changes the caller's string and returns a copy of it; a slash at the end isn't doubled.
    folder = Path::WithSlashes(folder);
    if (!folder.ends_with('/')) folder += '/';
    return folder;
}

// Records

void BundleWwise::StreamPath::Remove(const std::string& key) {
    // Both maps go by the same keys and must lose the entry together, since other methods take a
    // key from one and look it up in the other.
    path.erase(key);
    wwiseInfos.erase(key);
}

static void DeleteFilesOf(const BundleWwise::StreamPath& record, const std::string& folder) {
    Logger::Info("remove file's num: {0}", record.path.size());
    for (const auto& [key, value] : record.path)
        for (const std::string& name : record.wwiseInfos.Get(key).depends) {
            // A record's names are not trusted to stay in the bank folder: those that fail
            // StaysBelow are never deleted.
            if (!Path::StaysBelow(name) || !File::Exists(folder + name)) continue;
            File::Delete(folder + name);
            Logger::Info("remove file: {0}", folder + name);
        }
}

bool BundleWwise::DifferentStreamPath(StreamPath& oldRecord, const StreamPath& newRecord, bool isRemoveRedundantFile,
                                      const std::string& wwiseUpdateFolder, const std::string& oldFileFullFolder,
                                      bool isAddWwiseBytesSuffixAndBundleSuffix, BundlesByKey& dicWwiseBundleName) {
    // A new root alone counts as a difference, although it adds no bundle.
    bool isChanged = oldRecord.root != newRecord.root;
    for (const auto& [key, value] : newRecord.path) {
        // Equal entries leave the old record, so that the rest is what must go. With old a=1, b=2,
        // c=3 and new a=1, b=5, d=4, the bundles of b and d are added, and b and c remain.
        if (const std::string* old = oldRecord.path.Find(key); old && *old == value) {
            oldRecord.path.erase(key);
            continue;
        }
        dicWwiseBundleName[key] = wwiseUpdateFolder + key + GetWwiseSuffix(isAddWwiseBytesSuffixAndBundleSuffix);
        isChanged = true;
    }

    if (isRemoveRedundantFile) DeleteFilesOf(oldRecord, oldFileFullFolder);
    // The second test catches entries that only vanished, for which the loop sets nothing.
    return isChanged || !oldRecord.path.empty();
}

void BundleWwise::ParseUnpackBundleName(const Names& bundleNames, BundlesByKey& dicWwiseBundleName,
                                        Names& updateFailedFiles) {
    OrderedSet<std::string> wanted;
    for (const std::string& name : bundleNames) {
        // Reduces a name to its bare key: "wwisedata/Voice/A.u" becomes "voice/a". Lower case
        // comes first, because the folder's name is matched in lower case.
        std::string key = Text::Replace(Text::Lower(name), BankBundleFolder, "");
        if (key.ends_with(BundleSuffix)) key.resize(key.size() - BundleSuffix.size());
        wanted.Add(key);
    }

    // Walks a copy, since entries are erased. Only the comparison ignores case; the failed keys
    // keep their own spelling.
    for (const auto& [key, bundle] : BundlesByKey(dicWwiseBundleName)) {
        if (wanted.contains(Text::Lower(key))) continue;
        dicWwiseBundleName.erase(key);
        updateFailedFiles.push_back(key);
    }
}

void BundleWwise::SetUpdateFlag(const Callback<void(std::string, int)>& setFlagCall, std::string fileName,
                                bool isAddWwiseBytesSuffixAndBundleSuffix) {
    if (isAddWwiseBytesSuffixAndBundleSuffix && !fileName.ends_with(WwiseBytesSuffix)) fileName += WwiseBytesSuffix;
    if (!File::Exists(fileName)) {
        Log::Error("dont find file:" + fileName);
        return;
    }
    const auto record = Json::Read<StreamPath>(File::ReadText(fileName));
    if (!record) {
        Log::Error("Wwise Set Update Flag Failed");
        return;
    }

    const std::string suffix = GetWwiseSuffix(isAddWwiseBytesSuffixAndBundleSuffix);
    // Entries with flag 0 or 1 are not reported.
    for (const auto& [key, value] : record->path)
        if (const std::uint32_t flag = record->wwiseInfos.at(key).flag; flag >= FirstOptionalFlag)
            setFlagCall(Text::Lower(std::string(BankBundleFolder) + key + suffix), static_cast<int>(flag));
}

// Files

static void CreateFolderOf(const std::string& file) {
    // A bare file name has no folder to create.
    if (const std::string folder = Path::FolderOf(file); !folder.empty()) Folder::Create(folder);
}

void BundleWwise::Write(const std::string& file, BytesView content, bool checkDir) {
    if (checkDir) CreateFolderOf(file);
    File::Write(file, content);
}

void BundleWwise::WriteFile(const std::string& fileName, File::Mode fileMode, BytesView data, int offset, int len) {
    // The part is cut out before the file is opened, so a range that can't be read leaves the file
    // untouched.
    const Bytes part = ByteReader(data, offset).ReadBytes(len);
    CreateFolderOf(fileName);
    File::Stream file(fileName, fileMode);
    file.Write(part);
    file.Close();
}

Bytes& BundleWwise::IntToBytes(std::int32_t number, Bytes& lenBytes, int offset) {
    // A negative offset needs its own test, since the sum is unsigned: -1 + 4 wraps round to 3 and
    // would pass for a buffer of 4 bytes.
    if (offset < 0 || offset + sizeof number > lenBytes.size()) throw Error("there is no room for the number");
    // Copies the number in the machine's own byte order; memcpy needs no alignment at the offset.
    std::memcpy(lenBytes.data() + offset, &number, sizeof number);
    return lenBytes;
}

std::int32_t BundleWwise::BytesToInt(BytesView lenBytes, int offset) {
    return ByteReader(lenBytes, offset).Read<std::int32_t>();
}

void BundleWwise::UnloadUnusedAssets(bool unloadUnusedAssets) {
    if (unloadUnusedAssets) Resources::UnloadUnused();
}
