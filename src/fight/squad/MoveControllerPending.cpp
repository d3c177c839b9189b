/*
 * Gives MoveController bodies that move nothing: each names itself to NOT_BUILT, and the queries
 * then answer with 0, false or an empty-braced Vec3. No state passes between StartMove, the
 * per-frame methods and EndMove.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/squad/MoveController.h"

auto MoveController::StartMove(const std::shared_ptr<Game::MoveBaseInfo>&, const Engine::Ref<SchoolBaseController>&)
    -> void {
    NOT_BUILT("StartMove");
}

auto MoveController::EndMove() -> void { NOT_BUILT("EndMove"); }

// The result is 0 for every input, so a distance computed as speed times time is also 0.
auto MoveController::GetSpeend(float) const -> float {
    NOT_BUILT("GetSpeend");
    return {};
}

auto MoveController::IgnoreLayerCollision(bool) -> void { NOT_BUILT("IgnoreLayerCollision"); }

auto MoveController::EnabledTriggerEvent(Engine::Collider&, Engine::Vec3, Engine::Vec3) -> void {
    NOT_BUILT("EnabledTriggerEvent");
}

auto MoveController::Created() -> void { NOT_BUILT("Created"); }

auto MoveController::Frame() -> void { NOT_BUILT("Frame"); }

// Stays false even after EndMove, so it cannot serve as a signal that a move has finished.
auto MoveController::IsDead() const -> bool {
    NOT_BUILT("IsDead");
    return {};
}

auto MoveController::RunMove(float) -> void { NOT_BUILT("RunMove"); }

auto MoveController::Advance(float) -> Engine::Vec3 {
    NOT_BUILT("Advance");
    return {};
}
