#pragma once
#include "online/room/BaseRoom.h"

namespace Online {
// The room server's room.
class ServerRoom : public BaseRoom {
  public:
    void InitOnlineData() override;
};
} // namespace Online
