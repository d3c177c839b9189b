#pragma once
#include "game/combat/buffs/AttributeLedger.h"
#include "game/combat/buffs/Auras.h"
#include "game/combat/buffs/AutoSkills.h"
#include "game/combat/buffs/Buffs.h"
#include "game/combat/buffs/Dots.h"
#include "game/combat/buffs/SpecialStates.h"
#include "game/combat/casts/ItemSkills.h"
#include "game/combat/casts/SkillBook.h"
#include "game/combat/casts/SkillCaster.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageResistance.h"

namespace Game {
// The pieces of a DamageCompent. They stand apart from it so that its many users don't depend on them.
//
// Each piece refers to the unit that owns it. A call that may kill the unit or drop it from its controller must hold a
// std::shared_ptr to the unit meanwhile; the public methods of DamageCompent do.
struct UnitParts {
    explicit UnitParts(DamageCompent& unit)
        : skills(unit), caster(unit), buffs(unit), items(unit), dots(unit), states(unit), auras(unit),
          regeneration(unit), autoSkills(unit) {}

    SkillBook skills;
    SkillCaster caster;
    Buffs buffs;
    ItemSkills items;
    Dots dots;
    SpecialStates states;
    Auras auras;
    Regeneration regeneration;
    AutoSkills autoSkills;
    DamageResistance resistance;
    AttributeLedger ledger;
    Engine::OrderedMap<int, DamageNumLimitInfo> hitLimits; // by skill

    bool hasLeft = false;                        // the list of units: nothing lasting acts any more
    std::weak_ptr<PlayerFightingData> fightData; // a girl's
    int containingEnergy = 0;                    // what a monster's attackers gain over all its hit points
    float eliteHpRate = 1;
    Engine::Vec3 lastPosition; // at the last step
};
} // namespace Game
