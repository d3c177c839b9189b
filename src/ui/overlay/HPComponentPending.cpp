/*
 * Defines the health bar methods and one of PlayerCenter, each ending in NOT_BUILT.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/overlay/HPComponent.h"

auto Game::HPComponent::SetColor(int, int) -> void { NOT_BUILT("SetColor"); }

auto Game::HPComponent::UpdateRot(float) -> void { NOT_BUILT("UpdateRot"); }

auto Game::HPComponent::UpdateHp(float) -> void { NOT_BUILT("UpdateHp"); }

auto Game::HPComponent::DoShake(float) -> void { NOT_BUILT("DoShake"); }

auto Game::HPComponent::Started() -> void { NOT_BUILT("Started"); }

// The colour is value-initialised and does not follow the last SetColor or UpdateHp.
auto Game::HPComponent::Pulsed() -> Engine::Color {
    NOT_BUILT("Pulsed");
    return {};
}

auto Game::PlayerCenter::InitLevelGuider() -> void { NOT_BUILT("InitLevelGuider"); }

// PlayerCenter is registered here, HPComponent is not.
REGISTER(Game::PlayerCenter)
