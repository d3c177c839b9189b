/*
 * Registers Game::Updater for reflection, defines its static avaliableUpdate and supplies method
 * bodies that pass their name to NOT_BUILT. Those with a value to return follow with an empty one,
 * so the yes-or-no results come out false. The two that return references throw instead. The
 * bodies use neither their arguments nor avaliableUpdate.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/patcher/Updater.h"
#include "startup/voice/AvaliableUpdate.h"

REGISTER(Game::Updater)

auto Game::Updater::downloadProgress() -> Game::Update::Progress& {
    // A reference has to name a live object, so this can't end with an empty value as its
    // neighbours do. The throw keeps control from running off the end.
    NOT_BUILT("downloadProgress");
    throw std::logic_error("Game::Updater::downloadProgress is not built");
}

auto Game::Updater::packVoice() -> Game::Update::PackVoice& {
    NOT_BUILT("packVoice");
    throw std::logic_error("Game::Updater::packVoice is not built");
}

auto Game::Updater::Check(Engine::Callback<void(std::shared_ptr<Game::VersionControl>)>) -> void { NOT_BUILT("Check"); }

auto Game::Updater::Continue() -> void { NOT_BUILT("Continue"); }

auto Game::Updater::Quit() -> void { NOT_BUILT("Quit"); }

auto Game::Updater::DestroyData() -> void { NOT_BUILT("DestroyData"); }

auto Game::Updater::SkipUpdate() -> void { NOT_BUILT("SkipUpdate"); }

auto Game::Updater::SetAvaliableUpdateChooseResult(bool) -> void { NOT_BUILT("SetAvaliableUpdateChooseResult"); }

auto Game::Updater::DownloadIntroduce() -> void { NOT_BUILT("DownloadIntroduce"); }

auto Game::Updater::OpenBGMusic(bool) -> void { NOT_BUILT("OpenBGMusic"); }

auto Game::Updater::SaveLocalVersion() -> bool {
    NOT_BUILT("SaveLocalVersion");
    return {};
}

auto Game::Updater::Write(const std::string&, std::span<const unsigned char>, int, int) -> bool {
    NOT_BUILT("Write");
    return {};
}

auto Game::Updater::SaveFile(const std::string&, std::span<const unsigned char>, int, int) -> bool {
    NOT_BUILT("SaveFile");
    return {};
}

auto Game::Updater::DelFile(const std::string&) -> void { NOT_BUILT("DelFile"); }

auto Game::Updater::GetDirectoryName(std::basic_string_view<char>) -> std::basic_string<char> {
    NOT_BUILT("GetDirectoryName");
    return {};
}

auto Game::Updater::IsNeedUnpackMP4(std::basic_string_view<char>) -> bool {
    NOT_BUILT("IsNeedUnpackMP4");
    return {};
}

// The number of arguments picks between this overload and the next. Both hand NOT_BUILT the same
// text, so the text alone doesn't tell which one was called.
auto Game::Updater::UnpackMP4FromBundle(std::basic_string_view<char>, std::span<const unsigned char>) -> bool {
    NOT_BUILT("UnpackMP4FromBundle");
    return {};
}

auto Game::Updater::UnpackMP4FromBundle(const std::string&) -> bool {
    NOT_BUILT("UnpackMP4FromBundle");
    return {};
}

auto Game::Updater::UnloadUnusedAssetsSync() -> Engine::Routine {
    NOT_BUILT("UnloadUnusedAssetsSync");
    co_return;
}

// The list comes by value because a coroutine can outlive the caller's statement, after which a
// reference could dangle. The optional keeps "no list" apart from an empty list.
auto Game::Updater::EnumPersistenceWwiseByBundle(std::optional<std::vector<std::string>>, bool, bool,
                                                 Engine::Callback<void()>) -> Engine::Routine {
    NOT_BUILT("EnumPersistenceWwiseByBundle");
    co_return;
}

auto Game::Updater::UnpackBundle(std::vector<std::string>, int, int) -> Engine::Routine {
    NOT_BUILT("UnpackBundle");
    co_return;
}

// The single definition of the static member that the class declares; a second one in another
// source file would break the link.
Game::AvaliableUpdate Game::Updater::avaliableUpdate;
