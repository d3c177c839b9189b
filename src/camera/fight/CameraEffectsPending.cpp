/*
 * Entry points of the shake, darkening and kill effects, each of which passes its name to
 * NOT_BUILT. Parameters are unnamed and unread, and no state is carried from one call to the next.
 */
#include "camera/fight/CameraEffects.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto Game::ShakeCamera::Shake() -> void { NOT_BUILT("Shake"); }

auto Game::ShakeItem::CameraShake(std::basic_string_view<char>) -> void { NOT_BUILT("CameraShake"); }

auto Game::CameraDarkenRender::LoadMaterial() -> void { NOT_BUILT("LoadMaterial"); }

auto Game::CameraDarkenRender::SetDarkenFactor(float) -> void { NOT_BUILT("SetDarkenFactor"); }

// The result is 0 whatever was given to SetDarkenFactor before, because the setter keeps nothing:
// after SetDarkenFactor(0.5) this still returns 0.
auto Game::CameraDarkenRender::GetDarkenFactor() const -> float {
    NOT_BUILT("GetDarkenFactor");
    return {};
}

// Neither texture is read or written here, so a caller can't count on the second holding a copy of
// the first.
auto Game::CameraDarkenRender::Apply(const Engine::Ref<Engine::RenderTexture>&,
                                     const Engine::Ref<Engine::RenderTexture>&) -> void {
    NOT_BUILT("Apply");
}

auto Game::CameraDarkenRender::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::KillMonsterAnimation::Play(float, float) -> void { NOT_BUILT("Play"); }

auto Game::KillMonsterAnimation::SetMaxPlayTimeAndStrengh(float, float) -> void {
    NOT_BUILT("SetMaxPlayTimeAndStrengh");
}

auto Game::KillMonsterAnimation::beginPlay() -> void { NOT_BUILT("beginPlay"); }

auto Game::KillMonsterAnimation::Frame() -> void { NOT_BUILT("Frame"); }
