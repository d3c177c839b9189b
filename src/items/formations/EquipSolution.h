#pragma once
#include <array>
#include <memory>

namespace Game {
class CardGroup;

// A formation: the card groups of a squad.
class EquipSolution {
  public:
    EquipSolution();

    // Returns null outside the squad.
    std::shared_ptr<CardGroup> GetGroup(int index) const;

  private:
    std::array<std::shared_ptr<CardGroup>, 3> groups;
};

class EquipManagerFixedFormation {
  public:
    static std::shared_ptr<EquipSolution> GetSolution(int id);
};
} // namespace Game
