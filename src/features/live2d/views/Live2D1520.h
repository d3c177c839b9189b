#pragma once
#include "engine/scene/Component.h"
#include "features/live2d/config/Live2DRecords.h"

namespace Game {
// A girl's side of the finger game. Both sides show 0, 5 or 10 and call a sum; whose call is right wins. The odds
// decide first who wins, and she then shows and calls what leads there.
class Live2D1520 : public Engine::Component {
  public:
    // Plays a turn, and tells the result to the script screen "UI_Live2D1520". `win` is how often the player has won.
    void Play1520(int win, int playerNumber, int playerGuess);

  private:
    std::string MotionFor(int hands) const;
    std::string SequenceFor(int result) const;
    const std::vector<int>& PunishFor(int wins) const;

    std::shared_ptr<Live2D::Game15_20Info> info;

    DESCRIBE(Live2D1520, (Engine::Component), Play1520)
};

// Marks the game's window, whose script does the rest.
class UI_Live2D1520 : public Engine::Component {
    DESCRIBE(UI_Live2D1520, (Engine::Component))
};

// Marks objects that load a girl by themselves, for scripts.
class LoadLive2DBySelf : public Engine::Component {
    DESCRIBE(LoadLive2DBySelf, (Engine::Component))
};
} // namespace Game
