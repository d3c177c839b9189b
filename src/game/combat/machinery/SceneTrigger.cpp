/*
 * Keeps a lookup from scene objects to the material of their surface, and plays the matching
 * bullet sound. Markers add themselves when enabled and leave when disabled, so the static queries
 * need only an instance id. A hit leads from the collider's object id to a material, from there to
 * a table row, and then to the sound.
 */
#include "game/combat/machinery/SceneTrigger.h"
#include "core/Logger.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "game/audio/Audio.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Levels.h"
#include "game/config/records/Units.h"
#include "game/maps/Map.h"
#include <unordered_map>

using Engine::Ref;
using Game::Map;

REGISTER(SceneTrigger)

namespace {
std::unordered_map<int, SceneTrigger::emTrigger> dicTriggers; // by the instance id of the object
}

SceneTrigger::emTrigger SceneTrigger::GetTriggerType(int objectID) {
    const auto found = dicTriggers.find(objectID);
    return found == dicTriggers.end() ? emTrigger::None : found->second;
}

std::shared_ptr<SceneTriggerInfo> SceneTrigger::GetTriggerInfo(emTrigger e) {
    int row = static_cast<int>(e);
    // An unmarked object takes the map's row. Without a current map the row stays 0, and the
    // result is null.
    if (e == emTrigger::None && Map::current && Map::current->info) row = Map::current->info->bulleteffect;
    return row > 0 ? Game::GameConfig::GetSceneTriggerInfo(row) : nullptr;
}

std::shared_ptr<SceneTriggerInfo> SceneTrigger::GetTriggerInfo(int objectID) {
    return GetTriggerInfo(GetTriggerType(objectID));
}

void SceneTrigger::PlayBulletAudioAndEffect(const Ref<Engine::Collider>& col,
                                            const Ref<Engine::SceneObject>& objBullet) {
    const auto row = col ? GetTriggerInfo(col->Object().Id()) : nullptr;
    if (row) Game::Audio::PlayInWorld(row->bulletaudio, (objBullet ? objBullet : col->Object())->Position());
}

void SceneTrigger::Enabled() {
    // The first marker on an object wins. A later one stays unregistered, so that its Disabled
    // can't erase the first one's entry.
    isRegistered = dicTriggers.try_emplace(Object().Id(), eTrigger).second;
    if (!isRegistered) Game::Logger::Error("SceneTrigger ID conflict: {0}", Object()->Name());
}

void SceneTrigger::Disabled() {
    if (std::exchange(isRegistered, false)) dicTriggers.erase(Object().Id());
}
