/*
 * Registers the skill, damage and effect records of Skills.h for reflection. SkillAimCfg,
 * BulletStormCfg and CutInExpression are named without the Game namespace the others have.
 */
#include "config/records/Skills.h"
#include "engine/reflect/Register.h"

REGISTER(Game::FightSkillBaseInfo, Game::FightSkillGroupInfo, Game::AutoSkillBaseInfo, Game::BlinkBaseInfo,
         Game::MoveBaseInfo, Game::RangeDamageBaseInfo, Game::StateEffect, Game::FloatingSize,
         Game::SkillEnchantConfigInfo, SkillAimCfg, BulletStormCfg, CutInExpression, Game::SkillEffectFilterConfig,
         Game::SkillEffPreloadLevelEffs, Game::ResistanceInfo, Game::ChangeDamageBySelfBuffInfo)
