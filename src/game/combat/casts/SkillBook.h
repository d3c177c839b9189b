#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/combat/skills/SkillRecords.h"
#include <map>
#include <memory>
#include <span>

namespace Game {
class FightSkillMagic;
class WeaponItem;

// A unit's skills as its enchantments, groups and weapon have changed them.
class SkillBook {
  public:
    // What a buff puts in the place of the weapon's own skills.
    struct Replacement {
        int sourceSkillId = 0;
        int mainSkill = 0;
        int deputySkill = 0;
        int level = 0; // 0 keeps the weapon's
        bool mutesWeapon = false;
    };

    explicit SkillBook(DamageCompent& unit) : unit(unit) {}

    std::shared_ptr<FightSkillMagic> Get(int skillId, int level);

    // Forgets what the enchantments had made of the skills.
    void DropEnchanted() { enchanted.clear(); }

    // The record stays where it is for the unit's life.
    GroupEnhance& Group(int groupId) { return groups[groupId]; }

    GroupEnhance SumOf(std::span<const int> groupIds) const;

    // Takes over the numbers of the weapon that the girl holds now.
    void ReadWeapon();
    // The replacement added last counts.
    void AddReplacement(const Replacement& replacement);
    void RemoveReplacement(int sourceSkillId);
    // Adds or removes a cut of the tactical skill's cool-down, in thousandths. Cuts multiply.
    void ChangeCooldownCut(int cut, bool isEnd);

    std::shared_ptr<WeaponItem> ownWeapon; // set aside while a buff lends her another

  private:
    void UseLastReplacement();

    DamageCompent& unit;
    Engine::OrderedMap<int, std::shared_ptr<FightSkillMagic>> enchanted; // by skill, at the level last asked for
    std::map<int, GroupEnhance> groups;
    std::vector<Replacement> replacements;
    std::vector<int> cooldownCuts;
};
} // namespace Game
