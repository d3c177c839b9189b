#pragma once
#include "engine/ui/UiText.h"

namespace Game {
// A text whose lines never begin with closing punctuation: the character before it moves down, too.
class TextLR : public Engine::UiText {
  public:
    bool processOpen = true;

    void Changed() override;

  private:
    // Returns the text with the line breaks that it needs.
    std::string Ruled() const;

    bool isRuling = false;

    DESCRIBE(TextLR, (Engine::UiText), processOpen)
};
} // namespace Game
