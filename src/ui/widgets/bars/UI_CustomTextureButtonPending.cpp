/*
 * Registers UI_CustomTextureButton for reflection and defines its methods, from the click handlers
 * to the per-frame step. Each passes its bare name, without the class, to NOT_BUILT; the two click
 * handlers then also return a value.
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
#include "ui/widgets/bars/UI_CustomTextureButton.h"

REGISTER(Game::UI_CustomTextureButton)

auto Game::UI_CustomTextureButton::SetGameObject(const Engine::Ref<Engine::SceneObject>&, Engine::Vec2) -> void {
    NOT_BUILT("SetGameObject");
}

auto Game::UI_CustomTextureButton::SetTime(float) -> void { NOT_BUILT("SetTime"); }

auto Game::UI_CustomTextureButton::OnClick() -> bool {
    NOT_BUILT("OnClick");
    // If control gets past NOT_BUILT, {} makes the answer false. A function with a bool result
    // must not run off its end.
    return {};
}

auto Game::UI_CustomTextureButton::OnClickBtn() -> bool {
    NOT_BUILT("OnClickBtn");
    return {};
}

auto Game::UI_CustomTextureButton::Created() -> void { NOT_BUILT("Created"); }

auto Game::UI_CustomTextureButton::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::UI_CustomTextureButton::Disabled() -> void { NOT_BUILT("Disabled"); }

auto Game::UI_CustomTextureButton::ShowProgress(bool) -> void { NOT_BUILT("ShowProgress"); }

// Being const, this can't assign the button's own non-mutable fields.
auto Game::UI_CustomTextureButton::FollowObject() const -> void { NOT_BUILT("FollowObject"); }

auto Game::UI_CustomTextureButton::Advance() -> void { NOT_BUILT("Advance"); }
