/*
 * Runs the room of a process that plays, either offline or against a room server. The constructor
 * resets the shared reconnect times and opens the room through InitSocket, which Begin calls
 * again. SendMsg stamps those times, then for a local room hands the command straight to its
 * handler through RunLocally. The isOpen flag keeps the opening from being done twice.
 */
#include "online/room/ClientRoom.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "fight/level/Fight.h"
#include "net/ReConnection.h"
#include "online/FightConfig.h"
#include "online/commands/Command.h"
#include "online/link/MemStream.h"

namespace Online {
using Engine::Time;
using UNet::ReConnection;

REGISTER(ClientRoom)

namespace {
constexpr float SecondsBeforeFirstReconnect = 2.5f;

// Runs a command as the room server would. It reads from a copy, since its handler may build the next command.
void RunLocally(ByteSpan command) {
    // Without a local player there is nobody to run the handler for, so the command is dropped.
    const auto player = Game::Fight::GetLocalPlayer();
    if (!player) return;

    const std::vector<std::uint8_t> copy(command.begin(), command.end());
    MemReader reader(copy);
    // The first byte is the command's id; the handler gets the same reader, placed after it.
    const auto id = static_cast<Command>(reader.ReadByte());
    MessageRegister::Dispatch(id, *player, reader);
}
} // namespace

// Zero in LastRevTime means that no time has been noted yet, which SendMsg tests for.
ClientRoom::ClientRoom(bool isLocal) : isLocal(isLocal) {
    ReConnection::LastRevTime = 0;
    ReConnection::LastSendTime = 0;
    InitSocket();
}

void ClientRoom::InitSocket() {
    // Sets the flag and tests its old value in one step. After the constructor has opened the
    // room, the call from Begin therefore returns here.
    if (std::exchange(isOpen, true)) return;

    // A room opened at real time 10 gets 12.5 as its BeginReconnectTime.
    FightConfig::BeginReconnectTime = Time::Real() + SecondsBeforeFirstReconnect;
    if (!isLocal) NOT_BUILT("makes the outgoing frame and connects to the room server");
}

void ClientRoom::Begin() {
    InitSocket();
    BaseRoom::Begin();
}

void ClientRoom::End() {
    BaseRoom::End();
    // A local room keeps isOpen set, so a later Begin doesn't move BeginReconnectTime.
    if (isLocal) return;

    NOT_BUILT("closes the link to the room server");
    isOpen = false;
}

void ClientRoom::FixedUpdate(float time) {
    BaseRoom::FixedUpdate(time);
    if (!isLocal && isOpen) NOT_BUILT("reads the server's frames, runs the handshake and sends the step's frame");
}

void ClientRoom::SendMsg(ByteSpan command) {
    ReConnection::LastSendTime = Time::Real();
    // The first send also starts the receive time, so that a wait measured from it begins now and
    // not at zero.
    if (ReConnection::LastRevTime == 0) ReConnection::LastRevTime = ReConnection::LastSendTime;

    if (isLocal)
        RunLocally(command);
    else
        NOT_BUILT("appends the command to the step's frame");
}

void ClientRoom::Reconnect() {
    if (!isLocal) NOT_BUILT("renews the link to the room server");
}
} // namespace Online
