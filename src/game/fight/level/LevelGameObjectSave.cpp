/*
 * Takes animated objects out of play without deactivating them, and brings them back.
 * SetGameObjectActive decides whether an object qualifies, then calls Park or Restore, which share
 * one StateInfo per object: the first records what it changes, the second undoes it from that
 * record. The position is not recorded, so a restored object stays where it was parked until
 * something else moves it.
 */
#include "game/fight/level/LevelGameObjectSave.h"
#include "engine/animation/Animator.h"
#include "engine/machine/StateMachine.h"
#include "engine/physics/CharacterMover.h"
#include "game/combat/weapons/WeaponController.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/effects/events/AnimatorWwise.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/utils/Layers.h"

namespace Game {
using namespace Engine;

namespace {
// Records a layer for each object of the tree, since children may be on other layers than their
// parent.
void HideFromRays(SceneObject& object, std::vector<std::pair<Ref<SceneObject>, int>>& layers) {
    layers.emplace_back(&object, object.Layer());
    object.SetLayer(Layers::IgnoreRaycast);
    for (int i = 0; i < object.ChildCount(); ++i) HideFromRays(*object.Child(i), layers);
}

// Disables the component and lists it, if it exists and is enabled. Returns whether it did.
bool SwitchOff(const Ref<Component>& component, std::vector<Ref<Component>>& switchedOff) {
    if (!component || !component->IsEnabled()) return false;
    component->SetEnabled(false);
    switchedOff.push_back(component);
    return true;
}
} // namespace

bool LevelGameObjectSave::SetGameObjectActive(const Ref<SceneObject>& object, bool IsActive) {
    if (object->Get<WeaponController>()) return false;
    if (!object->Get<SchoolAICharacter>() && !object->Get<Animator>()) return false;

    StateInfo& state = ObjState[object.Id()];
    // An object that was never parked is left to the caller to switch on.
    if (IsActive && !state.isParked) return false;

    // Parking a parked object changes nothing but still returns true. A second Park would record
    // IgnoreRaycast as the layer to go back to.
    if (IsActive)
        Restore(state);
    else if (!state.isParked)
        Park(*object, state);
    return true;
}

void LevelGameObjectSave::Park(SceneObject& object, StateInfo& state) {
    state.isParked = true;
    const auto body = object.Get<SchoolAICharacter>();
    if (body) body->End();

    HideFromRays(object, state.preLayer);
    if (GameMode::instance && GameMode::instance->bronPlace)
        object.SetPosition(GameMode::instance->bronPlace->Position());

    const auto animator = object.Get<Animator>();
    if (animator && animator->IsEnabled()) animator->Rebind();
    SwitchOff(animator, state.switchedOff);
    // End is called only if the controller was still enabled, so one that was already off is not
    // ended here.
    if (const auto monster = object.Get<SchoolAIController>(); SwitchOff(monster, state.switchedOff)) monster->End();
    SwitchOff(object.Get<AnimatorEventHandler>(), state.switchedOff);
    SwitchOff(object.Get<AnimatorWwise>(), state.switchedOff);
    SwitchOff(body, state.switchedOff);
    SwitchOff(object.Get<CharacterMover>(), state.switchedOff);

    // Machines have a list of their own because Restore must restart them as well as enable them.
    for (const auto& machine : object.All<StateMachine>()) {
        if (!machine->IsEnabled()) continue;
        machine->SetEnabled(false);
        state.machines.push_back(machine);
    }
    object.StopEverything(); // the object stays active, so its routines and delayed calls would go on
}

// Touches only what Park listed, so whatever was disabled before parking stays disabled. Each
// reference is tested because its object may be gone by now.
void LevelGameObjectSave::Restore(StateInfo& state) {
    state.isParked = false;
    for (const auto& machine : state.machines) {
        if (!machine) continue;
        machine->SetEnabled(true);
        machine->Restart();
    }
    for (const auto& [object, layer] : state.preLayer)
        if (object) object->SetLayer(layer);
    for (const auto& component : state.switchedOff)
        if (component) component->SetEnabled(true);

    // Without this, the next Park would append to old entries, and a later Restore would apply
    // outdated layers and enable too much.
    state.machines.clear();
    state.preLayer.clear();
    state.switchedOff.clear();
}
} // namespace Game
