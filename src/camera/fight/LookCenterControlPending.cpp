/*
 * Holds the look centre's placement and the camera states' updates, each reporting its name
 * through NOT_BUILT without moving an object.
 */
#include "camera/fight/LookCenterControl.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

// Four of the ten parameters are object references of one type and the last four are floats, so
// the compiler won't notice two swapped arguments. The optional position lets a caller pass none,
// which differs from passing the origin.
auto Game::LookCenterControl::UpdatePos(const Engine::Ref<Engine::SceneObject>&,
                                        const Engine::Ref<Engine::SceneObject>&, std::optional<Engine::Vec3>,
                                        const Engine::Ref<Engine::SceneObject>&, int,
                                        const Engine::Ref<Engine::SceneObject>&, float, float, float, float) -> void {
    NOT_BUILT("UpdatePos");
}

auto Game::LookCenterControl::interpolation(const Engine::Ref<Engine::SceneObject>&, Engine::Vec3, Engine::Vec3)
    -> void {
    NOT_BUILT("interpolation");
}

auto Game::FightCameraState::OnFixedUpdate() -> void { NOT_BUILT("OnFixedUpdate"); }

// Returns an empty reference, so a state that uses the camera has to test it first.
auto Game::FightCameraState::cameraIns() const -> Engine::Ref<Game::FightingCamera> {
    NOT_BUILT("cameraIns");
    return {};
}

auto Game::Sp3cCameraState::OnUpdate() -> void { NOT_BUILT("OnUpdate"); }

auto Game::Sp9cCameraState::OnUpdate() -> void { NOT_BUILT("OnUpdate"); }
