// Methods of the game's classes that need the cafe.
#include "features/cafe/ai/NCafeGuest.h"
#include "game/utils/Utils.h"

namespace Game {
void Utils::CreateCoin(const std::string& flyCoinPath, const ObjectPtr& startTrans, int num, const ObjectPtr& destTrans,
                       int layout) {
    NCafeGuest::BuyCoins(false, num, std::min(num / 1500, 20), startTrans, destTrans, 0, true, "",
                         "GameManager.OnBuyCoinFlyEnd", flyCoinPath, layout);
}
} // namespace Game
