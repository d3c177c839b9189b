/*
 * Gathers the local player's commands into frames for the room server and runs the commands that
 * come back; offline it runs her own at once. A fixed step moves the players, handles what has
 * arrived, repeats the handshake, reports her input, and sends the frame last, so that what the
 * step produced leaves with it. The constructor opens the link, and Begin opens it again if End
 * has closed it, but never after Disconnect. The times in ReConnection, shared with code outside
 * the room, say when a command was last given and when the server was last heard.
 */
#include "game/online/room/ClientRoom.h"
#include "core/LogAlways.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/Hooks.h"
#include "game/fight/level/Fight.h"
#include "game/net/ReConnection.h"
#include "game/online/FightConfig.h"
#include "game/online/FightDebug.h"
#include "game/online/commands/Command.h"
#include "game/online/commands/JoinCommands.h"
#include "game/online/link/Complaints.h"
#include "game/online/link/SocketClient.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/LocalStatus.h"
#include "game/online/status/PlayerStatus.h"
#include "game/online/status/StatusSync.h"

namespace Online {
using Engine::Time;
using UNet::ReConnection;

REGISTER(ClientRoom)

namespace {
constexpr float SecondsBeforeFirstReconnect = 2.5f;
constexpr float HandshakeSeconds = 0.5f;
constexpr std::uint32_t StepsPerBreath = 20;
constexpr std::size_t MaxUsualPayloadBytes = 1450;
constexpr int HeaderBytes = 28; // of a datagram: IP and UDP

// Runs a command as the room server would. It reads from a copy, since its handler may build the next command.
void RunLocally(ByteSpan command) {
    // Before there is a local player, the command is dropped.
    const auto player = Game::Fight::GetLocalPlayer();
    if (!player) return;

    const std::vector<std::uint8_t> copy(command.begin(), command.end());
    MemReader reader(copy);
    const auto id = static_cast<Command>(reader.ReadByte());
    MessageRegister::Dispatch(id, *player, reader);
}
} // namespace

ClientRoom::ClientRoom(bool isLocal) : isLocal(isLocal) {
    // Zero means that nothing has been sent or heard yet. SendMsg and Report both test for it.
    ReConnection::LastRevTime = 0;
    ReConnection::LastSendTime = 0;
    InitSocket();
}

ClientRoom::~ClientRoom() = default;

void ClientRoom::InitSocket() {
    // Begin calls this after the constructor has, and then nothing changes while the link is open.
    if (socketClient || isDisconnected) return;

    FightConfig::BeginReconnectTime = Time::Real() + SecondsBeforeFirstReconnect;
    if (isLocal) return;

    // Made only online, so code that uses the frame must first rule out an offline room.
    frame = std::make_unique<Frame>(/*isClient=*/true);
    Game::LogAlways("use tcp {0} {1}", FightConfig::UseTCP(), Time::SinceLevelLoad());
    socketClient = FSocketClient::Open(FightConfig::GetServerIP(), FightConfig::GetServerPort());
}

void ClientRoom::Begin() {
    if (!isLocal) InitSocket();
    BaseRoom::Begin();
}

void ClientRoom::End() {
    BaseRoom::End();
    socketClient = nullptr;
}

void ClientRoom::Reconnect() {
    if (socketClient) socketClient->OnReconnet();
}

void ClientRoom::Disconnect() {
    isDisconnected = true;
    socketClient = nullptr;
}

void ClientRoom::FixedUpdate(float time) {
    BaseRoom::FixedUpdate(time);
    const auto transport = socketClient; // a command may end the room
    if (!transport) return;

    bool hasHeard = false;
    transport->FixedUpdate([&](ByteSpan payload) {
        hasHeard = true;
        ProcessMsg(payload);
    });
    // Until the server has given her an index, each step only asks for one, and neither handshake
    // nor input is sent.
    if (const auto me = Game::Fight::GetLocalPlayer(); me && me->index != 0) {
        me->InitPlayerClientStatus();
        RepeatHandshake(*me);
        Report(*me);
    } else {
        MessageApplyPlayerIndex::SendToServer();
    }
    SendCurrentFrameToServer();
    if (hasHeard) FightDebug::instence().Update(); // a slow client takes many steps between two reports
}

// Repeats the step of the handshake that the server hasn't confirmed yet.
void ClientRoom::RepeatHandshake(RoomPlayer& me) {
    // At most one message per half second, however many steps fall into it.
    if (Time::Real() - lastCheckTime < HandshakeSeconds) return;
    lastCheckTime = Time::Real();

    // The first flag is this client's own, the second is set on her player. While they differ, the
    // server is told again. After a reconnect this goes out even if she isn't ready; otherwise
    // Ready comes first and the end of loading follows once it is set.
    const bool hasJustLoaded = FightConfig::IsLoadingEnd && !me.LoadingEnd;
    if (hasJustLoaded && FightConfig::IsWaitReconnect)
        MessageReconnectLoadingEnd::SendToServer();
    else if (!me.Ready)
        MessageReady::SendToServer();
    else if (hasJustLoaded)
        MessageLoadingEnd::SendToServer();
}

// Sends the heartbeat, her input, and which records have arrived.
void ClientRoom::Report(RoomPlayer& me) {
    // Counts first, so the first heartbeat goes out on the 20th step with an index, the next on
    // the 40th.
    if (++fixedIndex % StepsPerBreath == 0) MessageBreath::SendToServer();
    // SendMsg sets this time with the first command it takes, so her input starts then and doesn't
    // wait for the server's first answer.
    if (ReConnection::LastRevTime > 0)
        MessageSyncStatus::Sync(me, StatusType::PlayerLocal, me.playerStatus->PlayerClientVersion().version,
                                *me.localStatus);

    if (statusVersion.Count() == 0) return;
    MessageVersion::SendToServer(statusVersion);
    // Cleared once sent, so each arrival is acknowledged one time.
    statusVersion.Clear();
}

void ClientRoom::SendMsg(ByteSpan command) {
    ReConnection::LastSendTime = Time::Real();
    // Starts the clock with the first command, so that the server's silence is measured from there
    // and not from zero.
    if (ReConnection::LastRevTime == 0) ReConnection::LastRevTime = ReConnection::LastSendTime;
    if (isLocal) {
        RunLocally(command);
        return;
    }

    // A command is never split: if it doesn't fit, the frame leaves now and the command opens the
    // next one.
    if (frame->IsFullFor(command)) SendCurrentFrameToServer();
    frame->AppendCommand(command);
}

void ClientRoom::SendCurrentFrameToServer() {
    if (socketClient && frame->HasData()) socketClient->Send(frame->Ready());
    // Emptied even if there is no link, so commands given after End or Disconnect are dropped here
    // and don't pile up.
    frame->Reset();
}

void ClientRoom::ProcessMsg(ByteSpan payload) {
    // Checked for each payload: if a command in one frame closes the link, the frames behind it in
    // the same step are ignored.
    if (FightConfig::TestOffline || !socketClient) return;

    ReConnection::LastRevTime = Time::Real();
    // A payload of 100 bytes counts as 128, whichever transport brought it.
    Game::Hooks::calls->CountReceivedBytes(static_cast<int>(payload.size()) + HeaderBytes);
    if (payload.size() > MaxUsualPayloadBytes && FightConfig::IsOpenGM)
        Game::LogAlways("处理服务器消息，长度: {0}", payload.size());

    // Two bytes are the least, the player's index and the command, so the reads below stay inside
    // the record. With exactly two, the body is empty.
    while (const auto command = TakeRecord(payload, /*minCommandBytes=*/2)) {
        const std::uint8_t subjectIndex = (*command)[0];
        const auto id = static_cast<Command>((*command)[1]);
        // Holds the player while the handler runs, which may empty the list.
        const Player subject = FindPlayerByIndex(subjectIndex);
        if (!subject) {
            Complain("can not find player: {0}", subjectIndex);
            // Drops the rest of the frame, but the commands before this one have already run.
            // Index 0 ends up here too.
            return;
        }

        MemReader body(command->subspan(2));
        // A command that isn't meant for clients is skipped and the loop goes on; only a handler
        // that fails ends the frame.
        if (MessageRegister::IsForClient(id) && !MessageRegister::Dispatch(id, *subject, body)) {
            Complain("dispatch cmd:{0} error.", id);
            return;
        }
    }
}
} // namespace Online
