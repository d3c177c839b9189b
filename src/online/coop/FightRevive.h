#pragma once
#include "engine/Object.h"
#include <memory>
#include <vector>

namespace Game {
class TeamMember;
}

namespace Online {
// The room server's rescue of fallen girls.
class FightRevive {
  public:
    static inline std::shared_ptr<FightRevive> Ins; // null in fights without rescues

    std::vector<Engine::Ref<Game::TeamMember>> deadList;
};
} // namespace Online
