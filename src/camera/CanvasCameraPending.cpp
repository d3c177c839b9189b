/*
 * Every body here hands its own name to NOT_BUILT and reads no camera, screen or pointer state.
 * Where a result is due and control continues past that call, the function returns a default
 * value, except for GetPointedObject, which throws.
 */
#include "camera/CanvasCamera.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto Game::CanvasCamera::Initialize() -> void { NOT_BUILT("Initialize"); }

auto Game::CanvasCamera::Clear() -> void { NOT_BUILT("Clear"); }

// The result is an empty reference, so a caller has to test it before hanging a screen below it.
auto Game::CanvasCamera::Root() -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("Root");
    return {};
}

// The default float is 0, so a width computed as height times this ratio is 0 too, and it must not
// be used as a divisor.
auto Game::CanvasCamera::ScreenAspectRatio() -> float {
    NOT_BUILT("ScreenAspectRatio");
    return {};
}

auto Game::CanvasCamera::IsPointerOverUI() -> bool {
    NOT_BUILT("IsPointerOverUI");
    return {};
}

auto Game::CanvasCamera::SetBlurCameraEnabled(bool) -> void { NOT_BUILT("SetBlurCameraEnabled"); }

// The return type is a reference, so a default value would be a temporary that dies on return.
// Throwing leaves the caller with no dangling list.
auto Game::CanvasCamera::GetPointedObject() -> const std::vector<Engine::UiHit>& {
    NOT_BUILT("GetPointedObject");
    throw std::logic_error("Game::CanvasCamera::GetPointedObject is not built");
}

auto Game::BackgoundCamera::Initialize() -> void { NOT_BUILT("Initialize"); }

auto Game::BackgoundCamera::Blur(bool) -> void { NOT_BUILT("Blur"); }

auto Game::UIEffectCamera::Spawn(const std::string&, float, float, float, float) -> void { NOT_BUILT("Spawn"); }

auto Game::UIEffectCamera::HideAll() -> void { NOT_BUILT("HideAll"); }

auto Game::UIEffectCamera::Init(const std::string&) -> void { NOT_BUILT("Init"); }

auto Game::UIEffectCamera::Show(float, float, float, float) -> void { NOT_BUILT("Show"); }

auto Game::UIEffectCamera::Created() -> void { NOT_BUILT("Created"); }

auto Game::UIEffectCamera::Destroyed() -> void { NOT_BUILT("Destroyed"); }
