/*
 * Gives the BaseNode methods bodies that pass their name to NOT_BUILT and touch no field or
 * argument. The routines end without awaiting anything, the other results are false, 0 or an empty
 * string, and progress throws because it returns a reference. As no state passes between them, the
 * order of calls makes no difference here.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/versions/BaseNode.h"

// The throw stands where the other methods return an empty value: there is no Progress object here
// for the reference to name.
auto Game::Update::BaseNode::progress() -> Game::Update::Progress& {
    NOT_BUILT("progress");
    throw std::logic_error("Game::Update::BaseNode::progress is not built");
}

auto Game::Update::BaseNode::SaveFile(const std::string&, std::span<const unsigned char>, int, int) -> bool {
    NOT_BUILT("SaveFile");
    return {};
}

auto Game::Update::BaseNode::StoredName(std::basic_string_view<char>) -> std::basic_string<char> {
    NOT_BUILT("StoredName");
    return {};
}

// The signature leaves it to the callback to carry the version. This body doesn't call it, so code
// that waits for the callback, and not for the end of the routine, gets no answer.
auto Game::Update::BaseNode::LoadLocalVersion(Engine::Callback<void(std::shared_ptr<Game::VersionControl>)>)
    -> Engine::Routine {
    NOT_BUILT("LoadLocalVersion");
    co_return;
}

auto Game::Update::BaseNode::DownloadRemoteVersion(Engine::Callback<void(std::shared_ptr<Game::VersionControl>)>)
    -> Engine::Routine {
    NOT_BUILT("DownloadRemoteVersion");
    co_return;
}

auto Game::Update::BaseNode::DownloadMiniVersionFiles(bool) -> Engine::Routine {
    NOT_BUILT("DownloadMiniVersionFiles");
    co_return;
}

auto Game::Update::BaseNode::DownloadVersionList(bool) -> Engine::Routine {
    NOT_BUILT("DownloadVersionList");
    co_return;
}

auto Game::Update::BaseNode::DownloadCRCFile() -> Engine::Routine {
    NOT_BUILT("DownloadCRCFile");
    co_return;
}

auto Game::Update::BaseNode::GetDownloadApkurl() -> Engine::Routine {
    NOT_BUILT("GetDownloadApkurl");
    co_return;
}

auto Game::Update::BaseNode::CheckRemoveVersion() -> Engine::Routine {
    NOT_BUILT("CheckRemoveVersion");
    co_return;
}

auto Game::Update::BaseNode::UpdateDownloadSize() -> Engine::Routine {
    NOT_BUILT("UpdateDownloadSize");
    co_return;
}

auto Game::Update::BaseNode::UpdateDownloadSizeNew() -> Engine::Routine {
    NOT_BUILT("UpdateDownloadSizeNew");
    co_return;
}

auto Game::Update::BaseNode::GetRemoteVersionFilesSize() -> Engine::Routine {
    NOT_BUILT("GetRemoteVersionFilesSize");
    co_return;
}

// The pack may come by const reference because this is a plain function, over before the caller's
// object can go away. A coroutine would need a copy.
auto Game::Update::BaseNode::CalcDownloadCount(const Game::PackInfo&) -> long {
    NOT_BUILT("CalcDownloadCount");
    return {};
}

auto Game::Update::BaseNode::CheckFileStatus() -> void { NOT_BUILT("CheckFileStatus"); }

// The empty bool is false, so a caller that asks goes on as for a node that isn't ignored.
auto Game::Update::BaseNode::IsIgnore() -> bool {
    NOT_BUILT("IsIgnore");
    return {};
}

auto Game::Update::BaseNode::UpdateCheckStatus() -> Engine::Routine {
    NOT_BUILT("UpdateCheckStatus");
    co_return;
}

auto Game::Update::BaseNode::CheckUpdateOnEntryScene() -> Engine::Routine {
    NOT_BUILT("CheckUpdateOnEntryScene");
    co_return;
}

auto Game::Update::BaseNode::ShowDownloadTip() -> Engine::Routine {
    NOT_BUILT("ShowDownloadTip");
    co_return;
}

auto Game::Update::BaseNode::ShowNewPackageTip() -> void { NOT_BUILT("ShowNewPackageTip"); }
