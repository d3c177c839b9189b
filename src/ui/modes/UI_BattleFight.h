/*
 * Keeps one shared static reference to the battle royale screen, beside its player controller and
 * dodge button; both methods end in NOT_BUILT, and SkillCasting starts false and is not changed by
 * them.
 */
#pragma once
#include "engine/NotBuilt.h"
#include "engine/scene/Component.h"

class SchoolPlayerController;

namespace Game {
class FightSkillAim;

// The screen of a battle royale.
class UI_BattleFight : public Engine::Component {
  public:
    static inline Engine::Ref<UI_BattleFight> Ins;

    void StartFight() { NOT_BUILT("reads the cool-down of the weapon swap"); }

    void CastSkillSet(const Engine::Ref<FightSkillAim>& button) { NOT_BUILT("remembers the button that is casting"); }

    Engine::Ref<SchoolPlayerController> chickenPlayer;
    Engine::Ref<FightSkillAim> Dodge;
    bool SkillCasting = false;
};
} // namespace Game
