/*
 * Types a label's text out bit by bit. Frame starts PlayAnimator when no typing runs; that empties
 * the label and lets a tween refill it, and the finished text is kept in cache so that it isn't
 * typed again.
 */
#include "features/story/video/PlayText.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/UiTweens.h"
#include "features/story/stage/CartoonObjects.h"

using namespace Engine;

REGISTER(Game::PlayText)

namespace Game {
void PlayText::Frame() {
    if (finish && AutoPlay && !(JustOne && hasPlay)) PlayAnimator();
}

void PlayText::Enabled() {
    // Stops a running tween, whose completion would otherwise fill the cache that is emptied here.
    tween.Kill();
    finish = true;
    cache.reset();
}

void PlayText::PlayAnimator() {
    const auto label = Object()->Get<UiText>();
    if (!label) {
        if (cache) Logger::Error("failed to play text animation, text is null");
        cache.reset();
        finish = true;
        return;
    }
    if (cache == label->Text()) return;

    finish = false;
    const std::string content =
        Text::Replace(Text::Trim(label->Text()), "playername", Cartoon::CartoonObjects::PlayerName("playername"));
    // 20 characters at a Speed of 10 take 2 seconds; a Speed of 0 or less gives no duration.
    const float seconds = Speed > 0 ? static_cast<float>(Text::Length(content)) / Speed : 0;
    label->SetText("");
    tween = UiTween::Type(label, content, seconds).Ease(Ease::Linear).OnComplete({this, [this, content] {
                                                                                      cache = content;
                                                                                      finish = hasPlay = true;
                                                                                  }});
}
} // namespace Game
