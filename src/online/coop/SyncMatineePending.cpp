/*
 * Gives SyncMatinee placeholder bodies that ignore the state index and only pass their name to
 * NOT_BUILT.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/coop/SyncMatinee.h"

// An empty pointer is the result if NOT_BUILT returns.
auto Online::SyncMatinee::Get() -> std::shared_ptr<Online::SyncMatinee> {
    NOT_BUILT("Get");
    return {};
}

auto Online::SyncMatinee::OnSkip(int) -> void { NOT_BUILT("OnSkip"); }

auto Online::SyncMatinee::ServerSkip(int) -> void { NOT_BUILT("ServerSkip"); }

auto Online::SyncMatinee::ClientSkip(int) -> void { NOT_BUILT("ClientSkip"); }
