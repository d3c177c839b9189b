#pragma once
#include "game/combat/buffs/LastingEffect.h"
#include "game/combat/damage/DamageTypes.h"
#include "game/config/records/Skills.h"

namespace Game {
// The buffs on one unit: at most one for each skill, in the order in which they came.
class Buffs {
  public:
    struct Buff {
        std::shared_ptr<FightSkillMagic> skill;
        std::weak_ptr<DamageCompent> launcher;
        int stacks = 0;
        float endTime = 0;   // on the game clock; 0 for never
        float duration = 0;  // seconds; 0 for ever
        bool isValid = true; // false while its cast limits don't hold
        bool isRemoved = false;
        LastingEffect effect;
        std::string shownEffect;
    };

    explicit Buffs(DamageCompent& unit) : unit(unit) {}

    // Adds the buff, or a stack of it, without asking whether the launcher may.
    void Add(const std::shared_ptr<FightSkillMagic>& skill, DamageCompent& launcher, bool isInit);
    void Remove(int skillId, bool showsText);
    // Removes the buffs whose skills have this attribute.
    void RemoveAllWith(int magicId);
    void RemoveAllFrom(const DamageCompent* launcher);
    // Removes the buffs whose time is over.
    void Step();
    void CheckCastLimits();
    // See LastingEffect::Refresh.
    void Refresh();

    // Returns the buff, or null. It is valid until the next change.
    const Buff* Find(int skillId) const;

    const std::vector<std::shared_ptr<Buff>>& All() const { return buffs; }

    std::vector<ChangeDamageBySelfBuffInfo> stackBonuses; // what skills make of the stacks of other buffs

  private:
    std::shared_ptr<Buff> Get(int skillId) const;
    void Apply(Buff& buff);
    void Show(Buff& buff, bool showsText);
    void Hide(Buff& buff, bool showsText);
    void RemoveWhere(auto isGone);

    DamageCompent& unit;
    std::vector<std::shared_ptr<Buff>> buffs;
};
} // namespace Game
