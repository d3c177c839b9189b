#include "testing/fight/RoomFuzzer.h"
#include "engine/Error.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/online/room/ClientRoom.h"
#include "game/online/room/ServerRoom.h"

namespace Testing {
using namespace Online;

namespace {
constexpr std::size_t InputsPerStep = 40;   // well within a player's share
constexpr std::size_t InputsPerRoom = 2000; // a run of a minute visits every mode
constexpr std::size_t InputsPerEndedLevel = 200;
} // namespace

void RoomFuzzer::Take(ByteSpan input) {
    const std::size_t period = Game::GameMode::IsEnd() ? InputsPerEndedLevel : InputsPerRoom;
    if (++inputs % period == 0 || !Game::Fight::Ins->IsInit()) StartNextRoom();

    if (!input.empty() && input[0] == 0)
        TakeStream(input.subspan(1));
    else
        TakePayload((sender == Peer::Role::Client ? Client(1) : Server()).RecordOfNoise(input));

    if (inputs % InputsPerStep == 0) Play(StepLength);
}

void RoomFuzzer::StartNextRoom() {
    constexpr std::array Levels{CoopLevel, RoyaleLevel, PointsLevel};
    const Options options{.level = Levels[rooms++ % Levels.size()]};
    if (sender == Peer::Role::Client)
        StartServer(options);
    else
        StartClient(options);
}

void RoomFuzzer::TakeStream(ByteSpan bytes) {
    const int headLength = sender == Peer::Role::Client ? Frame::ClientMsgHeadLength : Frame::ServerMsgHeadLength;
    SocketCache cache(headLength);
    cache.AppendBytes(bytes);
    try {
        while (const auto frame = cache.TakeFrame()) TakePayload(frame->subspan(headLength));
    } catch (const Engine::Error&) { // a frame that is too long, for which the connection is closed
    }
}

void RoomFuzzer::TakePayload(ByteSpan payload) {
    if (!Game::Fight::Ins->IsInit()) return;

    if (sender == Peer::Role::Client)
        Room().ProcessMsg(Player(1), payload);
    else
        dynamic_cast<ClientRoom&>(*Game::Fight::Ins->room).ProcessMsg(payload);
}
} // namespace Testing
