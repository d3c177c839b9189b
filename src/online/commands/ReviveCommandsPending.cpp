/*
 * Holds the not-built bodies for the messages about deaths and revives, of single players and of
 * whole teams. Most notices come as a SendToAllPlayer, a SendToClient with the same data plus a
 * receiver, and a Process. All of them pass their names to NOT_BUILT without sending, reading or
 * changing anything.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/commands/ReviveCommands.h"

auto Online::MessageNotifyDeath::SendToAllPlayer(const OnTakeDamageInfo&, int) -> void { NOT_BUILT("SendToAllPlayer"); }

// The damage info comes by const reference, so the caller keeps ownership and must keep it alive
// during the call.
auto Online::MessageNotifyDeath::SendToClient(Online::RoomPlayer&, const OnTakeDamageInfo&, int) -> void {
    NOT_BUILT("SendToClient");
}

auto Online::MessageNotifyDeath::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageNotifyRevive::SendToAllPlayer(int) -> void { NOT_BUILT("SendToAllPlayer"); }

auto Online::MessageNotifyRevive::SendToClient(Online::RoomPlayer&, int) -> void { NOT_BUILT("SendToClient"); }

auto Online::MessageNotifyRevive::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageNotifyIsInRevive::SendToAllPlayer(int, float, Engine::Vec3) -> void {
    NOT_BUILT("SendToAllPlayer");
}

auto Online::MessageNotifyIsInRevive::SendToClient(Online::RoomPlayer&, int, float, Engine::Vec3) -> void {
    NOT_BUILT("SendToClient");
}

// False comes back before any of the number, time or position that the senders take has been read.
auto Online::MessageNotifyIsInRevive::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageNotifyEndRevive::SendToAllPlayer(int) -> void { NOT_BUILT("SendToAllPlayer"); }

auto Online::MessageNotifyEndRevive::SendToClient(Online::RoomPlayer&, int) -> void { NOT_BUILT("SendToClient"); }

auto Online::MessageNotifyEndRevive::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

// An int and a float convert into each other silently, so swapped arguments would still compile.
auto Online::MessageNotifyTeamDead::SendToAllPlayer(int, float) -> void { NOT_BUILT("SendToAllPlayer"); }

auto Online::MessageNotifyTeamDead::SendToClient(Online::RoomPlayer&, int, float) -> void { NOT_BUILT("SendToClient"); }

auto Online::MessageNotifyTeamDead::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

// Takes no float, unlike the MessageNotifyTeamDead senders above.
auto Online::MessageNotifyTeamAlreadyDead::SendToAllPlayer(int) -> void { NOT_BUILT("SendToAllPlayer"); }

auto Online::MessageNotifyTeamAlreadyDead::SendToClient(Online::RoomPlayer&, int) -> void { NOT_BUILT("SendToClient"); }

auto Online::MessageNotifyTeamAlreadyDead::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageNotifyTeamRevive::SendToServer() -> void { NOT_BUILT("SendToServer"); }

// The sender in SquadCommands.cpp adds no body, so the command byte is all there is to this
// message.
auto Online::MessageNotifyTeamRevive::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageDebugDeathAndRevive::SendToServer(int, int) -> void { NOT_BUILT("SendToServer"); }

// SquadCommands.cpp writes two ints for this command, id first and type second, so that is the
// order in which a reader meets them.
auto Online::MessageDebugDeathAndRevive::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}
