/*
 * Sets up, drives and takes down the fight that the level reaches through the shared object Ins.
 * The three set-ups go through Init, which first ends the previous fight, and then settle the
 * mode, the room and the seed of RandomGlobal. The level's ticks are passed on to the room, with
 * stage and region work ahead of it in the physics step. Look-ups and walks start from the room,
 * so they find nothing while there is none.
 */
#include "game/fight/level/Fight.h"
#include "core/Logger.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "game/Hooks.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/LevelGameObjectSave.h"
#include "game/fight/preload/AssetPreload.h"
#include "game/fight/sound/LevelSound.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/FightInput.h"
#include "game/online/FightSync.h"
#include "game/online/PvpServer.h"
#include "game/online/bigmap/RegionManager.h"
#include "game/online/commands/Command.h"
#include "game/online/room/ClientRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/ServerRoom.h"
#include "game/online/room/StageMgr.h"
#include "game/online/royale/BattleRoyale.h"
#include "game/online/units/PoseRecords.h"
#include <limits>

namespace Game {
using namespace Online;
REGISTER(Fight)
SCRIPT_LIMITS(Fight).MadeByGame().NotNull({"Ins"});

std::shared_ptr<Fight> Fight::Ins = std::make_shared<Fight>();

Fight::Fight() : regionManager(std::make_shared<RegionManager>()) {}

void Fight::Init() {
    // End comes first because it writes out the command counts that are cleared below, and because
    // it destroys the configuration that the next line builds anew. For the same reason the
    // set-ups assign their FightConfig flags after Init has returned.
    End();
    FightConfig::Init();
    fightInput = std::make_shared<FightInput>();
    sync = std::make_shared<FightSync>();
    MessageRegister::Init();
    Hooks::calls->ClearCommandCounts();
    DamageStatusMosPosAndAnim::Init();
    ObjestSave = std::make_shared<LevelGameObjectSave>();
    stageMgr = std::make_shared<StageMgr>();
}

void Fight::InitLocal() {
    Init();
    FightConfig::_isOnline = false;
    FightConfig::RoomType = emRoomType::TypeSingle;
    LocalPlayerIndex = 1;

    room = std::make_shared<ClientRoom>(/*isLocal=*/true);
    room->Init();
    // An offline fight draws its own seed, from 1 upwards; the online set-ups take
    // FightConfig::roomSeed instead.
    RandomGlobal::Ins.Init(Engine::Random::Int(1, std::numeric_limits<int>::max()));
}

void Fight::InitOnlineClient() {
    Init();
    FightConfig::_isOnline = true;
    // With isFromEntry the index keeps its present value, which neither Init nor End assigns.
    if (!FightConfig::isFromEntry()) LocalPlayerIndex = 0; // the room server will assign it
    FightSync::InitOnline();

    room = std::make_shared<ClientRoom>(/*isLocal=*/false);
    room->Init();
    RandomGlobal::Ins.Init(FightConfig::roomSeed);
}

void Fight::InitOnlineServer() {
    Init();
    FightConfig::_isOnline = true;
    FightSync::InitOnline();

    if (FightConfig::IsServer() && FightConfig::HasPvpServerIp()) {
        pvpServer = PvpServer::Create();
        // The callback looks the fight up through Ins when it runs. Until then a room left from an
        // earlier fight is still in place, and RandomGlobal has not been seeded for this one.
        pvpServer->pEndCall = [] { Ins->CreateServerRoom(); };
    } else {
        CreateServerRoom();
    }
}

void Fight::CreateServerRoom() {
    // Index 0 makes GetLocalPlayer return null, and with it the local team and leader.
    LocalPlayerIndex = 0;
    room = std::make_shared<ServerRoom>();
    room->Init();
    RandomGlobal::Ins.Init(FightConfig::roomSeed);
}

// The pointer alone proves nothing, since End leaves the ended room in place; its player list
// decides.
bool Fight::IsInit() const { return room && !room->players.empty(); }

void Fight::Begin() {
    if (Ins->room) Ins->room->Begin();
    if (FightConfig::isEC() && Ins->stageMgr) Ins->stageMgr->Goto(EStageType::Square);
}

void Fight::End() {
    Hooks::calls->WriteCommandCounts();
    Fight& fight = *Ins;
    // The room ends first, while input, stages and configuration are still there for it to use.
    if (fight.room) fight.room->End();
    if (fight.fightInput) fight.fightInput->Destroy();
    fight.fightInput = nullptr;
    fight.pvpServer = nullptr;
    fight.fightStartCall = {};
    fight.ObjestSave = nullptr;
    fight.stageMgr = nullptr;
    BattleRoyale::End();

    // The flag is cleared before EndOnline runs, so a repeated End does not close the connection
    // twice. The configuration goes last because this test and the steps above come before its
    // destruction.
    if (std::exchange(FightConfig::_isOnline, false)) FightSync::EndOnline();
    FightConfig::Destroy();
}

void Fight::StartFight(int time) {
    if (!AssetPreload::IsLoadEnd()) AssetPreload::ForceLoadEnd();
    // The callback is taken out before it runs, so it can store a new fightStartCall without
    // destroying itself in mid-call.
    std::exchange(fightStartCall, {})(time);
}

void Fight::OnSpawnPlayerEnd() {
    // Needs the squads to be spawned already. With two players of three girls each, both lists
    // grow by six entries, the player's own girls included; nothing checks for duplicates, so call
    // it once per spawn.
    for (const auto& me : Players())
        ForeachTeamMember([&](TeamMember& girl) { me->visibles.push_back(girl.playerController->DamageCom()); });
}

void Fight::ForceLoadingEnd() {
    if (!FightConfig::isFromEntry() || !FightConfig::IsServer()) return;

    for (const auto& player : Players()) {
        if (player->LoadingEnd) continue;
        Logger::Error("force loading end. index:{0} name:{1}", player->index, player->Name);
        player->OnLoadingEnd();
    }
}

void Fight::ReconnectRoom() {
    // The cast gives null for a server room as well as for no room, and then nothing happens.
    if (const auto client = std::dynamic_pointer_cast<ClientRoom>(room)) client->Reconnect();
}

void Fight::DisconnectRoom() {
    if (const auto client = std::dynamic_pointer_cast<ClientRoom>(room)) client->Disconnect();
}

void Fight::Update(float time) {
    if (room) room->Update(time);
}

void Fight::FixedUpdate(float time) {
    if (FightConfig::isEC() && FightConfig::IsServer()) regionManager->Update();
    if (stageMgr) stageMgr->PhysicsStep(time);
    if (room) room->FixedUpdate(time);
    LevelSound::FixedUpdate(time);
}

void Fight::LateUpdate() {
    if (room) room->LateUpdate();
}

// The span is a view into the room's own vector: do not keep it across anything that adds or
// removes players or replaces the room.
std::span<const std::shared_ptr<RoomPlayer>> Fight::Players() {
    if (!Ins->room) return {};
    return Ins->room->players;
}

std::shared_ptr<RoomPlayer> Fight::GetLocalPlayer() {
    const auto players = Players();
    const int number = Ins->LocalPlayerIndex;
    // Index 1 means players[0]. With two players, 0 and 3 both give null.
    return number >= 1 && number <= std::ssize(players) ? players[number - 1] : nullptr;
}

std::shared_ptr<TeamFighting> Fight::GetLocalTeam() {
    const auto player = GetLocalPlayer();
    return player ? player->team : nullptr;
}

Engine::Ref<SchoolPlayerController> Fight::GetLocalLeader() {
    const auto team = GetLocalTeam();
    return team && team->leader ? team->leader->playerController : nullptr;
}

// The walks go by position, so that a callback may change the list.

void Fight::ForeachPlayer(const std::function<void(RoomPlayer&)>& pCall) const {
    // The room is tested again on each round because a callback may replace it, and the copied
    // pointer keeps the player alive during the call.
    for (std::size_t i = 0; room && i < room->players.size(); ++i) {
        const auto player = room->players[i];
        pCall(*player);
    }
}

void Fight::ForeachTeam(const std::function<void(TeamFighting&)>& pCall) const {
    ForeachPlayer([&](RoomPlayer& player) {
        if (player.team) pCall(*player.team);
    });
}

void Fight::ForeachTeamMember(const std::function<void(TeamMember&)>& pCall, bool onlyAlive) const {
    ForeachTeam([&](TeamFighting& team) {
        for (std::size_t i = 0; i < team.members.size(); ++i) {
            const auto member = team.members[i];
            if (member && (!onlyAlive || member->Object()->IsActive())) pCall(*member);
        }
    });
}

void Fight::ForeachDamageCom(const std::function<void(DamageCompent&)>& pCall) const {
    const DamageComs& units = DamageCompentList::Instance().ComList;
    for (std::size_t i = 0; i < units.size(); ++i)
        if (const auto unit = units[i]) pCall(*unit);
}

void Fight::ForeachVisiblePlayer(const SchoolBaseController&, const std::function<void(RoomPlayer&)>& pCall) const {
    ForeachPlayer(pCall);
}

void Fight::ForeachPlayerInView(const DamageCompent& me, const std::function<void(RoomPlayer&)>& pCall) const {
    ForeachPlayer([&](RoomPlayer& player) {
        // Units are compared by address. OnSpawnPlayerEnd also lists a player's own girls, so the
        // owner of `me` is visited too.
        if (std::ranges::any_of(player.visibles, [&](const auto& unit) { return unit.get() == &me; })) pCall(player);
    });
}

bool Fight::SetObjState(const Engine::Ref<Engine::SceneObject>& obj, bool IsActive) {
    // Before a set-up and after End there is no store, so the caller is told to switch the object
    // itself.
    const auto save = Ins->ObjestSave;
    return save && save->SetGameObjectActive(obj, IsActive);
}
} // namespace Game
