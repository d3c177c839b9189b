/*
 * Answers both questions about a unit with whatever NOT_BUILT yields, converted to bool; neither
 * id is read.
 */
#include "combat/DamageCompent.h"
#include "engine/NotBuilt.h"

namespace Game {
bool DamageCompent::HasSpecialState(int) const { return NOT_BUILT("whether a special state has time left"); }

bool DamageCompent::HasBuff(int) const { return NOT_BUILT("whether the unit carries a buff"); }
} // namespace Game
