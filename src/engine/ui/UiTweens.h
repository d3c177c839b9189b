/*
 * Builds tweens that address a component's value by its name as a string, so a renamed property
 * has to be renamed here as well; the compiler won't notice.
 */
#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiText.h"

// Tweens of UI components: UiTween::Fade(image, 0, 0.5f).OnComplete(…).
namespace Engine::UiTween {
inline Tween Move(const Ref<UiRect>& rect, Vec2 anchoredPosition, float seconds) {
    return Tween::Member(rect, "anchoredPosition", anchoredPosition, seconds);
}

inline Tween Resize(const Ref<UiRect>& rect, Vec2 size, float seconds) {
    return Tween::Member(rect, "size", size, seconds);
}

inline Tween Tint(const Ref<Graphic>& graphic, Color color, float seconds) {
    return Tween::Member(graphic, "color", color, seconds);
}

// The path reaches into the colour and drives its alpha alone, so red, green and blue keep their
// values, unlike with Tint.
inline Tween Fade(const Ref<Graphic>& graphic, float alpha, float seconds) {
    return Tween::Member(graphic, "color.a", alpha, seconds);
}

inline Tween Fade(const Ref<CanvasGroup>& group, float alpha, float seconds) {
    return Tween::Member(group, "alpha", alpha, seconds);
}

// Shows more and more of a string; a mark appears whole.
inline Tween Type(const Ref<UiText>& text, std::string content, float seconds) {
    return Tween::Text(text, "text", std::move(content), seconds);
}
} // namespace Engine::UiTween
