/*
 * Adds up the resource lists of a level, its girls and their weapons, and tracks which prefabs its
 * monsters still need. InitResource reads the JSON files, merges them into `totalResource` and
 * lets UpdateGcTb set up the counts. Later, CleanGc takes one off for a monster that has gone, and
 * doCleanGc frees what has reached zero. FixPrefabPath serves both the caching and the counts, so
 * that a prefab is freed under the same path under which it was cached.
 */
#include "game/fight/preload/AssetPreloadScheme.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "game/assets/AssetCache.h"
#include "game/config/records/Items.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include <algorithm>

namespace Game {
using namespace Engine;
REGISTER(AssetPreloadScheme, AssetPreloadScheme::ResourceData, AssetPreloadScheme::MonsterResInfo,
         AssetPreloadScheme::Resource)

int AssetPreloadScheme::Resource::monsterCount() const {
    int sum = 0;
    for (const auto& [id, info] : monInfo) sum += info.count;
    return sum;
}

int AssetPreloadScheme::Resource::dropMonCount() const {
    int sum = 0;
    for (const auto& [id, info] : monInfo) sum += info.dropCount;
    return sum;
}

void AssetPreloadScheme::InitResource() {
    // The counts start anew but the totals only grow, so a second call on the same scheme would
    // add everything twice. SetChapterId makes a new scheme for this reason.
    gcTb = {};
    if (!Fight::Ins || !Fight::Ins->room) return;

    if (!Online::FightConfig::isEC())
        for (const auto& player : Fight::Ins->room->players)
            for (const auto& girl : player->fightData)
                if (girl) AddGirl(*girl);

    const auto level = LoadResource(GetMapPath());
    if (!level) return;
    // The counts come from the level's list alone; monsters in a girl's or weapon's list are not
    // taken over.
    UpdateGcTb(*level);
    AddResource(*level);
    AddMonsters(*level);
}

void AssetPreloadScheme::AddGirl(const PlayerFightingData& girl) {
    const auto addFile = [this](const std::string& path) {
        // A list that can't be read is passed over, and the rest still load.
        if (const auto list = LoadResource(path)) AddResource(*list);
    };
    if (girl.mainCard) addFile(GetPath(*girl.mainCard));
    if (girl.Weapon) addFile(GetPath(*girl.Weapon));
}

void AssetPreloadScheme::AddResource(const Resource& res) {
    for (const auto& [path, data] : res.resource) {
        const auto [known, isNew] = totalResource.resource.try_emplace(path, data);
        // Only the counts add up: 2 and 3 instances become 5. The type and `dontPreload` stay as
        // the first list had them.
        if (!isNew) known->second.count += data.count;
    }
}

void AssetPreloadScheme::AddMonsters(const Resource& res) {
    for (const auto& [id, info] : res.monInfo) {
        const auto [known, isNew] = totalResource.monInfo.try_emplace(id, info);
        if (isNew) continue;

        std::vector<std::string>& names = known->second.resourceName;
        names.insert(names.end(), info.resourceName.begin(), info.resourceName.end());
        known->second.count += info.count;
    }
}

void AssetPreloadScheme::UpdateGcTb(const Resource& res) {
    for (const auto& [id, info] : res.monInfo) {
        if (gcTb.Mon_Res.contains(id)) continue;

        std::vector<int>& places = gcTb.Mon_Res[id];
        // Three monsters of one kind and two of another that share a prefab give it a count of 5.
        // A name listed twice for one kind is added twice and also has two places, so CleanGc
        // takes it off twice and the count still comes out even.
        for (const std::string& name : info.resourceName) {
            const std::string path = getCacheName(name);
            auto entry = std::ranges::find(gcTb.resTb, path, &ResTb::resName);
            // The insertion may move the whole vector, so `entry` has to be taken again. For the
            // same reason Mon_Res holds indices and not pointers.
            if (entry == gcTb.resTb.end()) entry = gcTb.resTb.insert(entry, {path});
            entry->count += info.count;
            places.push_back(static_cast<int>(entry - gcTb.resTb.begin()));
        }
    }
}

void AssetPreloadScheme::CleanGc(int monId) {
    const std::vector<int>* places = gcTb.Mon_Res.Find(monId);
    // A monster outside the level's list changes nothing.
    if (!places || places->empty()) return;

    for (const int place : *places) --gcTb.resTb[place].count;
    doCleanGc();
}

// Entries at zero stay in the table, because removing one would shift the places in Mon_Res. Their
// names therefore go to DestroyFromCache again at each later call.
void AssetPreloadScheme::doCleanGc() {
    for (const ResTb& entry : gcTb.resTb)
        if (entry.count < 1) AssetCache::DestroyFromCache(entry.resName);
}

std::optional<AssetPreloadScheme::Resource> AssetPreloadScheme::LoadResource(const std::string& path) {
    std::optional<Resource> list;
    Log::Guard(path, [&] { list = Json::Read<Resource>(Assets::LoadText(path)); });
    return list;
}

static std::string PathOf(std::string_view pattern, const ItemBaseInfo* item) {
    if (!item) return {};
    // An item with 1, 2, 3 and 4 gives "1-2-3-4", and so a girl's file ends in "Girl1-2-3-4.json".
    const std::string id = Text::Format("{0}-{1}-{2}-{3}", item->Genre, item->Detail, item->Particular, item->Level);
    return Text::Format(pattern, AssetPreloadScheme::Root, id);
}

std::string AssetPreloadScheme::GetPath(const CharacterCard& data) {
    return PathOf("{0}/GirlResource/Girl{1}.json", data.TemplateInfo().get());
}

std::string AssetPreloadScheme::GetPath(const WeaponItem& data) {
    return PathOf("{0}/WeaponResource/Weapon{1}.json", data.TemplateInfo().get());
}

std::string AssetPreloadScheme::GetMapPath() {
    return Text::Format("{0}/LevelResource/Level{1}.json", Root, Map::id());
}

std::string AssetPreloadScheme::FixPrefabPath(std::string_view str) {
    constexpr std::string_view ending = ".prefab";

    std::string path(str);
    // "Preload/a" becomes "Assets/_Game/AssetBundle/Preload/a.prefab", while "b/c" gets the folder
    // of prefabs from the test after this one.
    if (path.starts_with("/Preload"))
        path.insert(0, "Assets/_Game/AssetBundle");
    else if (path.starts_with("Preload"))
        path.insert(0, "Assets/_Game/AssetBundle/");
    if (!path.starts_with("Assets"))
        path.insert(0,
                    path.starts_with('/') ? "Assets/_Game/AssetBundle/Prefabs" : "Assets/_Game/AssetBundle/Prefabs/");
    // A dot anywhere, even in a folder's name, counts as an ending, and a path that ends in a
    // slash names a folder.
    if (path.find('.') == path.npos && !path.ends_with('/')) path += ending;
    // Only a path with something after ".prefab" goes on: "x.prefab.meta" is cut to "x.prefab".
    if (path.ends_with(ending) || path.find(ending) == path.npos) return path;

    // What follows the last ending goes, whatever its case and whatever stands in place of the dot.
    path.resize(Text::Lower(path).rfind(ending.substr(1)) + ending.size() - 1);
    return path;
}
} // namespace Game
