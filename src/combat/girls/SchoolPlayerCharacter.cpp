/*
 * Constructs the character with modelInfos sized from the fighting-data limit.
 */
#include "combat/girls/SchoolPlayerCharacter.h"
#include "fight/level/SingleFighting.h"

// The clamp runs before the cast to std::size_t, so a zero or negative count becomes 1 and does
// not wrap to a huge unsigned size: -1 gives 1, 0 gives 1 and 4 gives 4.
SchoolPlayerCharacter::SchoolPlayerCharacter()
    : modelInfos(static_cast<std::size_t>(std::max(1, Game::SingleFighting::MaxFightingDataCount()))) {}
