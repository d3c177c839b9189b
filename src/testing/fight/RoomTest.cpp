#include "testing/fight/RoomTest.h"
#include "app/localserver/LocalManager.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "game/config/records/Online.h"
#include "game/config/settings/Configure.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/online/FightInterface.h"
#include "game/online/OnlineStart.h"
#include "game/online/room/RoomData.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/ServerRoom.h"
#include "protocol/pvpproto/Room.h"
#include <unistd.h>

namespace Testing {
using namespace Engine;
using namespace Online;
using Game::Fight, Game::GameMode;

namespace {
constexpr std::uint32_t Seed = 1;
constexpr int Difficulty = 1;
constexpr int MaxAwaitedSteps = 4000;

// Steps the fight until a level takes over.
void AddOnlineStart() {
    const bool isServer = App::IsServer();
    Scene::New("Online")->Add<OnlineStart>()->IsServer = isServer;
    App::SetServer(isServer);
}
} // namespace

// Each process has a loopback address of its own, so tests that run at once never compete for a port.
Endpoint RoomTest::RoomAddress() {
    Endpoint address("127.64.0.0", 23322);
    address.address += static_cast<std::uint32_t>(getpid());
    return address;
}

std::uint32_t RoomTest::MapIdOf(int level) { return FightInterface::LevelIdxToMapId(level, Difficulty); }

std::shared_ptr<pvpproto::PlayerList> RoomTest::Roster(const Options& options) {
    const auto players = std::make_shared<pvpproto::PlayerList>();
    for (int index = 1; index <= options.humans + options.robots; ++index) {
        const auto player = std::make_shared<pvpproto::PlayerInfo>();
        player->set_index(index);
        player->set_name(Text::Format("Player {0}", index));
        player->set_solution(Game::LocalManager::Loadout(MapIdOf(options.level), index - 1));
        if (index <= options.humans) {
            player->set_roleId(index);
            player->set_serverid(1);
            player->set_code(CodeOf(index));
        }
        players->add_list(player);
    }
    return players;
}

void RoomTest::StartGame(const Options& options) {
    if (Fight::Ins->room) {
        peers.clear();
        Fight::End();
        Scene::LoadNow("Empty");
        StepFrames();
    } else if (App::IsServer()) {
        StartServerSystems();
    } else {
        StartAllSystems();
    }
    Game::Configure::Override("Online", "use_tcp_en_us", options.tcp ? "true" : "false");

    FightConfig::ServerIp = RoomAddress().Address();
    FightConfig::ServerPort = RoomAddress().port;
    FightConfig::MapId = MapIdOf(options.level);
    FightConfig::IsOpenGM = options.gm;
    FightConfig::_isFromEntry = options.managed;
    FightConfig::IsServerLoadingEnd = false;
    FightConfig::Init();
    AddOnlineStart();
}

void RoomTest::OpenServer(const Options& options) {
    App::SetServer(true);
    StartGame(options);

    pvpproto::VantroApplyConnectToPvp order;
    order.set_seed(Seed);
    order.set_players(Roster(options));
    RoomData::Init(order);
    Fight::Ins->InitOnlineServer();
}

void RoomTest::StartServer(const Options& options) {
    OpenServer(options);
    JoinHumans(options.humans);
}

void RoomTest::JoinHumans(int humans) {
    for (int index = 1; index <= humans; ++index) Client(index).Send(Command::LoadingEnd);
    Await(&GameMode::IsBegin);
    Play(StepLength);
}

void RoomTest::OpenClient(const Options& options) {
    StartGame(options);
    peers[0] = std::make_unique<Peer>(Peer::Role::Server, RoomAddress(), /*index=*/1);

    pvpproto::NotifyConnectToPvp invitation;
    invitation.set_seed(Seed);
    invitation.set_code(options.managed ? CodeOf(1) : 0);
    invitation.set_players(Roster(options));
    RoomData::Init(invitation);
    OnlineStart::StartClient(RoomAddress().Address(), RoomAddress().port, /*pidx=*/1);
}

void RoomTest::StartClient(const Options& options) {
    OpenClient(options);
    LoadClientsLevel();
    Await(Server(), Command::LoadingEnd);
    Server().Send(Command::LoadingEndRsp);
    Await([] { return Player(1).LoadingEnd; });

    Fight::Ins->StartFight(FightConfig::GetCurrentInfo()->LevelTime);
    Play(StepLength);
}

void RoomTest::LoadClientsLevel() {
    Game::Map::Load(FightConfig::GetCurrentInfo()->MapId);
    Await([] { return FightConfig::IsLoadingEnd; });
}

Peer& RoomTest::Client(int index) {
    std::unique_ptr<Peer>& client = peers[index];
    if (!client) client = std::make_unique<Peer>(Peer::Role::Client, RoomAddress(), index, CodeOf(index));
    return *client;
}

Peer RoomTest::Connect(int index, std::uint32_t code) { return {Peer::Role::Client, RoomAddress(), index, code}; }

RoomPlayer& RoomTest::Player(int index) { return *Fight::Ins->room->players.at(index - 1); }

ServerRoom& RoomTest::Room() { return dynamic_cast<ServerRoom&>(*Fight::Ins->room); }

void RoomTest::Play(double seconds) {
    for (long step = 0; step < std::lround(seconds / StepLength); ++step) {
        for (const auto& [index, peer] : peers) peer->Send(Command::Breath);
        StepFrames(1, StepLength);
        for (const auto& [index, peer] : peers) peer->TakeFrames();
    }
}

void RoomTest::Await(const std::function<bool()>& condition) {
    int steps = 0;
    if (!WaitUntil([&] { return condition() || ++steps > MaxAwaitedSteps; }, StepLength) || steps > MaxAwaitedSteps)
        throw Error("What the test waits for has not happened.");
}

std::string RoomTest::Await(Peer& peer, Command command) {
    Await([&] { return !peer.Bodies(command).empty(); });
    return peer.Bodies(command).front();
}

void RoomTest::AwaitRecord(Peer& peer, std::string_view bytes) {
    const std::string wanted = Text::Replace(bytes, " ", "");
    Await([&] {
        return std::ranges::any_of(peer.Bodies(Command::NotifyStatus),
                                   [&](const std::string& body) { return body.find(wanted) != body.npos; });
    });
}

// The server answers a ping after what was sent before it. Unlike a heartbeat's echo, the answer can be told apart.
void RoomTest::Flush(Peer& client) {
    client.TakeFrames();
    Await([&] {
        if (!client.Bodies(Command::GM_PingRsp).empty()) return true;
        client.Send(Command::GM_Ping, "00000000"); // again, since a flood may have used up the client's share
        return false;
    });
}
} // namespace Testing
