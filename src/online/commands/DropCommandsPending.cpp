/*
 * Holds the not-built bodies for dropped and picked health packs. Both Process methods are listed
 * in GameHandlers in Command.cpp, so Dispatch can reach them once Init has run.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/commands/DropCommands.h"

auto Online::MessageNotifyDropHE::SendToAllPlayer(Engine::Vec3, int) -> void { NOT_BUILT("SendToAllPlayer"); }

auto Online::MessageNotifyDropHE::SendToClient(Online::RoomPlayer&, Engine::Vec3, int) -> void {
    NOT_BUILT("SendToClient");
}

auto Online::MessageNotifyDropHE::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageNotifyPickHE::SendToServer(int) -> void { NOT_BUILT("SendToServer"); }

auto Online::MessageNotifyPickHE::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}
