#pragma once
#include "engine/scene/SceneObject.h"
#include <functional>

// Prefabs and scenes as people write them:
//
//     {
//       "name": "Girl", "tag": "Player", "layer": "Pawn", "active": true,
//       "position": [0, 0, 5], "angles": [0, 90, 0], "scale": [1, 1, 1],
//       "components": [
//         {"type": "Walker", "speed": 2.5, "goal": "/Arena/Door", "lamp": "Hand/Lantern", "icon": "UI/girl.png"}
//       ],
//       "children": [{"name": "Hand", "template": "Props/Lantern.json"}]
//     }
//
// Everything may be left out. A field that refers to an object or component names a path: from the object itself ("."
// is the object, ".." the one above it), or with a leading "/" from the top of the file. Other references name assets.
// An object with a "template" begins as a copy of it; the components and children that it has already, by type and by
// name, are then changed instead of added. A scene is a list of such objects, or one.
// A mistake is logged with its file and place, and the rest still loads.
namespace Engine::TreeFile {
using FindAsset = std::function<Ref<Object>(std::string_view path, const Type& wanted)>;

// A prefab, which belongs to no scene; null when nothing of it can be read.
Ref<SceneObject> ReadPrefab(std::string_view text, std::string_view file, const FindAsset& assets);
// The objects of a scene, into the active one. Call it in the plan of a Scene::Source.
void ReadScene(std::string_view text, std::string_view file, const FindAsset& assets);
} // namespace Engine::TreeFile
