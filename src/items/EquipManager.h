#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <optional>

namespace gsproto {
struct ItemUpdateNtf;
struct FormationInfoUpdateNtf;
} // namespace gsproto

namespace Game {
class OriginalItem;
class RuneItem;
class WeaponItem;

// The player's items and formations.
class EquipManager {
  public:
    // The owned item with this guid, or null.
    static std::shared_ptr<OriginalItem> GetOriginal(std::uint32_t guid);
    static std::shared_ptr<RuneItem> GetRune(std::uint32_t guid);
    // The weapon that stands in where a girl has none.
    static std::shared_ptr<WeaponItem> GetDefaultWeapon(int weaponType);

    // What the server has reported of an item; 0 for an unknown guid.
    static int GetLevel(std::uint32_t guid);
    static int GetBreakLevel(std::uint32_t guid);
    static int GetSyncRate(std::uint32_t guid);
    static int GetRefit(std::uint32_t guid);
    // A weapon part's attack, crit rate, attack speed and break.
    static std::optional<std::array<int, 4>> GetPartData(std::uint32_t guid);

    // Handlers of messages.
    static void OnUpdateItem(std::uint16_t code, const gsproto::ItemUpdateNtf& message);
    static void UpdateFormationNtf(std::uint16_t code, const gsproto::FormationInfoUpdateNtf& message);
};
} // namespace Game
