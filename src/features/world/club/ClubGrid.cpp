/*
 * Sets the glow, the bar and the outline of one cell; Created looks up the parts and puts them
 * into their resting state, and a part that is still null is skipped.
 */
#include "features/world/club/ClubGrid.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Layers.h"

namespace Game {
using namespace Engine;

REGISTER(ClubGrid)

namespace {
void Switch(const Ref<SceneObject>& object, bool isOn) {
    if (object && object->IsSwitchedOn() != isOn) object->SetActive(isOn);
}
} // namespace

void ClubGrid::Created() {
    if (!outlineMask) outlineMask = Object()->Child("mask");
    if (outlineMask) outlineMask->SetLayer(Layers::DiyWall);
    if (!blood) blood = Object()->Child("blood");
    render = Object()->Get<MeshRenderer>();
    SetOutlineLayer(false);
    ShowOrHideBlood(false);
    SetMatProperty(0);
}

void ClubGrid::SetMatProperty(float value) {
    constexpr int GlowSlot = 1;
    if (!render || render->SharedMaterials().size() <= GlowSlot) return;
    glow.SetFloat(shaderPropertyName, value);
    render->SetOverrides(glow, GlowSlot);
}

// Hiding runs the same fade backwards: with selectQiangdu 1 and f 0.25, showing gives 0.25 and
// hiding 0.75.
void ClubGrid::SelectGrid(bool show, float f) { SetMatProperty(selectQiangdu * (show ? f : 1 - f)); }

void ClubGrid::SetNormalEffectScale(float x, float y, float z) {
    if (normalEffect) normalEffect->SetLocalScale({x, y, z});
}

void ClubGrid::ShowOrHideBlood(bool show) { Switch(blood, show); }

void ClubGrid::SetOutlineLayer(bool active) { Switch(outlineMask, active); }

void ClubGrid::SetMask(float fraction) {
    if (!mask || !sprite) return;
    const float share = Clamp01(fraction);
    const Vec3 position = mask->LocalPosition();
    sprite->SetSize({share * zeroMaskX, sprite->Size().y});
    // Shifts the fill by half the width it lost, so a centred sprite keeps its left edge: at 0.5
    // of 1.1 it is 0.55 wide at x -0.275, from -0.55 to 0.
    mask->SetLocalPosition({(share - 1) * zeroMaskX / 2, position.y, position.z});
}
} // namespace Game
