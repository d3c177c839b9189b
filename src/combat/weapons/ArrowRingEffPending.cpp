/*
 * Registers ArrowRingEff for reflection and defines methods whose bodies just pass their own name
 * to NOT_BUILT. They touch no fields and don't call one another. AngleBetweenArrows also returns a
 * float, which is 0.
 */
#include "combat/weapons/ArrowRingEff.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(ArrowRingEff)

auto ArrowRingEff::OnCastSkill(int) -> void { NOT_BUILT("OnCastSkill"); }

auto ArrowRingEff::UseOneArrow() -> void { NOT_BUILT("UseOneArrow"); }

auto ArrowRingEff::Created() -> void { NOT_BUILT("Created"); }

auto ArrowRingEff::Enabled() -> void { NOT_BUILT("Enabled"); }

auto ArrowRingEff::Frame() -> void { NOT_BUILT("Frame"); }

auto ArrowRingEff::Disabled() -> void { NOT_BUILT("Disabled"); }

auto ArrowRingEff::FindLauncher() -> void { NOT_BUILT("FindLauncher"); }

auto ArrowRingEff::PlaceArrows() -> void { NOT_BUILT("PlaceArrows"); }

auto ArrowRingEff::AngleBetweenArrows() const -> float {
    NOT_BUILT("AngleBetweenArrows");
    return {};
}
