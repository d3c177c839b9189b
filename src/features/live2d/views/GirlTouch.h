#pragma once
#include "engine/scene/Component.h"
#include <memory>

namespace Engine {
class Image;
class Slider;
class UiRect;
} // namespace Engine

namespace Game {
class Live2DInterface;

// Patting a girl's head, or rubbing her hand: a picture of a hand follows the finger, a gauge fills with the rubs, and
// the screen hears how it ended. It takes 38 rubs to fill the gauge.
class GirlTouchHead : public Engine::Component {
  public:
    using Girl = std::shared_ptr<Live2DInterface>;
    using Finish = Engine::Callback<void(Girl)>;
    using Cancel = Engine::Callback<void(float)>; // with the gauge's value
    using Update = Engine::Callback<void(int)>;   // with the rubs so far

    Engine::Ref<Engine::UiRect> Hand;
    Engine::Ref<Engine::Slider> ExpSlider;
    Engine::Ref<Engine::UiRect> headParentRt; // in which the hand moves; its parent without one

    // Takes the place of whoever listened to the girl before. Hand and gauge show from a number of rubs on.
    void RegisterEvent(const Girl& model, const Finish& finishCall, const Cancel& cancelCall, const Update& updateCall,
                       int paramHeadShowFloorVal);
    void RegisterHandEvent(const Girl& model, const Finish& finishCall, const Cancel& cancelCall,
                           const Update& updateCall, int paramHeadShowFloorVal);

    void SetShowHeadUIFloorValue(int value) { headUIShowFloorVal = value; }

    void Created() override;
    void Frame() override;
    void Disabled() override;

  private:
    struct Calls {
        Finish finish;
        Cancel cancel;
        Update update;
    };

    void Rubbed(const Calls& calls, int value, const Girl& girl);
    void PlaySound(int value);
    void StopSound();
    void Show(bool isShown) const;

    Calls head, hand;
    std::uint64_t nTouchHeadAudioSoundId = 0;
    std::uint32_t nTouchHeadAudioTimer = 0;
    bool bTouching = false;
    int currentTouchValue = -1;
    int headUIShowFloorVal = 0;

    DESCRIBE_CLASS(GirlTouchHead, (Engine::Component)) {
        MEMBERS(GirlTouchHead, Hand, ExpSlider, headParentRt, SetShowHeadUIFloorValue)
        d.Member("RegisterEvent", &GirlTouchHead::RegisterEvent, Engine::Defaults(nullptr, nullptr, nullptr, 0));
        d.Member("RegisterHandEvent", &GirlTouchHead::RegisterHandEvent,
                 Engine::Defaults(nullptr, nullptr, nullptr, 0));
    }
};

// Shows an object while a gauge lies within a range.
class GirlTouchHeadEffect : public Engine::Component {
  public:
    Engine::Ref<Engine::Slider> SliderController;
    Engine::Ref<Engine::SceneObject> EffectObject;
    float MinValue = 0;
    float MaxValue = 0;

    void Created() override;

    DESCRIBE(GirlTouchHeadEffect, (Engine::Component), SliderController, EffectObject, MinValue, MaxValue)
};

// The hand that invites the player to pat.
class GirlTouchHeadGuide : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> GuideHand;

    void Show(bool bShow);

    DESCRIBE(GirlTouchHeadGuide, (Engine::Component), GuideHand, Show)
};

// A piece of clothing that the player drags onto a girl.
class GirlDragCloth : public Engine::Component {
  public:
    Engine::Ref<Engine::Image> DragIcon; // follows the finger
    bool CanDrag = true;

    void SetData(const std::shared_ptr<Live2DInterface>& model, int nGirlId, int nClothId);

    void Created() override;
    void Frame() override;

  private:
    void OnDown();
    void OnUp();

    std::shared_ptr<Live2DInterface> _model;
    int _girlId = 0;
    int _clothId = 0;
    bool _isDown = false;

    DESCRIBE(GirlDragCloth, (Engine::Component), DragIcon, CanDrag, SetData)
};
} // namespace Game
