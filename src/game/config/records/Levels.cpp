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
using Engine::TypeOf;
using Game::ContentNames, Game::ContentNeeds, Game::ContentTable, Game::Names;

const ContentNames maps("Setting/Map/map.txt", {{"scene", Names::File("Scenes/{0}")},
                                                {"type-id", Names::File("Resources/Preload/LevelResource/Level{0}"),
                                                 R"(^(?:Chapter|Online)-(\d+)$)"},
                                                {"music", Names::Sound}});
const ContentNeeds mapScenes("Setting/Map/map.txt", "scene");
const ContentNeeds mapTypes("Setting/Map/map.txt", "type");
const ContentNames levelLoot("Setting/Map/ChapterDropItemMonster.txt",
                             {{"DropItemMonsters", Names::Monster, R"((\d+),\d+)"}});
const ContentNames events("Setting/Activities/Events/Events.txt", {{"MapID", Names::Map}});
const ContentNames tower("Setting/Activities/SmallTower/*.txt", {{"MapId", Names::Map}});
const ContentTable cells("Club/ClubBossMap_*.txt", &TypeOf<Game::ClubBossMap>, "GridId");
const ContentTable route("Club/ClubBossLine_*.txt", &TypeOf<Game::ClubBossLine>, "Id");
const ContentTable looks("Club/ClubBossGrid.txt", &TypeOf<Game::ClubBossGrid>, "GridTypeId");
const ContentNames clubCells("Setting/Club/ClubBossMap_*.txt",
                             {{"GridTypeId", Names::Row("Club/ClubBossGrid.txt", "GridTypeId")},
                              {"GridId", Names::Part("Scenes/Club.scene").As("jichu{0:D3}")},
                              {"AroundIds", Names::Row("Club/ClubBossMap_1.txt", "GridId")},
                              {"LevelId", Names::Map}});
const ContentNames clubRoute("Setting/Club/ClubBossLine_*.txt",
                             {{"GridId", Names::Row("Club/ClubBossMap_1.txt", "GridId"), "", /*isNeeded=*/true}});
const ContentNames clubLooks("Setting/Club/ClubBossGrid.txt", {{"Normal", Names::Prefab},
                                                               {"Fight", Names::Prefab},
                                                               {"Fighting", Names::Prefab},
                                                               {"Fighted", Names::Prefab}});
const ContentTable mapItems("Activities/RemakeActivity/ItemPrefabPath.txt", &TypeOf<Game::GridSceneMgrItemPrefabInfo>,
                            "Id");
const ContentNames boardItems("Setting/Activities/RemakeActivity/ItemPrefabPath.txt",
                              {{"PrefabPath", Names::Prefab}, {"PickEff", Names::Prefab}});
// Formations that an activity gives.
constexpr std::string_view EachItem = R"(\[([\d-]+)\])";
constexpr std::string_view OneItem = R"(^([\d,]+)$)";
const ContentTable testTeams("Activities/GirlTest/GirlTestTeam.txt", &TypeOf<Game::GirlTestTeam>, "ID");
const ContentNames testTeamItems("Setting/Activities/GirlTest/GirlTestTeam.txt",
                                 {{"Character1", Names::Item, EachItem},
                                  {"Character2", Names::Item, EachItem},
                                  {"Character3", Names::Item, EachItem},
                                  {"Weapon1", Names::Item, EachItem},
                                  {"Weapon2", Names::Item, EachItem},
                                  {"Weapon3", Names::Item, EachItem},
                                  {"AllCharacter", Names::Item, EachItem},
                                  {"AllWeapon", Names::Item, EachItem}});
const ContentTable formations("Activities/MusicActivity/FixedFormation.txt", &TypeOf<Game::FixedFormation>, "Index");
const ContentNames formationItems("Setting/Activities/MusicActivity/FixedFormation.txt",
                                  {{"GDPL", Names::Item, OneItem},
                                   {"WeaponGDPL", Names::Item, OneItem},
                                   {"SubCard1GDPL", Names::Item, OneItem},
                                   {"Rune1GDPL", Names::Item, OneItem},
                                   {"Rune1Skills", Names::Row("Item/RuneSkillList.txt")}});

const ContentNames spawning("Game_SpawnEnemy", {{"enemyParams.enemyID", Names::Monster},
                                                {"enemyParams.dropId", Names::Row("DropItem/DropItem.txt", "id")},
                                                {"enemyParams.randomSkillIds",
                                                 Names::Row("Skill/EliteSkillAllConfig.txt", "SkillId"), R"((\d+))"},
                                                {"EffectPath", Names::Prefab}});
const ContentNames onlineSpawning("Game_SpawnEnemyPvp",
                                  {{"enemyParams.enemyID", Names::Monster}, {"EffectPath", Names::Prefab}});
constexpr Names Batch = Names::Part("Resources/Machines/*.machine", "BatchID");
const ContentNames awaited("Game_IsAllEnemyDead", {{"batchID", Batch}});
const ContentNames stories("Game_Story", {{"StoryId", Names::File("Setting/Cartoon/{0}"), "", /*isNeeded=*/true}});
constexpr Names Heard = Names::Event("Resources/Machines/*.machine");
const ContentNames introductions("Game_PlayMatinee",
                                 {{"sequenceCG", Names::File("Resources/Prefabs/Map/CG/{0}"), "", /*isNeeded=*/true},
                                  {"BossName", Names::Text()},
                                  {"Descripte1", Names::Text()},
                                  {"Descripte2", Names::Text()},
                                  {"BossIcon", Names::Sprite},
                                  {"eventName", Heard}});
const ContentNames gears("Game_GearTriggerEvent", {{"sendEvent", Heard}});
const ContentNames triggers("Game.GameTrigger", {{"eventName", Heard}});
const ContentNames raising("RaiseEvent", {{"event", Heard}});
const ContentNames messages("Game_ShowMessage", {{"msgId", Names::Row("Language/ignore/GirlMsg.txt", "key")}});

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
