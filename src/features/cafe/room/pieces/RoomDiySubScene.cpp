/*
 * Loads extra scenes through a queue whose front is the request in progress. A loaded scene is
 * reported to the scripts, and their call of OnSceneLoadComplete leads to Finish; a failed load
 * goes there directly. Finish calls back, drops the front and starts the next request.
 */
#include "features/cafe/room/pieces/RoomDiySubScene.h"
#include "core/Lua.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "features/cafe/room/house/RoomDiyManager.h"
#include "features/cafe/room/pieces/RoomDiyPool.h"
#include "game/maps/MapLoader.h"

namespace Game {
namespace {
constexpr std::uint32_t DefaultView = 16; // the built-in view outside, which a loaded scene replaces
}

void RoomDiySubScene::Init() { OnDestroy(); }

void RoomDiySubScene::OnDestroy() {
    requests.clear();
    bCacheScene = false;
    cached.clear();
    for (const std::string& name : std::exchange(loaded, {}))
        if (const auto scene = Engine::Scene::Loaded(name)) Engine::Scene::DestroyNow(scene);
}

void RoomDiySubScene::AddSubScene(const std::string& name, const Loaded& onComplete) {
    requests.push_back({name, onComplete});
    if (requests.size() == 1) LoadNext();
}

void RoomDiySubScene::LoadNext() {
    const std::string name = requests.front().name;
    // A cached scene is still loaded, so its request completes at once, without another message to
    // the scripts.
    if (std::erase(cached, name) > 0) {
        OnSceneLoadComplete(name);
        return;
    }
    MapLoader::LoadBeside(name, [this, name](const Engine::Ref<Engine::Scene>& scene) {
        const bool isWanted = !requests.empty() && requests.front().name == name;
        if (!isWanted) {
            if (scene) Engine::Scene::DestroyNow(scene); // the room was left meanwhile
            return;
        }
        if (!scene) {
            Finish(/*hasLoaded=*/false);
            return;
        }
        loaded.push_back(name);
        Lua::Call("DiyCommon.NotifySubSceneLoadSuccess", name);
    });
}

void RoomDiySubScene::OnSceneLoadComplete(const std::string& name) {
    if (requests.empty() || requests.front().name != name) return;
    const auto view = GirlsRooms().GetObjInfo(DefaultView);
    if (view && view->Object()) view->Object()->SetActive(false);
    RoomDiyTools::Print("OnSceneLoaded", name);
    Finish(/*hasLoaded=*/true);
}

void RoomDiySubScene::Finish(bool hasLoaded) {
    // A copy, because the callback may lead to OnDestroy, which clears the queue and would destroy
    // the function while it runs.
    const Loaded onComplete = requests.front().onComplete;
    if (onComplete) onComplete(hasLoaded); // may ask for more, which then waits
    if (requests.empty()) return;          // the room was left
    // Removed only after the callback: a request added from there finds the queue occupied and
    // doesn't start a second load.
    requests.pop_front();
    if (!requests.empty()) LoadNext();
}

void RoomDiySubScene::Remove(const std::string& name) {
    if (bCacheScene) {
        // The name also stays in the loaded list, so OnDestroy still unloads the scene.
        cached.push_back(name);
        return;
    }
    std::erase(loaded, name);
    if (const auto scene = Engine::Scene::Loaded(name)) Engine::Scene::DestroyNow(scene);
}

void RoomDiySubScene::SetCacheSceneEnabled(bool enable) {
    bCacheScene = enable;
    if (enable) return;
    // The flag is off by now, so Remove unloads these scenes instead of caching them again.
    for (const std::string& name : std::exchange(cached, {})) Remove(name);
}
} // namespace Game
