#pragma once
#include <optional>

namespace Game {
// Turns the small movements of a drag into steps from cell to cell.
class CellDrag {
  public:
    struct Step {
        int x = 0;
        int y = 0;
    };

    // Adds a movement, in cells. Returns a step once the sum of a direction reaches a whole cell; what is beyond that
    // is lost.
    std::optional<Step> Add(float deltaX, float deltaY) {
        const Step step{Take(sumX += deltaX), Take(sumY += deltaY)};
        if (step.x == 0 && step.y == 0) return std::nullopt;
        return step;
    }

  private:
    static int Take(float& sum) {
        const int step = sum >= 1 ? 1 : sum <= -1 ? -1 : 0;
        if (step != 0) sum = 0;
        return step;
    }

    float sumX = 0;
    float sumY = 0;
};
} // namespace Game
