// Items that belong to no inventory: for previews, test loadouts and squads that are rebuilt from a log.
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/utils/Utils.h"

namespace Game {
namespace {
constexpr int LevelsWithoutBreakthrough = 40;
constexpr int LevelsPerBreakthrough = 10;
constexpr int PreviewBreakthroughs = 3;
constexpr int SkillLevelBits = 10;

// Returns `breakLevel`, or the lowest one above it that allows the level.
int FittingBreakLevel(int level, int breakLevel) {
    // The division is done in floats so that a begun step counts as a whole one: level 45 gives
    // 0.5 and so 1, level 70 gives 3. At level 40 or below the result is zero or less, so a
    // `breakLevel` of 0 stays 0.
    const auto beyond = static_cast<float>(level - LevelsWithoutBreakthrough);
    return std::max(breakLevel, Engine::Ceil(beyond / LevelsPerBreakthrough));
}

// Changes the item it is given and returns the same pointer. Null passes through, so a failed
// creation or cast can be handed straight in.
template <class Item>
std::shared_ptr<Item> Raised(std::shared_ptr<Item> item, int level, int breakLevel) {
    if (!item) return nullptr;
    item->SetLevel(level);
    item->SetBreakthroughLevel(breakLevel);
    return item;
}

void SetSkillLevels(CharacterCard& card, int level) {
    card.TacticalSkillLevel = card.PassiveSkillLevel = card.PassiveSkillLevel2 = card.ResistanceSkillLevel = level;
}

// Throws instead of returning null, since GetPart writes to the result at once.
std::shared_ptr<OriginalItem> NewPart() {
    auto part = ItemMgr::CreateItemAs<OriginalItem>(4, 1, 1, 4);
    if (!part) throw Engine::Error("a weapon's preview needs the part 4-1-1-4");
    return part;
}
} // namespace

std::shared_ptr<CharacterCard> Utils::GetNewCard(Part G, Part D, Part P, Part L, int level, int breakLevel) {
    const auto card = ItemMgr::CreateItemAs<CharacterCard>(G, D, P, L);
    if (card) SetSkillLevels(*card, 1);
    return Raised(card, level, FittingBreakLevel(level, breakLevel));
}

std::shared_ptr<WeaponItem> Utils::GetNewWeapon(Part G, Part D, Part P, Part L, int level, int breakLevel) {
    return Raised(ItemMgr::CreateItemAs<WeaponItem>(G, D, P, L), level, FittingBreakLevel(level, breakLevel));
}

std::shared_ptr<RuneItem> Utils::GetNewRune(Part G, Part D, Part P, Part L, const std::vector<int>& skills, int level,
                                            int breakLevel) {
    const auto rune = ItemMgr::CreateItemAs<RuneItem>(G, D, P, L);
    if (!rune) return nullptr;

    rune->SetLevel(level);
    rune->breakLevel = breakLevel;
    rune->SetSkill(skills);
    return rune;
}

// Unlike GetNewCard, this neither lifts the breakthrough level nor sets skill levels: level 45
// with 0 stays at 0.
std::shared_ptr<CharacterCard> Utils::GetCCInfo(Part g, Part d, Part p, Part l, int level, int breakLevel) {
    return Raised(ItemMgr::CreateItemAs<CharacterCard>(g, d, p, l), level, breakLevel);
}

// Changes the item itself and returns it. Weapons and cards get the level, three breakthroughs and
// `pLevel` as their skill level; null and other kinds, such as runes, give null. The unnamed
// parameter has no effect.
std::shared_ptr<BaseItem> Utils::UpdateItemInfo(const std::shared_ptr<BaseItem>& item, int level, int, int pLevel) {
    if (const auto weapon = Raised(std::dynamic_pointer_cast<WeaponItem>(item), level, PreviewBreakthroughs)) {
        weapon->PassiveSkillLevel.at(0) = pLevel;
        // A 0 here means that the weapon has no second passive skill, so that level is left alone.
        if (weapon->PassiveSkill.at(1) != 0) weapon->PassiveSkillLevel.at(1) = pLevel;
        return weapon;
    }

    const auto card = Raised(std::dynamic_pointer_cast<CharacterCard>(item), level, PreviewBreakthroughs);
    if (card) SetSkillLevels(*card, pLevel);
    return card;
}

void Utils::GetPart(WeaponItem& weapon, int attack, int critRate, int attSpeed, int breakVal,
                    const std::vector<int>& affixType, const std::vector<int>& affixPoint,
                    const std::optional<std::vector<int>>& spskill) {
    const auto first = NewPart();
    first->Attack = attack;
    first->CritRate = critRate;
    first->AttSpeed = attSpeed;
    first->Break = breakVal;
    first->OrgAffixType = affixType;
    first->OrgAffixLevel = affixPoint;
    // Gives each affix type a level: types {1, 2} with points {12} get 12 and 0, and surplus
    // points are dropped.
    first->OrgAffixLevel.resize(affixType.size());
    weapon.parts = {first};

    // The first special skill goes to the part made above, each further one to a new part without
    // those statistics: {11, 12, 13} makes three parts. Without skills the weapon has the single
    // part.
    for (std::size_t i = 0; spskill && i < spskill->size(); ++i) {
        if (i > 0) weapon.parts.push_back(NewPart());
        weapon.parts.back()->SpAffixType = (*spskill)[i];
    }
}

// The lowest 10 bits are the level, the rest is the id: 5125 = 5 * 1024 + 5 gives id 5 and level
// 5.
void Utils::SkillInfo2Id(std::uint32_t skillInfo, int& id, int& level) {
    id = static_cast<int>(skillInfo >> SkillLevelBits);
    level = static_cast<int>(skillInfo % (1u << SkillLevelBits));
}
} // namespace Game
