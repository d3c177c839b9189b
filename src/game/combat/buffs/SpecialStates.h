#pragma once
#include "game/combat/damage/DamageTypes.h"
#include <array>

namespace Game {
// The special states of one unit, and its immunity after each. All types given to it are valid ones.
class SpecialStates {
  public:
    struct State : KNpcSpecialState {
        float totalTime = 0; // seconds, as last applied
        float safeUntil = 0; // game time until which it can't be applied again
        bool showsEffect = false;
    };

    explicit SpecialStates(DamageCompent& unit) : unit(unit) {}

    const State& operator[](emSpecialState type) const { return states[static_cast<std::size_t>(type)]; }

    bool IsImmune(emSpecialState type) const;
    // A running state keeps the longer time. The controller may refuse one that would take control of the unit.
    void Add(emSpecialState type, float seconds, const DamageCompent* launcher, int skillId);
    void End(emSpecialState type);
    void EndAll();
    void Step(float seconds);
    void HideEffect(emSpecialState type);

  private:
    State& At(emSpecialState type) { return states[static_cast<std::size_t>(type)]; }

    bool TakeControl(emSpecialState type);
    bool Stop(emSpecialState type);
    void ShowEffect(emSpecialState type);
    void Count(emSpecialState type, const DamageCompent* launcher, int skillId) const;

    DamageCompent& unit;
    std::array<State, SpecialStateCount> states;
    int running = 0; // how many of them
};
} // namespace Game
