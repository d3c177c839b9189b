#pragma once
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include <optional>

namespace Game {
// Types the text of its object letter by letter, and again when that changes. "playername" becomes the player's name.
class PlayText : public Engine::Component {
  public:
    float Speed = 50; // characters a second
    bool AutoPlay = true;
    bool JustOne = false; // the first text only

    void PlayAnimator();

    void Frame() override;
    void Enabled() override;

  private:
    bool finish = true;
    bool hasPlay = false;
    std::optional<std::string> cache; // what has been typed last
    Engine::Tween tween;

    DESCRIBE(PlayText, (Engine::Component), Speed, AutoPlay, JustOne, PlayAnimator)
};
} // namespace Game
