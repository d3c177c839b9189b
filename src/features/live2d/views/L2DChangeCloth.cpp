/*
 * Runs a value up and later down again, sending it to valueChanged, and flashes the bloom
 * alongside. StartStep1 borrows the bloom effect and StartStep2 fades it and gives it back. The
 * two tweens change roles between the steps, so each step stops both before it starts its own.
 */
#include "features/live2d/views/L2DChangeCloth.h"
#include "engine/reflect/Register.h"
#include "engine/render/ImageEffect.h"
#include "game/ui/CanvasCamera.h"

using namespace Engine;

REGISTER(Game::L2DChangeCloth)

namespace Game {
void L2DChangeCloth::StartStep1(const Action& onComplete) {
    KillAllTween();
    if (IsBloomEffect && !bloomEffect && CanvasCamera::Bloom) {
        // Taken only when none is held. If a flash restarts before the bloom is restored, the
        // remembered intensity therefore stays the original one and not a value from the middle of
        // the flash.
        bloomEffect = CanvasCamera::Bloom;
        oldIntensity = bloomEffect->intensity;
    }
    if (IsBloomEffect && bloomEffect) {
        bloomEffect->SetEnabled(true);
        const auto bloom = [effect = bloomEffect](float value) { effect->intensity = value; };
        tween1 = Tween::Run(0.0f, BloomIntensity, BloomTimeBefore, Callback<void(float)>(bloomEffect, bloom));
    }
    tween2 =
        Tween::Run(0.0f, EndValue, DurationBefore, Callback<void(float)>(this, [this](float v) { valueChanged(v); }))
            .Ease(Ease::InQuad)
            .OnComplete(onComplete);
}

void L2DChangeCloth::StartStep2(const Action& onComplete) {
    KillAllTween();
    // The bloom fades only after the value is back at 0, and onComplete is called as that fade
    // starts, without waiting for its end.
    const auto finish = [this, onComplete] {
        if (bloomEffect) {
            const auto bloom = [effect = bloomEffect](float value) { effect->intensity = value; };
            tween2 = Tween::Run(BloomIntensity, 0.0f, BloomTimeAfter, Callback<void(float)>(bloomEffect, bloom))
                         .OnComplete({this, &L2DChangeCloth::RestoreBloom});
        }
        onComplete();
    };
    tween1 =
        Tween::Run(EndValue, 0.0f, DurationAfter, Callback<void(float)>(this, [this](float v) { valueChanged(v); }))
            .Ease(Ease::InQuad)
            .OnComplete({this, finish});
}

void L2DChangeCloth::RestoreBloom() {
    const auto bloom = std::exchange(bloomEffect, nullptr);
    if (!bloom) return;
    bloom->intensity = oldIntensity;
    bloom->SetEnabled(false);
}

void L2DChangeCloth::KillAllTween() {
    tween1.Kill();
    tween2.Kill();
}

void L2DChangeCloth::Destroyed() {
    // The tweens stop first, so that none writes over the intensity being restored.
    KillAllTween();
    RestoreBloom();
}
} // namespace Game
