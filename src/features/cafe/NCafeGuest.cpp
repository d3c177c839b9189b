/*
 * Defines BuyCoins() as a single NOT_BUILT; its parameters have no names, as the body reads none.
 */
#include "features/cafe/NCafeGuest.h"
#include "engine/NotBuilt.h"

namespace Game {
void NCafeGuest::BuyCoins(bool, int, int, const ObjectPtr&, const ObjectPtr&, float, bool, const std::string&,
                          const std::string&, const std::string&, int) {
    NOT_BUILT("lets coins fly to the purse");
}
} // namespace Game
