#include "game/config/records/Online.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include <algorithm>

REGISTER(Online::TagInfo, Online::DropItemRefreshConfig, Online::DropItemPoolConfig, Online::ChickenScoreConfig,
         Online::ChickenTitleConfig, Online::CardPosInfo, Online::PvpLevelInfo, Online::PvpLevelCondition)
REGISTER_AS(Online::TeamFightConfigLevelUpExp, "Online.TeamFightConfig.LevelUpExp")
REGISTER_AS(Online::BattleGroundChangeStageGroundInfo, "Online.BattleGroundChangeStage.GroundInfo")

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
