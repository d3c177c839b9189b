/*
 * Supplies linkable bodies for the Loading dialog and names both LoadInfo and Loading to REGISTER.
 * Showing, progress, hiding and picture or tip selection are separate entry points that do not
 * call one another here. A call passes its method name to NOT_BUILT, and methods with a result
 * then reach a value-initialised return.
 */
#include "config/records/Levels.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "ui/dialogs/Loading.h"

REGISTER(Game::LoadInfo)
REGISTER(Game::Loading)

auto Game::Loading::Show(const std::shared_ptr<Game::MapInfo>&) -> void { NOT_BUILT("Show"); }

// An empty optional is a distinct input from 0.0f, so callers should not swap one for the other.
auto Game::Loading::SetProgress(std::optional<float>) -> void { NOT_BUILT("SetProgress"); }

auto Game::Loading::Hide() -> void { NOT_BUILT("Hide"); }

auto Game::Loading::Destroy() -> void { NOT_BUILT("Destroy"); }

auto Game::Loading::IsOpen() -> bool {
    NOT_BUILT("IsOpen");
    return {};
}

auto Game::Loading::RemoveImageLoading(const std::string&) -> void { NOT_BUILT("RemoveImageLoading"); }

auto Game::Loading::ReloadBg() -> void { NOT_BUILT("ReloadBg"); }

auto Game::Loading::UnloadAll() -> void { NOT_BUILT("UnloadAll"); }

auto Game::Loading::Created() -> void { NOT_BUILT("Created"); }

auto Game::Loading::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::Loading::Disabled() -> void { NOT_BUILT("Disabled"); }

auto Game::Loading::Init() -> void { NOT_BUILT("Init"); }

// The result is false, the same value that IsOpen gives.
auto Game::Loading::Create() -> bool {
    NOT_BUILT("Create");
    return {};
}

auto Game::Loading::Display() -> void { NOT_BUILT("Display"); }

auto Game::Loading::RandomTip() -> void { NOT_BUILT("RandomTip"); }

// Empty braces for a raw pointer give null, so the result needs a check before it is dereferenced.
auto Game::Loading::DrawPicture() -> const Game::LoadInfo* {
    NOT_BUILT("DrawPicture");
    return {};
}

auto Game::Loading::LoadTexture2D(const std::string&) -> Engine::Ref<Engine::Texture> {
    NOT_BUILT("LoadTexture2D");
    return {};
}

auto Game::Loading::FitPicture(const std::string&) -> void { NOT_BUILT("FitPicture"); }

auto Game::Loading::RandomTxtTips() -> void { NOT_BUILT("RandomTxtTips"); }

// Returns null, as DrawCommonTip does; a caller trying one and then the other must still handle
// having no tip.
auto Game::Loading::DrawSpecialTip() const -> const Game::LoadingTipsEvent* {
    NOT_BUILT("DrawSpecialTip");
    return {};
}

auto Game::Loading::DrawCommonTip() const -> const Game::LoadingTipsEvent* {
    NOT_BUILT("DrawCommonTip");
    return {};
}
