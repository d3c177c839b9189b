#pragma once
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"

// The body of a crate, barrel or barricade: a monster without AI that stays in the scene as a wreck.
class SchoolDestructibleCharacter : public SchoolAICharacter {
  public:
    static constexpr const char* death = "death"; // the animation state

    bool isDeadChangeTag = false;       // bullets pass through the wreck
    bool isDeadDisableCollider = false; // units do

    // The start waits for the level, which calls CustomStart.
    void Started() override {}

    void CustomStart() { SchoolAICharacter::Started(); }

    void StartAILogic() override;

    void PrepareDied(emAtcResult Result, emAttributeType attributeType, const OnTakeDamageInfo& info,
                     bool isDestoryImmediately) override;
    void Died(bool isDestoryImmediately) override;
    // Breaks it on request. Both arguments are ignored.
    void NotifySuicide(bool inSuicide, bool isDestoryImmediately);
    using SchoolAICharacter::NotifySuicide;
    // Swaps the intact model for the wreck.
    void FeignDeath();
    // Records the destruction for the clients of a battle royale.
    void EcFeignDeath();
    void DisableCollision(bool bDisable) override;
    void DisableAnimator();

  private:
    bool MayBreakHere();
    bool PlayBreaking();

    DESCRIBE_CLASS(SchoolDestructibleCharacter, (SchoolAICharacter)) {
        MEMBERS(SchoolDestructibleCharacter, isDeadChangeTag, isDeadDisableCollider, CustomStart, FeignDeath,
                EcFeignDeath, DisableAnimator)
        d.Member("NotifySuicide", Engine::Overload<void(bool, bool)>(&SchoolDestructibleCharacter::NotifySuicide));
    }
};

// The controller of a destructible. The level starts destructibles in rings of distance from the player.
class SchoolDestructibleController : public SchoolAIController {
  public:
    float distance = 0;             // squared, from the player when the level began starting them
    bool isDead = false;            // `destroy` has run
    bool needUpdateDeadPos = false; // the level spawned it, so it can be the last monster to die

    void Started() override;
    void CustomStart();

    void Disabled() override { needUpdateDeadPos = false; }

    // Replays, on a battle-royale client, a destruction that the server has reported.
    void destroy();

    DESCRIBE(SchoolDestructibleController, (SchoolAIController), distance, isDead, needUpdateDeadPos, CustomStart,
             destroy)
};
