/*
 * Both methods change nothing: each logs one warning, and IsEquals answers false for every
 * argument.
 */
#include "effects/events/AnimatorEventBase.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto AnimatorEventBase::IsEquals(const AnimatorEventBase*) const -> bool {
    NOT_BUILT("IsEquals");
    return {};
}

auto AnimatorEventBase::CloneBase(const AnimatorEventBase&) -> void { NOT_BUILT("CloneBase"); }
