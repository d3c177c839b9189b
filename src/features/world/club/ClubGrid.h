#pragma once
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include <string>

namespace Game {
// The looks of a cell on the club's ball. It sits on the root of each cell's prefab.
class ClubGrid : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    std::string shaderPropertyName = "_qiangdu"; // the glow, on the second material
    float selectQiangdu = 1;
    ObjectPtr normalEffect;
    ObjectPtr blood; // the bar of the progress; else the child "blood"
    ObjectPtr mask;  // its fill
    Engine::Ref<Engine::SpriteRenderer> sprite;
    float zeroMaskX = 1.1f; // the width of a full bar
    Engine::Ref<Engine::MeshRenderer> render;
    ObjectPtr outlineMask; // else the child "mask"

    void Created() override;

    void SetMatProperty(float value);
    void SelectGrid(bool show, float f); // `f` is the share of the fade
    void SetNormalEffectScale(float x, float y, float z);
    void ShowOrHideBlood(bool show);
    void SetOutlineLayer(bool active);
    void SetMask(float fraction);

    DESCRIBE(ClubGrid, (Engine::Component), shaderPropertyName, selectQiangdu, normalEffect, blood, mask, sprite,
             zeroMaskX, render, outlineMask, SetMatProperty, SelectGrid, SetNormalEffectScale, ShowOrHideBlood,
             SetOutlineLayer, SetMask)

  private:
    Engine::ShaderValues glow;
};
} // namespace Game
