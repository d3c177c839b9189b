#pragma once
#include "features/live2d/effects/Live2DEffectBase.h"

namespace Game {
// Keeps the automatic mouth still while a motion moves the mouth, and lets a card's background roll with the motions
// that are made for that.
class Live2DMouth : public Live2DEffectBase {
  public:
    void BeginPlay(const std::optional<Live2D::NextMotionCfg>& next) override;
    void NotifyPlayTime(float time) override;
    void EndPlay() override;

  private:
    std::shared_ptr<Live2D::MotionCfg> cfg;

    DESCRIBE(Live2DMouth, (Live2DEffectBase))
};

// Switches the physics off during a part of a motion.
class Live2DIgnorePhysic : public Live2DEffectBase {
  public:
    void BeginPlay(const std::optional<Live2D::NextMotionCfg>& next) override;
    void NotifyPlayTime(float time) override;
    void EndPlay() override;

    void Reload() override { cfg = nullptr; }

  private:
    std::shared_ptr<Live2D::MotionCfg> cfg;

    DESCRIBE(Live2DIgnorePhysic, (Live2DEffectBase))
};

// Lets the parameters of harmonic.txt swing for ever, from the model's first showing on.
class Live2DHarmonic : public Engine::Component {
  public:
    void Started() override;

    DESCRIBE(Live2DHarmonic, (Engine::Component))
};
} // namespace Game
