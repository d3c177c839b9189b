#pragma once
#include "config/records/Texts.h"
#include "engine/containers/OrderedMap.h"
#include <memory>

namespace Game {
// What girls say in the stories of a fight.
class FightStoryMsg {
  public:
    // By key, each message in the player's language.
    static Engine::OrderedMap<std::string, std::vector<std::shared_ptr<FightStoryMsgMsgInfo>>> messages;
    static void LoadStoryMsg(const std::string& root); // the folder of its table
};
} // namespace Game
