/*
 * Holds the not-built bodies for the rest of the developers' commands. Senders and handlers alike
 * pass their names to NOT_BUILT; no message is written, no reader is advanced and no game state
 * changes. Handlers then return false, which Dispatch would give to its caller.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/commands/GmCommands.h"

auto Online::MessageCallMonster::SendToServer(const AIData::FSpawnEnemyParam&) -> void { NOT_BUILT("SendToServer"); }

auto Online::MessageCallMonster::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageCallMonsterRsp::SendToAllPlayer(const AIData::FSpawnEnemyParam&, int) -> void {
    NOT_BUILT("SendToAllPlayer");
}

// Carries the same spawn data and number as SendToAllPlayer, plus the one player to receive them.
auto Online::MessageCallMonsterRsp::SendToClient(Online::RoomPlayer&, const AIData::FSpawnEnemyParam&, int) -> void {
    NOT_BUILT("SendToClient");
}

auto Online::MessageCallMonsterRsp::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessagePassGame::SendToServer(bool) -> void { NOT_BUILT("SendToServer"); }

auto Online::MessagePassGame::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

// Its sender in GmCommands.cpp writes the command byte alone, so the reader has no body to offer.
auto Online::MessageForbidEnemy::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

// The sender in GmCommands.cpp writes a sender index as one byte and then a count as an int;
// neither is read here.
auto Online::MessageKillBot::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageSetGameTime::SendToServer(int) -> void { NOT_BUILT("SendToServer"); }

auto Online::MessageSetGameTime::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageSetTeamBattleKillCount::SendToServer(int) -> void { NOT_BUILT("SendToServer"); }

auto Online::MessageSetTeamBattleKillCount::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageShortCD::SendToServer() -> void { NOT_BUILT("SendToServer"); }

auto Online::MessageShortCD::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

// Unlike the request MessageShortCD, which has no arguments, the notice carries a bool.
auto Online::MessageNotifyShortCD::SendToAllPlayer(bool) -> void { NOT_BUILT("SendToAllPlayer"); }

auto Online::MessageNotifyShortCD::SendToClient(Online::RoomPlayer&, bool) -> void { NOT_BUILT("SendToClient"); }

auto Online::MessageNotifyShortCD::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}
