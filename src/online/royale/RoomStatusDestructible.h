#pragma once
#include "engine/Object.h"
#include "engine/math/Vec.h"

class SchoolDestructibleController;

namespace Online {
// Tells the clients of a battle royale which destructibles have been destroyed. Each is known by its position.
class RoomStatusDestructible {
  public:
    static void Register(Engine::Vec3 position, const Engine::Ref<SchoolDestructibleController>& controller);
    // On the room server, records that the destructible at this position is destroyed.
    static void Update(Engine::Vec3 position);
};
} // namespace Online
