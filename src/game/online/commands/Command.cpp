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
constexpr std::pair<Command, MessageRegister::ProcessCall> GameHandlers[] = {
    {Command::ApplyPlayerIndex, &MessageApplyPlayerIndex::Process},
    {Command::NotifyPlayerIndex, &MessageNotifyPlayerIndex::Process},
    {Command::NotifyOtherPlayerIndex, &MessageNotifyOtherPlayerIndex::Process},
    {Command::Ready, &MessageReady::Process},
    {Command::Loading, &MessageLoading::Process},
    {Command::LoadingEnd, &MessageLoadingEnd::Process},
    {Command::LoadingEndRsp, &MessageLoadingEndRsp::Process},
    {Command::ReconnectLoadingEnd, &MessageReconnectLoadingEnd::Process},
    {Command::ReconnectFight, &MessageNotifyReconnectFight::Process},
    {Command::Breath, &MessageBreath::Process},
    {Command::NotifyStatus, &MessageSyncStatus::Process},
    {Command::SendVersion, &MessageVersion::Process},

    {Command::CastSkill, &MessageCastSkill::Process},
    {Command::NotifyCastSkill, &MessageNotifyCastSkill::Process},
    {Command::ReloadAmmo, &MessageNotifyReload::Process},
    {Command::NotifyFixAI, &MessageNotifyFixAI::Process},

    {Command::NotifyDeath, &MessageNotifyDeath::Process},
    {Command::NotifyRevive, &MessageNotifyRevive::Process},
    {Command::NotifyStartRevive, &MessageNotifyIsInRevive::Process},
    {Command::NotifyEndRevive, &MessageNotifyEndRevive::Process},
    {Command::NotifyTeamDead, &MessageNotifyTeamDead::Process},
    {Command::NotifyTeamAlreadyDead, &MessageNotifyTeamAlreadyDead::Process},
    {Command::NotifyTeamRevive, &MessageNotifyTeamRevive::Process},
    {Command::DebugOnlineDead, &MessageDebugDeathAndRevive::Process},

    {Command::SendFightMsg, &MessageSendFightMsg::Process},
    {Command::SendFightEmoji, &MessageSendFightEmoji::Process},
    {Command::NotifyFightMsg, &MessageNotifyFightMsg::Process},
    {Command::NotifyFightEmoji, &MessageNotifyFightEmoji::Process},

    {Command::GM_KillAllEnemy, &MessageKillAllEnemy::Process},
    {Command::GM_CallMonster, &MessageCallMonster::Process},
    {Command::GM_CallMonsterRsp, &MessageCallMonsterRsp::Process},
    {Command::GM_PassGame, &MessagePassGame::Process},
    {Command::GM_PauseGame, &MessagePauseGame::Process},
    {Command::GM_ForbidEnemy, &MessageForbidEnemy::Process},
    {Command::GM_KillBot, &MessageKillBot::Process},
    {Command::GM_SetGameTime, &MessageSetGameTime::Process},
    {Command::GM_SetTeamBattleKillCount, &MessageSetTeamBattleKillCount::Process},
    {Command::ShortCD, &MessageShortCD::Process},
    {Command::NotifyDebugIsShortCD, &MessageNotifyShortCD::Process},

    {Command::GM_Ping, &MessagePing::Process},
    {Command::GM_PingRsp, &MessagePingRsp::Process},
    {Command::OpenServerErr, &MessageOpenServerErr::Process},
    {Command::SendServerError, &MessageServerError::Process},
    {Command::DisplayOnlinePos, &MessageGetOnlinePos::Process},
    {Command::NotifyDebugPosition, &MessageNotifyDebugPosition::Process},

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

enum class Sender { Server, Client, Developer, Both };

constexpr Sender SenderOf(Command command) {
    using enum Command;
    switch (command) {
    case Ready:
    case LoadingEnd:
    case ReconnectLoadingEnd:
    case ApplyPlayerIndex:
    case SendVersion:
    case CastSkill:
    case SendFightMsg:
    case SendFightEmoji:
    case NotifyTeamRevive:
    case NotifyPickHE:
    case ChickenClientCommand:
    case ApplyGrowupDataReq:
    case ApplyGrowupSelectReq:
    case ApplyPickSkill:
    case GM_Ping:
        return Sender::Client;
    case ShortCD:
    case DebugOnlineDead:
    case DisplayOnlinePos:
    case OpenServerErr:
    case GM_KillAllEnemy:
    case GM_CallMonster:
    case GM_PassGame:
    case GM_PauseGame:
    case GM_ForbidEnemy:
    case GM_KillBot:
    case GM_SetGameTime:
    case GM_SetTeamBattleKillCount:
        return Sender::Developer;
    case Breath:
    case NotifyStatus:
        return Sender::Both;
    default:
        return Sender::Server;
    }
}

MemWrite outgoing;
std::array<MessageRegister::ProcessCall, static_cast<std::size_t>(Command::Max)> processes{};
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
    outgoing.WriteByte(subject.index);
    outgoing.WriteByte(static_cast<std::uint8_t>(command));
    return outgoing;
}

void MessageBase::_SendToServer() {
    if (FightConfig::IsOnline() && FightConfig::IsServer()) return;
    if (const auto room = RoomOrError()) room->SendMsg(outgoing.GetBuffer());
}

void MessageBase::_SendToClient(RoomPlayer& player) {
    if (player.isRobot) return;
    if (const auto room = RoomOrError()) room->SendToPlayer(outgoing.GetBuffer(), player);
}

void MessageRegister::Init() {
    static bool isDone = false;
    if (std::exchange(isDone, true)) return;
    for (const auto& [command, handler] : GameHandlers) Register(command, handler);
}

void MessageRegister::Register(Command command, ProcessCall handler) {
    processes.at(static_cast<std::size_t>(command)) = handler;
}

bool MessageRegister::Dispatch(Command command, RoomPlayer& player, MemReader& reader) {
    if (command >= Command::Max) {
        Complain("invalid cmd: {0}", command);
        return false;
    }
    Game::Hooks::calls->CountCommand(static_cast<int>(command));
    const ProcessCall handler = processes[static_cast<std::size_t>(command)];
    if (!handler) {
        Complain("can not find cmd call: {0}", command);
        return true;
    }

    player.LastRecvMsgTime = Game::GameMode::GameTime;
    bool goesOn = true;
    ++runningHandlers;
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
    return sender == Sender::Developer ? FightConfig::IsOpenGM : sender != Sender::Server;
}

bool MessageRegister::IsForClient(Command command) {
    return SenderOf(command) == Sender::Server || SenderOf(command) == Sender::Both;
}

bool MessageRegister::IsDispatch() { return runningHandlers > 0; }
} // namespace Online
