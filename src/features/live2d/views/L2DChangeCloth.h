#pragma once
#include "engine/routine/Event.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace Engine {
struct BloomEffect;
}

namespace Game {
// The flash in which a girl changes her clothes: a value rises in the first step and falls in the second. The scripts
// change her in between.
class L2DChangeCloth : public Engine::Component {
  public:
    using Action = Engine::Callback<void()>;
    using ValueChangedEvent = Engine::Event<void(float)>;

    float DurationBefore = 1; // seconds up
    float DurationAfter = 1;  // … and down
    float EndValue = 0.8f;
    bool IsBloomEffect = true; // the UI camera's bloom flashes, too
    float BloomIntensity = 0.25f;
    float BloomTimeBefore = 0.5f;
    float BloomTimeAfter = 0.5f;
    ValueChangedEvent valueChanged;

    void StartStep1(const Action& onComplete);
    void StartStep2(const Action& onComplete);
    void KillAllTween();

    void Destroyed() override;

  private:
    void RestoreBloom();

    Engine::Tween tween1, tween2;
    Engine::Ref<Engine::BloomEffect> bloomEffect; // from its flash on until it is restored
    float oldIntensity = 0;

    DESCRIBE_CLASS(L2DChangeCloth, (Engine::Component)) {
        MEMBERS(L2DChangeCloth, DurationBefore, DurationAfter, EndValue, IsBloomEffect, BloomIntensity, BloomTimeBefore,
                BloomTimeAfter, valueChanged, KillAllTween)
        d.Member("StartStep1", &L2DChangeCloth::StartStep1, Engine::Defaults(nullptr));
        d.Member("StartStep2", &L2DChangeCloth::StartStep2, Engine::Defaults(nullptr));
    }
};
} // namespace Game
