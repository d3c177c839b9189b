#pragma once
#include "engine/animation/Animator.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "testing/fight/UnitsTest.h"

namespace Testing {
// A battle with one of the sample's girls to look at. Mira, the first, has a pistol and walks 5 metres a second.
class GirlTest : public UnitsTest {
  protected:
    // Starts the battle, with Mira alone unless the options say otherwise.
    void Start(const Options& options = {.girls = 1}) {
        StartBattle(options);
        girl = Girl();
        body = girl->character;
        StepSeconds(0.2);
    }

    bool Plays(std::string_view state) const {
        return girl->animator()->Current().nameHash == Engine::Animation::Hash(state);
    }

    bool ShowsWeapon() const { return girl->Weapons[0]->IsActive(); }

    // Returns how far she gets while she is told to walk that way.
    Vec3 Walk(Vec3 direction, float seconds) {
        const Vec3 start = PlaceOf(girl);
        girl->member->SetMoveDirection(direction);
        StepSeconds(seconds);
        girl->member->SetMoveDirection({});
        return PlaceOf(girl) - start;
    }

    Engine::Ref<SchoolPlayerController> girl;
    Engine::Ref<SchoolPlayerCharacter> body;
};
} // namespace Testing
