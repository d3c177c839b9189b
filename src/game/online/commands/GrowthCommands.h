#pragma once
#include <cstdint>

// The commands by which a client gets its offers in a team fight and chooses among them. Its requests repeat until
// they are answered. Outside a team fight the handlers do nothing.
namespace Online {
class MemReader;
class RoomPlayer;

// Asks for the offers of a level.
struct MessageGrowupReq {
    static void SendToServer(std::uint8_t level);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// The offers of a level, and what was chosen there. Nothing is sent for a level that is not prepared.
struct MessageGrowupRsp {
    static void SendToClient(RoomPlayer& player, std::uint8_t level);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Chooses an offer.
struct MessageGrowupSelectReq {
    static void SendToServer(std::uint8_t level, int option);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Tells of a player's choice. The skill is 0 for a weapon and for a refused choice.
struct MessageGrowupSelectRsp {
    static void SendToAllClient(std::uint8_t playerIndex, std::uint8_t level, int skillId, int skillLevel);
    static void SendToClient(RoomPlayer& player, std::uint8_t playerIndex, std::uint8_t level, int skillId,
                             int skillLevel);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Reports that the sender's girl has touched a skill on the map. It is sent once, and counts only while the teams
// fight.
struct MessagePickSkill {
    static void SendToServer(std::uint8_t place);
    static bool Process(RoomPlayer& player, MemReader& reader);
};
} // namespace Online
