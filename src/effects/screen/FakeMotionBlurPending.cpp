/*
 * Registers FakeMotionBlur; its two fade methods log one warning each and change no field.
 */
#include "effects/screen/FakeMotionBlur.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(FakeMotionBlur)

auto FakeMotionBlur::SetFadeIn(float) -> void { NOT_BUILT("SetFadeIn"); }

auto FakeMotionBlur::SetTime(float) -> void { NOT_BUILT("SetTime"); }
