#pragma once
#include "features/live2d/config/Live2DMotionCfg.h"

namespace Game {
class Live2DModel;

// Lets a model play a part of a motion, and freezes her at its end.
class Live2DMotionStop {
  public:
    explicit Live2DMotionStop(Live2DModel& model) : _model(model) {}

    // Times are seconds; an end of 0 never comes. No motion lets go.
    void Set(std::shared_ptr<Live2D::MotionCfg> cfg, float start, float end);

    void Release() { Set(nullptr, 0, 0); }

    void Continue(); // switches her animators on
    void Stop();     // … and off

    bool IsFor(const std::shared_ptr<Live2D::MotionCfg>& cfg) const { return cfg && cfg == __cfg; }

    std::shared_ptr<Live2D::MotionCfg> __cfg;
    float __beginPlayTime = 0;
    float __endPlayTime = 0;
    bool isHolding = false; // it has frozen her, and not a script

  private:
    Live2DModel& _model; // its owner

    DESCRIBE_CLASS(Live2DMotionStop, ()) {
        MEMBERS(Live2DMotionStop, __cfg, __beginPlayTime, __endPlayTime, Set, Continue, Stop)
    }
};
} // namespace Game
