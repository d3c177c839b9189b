/*
 * Registers two bullet visuals and the chain, whose bodies report their names through NOT_BUILT.
 * Nothing is painted, turned or scaled in them, and the queries return zero.
 */
#include "combat/bullets/BulletVisuals.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

// The first two classes are global, while the chain needs its namespace spelled out because no
// namespace is opened here.
REGISTER(SimpleBulletFeature)
REGISTER(SimpleBulletScale)
REGISTER(Game::SchoolChain)

auto SimpleBulletFeature::GetFadeOutTime(const Engine::Ref<Engine::SceneObject>&, bool) -> float {
    // The time is 0 for either value of the flag, so a caller that waits this long before removing
    // the object does not wait at all.
    NOT_BUILT("GetFadeOutTime");
    return {};
}

auto SimpleBulletFeature::StartFadeOut() -> void { NOT_BUILT("StartFadeOut"); }

auto SimpleBulletFeature::Show() -> void { NOT_BUILT("Show"); }

auto SimpleBulletFeature::Created() -> void { NOT_BUILT("Created"); }

auto SimpleBulletFeature::Frame() -> void { NOT_BUILT("Frame"); }

// The camera comes by reference, so a caller must have one; there is no way to pass none.
auto SimpleBulletFeature::BeforeDraw(Engine::Camera&) -> void { NOT_BUILT("BeforeDraw"); }

auto SimpleBulletFeature::Paint(Engine::Color) -> void { NOT_BUILT("Paint"); }

auto SimpleBulletFeature::Spin() -> void { NOT_BUILT("Spin"); }

auto SimpleBulletFeature::FaceAlongAxis(Engine::Vec3) -> void { NOT_BUILT("FaceAlongAxis"); }

auto SimpleBulletScale::StartFadeOut() -> void { NOT_BUILT("StartFadeOut"); }

auto SimpleBulletScale::Show() -> void { NOT_BUILT("Show"); }

auto SimpleBulletScale::Created() -> void { NOT_BUILT("Created"); }

auto SimpleBulletScale::LateFrame() -> void { NOT_BUILT("LateFrame"); }

// A length of 0 must not be used as a divisor, for instance when spreading links along the chain.
auto Game::SchoolChain::Length() const -> float {
    NOT_BUILT("Length");
    return {};
}

// With a count of 0, a loop over the chain's objects runs no times.
auto Game::SchoolChain::ObjCount() const -> int {
    NOT_BUILT("ObjCount");
    return {};
}

auto Game::SchoolChain::Frame() -> void { NOT_BUILT("Frame"); }
