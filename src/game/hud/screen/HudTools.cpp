/*
 * Holds the small rules that the fight's HUD shares: how values become colours and text, how pools
 * are replaced, and how points are carried between world, screen and canvas. Apart from the pools'
 * table of names, the functions keep no state of their own. Projection holds its cameras from
 * construction on, so one object can convert many points.
 */
#include "game/hud/screen/HudTools.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/assets/AssetCache.h"
#include "game/assets/Pool.h"
#include "game/config/settings/Localization.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/ui/dialogs/MessageBox.h"

namespace Game::Hud {
using namespace Engine;

constexpr float HighHpRate = 0.6f;
constexpr float CancelReach = 0.35f; // of the region's width, from its centre

Color HpColor(float rate, float fullRate) {
    if (rate >= fullRate) return HpBlue;
    if (rate >= HighHpRate) return HpGreen;
    return rate >= LowHpRate ? HpYellow : HpRed;
}

// For example, 3.9 gives "3", 0.46 gives "0.5" and 0.04 gives nothing.
std::string CountdownText(float seconds) {
    constexpr float LeastShown = 0.05f; // less would read "0.0"
    if (seconds < LeastShown) return "";
    return seconds >= 1 ? std::to_string(Cut(seconds)) : Text::Format("{0:f1}", seconds);
}

void SetPicture(const Ref<Image>& image, const std::string& path) {
    if (image) image->SetSprite(UIFightInterface::LoadSprite(path));
}

void ShowPlayerText(UiText& label, std::string_view text, int maxCharacters) {
    label.SetTakesMarks(false);
    label.SetText(Text::Cut(text, 0, maxCharacters));
}

Ref<Material> OptionalMaterial(const std::string& path) {
    return AssetCache::LoadObject<Material>(path, AssetCache::ObjectRef::Always, /*showError=*/false);
}

Ref<Material> GreyMaterial() { return OptionalMaterial("Assets/_Game/AssetBundle/Materials/Cartoon/UiImageGrey.mat"); }

void Attach(const ObjectPtr& child, const ObjectPtr& parent) {
    child->SetParent(parent, Keep::Local);
    child->SetLocalPosition({});
    child->SetLocalRotation(Rotation::Identity);
    child->SetLocalScale(Vec3::One);
}

// Only the name of an older pool is removed here; the pool itself lives on until its screen passes
// it to EndPool. That works by reference, not by name, so a late close can't end the new pool.
Ref<Pool> CreatePool(const std::string& name, const ObjectPtr& original) {
    Pool::pools.Remove(name);
    return Pool::Create(name, original);
}

void EndPool(const Ref<Pool>& pool) {
    if (pool) Scene::Destroy(pool->Object());
}

void Tell(std::string_view key) { MessageBox::FightMsg(Localization::Get(key)); }

// The main camera is looked up once, here. If it is replaced later, a new Projection is needed.
Projection::Projection(const Ref<UiRect>& anchor, const Ref<Camera>& camera)
    : rect(anchor), sceneCamera(camera ? camera : Camera::Main()),
      uiCamera(anchor ? Panels::CameraOf(anchor->Object()) : nullptr) {}

Vec2 Projection::OverWorld(Vec3 point) const {
    return sceneCamera ? AtScreen(sceneCamera->WorldToScreen(point)) : Vec2();
}

// On an overlay canvas, world positions are already screen positions, so the point passes
// unchanged.
Vec2 Projection::OverUi(Vec3 point) const { return AtScreen(uiCamera ? uiCamera->WorldToScreen(point) : point); }

Vec2 Projection::AtScreen(Vec3 point) const {
    Vec2 local;
    if (rect) rect->ScreenToLocal(point.XY(), uiCamera, local);
    return local;
}

Vec2 PointerIn(const UiRect& rect, const PointerData& pointer) {
    Vec2 local;
    rect.ScreenToLocal(pointer.position, pointer.camera, local);
    return local;
}

// Compares squares to save a root, so the limit must be a squared distance too.
bool IsDrag(Vec2 fromPress) { return fromPress.SquaredLength() >= FightJoystick::srqMinDragDistance; }

// In a ring 200 wide, (300, 400) becomes (60, 80), while (30, 40) stays. A zero offset is never
// longer than the radius, so it isn't normalized.
Vec2 WithinRing(const UiRect& ring, Vec2 offset) {
    const float radius = ring.Width() / 2;
    return offset.Length() > radius ? offset.Normalized() * radius : offset;
}

// The region counts as a circle, whatever its height: at a width of 200, points less than 70 from
// its centre are inside. `point` must be in the space of the region's anchored position.
bool IsInCancelRegion(const UiRect& region, Vec2 point) {
    return Distance(point, region.AnchoredPosition()) < region.Width() * CancelReach;
}

void PlaceRingAndKnob(UiRect& ring, UiRect& knob, Vec2 point) {
    ring.Object()->SetActive(true);
    // Later siblings are drawn over earlier ones, so the knob goes last to end up above the ring.
    for (UiRect* part : {&ring, &knob}) {
        part->SetAnchoredPosition(point);
        part->Object()->SetIndex(part->Object()->Parent()->ChildCount());
    }
}
} // namespace Game::Hud
