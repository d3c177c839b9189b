/*
 * Registers the monster, vehicle, pet and elite skill records of Units.h for reflection, from the
 * Game and AIData namespaces and from outside both.
 */
#include "config/records/Units.h"
#include "engine/reflect/Register.h"

REGISTER(Game::MonsterTemplateInfo, Game::NpcDeathEff, Game::NpcDeathFly, Game::EliteSummon, Game::DestructibleDamage,
         VehicleTemplateInfo, VehicleStrength, MonsterFieldGuideInfo, SceneTriggerInfo, PetBuffCfg,
         AIData::EliteSkillTemplateInfo, AIData::EliteSkillInfo, Game::EliteSkillConfigInfo)
