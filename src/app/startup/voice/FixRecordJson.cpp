/*
 * Takes entries out of the local record of unpacked banks when their bundles are found in the data
 * folder, so that the next comparison of records sees them as new and unpacks them again.
 * FixRecordJson finds the record and decides whether a repair is still due; DropPackedEntries does
 * the work. The settings hold the build version and the number of repairs made for it, and a new
 * version starts the count again.
 */
#include "app/startup/voice/FixRecordJson.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/voice/BundleWwise.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/io/Settings.h"
#include "engine/text/Json.h"

namespace Game {
using namespace Engine;

namespace {
constexpr int MaxRecordRepairs = 4; // for each build version

Json::Node Without(const Json::Node& map, const std::vector<std::string>& keys) {
    Json::Node rest = Json::Node::Object();
    for (const auto& [key, value] : map.Fields())
        if (std::ranges::find(keys, key) == keys.end()) rest.Set(key, value);
    return rest;
}

void DropPackedEntries(const std::string& recordPath) {
    Json::Node record = Json::ParseRecord(File::ReadText(recordPath));
    if (!record) return;

    const std::string bundleFolder = Path::DataFolder() + "/" + Path::FolderOf(BundleWwise::GetRecordPathBundleName());
    std::vector<std::string> packed;
    for (const auto& [key, file] : record["path"].Fields()) {
        const std::string stem = bundleFolder + "/" + Text::Lower(key);
        // Either form of the bundle counts: the key "Jp/Mia" is looked up as "jp/mia.u" and
        // "jp/mia_1.u".
        if (File::Exists(stem + ".u") || File::Exists(stem + "_1.u")) packed.push_back(key);
    }

    Logger::Info("FixRecordJson:{0}", Text::Join(packed, ","));
    if (packed.empty()) return;
    // Both maps lose the same keys, so that no entry keeps half of its data.
    record.Set("path", Without(record["path"], packed));
    record.Set("wwiseInfos", Without(record["wwiseInfos"], packed));
    File::Write(recordPath, Json::Write(record));
}
} // namespace

void FixRecordJson() {
    const std::string path = Path::DataFolder() + "/" + BundleWwise::GetTwoLayerPlatformFolder() + "RecordPath.json";
    if (!File::Exists(path)) return;

    const std::string versionKey = "WwiseFixKey";
    const std::string countKey = "FixRecordJson";
    if (const std::string version = UpdaterDB::GetBuildVersion(); version != Settings::GetText(versionKey)) {
        Settings::SetText(versionKey, version);
        Settings::SetInt(countKey, 0);
    }

    const int repairs = Settings::GetInt(countKey);
    if (repairs >= MaxRecordRepairs) return;
    DropPackedEntries(path);
    // Counts a pass that dropped nothing too, so the fifth start on a version leaves the record
    // alone.
    Settings::SetInt(countKey, repairs + 1);
}
} // namespace Game
