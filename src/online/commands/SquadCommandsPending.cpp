/*
 * Holds not-built bodies for the three squad senders; each passes its name to NOT_BUILT and writes
 * no message.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/commands/SquadCommands.h"

auto Online::MessageNotifyReload::SendToClient(Online::RoomPlayer&, float, int) -> void { NOT_BUILT("SendToClient"); }

auto Online::MessageNotifyTeamRevive::SendToServer() -> void { NOT_BUILT("SendToServer"); }

auto Online::MessageDebugDeathAndRevive::SendToServer(int, int) -> void { NOT_BUILT("SendToServer"); }
