#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include <memory>
#include <vector>

namespace Game {
class CardGroup;
class CharacterCard;
class EquipSolution;
class RuneItem;
class WeaponItem;
struct FixedFormation;

// The ready-made teams that some levels are played with, built from a table with a row for each card group. Their items
// belong to no inventory, and each slot has one of its own. A template that is incomplete, unknown or of another kind
// leaves its slot empty.
class EquipManagerFixedFormation {
  public:
    using Numbers = std::vector<int>;

    // Loads the table on first use.
    static EquipManagerFixedFormation& Ins();

    // Builds the formation on first use. Returns null for an id below 1, and for one with too many rows.
    std::shared_ptr<EquipSolution> GetSolution(int solutionId);

    std::shared_ptr<CardGroup> GetCardGroup(const FixedFormation& row) const;
    std::shared_ptr<CharacterCard> GetCharacterCard(const Numbers& gdpl, int level, int tacticalLevel,
                                                    int passive1Level, int passive2Level, int resistanceLevel) const;
    std::shared_ptr<WeaponItem> GetWeapon(const FixedFormation& row) const;
    std::shared_ptr<RuneItem> GetRune(const Numbers& gdpl, int level, const Numbers& skills, int skillLevel) const;

    DESCRIBE_CLASS(EquipManagerFixedFormation, ()) {
        MEMBERS(EquipManagerFixedFormation, GetSolution, GetCardGroup, GetCharacterCard, GetWeapon, GetRune)
        d.Property("Ins", &EquipManagerFixedFormation::Ins);
    }

  private:
    EquipManagerFixedFormation();

    std::vector<std::shared_ptr<FixedFormation>> fixedFormation;
    Engine::OrderedMap<int, std::shared_ptr<EquipSolution>> dicSolution;
};
} // namespace Game
