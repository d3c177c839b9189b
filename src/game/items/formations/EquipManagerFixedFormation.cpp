/*
 * Answers a formation id with a team assembled from the matching table rows. GetSolution selects
 * the rows and caches the result, GetCardGroup turns one row into one group, and the item builders
 * create an item from its template numbers and then set its levels. The cache hands the same
 * formation object to later callers, so a change made to it by one is seen by the next.
 */
#include "game/items/formations/EquipManagerFixedFormation.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "game/config/records/Levels.h"
#include "game/config/tables/CsvFile.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/formations/EquipSolution.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"

namespace Game {
REGISTER(EquipManagerFixedFormation)

namespace {
// Takes the numbers in the order genre, detail, particular, level. The size check comes before the
// indexing, so a short or empty list yields null; numbers after the fourth are ignored.
template <class Item>
std::shared_ptr<Item> CreateItem(const std::vector<int>& gdpl) {
    return gdpl.size() < 4 ? nullptr : ItemMgr::CreateItemAs<Item>(gdpl[0], gdpl[1], gdpl[2], gdpl[3]);
}
} // namespace

EquipManagerFixedFormation::EquipManagerFixedFormation()
    : fixedFormation(CsvFile::Load<FixedFormation>("Activities/MusicActivity/FixedFormation.txt", /*header=*/2)) {}

EquipManagerFixedFormation& EquipManagerFixedFormation::Ins() {
    static EquipManagerFixedFormation instance;
    return instance;
}

std::shared_ptr<EquipSolution> EquipManagerFixedFormation::GetSolution(int solutionId) {
    if (solutionId <= 0) return nullptr;
    if (auto known = dicSolution.Get(solutionId)) return known;

    // Copies the list of row pointers, because the erase below would otherwise thin out the table
    // itself for later ids.
    auto rows = fixedFormation;
    std::erase_if(rows, [&](const auto& row) { return row->SolutionId != solutionId; });
    // Three rows pass and a fourth rejects the id. Nothing is cached in that case, so the error is
    // logged again at the next request.
    if (rows.size() > EquipSolution::GROUP_SIZE) {
        Logger::Error("Fixed Formation Card Group count > 3, soulution id = {0}", solutionId);
        return nullptr;
    }

    auto solution = std::make_shared<EquipSolution>(solutionId);
    // Row order decides the position: with two rows, groups 0 and 1 are replaced and group 2 stays
    // the empty one from the constructor. An id without rows is cached too, with three empty
    // groups.
    for (int i = 0; i < std::ssize(rows); ++i) solution->SetGroup(i, GetCardGroup(*rows[i]));
    dicSolution[solutionId] = solution;
    return solution;
}

std::shared_ptr<CardGroup> EquipManagerFixedFormation::GetCardGroup(const FixedFormation& row) const {
    // The row's four skill levels apply to the main card and the deputies alike; template and
    // level differ per card.
    const auto card = [&](const Numbers& gdpl, int level) {
        return GetCharacterCard(gdpl, level, row.Skill1Level, row.Skill2Level, row.Skill3Level, row.Skill4Level);
    };

    auto group = std::make_shared<CardGroup>(card(row.GDPL, row.CCLevel), GetWeapon(row));
    group->UseSkillCard = group->MainCharacterCard;

    group->SetDeputyCharacterCard(0, card(row.SubCard1GDPL, row.SubCard1Level));
    group->SetDeputyCharacterCard(1, card(row.SubCard2GDPL, row.SubCard2Level));
    group->SetDeputyCharacterCard(2, card(row.SubCard3GDPL, row.SubCard3Level));

    group->SetRuneItem(0, GetRune(row.Rune1GDPL, row.Rune1Level, row.Rune1Skills, row.Rune1SkillLevel));
    group->SetRuneItem(1, GetRune(row.Rune2GDPL, row.Rune2Level, row.Rune2Skills, row.Rune2SkillLevel));
    group->SetRuneItem(2, GetRune(row.Rune3GDPL, row.Rune3Level, row.Rune3Skills, row.Rune3SkillLevel));
    group->SetRuneItem(3, GetRune(row.Rune4GDPL, row.Rune4Level, row.Rune4Skills, row.Rune4SkillLevel));
    return group;
}

std::shared_ptr<CharacterCard> EquipManagerFixedFormation::GetCharacterCard(const Numbers& gdpl, int level,
                                                                            int tacticalLevel, int passive1Level,
                                                                            int passive2Level,
                                                                            int resistanceLevel) const {
    auto card = CreateItem<CharacterCard>(gdpl);
    if (!card) return nullptr;

    card->SetLevel(level);
    card->TacticalSkillLevel = tacticalLevel;
    card->PassiveSkillLevel = passive1Level;
    card->PassiveSkillLevel2 = passive2Level;
    card->ResistanceSkillLevel = resistanceLevel;
    card->RefreshLevelInfo();
    return card;
}

std::shared_ptr<WeaponItem> EquipManagerFixedFormation::GetWeapon(const FixedFormation& row) const {
    auto weapon = CreateItem<WeaponItem>(row.WeaponGDPL);
    if (!weapon) return nullptr;

    weapon->SetLevel(row.WeaponLevel);
    // Overwrites the entries that are there and leaves their number as it is.
    std::ranges::fill(weapon->PassiveSkillLevel, row.WeaponSkillLevel);
    return weapon;
}

std::shared_ptr<RuneItem> EquipManagerFixedFormation::GetRune(const Numbers& gdpl, int level, const Numbers& skills,
                                                              int skillLevel) const {
    auto rune = CreateItem<RuneItem>(gdpl);
    if (!rune) return nullptr;

    rune->SetLevel(level);
    rune->SubSkillID = skills;
    // Keeps the levels parallel to SubSkillID: two skills at level 3 give {3, 3}.
    rune->SubSkillLevel.assign(skills.size(), skillLevel);
    for (const int skill : skills) rune->UseRuneSkill(skill, skillLevel);
    return rune;
}
} // namespace Game
