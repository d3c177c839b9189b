/*
 * Registers eleven types for reflection, among them the nested ToggleUtils::Cell and
 * OpenURL::LinkInfo, and defines methods for five of them. Each method passes its name to
 * NOT_BUILT, and IsHit also returns a value. Colliders, callbacks and link texts passed in are not
 * used.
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
#include "ui/widgets/input/EventAdapters.h"

// A nested type gets an entry of its own, next to the class that holds it.
REGISTER(Game::BlockMouseInput)
REGISTER(Game::IgnoreMouseInput)
REGISTER(Game::ColliderImage)
REGISTER(Game::ColliderTrigger)
REGISTER(Game::VisibleTrigger)
REGISTER(Game::OnDisableEvent)
REGISTER(Game::ToggleUtils)
REGISTER(Game::ToggleUtils::Cell)
REGISTER(ClickLinkEvent)
REGISTER(OpenURL)
REGISTER(OpenURL::LinkInfo)

auto Game::ColliderImage::IsHit(Engine::Vec2, const Engine::Ref<Engine::Camera>&) -> bool {
    NOT_BUILT("IsHit");
    // Past NOT_BUILT the answer is false, meaning no hit, whatever the point or the camera.
    return {};
}

auto Game::ColliderTrigger::ContactBegan(Engine::Collider&) -> void { NOT_BUILT("ContactBegan"); }

auto Game::ColliderTrigger::ContactLasts(Engine::Collider&) -> void { NOT_BUILT("ContactLasts"); }

auto Game::ColliderTrigger::ContactEnded(Engine::Collider&) -> void { NOT_BUILT("ContactEnded"); }

auto Game::OnDisableEvent::Play(const Engine::Callback<void()>&) -> void { NOT_BUILT("Play"); }

auto Game::OnDisableEvent::OnEnd() -> void { NOT_BUILT("OnEnd"); }

auto Game::ToggleUtils::Changed(bool) -> void { NOT_BUILT("Changed"); }

auto Game::ToggleUtils::Control(const Game::ToggleUtils::Cell&, bool) -> void { NOT_BUILT("Control"); }

auto ClickLinkEvent::OnClickHyperText(const std::string&, const std::string&) -> void { NOT_BUILT("OnClickHyperText"); }

auto OpenURL::Open(const std::string&) -> void { NOT_BUILT("Open"); }

auto OpenURL::OpenInfoURL(const std::string&) -> void { NOT_BUILT("OpenInfoURL"); }
