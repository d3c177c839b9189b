/*
 * Builds a skill object by storing its id and level; the unnamed Magics argument is dropped.
 */
#include "combat/skills/FightSkillMagic.h"

Game::FightSkillMagic::FightSkillMagic(int skillId, int level, Magics) : SkillId(skillId), Level(level) {}
