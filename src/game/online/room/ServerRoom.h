#pragma once
#include "game/online/link/MemStream.h"
#include "game/online/room/BaseRoom.h"

namespace Engine {
struct Endpoint;
}

namespace Online {
class FSocketServer;

DEFINE_ENUM(RoomStage, int, NotifyPlayerIndex, Ready, Loading, Fight, End, Max)

// The room server's room: it owns the port, runs what the clients send, and leads them into the fight.
class ServerRoom : public BaseRoom, public std::enable_shared_from_this<ServerRoom> {
  public:
    // Listens at once, and throws if it can't.
    ServerRoom();

    void InitOnlineData() override;
    void End() override;
    void FixedUpdate(float time) override;
    void SendToPlayer(ByteSpan command, RoomPlayer& player) override;
    void OnSpawnNpc(std::uint16_t unitIndex) override;
    void OnRemoveNpc(Game::DamageCompent& unit) override;

    // Sends a finished frame.
    void SendFrame(ByteSpan frame, const RoomPlayer& player);
    // Runs the commands of a frame's payload, up to a malformed one or to the sender's share of this step.
    void ProcessMsg(RoomPlayer& sender, ByteSpan payload);
    // In a room without a manager, gives the first free seat to a new sender. Returns null if there is none, or if
    // the sender has one.
    Player UpdatePlayerIndex(const Engine::Endpoint& sender);

    RoomStage stage = RoomStage::NotifyPlayerIndex;

    DESCRIBE(ServerRoom, (BaseRoom), stage)

  private:
    void ProcessStage();
    void ProcessNotifyPlayerIndex();
    void ProcessReady();
    void ProcessLoading();
    // Ends the fight when all players have been away for long.
    void CheckRoomClose();
    // Ends the process when nobody comes to begin the fight.
    void CheckEntrance() const;

    std::shared_ptr<FSocketServer> socketServer; // null after End
    std::array<int, 256> stepShares{};           // what each player, by index, has used up in this step
    const float openingTime;                     // real time
};
} // namespace Online
