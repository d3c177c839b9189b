/*
 * Gives feedback while a girl is rubbed, and lets clothes be dragged onto her. Rub counts arrive
 * through the model's events and pass through Rubbed, which handles the sound, the screen's
 * callbacks and the gauge; a negative count ends the rub with finish or cancel. Frame meanwhile
 * keeps the hand picture under the pointer. A dragged cloth follows the pointer from press to
 * release, when the model decides whether the script hears of it.
 */
#include "features/live2d/views/GirlTouch.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "features/live2d/Live2DInterface.h"
#include "game/audio/Audio.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

using namespace Engine;

REGISTER(Game::GirlTouchHead, Game::GirlTouchHeadEffect, Game::GirlTouchHeadGuide, Game::GirlDragCloth)

namespace Game {
// 37 rubs give 0.987 and 38 give 1.013, so the 38th is the first to reach a full gauge.
constexpr float RubsToFill = 37.5f;
constexpr int RubSound = 6066;
constexpr float SoundSeconds = 0.2f; // after the last rub

void GirlTouchHead::Created() {
    if (!headParentRt && Hand) headParentRt = Hand->Object()->Parent()->GetOrAdd<UiRect>();
    if (ExpSlider) ExpSlider->SetValue(0);
    Show(false);
}

// Ends the rub silently: neither finish nor cancel is called.
void GirlTouchHead::Disabled() {
    bTouching = false;
    StopSound();
}

void GirlTouchHead::RegisterEvent(const Girl& model, const Finish& finishCall, const Cancel& cancelCall,
                                  const Update& updateCall, int paramHeadShowFloorVal) {
    if (!model) return;
    // Cleared first, so that registering again doesn't handle each rub twice.
    model->onTouchHead.Clear();
    model->onTouchHead.Add(this, [this](int value, const Girl& girl) { Rubbed(head, value, girl); });
    head = {finishCall, cancelCall, updateCall};
    headUIShowFloorVal = paramHeadShowFloorVal;
}

void GirlTouchHead::RegisterHandEvent(const Girl& model, const Finish& finishCall, const Cancel& cancelCall,
                                      const Update& updateCall, int paramHeadShowFloorVal) {
    if (!model) return;
    model->onTouchHand.Clear();
    model->onTouchHand.Add(this, [this](int value, const Girl& girl) { Rubbed(hand, value, girl); });
    hand = {finishCall, cancelCall, updateCall};
    // Head and hand share this threshold, so the latest registration sets it for both.
    headUIShowFloorVal = paramHeadShowFloorVal;
}

void GirlTouchHead::Show(bool isShown) const {
    Panels::Show(Hand, isShown);
    Panels::Show(ExpSlider, isShown);
}

void GirlTouchHead::StopSound() {
    // The id is zeroed as it is used, so a late timer or a second call does nothing.
    if (nTouchHeadAudioSoundId != 0) Audio::StopSound(std::exchange(nTouchHeadAudioSoundId, 0));
}

// The sound goes on as long as rubs keep coming.
void GirlTouchHead::PlaySound(int value) {
    // With no count left in the script, no sound is started or prolonged; one that is still
    // playing ends by its timer.
    if (Lua::Call<int>("GirlCommon.TouchHeadCount") <= 0) return;
    if (value <= 0)
        StopSound();
    else if (!Audio::IsPlaying(nTouchHeadAudioSoundId))
        nTouchHeadAudioSoundId = Audio::PlaySound(RubSound);
    // Each call replaces the pending stop with one 0.2 seconds from now. Without the deletion, the
    // timer of an earlier rub would cut the sound short.
    Timer::Delete(nTouchHeadAudioTimer);
    nTouchHeadAudioTimer = Timer::Add(SoundSeconds, {this, &GirlTouchHead::StopSound});
}

// A positive value is the number of rubs so far, and a negative one ends the rub. Zero stops the
// sound and is passed to update, but leaves the gauge and bTouching as they are.
void GirlTouchHead::Rubbed(const Calls& calls, int value, const Girl& girl) {
    const Calls called = calls; // a callback may register anew
    currentTouchValue = value;
    PlaySound(value);
    called.update(value);
    if (value > 0) {
        bTouching = true;
        if (!ExpSlider) return;
        if (value >= headUIShowFloorVal) Panels::Show(ExpSlider, true);
        ExpSlider->SetValue(static_cast<float>(value) / RubsToFill);
    } else if (value < 0) {
        bTouching = false;
        // Read before the reset, which would otherwise turn every ending into a cancel. A rub that
        // ends after 30 counts calls cancel with 0.8; without a gauge the value is 0, so it is a
        // cancel as well.
        const float filled = ExpSlider ? ExpSlider->Value() : 0;
        if (ExpSlider) ExpSlider->SetValue(0);
        Show(false);
        if (filled >= 1)
            called.finish(girl);
        else
            called.cancel(filled);
    }
}

void GirlTouchHead::Frame() {
    if (!bTouching || !headParentRt || !Hand) return;
    // Placed before it is shown, so the hand doesn't first appear where the last rub left it.
    Hand->SetAnchoredPosition(Panels::LocalPoint(headParentRt->Object(), Input::Pointer()));
    if (currentTouchValue >= headUIShowFloorVal) Panels::Show(Hand, true);
}

void GirlTouchHeadEffect::Created() {
    if (!SliderController || !EffectObject) return;
    SliderController->onValueChanged.Clear();
    // Runs only when the slider reports a change, and reads the bounds at that moment. Both bounds
    // belong to the range.
    SliderController->onValueChanged.Add(
        this, [this](float value) { EffectObject->SetActive(MinValue <= value && value <= MaxValue); });
}

void GirlTouchHeadGuide::Show(bool bShow) { Panels::Show(GuideHand, bShow); }

void GirlDragCloth::Created() {
    const auto listener = EventTriggerListener::Get(Object());
    listener->onPointerDown.Add(this, [this](const auto&) { OnDown(); });
    listener->onPointerUp.Add(this, [this](const auto&) { OnUp(); });
    Panels::Show(DragIcon, false);
}

// The shared pointer keeps the model alive until other data replaces it or this component goes.
void GirlDragCloth::SetData(const std::shared_ptr<Live2DInterface>& model, int nGirlId, int nClothId) {
    _model = model;
    _girlId = nGirlId;
    _clothId = nClothId;
}

void GirlDragCloth::OnDown() {
    if (!CanDrag || !DragIcon) return;
    // The icon takes over this item's picture on the press, but stays hidden until Frame has put
    // it under the pointer.
    DragIcon->SetSprite(Panels::Part<Image>(Object(), "Icon")->Sprite());
    _isDown = true;
}

void GirlDragCloth::Frame() {
    if (!_isDown || !CanDrag || !DragIcon) return;
    const Vec2 place = Panels::LocalPoint(DragIcon->Object()->Parent(), Input::Pointer());
    DragIcon->Rect().SetAnchoredPosition(place);
    Panels::Show(DragIcon, true);
}

void GirlDragCloth::OnUp() {
    if (!CanDrag) return;
    _isDown = false;
    Panels::Show(DragIcon, false);
    // The model is asked at the moment of release; anywhere else the icon just disappears and the
    // script isn't called.
    if (_model && _model->IsTouchGift()) Lua::Call("GirlLogic.DragCloth", _girlId, _clothId);
}
} // namespace Game
