#pragma once
#include "engine/scene/Scene.h"
#include <deque>
#include <functional>
#include <string>

namespace Game {
// Loads the scenes that stand in for pieces, such as a view outside, beside the room's own. The scripts hear of each
// and answer with NotifySubSceneLoadSuccess; only then it counts as loaded. One is loaded at a time.
class RoomDiySubScene {
  public:
    using Loaded = std::function<void(bool hasLoaded)>;

    void Init();
    void OnDestroy(); // forgets all requests, and unloads the scenes

    void AddSubScene(const std::string& name, const Loaded& onComplete);
    // Unloads a scene, unless the cache keeps it for the next request.
    void Remove(const std::string& name);
    void OnSceneLoadComplete(const std::string& name);
    // While it is enabled, removed scenes stay loaded.
    void SetCacheSceneEnabled(bool enable);

  private:
    struct Request {
        std::string name;
        Loaded onComplete;
    };

    void LoadNext();
    void Finish(bool hasLoaded);

    std::deque<Request> requests; // the first one is being loaded
    bool bCacheScene = false;
    std::vector<std::string> cached; // removed, but still loaded
    std::vector<std::string> loaded;
};
} // namespace Game
