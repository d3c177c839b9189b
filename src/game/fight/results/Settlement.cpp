// What appears beside a girl on the result screen.
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/scene/Scene.h"
#include "game/assets/Assets.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/FeatureManage.h"
#include "game/config/records/Features.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/utils/Extension.h"

REGISTER(Game::FeatureManage)
SCRIPT_LIMITS(Game::FeatureManage).NilIfEmpty({"GetPlayerAudio"});

namespace Game {
// Runs when the prop's timer fires. Without a controller or a loaded prefab it leaves quietly; a
// missing bone is logged.
static void BringIn(const SettlementModel& prop, const PlayerFightingData& data) {
    const auto controller = data.controller;
    const auto prefab = controller ? Assets::Load<Engine::SceneObject>(prop.Model, Cache::Unload::Temp10) : nullptr;
    if (!prefab) return;

    // The root stands for the character's model itself; other names are looked up as bones.
    const bool atRoot = prop.Socket == "Root" || prop.Socket == "root";
    const auto socket = atRoot ? controller->character->Model() : FindBone(controller->Object(), prop.Socket);
    if (!socket) {
        Logger::Error("no bone {0} for {1}", prop.Socket, prop.Model);
        return;
    }

    const auto object = Engine::Scene::Copy(prefab);
    object->SetPosition(socket->Position());
    object->SetRotation(socket->Rotation());
    object->SetLocalScale(Engine::Vec3::One);
    // Without FollowMove the copy stays where the socket was at this moment.
    if (prop.FollowMove) object->SetParent(socket);
    // Both times count from the same start, so a prop spawned at 1.5 and destroyed at 4 lives 2.5
    // seconds. A DestroyTime of 0, or one not after the spawn, schedules no removal.
    if (prop.DestroyTime != 0 && prop.DestroyTime > prop.SpawnTime)
        Engine::Scene::Destroy(object, prop.DestroyTime - prop.SpawnTime);
}

// Starts one timer for each prop of this girl. The callback holds its own shared reference to the
// data, which therefore outlives the caller's.
void FeatureManage::Settlement(const std::shared_ptr<PlayerFightingData>& data) const {
    if (!data) return;
    for (const auto& prop : settlementModels)
        if (prop->GirlID == data->GirlID) Timer::Add(prop->SpawnTime, [prop, data] { BringIn(*prop, *data); });
}
} // namespace Game
