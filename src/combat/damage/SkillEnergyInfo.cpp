/*
 * Builds a SkillEnergyInfo from its DamageCompent alone.
 */
#include "combat/damage/SkillEnergyInfo.h"

// The int and the vector have no names, so the values passed there cannot affect the object.
Game::SkillEnergyInfo::SkillEnergyInfo(DamageCompent& dc, int, std::vector<int>) : damageCompent(dc) {}
