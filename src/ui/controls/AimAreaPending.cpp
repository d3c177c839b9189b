/*
 * Supplies linkable bodies for the AimArea setters, frame hook and queries. A void method only
 * passes its name to NOT_BUILT; one with a result goes on to a value-initialised return. No body
 * reads or writes a member, so the order of calls makes no difference here.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/controls/AimArea.h"

auto Game::AimArea::Init() -> void { NOT_BUILT("Init"); }

auto Game::AimArea::Destroy() -> void { NOT_BUILT("Destroy"); }

auto Game::AimArea::SetPlayer(const Engine::Ref<Engine::SceneObject>&, unsigned int) -> void { NOT_BUILT("SetPlayer"); }

auto Game::AimArea::SetCurrentAimCfg(std::shared_ptr<SkillAimCfg>) -> void { NOT_BUILT("SetCurrentAimCfg"); }

auto Game::AimArea::SetValidAndDir(bool, Engine::Vec3, float) -> void { NOT_BUILT("SetValidAndDir"); }

auto Game::AimArea::SetValidAndAngle(bool, float, float) -> void { NOT_BUILT("SetValidAndAngle"); }

auto Game::AimArea::SetValidAndRate(bool, float) -> void { NOT_BUILT("SetValidAndRate"); }

auto Game::AimArea::SetCancel(bool) -> void { NOT_BUILT("SetCancel"); }

auto Game::AimArea::SetAutoAim(bool) -> void { NOT_BUILT("SetAutoAim"); }

auto Game::AimArea::LateUpdate() -> void { NOT_BUILT("LateUpdate"); }

auto Game::AimArea::CanCast(bool, int, bool) -> bool {
    NOT_BUILT("CanCast");
    return {};
}

// Both CanCast overloads hand NOT_BUILT the same text, so that text alone does not tell the
// three-argument call from this five-argument one. The empty braces make the result false.
auto Game::AimArea::CanCast(bool, int, const SkillAimCfg*, bool, bool) -> bool {
    NOT_BUILT("CanCast");
    return {};
}

// Empty braces for a float give 0.0f.
auto Game::AimArea::DrawRate() -> float {
    NOT_BUILT("DrawRate");
    return {};
}

auto Game::AimArea::DirShow() -> bool {
    NOT_BUILT("DirShow");
    return {};
}

auto Game::AimArea::AimDir() -> Engine::Vec3 {
    NOT_BUILT("AimDir");
    return {};
}

auto Game::AimArea::AimScreenDir() -> Engine::Vec2 {
    NOT_BUILT("AimScreenDir");
    return {};
}

auto Game::AimArea::GetScreenDirection(Engine::Vec3) -> Engine::Vec2 {
    NOT_BUILT("GetScreenDirection");
    return {};
}
