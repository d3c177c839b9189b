#include "config/records/Online.h"
#include "engine/reflect/Register.h"

REGISTER(Online::TagInfo, Online::DropItemRefreshConfig, Online::DropItemPoolConfig, Online::ChickenScoreConfig,
         Online::ChickenTitleConfig, Online::CardPosInfo, Online::PvpLevelInfo, Online::PvpLevelCondition,
         Online::TeamFightConfigLevelUpExp, Online::BattleGroundChangeStageGroundInfo)
