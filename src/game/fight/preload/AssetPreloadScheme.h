#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Game {
class CharacterCard;
class WeaponItem;

// What a level needs: the lists of its own, of the players' girls and of their weapons, put together. It also knows
// which monsters need a prefab, so that its instances end with the last of them.
class AssetPreloadScheme {
  public:
    static constexpr std::string_view Root = "Assets/_Game/AssetBundle/Preload";
    DEFINE_NESTED_ENUM(ResourceType, int, Nothing, Girl, Weapon, Plot, Monster, Map, MapLogic)

    struct ResourceData {
        ResourceType type{};
        int count = 0; // instances
        bool dontPreload = false;
        DESCRIBE(ResourceData, (), type, count, dontPreload)
    };

    struct MonsterResInfo {
        std::vector<std::string> resourceName;
        int count = 0, dropCount = 0; // monsters of this kind, and how many of them drop items
        DESCRIBE(MonsterResInfo, (), resourceName, count, dropCount)
    };

    // A resource list file, and what several of them give together.
    struct Resource {
        Engine::OrderedMap<int, MonsterResInfo> monInfo; // by monster
        Engine::OrderedMap<std::string, ResourceData> resource;
        int monsterCount() const;
        int dropMonCount() const;
        DESCRIBE(Resource, (), monInfo, resource)
    };

    struct ResTb {
        std::string resName; // the full path
        int count = 0;       // monsters that will still need it
    };

    struct GcTb {
        Engine::OrderedMap<int, std::vector<int>> Mon_Res; // by monster, places in resTb
        std::vector<ResTb> resTb;
    };

    Resource totalResource;
    GcTb gcTb;

    void InitResource();
    void AddResource(const Resource& res);
    void UpdateGcTb(const Resource& res);
    void CleanGc(int monId); // one monster has been cleared
    void doCleanGc();

    const Resource& GetTotalResPath() const { return totalResource; }

    int GetResourceCount() const { return static_cast<int>(totalResource.resource.size()); }

    static std::optional<Resource> LoadResource(const std::string& path);
    static std::string GetPath(const CharacterCard& data);
    static std::string GetPath(const WeaponItem& data);
    static std::string GetMapPath();
    static std::string FixPrefabPath(std::string_view str); // the full path of a prefab

    static std::string getCacheName(std::string_view name) { return FixPrefabPath(name); }

    DESCRIBE(AssetPreloadScheme, (), totalResource, InitResource, AddResource, UpdateGcTb, CleanGc, doCleanGc,
             GetTotalResPath, GetResourceCount, GetMapPath, FixPrefabPath, getCacheName)
};
} // namespace Game
