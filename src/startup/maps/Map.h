#pragma once
#include "engine/scene/Component.h"
#include <memory>

namespace Game {
struct MapInfo;

// Every scene of the game is a map, and its root object has this component.
class Map : public Engine::Component {
  public:
    static Engine::Ref<Map> current;
    static std::shared_ptr<MapInfo> loadingInfo; // of the map being loaded

    std::shared_ptr<MapInfo> info; // its row of the map table, or none

    static int id(); // of the current map; -1 when there is none
    static int loadingId();
    static bool isOnline(); // for fights on a room server
    static bool isFight();

    DESCRIBE_CLASS(Map, (Engine::Component)) { MEMBERS(Map, current, id, loadingId, isOnline, isFight) }
};
} // namespace Game
