/*
 * Supplies the out-of-line members of UpdaterThread. The constructor body is empty, so the atomics
 * keep the zeros that the header gives them; the methods pass their names to NOT_BUILT, and those
 * with a result yield null, false or 0.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/patcher/UpdaterThread.h"

Game::Update::UpdaterThread::UpdaterThread() {}

Game::Update::UpdaterThread::~UpdaterThread() {}

auto Game::Update::UpdaterThread::Get() -> std::shared_ptr<Game::Update::UpdaterThread> {
    NOT_BUILT("Get");
    return {};
}

// This matches the header's std::int64_t only where that type is long, as on 64-bit Linux.
auto Game::Update::UpdaterThread::Begin(long, Engine::Callback<void(std::shared_ptr<Game::VersionControl>)>) -> void {
    NOT_BUILT("Begin");
}

auto Game::Update::UpdaterThread::OnUpdate() -> void { NOT_BUILT("OnUpdate"); }

auto Game::Update::UpdaterThread::Destroy() -> void { NOT_BUILT("Destroy"); }

auto Game::Update::UpdaterThread::IsValid() const -> bool {
    NOT_BUILT("IsValid");
    return {};
}

auto Game::Update::UpdaterThread::CurrentDownloadBytes() const -> long {
    NOT_BUILT("CurrentDownloadBytes");
    return {};
}

auto Game::Update::UpdaterThread::RequestUpdateThreadPriority(bool) -> void {
    NOT_BUILT("RequestUpdateThreadPriority");
}
