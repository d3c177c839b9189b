#pragma once
#include "features/live2d/effects/Live2DEffectBase.h"

namespace Game {
// Shows the particle effects of a motion, each during its part. One without an end stays until a later motion closes it
// or the girl is hidden.
class Live2DEffect : public Live2DEffectBase {
  public:
    void BeginPlay(const std::optional<Live2D::NextMotionCfg>& next) override;
    void NotifyPlayTime(float time) override;
    void EndPlay() override;
    void Disabled() override;

  private:
    struct Info {
        std::shared_ptr<Live2D::Effets> effect;
        bool enabled = false;
    };

    std::shared_ptr<Live2D::MotionCfg> cfg;
    std::vector<Info> lst;

    DESCRIBE(Live2DEffect, (Live2DEffectBase))
};
} // namespace Game
