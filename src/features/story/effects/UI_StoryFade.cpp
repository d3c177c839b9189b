/*
 * Fades a full-panel image in and out through static calls that reach the panel by its shared
 * pointer, which is set on creation.
 */
#include "features/story/effects/UI_StoryFade.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiTweens.h"

using namespace Engine;

REGISTER(Game::UI_StoryFade)

namespace Game {
void UI_StoryFade::Created() {
    ins = this;
    img = Object()->Child("Image")->Get<Image>();
}

void UI_StoryFade::FadeIn(float t, const Done& onComplete) {
    // Without a panel the callback doesn't come either, so a caller must not rely on it to go on.
    if (!ins) return;
    if (t > 0) {
        UiTween::Fade(Ref<Graphic>(ins->img), 1, t).OnComplete(onComplete);
        return;
    }
    // Here the callback runs before FadeIn returns.
    ins->img->SetColor(Color::Black);
    if (onComplete) onComplete();
}

void UI_StoryFade::FadeOut(float t, const Done& onComplete) {
    if (ins) UiTween::Fade(Ref<Graphic>(ins->img), 0, t).Ease(Ease::OutQuad).OnComplete(onComplete);
}
} // namespace Game
