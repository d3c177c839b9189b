#pragma once

namespace Game {
// The combat component of a unit.
class DamageCompent {
  public:
    bool HasSpecialState(int stateType) const;
    bool HasBuff(int buffId) const;
};
} // namespace Game
