/*
 * Gives the UpdaterIntroduce methods bodies that pass the method's own name to NOT_BUILT and,
 * where a result is due, follow it with the empty value of its type. Arguments are not looked at,
 * which is why the parameters have no names. DownloadIntroJson and Start are coroutines that end
 * without awaiting anything.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/patcher/UpdaterIntroduce.h"

auto Game::Update::UpdaterIntroduce::lstFiles() -> std::vector<std::basic_string<char>> {
    NOT_BUILT("lstFiles");
    return {};
}

auto Game::Update::UpdaterIntroduce::PicCount() -> int {
    NOT_BUILT("PicCount");
    return {};
}

auto Game::Update::UpdaterIntroduce::GetPVAudioBundleName(Game::LangType) -> std::basic_string<char> {
    NOT_BUILT("GetPVAudioBundleName");
    return {};
}

auto Game::Update::UpdaterIntroduce::IsExistIntroduceWwiseBank(std::basic_string_view<char>) -> bool {
    NOT_BUILT("IsExistIntroduceWwiseBank");
    return {};
}

auto Game::Update::UpdaterIntroduce::HasMovieDownloadEnd() -> bool {
    NOT_BUILT("HasMovieDownloadEnd");
    return {};
}

auto Game::Update::UpdaterIntroduce::HasPicDownload() -> bool {
    NOT_BUILT("HasPicDownload");
    return {};
}

auto Game::Update::UpdaterIntroduce::GetPvSoundId() -> int {
    NOT_BUILT("GetPvSoundId");
    return {};
}

// An empty optional means that there is no position, which a caller can tell from a real one at 0,
// 0.
auto Game::Update::UpdaterIntroduce::GetBtnPosition() -> std::optional<Engine::Vec2> {
    NOT_BUILT("GetBtnPosition");
    return {};
}

auto Game::Update::UpdaterIntroduce::LoadTextureByIndex(int) -> Engine::Ref<Engine::Texture> {
    NOT_BUILT("LoadTextureByIndex");
    return {};
}

auto Game::Update::UpdaterIntroduce::LoadBundle(std::basic_string_view<char>) -> Engine::Ref<Engine::Bundle> {
    NOT_BUILT("LoadBundle");
    return {};
}

auto Game::Update::UpdaterIntroduce::LoadMovie() -> Engine::Ref<Game::PlayVideo> {
    NOT_BUILT("LoadMovie");
    return {};
}

auto Game::Update::UpdaterIntroduce::DestroyAll() -> void { NOT_BUILT("DestroyAll"); }

// The co_return is what makes this a coroutine; without it the body would have to return an
// Engine::Routine object of its own.
auto Game::Update::UpdaterIntroduce::DownloadIntroJson() -> Engine::Routine {
    NOT_BUILT("DownloadIntroJson");
    co_return;
}

auto Game::Update::UpdaterIntroduce::GetNeedDownLoadSize() -> long {
    NOT_BUILT("GetNeedDownLoadSize");
    return {};
}

// The callback isn't called here, so the end of the routine is the only sign that a caller gets.
auto Game::Update::UpdaterIntroduce::Start(Engine::Callback<void()>) -> Engine::Routine {
    NOT_BUILT("Start");
    co_return;
}
