/*
 * Registers the destructible character and its controller, and gives their methods bodies that
 * pass their own names to NOT_BUILT without touching members or arguments.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/monsters/Destructibles.h"

REGISTER(SchoolDestructibleCharacter)
REGISTER(SchoolDestructibleController)

auto SchoolDestructibleCharacter::StartAILogic() -> void { NOT_BUILT("StartAILogic"); }

auto SchoolDestructibleCharacter::PrepareDied(emAtcResult, emAttributeType, const OnTakeDamageInfo&, bool) -> void {
    NOT_BUILT("PrepareDied");
}

auto SchoolDestructibleCharacter::Died(bool) -> void { NOT_BUILT("Died"); }

// Two flags here against three in SchoolAICharacter::NotifySuicide, so neither signature can
// override the other.
auto SchoolDestructibleCharacter::NotifySuicide(bool, bool) -> void { NOT_BUILT("NotifySuicide"); }

auto SchoolDestructibleCharacter::FeignDeath() -> void { NOT_BUILT("FeignDeath"); }

auto SchoolDestructibleCharacter::EcFeignDeath() -> void { NOT_BUILT("EcFeignDeath"); }

auto SchoolDestructibleCharacter::DisableCollision(bool) -> void { NOT_BUILT("DisableCollision"); }

auto SchoolDestructibleCharacter::DisableAnimator() -> void { NOT_BUILT("DisableAnimator"); }

auto SchoolDestructibleCharacter::MayBreakHere() -> bool {
    NOT_BUILT("MayBreakHere");
    // Empty braces value-initialise the bool, so if NOT_BUILT lets control through, the caller is
    // told false; PlayBreaking ends the same way.
    return {};
}

auto SchoolDestructibleCharacter::PlayBreaking() -> bool {
    NOT_BUILT("PlayBreaking");
    return {};
}

auto SchoolDestructibleController::Started() -> void { NOT_BUILT("Started"); }

auto SchoolDestructibleController::CustomStart() -> void { NOT_BUILT("CustomStart"); }

auto SchoolDestructibleController::destroy() -> void { NOT_BUILT("destroy"); }
