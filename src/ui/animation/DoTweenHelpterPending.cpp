#include "config/records/Levels.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "ui/animation/DoTweenHelpter.h"

REGISTER(Game::DoTweenHelpter)
REGISTER(Game::DoTweenUIToLua)
REGISTER(Game::UIFinishDoTween)

auto Game::DoTweenHelpter::DoFade(const Engine::Ref<Engine::Graphic>&, float, float, float, Engine::Ease,
                                  const Engine::Callback<void()>&) -> Engine::Tween {
    NOT_BUILT("DoFade");
    return {};
}

auto Game::DoTweenHelpter::DoFade(const Engine::Ref<Engine::CanvasGroup>&, float, float, float, Engine::Ease,
                                  const Engine::Callback<void()>&) -> Engine::Tween {
    NOT_BUILT("DoFade");
    return {};
}

auto Game::DoTweenHelpter::DoScale(const Engine::Ref<Engine::SceneObject>&, float, float, float, Engine::Ease,
                                   const Engine::Callback<void()>&) -> Engine::Tween {
    NOT_BUILT("DoScale");
    return {};
}

auto Game::DoTweenHelpter::DOAnchorPosY(const Engine::Ref<Engine::UiRect>&, float, float, Engine::Ease,
                                        const Engine::Callback<void()>&, bool) -> Engine::Tween {
    NOT_BUILT("DOAnchorPosY");
    return {};
}

auto Game::DoTweenHelpter::DoAnchoredPosition(const Engine::Ref<Engine::UiRect>&, Engine::Vec2, Engine::Vec2, float,
                                              Engine::Ease, const Engine::Callback<void()>&) -> Engine::Tween {
    NOT_BUILT("DoAnchoredPosition");
    return {};
}

auto Game::DoTweenHelpter::DoAnchoredPosition(const Engine::Ref<Engine::UiRect>&, Engine::Vec2, Engine::Vec2, float,
                                              Engine::Ease, bool, int, const Engine::Callback<void()>&)
    -> Engine::Tween {
    NOT_BUILT("DoAnchoredPosition");
    return {};
}

auto Game::DoTweenHelpter::DoPosition(const Engine::Ref<Engine::SceneObject>&, Engine::Vec3, Engine::Vec3, float,
                                      Engine::Ease, bool, int, const Engine::Callback<void()>&) -> Engine::Tween {
    NOT_BUILT("DoPosition");
    return {};
}

auto Game::DoTweenHelpter::DoUIShake(const Engine::Ref<Engine::SceneObject>&, float, float, int) -> void {
    NOT_BUILT("DoUIShake");
}

auto Game::DoTweenHelpter::DoBlur(const Engine::Ref<Engine::BlurEffect>&, float, float, float, Engine::Ease)
    -> Engine::Tween {
    NOT_BUILT("DoBlur");
    return {};
}

auto Game::DoTweenHelpter::DoMaterial(const Engine::Ref<Engine::Material>&, const std::string&, float, float, float,
                                      Engine::Ease, const Engine::Callback<void()>&) -> Engine::Tween {
    NOT_BUILT("DoMaterial");
    return {};
}

auto Game::DoTweenHelpter::DoMaterial2(const Engine::Ref<Engine::Material>&, const std::string&, float, float, float,
                                       Engine::Ease, const Engine::Callback<void()>&) -> Engine::Tween {
    NOT_BUILT("DoMaterial2");
    return {};
}

auto Game::DoTweenHelpter::Live2DMoveTo(const Engine::Ref<Game::Live2DInterface>&, float, float, float, Engine::Ease)
    -> Engine::Tween {
    NOT_BUILT("Live2DMoveTo");
    return {};
}

auto Game::DoTweenHelpter::Live2DFadeIn(const Engine::Ref<Game::Live2DInterface>&, float, float, float, Engine::Ease)
    -> Engine::Tween {
    NOT_BUILT("Live2DFadeIn");
    return {};
}

auto Game::DoTweenHelpter::Kill(const Engine::Tween&, bool) -> bool {
    NOT_BUILT("Kill");
    return {};
}

auto Game::DoTweenUIToLua::StartDOTween(const Engine::Callback<void()>&) -> void { NOT_BUILT("StartDOTween"); }

auto Game::DoTweenUIToLua::DOTweenDelayEnd(const std::string&) -> void { NOT_BUILT("DOTweenDelayEnd"); }

auto Game::DoTweenUIToLua::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::UIFinishDoTween::DoFinish() -> void { NOT_BUILT("DoFinish"); }
