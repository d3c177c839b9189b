#pragma once
#include "core/Random.h"

namespace Game {
// The combat component of a unit.
class DamageCompent {
  public:
    Online::Random random; // the unit's draws, the same on every peer
    bool HasSpecialState(int stateType) const;
    bool HasBuff(int buffId) const;
};
} // namespace Game
