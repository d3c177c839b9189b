/*
 * Registers BatchUpdateInfo and its nested Info for reflection, and gives Info's methods bodies
 * that pass their name to NOT_BUILT and change no field; DownloadedBytes returns 0, whatever
 * CallSuccess was told before.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/voice/BatchUpdateInfo.h"

REGISTER(Game::BatchUpdateInfo)
REGISTER(Game::BatchUpdateInfo::Info)

auto Game::BatchUpdateInfo::Info::CallStart(const std::string&, std::shared_ptr<Engine::HttpRequest>) -> void {
    NOT_BUILT("CallStart");
}

auto Game::BatchUpdateInfo::Info::CallFailed(const std::string&) -> void { NOT_BUILT("CallFailed"); }

auto Game::BatchUpdateInfo::Info::CallSuccess(const std::string&, long) -> void { NOT_BUILT("CallSuccess"); }

auto Game::BatchUpdateInfo::Info::SetWaitNull() -> void { NOT_BUILT("SetWaitNull"); }

auto Game::BatchUpdateInfo::Info::DownloadedBytes() const -> long {
    NOT_BUILT("DownloadedBytes");
    return {};
}
