#pragma once
#include "engine/math/Vec.h"

namespace Online {
class MemReader;
class RoomPlayer;

// A health pack has dropped on the room server. Each player may pick it once.
struct MessageNotifyDropHE {
    static inline int NowHEId = 1; // of the next drop

    // Announces a drop under a new id. `type` is its drop item.
    static void SendToAllPlayer(Engine::Vec3 position, int type);
    static void SendToClient(RoomPlayer& player, Engine::Vec3 position, int id);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// A player has picked one.
struct MessageNotifyPickHE {
    static void SendToServer(int id);
    // Returns false for a drop that is unknown, far from the player, or picked by her already.
    static bool Process(RoomPlayer& player, MemReader& reader);
};
} // namespace Online
