/*
 * Runs a fight on the room server, from the first contact to the close. Each step takes the
 * manager's orders and then the clients' frames, whose commands are dispatched within a limit for
 * each player; after that it advances the stage, updates the fight and checks whether the room has
 * been deserted. The stages go from handing out indexes through readiness and loading to the
 * fight, and they depend on flags that sit on the players. Replies are queued on the player, who
 * hands finished frames back to the room for sending.
 */
#include "game/online/room/ServerRoom.h"
#include "core/LogAlways.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/config/records/Online.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/net/Connection.h"
#include "game/online/FightConfig.h"
#include "game/online/OnlineStart.h"
#include "game/online/PvpServer.h"
#include "game/online/ServerMap.h"
#include "game/online/commands/Command.h"
#include "game/online/commands/DebugCommands.h"
#include "game/online/commands/JoinCommands.h"
#include "game/online/coop/FightRevive.h"
#include "game/online/link/Complaints.h"
#include "game/online/link/SocketServer.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/GlobalStatus.h"

namespace Online {
using Game::GameMode, Game::LogAlways;
REGISTER(ServerRoom)

namespace {
constexpr int FramesPerSecond = 20;
constexpr float MaxAbandonedSeconds = 30;
constexpr float MaxEmptySeconds = 600; // before the fight
constexpr int DefaultLevelSeconds = 600;

// A command costs its bytes and something on top. An honest client uses a few hundred in a step.
constexpr int CostPerCommand = 256;
// A command of one byte costs 257, so 128 of them fit into a step: after 127 the sum is 32639,
// still below 32768, and one more may run.
constexpr int MaxCostPerStep = 1 << 15;
} // namespace

ServerRoom::ServerRoom() : openingTime(Engine::Time::Real()) {
    Engine::App::SetFrameRate(FramesPerSecond);
    LogAlways("use tcp: {0}", FightConfig::UseTCP());
    socketServer =
        FSocketServer::Open({FightConfig::GetServerIP(), static_cast<std::uint16_t>(FightConfig::GetServerPort())});
}

void ServerRoom::InitOnlineData() {
    BaseRoom::InitOnlineData();
    // The players get the room here and not in the constructor, where shared_from_this would throw
    // because no shared_ptr owns the room yet.
    for (const Player& player : players) player->OnServerInit(shared_from_this());
}

void ServerRoom::End() {
    BaseRoom::End();
    // The null pointer also marks the room as ended: FixedUpdate, SendFrame and CheckRoomClose
    // test it and then do nothing.
    socketServer = nullptr;
}

void ServerRoom::FixedUpdate(float time) {
    // The manager's orders come first. It announces a returning player before it invites her, and after a long step she
    // may have loaded the level already.
    if (UNet::Connection::ins) UNet::Connection::ins->ReceiveNow();

    // The local copy keeps the socket server alive until its own FixedUpdate has returned, even if
    // End clears the member in the meantime.
    const auto transport = socketServer; // a command may end the room
    if (!transport) return;

    // The shares must be cleared before the frames are read, or the use of the last step would
    // count against this one.
    stepShares = {};
    transport->FixedUpdate(*this);
    ProcessStage();
    if (FightConfig::GirlsFightGirls())
        UpdatePlayerSyncList(time);
    else
        FightRevive::Ins->Update(time, players);

    MessageServerError::Flush();
    BaseRoom::FixedUpdate(time);
    CheckRoomClose();
    CheckEntrance();
}

// ---- Frames

void ServerRoom::SendToPlayer(ByteSpan command, RoomPlayer& player) { player.AppendCommand(command); }

void ServerRoom::SendFrame(ByteSpan frame, const RoomPlayer& player) {
    if (socketServer) socketServer->SendMsg(player, frame);
}

void ServerRoom::ProcessMsg(RoomPlayer& sender, ByteSpan payload) {
    // An empty payload isn't taken as a sign of life, so it doesn't keep a player online.
    if (payload.empty()) return;
    sender.OnReceiveClientMsg();

    // The share is held by reference, so all frames of a sender in one step draw on the same sum.
    // It is tested before a command is taken, so the last one may exceed the limit; the rest of
    // the payload is then dropped, not kept for the next step.
    for (int& used = stepShares[sender.index]; used < MaxCostPerStep;) {
        const auto command = TakeRecord(payload, /*minCommandBytes=*/1);
        if (!command) return;

        used += CostPerCommand + static_cast<int>(command->size());
        const auto id = static_cast<Command>(command->front());
        MemReader body(command->subspan(1));
        // A command that isn't meant for the server is skipped, but it has been charged already.
        if (MessageRegister::IsForServer(id)) MessageRegister::Dispatch(id, sender, body);
    }
}

BaseRoom::Player ServerRoom::UpdatePlayerIndex(const Engine::Endpoint& sender) {
    if (FindPlayerByAddr(sender)) return nullptr;

    // A set address marks a seat as taken. Seats are numbered by position from 1, so the first
    // gets index 1, and 0 remains the sign of a seat without a player.
    const auto free =
        std::ranges::find_if(players, [](const Player& seat) { return !seat->address && !seat->isRobot; });
    if (free == players.end()) return nullptr;

    (*free)->index = static_cast<std::uint8_t>(free - players.begin() + 1);
    (*free)->SetAddress(sender);
    return *free;
}

// ---- Units

void ServerRoom::OnSpawnNpc(std::uint16_t unitIndex) {
    if (const auto unit = Game::DamageCompentList::Instance().FindByIndex(unitIndex))
        for (const Player& player : players) player->visibles.push_back(unit);
}

void ServerRoom::OnRemoveNpc(Game::DamageCompent& unit) {
    // The index serves the global status, while the lists below are searched by the object's
    // identity.
    globalStatus->RemoveEnemy(unit.Index);
    for (const Player& player : players)
        std::erase_if(player->visibles, [&](const auto& seen) { return seen.get() == &unit; });
}

// ---- Stages. Each repeats its work in every step until it is left; the fight lasts until the level ends.

void ServerRoom::ProcessStage() {
    // One stage is handled per step, so a change made here takes effect in the next step, and
    // reaching the fight takes at least three.
    if (stage == RoomStage::NotifyPlayerIndex)
        ProcessNotifyPlayerIndex();
    else if (stage == RoomStage::Ready)
        ProcessReady();
    else if (stage == RoomStage::Loading)
        ProcessLoading();
}

void ServerRoom::ProcessNotifyPlayerIndex() {
    for (const Player& player : players)
        if (player->index != 0) MessageNotifyPlayerIndex::SendToClient(*player, player->index);

    // Each seated player is told about every other seat: three seated players make six messages.
    // They are repeated in each step until all are ready, which also covers players who take a
    // seat late.
    for (const Player& subject : players)
        for (const Player& other : players)
            if (subject->index != 0 && other != subject)
                MessageNotifyOtherPlayerIndex::SendToClient(*subject, subject->index, *other);

    if (std::ranges::all_of(players, &RoomPlayer::Ready)) stage = RoomStage::Ready;
}

void ServerRoom::ProcessReady() {
    if (!std::ranges::all_of(players, &RoomPlayer::Ready)) return;

    stage = RoomStage::Loading;
    if (!FightConfig::isFromEntry())
        for (const Player& player : players) MessageLoading::SendToClient(*player, FightConfig::MapId);
    Game::ServerMap::Loading(FightConfig::MapId);
}

void ServerRoom::ProcessLoading() {
    // The server's own level must be loaded as well as everyone's, so neither side starts the
    // fight alone.
    if (!FightConfig::IsServerLoadingEnd || !std::ranges::all_of(players, &RoomPlayer::LoadingEnd)) return;

    stage = RoomStage::Fight;
    Game::Logger::Info("the fight begins");
    for (const Player& player : players) {
        if (!FightConfig::OpenBotAI || !player->isRobot) continue;
        Game::TeamFighting::SetAutoController(true, player->team);
        player->SetAutoSkill(RoomPlayer::FirstThreeGirls);
    }

    globalStatus->StartFight();
    // A level time below 1 means that none is set, and 600 s are used. Without level info,
    // GameStart isn't called.
    if (const auto level = FightConfig::GetCurrentInfo())
        GameMode::instance->GameStart(level->LevelTime < 1 ? DefaultLevelSeconds : level->LevelTime);
}

void ServerRoom::CheckRoomClose() {
    // Since this time starts after 5 s of silence, a room is given up about 35 s after the last
    // frame. One player who is heard again is enough to keep it open.
    const auto isAway = [](const Player& player) { return player->accumulationOfflineTime >= MaxAbandonedSeconds; };
    if (!socketServer || !std::ranges::all_of(players, isAway)) return;

    // Without a game mode there is no fight to end, so the end is reported directly. Otherwise
    // IsEnd keeps the following steps from ending the same fight again.
    if (!GameMode::instance) {
        PvpServer::NotifyPvpGameEnd();
    } else if (!GameMode::IsEnd()) {
        LogAlways("CheckRoomClose Success.");
        GameMode::instance->GameEnd(Game::emGameEndType::GET_OFFLINE, /*isOrder=*/false);
    }
}

void ServerRoom::CheckEntrance() const {
    if (stage == RoomStage::Fight) return;

    // The opening time is the starting point, so a room that nobody has joined gets its full wait
    // too. If it opened at 50 s and last heard a client at 400 s, it aborts after 1000 s.
    float lastHeard = openingTime;
    for (const Player& player : players) lastHeard = std::max(lastHeard, player->lastBreathTime);
    if (Engine::Time::Real() - lastHeard > MaxEmptySeconds)
        OnlineStart::Abort(Engine::Text::Format("Nobody has come to fight in {0} s.", MaxEmptySeconds));
}
} // namespace Online
