#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Game {
class CharacterCard;
class PlayerFightingData;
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
        int count = 0;     // monsters of this kind
        int dropCount = 0; // how many of them drop items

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

    // A prefab of monsters.
    struct ResTb {
        std::string resName; // the full path
        int count = 0;       // monsters that will still need it
    };

    // Tells when nobody needs a monster's prefab any longer.
    struct GcTb {
        Engine::OrderedMap<int, std::vector<int>> Mon_Res; // by monster, places in resTb
        std::vector<ResTb> resTb;
    };

    Resource totalResource;
    GcTb gcTb;

    // Puts the lists together that the level, the girls in it and their weapons have.
    void InitResource();
    void AddResource(const Resource& res);
    void UpdateGcTb(const Resource& res);
    // Counts a monster that has gone, and frees the prefabs that were only there for such.
    void CleanGc(int monId);
    void doCleanGc();

    const Resource& GetTotalResPath() const { return totalResource; }

    int GetResourceCount() const { return static_cast<int>(totalResource.resource.size()); }

    // Returns nothing, with a logged error, for a file that is missing or broken.
    static std::optional<Resource> LoadResource(const std::string& path);
    // Return the path of a resource list.
    static std::string GetPath(const CharacterCard& data);
    static std::string GetPath(const WeaponItem& data);
    static std::string GetMapPath();
    // Returns the full path of a prefab that is named from "Assets", "Preload" or the folder of prefabs.
    static std::string FixPrefabPath(std::string_view str);

    static std::string getCacheName(std::string_view name) { return FixPrefabPath(name); }

  private:
    void AddGirl(const PlayerFightingData& girl);
    void AddMonsters(const Resource& res);

    DESCRIBE(AssetPreloadScheme, (), totalResource, InitResource, AddResource, UpdateGcTb, CleanGc, doCleanGc,
             GetTotalResPath, GetResourceCount, GetMapPath, FixPrefabPath, getCacheName)
};
} // namespace Game
