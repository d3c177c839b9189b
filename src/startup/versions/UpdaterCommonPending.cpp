/*
 * Gives the UpdaterCommon functions bodies that pass their name to NOT_BUILT and leave the
 * versions they are handed unchanged. Results are empty or false, and the two routines end without
 * calling their callbacks.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/versions/UpdaterCommon.h"

// Only the first version is open to change, as the second is const. RestoreNoUpdateInfoFromVersion
// has them the other way round, and two non-const versions in the wrong order would still compile.
auto Game::UpdaterCommon::GetVersionDifferent(Game::VersionControl&, const Game::VersionControl&, bool, bool)
    -> Game::UpdaterCommon::Difference {
    NOT_BUILT("GetVersionDifferent");
    return {};
}

auto Game::UpdaterCommon::SyncDependsFromVersion(Game::VersionControl&, const Game::VersionControl&, bool) -> void {
    NOT_BUILT("SyncDependsFromVersion");
}

auto Game::UpdaterCommon::RestoreNoUpdateInfoFromVersion(const Game::VersionControl&, Game::VersionControl&,
                                                         const std::vector<std::string>&) -> bool {
    NOT_BUILT("RestoreNoUpdateInfoFromVersion");
    return {};
}

auto Game::UpdaterCommon::LoadVersion(std::string, Engine::Callback<void(std::shared_ptr<Game::VersionControl>)>, bool,
                                      std::string) -> Engine::Routine {
    NOT_BUILT("LoadVersion");
    co_return;
}

// The strings, callbacks and shared pointers come by value, so the coroutine's frame owns its
// copies and shares even if the caller's go away while it is suspended.
auto Game::UpdaterCommon::EnumDownloadBundles(std::vector<std::string>, std::shared_ptr<Game::VersionControl>, float,
                                              std::shared_ptr<std::vector<std::string>>, Engine::Callback<void(float)>,
                                              Engine::Callback<void(int)>) -> Engine::Routine {
    NOT_BUILT("EnumDownloadBundles");
    co_return;
}

auto Game::UpdaterCommon::Write(const std::string&, std::span<const unsigned char>) -> bool {
    NOT_BUILT("Write");
    return {};
}

auto Game::UpdaterCommon::GetDirectoryName(std::basic_string_view<char>) -> std::basic_string<char> {
    NOT_BUILT("GetDirectoryName");
    return {};
}

auto Game::UpdaterCommon::SetAvaliableUpdateChooseResult(bool) -> void { NOT_BUILT("SetAvaliableUpdateChooseResult"); }
