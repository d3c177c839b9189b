/*
 * Defines the hook bullet's lifecycle, hit and movement methods as bodies holding just a NOT_BUILT
 * marker with the method's name. None returns a value, stores an argument or calls another, so
 * catching, flying back and dragging do not chain together through this code.
 */
#include "combat/bullets/SchoolHookBullet.h"
#include "combat/girls/SchoolPlayerController.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::SchoolHookBullet)

auto Game::SchoolHookBullet::Init() -> void { NOT_BUILT("Init"); }

auto Game::SchoolHookBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SchoolHookBullet::_Destroy() -> void { NOT_BUILT("_Destroy"); }

auto Game::SchoolHookBullet::OnHitObstruct(const Engine::Ref<Engine::Collider>&) -> void { NOT_BUILT("OnHitObstruct"); }

auto Game::SchoolHookBullet::OnHitNPC(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("OnHitNPC"); }

auto Game::SchoolHookBullet::BaseMove() -> void { NOT_BUILT("BaseMove"); }

auto Game::SchoolHookBullet::Frame() -> void { NOT_BUILT("Frame"); }

// The controller is not kept, so DragCatch and FlyBack receive nothing from this call.
auto Game::SchoolHookBullet::DoCatchObj(const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("DoCatchObj"); }

auto Game::SchoolHookBullet::FlyBack() -> void { NOT_BUILT("FlyBack"); }

auto Game::SchoolHookBullet::DragCatch() -> void { NOT_BUILT("DragCatch"); }
