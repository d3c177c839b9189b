/*
 * Registers FightDebug for reflection and gives FindByIndex and End bodies that report to
 * NOT_BUILT.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/FightDebug.h"

REGISTER(Online::FightDebug)

auto Online::FightDebug::FindByIndex(unsigned short) -> Online::FightDebug::Data& {
    NOT_BUILT("FindByIndex");
    // The result is a reference, so there is no empty value to return; throwing keeps control from
    // running off the end.
    throw std::logic_error("Online::FightDebug::FindByIndex is not built");
}

auto Online::FightDebug::End() -> void { NOT_BUILT("End"); }
