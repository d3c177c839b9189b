/*
 * Routes the updater's methods to NOT_BUILT, each under its own name. Those that return a Routine
 * end in co_return, which makes them coroutines.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/bundles/BuildBundleUpdater.h"

REGISTER(Game::Update::BuildBundleUpdater)

auto Game::Update::BuildBundleUpdater::CheckUpdate(Engine::Callback<void()>) -> void { NOT_BUILT("CheckUpdate"); }

// The empty braces give false.
auto Game::Update::BuildBundleUpdater::CheckFileCRC(const std::string&, unsigned int) const -> bool {
    NOT_BUILT("CheckFileCRC");
    return {};
}

auto Game::Update::BuildBundleUpdater::SetError(Game::UpdaterErrorCode) -> void { NOT_BUILT("SetError"); }

// The manager is taken by value, so the coroutine's frame shares its ownership for as long as the
// frame exists.
auto Game::Update::BuildBundleUpdater::Run(std::shared_ptr<Game::Update::BuildBundleMgr>, Engine::Callback<void()>)
    -> Engine::Routine {
    NOT_BUILT("Run");
    co_return;
}

// The names are also taken by value; a reference could dangle if the caller's list ended while the
// coroutine was suspended.
auto Game::Update::BuildBundleUpdater::DownloadMissing(std::shared_ptr<Game::Update::BuildBundleMgr>,
                                                       std::vector<std::string>) -> Engine::Routine {
    NOT_BUILT("DownloadMissing");
    co_return;
}

// The state is a copy, so changes to it wouldn't reach the caller's.
auto Game::Update::BuildBundleUpdater::EnumDownloadBundles(std::shared_ptr<Game::Update::BuildBundleMgr>,
                                                           Game::Update::BundleState) -> Engine::Routine {
    NOT_BUILT("EnumDownloadBundles");
    co_return;
}

auto Game::Update::BuildBundleUpdater::CheckFiles(std::shared_ptr<Game::Update::BuildBundleMgr>,
                                                  std::vector<std::string>) -> Engine::Routine {
    NOT_BUILT("CheckFiles");
    co_return;
}
