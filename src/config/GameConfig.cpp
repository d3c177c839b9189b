/*
 * Defines the bullet effect lookup, which returns what NOT_BUILT yields.
 */
#include "config/GameConfig.h"
#include "engine/NotBuilt.h"

namespace Game {
std::shared_ptr<BulletEffectInfo> GameConfig::GetBulletEffectInfo(int) {
    return NOT_BUILT("finds a row of Skill/BulletEff.txt");
}
} // namespace Game
