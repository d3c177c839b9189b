/*
 * Supplies linkable bodies for AimLines, where starting, stopping, the frame hooks and drawing all
 * come down to passing the method name to NOT_BUILT, with no state carried between calls.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/controls/AimLines.h"

auto Game::AimLines::BeginPlay(const Engine::Ref<Engine::SceneObject>&, float) -> void { NOT_BUILT("BeginPlay"); }

auto Game::AimLines::EndPlay() -> void { NOT_BUILT("EndPlay"); }

auto Game::AimLines::Created() -> void { NOT_BUILT("Created"); }

auto Game::AimLines::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::AimLines::LateFrame() -> void { NOT_BUILT("LateFrame"); }

auto Game::AimLines::SetPlaying(bool) -> void { NOT_BUILT("SetPlaying"); }

auto Game::AimLines::Draw(const Engine::Ref<Engine::LineRenderer>&, float, float) -> void { NOT_BUILT("Draw"); }
