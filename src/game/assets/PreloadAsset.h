#pragma once
#include "core/SimpleDictionary.h"
#include "engine/containers/OrderedMap.h"
#include "engine/math/Vec.h"
#include "engine/scene/SceneObject.h"

DEFINE_ENUM(TLoadType, int, Template, Object) // prefabs are also warmed up

namespace Game {
// What a map loads before it starts. Scripts fill the lists.
class PreloadAsset {
  public:
    using Paths = std::vector<std::string>;
    using Templates = Engine::OrderedMap<std::string, Engine::Ref<Engine::SceneObject>>;

    SimpleDictionary<TLoadType, Paths> dicPath;
    // How many seconds the instances of the warmed up prefabs lived, by path.
    static SimpleDictionary<std::string, float> dicInstantiateObject;

    void Add(std::string_view path, TLoadType type) { dicPath.GetOrAdd(type).emplace_back(path); }

    void Add(const Paths& paths, TLoadType type);
    Paths Get(TLoadType type) const;
    void Clear();
    // Makes each prefab once, out of sight, so that its first use in the level doesn't pay for that.
    static void CallbackCompletedLoadAsset(const Templates& loaded, Engine::Vec3 point);

    DESCRIBE_CLASS(PreloadAsset, ()) {
        MEMBERS(PreloadAsset, Get, Clear, CallbackCompletedLoadAsset)
        d.Member("Add", Engine::Overload<void(std::string_view, TLoadType)>(&PreloadAsset::Add));
        d.Member("Add", Engine::Overload<void(const Paths&, TLoadType)>(&PreloadAsset::Add));
    }
};
} // namespace Game
