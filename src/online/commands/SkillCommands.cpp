/*
 * Sends a player a reload notice: player index, command byte, reload time as a float, then the
 * member index.
 */
#include "online/commands/SkillCommands.h"
#include "online/link/MemStream.h"

namespace Online {
void MessageNotifyReload::SendToClient(RoomPlayer& player, float NextReloadTime, int memberIndex) {
    MemWrite& body = MessageBase::GetPlayerWriter(player, Command::ReloadAmmo);
    body.WriteFloat(NextReloadTime);
    body.WriteInt(memberIndex);
    MessageBase::_SendToClient(player);
}
} // namespace Online
