#include "game/online/ServerDebug.h"
#include "core/events/Timer.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/render/ReadyMade.h"
#include "engine/scene/Scene.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/online/FightConfig.h"

namespace Online {
using namespace Engine;
REGISTER(ServerDebug)

static void AddMarker(const Ref<SceneObject>& parent, ReadyMade kind, const char* name) {
    constexpr float MarkerMetres = 0.5f;
    if (parent->Child(name)) return;

    const auto marker = NewReadyMade(kind);
    Scene::DestroyNow(marker->Get<Collider>());
    marker->SetParent(parent);
    marker->SetLocalScale(Vec3::One * MarkerMetres);
    marker->SetLocalPosition({});
    marker->SetName(name);
}

void ServerDebug::NpcDebug(const SchoolBaseController& unit) {
    if (!Open) return;
    const bool isGirl = dynamic_cast<const SchoolPlayerController*>(&unit);
    AddMarker(unit.Object(), isGirl ? ReadyMade::Capsule : ReadyMade::Cube, "DebugCube");
}

void ServerDebug::BulletDebug(const Game::SchoolBulletBase& bullet) {
    if (Open) AddMarker(bullet.Object(), ReadyMade::Sphere, "DebugSphere");
}

void ServerDebug::StartGameEndTimer() {
    constexpr float MaxLoadingSeconds = 35;
    if (!FightConfig::IsServer() || !FightConfig::isFromEntry()) return;

    Game::Timer::Add(MaxLoadingSeconds, [] {
        // Who loads during the fight has returned to it, and has a limit of her own.
        if (!Game::GameMode::IsBegin()) Game::Fight::ForceLoadingEnd();
    });
}
} // namespace Online
