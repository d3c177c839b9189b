#pragma once
#include "engine/scene/Component.h"
#include "features/live2d/config/Live2DRecords.h"
#include <optional>

namespace Game {
class Live2DInterface;

// Lets the player move a girl with one finger and zoom with two, within the limits of ui_pos.txt.
class Live2DTransform : public Engine::Component {
  public:
    void Frame() override;

    void OnMove(Engine::Vec2 delta);
    void OnScale(float distance); // between two fingers, in pixels
    void UpdateLimit();

  private:
    std::shared_ptr<Live2DInterface> Facade() const;

    std::optional<float> lastDistance;
    std::shared_ptr<Live2D::UIPos::Info>
        limitCfg;                                // scale: the largest zoom; y and x: the least and highest offset there
    std::shared_ptr<Live2D::UIPos::Info> curCfg; // y: the offset at the smallest zoom

    DESCRIBE(Live2DTransform, (Engine::Component), OnMove, OnScale, UpdateLimit)
};
} // namespace Game
