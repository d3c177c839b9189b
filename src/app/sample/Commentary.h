#pragma once
#include "core/events/GameEvent.h"
#include "engine/containers/OrderedMap.h"
#include <functional>
#include <string>
#include <vector>

namespace Sample {
// Tells what happens in the running level, a line for each event: the states of its machines, with the kills since the
// line before, and the girls who fall.
class Commentary {
  public:
    using Say = std::function<void(const std::string& line)>;

    explicit Commentary(Say say);
    Commentary(const Commentary&) = delete;
    ~Commentary();

    // Looks at the level; call it after each frame.
    void Listen();
    // Tells the last kills and the result.
    void Finish();

  private:
    void OnKill(const Game::EventArguments& arguments);
    void TellKills();
    void Tell(const std::string& what) const;

    Say say;
    Game::GameEventHandler killHandler;
    std::vector<std::string> states;            // of the level's machines
    Engine::OrderedMap<std::string, int> kills; // not yet told, by the monster's name
    std::vector<bool> isDown;                   // for each girl
};
} // namespace Sample
