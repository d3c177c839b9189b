/*
 * Holds placeholder bodies for drawing a circle as a mesh and for the manager that feeds it. Each
 * one passes its name to NOT_BUILT, so no geometry is made or changed.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/royale/CircleMesh.h"

REGISTER(Game::CircleMeshRender)

auto Game::CircleMeshRender::UpdateMesh(Engine::Vec3, float) -> void { NOT_BUILT("UpdateMesh"); }

auto Game::CircleMeshRender::Created() -> void { NOT_BUILT("Created"); }

auto Game::CircleMeshRender::PhysicsStep() -> void { NOT_BUILT("PhysicsStep"); }

auto Game::CircleMeshRender::Frame() -> void { NOT_BUILT("Frame"); }

// Const and without a result, so a caller learns nothing from the call itself.
auto Game::CircleMeshRender::CheckPlayerIsInDuQuan(Engine::Vec3) const -> void { NOT_BUILT("CheckPlayerIsInDuQuan"); }

// The parameters alternate between points and numbers; mixing up the two points, or the last two
// floats, still compiles.
auto Game::CircleMeshMgr::UpdateInfo(Engine::Vec3, float, Engine::Vec3, float, float) -> void {
    NOT_BUILT("UpdateInfo");
}

auto Game::CircleMeshMgr::Init() -> void { NOT_BUILT("Init"); }

auto Game::CircleMeshMgr::OnShrinkBegan() -> void { NOT_BUILT("OnShrinkBegan"); }
