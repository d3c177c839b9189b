#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/combat/buffs/LastingEffect.h"

namespace Game {
// The skills of a unit's equipment. They act like buffs that nobody sees, and each counts once however often it is put
// on.
class ItemSkills {
  public:
    explicit ItemSkills(DamageCompent& unit) : unit(unit) {}

    void Add(int skillId, int level, bool isWeaponOnly);
    void Remove(int skillId);
    // See LastingEffect::Refresh.
    void Refresh();

  private:
    struct Entry {
        LastingEffect effect;
        bool isWhole = false;
    };

    DamageCompent& unit;
    // By skill. Entries stay when their skill goes, since every bullet of an earlier weapon puts it on again.
    Engine::OrderedMap<int, std::unique_ptr<Entry>> entries;
};
} // namespace Game
