/*
 * Switches colliders and renderers of furniture models: a collider is on while both of its flags
 * are true, and the renderers are off in the Editor state and on in any other.
 */
#include "features/cafe/scene/NCafeItemEditorMode.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "features/cafe/frame/NCafeManager.h"

REGISTER(Game::NCafeItemObjectCollider, Game::NCafeItemEditorMode)

namespace Game {
void NCafeItemObjectCollider::Created() { _collider = Object()->Get<Engine::Collider>(); }

// Both setters end here, so their order does not matter.
void NCafeItemObjectCollider::Apply() const {
    if (_collider) _collider->SetEnabled(_show && _enable);
}

void NCafeItemObjectCollider::SetShow(bool value) {
    _show = value;
    Apply();
}

void NCafeItemObjectCollider::SetEabled(bool value) {
    _enable = value;
    Apply();
}

void NCafeItemEditorMode::Created() {
    // Gathered once: renderers added below later are not switched.
    renders = Object()->AllBelow<Engine::Renderer>();
    NCafeManager::OnStateChanged.Add(this, &NCafeItemEditorMode::OnChangeState);
}

void NCafeItemEditorMode::Destroyed() {
    // The event is static and outlasts the piece, so the listener has to go with it.
    NCafeManager::OnStateChanged.Remove(this, &NCafeItemEditorMode::OnChangeState);
}

void NCafeItemEditorMode::OnChangeState(NCafeState state) { ChangeSkinedMesh(state != NCafeState::Editor); }

void NCafeItemEditorMode::ChangeSkinedMesh(bool isShow) {
    for (const auto& renderer : renders)
        if (renderer) renderer->SetEnabled(isShow);
}
} // namespace Game
