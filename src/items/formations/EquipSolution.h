#pragma once
#include <memory>

namespace Game {
class CardGroup;

// A formation: the card groups of a squad.
class EquipSolution {
  public:
    std::shared_ptr<CardGroup> GetGroup(int index) const;
};

class EquipManagerFixedFormation {
  public:
    static std::shared_ptr<EquipSolution> GetSolution(int id);
};
} // namespace Game
