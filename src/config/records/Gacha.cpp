/*
 * Registers the gacha records of Gacha.h with the reflection system.
 */
#include "config/records/Gacha.h"
#include "engine/reflect/Register.h"

REGISTER(Game::GachaCatRate, Game::GachaDataDefGacha, Game::GachaDataDefCardStarSeed, Game::GachaDataDefHedgeCardSeed,
         Game::GachaDataDefCard)
