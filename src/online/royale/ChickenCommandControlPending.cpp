/*
 * Holds placeholder bodies for sending battle-royale commands between client and server and
 * handing them to registered handlers. Each one passes its name to NOT_BUILT; no handler is stored
 * and no command is sent. The two GetInstance methods throw if NOT_BUILT returns, while the
 * Process methods report false.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/royale/ChickenCommandControl.h"

// The callback comes by const reference and isn't copied here, so nothing is left for
// DispatchCommand to call.
auto Online::ChickenCommandControl::RegiesterChickenCommandHandle(
    Online::ChickenCommandType, const Engine::Callback<void(const Online::ChickenCommandData&)>&) -> void {
    NOT_BUILT("RegiesterChickenCommandHandle");
}

// Takes a callback as well as a type, so the caller needs to hold on to the one it registered.
auto Online::ChickenCommandControl::RemoveChickenCommandHandle(
    Online::ChickenCommandType, const Engine::Callback<void(const Online::ChickenCommandData&)>&) -> void {
    NOT_BUILT("RemoveChickenCommandHandle");
}

// Const, like the sending and receiving methods below: dispatching can't change the control's own
// members unless they are mutable.
auto Online::ChickenCommandControl::DispatchCommand(Online::ChickenCommandType, const Online::ChickenCommandData&) const
    -> void {
    NOT_BUILT("DispatchCommand");
}

auto Online::ClientChickenCommandControl::GetInstance() -> Online::ClientChickenCommandControl& {
    NOT_BUILT("GetInstance");
    // A reference has no empty value to fall back on, unlike a pointer, so the way out is an
    // exception. Callers get no instance to test.
    throw std::logic_error("Online::ClientChickenCommandControl::GetInstance is not built");
}

auto Online::ClientChickenCommandControl::SendCommand2Server(Online::ChickenCommandType,
                                                             const Online::ChickenCommandData&) const -> void {
    NOT_BUILT("SendCommand2Server");
}

auto Online::ClientChickenCommandControl::ReceiveCommand(Online::ChickenCommandType,
                                                         const Online::ChickenCommandData&) const -> void {
    NOT_BUILT("ReceiveCommand");
}

auto Online::ServerChickenCommandControl::GetInstance() -> Online::ServerChickenCommandControl& {
    NOT_BUILT("GetInstance");
    // Throws for the same reason as the client's control: there is no object to refer to.
    throw std::logic_error("Online::ServerChickenCommandControl::GetInstance is not built");
}

auto Online::ServerChickenCommandControl::SendCommand2AllClient(Online::ChickenCommandType,
                                                                const Online::ChickenCommandData&) const -> void {
    NOT_BUILT("SendCommand2AllClient");
}

auto Online::ServerChickenCommandControl::ReceiveCommand(Online::ChickenCommandType,
                                                         const Online::ChickenCommandData&) const -> void {
    NOT_BUILT("ReceiveCommand");
}

// Needs no player argument, whereas MessageChickenServer::SendToClient is told which player to
// address.
auto Online::MessageChickenClient::SendToServer(Online::ChickenCommandType, const Online::ChickenCommandData&) -> void {
    NOT_BUILT("SendToServer");
}

// Returns false without reading, so the reader stays where the caller left it.
auto Online::MessageChickenClient::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageChickenServer::SendToClient(Online::RoomPlayer&, Online::ChickenCommandType,
                                                const Online::ChickenCommandData&) -> void {
    NOT_BUILT("SendToClient");
}

// As on the client's side, the result is false and the message's bytes stay unread.
auto Online::MessageChickenServer::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}
