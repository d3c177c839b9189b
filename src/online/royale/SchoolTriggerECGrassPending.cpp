/*
 * Registers SchoolTriggerECGrass with the reflection system and defines its methods with bodies
 * that pass the method's name to NOT_BUILT. They read neither the girl, the collider nor the flag
 * they are given.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/royale/SchoolTriggerECGrass.h"

REGISTER(Online::SchoolTriggerECGrass)

auto Online::SchoolTriggerECGrass::ChangePlayerRender(SchoolPlayerController&, bool) -> void {
    NOT_BUILT("ChangePlayerRender");
}

auto Online::SchoolTriggerECGrass::EnableShadowSimple(SchoolPlayerController&, bool) -> void {
    NOT_BUILT("EnableShadowSimple");
}

auto Online::SchoolTriggerECGrass::ChangeMat(SchoolPlayerController&, bool) -> void { NOT_BUILT("ChangeMat"); }

auto Online::SchoolTriggerECGrass::GrassId() const -> int {
    NOT_BUILT("GrassId");
    // Empty braces make the int 0, so a caller that gets an answer from here gets 0.
    return {};
}

auto Online::SchoolTriggerECGrass::ChangePlayerState(SchoolPlayerController&, bool) const -> void {
    NOT_BUILT("ChangePlayerState");
}

auto Online::SchoolTriggerECGrass::ContactBegan(Engine::Collider&) -> void { NOT_BUILT("ContactBegan"); }

auto Online::SchoolTriggerECGrass::ContactEnded(Engine::Collider&) -> void { NOT_BUILT("ContactEnded"); }

auto Online::SchoolTriggerECGrass::ChangeGrassState(SchoolPlayerController&) -> void { NOT_BUILT("ChangeGrassState"); }
