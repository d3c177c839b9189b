#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Game {
class CharacterCard;
class EquipSolution;
class WeaponItem;

// The inventory of the girl test, a few levels in which the player tries cards and weapons that a table offers. Each
// level has one formation, which is stored on the device for the logged-in account. While the test is switched on,
// EquipManager answers from here. Only scripts drive it.
class EquipManagerLocal {
  public:
    template <class Item>
    using Offer = Engine::OrderedMap<std::uint32_t, std::shared_ptr<Item>>; // by place in the table's cell

    static constexpr int CardLevelMax = 70;
    static constexpr int CardSkillLevelMax = 4;
    static constexpr int WeaponLevelMax = 70;
    static constexpr int WeaponSkillLevelMax = 4;

    static EquipManagerLocal& Instance();

    static bool Is_GirlTest() { return IsGirlTest; }

    static int GetQi() { return ActivityId; }

    static std::uint32_t GetLevel() { return LevelIDNow; }

    // Ignores a level that the test doesn't have.
    static void SetLevel(std::int64_t level);

    // Loads the table and what the logged-in account has stored, unless that is loaded already. `id` is unused.
    void Init(int id);
    // Switches to the logged-in account's data if another's is loaded.
    void FollowAccount();

    // Returns the current level's formation: the saved one, or a new one of the level's defaults.
    std::shared_ptr<EquipSolution> GetSolution();
    // Stores the working copy as the current level's formation.
    void SaveSolution();

    // Return nothing for a level that the table lacks.
    std::optional<Offer<CharacterCard>> GetAllCardByLevel() const;
    std::optional<Offer<WeaponItem>> GetAllWeaponByLevel() const;

    // Despite its name, returns true while the current level uses its default formation.
    bool CheckLevelSolutionNotDefault() const;
    void SetLevelSolutionNotDefault();

    void SaveLocalData() const;
    // Deletes what is stored; what is loaded stays.
    void ClearLocalData() const;

    static std::shared_ptr<EquipSolution> _default; // the working copy
    static inline int ActivityId = 1;
    static inline std::uint32_t LevelIDNow = 1;
    static inline std::uint32_t MaxLevelIDConfig = 5;
    static inline bool IsGirlTest = false;

    DESCRIBE_CLASS(EquipManagerLocal, ());

  private:
    struct Level {
        Offer<CharacterCard> cards;
        Offer<WeaponItem> weapons;
        std::shared_ptr<EquipSolution> defaults;
    };

    void LoadLocalData();
    void LoadAllCardsAndWeapons();
    std::string FormationsKey() const;
    std::string FlagsKey() const;

    std::optional<std::string> account; // whose data is loaded
    Engine::OrderedMap<std::uint32_t, Level> levels;
    Engine::OrderedMap<std::uint32_t, std::shared_ptr<EquipSolution>> _solutions; // by level
    std::string savedFlags; // a character for each level: '1' once a formation has been saved for it
};

class GirlTestAccount {
  public:
    // Returns the logged-in player's id as text; "0" without a player.
    static std::string AccountID();

    DESCRIBE_CLASS(GirlTestAccount, ()) {
        d.Property(
            "AccountID", &GirlTestAccount::AccountID, +[](const std::string&) {});
    }
};
} // namespace Game
