#include "game/config/records/Online.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/config/tables/ContentNames.h"
#include <algorithm>

REGISTER(Online::TagInfo, Online::DropItemRefreshConfig, Online::DropItemPoolConfig, Online::ChickenScoreConfig,
         Online::ChickenTitleConfig, Online::CardPosInfo, Online::PvpLevelInfo, Online::PvpLevelCondition)
REGISTER_AS(Online::TeamFightConfigLevelUpExp, "Online.TeamFightConfig.LevelUpExp")
REGISTER_AS(Online::BattleGroundChangeStageGroundInfo, "Online.BattleGroundChangeStage.GroundInfo")

// What the tables name.
namespace {
using Engine::TypeOf;
using Game::ContentNames, Game::ContentTable, Game::Names;

const ContentTable levels("Pvp/Levels.txt", &TypeOf<Online::PvpLevelInfo>, "Id");
const ContentNames levelNames("Setting/Pvp/Levels.txt",
                              {{"Id", Names::Text("online.{0}")},
                               {"Id", Names::Text("online.{0}.detail")},
                               {"Type", Names::Between(1, 6), "", /*isNeeded=*/true},
                               {"Type-Name", Names::Text("ui.{0}"), "^[1-356]-(.+)$"}, // a battle royale shows none
                               {"MapId", Names::Map, "", /*isNeeded=*/true},
                               {"SmallPic", Names::Sprite}});
const ContentTable girlMissions("Pvp/LevelsCondition.txt", &TypeOf<Online::PvpLevelCondition>);
const ContentNames missionNames("Setting/Pvp/LevelsCondition.txt",
                                {{"LevelId", Names::Row("Pvp/Levels.txt")}, {"Dsc", Names::Text()}});
const ContentTable titles("Pvp/LevelsTag.txt", &TypeOf<Online::TagInfo>, "TagId");
const ContentNames titleNames("Setting/Pvp/LevelsTag.txt",
                              {{"Name", Names::Text()}, {"Levels", Names::Row("Pvp/Levels.txt")}});

// The battle royale
const ContentTable loot("EatingChicken/ItemDropPool.txt", &TypeOf<Online::DropItemPoolConfig>, "ID");
const ContentNames lootNames("Setting/EatingChicken/ItemDropPool.txt",
                             {{"Path", Names::Prefab},
                              {"GDPL", Names::Item, R"(^(\d+,\d+,\d+,\d+)$)"},
                              {"GDPL", Names::Skill, R"(^(\d+)$)"},
                              {"DisappearEffectID", Names::Row("EatingChicken/ItemDropPool.txt", "ID")}});
const ContentTable refreshing("EatingChicken/ItemDropConfig.txt", &TypeOf<Online::DropItemRefreshConfig>, "Type");
const ContentTable circles("EatingChicken/CircleShrink.txt", &TypeOf<Online::BattleGroundChangeStageGroundInfo>, "Id");
const ContentTable scores("EatingChicken/ChickenScoreConfig.txt", &TypeOf<Online::ChickenScoreConfig>, "ID");
const ContentTable ranks("EatingChicken/ChickenTitleConfig.txt", &TypeOf<Online::ChickenTitleConfig>, "ID");

// Team fights
constexpr std::string_view SkillOffer = R"(^(\d+))"; // and its level or weight
const ContentTable experience("Pvp/TeamFight/level_up.txt", &TypeOf<Online::TeamFightConfigLevelUpExp>, "Level");
const ContentNames offers("Setting/Pvp/TeamFight/*.txt", {{"Skill1", Names::Skill, SkillOffer},
                                                          {"Skill2", Names::Skill, SkillOffer},
                                                          {"Skill3", Names::Skill, SkillOffer},
                                                          {"Skill4", Names::Skill, SkillOffer}});
const ContentNames dropped("Setting/Pvp/TeamFight/drop_item.txt",
                           {{"Type", Names::Row("Pvp/TeamFight/item_type.txt", "Type")}});
const ContentNames droppedLooks("Setting/Pvp/TeamFight/item_type.txt", {{"ID", Names::Skill}, {"Path", Names::Prefab}});
} // namespace

bool Online::TagInfo::CheckLevelDiff(int level, int diff) const {
    const auto allows = [](const std::vector<int>& list, int value) {
        return list.empty() || std::ranges::find(list, value) != list.end();
    };
    return allows(Levels, level) && allows(Diffs, diff);
}

std::vector<std::string> Online::PvpLevelCondition::DscArg() const {
    if (Argument1.size() <= 2) return {""};
    return Engine::Text::Split(std::string_view(Argument1).substr(1, Argument1.size() - 2), ",");
}
