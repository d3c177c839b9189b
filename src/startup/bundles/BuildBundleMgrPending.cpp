/*
 * Sends two of the manager's methods to NOT_BUILT under their own names. DownloadVersionFile is a
 * coroutine because of its co_return, and CheckVersionFile's empty braces mean false.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/bundles/BuildBundleMgr.h"

auto Game::Update::BuildBundleMgr::DownloadVersionFile() -> Engine::Routine {
    NOT_BUILT("DownloadVersionFile");
    co_return;
}

auto Game::Update::BuildBundleMgr::CheckVersionFile(std::basic_string_view<char>,
                                                    const std::optional<Game::Update::VersionData>&,
                                                    const std::optional<Game::Update::VersionData>&) -> bool {
    NOT_BUILT("CheckVersionFile");
    return {};
}
