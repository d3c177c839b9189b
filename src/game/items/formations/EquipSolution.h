#pragma once
#include "core/SimpleDictionary.h"
#include "engine/reflect/Describe.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Game {
class CardGroup;
class CharacterCard;
class RuneItem;
class WeaponItem;

// A formation: a numbered list of card groups, of which the first is the captain's. A group is "used" when it has a
// main card. The formation owns its groups; the items in them belong to the inventory.
class EquipSolution : public std::enable_shared_from_this<EquipSolution> {
  public:
    using Group = std::shared_ptr<CardGroup>;
    using Card = std::shared_ptr<CharacterCard>;
    using Rune = std::shared_ptr<RuneItem>;
    using Weapon = std::shared_ptr<WeaponItem>;

    static constexpr int GROUP_SIZE = 3;

    // Starts with GROUP_SIZE empty groups.
    explicit EquipSolution(int id);
    EquipSolution(const EquipSolution&) = delete; // it would share the groups; see Clone and Copy
    EquipSolution& operator=(const EquipSolution&) = delete;

    // Returns null outside the list.
    Group GetGroup(int idx) const;
    // Replaces one of the first four groups. Returns false for any other index, and for a null group.
    bool SetGroup(int idx, const Group& group);
    // Replaces all groups by so many empty ones.
    void SetGroupSize(int size);

    std::vector<Group>& ReadGroups() { return Groups; }

    // Drops the empty groups, appends new empty ones up to GROUP_SIZE, and returns the list.
    std::vector<Group>& ReadReasonableGroups();

    // Moves a used group to the front.
    void SetCaptain(int idx);
    // Swaps two used groups. Returns false if either is missing or empty.
    bool ChangePosition(int a, int b);
    // Moves the contents of the used groups to the front; the group objects stay where they are.
    void Fixed();

    // Each look-up returns the first group that matches, or null.
    Group GetMainCardGroup(int nD) const;
    Group GetMainCardGroup(const Card& card) const;
    Group GetDeputyCardGroup(const Card& card) const;
    Group GetCardGroup(const Card& card) const;
    Group GetRuneCardGroup(const Rune& rune) const;
    // During the girl test any weapon of the same template matches.
    Group GetWeaponGroup(const Weapon& item) const;

    Group GirlBeUsedGroup(int girlId) const { return GetMainCardGroup(girlId); }

    bool GirlBeUsed(int girlId) const { return GirlBeUsedGroup(girlId) != nullptr; }

    bool Contain(std::uint32_t guid) const;
    // Returns the deputy slot of the card, or -1.
    int GetDeputyCardGroupPos(const Group& group, const Card& card) const;
    // Returns the position of the group; 0 if it isn't in the list.
    int GetCardGroupIndex(const Group& group) const;
    int GetMainCardCount() const;

    bool IsValid() const { return GetMainCardCount() > 0; }

    // Take an item out of every group. A group that loses its main card is cleared.
    void Remove(Card card);
    void Remove(Weapon weapon);
    void Remove(Rune rune);
    void RemoveMainCard(int nD);
    // Clears the groups, other than `except`, that the card's girl leads.
    void ClearMainCard(const Card& card, const Group& except);

    // Takes over the id, the name and copies of the groups of `other`. Returns this formation.
    std::shared_ptr<EquipSolution> Clone(const EquipSolution& other);
    // Returns a new, unnamed formation with the same id and copies of the first GROUP_SIZE groups.
    static std::shared_ptr<EquipSolution> Copy(const EquipSolution& solution);
    bool IsEqual(const EquipSolution& other) const;

    // Working copies for the screens, which EquipManager fills: one for any formation, and one for each mercenary's.
    static std::shared_ptr<EquipSolution> _default;
    static SimpleDictionary<int, std::shared_ptr<EquipSolution>> _mercenaryDefault;

    int Id = 0;
    std::optional<std::string> Name; // given by the player

    DESCRIBE_CLASS(EquipSolution, ());

  private:
    Group FindGroup(auto test) const;
    void ForEachGroup(auto change);

    std::vector<Group> Groups; // scripts reach the list itself, so an entry may be null
};
} // namespace Game
