#include "game/config/records/Levels.h"
#include "engine/reflect/Register.h"
#include "game/assets/PreloadAsset.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/ContentNames.h"

REGISTER(Game::ChapterChallengeLimitInfo, Game::ChallengeAttribute, Game::ChallengeMonPoint,
         Game::ChapterDropItemMonster, Game::FixedFormation, Game::GirlTestTeam, Game::ClubBossMap, Game::ClubBossGrid,
         Game::ClubBossLine, MapCube)
REGISTER_AS(Game::MapInfo, "Game.Map.Info")
REGISTER_AS(Game::GridMapMgrItemPrefabInfo, "Game.GridMapMgr.ItemPrefabInfo")

REGISTER_AS(Game::GridSceneMgrItemPrefabInfo, "Game.GridSceneMgr.ItemPrefabInfo")

// What the tables name.
namespace {
using Game::ContentNames, Game::ContentNeeds, Game::Names;

const ContentNames maps("Setting/Map/map.txt", {{"scene", Names::File("Scenes/{0}")}});
const ContentNames clubCells("Setting/Club/ClubBossMap_*.txt",
                             {{"GridTypeId", Names::Row("Club/ClubBossGrid.txt", "GridTypeId")},
                              {"AroundIds", Names::Row("Club/ClubBossMap_1.txt", "GridId")},
                              {"LevelId", Names::Row("Map/map.txt", "id")}});
const ContentNames clubRoute("Setting/Club/ClubBossLine_*.txt",
                             {{"GridId", Names::Row("Club/ClubBossMap_1.txt", "GridId")}});
const ContentNames clubLooks("Setting/Club/ClubBossGrid.txt", {{"Normal", Names::Prefab},
                                                               {"Fight", Names::Prefab},
                                                               {"Fighting", Names::Prefab},
                                                               {"Fighted", Names::Prefab}});
const ContentNames boardItems("Setting/Activities/RemakeActivity/ItemPrefabPath.txt",
                              {{"PrefabPath", Names::Prefab}, {"PickEff", Names::Prefab}});
const ContentNames spawning("Game_SpawnEnemy",
                            {{"enemyParams.enemyID", Names::Monster}, {"EffectPath", Names::Prefab}});
const ContentNames onlineSpawning("Game_SpawnEnemyPvp",
                                  {{"enemyParams.enemyID", Names::Monster}, {"EffectPath", Names::Prefab}});

// An event of a board is opened by its animator.
const ContentNeeds chests("Resources/Animators/Board/*.controller", R"("open":)", "anniversary_");
} // namespace

namespace Game {
MapInfo::MapInfo() : preload(std::make_shared<PreloadAsset>()) {}

std::string MapInfo::name() const { return Localization::Get("map." + i18n + ".name"); }

bool MapInfo::isFight() const {
    return type == "Chapter" || type == "Activity" || type == "Online" || type == "Club" || type == "SkillAutoTest";
}

const TextMap& ChapterChallengeLimitInfo::LimitParam() {
    if (merged) return *merged;
    merged.emplace();
    for (const TextMap* limits : {&LimitParam1, &LimitParam2, &LimitParam3}) {
        for (const auto& [kind, items] : *limits) {
            std::vector<std::string>& all = (*merged)[kind];
            all.insert(all.end(), items.begin(), items.end());
        }
    }
    return *merged;
}
} // namespace Game
