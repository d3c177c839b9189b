/*
 * Lets the player drag a portrait onto the ground to call in the next debug assist girl. Pressing
 * it sets up the aim area around the leader, dragging and each frame in between work out the spot
 * under the pointer, and lifting it hands the last spot to AssistData. `screenPos` carries the
 * pointer's place from the events to the frames, and `lastWorldPos` stays empty until a ray has
 * met the road.
 */
#include "game/fight/level/UIDebugAssist.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiRect.h"
#include "game/assets/Assets.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Skills.h"
#include "game/fight/level/AssistData.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/hud/controls/AimArea.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/input/EventTriggerListener.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
REGISTER(UIDebugAssist)

namespace {
constexpr float MaxAimDistance = 8;    // metres from the leader
constexpr float MaxRayDistance = 2000; // metres from the camera

std::shared_ptr<SkillAimCfg> ThrowAim() {
    const auto aim = std::make_shared<SkillAimCfg>();
    aim->AimType = ESkillAimType::Throw;
    aim->AimArgs = {MaxAimDistance, 1};
    return aim;
}

// Returns the point of the road under a screen point, at least a little above `minHeight`.
std::optional<Vec3> ScreenToWorldPosition(Vec2 screenPos, float minHeight) {
    const auto camera = Utils::GetMainCamera();
    if (!camera) return std::nullopt;

    const auto ray = camera->ScreenToRay(screenPos);
    const Hit hit = Physics::Ray(ray.origin, ray.direction, MaxRayDistance, LayerMasks::Road);
    if (!hit) return std::nullopt;
    // With the leader at height 2 and the road at 1.5, the point is raised to 2.1; higher road
    // keeps its own height.
    return Vec3{hit.point.x, std::max(hit.point.y, minHeight + 0.1f), hit.point.z};
}
} // namespace

void UIDebugAssist::Created() {
    // UpdateGirlIcon below draws on this part, so it has to be found first.
    rectDrag = Panels::Part<UiRect>(Object(), "Bg/Icon");

    const auto listener = EventTriggerListener::Get(Object());
    listener->onPointerDown.Add(this, &UIDebugAssist::OnBeginDrag);
    listener->onPointerUp.Add(this, &UIDebugAssist::OnEndDrag);
    listener->onDrag.Add(this, &UIDebugAssist::OnDrag);
    UpdateGirlIcon();
}

void UIDebugAssist::Frame() {
    // The leader or the camera can move while the pointer rests, and then no drag event would
    // update the spot.
    if (isDraging) UpdateAimArea();
}

void UIDebugAssist::UpdateGirlIcon() {
    if (const auto next = AssistData::GetNextDebugFightingData())
        rectDrag->Object()->Get<Image>()->SetSprite(
            Assets::LoadSprite(Text::Format("Npc/icon_girl_{0:00}.png", next->GirlID)));
    else
        Object()->SetActive(false);
}

void UIDebugAssist::OnBeginDrag(Pointer data) {
    const auto leader = Fight::GetLocalLeader();
    if (!leader) return;

    screenPos = data->position;
    // Forgets the spot of an earlier drag, so that a press which never meets the road calls
    // nobody.
    lastWorldPos.reset();
    isDraging = true;
    AimArea::SetPlayer(leader->Object(), leader->Index());
    AimArea::SetCurrentAimCfg(ThrowAim());
    AimArea::SetAutoAim(true);
}

void UIDebugAssist::OnDrag(Pointer data) {
    screenPos = data->position;
    const auto parent = rectDrag->Object()->Parent()->Get<UiRect>();
    // The anchored position is relative to the parent, so the screen point is converted into the
    // parent's space first.
    if (Vec2 local; Utils::ScreenPointToLocalPointInRectangle(parent, screenPos, CanvasCamera::Camera(), local))
        rectDrag->SetAnchoredPosition(local);
    UpdateAimArea();
}

void UIDebugAssist::OnEndDrag(Pointer) {
    rectDrag->SetAnchoredPosition({});
    AimArea::SetCurrentAimCfg(nullptr);
    AimArea::SetAutoAim(false);
    isDraging = false;

    // Takes the spot and empties it in one step, so that one drop calls one girl at most. The icon
    // is updated afterwards, when the next girl may have changed.
    if (const auto place = std::exchange(lastWorldPos, std::nullopt)) AssistData::CallDebugAssist(*place);
    UpdateGirlIcon();
}

void UIDebugAssist::UpdateAimArea() {
    const auto leader = Fight::GetLocalLeader();
    if (!leader) return;
    const Vec3 origin = leader->Object()->Position();
    const auto point = ScreenToWorldPosition(screenPos, origin.y);
    // Where the ray misses the road, the last good spot stays in force.
    if (!point) return;

    const Vec3 direction{point->x - origin.x, 0, point->z - origin.z};
    // The share of the full reach: 4 metres give 0.5 and a spot 4 metres away, while 9 metres are
    // capped at 1 and so at 8 metres.
    const float rate = std::min(1.0f, direction.Length() / MaxAimDistance);
    const Vec3 aimed = origin + direction.Normalized() * MaxAimDistance * rate;
    lastWorldPos = Vec3{aimed.x, point->y, aimed.z};
    AimArea::SetValidAndDir(/*valid=*/true, direction, rate);
}
} // namespace Game
