/*
 * Sets up a fight's players and shared records, steps the players, and notes which squads are near
 * each other. Init makes the records and then the players, from RoomData when online; Begin starts
 * the squads before it hands the room to the kill and occupation records. End empties the list,
 * which can happen in the middle of a step. A player is found by her place in the list, which is
 * her index less one, so the list must keep its order.
 */
#include "game/online/room/BaseRoom.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomData.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/GlobalStatus.h"
#include "game/online/status/RoomStatus.h"
#include "game/online/team/OccupyData.h"
#include "protocol/pvpproto/Loadout.h"

namespace Online {
using namespace Engine;

namespace {
// Compared with a squared distance, so the range itself is about 22.4.
constexpr float SquaredSyncRange = 500;
constexpr const char* IconPath = "Assets/_Game/AssetBundle/Textures/Npc/icon_n_girl{0}.png";

// Visits the players by index, since a step may end the fight and with it empty the list.
void StepPlayers(const std::vector<BaseRoom::Player>& players, auto step) {
    // The copied pointer keeps the player alive until her step returns, even if the list is
    // cleared meanwhile. The size is read anew each round, so the loop then ends.
    for (std::size_t i = 0; i < players.size(); ++i) step(*BaseRoom::Player(players[i]));
}

bool HasLivingGirl(const BaseRoom::Player& player) { return player->team->AliveGirlCount > 0; }

void NoteSyncRange(RoomPlayer& player, const RoomPlayer& other, bool isNear) {
    // Two squads that have never met get no entry. Once they have, parting sets the entry to false
    // and doesn't remove it.
    if (isNear || player.PlayersInSyncRange.ContainsKey(other.index))
        player.PlayersInSyncRange.GetOrAdd(other.index) = isNear;
}

BaseRoom::Player PlayerOf(const RoomData::PlayerData& entry) {
    const auto player = RoomPlayer::Create();
    const auto& solution = entry.info->solution();
    // A player without a solution gets the icon of girl 1.
    player->Icon = Text::Format(IconPath, solution ? solution->girl() : 1);
    player->playerInfo = entry.info;
    player->Name = entry.info->name();
    player->code = entry.info->code();
    player->teamId = entry.teamId;
    player->team->TeamId = entry.teamId;

    // Without a manager, a human gets her index when her client asks for one.
    player->Ready = FightConfig::isFromEntry() || entry.isRobot;
    // While this is 0 she can still be found by index, since FindPlayerByIndex goes by her place
    // in the list and not by this field.
    player->index = player->Ready ? entry.index : 0;
    player->isRobot = entry.isRobot;
    // No client will report for a robot, so it counts as ready and loaded from the start.
    player->LoadingEnd = entry.isRobot;

    player->fightData = RoomData::CreateFightingData(entry);
    // Comes last, so that it finds the index, the team and the fight data already set.
    player->OnInit();
    return player;
}
} // namespace

template <class Reader>
void BaseRoom::DescribeMembers(Reader& d) {
    MEMBERS(BaseRoom, players, random, roomStatus, globalStatus, killData, occupyData, frameIdx,
            UpdatePlayerSyncListCDTime, UpdatePlayerSyncListNowCDTime)
    MEMBERS(BaseRoom, Init, InitOnlineData, InitPlayers, Begin, End, Update, FixedUpdate, LateUpdate, OnSpawnNpc,
            OnRemoveNpc, UpdatePlayerSyncList, FindPlayerByIndex, FindPlayerByRoleId, GetPlayerLeaderTransform,
            GetAlivePlayers, GetAlivePlayersCount)
    MEMBERS(BaseRoom, FindPlayerByAddr)

    // Scripts hold bytes in strings.
    d.Member(
        "SendMsg", +[](BaseRoom& room, std::string_view command) { room.SendMsg(Text::BytesOf(command)); });
    // The plus turns a lambda without captures into a plain function pointer, here and above.
    d.Member(
        "SendToPlayer", +[](BaseRoom& room, std::string_view command, RoomPlayer& player) {
            room.SendToPlayer(Text::BytesOf(command), player);
        });
}

REGISTER(BaseRoom)
SCRIPT_LIMITS(BaseRoom).NotNull({"roomStatus", "globalStatus", "killData", "occupyData"});

// These two exist from the start, while roomStatus and globalStatus stay null until Init.
BaseRoom::BaseRoom() : killData(std::make_shared<KillData>()), occupyData(std::make_shared<OccupyData>()) {}

void BaseRoom::Init() {
    roomStatus = std::make_shared<RoomStatus>();
    globalStatus = std::make_shared<GlobalStatus>();
    // The statistics belong to the class and not to one player, so they would otherwise carry over
    // from the room before.
    RoomPlayer::ResetRoomStatistics();

    if (FightConfig::IsOnline())
        InitOnlineData();
    else
        players.emplace_back(RoomPlayer::Create())->index = 1;

    if (FightConfig::IsServer()) return;
    // Finds nobody while the local player has no index yet. ClientRoom::FixedUpdate makes the same
    // call again once she has one.
    if (const Player local = FindPlayerByIndex(Game::Fight::Ins->LocalPlayerIndex)) local->InitPlayerClientStatus();
}

void BaseRoom::InitOnlineData() { InitPlayers(); }

void BaseRoom::InitPlayers() {
    // Both calls prepare RoomData, so they must come before the loop that reads its players.
    if (!FightConfig::isFromEntry()) RoomData::Init();
    if (FightConfig::isTeamFight()) RoomData::ResetTeamFightData();

    // Appends without clearing, so a second call before End would seat everyone twice.
    for (const auto& entry : RoomData::players) players.push_back(PlayerOf(*entry));
}

void BaseRoom::Begin() {
    // All squads have begun before the records below are given the room.
    for (const Player& player : players) player->team->Begin();
    killData->Init(*this);
    occupyData->Init(*this);
}

void BaseRoom::End() {
    // Goes through the list directly, unlike the steps, so a squad's End must not change it.
    for (const Player& player : players) player->team->End();
    players.clear();
}

void BaseRoom::Update(float time) {
    StepPlayers(players, [time](RoomPlayer& player) { player.Update(time); });
}

void BaseRoom::FixedUpdate(float time) {
    StepPlayers(players, [time](RoomPlayer& player) { player.FixedUpdate(time); });
}

void BaseRoom::LateUpdate() {
    StepPlayers(players, [](RoomPlayer& player) { player.LateUpdate(); });
}

void BaseRoom::UpdatePlayerSyncList(float stepLength) {
    UpdatePlayerSyncListNowCDTime += stepLength;
    if (UpdatePlayerSyncListNowCDTime < UpdatePlayerSyncListCDTime) return;
    // Starts again from zero and drops the excess: with steps of 0.06 and a limit of 0.2, the
    // fourth step reaches 0.24 and the next round again takes four.
    UpdatePlayerSyncListNowCDTime = 0;

    for (auto first = players.begin(); first != players.end(); ++first) {
        RoomPlayer& a = **first;
        // She counts as within her own range.
        if (!a.PlayersInSyncRange.ContainsKey(a.index)) a.PlayersInSyncRange.Add(a.index, true);

        // Starts behind the first, so each pair is measured once and noted for both: four players
        // make six pairs.
        for (auto second = first + 1; second != players.end(); ++second) {
            RoomPlayer& b = **second;
            // A squad without a center can't be measured, so what was last noted about the pair
            // stays.
            if (!a.team->center || !b.team->center) continue;

            const bool isNear =
                (a.team->CenterPosition() - b.team->CenterPosition()).SquaredLength() < SquaredSyncRange;
            NoteSyncRange(a, b, isNear);
            NoteSyncRange(b, a, isNear);
        }
    }
}

BaseRoom::Player BaseRoom::FindPlayerByIndex(int index) const {
    // Index 1 is the first place. The signed size keeps a negative index from turning into a huge
    // one in the comparison.
    return index >= 1 && index <= std::ssize(players) ? players[index - 1] : nullptr;
}

BaseRoom::Player BaseRoom::FindPlayerByAddr(const Endpoint& endPoint) const {
    const auto found = std::ranges::find_if(players, [&](const Player& player) { return player->address == endPoint; });
    return found == players.end() ? nullptr : *found;
}

BaseRoom::Player BaseRoom::FindPlayerByRoleId(std::uint64_t roleId) const {
    // The offline player that Init makes gets no playerInfo there, so this is checked before her
    // role is asked for.
    for (const Player& player : players)
        if (player->playerInfo && player->RoleId() == roleId) return player;
    return nullptr;
}

Ref<SceneObject> BaseRoom::GetPlayerLeaderTransform(int index) const {
    const Player player = FindPlayerByIndex(index);
    // Also null for a player whose squad has no leader.
    return player && player->team->leader ? player->team->leader->Object() : nullptr;
}

std::vector<BaseRoom::Player> BaseRoom::GetAlivePlayers() const {
    std::vector<Player> alive;
    std::ranges::copy_if(players, std::back_inserter(alive), HasLivingGirl);
    return alive;
}

int BaseRoom::GetAlivePlayersCount() const { return static_cast<int>(std::ranges::count_if(players, HasLivingGirl)); }
} // namespace Online
