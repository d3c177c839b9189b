/*
 * Holds the paths a map wants loaded, by type, and warms up prefabs once they are loaded. Each
 * list belongs to its own PreloadAsset, but the record of warmed prefabs is static, so a prefab
 * warmed for one isn't made again for another.
 */
#include "game/assets/PreloadAsset.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"

namespace Game {
using namespace Engine;
REGISTER(PreloadAsset)

SimpleDictionary<std::string, float> PreloadAsset::dicInstantiateObject;

void PreloadAsset::Add(const Paths& paths, TLoadType type) {
    Paths& list = dicPath.GetOrAdd(type);
    // Paths are appended as they come, duplicates included.
    list.insert(list.end(), paths.begin(), paths.end());
}

PreloadAsset::Paths PreloadAsset::Get(TLoadType type) const {
    const Paths* list = dicPath.Find(type);
    return list ? *list : Paths();
}

void PreloadAsset::Clear() {
    dicPath.Clear();
    // This empties the shared record too, so prefabs are warmed again after any Clear.
    dicInstantiateObject.Clear();
}

void PreloadAsset::CallbackCompletedLoadAsset(const Templates& loaded, Vec3 point) {
    Paths warmed;
    for (const auto& [path, source] : loaded) {
        const auto isBelow = [&](std::string_view folder) { return path.find(folder) != path.npos; };
        // Left out are prefabs that failed to load, those for audio and those already warmed.
        if (!source || isBelow("/Prefabs/Audio/") || dicInstantiateObject.ContainsKey(path)) continue;

        const bool isDrawnInTime =
            isBelow("/Prefabs/Particle/") || isBelow("/Prefabs/Aim/") || isBelow("/Prefabs/Bullet/");
        // A path below "/Prefabs/Particle/" lives for 1 second. One that is also below
        // "/Prefabs/Monster/" gets 0, like the rest.
        const float seconds = isDrawnInTime && !isBelow("/Prefabs/Monster/") ? 1.0f : 0.0f;
        dicInstantiateObject.Add(path, seconds);
        warmed.push_back(path);
        Scene::Destroy(Scene::Copy(source, {.position = point, .rotation = Rotation::Identity}), seconds);
    }
    if (!warmed.empty()) Logger::Info("Preload Asset to Instantiate: {0}", Text::Join(warmed, ","));
}
} // namespace Game
