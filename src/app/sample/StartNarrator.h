#pragma once
#include "app/startup/versions/BaseNode.h"
#include <chrono>
#include <functional>
#include <string>

namespace Sample {
// Tells how the start goes: a line for each stage of the entry flow, and one a second while a patch is downloaded.
class StartNarrator {
  public:
    using Say = std::function<void(const std::string& line)>;
    using Clock = std::chrono::steady_clock;

    explicit StartNarrator(Say say) : say(std::move(say)) {}

    // Looks at the entry flow; call it after each frame.
    void Listen();

    // Returns how long there has been nothing to tell.
    Clock::duration Silence() const { return Clock::now() - toldAt; }

  private:
    void TellStage(Game::Update::ENodeType before);
    void TellDownload();
    void Tell(const std::string& line);

    Say say;
    Game::Update::ENodeType node = Game::Update::ENodeType::None;
    Clock::time_point toldAt = Clock::now();
    Clock::time_point patchBegin;
    std::int64_t toldBytes = 0; // of the patch
};
} // namespace Sample
