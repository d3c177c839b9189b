/*
 * Holds the not-built bodies of MessageBase and MessageRegister. They touch no buffer, handler
 * table or counter, and just pass their names to NOT_BUILT.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/commands/Command.h"

auto Online::MessageBase::ToServer(Online::Command) -> Online::MemWrite& {
    NOT_BUILT("ToServer");
    // A reference has no empty value to return, so the function ends with an exception instead of
    // the usual empty braces.
    throw std::logic_error("Online::MessageBase::ToServer is not built");
}

auto Online::MessageBase::GetPlayerWriter(const Online::RoomPlayer&, Online::Command) -> Online::MemWrite& {
    NOT_BUILT("GetPlayerWriter");
    throw std::logic_error("Online::MessageBase::GetPlayerWriter is not built");
}

auto Online::MessageBase::_SendToServer() -> void { NOT_BUILT("_SendToServer"); }

auto Online::MessageBase::_SendToClient(Online::RoomPlayer&) -> void { NOT_BUILT("_SendToClient"); }

auto Online::MessageRegister::Init() -> void { NOT_BUILT("Init"); }

auto Online::MessageRegister::Register(Online::Command, bool (*)(Online::RoomPlayer&, Online::MemReader&)) -> void {
    NOT_BUILT("Register");
}

auto Online::MessageRegister::Dispatch(Online::Command, Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Dispatch");
    return {};
}

auto Online::MessageRegister::IsDispatch() -> bool {
    NOT_BUILT("IsDispatch");
    // False, which reads as no handler running.
    return {};
}
