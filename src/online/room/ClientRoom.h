#pragma once
#include "core/SimpleDictionary.h"
#include "online/room/BaseRoom.h"

namespace Online {
// The room of every process but the room server. Offline it runs each command's handler itself, at once.
class ClientRoom : public BaseRoom {
  public:
    explicit ClientRoom(bool isLocal);

    void Begin() override;
    void End() override;
    void FixedUpdate(float time) override;
    void SendMsg(std::span<const std::uint8_t> command) override;
    // Connects to the room server again.
    void Reconnect();

    const bool isLocal;                                 // the fight is offline
    SimpleDictionary<int, std::uint32_t> statusVersion; // acknowledgements still to be sent, by status id

    DESCRIBE(ClientRoom, (BaseRoom), isLocal)

  private:
    void InitSocket();

    bool isOpen = false;
};
} // namespace Online
