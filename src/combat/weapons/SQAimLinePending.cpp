/*
 * Registers two aim line classes for reflection and defines methods that report their own name
 * through NOT_BUILT. The text is the bare method name, so BeginPlay and Frame give the same one
 * for both classes. Nothing here reads its arguments or changes an object.
 */
#include "combat/weapons/SQAimLine.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "engine/render/LineRenderer.h"
#include "engine/scene/SceneObject.h"

REGISTER(Game::SQAimLine)
REGISTER(Game::SQAimLineMulti)

auto Game::SQAimLine::BeginPlay(std::optional<Engine::Vec3>, float) -> void { NOT_BUILT("BeginPlay"); }

auto Game::SQAimLine::EndPlay() -> void { NOT_BUILT("EndPlay"); }

auto Game::SQAimLine::Created() -> void { NOT_BUILT("Created"); }

auto Game::SQAimLine::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::SQAimLine::ShareShown(float) const -> float {
    NOT_BUILT("ShareShown");
    return {};
}

auto Game::SQAimLine::DrawLine(Engine::LineRenderer&, Engine::Vec3, Engine::Vec3, float) const -> void {
    NOT_BUILT("DrawLine");
}

auto Game::SQAimLineMulti::BeginPlay(std::optional<Engine::Vec3>, float) -> void { NOT_BUILT("BeginPlay"); }

auto Game::SQAimLineMulti::Clear() -> void { NOT_BUILT("Clear"); }

auto Game::SQAimLineMulti::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::SQAimLineMulti::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::SQAimLineMulti::Info::SetPlaying(bool) -> void { NOT_BUILT("SetPlaying"); }

// Returns a reference, so there is no empty value to fall back on as in ShareShown. The throw ends
// the function without one, and a caller never gets an Info to use.
auto Game::SQAimLineMulti::IdleTracer() -> Game::SQAimLineMulti::Info& {
    NOT_BUILT("IdleTracer");
    throw std::logic_error("Game::SQAimLineMulti::IdleTracer is not built");
}

auto Game::SQAimLineMulti::Draw(const Game::SQAimLineMulti::Info&, float) const -> void { NOT_BUILT("Draw"); }
