/*
 * Holds the not-built bodies for chat lines and emojis, in pairs: a Send command towards the
 * server and a Notify command towards a client. Senders write no message, and handlers read
 * nothing from their reader.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/commands/ChatCommands.h"

auto Online::MessageSendFightMsg::SendToServer(std::basic_string_view<char>) -> void { NOT_BUILT("SendToServer"); }

auto Online::MessageSendFightMsg::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    // Dispatch in Command.cpp hands a handler's result on to its own caller, so this false would
    // travel that far.
    return {};
}

auto Online::MessageSendFightEmoji::SendToServer(int) -> void { NOT_BUILT("SendToServer"); }

auto Online::MessageSendFightEmoji::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageNotifyFightMsg::SendToClient(Online::RoomPlayer&, std::basic_string_view<char>, unsigned char)
    -> void {
    NOT_BUILT("SendToClient");
}

auto Online::MessageNotifyFightMsg::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageNotifyFightEmoji::SendToClient(Online::RoomPlayer&, int, unsigned char) -> void {
    NOT_BUILT("SendToClient");
}

auto Online::MessageNotifyFightEmoji::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}
