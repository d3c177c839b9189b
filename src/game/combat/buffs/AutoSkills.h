#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/combat/casts/AutoCast.h"
#include "game/config/records/Types.h"

namespace Game {
// The automatic skills of one unit, by the kind of trigger that they answer.
class AutoSkills {
  public:
    explicit AutoSkills(DamageCompent& unit) : unit(unit) {}

    void Add(int autoSkillId, int level);
    void Remove(int autoSkillId);
    // Fires the kinds that wait for a state of the unit rather than for an event.
    void Step();

    // An entry stays for the unit's life once it is made.
    Engine::OrderedMap<int, std::unique_ptr<AutoCast>> byKind;

  private:
    DamageCompent& unit;
    int seenKillCount = 0; // the squad's combo at the last step
};
} // namespace Game
