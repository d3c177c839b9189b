#pragma once
#include "engine/routine/Event.h"
#include "game/online/royale/ChickenCommandData.h"
#include <map>

namespace Online {
class RoomPlayer;

// Hands the battle royale's commands to whoever has registered for their type. A handler receives the commands about
// all players.
class ChickenCommandControl {
  public:
    using Handler = Engine::Callback<void(const ChickenCommandData&)>;

    void RegiesterChickenCommandHandle(ChickenCommandType commandType, const Handler& handler);
    void RemoveChickenCommandHandle(ChickenCommandType commandType, const Handler& handler);
    void DispatchCommand(ChickenCommandType commandType, const ChickenCommandData& commandData) const;

  private:
    std::map<ChickenCommandType, Engine::Event<void(const ChickenCommandData&)>> dicCommandHandles;
};

class ClientChickenCommandControl : public ChickenCommandControl {
  public:
    static ClientChickenCommandControl& GetInstance();

    // Asks for a change, which takes effect when the server echoes it.
    void SendCommand2Server(ChickenCommandType commandType, const ChickenCommandData& commandData) const;
    void ReceiveCommand(ChickenCommandType commandType, const ChickenCommandData& commandData) const;
};

class ServerChickenCommandControl : public ChickenCommandControl {
  public:
    static ServerChickenCommandControl& GetInstance();

    void SendCommand2AllClient(ChickenCommandType commandType, const ChickenCommandData& commandData) const;
    // Applies the command on the server, and then sends it to all clients.
    void ReceiveCommand(ChickenCommandType commandType, const ChickenCommandData& commandData) const;
};

// The two room commands that carry them: the type in 32 bits, then its body.
struct MessageChickenClient {
    static void SendToServer(ChickenCommandType type, const ChickenCommandData& data);
    // Drops what the sender may not ask for.
    static bool Process(RoomPlayer& player, MemReader& reader);
};

struct MessageChickenServer {
    static void SendToClient(RoomPlayer& target, ChickenCommandType type, const ChickenCommandData& data);
    static bool Process(RoomPlayer& player, MemReader& reader);
};
} // namespace Online
