#pragma once
#include "core/Random.h"
#include "engine/Object.h"
#include <memory>
#include <span>
#include <vector>

namespace Engine {
class SceneObject;
struct Endpoint;
} // namespace Engine

namespace Game {
class DamageCompent;
}

namespace Online {
class GlobalStatus;
class KillData;
class OccupyData;
class RoomPlayer;
class RoomStatus;

// What every fight runs in, offline or online: its players, whom it steps, and the records of the whole room.
class BaseRoom {
  public:
    using Player = std::shared_ptr<RoomPlayer>;

    BaseRoom();
    virtual ~BaseRoom() = default;

    // Makes the records and the players: offline one, with index 1.
    void Init();
    virtual void InitOnlineData();
    // Makes the players of an online fight from the room's data.
    void InitPlayers();
    virtual void Begin();
    // Ends the squads and drops the players.
    virtual void End();

    virtual void Update(float time);
    virtual void FixedUpdate(float time);
    virtual void LateUpdate();

    // Take one command for the server, and one for a player's client.
    virtual void SendMsg(std::span<const std::uint8_t> command) {}

    virtual void SendToPlayer(std::span<const std::uint8_t> command, RoomPlayer& player) {}

    virtual void OnSpawnNpc(std::uint16_t unitIndex) {}

    virtual void OnRemoveNpc(Game::DamageCompent& unit) {}

    // Notes which squads are near each other, a few times a second.
    void UpdatePlayerSyncList(float stepLength);

    // These return null if there is no such player. Indexes start at 1.
    Player FindPlayerByIndex(int index) const;
    Player FindPlayerByAddr(const Engine::Endpoint& endPoint) const;
    Player FindPlayerByRoleId(std::uint64_t roleId) const;
    Engine::Ref<Engine::SceneObject> GetPlayerLeaderTransform(int index) const;

    // The players with a living girl.
    std::vector<Player> GetAlivePlayers() const;
    int GetAlivePlayersCount() const;

    std::vector<Player> players;
    Random random; // the fight's draws, the same on every peer
    std::shared_ptr<RoomStatus> roomStatus;
    std::shared_ptr<GlobalStatus> globalStatus;
    std::shared_ptr<KillData> killData;     // never null
    std::shared_ptr<OccupyData> occupyData; // never null
    int frameIdx = 0;                       // for scripts
    float UpdatePlayerSyncListCDTime = 0.2f;
    float UpdatePlayerSyncListNowCDTime = 0;

    DESCRIBE_CLASS(BaseRoom, ());
};
} // namespace Online
