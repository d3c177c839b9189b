/*
 * Holds placeholder bodies for PvpServer that pass their name to NOT_BUILT. None of them runs or
 * clears endCall, Destroy included.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/link/PvpServer.h"

auto Online::PvpServer::Destroy() -> void { NOT_BUILT("Destroy"); }

auto Online::PvpServer::Ping() -> void { NOT_BUILT("Ping"); }

// Takes the player by reference, so the caller must already have one.
auto Online::PvpServer::NotifyPvpResult(Online::RoomPlayer&) -> void { NOT_BUILT("NotifyPvpResult"); }

auto Online::PvpServer::NotifyFightResultAndCreateRoom(bool) -> void { NOT_BUILT("NotifyFightResultAndCreateRoom"); }

auto Online::PvpServer::NotifyPvpGameEnd() -> void { NOT_BUILT("NotifyPvpGameEnd"); }
