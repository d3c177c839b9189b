#pragma once
#include "engine/scene/Component.h"

namespace Sample {
// On each peer of a match: prints the players' standings a moment after the level has ended, when the last records have
// had time to arrive. Match compares these lines.
class Scorekeeper : public Engine::Component {
  public:
    // Makes one that lives through all scenes.
    static void Create();
    // Returns the lines of standings in what a peer has printed.
    static std::vector<std::string> StandingsIn(std::string_view log);
    // Returns true if a client has printed that its player gave up, so that it doesn't know how the match ended.
    static bool HasGivenUp(std::string_view log);

    static inline bool hasLevelEnded = false;
    static inline bool hasPrinted = false;

    DESCRIBE(Scorekeeper, (Engine::Component))

  private:
    void LateFrame() override;
    void Quitting() override;
    void Print();

    float endTime = 0; // real time
};
} // namespace Sample
