#pragma once
#include <memory>

namespace Game {
class DamageCompent;
class FightSkillMagic;

// The lasting attributes of one buff or item skill on a unit. It remembers what it has applied, so that it can revert
// exactly that. A handler may change the effect while it is being applied; the change follows when that has finished.
class LastingEffect {
  public:
    enum class Source {
        Buff,
        Item,
        WeaponOnly, // an item skill of which only the weapon's own defensive attributes count so far
    };

    struct State {
        std::shared_ptr<FightSkillMagic> skill; // null applies nothing
        int stacks = 1;
        Source source = Source::Buff;
        std::weak_ptr<DamageCompent> launcher;
    };

    // Reverts what is applied and applies `state`, unless only the launcher differs. The caller keeps this object
    // alive.
    void Set(DamageCompent& unit, State state);
    // Reverts the effect if the unit has left the fight, and applies it again if it has come back.
    void Refresh(DamageCompent& unit);

  private:
    bool IsUpToDate(const State& due) const;
    static void Run(DamageCompent& unit, const State& state, bool isEnd);

    State applied;
    State wanted;
    bool isChanging = false;
};
} // namespace Game
