/*
 * Registers the three record types of Bullets.h with the reflection system.
 */
#include "config/records/Bullets.h"
#include "engine/reflect/Register.h"

REGISTER(Game::BombingBaseInfo, Game::BulletBaseInfo, Game::BulletEffectInfo)
