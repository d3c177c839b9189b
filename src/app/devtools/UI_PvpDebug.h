#pragma once
#include "engine/NotBuilt.h"

namespace Game {
// Shows how well the link to the room server works.
class UI_PvpDebug {
  public:
    static void OnPingRsp(int frameIdx) { NOT_BUILT("measures the round trip of a ping"); }
};
} // namespace Game
