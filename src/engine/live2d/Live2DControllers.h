#pragma once
#include "engine/live2d/Live2DBody.h"

namespace Engine {
// Turns the head towards a place.
class Live2DLookController final : public Live2DController {
  public:
    float reach = 1;         // how far from the centre the head is turned as far as it goes; in the model's own size
    float seconds = 0.15f;   // about how long it takes
    Ref<SceneObject> center; // of the face; the model's object when there is none

    // In the world, for a model shown at this scale. No target: the head returns to rest.
    void SetTarget(std::optional<Vec3> place, float scale = 1);

    void StartStep() { turned = {}; }

    void LateStep();

  private:
    std::optional<Vec3> target;
    float targetScale = 1;
    Vec3 turned; // -1 to 1 on each axis
    DESCRIBE(Live2DLookController, (Live2DController), reach, seconds, center, SetTarget)
};

// Lets hair, ribbons and the like swing after the parameters that pull them.
class Live2DPhysicsController final : public Live2DController {
  public:
    static inline Vec3 wind; // acts on all models

    void Initialize() { weights.clear(); }

    void LateStep();

    void Enabled() override { Initialize(); } // switching it off and on restarts it

  private:
    struct Weight {
        float place = 0, speed = 0; // 1 is the end of the parameter's range
    };

    float Pull(const Live2DModelData::Swing& swing) const;
    std::vector<Weight> weights;
    float rest = 0; // time not yet simulated
    DESCRIBE(Live2DPhysicsController, (Live2DController), wind, Initialize)
};

// Closes the eyes for a moment now and then.
class Live2DBlinkController final : public Live2DController {
  public:
    float interval = 4; // seconds, on average
    float opening = 1;  // how far the eyes are open at most
    void LateStep();

  private:
    float untilBlink = 2;
    int blinks = 0;
    DESCRIBE(Live2DBlinkController, (Live2DController), interval, opening)
};

// Opens the mouth.
class Live2DMouthController final : public Live2DController {
  public:
    float opening = 0;                // 0 to 1
    bool leavesItToAnimation = false; // set by the voice input
    void Step();

  private:
    DESCRIBE(Live2DMouthController, (Live2DController), opening, leavesItToAnimation)
};

// The automatic mouth input: moves the mouth while a voice plays, unless the model's motion does so.
class Live2DVoiceInput final : public Live2DController {
  public:
    std::uint32_t voice = 0; // playing id; 0 for none. At its end the input switches itself off.
    void LateStep();
    void Disabled() override;

  private:
    void Rest(bool leavesItToAnimation);
    float spoken = 0; // seconds
    DESCRIBE(Live2DVoiceInput, (Live2DController), voice)
};

DEFINE_ENUM(Live2DDirection, int, Left, Right, Centric) // from the origin

// On a parameter's object: lets it swing for ever. Several add up.
class Live2DHarmonicParameter final : public Component, public InstanceList<Live2DHarmonicParameter> {
  public:
    int channel = 0;
    Live2DDirection direction = Live2DDirection::Left;
    float origin = 0.5f, range = 0.5f; // shares of the parameter's range
    float duration = 3;                // seconds a period

  private:
    friend class Live2DHarmonicController;
    float Step(float timeScale);
    double passed = 0; // periods
    DESCRIBE(Live2DHarmonicParameter, (Component), channel, direction, origin, range, duration)
};

class Live2DHarmonicController final : public Live2DController {
  public:
    Live2DMix blend = Live2DMix::Override;
    std::vector<float> timeScales{1}; // by channel; others run at 1
    void LateStep();

  private:
    DESCRIBE(Live2DHarmonicController, (Live2DController), blend, timeScales)
};
} // namespace Engine
