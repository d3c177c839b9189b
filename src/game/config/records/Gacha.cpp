#include "game/config/records/Gacha.h"
#include "engine/reflect/Register.h"

REGISTER_AS(Game::GachaCatRate, "Game.GachaCat.GachaCatRate")
REGISTER_AS(Game::GachaDataDefGacha, "Game.GachaDataDef.Gacha")
REGISTER_AS(Game::GachaDataDefCardStarSeed, "Game.GachaDataDef.CardStarSeed")
REGISTER_AS(Game::GachaDataDefHedgeCardSeed, "Game.GachaDataDef.HedgeCardSeed")
REGISTER_AS(Game::GachaDataDefCard, "Game.GachaDataDef.Card")
