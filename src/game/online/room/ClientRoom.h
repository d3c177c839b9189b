#pragma once
#include "core/SimpleDictionary.h"
#include "game/online/room/BaseRoom.h"

namespace Online {
class Frame;
class FSocketClient;

// The room of every process but the room server. Offline it runs each command's handler itself, at once.
class ClientRoom : public BaseRoom {
  public:
    explicit ClientRoom(bool isLocal);
    ~ClientRoom() override;

    void Begin() override;
    void End() override;
    void FixedUpdate(float time) override;
    void SendMsg(std::span<const std::uint8_t> command) override;
    // Runs the commands of a frame from the server, up to a faulty one.
    void ProcessMsg(std::span<const std::uint8_t> payload);
    // Connects to the room server again.
    void Reconnect();
    // Leaves her place to another device, for good.
    void Disconnect();

    const bool isLocal;                                 // the fight is offline
    SimpleDictionary<int, std::uint32_t> statusVersion; // acknowledgements still to be sent, by status id

    DESCRIBE(ClientRoom, (BaseRoom), isLocal)

  private:
    void InitSocket();
    void RepeatHandshake(RoomPlayer& me);
    void Report(RoomPlayer& me);
    void SendCurrentFrameToServer();

    // Online, from InitSocket until End or Disconnect.
    std::shared_ptr<FSocketClient> socketClient;
    bool isDisconnected = false;
    std::unique_ptr<Frame> frame;

    std::uint32_t fixedIndex = 0; // steps since the local player has had an index
    float lastCheckTime = 0;      // real time of the last step of the handshake
};
} // namespace Online
