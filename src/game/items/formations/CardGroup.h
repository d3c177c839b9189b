#pragma once
#include "core/SimpleDictionary.h"
#include "game/config/records/Types.h"
#include <memory>
#include <vector>

namespace Game {
class CharacterCard;
class RuneItem;
class WeaponItem;

// One girl of a formation: her main card, weapon, deputy cards and runes, and the statistics that they add up to.
// The slots refer to the inventory's items; an empty slot is null.
class CardGroup : public std::enable_shared_from_this<CardGroup> {
  public:
    using Card = std::shared_ptr<CharacterCard>;
    using Rune = std::shared_ptr<RuneItem>;

    static constexpr int DeputyCardNum = 3;
    static constexpr int RuneNum = 4;
    static constexpr float NormalRate = 0.3f; // of a deputy's statistics
    static constexpr float SameRate = 0.36f;  // … when she has the main card's attribute
    static constexpr float ExtraRate = 1.2f;  // of the statistics of a rune with the main card's attribute

    CardGroup() = default;
    CardGroup(Card mainCard, std::shared_ptr<WeaponItem> weapon);

    int GetMainAttack() const;
    int GetDeputyAttack() const;
    int GetWeaponAttack() const;
    int GetRuneAttack() const;
    int GetTotalAttack() const;

    int GetMainDefence() const;
    int GetDeputyDefence() const;
    int GetWeaponDefence() const;
    int GetRuneDefence() const;
    int GetTotalDefence() const;

    int GetMainHp() const;
    int GetDeputyHp() const;
    int GetWeaponHp() const;
    int GetRuneHp() const;
    int GetTotalHp() const;

    int GetMainShield() const;
    int GetDeputyShield() const;
    int GetWeaponShield() const;
    int GetRuneShield() const;
    int GetTotalShield() const;

    int GetMoveSpeed() const;
    float GetGirlBreakRate() const;

    // The rates of all runes together.
    float GetTotalCritRate() const;
    float GetTotalCritDamageRate() const;
    float GetTotalHitRate() const;
    float GetTotalRestrainRate() const;
    float GetTotalRecoverRate() const;
    float GetTotalDodgeRate() const;

    // Deputy slots. Without an index, the getter lists the occupied ones. A group without a main card takes no deputy.
    Card GetDeputyCharacterCard(int idx) const;
    std::vector<Card> GetDeputyCharacterCard() const;
    void SetDeputyCharacterCard(int idx, const Card& card);
    // Takes the card out and closes the gap if a deputy stands right behind it.
    void RemoveFromDeputyCard(Card card);
    // Moves the deputies behind slot `i` one slot forward.
    void Covering(int i);
    void RemoveAllDeputyCard();
    // Returns -1 if the card is no deputy.
    int GetDeputyIdx(const Card& card) const;
    bool IsInDeputyCards(const Card& card) const;
    bool GirlIsInDeputyCards(int girlIdx) const;
    bool WeaponTypeIsInDeputyCards(int weaponType) const;
    bool AttributeTypeIsInDeputyCards(emAttributeType attr) const;
    bool ProTypeIsInDeputyCards(int pro) const;
    int GetDeputyCardNum() const;

    // Rune slots, under the same rules; removing a rune moves nothing.
    Rune GetRuneItem(int idx) const;
    std::vector<Rune> GetRuneItem() const;
    void SetRuneItem(int idx, const Rune& rune);
    void RemoveFromRune(Rune rune);
    void RemoveAllRune();
    int GetRuneItemNum() const;

    void Clear();
    // Puts the same items into `group`, or into a new group if it is null, and returns that group.
    std::shared_ptr<CardGroup> Copy(std::shared_ptr<CardGroup> group) const;
    // Returns true if both groups hold the very same items in the same slots.
    bool IsEqual(const CardGroup& other) const;
    bool Contain(std::uint32_t guid) const;

    // Returns the group's weapon, refreshed, or with `bNew` a copy of it. A group without one takes its main card's
    // default weapon, unless a copy is asked for.
    std::shared_ptr<WeaponItem> GetWeapon(bool bNew);
    // Returns a copy of the main card with the levels that the inventory has for it.
    Card GetMainCard() const;
    // Returns a group of copies for a fight, or this group if its main card isn't owned by the player.
    std::shared_ptr<CardGroup> GetInitCard();
    // Returns the deputies' subsidiary skills, each with its highest level.
    SimpleDictionary<int, int> GetSubsidiarySkills() const;

    int headframeId = 0; // of the friend who lends the group
    Card MainCharacterCard;
    Card UseSkillCard;
    std::shared_ptr<WeaponItem> Weapon;
    std::vector<Card> DeputyCharacterCards = std::vector<Card>(DeputyCardNum);
    std::vector<Rune> Runes = std::vector<Rune>(RuneNum);

    DESCRIBE_CLASS(CardGroup, ());
};
} // namespace Game
