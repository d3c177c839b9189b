/*
 * Builds three squad messages in the buffer shared through MessageBase, so each is filled and sent
 * before the next begins.
 */
#include "online/commands/SquadCommands.h"
#include "online/link/MemStream.h"

namespace Online {
void MessageNotifyReload::SendToClient(RoomPlayer& player, float NextReloadTime, int any) {
    MemWrite& body = MessageBase::GetPlayerWriter(player, Command::ReloadAmmo);
    body.WriteFloat(NextReloadTime);
    body.WriteInt(any);
    MessageBase::_SendToClient(player);
}

void MessageNotifyTeamRevive::SendToServer() {
    MessageBase::ToServer(Command::NotifyTeamRevive);
    MessageBase::_SendToServer();
}

void MessageDebugDeathAndRevive::SendToServer(int id, int type) {
    MemWrite& body = MessageBase::ToServer(Command::DebugOnlineDead);
    // Both values are ints, so a reader can tell id from type only by this order.
    body.WriteInt(id);
    body.WriteInt(type);
    MessageBase::_SendToServer();
}
} // namespace Online
