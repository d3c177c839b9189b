/*
 * Shows a share of a picture by moving a mask and its child in opposite directions from the places
 * measured in Reset. SetValue moves them at once; Frame catches direct writes to _value by
 * comparing it with the last value applied.
 */
#include "game/ui/widgets/bars/UISlider.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiRect.h"

REGISTER(Game::UISlider)

using namespace Engine;

namespace Game {
void UISlider::Reset() {
    if (!rectMask || !rectImg) return;
    isMeasured = true;
    _value = _lastValue = 1;
    originalMaskPos = rectMask->AnchoredPosition();
    originalImgPos = rectImg->AnchoredPosition();
    // Anchored places are in the parent's units, so the size needs the mask's own scale.
    maskSize = rectMask->LaidOutSize() * rectMask->Object()->LocalScale().XY();
}

void UISlider::Created() {
    // A bar that was given a value while it was hidden has measured itself then.
    if (!isMeasured) Reset();
}

void UISlider::SetValue(float value) {
    // Reset sets the value to 1, so it has to run before the new value is stored.
    if (!isMeasured) Reset();
    _value = _lastValue = value;
    UpdtePos();
}

void UISlider::Frame() {
    if (_value != _lastValue) SetValue(_value);
}

void UISlider::UpdtePos() {
    constexpr Vec2 emptyingWays[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}}; // of the mask, by direction
    const auto direction = static_cast<std::size_t>(Direction);
    if (!rectMask || !rectImg || direction >= std::size(emptyingWays)) return;

    const Vec2 way = emptyingWays[direction] * (1 - _value);
    rectMask->SetAnchoredPosition(originalMaskPos + way * (maskSize - Vec2{offset, offset}));
    rectImg->SetAnchoredPosition(originalImgPos - way * maskSize);
}
} // namespace Game
