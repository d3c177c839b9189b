// The voice downloader's packs.
#include "app/startup/voice/BatchUpdate.h"
#include "app/startup/voice/BundleWwise.h"
#include "core/Logger.h"
#include "engine/bundle/TextAsset.h"
#include "engine/io/Settings.h"
#include "engine/text/Json.h"
#include "game/assets/Assets.h"

namespace Game {
using namespace Engine;

static const std::string ProgressKey = "BatchUpdate";
constexpr std::string_view splitChar = ";";
// Stands for all packs of the config that is read next, so a pack added to it later counts as
// listed too. No pack may have this id.
constexpr int saveAllId = -1;

std::optional<BatchUpdateInfo> BatchUpdate::ReadBatchUpdateConfig() {
    const auto asset = Assets::Load<TextAsset>(BatchConfigPath, Assets::Way::Temp10);
    if (!asset) {
        Logger::Error("Read file error: {0}", BatchConfigPath);
        return std::nullopt;
    }

    std::optional<BatchUpdateInfo> read;
    Log::Guard(BatchConfigPath, [&] { read = Json::Read<BatchUpdateInfo>(asset->Text()); });
    // A null entry becomes an empty pack, because the loops over dicInfo use its values without a
    // check.
    if (read)
        for (auto& [id, batch] : read->dicInfo)
            if (!batch) batch = std::make_shared<Info>();
    return read;
}

OrderedMap<std::string, int> BatchUpdate::GetBatchUpdatePackageNames() {
    OrderedMap<std::string, int> names;
    // This reads the file anew and leaves `config` alone; if it can't be read the result is empty.
    // The loop's reference to dicInfo keeps the temporary alive.
    for (const auto& [id, batch] : ReadBatchUpdateConfig().value_or(BatchUpdateInfo()).dicInfo)
        for (const std::string& path : batch->paths) names[path] = 1;
    return names;
}

std::string BatchUpdate::GetWithoutExtensionPath(std::string_view url) { return Path::WithEnding(url, ""); }

void BatchUpdate::Read() {
    const auto read = ReadBatchUpdateConfig();
    // On failure the old packs are dropped while the index keeps their ids, which is why BatchesOf
    // checks that a pack was found.
    config = read.value_or(BatchUpdateInfo());
    if (!read) {
        Logger::Error("Parse WwiseBatchInfo error: {0}", BatchConfigPath);
        return;
    }

    // The marks are set on the packs themselves, so this has to follow the assignment of `config`.
    ReadProgress();
    GenerateBroadcaseList(BundleWwise::GetBundleInfoName() + "/", /*toLower=*/true);
}

void BatchUpdate::ReadProgress() {
    for (const std::string& part : Text::Split(Settings::GetText(ProgressKey), splitChar)) {
        // A part that is no number gives an empty optional, which equals neither saveAllId nor an
        // id. Packs are only marked here; none is unmarked.
        const std::optional<int> listed = Text::Try<int>(part);
        for (const auto& [id, batch] : config.dicInfo)
            if (listed == saveAllId || listed == id) batch->isDownloading = true;
    }
}

void BatchUpdate::SaveProgress() const {
    std::vector<int> ids;
    for (const auto& [id, batch] : config.dicInfo)
        if (batch->isDownloading) ids.push_back(id);
    // Of packs 1, 2 and 3, all downloading are saved as "-1", the first and last as "1;3". Without
    // the check for an empty list, a config with no packs would be saved as "-1" too.
    if (!ids.empty() && ids.size() == config.dicInfo.size()) ids = {saveAllId};

    Settings::SetText(ProgressKey, Text::Join(ids, splitChar));
    Settings::Save();
}

void BatchUpdate::GenerateBroadcaseList(const std::string& prefix, bool toLower) {
    dicCompletedBroadcast.clear();
    for (const auto& [id, batch] : config.dicInfo)
        for (const std::string& path : batch->paths) {
            std::vector<int>& ids = dicCompletedBroadcast[toLower ? Text::Lower(prefix + path) : prefix + path];
            // A file shared by packs 1 and 2 gets both ids; one that pack 1 lists twice gets its
            // id once.
            if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
        }

    Names lines;
    for (const auto& [key, ids] : dicCompletedBroadcast)
        lines.push_back(Text::Format("({0}->{1})  ", key, Text::Join(ids, ",")));
    Logger::Info("dicCompletedBroadcast: {0}", Text::Join(lines, "\n"));
}

std::vector<std::shared_ptr<BatchUpdate::Info>> BatchUpdate::BatchesOf(std::string_view file) const {
    std::vector<std::shared_ptr<Info>> batches;
    // The index is keyed without endings, so "wwisedata/japanses/voice.u" is looked up as
    // "wwisedata/japanses/voice".
    for (const int id : dicCompletedBroadcast.Get(GetWithoutExtensionPath(file)))
        if (auto batch = config.dicInfo.Get(id)) batches.push_back(std::move(batch));
    return batches;
}

int BatchUpdate::GetDownloadingCompletedBroadcastCount(std::string_view path) const {
    return static_cast<int>(std::ranges::count_if(BatchesOf(path), &Info::isDownloading));
}

bool BatchUpdate::HaveNewAsset() const {
    return std::ranges::any_of(config.dicInfo, [](const auto& entry) { return entry.second->isNewAsset; });
}

bool BatchUpdate::IsCompletedAll() const {
    // Without the voice bundles there is nothing to wait for, so this counts as complete.
    return !BundleWwise::IsUseBundleWwise ||
           std::ranges::all_of(config.dicInfo, [](const auto& entry) { return entry.second->IsCompleted(); });
}
} // namespace Game
