/*
 * Ties each room command to the side that may send it and to the handler that reads it, and builds
 * outgoing commands in one shared buffer. Init fills the handler table and must run before
 * Dispatch can find the game's handlers. Dispatch does not check the direction itself, so whoever
 * receives a command has to ask IsForServer or IsForClient first. To send, a command is started,
 * its body is written and it is handed to the room, with no other command started in between.
 */
#include "game/online/commands/Command.h"
#include "core/Logger.h"
#include "game/Hooks.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/ChatCommands.h"
#include "game/online/commands/DebugCommands.h"
#include "game/online/commands/DropCommands.h"
#include "game/online/commands/GmCommands.h"
#include "game/online/commands/GrowthCommands.h"
#include "game/online/commands/JoinCommands.h"
#include "game/online/commands/ReviveCommands.h"
#include "game/online/commands/SkillCommands.h"
#include "game/online/link/Complaints.h"
#include "game/online/link/MemStream.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/royale/ChickenCommandControl.h"
#include "game/online/status/StatusSync.h"

namespace Online {
using Game::Logger;

namespace {
// Who may send a command. Server has to stay first: its value is zero, which is what commands
// without a row get. Developer stands for a client whose command counts only while IsOpenGM is
// set, Both for commands that go either way.
enum class Sender { Server, Client, Developer, Both };

// Max is one past the last id, so arrays of this size can be indexed by any valid command.
constexpr auto CommandCount = static_cast<std::size_t>(Command::Max);

struct CommandRow {
    Command command;
    Sender sender;
    MessageRegister::ProcessCall handler;
};

// The order of the rows doesn't matter, as both tables are filled by id; of two rows for one
// command the later would win. The direction can't be told from the name: NotifyTeamRevive comes
// from clients, NotifyRevive from the server. A new command needs a row here, or else Dispatch
// finds no handler for it.
constexpr CommandRow GameCommands[] = {
    {Command::ApplyPlayerIndex, Sender::Client, &MessageApplyPlayerIndex::Process},
    {Command::NotifyPlayerIndex, Sender::Server, &MessageNotifyPlayerIndex::Process},
    {Command::NotifyOtherPlayerIndex, Sender::Server, &MessageNotifyOtherPlayerIndex::Process},
    {Command::Ready, Sender::Client, &MessageReady::Process},
    {Command::Loading, Sender::Server, &MessageLoading::Process},
    {Command::LoadingEnd, Sender::Client, &MessageLoadingEnd::Process},
    {Command::LoadingEndRsp, Sender::Server, &MessageLoadingEndRsp::Process},
    {Command::ReconnectLoadingEnd, Sender::Client, &MessageReconnectLoadingEnd::Process},
    {Command::ReconnectFight, Sender::Server, &MessageNotifyReconnectFight::Process},
    {Command::Breath, Sender::Both, &MessageBreath::Process},
    {Command::NotifyStatus, Sender::Both, &MessageSyncStatus::Process},
    {Command::SendVersion, Sender::Client, &MessageVersion::Process},

    {Command::CastSkill, Sender::Client, &MessageCastSkill::Process},
    {Command::NotifyCastSkill, Sender::Server, &MessageNotifyCastSkill::Process},
    {Command::ReloadAmmo, Sender::Server, &MessageNotifyReload::Process},
    {Command::NotifyFixAI, Sender::Server, &MessageNotifyFixAI::Process},

    {Command::NotifyDeath, Sender::Server, &MessageNotifyDeath::Process},
    {Command::NotifyRevive, Sender::Server, &MessageNotifyRevive::Process},
    {Command::NotifyStartRevive, Sender::Server, &MessageNotifyIsInRevive::Process},
    {Command::NotifyEndRevive, Sender::Server, &MessageNotifyEndRevive::Process},
    {Command::NotifyTeamDead, Sender::Server, &MessageNotifyTeamDead::Process},
    {Command::NotifyTeamAlreadyDead, Sender::Server, &MessageNotifyTeamAlreadyDead::Process},
    {Command::NotifyTeamRevive, Sender::Client, &MessageNotifyTeamRevive::Process},
    {Command::DebugOnlineDead, Sender::Developer, &MessageDebugDeathAndRevive::Process},

    {Command::SendFightMsg, Sender::Client, &MessageSendFightMsg::Process},
    {Command::SendFightEmoji, Sender::Client, &MessageSendFightEmoji::Process},
    {Command::NotifyFightMsg, Sender::Server, &MessageNotifyFightMsg::Process},
    {Command::NotifyFightEmoji, Sender::Server, &MessageNotifyFightEmoji::Process},

    {Command::GM_KillAllEnemy, Sender::Developer, &MessageKillAllEnemy::Process},
    {Command::GM_CallMonster, Sender::Developer, &MessageCallMonster::Process},
    {Command::GM_CallMonsterRsp, Sender::Server, &MessageCallMonsterRsp::Process},
    {Command::GM_PassGame, Sender::Developer, &MessagePassGame::Process},
    {Command::GM_PauseGame, Sender::Developer, &MessagePauseGame::Process},
    {Command::GM_ForbidEnemy, Sender::Developer, &MessageForbidEnemy::Process},
    {Command::GM_KillBot, Sender::Developer, &MessageKillBot::Process},
    {Command::GM_SetGameTime, Sender::Developer, &MessageSetGameTime::Process},
    {Command::GM_SetTeamBattleKillCount, Sender::Developer, &MessageSetTeamBattleKillCount::Process},
    {Command::ShortCD, Sender::Developer, &MessageShortCD::Process},
    {Command::NotifyDebugIsShortCD, Sender::Server, &MessageNotifyShortCD::Process},

    {Command::GM_Ping, Sender::Client, &MessagePing::Process},
    {Command::GM_PingRsp, Sender::Server, &MessagePingRsp::Process},
    {Command::OpenServerErr, Sender::Developer, &MessageOpenServerErr::Process},
    {Command::SendServerError, Sender::Server, &MessageServerError::Process},
    {Command::DisplayOnlinePos, Sender::Developer, &MessageGetOnlinePos::Process},
    {Command::NotifyDebugPosition, Sender::Server, &MessageNotifyDebugPosition::Process},

    {Command::NotifyDropHE, Sender::Server, &MessageNotifyDropHE::Process},
    {Command::NotifyPickHE, Sender::Client, &MessageNotifyPickHE::Process},
    {Command::ChickenServerCommand, Sender::Server, &MessageChickenServer::Process},
    {Command::ChickenClientCommand, Sender::Client, &MessageChickenClient::Process},
    {Command::ApplyGrowupDataReq, Sender::Client, &MessageGrowupReq::Process},
    {Command::ApplyGrowupDataRsp, Sender::Server, &MessageGrowupRsp::Process},
    {Command::ApplyGrowupSelectReq, Sender::Client, &MessageGrowupSelectReq::Process},
    {Command::ApplyGrowupSelectRsp, Sender::Server, &MessageGrowupSelectRsp::Process},
    {Command::ApplyPickSkill, Sender::Client, &MessagePickSkill::Process},
};

// By command. One without a row counts as the room server's, which then ignores it.
constexpr auto Senders = [] {
    std::array<Sender, CommandCount> senders{};
    for (const CommandRow& row : GameCommands) senders[static_cast<std::size_t>(row.command)] = row.sender;
    return senders;
}();

// The id may be a raw byte from the network, so it is checked before it is used as an index. An id
// of 200 counts as the server's: IsForServer refuses it, while IsForClient lets it through to
// Dispatch, which rejects it.
Sender SenderOf(Command command) {
    return command < Command::Max ? Senders[static_cast<std::size_t>(command)] : Sender::Server;
}

// Holds the one command being built. Starting another discards what was written, so a body must be
// complete and sent before anything else may start a command.
MemWrite outgoing;
// By command; null where nothing is registered.
std::array<MessageRegister::ProcessCall, CommandCount> processes{};
// A count and not a flag, since the end of an inner handler must not make the outer one look
// finished.
int runningHandlers = 0; // offline, a handler that sends a command runs the next one inside itself

// Needs a fight to exist. Returns null if that fight has no room, and the command is then dropped
// after the log entry.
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

// Here the subject's index comes before the command, unlike in ToServer. For the player with index
// 3, Ready gives the bytes 3 and 1, and the body follows.
MemWrite& MessageBase::GetPlayerWriter(const RoomPlayer& subject, Command command) {
    outgoing.Reset();
    outgoing.WriteByte(subject.index);
    outgoing.WriteByte(static_cast<std::uint8_t>(command));
    return outgoing;
}

void MessageBase::_SendToServer() {
    // Both conditions are needed: offline, one process plays both sides, and the command still has
    // to reach the room.
    if (FightConfig::IsOnline() && FightConfig::IsServer()) return;
    if (const auto room = RoomOrError()) room->SendMsg(outgoing.GetBuffer());
}

void MessageBase::_SendToClient(RoomPlayer& player) {
    if (player.isRobot) return;
    if (const auto room = RoomOrError()) room->SendToPlayer(outgoing.GetBuffer(), player);
}

void MessageRegister::Init() {
    static bool isDone = false;
    // Marked as done before the rows are registered. A second call changes nothing, so handlers
    // that were replaced through Register in the meantime stay.
    if (std::exchange(isDone, true)) return;
    for (const CommandRow& row : GameCommands) Register(row.command, row.handler);
}

void MessageRegister::Register(Command command, ProcessCall handler) {
    // Replaces an earlier handler of the command. An id outside the table makes at() throw.
    processes.at(static_cast<std::size_t>(command)) = handler;
}

bool MessageRegister::Dispatch(Command command, RoomPlayer& player, MemReader& reader) {
    // Nothing is known about the body of an invalid id, so the caller is told to stop. A valid id
    // without a handler only brings a complaint and returns true.
    if (command >= Command::Max) {
        Complain("invalid cmd: {0}", command);
        return false;
    }
    // Counted before the lookup, so commands without a handler are included.
    Game::Hooks::calls->CountCommand(static_cast<int>(command));
    const ProcessCall handler = processes[static_cast<std::size_t>(command)];
    if (!handler) {
        Complain("can not find cmd call: {0}", command);
        return true;
    }

    // Set before the handler runs, so a command whose handler throws still shows that the player
    // is connected.
    player.LastRecvMsgTime = Game::GameMode::GameTime;
    bool goesOn = true;
    ++runningHandlers;
    // Nothing may escape from here, or the count below would stay raised and IsDispatch would
    // return true for good. After an exception goesOn is still true, so one failed command doesn't
    // cost the rest of the frame.
    try {
        goesOn = handler(player, reader);
    } catch (...) {
        if (MayComplain()) Engine::Log::Exception(Engine::Text::Format("room command {0}", command));
    }
    --runningHandlers;
    return goesOn;
}

bool MessageRegister::IsForServer(Command command) {
    const Sender sender = SenderOf(command);
    // GM_KillBot, for example, passes only with IsOpenGM, CastSkill and Breath always, and
    // NotifyDeath never.
    return sender == Sender::Developer ? FightConfig::IsOpenGM : sender != Sender::Server;
}

bool MessageRegister::IsForClient(Command command) {
    // Commands of developers are not for clients, whatever IsOpenGM says; their answers, such as
    // GM_CallMonsterRsp, have rows of their own.
    return SenderOf(command) == Sender::Server || SenderOf(command) == Sender::Both;
}

bool MessageRegister::IsDispatch() { return runningHandlers > 0; }
} // namespace Online
