#pragma once
#include <cstdint>

namespace gsproto {
struct ItemInfo;
}

namespace Game {
class BaseItem;
class CharacterCard;
class EquipItem;
class OriginalItem;
class RuneItem;
class WeaponItem;

// The first part of a template id. All other genres are plain items.
namespace ItemGenre {
inline constexpr std::uint32_t Card = 1;
inline constexpr std::uint32_t Weapon = 2;
inline constexpr std::uint32_t Rune = 3;
inline constexpr std::uint32_t Part = 4;
} // namespace ItemGenre

// How the game server's record of an item becomes the item's state, and back. What a record holds beyond an item's
// slots is ignored.
namespace ItemRecords {
// What a skill of a record is to its item.
enum SkillType {
    Main = 1,
    Passive = 2,
    Tactical = 3,
    Recast = 4,
    RuneOther = 6,
    Affix = 7,
    NewAffix = 8,
    SpecialAffix = 9
};

void ApplyToCard(const gsproto::ItemInfo& record, CharacterCard& card);
void ApplyToWeapon(const gsproto::ItemInfo& record, WeaponItem& weapon);
void ApplyToPart(const gsproto::ItemInfo& record, OriginalItem& part);
void ApplyToRune(const gsproto::ItemInfo& record, RuneItem& rune);
void ApplyToPlainItem(const gsproto::ItemInfo& record, BaseItem& item);

// Copies what cards and weapons have in common: guid, levels, experience, creation time, lock and flags.
void ApplyToEquipItem(const gsproto::ItemInfo& record, EquipItem& item);
// The reverse, with the template id.
gsproto::ItemInfo OfEquipItem(const EquipItem& item);
} // namespace ItemRecords
} // namespace Game
