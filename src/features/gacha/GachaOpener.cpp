/*
 * Turns sideways drags into `delta`, the progress of the door, and poses the room of GachaCamera
 * with it. A drag that reaches DragRange finishes the door; a release or a pull back before that
 * runs `delta` down to 0 and cancels the animation. Frame repeats the pose between drag events and
 * silences a door that stands still. GachaHint reads `delta` from both openers to fade its
 * pictures.
 */
#include "features/gacha/GachaOpener.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "features/gacha/GachaCamera.h"
#include "features/gacha/GachaCat.h"

namespace Game {
using namespace Engine;

template <class Reader>
void GachaHint::DescribeMembers(Reader& d) {
    MEMBERS(GachaHint, openLeft, openRight, hints, initFade, hintFade)
}

REGISTER(GachaOpener, GachaHint)

namespace {
constexpr float FallSeconds = 0.2f;
constexpr float StillSeconds = 0.1f; // after which the door is silent

// Once the door has opened, drags mean nothing.
bool IsDoorOpen() { return GachaCamera::ins && GachaCamera::ins->isCardAnimating; }
} // namespace

void GachaOpener::Enabled() { Forget(); }

void GachaOpener::Disabled() {
    playback.Kill();
    StopOpeningSound();
}

void GachaOpener::Forget() {
    delta = 0;
    cur_stop_time = 0;
    last_delta = 0;
}

void GachaOpener::StopOpeningSound() {
    // The id is set to 0, which stands for no sound, so a second call does nothing.
    if (openDoorAudioId != 0) Audio::StopSound(std::exchange(openDoorAudioId, 0));
}

void GachaOpener::OnBeginDrag(const std::shared_ptr<PointerData>&) {
    if (IsDoorOpen()) return;

    Forget();
    // A door still falling from the last drag would go on overwriting `delta`.
    playback.Kill();
    const auto cat = GachaCamera::ins ? GachaCamera::ins->gachaCat : nullptr;
    if (cat && cat->catCount > 1) cat->CatMove();
}

void GachaOpener::OnDrag(const std::shared_ptr<PointerData>& data) {
    if (!data || IsDoorOpen()) return;

    // RightToLeft is -1, so a move to the left counts as progress. With a needDrag of 500 and a
    // multiple of 1, 300 pixels add 0.6.
    const float pixels = data->movement.x * static_cast<float>(dragMultiple * static_cast<int>(direction));
    delta += pixels / static_cast<float>(needDrag);
    if (delta < 0) {
        delta = 0;
        FallBack();
        return;
    }
    if (!GachaCamera::ins) return;

    GachaCamera::ins->StartCardAnimtion(delta);
    if (delta >= DragRange) {
        // The id is dropped without stopping the sound, which may thus play on when hiding the
        // door disables this component.
        openDoorAudioId = 0;
        GachaCamera::ins->FinishDoorAnimation(delta);
        const auto cat = GachaCamera::ins->gachaCat;
        if (cat && cat->catCount == 1) cat->CatMove();
        if (disableOnFinish) disableOnFinish->SetActive(false);
    } else if (openDoorAudioId == 0) {
        openDoorAudioId = Audio::PlaySound("Play_S_UI_Gacha_Cc_Opening");
        closeDoorAudioId = 0;
    }
}

void GachaOpener::OnEndDrag(const std::shared_ptr<PointerData>&) {
    if (!IsDoorOpen()) FallBack();
}

void GachaOpener::FallBack() {
    const auto pose = [this](float value) {
        delta = value;
        if (GachaCamera::ins) GachaCamera::ins->StartCardAnimtion(delta);
    };
    const auto cancel = [] {
        if (GachaCamera::ins) GachaCamera::ins->CancelCardAnimation();
    };
    playback.Kill();
    playback = Tween::Run(delta, 0.0f, FallSeconds, pose).For(this).OnComplete(cancel);

    StopOpeningSound();
    // The id stays set until the next opening sound, so one fall plays this once even if FallBack
    // is called repeatedly.
    if (closeDoorAudioId == 0) closeDoorAudioId = Audio::PlaySound("Play_S_UI_Gacha_Cc_Close");
}

void GachaOpener::Frame() {
    if (delta <= 0 || delta >= DragRange) return;

    if (GachaCamera::ins) GachaCamera::ins->StartCardAnimtion(delta);
    if (delta != last_delta) {
        last_delta = delta;
        cur_stop_time = 0;
        return;
    }
    if (cur_stop_time > StillSeconds && openDoorAudioId != 0) {
        // This clears the id, so the next drag starts the sound again.
        StopOpeningSound();
        cur_stop_time = 0;
    }
    cur_stop_time += Time::Delta();
}

void GachaHint::Created() {
    fInitFade = static_cast<float>(initFade) / 255;
    needDrag = openLeft ? openLeft->needDrag : 0;
    Show(fInitFade);
}

void GachaHint::Frame() {
    const float left = openLeft ? openLeft->delta : 0;
    const float right = openRight ? openRight->delta : 0;
    const float drawn = std::max(left, right);
    // With a needDrag of 500 and the defaults, a tenth of the way is 50 pixels and takes 0.5 off
    // 0.89; the pictures are gone after about 89 pixels.
    const float alpha = fInitFade - drawn * static_cast<float>(needDrag) * hintFade;
    Show(drawn >= 1 ? 0 : std::max(alpha, 0.0f));
}

void GachaHint::Show(float alpha) const {
    for (const auto& hint : hints)
        if (hint) hint->SetColor(Color::White.WithAlpha(alpha));
}
} // namespace Game
