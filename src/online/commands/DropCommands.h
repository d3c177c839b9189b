#pragma once
#include "engine/math/Vec.h"

namespace Online {
// A health pack has dropped on the room server.
struct MessageNotifyDropHE {
    static void SendToAllPlayer(Engine::Vec3 position, int type);
};

// A player has picked one. The server must check that it exists, is still free and lies near that player.
struct MessageNotifyPickHE {
    static void SendToServer(int id);
};
} // namespace Online
