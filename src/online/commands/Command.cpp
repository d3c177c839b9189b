/*
 * Frames outgoing room commands and routes incoming ones. A sender starts a message with ToServer
 * or GetPlayerWriter, appends its body to the returned writer, then calls the matching send
 * method, which hands the shared buffer to the fight's room. Incoming commands go through
 * Dispatch, which finds the handler by command number, so Init must have filled the table first.
 */
#include "online/commands/Command.h"
#include "core/Logger.h"
#include "fight/level/Fight.h"
#include "fight/level/GameMode.h"
#include "online/FightConfig.h"
#include "online/commands/DropCommands.h"
#include "online/commands/GmCommands.h"
#include "online/commands/GrowthCommands.h"
#include "online/link/MemStream.h"
#include "online/room/BaseRoom.h"
#include "online/room/RoomPlayer.h"
#include "online/royale/ChickenCommandControl.h"

namespace Online {
using Game::Logger;

namespace {
constexpr std::pair<Command, MessageRegister::ProcessCall> GameHandlers[] = {
    {Command::GM_KillAllEnemy, &MessageKillAllEnemy::Process},
    {Command::GM_PauseGame, &MessagePauseGame::Process},
    {Command::NotifyDropHE, &MessageNotifyDropHE::Process},
    {Command::NotifyPickHE, &MessageNotifyPickHE::Process},
    {Command::ChickenServerCommand, &MessageChickenServer::Process},
    {Command::ChickenClientCommand, &MessageChickenClient::Process},
    {Command::ApplyGrowupDataReq, &MessageGrowupReq::Process},
    {Command::ApplyGrowupDataRsp, &MessageGrowupRsp::Process},
    {Command::ApplyGrowupSelectReq, &MessageGrowupSelectReq::Process},
    {Command::ApplyGrowupSelectRsp, &MessageGrowupSelectRsp::Process},
    {Command::ApplyPickSkill, &MessagePickSkill::Process},
};

// Shared by all senders: starting a second message resets the first, so finish and send one before
// starting the next.
MemWrite outgoing;
// Indexed by command number; a null entry means that no handler is registered. Command::Max is the
// size and has no slot itself.
std::array<MessageRegister::ProcessCall, static_cast<std::size_t>(Command::Max)> processes{};
// A count, not a flag: a nested Dispatch takes it from 1 to 2 and back to 1, so IsDispatch stays
// true for the outer handler.
int runningHandlers = 0; // offline, a handler that sends a command runs the next one inside itself

std::shared_ptr<BaseRoom> RoomOrError() {
    auto room = Game::Fight::Ins->room;
    if (!room) Logger::Error("invalid room");
    return room;
}
} // namespace

MemWrite& MessageBase::ToServer(Command command) {
    outgoing.Reset();
    outgoing.WriteByte(static_cast<std::uint8_t>(command));
    return outgoing;
}

MemWrite& MessageBase::GetPlayerWriter(const RoomPlayer& subject, Command command) {
    outgoing.Reset();
    // Messages to clients begin with the index of the player they are about, ahead of the command
    // byte; those to the server begin with the command itself.
    outgoing.WriteByte(subject.index);
    outgoing.WriteByte(static_cast<std::uint8_t>(command));
    return outgoing;
}

void MessageBase::_SendToServer() {
    // Only an online server stops here. Offline the message still goes to the room, whatever
    // IsServer says.
    if (FightConfig::IsOnline() && FightConfig::IsServer()) return;
    if (const auto room = RoomOrError()) room->SendMsg(outgoing.GetBuffer());
}

void MessageBase::_SendToClient(RoomPlayer& player) {
    if (player.isRobot) return;
    if (const auto room = RoomOrError()) room->SendToPlayer(outgoing.GetBuffer(), player);
}

void MessageRegister::Init() {
    static bool isDone = false;
    // The exchange yields the old value: false on the first call, true afterwards, so a repeated
    // Init cannot overwrite handlers registered since.
    if (std::exchange(isDone, true)) return;
    for (const auto& [command, handler] : GameHandlers) Register(command, handler);
}

void MessageRegister::Register(Command command, ProcessCall handler) {
    // The checked at() throws for Command::Max or above; registering a command twice keeps the
    // later handler.
    processes.at(static_cast<std::size_t>(command)) = handler;
}

bool MessageRegister::Dispatch(Command command, RoomPlayer& player, MemReader& reader) {
    // Must come before the unchecked table access below.
    if (command >= Command::Max) {
        Logger::Error("invalid cmd: {0}", command);
        return false;
    }
    const ProcessCall handler = processes[static_cast<std::size_t>(command)];
    if (!handler) {
        Logger::Error("can not find cmd call: {0}", command);
        return true;
    }

    player.LastRecvMsgTime = Game::GameMode::GameTime;
    // Stays true if the handler never delivers a result.
    bool goesOn = true;
    ++runningHandlers;
    Engine::Log::Guard("room command", [&] { goesOn = handler(player, reader); });
    --runningHandlers;
    return goesOn;
}

bool MessageRegister::IsDispatch() { return runningHandlers > 0; }
} // namespace Online
