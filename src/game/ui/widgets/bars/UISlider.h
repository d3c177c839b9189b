#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

namespace Engine {
class UiRect;
}

namespace Game {
// A progress bar that slides a mask over its picture and the picture back the other way, so that the artwork stands
// still while a part of it shows.
class UISlider : public Engine::Component {
  public:
    DEFINE_NESTED_ENUM(emDirection, int, LetfToRight, RightToLeft, BottomToTop, TopToBottom)

    Engine::Ref<Engine::UiRect> rectMask;
    Engine::Ref<Engine::UiRect> rectImg; // a child of the mask
    emDirection Direction = emDirection::LetfToRight;
    float offset = 0; // trimmed from the mask's travel
    float _value = 0; // a direct write shows in the next frame

    // The share that shows, from 0 to 1. It isn't clamped.
    float Value() const { return _value; }

    void SetValue(float value);
    // Takes the present places and sizes as those of the full bar.
    void Reset();
    void UpdtePos();

    void Created() override;

    void Frame() override;

  private:
    bool isMeasured = false;
    float _lastValue = 0;
    Engine::Vec2 originalMaskPos;
    Engine::Vec2 originalImgPos;
    Engine::Vec2 maskSize; // scaled

    DESCRIBE_CLASS(UISlider, (Engine::Component)) {
        MEMBERS(UISlider, rectMask, rectImg, Direction, offset, _value, Reset, UpdtePos)
        d.Property("value", &UISlider::Value, &UISlider::SetValue);
    }
};
} // namespace Game
