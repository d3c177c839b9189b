/*
 * Holds the not-built bodies of the debugging commands: ping and its reply, server errors, and
 * positions. Senders towards the server, senders towards clients and the Process handlers all hand
 * their names to NOT_BUILT and leave writers and readers untouched. Nothing is collected between
 * calls, so Flush and Reset have no state to work on.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/commands/DebugCommands.h"

auto Online::MessagePing::SendToServer(int) -> void { NOT_BUILT("SendToServer"); }

auto Online::MessagePing::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessagePingRsp::SendToClient(Online::RoomPlayer&, int) -> void { NOT_BUILT("SendToClient"); }

auto Online::MessagePingRsp::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageOpenServerErr::SendToServer() -> void { NOT_BUILT("SendToServer"); }

auto Online::MessageOpenServerErr::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageServerError::openServerError() -> bool {
    NOT_BUILT("openServerError");
    // False whatever the configuration, as nothing is looked up.
    return {};
}

// The string views do not own their text, so anything that must outlive the call needs a copy of
// its own.
auto Online::MessageServerError::SendToAllPlayer(std::basic_string_view<char>, std::basic_string_view<char>,
                                                 Engine::Log::Kind) -> void {
    NOT_BUILT("SendToAllPlayer");
}

auto Online::MessageServerError::Flush() -> void { NOT_BUILT("Flush"); }

auto Online::MessageServerError::Reset() -> void { NOT_BUILT("Reset"); }

// Takes the same text and kind as SendToAllPlayer, with a single receiver in front.
auto Online::MessageServerError::SendToClient(Online::RoomPlayer&, std::basic_string_view<char>,
                                              std::basic_string_view<char>, Engine::Log::Kind) -> void {
    NOT_BUILT("SendToClient");
}

auto Online::MessageServerError::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageGetOnlinePos::SendToServer() -> void { NOT_BUILT("SendToServer"); }

auto Online::MessageGetOnlinePos::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageNotifyDebugPosition::SendAllUnits(Online::RoomPlayer&) -> void { NOT_BUILT("SendAllUnits"); }

// The two vectors share a type, so the compiler accepts them in swapped order without a word.
auto Online::MessageNotifyDebugPosition::SendToClient(Online::RoomPlayer&, int, Engine::Vec3, Engine::Vec3) -> void {
    NOT_BUILT("SendToClient");
}

auto Online::MessageNotifyDebugPosition::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}
