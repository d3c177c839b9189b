#pragma once
#include "game/fight/level/Fight.h"
#include "game/online/commands/Command.h"
#include "game/online/link/MemStream.h"

// Sends a command in one call. The types of the values are the format of its body:
//
//     Sending::ToServer(Command::GM_KillBot, senderIndex, count); // a byte and an int
namespace Online::Sending {
template <class T>
void Put(MemWrite& body, const T& value) {
    if constexpr (std::is_same_v<T, bool>)
        body.WriteBool(value);
    else if constexpr (std::is_same_v<T, std::uint8_t>)
        body.WriteByte(value);
    else if constexpr (std::is_same_v<T, int>)
        body.WriteInt(value);
    else if constexpr (std::is_same_v<T, float>)
        body.WriteFloat(value);
    else if constexpr (std::is_same_v<T, Engine::Vec2>)
        body.WriteVec2(value);
    else if constexpr (std::is_same_v<T, Engine::Vec3>)
        body.WriteVec3(value);
    else if constexpr (std::is_same_v<T, Engine::Rotation>)
        body.WriteQuaternion(value);
    else
        body.WriteString(value);
}

template <class... T>
void ToServer(Command command, const T&... values) {
    [[maybe_unused]] MemWrite& body = MessageBase::ToServer(command);
    (Put(body, values), ...);
    MessageBase::_SendToServer();
}

template <class... T>
void ToClient(RoomPlayer& player, Command command, const T&... values) {
    [[maybe_unused]] MemWrite& body = MessageBase::GetPlayerWriter(player, command);
    (Put(body, values), ...);
    MessageBase::_SendToClient(player);
}

// Calls the message's SendToClient for every player of the room.
template <class Message, class... T>
void ToAll(const T&... values) {
    for (const auto& player : Game::Fight::Players()) Message::SendToClient(*player, values...);
}
} // namespace Online::Sending
