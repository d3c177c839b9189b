/*
 * Registers SceneTrigger and defines its lookups by number and by emTrigger along with its enable
 * hooks. GetTriggerType does not feed GetTriggerInfo here; each lookup ends on its own.
 */
#include "combat/machinery/SceneTrigger.h"
#include "config/records/Units.h"
#include "engine/NotBuilt.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"

REGISTER(SceneTrigger)

auto SceneTrigger::GetTriggerType(int) -> SceneTrigger::emTrigger {
    NOT_BUILT("GetTriggerType");
    // Value-initialises the emTrigger; for an enum that is the value zero, whether or not an
    // enumerator has it.
    return {};
}

// Overload resolution picks this version for an emTrigger argument and the one below for a plain
// int. Both pass the same text to NOT_BUILT, so the string does not tell them apart.
auto SceneTrigger::GetTriggerInfo(SceneTrigger::emTrigger) -> std::shared_ptr<SceneTriggerInfo> {
    NOT_BUILT("GetTriggerInfo");
    // Null, to be tested before use.
    return {};
}

auto SceneTrigger::GetTriggerInfo(int) -> std::shared_ptr<SceneTriggerInfo> {
    NOT_BUILT("GetTriggerInfo");
    return {};
}

auto SceneTrigger::PlayBulletAudioAndEffect(const Engine::Ref<Engine::Collider>&,
                                            const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("PlayBulletAudioAndEffect");
}

auto SceneTrigger::Enabled() -> void { NOT_BUILT("Enabled"); }

auto SceneTrigger::Disabled() -> void { NOT_BUILT("Disabled"); }
