/*
 * Collects, in static state, which paths scenes use, which ones a map ignores and how long loading
 * took, and reads the preload list of a map from its file. The first component to be created
 * becomes the instance and is kept across scenes. Paths to ignore are filed under the map being
 * loaded, if there is one, else under the current one.
 */
#include "game/assets/RecordAsset.h"
#include "core/Logger.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "game/assets/Assets.h"
#include "game/config/records/Levels.h"
#include "game/maps/Map.h"
#include <algorithm>

namespace Game {
using namespace Engine;
REGISTER(RecordAsset)

Ref<RecordAsset> RecordAsset::_instance;
RecordAsset::Records RecordAsset::m_SceneTemplates;
RecordAsset::Records RecordAsset::m_SceneOtherObjects;
OrderedMap<int, OrderedSet<std::string>> RecordAsset::m_ignorePaths;
bool RecordAsset::m_allowRecord = true;
OrderedMap<std::string, float> RecordAsset::m_LoadObjectTime;

static constexpr int LastMapWithoutFile = 2; // the first maps load nothing beforehand

void RecordAsset::Created() {
    if (_instance) {
        // A later component removes itself and leaves the first in charge. It must return at once,
        // as it is gone after this call.
        Scene::DestroyNow(this);
        return;
    }

    _instance = this;
    Scene::Survive(Object());
}

void RecordAsset::Add(Records& data, const std::string& sceneName, const std::string& path) {
    Paths& paths = data[sceneName];
    // Each path is kept once, in the order of first use.
    if (std::ranges::find(paths, path) == paths.end()) paths.push_back(path);
}

void RecordAsset::AddIgnorePath(const std::string& ignorePath) {
    if (Map::current && Map::current->info) m_ignorePaths[MapId()].Add(ignorePath);
}

int RecordAsset::MapId() { return Map::loadingInfo ? Map::loadingId() : Map::id(); }

OrderedMap<int, RecordAsset::Paths> RecordAsset::GetPreload(int mapId) {
    // Ids 0 to 2 return here. A negative id goes on to look for a file of its own.
    if (mapId >= 0 && mapId <= LastMapWithoutFile) return {};

    const std::string path = Text::Format("Assets/_Game/Setting/Preload/{0}.txt", mapId);
    std::optional<OrderedMap<int, Paths>> preload;
    // `preload` stays unset if the guarded reading doesn't finish, and the caller then gets an
    // empty map.
    Log::Guard(path, [&] { preload = Json::Read<OrderedMap<int, Paths>>(Assets::LoadText(path)); });
    if (!preload) return {};

    if (!preload->empty()) Logger::Info("Load Success:" + path);
    return *std::move(preload);
}

void RecordAsset::SetLoadTimeLength(const std::string& path, float timeLen) {
    // try_emplace leaves a known time as it is. After 0.4 a time of 0.2 changes nothing, and 0.9
    // replaces it.
    float& longest = m_LoadObjectTime.try_emplace(path, timeLen).first->second;
    longest = std::max(longest, timeLen);
}

std::string RecordAsset::LoadTimeToString() {
    std::vector<std::string> items;
    for (const auto& [path, seconds] : m_LoadObjectTime) items.push_back(Text::Format("[{0}={1}]", path, seconds));
    return Text::Join(items, ",");
}
} // namespace Game
