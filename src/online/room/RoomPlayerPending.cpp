/*
 * Holds placeholder bodies for a player of a room, from set-up and the per-step updates to score
 * and synchronisation. Each one passes its name to NOT_BUILT and leaves the player as it was.
 * Those with a result then return a value-initialised one, so zero, false or an empty string from
 * here says nothing about the player.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/room/RoomPlayer.h"

// Ownership is shared through the returned pointer, which is empty if NOT_BUILT returns.
auto Online::RoomPlayer::Create() -> std::shared_ptr<Online::RoomPlayer> {
    NOT_BUILT("Create");
    return {};
}

auto Online::RoomPlayer::InitPlayerClientStatus() -> void { NOT_BUILT("InitPlayerClientStatus"); }

auto Online::RoomPlayer::OnInit() -> void { NOT_BUILT("OnInit"); }

auto Online::RoomPlayer::Update(float) -> void { NOT_BUILT("Update"); }

auto Online::RoomPlayer::FixedUpdate(float) -> void { NOT_BUILT("FixedUpdate"); }

auto Online::RoomPlayer::LateUpdate() -> void { NOT_BUILT("LateUpdate"); }

// Falls back to false, so a caller that branches on it treats the player as a remote one.
auto Online::RoomPlayer::IsLocalPlayer() const -> bool {
    NOT_BUILT("IsLocalPlayer");
    return {};
}

// The width of unsigned long depends on the platform: 64 bits on 64-bit Linux, 32 on Windows.
// BaseRoom::FindPlayerByRoleId takes the same type.
auto Online::RoomPlayer::RoleId() const -> unsigned long {
    NOT_BUILT("RoleId");
    return {};
}

// Returns a string of its own, empty here, so a caller that shows it has to cope with an empty
// name.
auto Online::RoomPlayer::GetName() const -> std::basic_string<char> {
    NOT_BUILT("GetName");
    return {};
}

auto Online::RoomPlayer::GraphicsSetting() const -> int {
    NOT_BUILT("GraphicsSetting");
    return {};
}

auto Online::RoomPlayer::BattleGroupId() const -> int {
    NOT_BUILT("BattleGroupId");
    return {};
}

auto Online::RoomPlayer::SystemHardware() const -> std::basic_string<char> {
    NOT_BUILT("SystemHardware");
    return {};
}

// The parameter is unsigned: an argument of -1 arrives as 4294967295.
auto Online::RoomPlayer::SetAutoSkill(unsigned int) -> void { NOT_BUILT("SetAutoSkill"); }

// The fallback is a value-initialised OnlineState, whatever the player's connection is like.
auto Online::RoomPlayer::onlineState() const -> Online::OnlineState {
    NOT_BUILT("onlineState");
    return {};
}

auto Online::RoomPlayer::OnReceiveClientMsg() -> void { NOT_BUILT("OnReceiveClientMsg"); }

auto Online::RoomPlayer::OnLoadingEnd() -> void { NOT_BUILT("OnLoadingEnd"); }

auto Online::RoomPlayer::Reconnect() -> void { NOT_BUILT("Reconnect"); }

// Versions are unsigned, so subtracting a newer one from an older wraps: 3 - 5 gives 4294967294.
// Compare before subtracting.
auto Online::RoomPlayer::GetStatusVersion(Online::StatusType, int) const -> unsigned int {
    NOT_BUILT("GetStatusVersion");
    return {};
}

// Gives 0 even after UpdateScore, since neither body keeps a sum.
auto Online::RoomPlayer::Score() const -> int {
    NOT_BUILT("Score");
    return {};
}

auto Online::RoomPlayer::UpdateScore(int, Online::ScoreType) -> void { NOT_BUILT("UpdateScore"); }

auto Online::RoomPlayer::UpdateAllScore(int, Online::ScoreType) -> void { NOT_BUILT("UpdateAllScore"); }

auto Online::RoomPlayer::SetBaseLevelScore() -> void { NOT_BUILT("SetBaseLevelScore"); }

// Two int parameters in a row: swapped arguments still compile.
auto Online::RoomPlayer::AddTags(int, int) -> void { NOT_BUILT("AddTags"); }

auto Online::RoomPlayer::AddExp(int) -> void { NOT_BUILT("AddExp"); }

auto Online::RoomPlayer::UpdateLogData() -> void { NOT_BUILT("UpdateLogData"); }

auto Online::RoomPlayer::UpdateOnlineStatus(float) -> void { NOT_BUILT("UpdateOnlineStatus"); }

auto Online::RoomPlayer::UpdateAutoFightStatus(float) -> void { NOT_BUILT("UpdateAutoFightStatus"); }

auto Online::RoomPlayer::UpdateMove() -> void { NOT_BUILT("UpdateMove"); }

auto Online::RoomPlayer::SyncToClient() -> void { NOT_BUILT("SyncToClient"); }

auto Online::RoomPlayer::SendCurrentFrameToClient() -> void { NOT_BUILT("SendCurrentFrameToClient"); }
