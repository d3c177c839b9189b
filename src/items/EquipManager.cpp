/*
 * Each function passes a text about its task to NOT_BUILT and reads none of its arguments, which
 * is why they have no names. Most return the result of that expression, so it must convert to both
 * pointers and numbers.
 */
#include "items/EquipManager.h"
#include "engine/NotBuilt.h"

namespace Game {
std::shared_ptr<OriginalItem> EquipManager::GetOriginal(std::uint32_t) { return NOT_BUILT("finds an owned part"); }

std::shared_ptr<RuneItem> EquipManager::GetRune(std::uint32_t) { return NOT_BUILT("finds an owned rune"); }

std::shared_ptr<WeaponItem> EquipManager::GetDefaultWeapon(int) { return NOT_BUILT("returns the shared default"); }

int EquipManager::GetLevel(std::uint32_t) { return NOT_BUILT("returns the reported level"); }

int EquipManager::GetBreakLevel(std::uint32_t) { return NOT_BUILT("returns the reported break level"); }

int EquipManager::GetSyncRate(std::uint32_t) { return NOT_BUILT("returns the reported sync rate"); }

int EquipManager::GetRefit(std::uint32_t) { return NOT_BUILT("returns the reported refit count"); }

// The empty optional is returned in a statement of its own, so callers must check for a value
// before they read the four numbers.
std::optional<std::array<int, 4>> EquipManager::GetPartData(std::uint32_t) {
    NOT_BUILT("returns the reported values of a part");
    return std::nullopt;
}

void EquipManager::OnUpdateItem(std::uint16_t, const gsproto::ItemUpdateNtf&) {
    NOT_BUILT("adds, changes and removes items");
}

void EquipManager::UpdateFormationNtf(std::uint16_t, const gsproto::FormationInfoUpdateNtf&) {
    NOT_BUILT("changes a formation");
}
} // namespace Game
