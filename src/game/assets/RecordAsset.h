#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/containers/OrderedSet.h"
#include "engine/scene/Component.h"
#include <string>
#include <vector>

namespace Game {
// What the scenes load, for the developers: paths per scene, and the longest load time of each path.
class RecordAsset : public Engine::Component {
  public:
    using Paths = std::vector<std::string>;
    using Records = Engine::OrderedMap<std::string, Paths>; // by scene

    // The lists of a recorded preload file.
    static constexpr int FILE_TEMPLATE_ID = 0;
    static constexpr int FILE_OTHEROBJECT_ID = 1;

    static Engine::Ref<RecordAsset> _instance; // survives scene changes
    static Records m_SceneTemplates;
    static Records m_SceneOtherObjects;
    static Engine::OrderedMap<int, Engine::OrderedSet<std::string>> m_ignorePaths; // by map
    static bool m_allowRecord;
    static Engine::OrderedMap<std::string, float> m_LoadObjectTime; // seconds

    void Created() override;

    static void Add(Records& data, const std::string& sceneName, const std::string& path);
    static void AddIgnorePath(const std::string& ignorePath);

    static void AddIgnorePaths(const Paths&) {} // the tools' own

    // Returns the id of the map being loaded, or else of the current one.
    static int MapId();
    // Returns the lists of a map's preload file.
    static Engine::OrderedMap<int, Paths> GetPreload(int mapId);

    static void SetRecordEnable(bool isEnable) { m_allowRecord = isEnable; }

    static void SetLoadTimeLength(const std::string& path, float timeLen);

    static void ClearLoadTimeLength() { m_LoadObjectTime.clear(); }

    static std::string LoadTimeToString();

    DESCRIBE(RecordAsset, (Engine::Component), MapId, GetPreload, SetRecordEnable, SetLoadTimeLength,
             ClearLoadTimeLength, LoadTimeToString)
};
} // namespace Game
