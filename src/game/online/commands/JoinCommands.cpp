/*
 * Walks a client into a fight: it asks for an index, says it is ready, is told which level to
 * load, reports the end of loading and, on a return to a running fight, gets the time left. A
 * sender opens a datagram through MessageBase, writes the body if there is one and sends it; the
 * matching Process reads the body in the same order. Since messages repeat, some handlers swap a
 * flag in RoomPlayer or FightConfig with std::exchange, so that a step meant to happen once
 * doesn't run again.
 */
#include "game/online/commands/JoinCommands.h"
#include "core/LogAlways.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/Command.h"
#include "game/online/link/MemStream.h"
#include "game/online/link/Plausible.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/ServerRoom.h"
#include "game/online/status/LocalStatus.h"
#include "game/ui/dialogs/Loading.h"

namespace Online {
using Game::Fight, Game::GameMode;

namespace {
constexpr float CatchUpSeconds = 2; // for which a returning player still sees the loading screen

void SendEmpty(Command command) {
    MessageBase::ToServer(command);
    MessageBase::_SendToServer();
}

void SendEmpty(Command command, RoomPlayer& player) {
    MessageBase::GetPlayerWriter(player, command);
    MessageBase::_SendToClient(player);
}

// Gives the player the index in the body. Returns false and changes nothing if that isn't her place in the room.
bool TakeIndex(RoomPlayer& player, MemReader& reader) {
    // An index that finds no player gives null, which differs from the address of `player`, so it
    // is refused just like another player's index.
    const std::uint8_t index = reader.ReadByte();
    if (Fight::Ins->room->FindPlayerByIndex(index).get() != &player) return false;

    player.index = index;
    return true;
}

// Runs from a timer, so the local player is looked up anew and may be missing. The loading screen
// is hidden in either case.
void ShowCaughtUpFight() {
    if (const auto me = Fight::GetLocalPlayer()) me->localStatus->LocalAutoController().ForceUpdate(true);
    Game::Loading::Hide();
}
} // namespace

void MessageApplyPlayerIndex::SendToServer() { SendEmpty(Command::ApplyPlayerIndex); }

bool MessageApplyPlayerIndex::Process(RoomPlayer&, MemReader&) { return true; }

void MessageNotifyPlayerIndex::SendToClient(RoomPlayer& player, std::uint8_t index) {
    MessageBase::GetPlayerWriter(player, Command::NotifyPlayerIndex).WriteByte(index);
    MessageBase::_SendToClient(player);
}

// Once there is a local player, a repeated notice still passes through TakeIndex but leaves
// LocalPlayerIndex and the client status alone.
bool MessageNotifyPlayerIndex::Process(RoomPlayer& player, MemReader& reader) {
    // A client stays who it is: only its own player has the records of input.
    if (!TakeIndex(player, reader) || Fight::GetLocalPlayer()) return true;

    Fight::Ins->LocalPlayerIndex = player.index;
    player.InitPlayerClientStatus();
    return true;
}

// The writer is opened for the player whom the news is about, while the datagram goes to `target`.
void MessageNotifyOtherPlayerIndex::SendToClient(const RoomPlayer& player, std::uint8_t index, RoomPlayer& target) {
    MessageBase::GetPlayerWriter(player, Command::NotifyOtherPlayerIndex).WriteByte(index);
    MessageBase::_SendToClient(target);
}

bool MessageNotifyOtherPlayerIndex::Process(RoomPlayer& player, MemReader& reader) {
    TakeIndex(player, reader);
    return true;
}

void MessageReady::SendToServer() { SendEmpty(Command::Ready); }

bool MessageReady::Process(RoomPlayer& player, MemReader&) {
    if (!std::exchange(player.Ready, true) && FightConfig::IsOpenGM)
        Game::LogAlways("Player{0} is ready", player.index);

    // She goes on saying so until she has got the order to load, which the room gives only once.
    const auto room = std::dynamic_pointer_cast<ServerRoom>(Fight::Ins->room);
    // The cast gives null in a room of another kind, and then nothing is sent. Before the stage
    // Loading the order isn't due yet, so an early report only sets Ready.
    if (room && room->stage >= RoomStage::Loading && !FightConfig::isFromEntry())
        MessageLoading::SendToClient(player, FightConfig::MapId);
    return true;
}

void MessageLoading::SendToClient(RoomPlayer& player, std::uint32_t mapId) {
    MessageBase::GetPlayerWriter(player, Command::Loading).WriteUInt(mapId);
    MessageBase::_SendToClient(player);
}

// Here Ready means that the order to load has been taken, whereas MessageReady::Process sets the
// same field for the client's own report.
bool MessageLoading::Process(RoomPlayer& player, MemReader& reader) {
    const std::uint32_t mapId = reader.ReadUInt();
    if (std::exchange(player.Ready, true)) return true; // a doubled datagram must not load the level again

    FightConfig::MapId = mapId;
    Game::Lua::Call("PvpClient.Loading", mapId);
    return true;
}

void MessageLoadingEnd::SendToServer() { SendEmpty(Command::LoadingEnd); }

// Answers repeated reports too, because the client goes on asking if an answer is lost.
bool MessageLoadingEnd::Process(RoomPlayer& player, MemReader&) {
    player.OnLoadingEnd();
    MessageLoadingEndRsp::SendToClient(player);
    return true;
}

void MessageLoadingEndRsp::SendToClient(RoomPlayer& player) { SendEmpty(Command::LoadingEndRsp, player); }

bool MessageLoadingEndRsp::Process(RoomPlayer& player, MemReader&) {
    player.OnLoadingEnd();
    return true;
}

void MessageReconnectLoadingEnd::SendToServer() { SendEmpty(Command::ReconnectLoadingEnd); }

bool MessageReconnectLoadingEnd::Process(RoomPlayer& player, MemReader&) {
    // Taken before OnLoadingEnd runs, so that it holds the state from before this report. A repeat
    // gets the time again, but not the loadout.
    const bool isRepeated = player.LoadingEnd;
    player.OnLoadingEnd();
    MessageNotifyReconnectFight::SendToClient(player);

    // Earlier versions of the game don't read PlayerStatusLoadout.
    const auto leader = player.team->leader;
    if (FightConfig::isEC() && GameMode::IsBegin() && !isRepeated && leader)
        leader->playerController->ServerSendLoadout();
    return true;
}

// Before the fight has begun there is no time to tell, and the client goes on asking.
void MessageNotifyReconnectFight::SendToClient(RoomPlayer& player) {
    if (!GameMode::IsBegin()) return;

    // The cast drops the fraction: 93.8 seconds are sent as 93.
    const auto seconds = static_cast<int>(GameMode::instance->GameleftTime());
    MessageBase::GetPlayerWriter(player, Command::ReconnectFight).WriteInt(seconds);
    MessageBase::_SendToClient(player);
}

bool MessageNotifyReconnectFight::Process(RoomPlayer& player, MemReader& reader) {
    const int seconds = Plausible(reader.ReadInt());
    // The first answer clears the flag and starts the fight; later ones end here, so they can't
    // start it again with another time.
    if (!std::exchange(FightConfig::IsWaitReconnect, false)) return true;

    Game::Logger::Warn("recv from server: fight");
    player.OnLoadingEnd();
    Fight::Ins->StartFight(seconds);
    Game::Timer::Add(CatchUpSeconds, &ShowCaughtUpFight);
    return true;
}

void MessageBreath::SendToServer() { SendEmpty(Command::Breath); }

void MessageBreath::SendToClient(RoomPlayer& player) { SendEmpty(Command::Breath, player); }

bool MessageBreath::Process(RoomPlayer& player, MemReader&) {
    // Only the server echoes. If the client did so too, one heartbeat would go back and forth
    // without end.
    if (FightConfig::IsServer()) SendToClient(player);
    return true;
}
} // namespace Online
