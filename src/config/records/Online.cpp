/*
 * Registers the Online records for reflection. Two of them go through REGISTER_AS, which gives
 * them dotted names that differ from their C++ names, so a lookup by name must use the dotted
 * form.
 */
#include "config/records/Online.h"
#include "engine/reflect/Register.h"

REGISTER(Online::TagInfo, Online::DropItemRefreshConfig, Online::DropItemPoolConfig, Online::ChickenScoreConfig,
         Online::ChickenTitleConfig, Online::CardPosInfo, Online::PvpLevelInfo, Online::PvpLevelCondition)
REGISTER_AS(Online::TeamFightConfigLevelUpExp, "Online.TeamFightConfig.LevelUpExp")
REGISTER_AS(Online::BattleGroundChangeStageGroundInfo, "Online.BattleGroundChangeStage.GroundInfo")
