/*
 * Puts the parts of the card room and of the weapon room at the root of the scene. Parts of the
 * card room are pooled and remembered by path, so LoadJSK knows what to restart and what to give
 * back. Weapon rooms are found again by name, which works because PlaceAtRoot strips the "(Clone)"
 * suffix.
 */
#include "features/gacha/GachaLoader.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "features/gacha/GachaCamera.h"
#include "features/gacha/GachaParts.h"
#include "game/assets/AssetCache.h"
#include "game/utils/Utils.h"

REGISTER(Game::GachaLoader)

namespace Game {
using namespace Engine;

namespace {
constexpr const char* CardObject = "Gacha/Gacha_Object.prefab";
constexpr const char* CardRoom = "Gacha/jsk.prefab";
constexpr const char* CardRoomMoving = "Gacha/jskDy.prefab";
constexpr const char* WeaponRoom[] = {"Gacha/wqk.prefab", "Gacha/wqkDy.prefab"};

void PlaceAtRoot(const GachaLoader::ObjectPtr& part) {
    part->SetName(Engine::Text::Replace(part->Name(), "(Clone)", ""));
    Utils::SetParent(nullptr, part, /*bReset=*/true, /*bNotScale=*/false);
}

void Restart(const GachaLoader::ObjectPtr& part) {
    part->SetActive(false);
    part->SetActive(true);
}
} // namespace

// Clear may destroy the loader, so don't hold this reference across it; the next call starts with
// empty paths and an empty map.
GachaLoader& GachaLoader::ins() {
    if (!instance) instance = std::make_shared<GachaLoader>();
    return *instance;
}

void GachaLoader::Clear() { instance = nullptr; }

void GachaLoader::ChooseLight() {
    if (!orgLight) orgLight = Scene::Find("jsk_light", Include::Inactive);
    if (light.empty() || light == "null") {
        GachaParts::SetActive(orgLight, light.empty());
        return;
    }

    const ObjectPtr wanted = Scene::Find(light, Include::Inactive);
    if (wanted)
        wanted->SetActive(true);
    else
        Logger::Error("场景里没有灯光节点：{0}", light);
}

void GachaLoader::LoadJSK() {
    ChooseLight();
    const auto isLoaded = [&](const std::string& path) { return static_cast<bool>(prefabs.Get(path)); };
    // The parts are kept just when both replacement paths are already loaded. Otherwise the whole
    // set, the card object included, goes back to the cache before the new one is placed.
    if (!isLoaded(newJsk) || !isLoaded(newJsk_dy)) {
        for (const auto& [path, part] : prefabs)
            if (part) AssetCache::Free(part);
        prefabs.clear();
    }

    for (const std::string& path : {std::string(CardObject), newJsk.empty() ? CardRoom : newJsk,
                                    newJsk_dy.empty() ? CardRoomMoving : newJsk_dy}) {
        if (const ObjectPtr known = prefabs.Get(path)) {
            Restart(known);
            continue;
        }
        const ObjectPtr part = AssetCache::Alloc(path, AssetType::Prefab);
        // A part that fails to load isn't recorded, so the next call tries it again.
        if (!part) continue;
        PlaceAtRoot(part);
        prefabs[path] = part;
        if (const auto stage = part->Below<GachaCamera>(Include::Inactive)) stage->Awake();
    }
}

void GachaLoader::LoadWQK() {
    for (const char* path : WeaponRoom) {
        // "Gacha/wqk.prefab" is sought as "wqk", inactive objects included, so a second call
        // restarts the room instead of adding another.
        if (const ObjectPtr known = Scene::Find(Path::StemOf(path), Include::Inactive))
            Restart(known);
        else if (const ObjectPtr part = GachaParts::Put(path, nullptr))
            PlaceAtRoot(part);
    }
}
} // namespace Game
