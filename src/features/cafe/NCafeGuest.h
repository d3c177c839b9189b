#pragma once
#include "engine/scene/SceneObject.h"
#include <string>

namespace Game {
class NCafeGuest {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    // Lets coins fly that are worth `GoldSum` together. The calls are names of scripts' functions; empty for none.
    static void BuyCoins(bool isEx, int GoldSum, int max, const ObjectPtr& start, const ObjectPtr& dest, float baseTime,
                         bool isFromExchange, const std::string& startCall, const std::string& endCall,
                         const std::string& coinPath, int layout);
};
} // namespace Game
