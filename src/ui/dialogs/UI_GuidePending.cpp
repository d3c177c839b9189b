/*
 * Supplies linkable bodies for UI_Guide: activation, animations, callback setters with their
 * matching clear methods, and lifecycle hooks. A call passes its method name to NOT_BUILT, and the
 * bool queries then return false. Setters keep no callback, so the clear methods have nothing to
 * undo.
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
#include "ui/dialogs/UI_Guide.h"

REGISTER(Game::UI_Guide)

auto Game::UI_Guide::SetGuideActive(bool) -> void { NOT_BUILT("SetGuideActive"); }

auto Game::UI_Guide::IsEnable() -> bool {
    NOT_BUILT("IsEnable");
    return {};
}

auto Game::UI_Guide::IsInForceGuide() -> bool {
    NOT_BUILT("IsInForceGuide");
    return {};
}

// Four consecutive parameters share the type Vec2, so a wrong order compiles; compare each call
// with the declaration. The callback is not invoked in this body.
auto Game::UI_Guide::PlayInAnimation(Engine::Vec2, Engine::Vec2, Engine::Vec2, Engine::Vec2,
                                     const Engine::Callback<void()>&) -> void {
    NOT_BUILT("PlayInAnimation");
}

auto Game::UI_Guide::PlayOutAnimation(const Engine::Callback<void()>&) -> void { NOT_BUILT("PlayOutAnimation"); }

// This callback takes a bool, while the one for SetUIStaticTimeCall takes no argument.
auto Game::UI_Guide::SetPointerDownCall(const Engine::Callback<void(bool)>&, const std::string&) -> void {
    NOT_BUILT("SetPointerDownCall");
}

auto Game::UI_Guide::ClearPointerDownCall() -> void { NOT_BUILT("ClearPointerDownCall"); }

// The result is false for any name, the empty string included.
auto Game::UI_Guide::IsClickThisUI(const std::string&) const -> bool {
    NOT_BUILT("IsClickThisUI");
    return {};
}

auto Game::UI_Guide::SetUIStaticTimeCall(const Engine::Callback<void()>&, const Engine::Ref<Engine::SceneObject>&)
    -> void {
    NOT_BUILT("SetUIStaticTimeCall");
}

auto Game::UI_Guide::ClearUIStaticTimeCall() -> void { NOT_BUILT("ClearUIStaticTimeCall"); }

auto Game::UI_Guide::Created() -> void { NOT_BUILT("Created"); }

auto Game::UI_Guide::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::UI_Guide::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::UI_Guide::WatchButton() -> void { NOT_BUILT("WatchButton"); }
