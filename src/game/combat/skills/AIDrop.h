#pragma once
#include "engine/scene/Component.h"

class SchoolAIController;

namespace Game {
// On a monster: drops items for every step of health that it loses.
class AIDrop : public Engine::Component {
  public:
    int itemId = 0;
    float bloodPer = 0.01f; // share of the health in a step; 0 or less drops nothing
    int itemPer = 0;        // items for each step

    // Counts from the monster's present health.
    void Restart();

    void Started() override;
    void Frame() override;
    void Disabled() override;

  private:
    void PayOut();

    Engine::Ref<SchoolAIController> aiController;
    float lastHealthRatio = 0; // down to which items have been dropped

    DESCRIBE(AIDrop, (Engine::Component), itemId, bloodPer, itemPer, Restart)
};
} // namespace Game
