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
    for (auto& [id, info] : monInfo) sum += info.count;
    return sum;
}

int AssetPreloadScheme::Resource::dropMonCount() const {
    int sum = 0;
    for (auto& [id, info] : monInfo) sum += info.dropCount;
    return sum;
}

void AssetPreloadScheme::InitResource() {
    gcTb = {};
    if (!Fight::Ins || !Fight::Ins->room) return;
    auto add = [this](const std::string& path) {
        if (const auto list = LoadResource(path)) AddResource(*list);
    };
    if (!Online::FightConfig::isEC())
        for (auto& player : Fight::Ins->room->players)
            for (auto& data : player->fightData) {
                if (data && data->mainCard) add(GetPath(*data->mainCard));
                if (data && data->Weapon) add(GetPath(*data->Weapon));
            }
    const auto level = LoadResource(GetMapPath());
    if (!level) return;
    UpdateGcTb(*level);
    AddResource(*level);
    for (auto& [id, info] : level->monInfo) {
        auto [known, isNew] = totalResource.monInfo.try_emplace(id, info);
        if (isNew) continue;
        auto& names = known->second.resourceName;
        known->second.count += info.count;
        names.insert(names.end(), info.resourceName.begin(), info.resourceName.end());
    }
}

void AssetPreloadScheme::AddResource(const Resource& res) {
    for (auto& [path, data] : res.resource) {
        auto [known, isNew] = totalResource.resource.try_emplace(path, data);
        if (!isNew) known->second.count += data.count;
    }
}

void AssetPreloadScheme::UpdateGcTb(const Resource& res) {
    for (auto& [id, info] : res.monInfo) {
        if (gcTb.Mon_Res.contains(id)) continue;
        std::vector<int>& places = gcTb.Mon_Res[id];
        for (auto& name : info.resourceName) {
            const std::string path = getCacheName(name);
            auto entry = std::ranges::find(gcTb.resTb, path, &ResTb::resName);
            if (entry == gcTb.resTb.end()) entry = gcTb.resTb.insert(entry, {path});
            entry->count += info.count;
            places.push_back(static_cast<int>(entry - gcTb.resTb.begin()));
        }
    }
}

void AssetPreloadScheme::CleanGc(int monId) {
    const std::vector<int>* places = gcTb.Mon_Res.Find(monId);
    if (!places || places->empty()) return;
    for (int place : *places) --gcTb.resTb[place].count;
    doCleanGc();
}

void AssetPreloadScheme::doCleanGc() {
    for (auto& entry : gcTb.resTb)
        if (entry.count < 1) AssetCache::DestroyFromCache(entry.resName);
}

std::optional<AssetPreloadScheme::Resource> AssetPreloadScheme::LoadResource(const std::string& path) {
    std::optional<Resource> list;
    Log::Guard(path, [&] { list = Json::Read<Resource>(Assets::LoadText(path)); });
    return list;
}

static std::string PathOf(std::string_view pattern, const ItemBaseInfo* item) {
    if (!item) return {};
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
    if (path.starts_with("/Preload"))
        path.insert(0, "Assets/_Game/AssetBundle");
    else if (path.starts_with("Preload"))
        path.insert(0, "Assets/_Game/AssetBundle/");
    if (!path.starts_with("Assets"))
        path.insert(0,
                    path.starts_with('/') ? "Assets/_Game/AssetBundle/Prefabs" : "Assets/_Game/AssetBundle/Prefabs/");
    if (path.find('.') == path.npos && !path.ends_with('/')) path += ending;
    if (path.ends_with(ending) || path.find(ending) == path.npos) return path;
    // What follows the last ending goes, whatever its case and whatever stands in place of the dot.
    path.resize(Text::Lower(path).rfind(ending.substr(1)) + ending.size() - 1);
    return path;
}
} // namespace Game
