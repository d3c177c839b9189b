#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>

namespace Online {
class MemReader;
class MemWrite;
class RoomPlayer;

// The first byte of a room command.
DEFINE_ENUM(Command, std::uint8_t, None, Ready, Loading, LoadingEnd, LoadingEndRsp, ReconnectLoadingEnd, ReconnectFight,
            ReloadAmmo, CastSkill, ShortCD, Breath, PlayerExit, SendFightMsg, SendFightEmoji, SendVersion, NotifyDeath,
            NotifyRevive, NotifyStartRevive, NotifyEndRevive, NotifyTeamDead, NotifyTeamAlreadyDead, NotifyTeamRevive,
            DebugOnlineDead, NotifyCastSkill, NotifyDropHE, NotifyPickHE, NotifyExecuteSkill, NotifyGameLeftTime,
            NotifyStatus, ApplyPlayerIndex, NotifyPlayerIndex, NotifyOtherPlayerIndex, NotifyDebugPosition,
            NotifyDebugIsShortCD, NotifyFightMsg, NotifyFightEmoji, NotifyFixAI, GM_KillAllEnemy, GM_CallMonster,
            GM_CallMonsterRsp, GM_Ping, GM_PingRsp, GM_PassGame, GM_PauseGame, GM_ForbidEnemy, GM_KillBot,
            SendServerError, ChickenServerCommand, ChickenClientCommand, DisplayOnlinePos, OpenServerErr,
            ApplyGrowupDataReq, ApplyGrowupDataRsp, ApplyGrowupSelectReq, ApplyGrowupSelectRsp, ApplyPickSkill,
            GM_SetGameTime, GM_SetTeamBattleKillCount, Max)
static_assert(static_cast<int>(Command::Max) == 58);

// Builds one outgoing command at a time and hands it to the room.
//
//     MessageBase::ToServer(Command::GM_KillBot).WriteInt(count);
//     MessageBase::_SendToServer();
class MessageBase {
  public:
    // Start a command and return the writer for its body. `subject` is the player whom it is about.
    static MemWrite& ToServer(Command command);
    static MemWrite& GetPlayerWriter(const RoomPlayer& subject, Command command);

    // Offline, the command's handler has run when this returns. The room server sends nothing to itself.
    static void _SendToServer();
    // Robots receive nothing.
    static void _SendToClient(RoomPlayer& player);
};

// The handler of each command.
class MessageRegister {
  public:
    // Returns false to make a client drop the rest of the frame.
    using ProcessCall = bool (*)(RoomPlayer& player, MemReader& reader);

    // Registers the game's handlers, once in a process.
    static void Init();
    static void Register(Command command, ProcessCall handler);
    // Runs the command's handler and logs what it throws. Returns false for an invalid id, or if the handler does.
    static bool Dispatch(Command command, RoomPlayer& player, MemReader& reader);
    // Return false for a command that only the other side may get. For the room server, those of developers count
    // as such too, unless it was started with them.
    static bool IsForServer(Command command);
    static bool IsForClient(Command command);
    // Returns true while a handler runs.
    static bool IsDispatch();
};
} // namespace Online
