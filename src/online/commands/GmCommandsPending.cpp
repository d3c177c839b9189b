#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/commands/GmCommands.h"

auto Online::MessageKillAllEnemy::SendToServer() -> void { NOT_BUILT("SendToServer"); }

auto Online::MessageKillAllEnemy::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessagePauseGame::SendToServer() -> void { NOT_BUILT("SendToServer"); }

auto Online::MessagePauseGame::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessagePauseGame::Toggle() -> void { NOT_BUILT("Toggle"); }

auto Online::MessageForbidEnemy::SendToServer() -> void { NOT_BUILT("SendToServer"); }

auto Online::MessageKillBot::SendToServer(unsigned char, int) -> void { NOT_BUILT("SendToServer"); }
