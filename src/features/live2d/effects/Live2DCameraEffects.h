#pragma once
#include "features/live2d/effects/Live2DEffectBase.h"

namespace Engine {
struct BlurEffect;
}

namespace Game {
// Blurs the picture of the UI camera during parts of a motion.
class Live2DCameraBlur : public Live2DRowEffect<Live2D::CameraBlur> {
  public:
    Live2DCameraBlur() : Live2DRowEffect(&Live2D::MotionCfg::lstBlurs) {}

    void Frame() override;

  private:
    void Begin(const Live2D::CameraBlur& row) override;
    void End(const Live2D::CameraBlur& row) override;

    Engine::Ref<Engine::BlurEffect> blurCom;
    float ChangeTime = 0; // seconds since the row began

    DESCRIBE(Live2DCameraBlur, (Live2DEffectBase))
};

// Smears it away from the girl.
class Live2DCameraFake : public Live2DRowEffect<Live2D::CameraFake> {
  public:
    Live2DCameraFake() : Live2DRowEffect(&Live2D::MotionCfg::lstFakes) {}

  private:
    void Begin(const Live2D::CameraFake& row) override;
    void End(const Live2D::CameraFake& row) override;

    DESCRIBE(Live2DCameraFake, (Live2DEffectBase))
};
} // namespace Game
