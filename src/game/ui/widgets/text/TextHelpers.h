#pragma once
#include "engine/ui/UiText.h"
#include "game/ui/widgets/OwnedAsset.h"

// Writes a text's alpha into its colour tags, so that the tagged parts fade with the rest.
class TextAlphaSync : public Engine::Component {
  public:
    Engine::Ref<Engine::UiText> target;

    void Frame() override;

  private:
    Engine::Color lastColor;
    std::string lastText; // as the last rewrite left it

    DESCRIBE(TextAlphaSync, (Engine::Component), target)
};

namespace Game {
// A text of the comics, whose alpha also reaches its material.
class ColorText : public Engine::UiText {
  public:
    void Created() override;

  private:
    void ShowAlpha() const;

    OwnedAsset<Engine::Material> ownMaterial;

    DESCRIBE(ColorText, (Engine::UiText))
};

// Keeps the text on its object from breaking lines at spaces.
class TextNonBreakingSpaceComponent : public Engine::Component {
  public:
    static constexpr std::string_view no_breaking_space = "\u00A0";

    void OnTextChange();

    void Created() override;

  private:
    Engine::Ref<Engine::UiText> text;

    DESCRIBE(TextNonBreakingSpaceComponent, (Engine::Component), OnTextChange)
};

// A marquee: slides a text that is wider than its box to the left until its end shows, and back.
class TextScoll : public Engine::UiPart {
  public:
    bool bScoll = false;
    float boxWidth = 200;
    float speed = 1;     // units in a frame
    bool pause = true;   // rests and turns at each end; else it stays at the far one
    float pauseTime = 1; // seconds

    void Created() override { SetUp(); }

    void Frame() override;

  private:
    void SetUp();

    Engine::Vec2 size;  // at the last set-up
    bool back = false;  // it slides to the right
    float nextTime = 0; // game time at which the rest ends

    DESCRIBE(TextScoll, (Engine::UiPart), bScoll, boxWidth, speed, pause, pauseTime)
};
} // namespace Game
