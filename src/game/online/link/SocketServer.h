#pragma once
#include "engine/net/Socket.h"
#include "game/online/link/Frame.h"

namespace Online {
class RoomPlayer;
class ServerRoom;

// The room server's one port. It has no thread: each step takes a bounded part of what has arrived, finds the player
// whom each frame is from, and hands it to the room. What a flood adds stays in the system's buffers, or is lost there.
class FSocketServer {
  public:
    // Makes the transport that the configuration names. Throws if it can't listen at this address.
    static std::shared_ptr<FSocketServer> Open(const Engine::Endpoint& local);
    virtual ~FSocketServer() = default;

    virtual void FixedUpdate(ServerRoom& room) = 0;
    // Does nothing for a player who hasn't been heard yet.
    virtual void SendMsg(const RoomPlayer& player, ByteSpan frame) = 0;

  protected:
    // Returns the player whom a frame is from, and from now on answers her at this address. Returns null if the frame
    // proves no right to speak for one.
    std::shared_ptr<RoomPlayer> Admit(ServerRoom& room, const ClientHead& head, const Engine::Endpoint& sender);

    std::vector<std::uint8_t> buffer = std::vector<std::uint8_t>(1 << 16); // no datagram is cut

  private:
    bool HasRightCode(const RoomPlayer& player, const ClientHead& head, const Engine::Endpoint& sender);

    // Wrong codes lately, by a hash of the sender's address and port, and by one of the address alone.
    std::vector<std::uint8_t> wrongCodesOfSender = std::vector<std::uint8_t>(1 << 16);
    std::vector<int> wrongCodesOfMachine = std::vector<int>(1 << 12);
    float wrongCodesSince = 0;
};
} // namespace Online
