/*
 * Sends the shared updater steps to NOT_BUILT, each under its own name.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/patcher/IUpdaterBase.h"

auto Game::Update::IUpdaterBase::OnUpdate() -> void { NOT_BUILT("OnUpdate"); }

auto Game::Update::IUpdaterBase::SendAppFlysEventKR() -> void { NOT_BUILT("SendAppFlysEventKR"); }

auto Game::Update::IUpdaterBase::SendAdjustEventJP() -> void { NOT_BUILT("SendAdjustEventJP"); }

// Both strings are taken by value, so the method has its own copies to keep.
auto Game::Update::IUpdaterBase::CacheAppFlysEventKR(std::string, std::string) -> void {
    NOT_BUILT("CacheAppFlysEventKR");
}

auto Game::Update::IUpdaterBase::CacheAdjustEventJP(std::string, std::string) -> void {
    NOT_BUILT("CacheAdjustEventJP");
}

// The span only views the nodes, so the caller's list has to last until the call returns.
auto Game::Update::IUpdaterBase::ModifyLocalVerion(std::span<const Game::PackBundleNode>) -> void {
    NOT_BUILT("ModifyLocalVerion");
}

// The bytes are a view as well, and the empty braces give false.
auto Game::Update::IUpdaterBase::Write(const std::string&, std::span<const unsigned char>, int, int) const -> bool {
    NOT_BUILT("Write");
    return {};
}
