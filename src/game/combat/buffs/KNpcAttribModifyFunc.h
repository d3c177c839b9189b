#pragma once
#include "game/combat/damage/MagicDefine.h"
#include <span>

namespace Game {
class DamageCompent;
class FightSkillMagic;

// One attribute of a skill as it lands on a unit, begins to last there, or ends.
struct MagicUse {
    DamageCompent* launcher; // null when it has gone since its buff began; never for a one-time attribute
    DamageCompent& target;
    const FightSkillMagic& skill;
    const KMagicAttrib& attribute;
    int stacks = 1;
    bool isEnd = false;
    bool isFromItem = false;

    // Returns a value that stacks don't change: an id, a flag, a time.
    int Plain(std::size_t index) const { return attribute.At(index); }

    // Returns a value times the stacks, unless Skill/SuperIgnore.txt exempts it.
    int Amount(std::size_t index) const;

    // Returns what to add now: the amount at the start, its opposite at the end.
    int Change(std::size_t index) const { return isEnd ? -Amount(index) : Amount(index); }

    // Adds thousandths to a float of the target in a way that the opposite undoes exactly.
    void AddRate(float& field, int thousandths) const;
    // Counts this use among the holders of its attribute. Returns true if any holder is left.
    bool Hold(int key = 0) const;
};

// What each magic attribute does. An attribute without a handler does nothing here; others may read it from the skill.
class KNpcAttribModifyFunc {
  public:
    struct Handler {
        int magicId;
        void (*run)(const MagicUse& use);
    };

    // Runs the skill's one-time attributes.
    static void ApplyOnce(DamageCompent& launcher, DamageCompent& target, const FightSkillMagic& skill);
    // Begins or ends one attribute, if it is a lasting one.
    static void ApplyLasting(const MagicUse& use);

    static bool IsLasting(int magicId);

  private:
    // The handlers, by topic.
    static std::span<const Handler> OneTimeHandlers(); // AttributesOneTime.cpp
    static std::span<const Handler> NumberHandlers();  // AttributesOfNumbers.cpp
    static std::span<const Handler> SkillHandlers();   // AttributesOfSkills.cpp
    static std::span<const Handler> UnitHandlers();    // AttributesOfUnits.cpp

    static const Handler* FindLasting(int magicId);
};
} // namespace Game
