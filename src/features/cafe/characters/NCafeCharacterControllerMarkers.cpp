// The birthday present, and what guides the player to an entrusted task.
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "features/cafe/ai/NCafeProp.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/scene/SceneParts.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/view/NCafeHUDController.h"
#include "game/assets/Assets.h"

using namespace Engine;

namespace Game {
using Manager = NCafeManager;

// Does nothing in another player's cafe. The present has no map of its own and is filed in `chars`
// alone, which is enough for GetChar, visibility and DestoryChar.
void NCafeCharacterController::LoadBirthdayPresent(int id) {
    if (!Manager::Data->IsInSelfCafe()) return;
    const NCafeProp prop = NCafeProp::Load("GirlBirth");
    if (!prop.prefab) return;
    const Node object = Engine::Scene::Copy(prop.prefab, {.parent = Manager::Pool->Root()});
    prop.PutBelow(object, Manager::Pool->Root());
    object->SetName("BirthdayPresent");
    const auto present = object->GetOrAdd<NCafeSpecialObj>();
    present->CustomInit(NCafeAreaType::Cafe);
    chars[present->Guid] = present;

    auto icon = Lua::Call<std::string>("GirlCommon.GetGirlBirthSpIcon", id);
    // Without an icon from the script, the id itself names it, padded to two digits: 7 becomes
    // "07", 12 stays "12".
    if (icon.empty()) icon = Text::PadLeft(std::to_string(id), 2, '0');
    Manager::Hud->Attach<NCafeHUDGirlEvent>(present->Guid, "GirlBirthday", {icon});
}

void NCafeCharacterController::ShowTaskGuider(const Node& target) {
    if (!target) return;
    // The arrow is made once and reused. As a child of the girl it moves with her; without a girl
    // or prefab the event isn't sent either.
    if (!guider) {
        const Girl girl = GetGirl(Manager::Data->RoleId(), -1);
        const auto prefab =
            girl ? Assets::Load<SceneObject>("Player/Guider.prefab", Cache::Unload::Temp10) : Ref<SceneObject>();
        if (!prefab) return;
        guider = Engine::Scene::Copy(prefab, {.parent = girl->Object()});
    }
    GlobalEvent::DispatchLuaEvent(eEventName::OnShowFbGuideIcon, {target});
}

// The marker is switched off but kept, so LoadTaskTarget can use it again. The event goes out even
// if there was no marker.
void NCafeCharacterController::HideTaskItem() {
    if (taskTarget) taskTarget->SetActive(false);
    GlobalEvent::DispatchLuaEvent(eEventName::OnHideFbGuideIcon);
}

NCafeCharacterController::Node NCafeCharacterController::LoadTaskTarget(int missionId) {
    constexpr int CleaningMission = 1;
    if (!Manager::Settings->GetVisitMission(missionId)) {
        Logger::Error("[NCafeCharacterController.LoadTaskTarget] No mission, id={0}", missionId);
        return {};
    }
    // Made on first use only; later calls just move it.
    if (!taskTarget) {
        const auto prefab =
            Assets::Load<SceneObject>("Particle/Environment/E_scene_zhiying.prefab", Cache::Unload::Temp10);
        if (!prefab) return {};
        taskTarget = Engine::Scene::Copy(prefab, {.parent = Manager::Pool->Root()});
        taskTarget->SetName("EntrustTask");
        const auto collider = taskTarget->Add<CapsuleCollider>(); // which a steered girl touches
        // With its centre at 0.7 and a height of 1.4, the capsule reaches from the marker's foot
        // at 0 up to 1.4.
        collider->SetCenter({0, 0.7f, 0});
        collider->SetRadius(0.2f);
        collider->SetHeight(1.4f);
    }

    const Girl girl = GetGirl(Manager::Data->RoleId(), -1);
    if (!girl) {
        Logger::Error("[NCafeCharacterController.LoadTaskTarget] Can't find my girl");
        // Without a girl there is nobody to ask for a point, so the marker is returned where it
        // stands.
        return taskTarget;
    }
    // Mission 1 puts the marker at a wall to be cleaned, any other at a point where the girl can
    // walk.
    taskTarget->SetPosition(missionId == CleaningMission ? girl->RandomCleanWallPoint() : girl->RandomWalkPoint());
    return taskTarget;
}
} // namespace Game
