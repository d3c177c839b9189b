/*
 * Small components react to calls from the engine and the game. CafeHouseSunShafesManager listens
 * to Lua events from Created to Destroyed and switches the lighting with them. NCafeWallItem puts
 * its object on the scene controller's lists of walls and takes it off again. FixedScale needs
 * Init before LateFrame can move it, and NCafeSpecialObj needs CustomInit before the AI controller
 * knows it.
 */
#include "features/cafe/scene/SceneParts.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/ImageEffect.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "game/config/records/Levels.h"
#include "game/effects/GameQualityManager.h"
#include "game/effects/screen/CameraRealtimeReflection.h"
#include "game/effects/shadows/SimpleShadowMap.h"
#include "game/maps/Map.h"

REGISTER(Game::CafeHouseSunShafesManager, Game::FixedScale, Game::NCafeWallItem, Game::NCafeSpecialObj,
         Game::NCafePlayItem)

namespace Game {
void CafeHouseSunShafesManager::Created() {
    GlobalEvent::AddLuaEvent(eEventName::OnEnterCafe, {this, &CafeHouseSunShafesManager::OnEnterCafe});
    GlobalEvent::AddLuaEvent(eEventName::OnCafeRoomChange, {this, &CafeHouseSunShafesManager::CafeRoomChange});
    // The listeners above are added first, so that rooms still switch the lighting when
    // post-processing is off.
    if (!GameQualityManager::_PostProcess()) return;
    if (sunShafesEffect) sunShafesEffect->SetActive(false);
    if (const auto shafts = Object()->Get<Engine::SunShaftsEffect>()) shafts->strength = 0.5f;
}

void CafeHouseSunShafesManager::Destroyed() {
    GlobalEvent::RemoveLuaEvent(eEventName::OnEnterCafe, {this, &CafeHouseSunShafesManager::OnEnterCafe});
    GlobalEvent::RemoveLuaEvent(eEventName::OnCafeRoomChange, {this, &CafeHouseSunShafesManager::CafeRoomChange});
}

void CafeHouseSunShafesManager::CafeRoomChange(const EventArguments& arguments) {
    // No argument leaves the lighting as it is.
    if (arguments.empty()) return;
    if (arguments.front().As<bool>())
        SetIndoorEnv();
    else
        SetOutdoorEnv();
}

void CafeHouseSunShafesManager::SetIndoorEnv() { SetEnv(/*isIndoors=*/true, {0.3f, 3.7f, -6.3f}); }

void CafeHouseSunShafesManager::SetOutdoorEnv() { SetEnv(/*isIndoors=*/false, {13.5f, 5.5f, -19.2f}); }

// Reflection and shadow map are opposites: indoors the first is on and the second off. A component
// that the object lacks is skipped, and the light still moves.
void CafeHouseSunShafesManager::SetEnv(bool isIndoors, Engine::Vec3 lightPosition) {
    if (const auto reflection = Object()->Get<CameraRealtimeReflection>()) reflection->SetEnabled(isIndoors);
    if (const auto shadows = Object()->Get<SimpleShadowMap>()) shadows->SetEnabled(!isIndoors);
    if (dirLight) dirLight->SetLocalPosition(lightPosition);
}

void FixedScale::Init(bool followsX, const ObjectPtr& followed, Engine::Vec3 relative, NCafeAreaType areatype) {
    constexpr float CafeWidth = 33; // cells: it is wider than the part that can be furnished
    isXDirction = followsX;
    follow = followed;
    relativePosition = relative;
    if (areatype == NCafeAreaType::Cafe || areatype == NCafeAreaType::Rest || areatype == NCafeAreaType::Dorm)
        floorSizeNow = NCafeManager::Settings->FloorSize(areatype);
    if (areatype == NCafeAreaType::Cafe) floorSizeNow.x = CafeWidth;
    // A line that follows x is thin in x and as long as the floor in z. In a rest room with a
    // floor of 20 by 12 and at the default thickness, the scale is {0.15, 1, 12}, or {20, 1, 0.15}
    // for the other axis. A later SetThickness shows at the next Init.
    Object()->SetLocalScale(isXDirction ? Engine::Vec3{_thickness, 1, floorSizeNow.y}
                                        : Engine::Vec3{floorSizeNow.x, 1, _thickness});
    // Height and the coordinate along the line stay as they are now, since LateFrame overwrites
    // just one of the three.
    cachePosition = Object()->Position();
}

void FixedScale::LateFrame() {
    if (!follow) return;
    if (isXDirction)
        cachePosition.x = relativePosition.x + follow->Position().x;
    else
        cachePosition.z = relativePosition.z + follow->Position().z;
    Object()->SetPosition(cachePosition);
}

namespace {
// The cafe may not have been started, and a scene may be looked at by itself.
bool IsInCafeMap() { return Map::type() == "NCafe" && NCafeManager::Scene; }
} // namespace

void NCafeWallItem::Created() {
    if (!IsInCafeMap()) return;
    // WallType joins the list unless it is there: 3 with {4} gives {4, 3} and two registrations,
    // while 3 with {3, 4} changes nothing.
    if (!std::ranges::count(WallTypelst, WallType)) WallTypelst.push_back(WallType);
    for (const std::uint32_t wall : WallTypelst) NCafeManager::Scene->RegisterWallItem(wall, Object());
    if (WallTypelst.size() > 1) NCafeManager::Scene->RegisterwallsTypes(Object(), WallTypelst);
}

// Also outside the cafe's map, which may have been left already.
void NCafeWallItem::Destroyed() {
    if (!NCafeManager::Scene) return;
    for (const std::uint32_t wall : WallTypelst) NCafeManager::Scene->UnRegisterWallItem(wall, Object());
    NCafeManager::Scene->UnRegisterwallsTypes(Object(), WallTypelst);
}

void NCafeSpecialObj::CustomInit(NCafeAreaType area) {
    // Guid and area come first, so that the AI controller gets an object that has both.
    Guid = NCafeManager::Data->AllocGUID();
    SetRealArea(area);
    NCafeManager::Ai->AddAiObjectNoCall(this);
}

void NCafePlayItem::Created() { mAnimator = Object()->Get<Engine::Animator>(); }

void NCafePlayItem::PlayAnimator() {
    if (!mAnimator) return;
    if (AnimName.empty())
        Engine::Log::Error(Object()->Name() + " 未配置需要播放的动画");
    else
        mAnimator->Play(AnimName);
}
} // namespace Game
