#pragma once
#include "core/SimpleDictionary.h"
#include "game/online/status/Status.h"

// The two commands that keep records in step. Nothing is resent on a timer: in every step each side sends whatever is
// newer than the other's last acknowledgement, so loss, duplication and reordering only delay a change.
namespace Online {
class RoomPlayer;

// NotifyStatus: the changed records of one entity.
//
//     body:   u16 bytes, u8 StatusType, u16 owner index, u8 count, records
//     record: u16 bytes, u8 type, u32 version, what its Write wrote
struct MessageSyncStatus {
    // On the room server, sends a player what she lacks of the room, the players and the units that she sees.
    static void SyncRoomTo(RoomPlayer& player);
    // Sends the records of `target` that are newer than `version`: a player's input to the server, others to `player`.
    static void Sync(RoomPlayer& player, StatusType statusType, std::uint32_t version, StatusEntity& target);
    // Applies the records and acknowledges them. The room server takes only the sender's own input. Returns false if
    // a record doesn't fit the body, or input repeats a type.
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// SendVersion: a client's acknowledgements. The server's travel in PlayerStatusClientVersion.
//
//     body: u8 count, then for each i32 status id, u32 version
struct MessageVersion {
    // Takes versions by StatusEntity::GetStatusId, and sends as many commands as they need.
    static void SendToServer(const SimpleDictionary<int, std::uint32_t>& versions);
    // Ignores entities that don't exist, and versions that they haven't reached.
    static bool Process(RoomPlayer& player, MemReader& reader);
};
} // namespace Online
