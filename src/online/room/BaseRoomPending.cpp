/*
 * Holds placeholder bodies for the base class of the client's and the server's room. ClientRoom's
 * Begin, End and FixedUpdate call the versions here as part of their own work, so a change to
 * these reaches that class too. The lookups return an empty result after NOT_BUILT.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/room/BaseRoom.h"

auto Online::BaseRoom::Init() -> void { NOT_BUILT("Init"); }

auto Online::BaseRoom::InitOnlineData() -> void { NOT_BUILT("InitOnlineData"); }

auto Online::BaseRoom::InitPlayers() -> void { NOT_BUILT("InitPlayers"); }

// ClientRoom::Begin calls this after InitSocket, so the socket step comes first.
auto Online::BaseRoom::Begin() -> void { NOT_BUILT("Begin"); }

// ClientRoom::End calls this before it turns to its link.
auto Online::BaseRoom::End() -> void { NOT_BUILT("End"); }

auto Online::BaseRoom::Update(float) -> void { NOT_BUILT("Update"); }

auto Online::BaseRoom::FixedUpdate(float) -> void { NOT_BUILT("FixedUpdate"); }

auto Online::BaseRoom::LateUpdate() -> void { NOT_BUILT("LateUpdate"); }

auto Online::BaseRoom::UpdatePlayerSyncList(float) -> void { NOT_BUILT("UpdatePlayerSyncList"); }

// An empty pointer stands for no player, so callers have to test the result.
auto Online::BaseRoom::FindPlayerByIndex(int) const -> std::shared_ptr<Online::RoomPlayer> {
    NOT_BUILT("FindPlayerByIndex");
    return {};
}

auto Online::BaseRoom::FindPlayerByRoleId(unsigned long) const -> std::shared_ptr<Online::RoomPlayer> {
    NOT_BUILT("FindPlayerByRoleId");
    return {};
}

auto Online::BaseRoom::GetPlayerLeaderTransform(int) const -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("GetPlayerLeaderTransform");
    return {};
}

// Returns a list of its own that the caller may change without touching the room.
auto Online::BaseRoom::GetAlivePlayers() const -> std::vector<std::shared_ptr<Online::RoomPlayer>> {
    NOT_BUILT("GetAlivePlayers");
    return {};
}

// Gives 0, which agrees with the empty list from GetAlivePlayers.
auto Online::BaseRoom::GetAlivePlayersCount() const -> int {
    NOT_BUILT("GetAlivePlayersCount");
    return {};
}
