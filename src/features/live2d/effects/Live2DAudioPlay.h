#pragma once
#include "features/live2d/effects/Live2DEffectBase.h"

namespace Game {
// Plays the sounds of a motion, each once, and shows the words.
class Live2DAudioPlay : public Live2DEffectBase {
  public:
    static inline bool DontPlayL2dVoice = true; // of girls on cards

    void BeginPlay(const std::optional<Live2D::NextMotionCfg>& next) override;
    void NotifyPlayTime(float time) override;

  private:
    std::shared_ptr<Live2D::MotionCfg> cfg;
    std::size_t index = 0; // of the next sound

    DESCRIBE(Live2DAudioPlay, (Live2DEffectBase), DontPlayL2dVoice)
};
} // namespace Game
