#pragma once
#include "features/live2d/config/Live2DMotionCfg.h"
#include <set>

namespace Game {
// What a girl goes through while nobody asks her for a motion: a list that starts over at its end. An entry may be a
// list itself, which is played through once; that one may not hold further lists.
class Live2DIdle {
  public:
    Live2D::RandomMotions idelMotions;
    int idelIdx = 0;
    Live2D::RandomMotions secondMotions; // the list within the list that is being played
    int secondIdx = 0;

    void Start(Live2D::RandomMotions motions);
    void StartSecond(Live2D::RandomMotions motions);

    // Draws the entry that is due, or returns an empty string.
    std::string Due() const;
    void Advance();
    void Skip(); // the present entry of the outer list

    bool IsInSecond() const { return !secondMotions.empty(); }

    // Logs, once for each name, that a list within a list names a list.
    void ReportTooDeep(const std::string& name);

    DESCRIBE(Live2DIdle, (), idelMotions, idelIdx, secondMotions, secondIdx)

  private:
    std::set<std::string> reported;
};
} // namespace Game
