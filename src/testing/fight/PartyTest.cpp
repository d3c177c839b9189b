/*
 * Builds a room of several players in one process and records what would be sent. StartParty swaps
 * the battle's room for a recording copy, AddPlayer fills it, and PlayServer or PlayClient then
 * picks the side. Receive passes a command's body straight to its registered handler, and the
 * answers pile up until TakeSent fetches them.
 */
#include "testing/fight/PartyTest.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/online/FightConfig.h"
#include "game/online/link/MemStream.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"

namespace Testing {
using namespace Engine;
using Game::Fight, Online::RoomPlayer;

namespace {
struct RecordingRoom : Online::BaseRoom {
    explicit RecordingRoom(const BaseRoom& offline) : BaseRoom(offline) {}

    void SendMsg(Online::ByteSpan command) override { sent.push_back(Text::Hex(command)); }

    // Messages to one player land in the same list, without a note of the receiver.
    void SendToPlayer(Online::ByteSpan command, RoomPlayer&) override { SendMsg(command); }

    // Being static, the list outlives the room: commands that a test leaves there show up in the
    // next TakeSent.
    static inline std::vector<std::string> sent;
};
} // namespace

void PartyTest::StartParty(const Options& options) {
    StartFight(options);
    Fight::Ins->room = std::make_shared<RecordingRoom>(*Fight::Ins->room);
}

RoomPlayer& PartyTest::AddPlayer(const std::string& name, Vec3 position, int girls) {
    auto& players = Fight::Ins->room->players;
    const auto player = RoomPlayer::Create();
    players.push_back(player);
    // Taken after the player has joined, so indexes start at 1 and the first added player gets 2.
    player->index = static_cast<std::uint8_t>(players.size());
    player->Name = name;

    // Only the local player's squad can be built from the table.
    auto localSquad = std::exchange(players[0]->fightData, {});
    Game::SingleFighting::Ins->TestFightingData(/*isFirstLevel=*/false);
    // The table's squad was built in the local player's place. This moves it to the new player and
    // puts the local one back.
    player->fightData = std::exchange(players[0]->fightData, std::move(localSquad));
    player->fightData.resize(girls);

    const auto place = Scene::New("Birth");
    place->SetPosition(position);
    player->team->SpawnPlayer(player->fightData, place, player->index - 1);
    player->team->Begin();
    Game::LevelLog::players->init();
    StepFrames(3);
    return *player;
}

RoomPlayer& PartyTest::Player(int index) { return *Fight::Ins->room->players.at(index - 1); }

Ref<Game::TeamMember> PartyTest::Member(int playerIndex, int place) {
    return Player(playerIndex).team->members.at(place);
}

void PartyTest::PlayServer() {
    App::SetServer(true);
    Online::FightConfig::_isOnline = true;
    // Reaches just the players who are in the room by now, so add them before.
    for (const auto& player : Fight::Players()) player->InitPlayerClientStatus();
    Game::DamageStatistic::Ins()->Init();
}

void PartyTest::PlayClient() {
    App::SetServer(false);
    Online::FightConfig::_isOnline = true;
}

bool PartyTest::Receive(Online::Command command, std::string_view body, int player) {
    const Bytes bytes = Text::FromHex(Hex(body));
    Online::MemReader reader(bytes);
    return Online::MessageRegister::Dispatch(command, Player(player), reader);
}

std::vector<std::string> PartyTest::TakeSent() { return std::exchange(RecordingRoom::sent, {}); }

std::string PartyTest::Hex(std::string_view spaced) { return Text::Replace(spaced, " ", ""); }

std::string PartyTest::Hex(int value) {
    const auto bits = static_cast<std::uint32_t>(value);
    Bytes bytes;
    // The lowest byte comes first: 258 becomes 02 01 00 00. The unsigned copy keeps the shifts
    // plain for negative values.
    for (const int shift : {0, 8, 16, 24}) bytes.push_back(static_cast<std::uint8_t>(bits >> shift));
    return Text::Hex(bytes);
}
} // namespace Testing
