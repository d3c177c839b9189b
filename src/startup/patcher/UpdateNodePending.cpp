/*
 * Sends the steps of the update nodes to NOT_BUILT, each under its own name; DoEnter is the one
 * coroutine among them.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/patcher/UpdateNode.h"

auto Game::Update::UpdateNode::OnEnter() -> void { NOT_BUILT("OnEnter"); }

auto Game::Update::UpdateNode::UnloadAllAssetBundles() -> void { NOT_BUILT("UnloadAllAssetBundles"); }

auto Game::Update::UpdateNode::DestroyTempData() -> void { NOT_BUILT("DestroyTempData"); }

auto Game::Update::UpdateNode::DoEnter() -> Engine::Routine {
    NOT_BUILT("DoEnter");
    co_return;
}

// This shares its label with the OnEnter of UpdateNode.
auto Game::Update::UpdateEndNode::OnEnter() -> void { NOT_BUILT("OnEnter"); }
