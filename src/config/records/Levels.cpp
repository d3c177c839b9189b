/*
 * Registers the map, chapter, formation and club boss records of Levels.h for reflection, together
 * with the grid map's prefab record.
 */
#include "config/records/Levels.h"
#include "engine/reflect/Register.h"

REGISTER(Game::MapInfo, Game::ChapterChallengeLimitInfo, Game::ChallengeMonPoint, Game::ChapterDropItemMonster,
         Game::DropEffect, Game::FixedFormation, Game::GirlTestTeam, Game::ClubBossMap, Game::ClubBossGrid,
         Game::ClubBossLine, Game::GridMapMgrItemPrefabInfo)
