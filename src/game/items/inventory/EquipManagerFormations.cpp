/*
 * Fills the formations from the server's records, marks the items that they hold, and makes the
 * copies that scripts work on. Records go straight into the stored formations, whereas
 * GetEquipSolution, and what is built on it, answers from the girl test while that is switched on.
 * Formations hold the inventory's own items, looked up by guid, so the items have to be there
 * before a record is applied. The `bSolution` marks don't follow a change by themselves:
 * UpdateItemSolutionStatus has to run afterwards.
 */
#include "game/items/formations/CardGroup.h"
#include "game/items/formations/EquipSolution.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/inventory/EquipManagerLocal.h"
#include "game/items/inventory/ItemRecords.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "protocol/gsproto/Items.h"
#include <climits>

namespace Game {
using Solution = EquipManager::Solution;

namespace {
// The formations up to this id keep a deleted card until the server sends them anew.
constexpr int LastMainFormation = 6;
// GetSingleSolution falls back on this formation.
constexpr int FirstFormation = 1;

// The ids, first and last, of the formations whose items are marked as used.
constexpr std::pair<int, int> MarkingFormations[] = {
    {INT_MIN, LastMainFormation}, {2001, 2006}, {3301, 3310}, {4201, 4202}};

// Both ends of a range count: 6 and 2001 mark their items, 7 and 2000 don't. The first range has
// no lower end, so 0 and negative ids mark too.
bool MarksItems(int id) {
    return std::ranges::any_of(MarkingFormations,
                               [id](const auto& ids) { return id >= ids.first && id <= ids.second; });
}

// Guid 0 stands for an empty slot, whatever the inventory holds.
void FillGroup(CardGroup& group, const gsproto::FightCard& record) {
    const auto cardOf = [](std::uint32_t guid) { return guid == 0 ? nullptr : EquipManager::GetCharacterCard(guid); };
    // Captain, skill card and weapon are overwritten even when the record gives 0, which empties
    // them. Deputies and runes are different: only as many slots are touched as the record lists.
    group.MainCharacterCard = cardOf(record.maincardguid());
    group.UseSkillCard = cardOf(record.usedcardguid());
    group.Weapon = record.weaponguid() == 0 ? nullptr : EquipManager::GetWeapon(record.weaponguid());

    for (int slot = 0; slot < record.secondarycardguid_size(); ++slot)
        group.SetDeputyCharacterCard(slot, cardOf(record.secondarycardguid(slot)));
    for (int slot = 0; slot < record.runeitem_size(); ++slot)
        group.SetRuneItem(slot, EquipManager::Instance().GetRune(record.runeitem(slot)));
}

// A formation without a first group counts as having no captain.
bool HasCaptain(const EquipSolution& solution) {
    const auto group = solution.GetGroup(0);
    return group && group->MainCharacterCard;
}

// Scripts may have set a working copy to nil.
Solution CloneInto(Solution& copy, const EquipSolution& source) {
    // `copy` refers to the place where the working copy is kept, so the new object is stored there
    // as well.
    if (!copy) copy = std::make_shared<EquipSolution>(0);
    return copy->Clone(source);
}
} // namespace

// Never returns null. An id that is looked up for the first time is entered in the map, so even a
// mere read through GetEquipSolution makes CheckEquipSolutionExist true for it.
Solution EquipManager::FindOrAddSolution(int id) {
    Solution& solution = _solutions[id];
    if (!solution) solution = std::make_shared<EquipSolution>(id);
    return solution;
}

void EquipManager::AddEquipSolution(const gsproto::FormationInfo& record) {
    const Solution solution = FindOrAddSolution(static_cast<int>(record.id()));
    // A record without a title leaves the name as it was.
    if (record.has_title()) solution->Name = record.title();

    for (int i = 0; i < record.fightcard_size(); ++i) {
        const auto group = solution->GetGroup(i);
        // The place in the record is the group's index. An empty entry, or one for which the
        // formation has no group, is passed over without shifting the others.
        if (group && record.fightcard(i)) FillGroup(*group, *record.fightcard(i));
    }
}

// Weapon parts get their mark from OriginalItem, as CheckInEquipSoulution isn't asked for them.
// For the other kinds each item searches the marking formations anew, so call this once after a
// batch of changes and not after each one.
void EquipManager::UpdateItemSolutionStatus() {
    for (const auto& [guid, card] : _characterCards) card->bSolution = CheckInEquipSoulution(guid);
    for (const auto& [guid, weapon] : _weapons) weapon->bSolution = CheckInEquipSoulution(guid);
    for (const auto& [guid, part] : _originals) part->bSolution = OriginalItem::GetUsingState(guid);
    for (const auto& [guid, rune] : _runes) rune->bSolution = CheckInEquipSoulution(guid);
}

Solution EquipManager::GetEquipSolution(int id) {
    if (EquipManagerLocal::Is_GirlTest()) return EquipManagerLocal::Instance().GetSolution();
    return Instance().FindOrAddSolution(id);
}

bool EquipManager::CheckEquipSolutionExist(int id) { return Instance()._solutions.contains(id); }

std::shared_ptr<CardGroup> EquipManager::GetCardGroup(int solutionId, int groupId) {
    return GetEquipSolution(solutionId)->GetGroup(groupId);
}

// An item that is held only by, say, formation 100 counts as unused, since 100 lies in none of the
// marking ranges.
bool EquipManager::CheckInEquipSoulution(Guid guid) {
    for (const auto& [id, solution] : Instance()._solutions)
        if (MarksItems(id) && solution->Contain(guid)) return true;
    return false;
}

// The item is looked up by its guid here, so call this while it is still in the inventory. Weapons
// and runes leave each stored formation, cards only those above LastMainFormation: a card in
// formations 6 and 7 stays in 6.
bool EquipManager::ClearEquipSoulution(Guid guid, std::uint32_t nType) {
    for (const auto& [id, solution] : Instance()._solutions) {
        if (nType == ItemGenre::Card && id > LastMainFormation) solution->Remove(GetCharacterCard(guid));
        if (nType == ItemGenre::Weapon) solution->Remove(GetWeapon(guid));
        if (nType == ItemGenre::Rune) solution->Remove(Instance().GetRune(guid));
    }
    return false;
}

bool EquipManager::IsEquipSolutionEqual(const Solution& a, const Solution& b) {
    // Two nulls are equal; a null and a formation are not.
    return a && b ? a->IsEqual(*b) : a == b;
}

Solution EquipManager::CopyEquipSolution(int id) {
    // The girl test has a working copy of its own, so switching it on or off doesn't overwrite
    // what was being edited on the other side.
    Solution& copy = EquipManagerLocal::Is_GirlTest() ? EquipManagerLocal::_default : EquipSolution::_default;
    return CloneInto(copy, *GetEquipSolution(id));
}

Solution EquipManager::CopyEquipSolutionMercenary(int id, bool bReset) {
    const Solution source = GetEquipSolution(id);
    Solution& copy = EquipSolution::_mercenaryDefault.GetOrAdd(id);
    // The entry for an id is null on first use, so it is cloned then even without `bReset`.
    return copy && !bReset ? copy : CloneInto(copy, *source);
}

// The two single copies are overwritten with an empty formation, while the mercenary copies are
// dropped, so that the next request for an id clones its formation again.
void EquipManager::ClearWorkingCopies() {
    const EquipSolution empty(0);
    CloneInto(EquipSolution::_default, empty);
    CloneInto(EquipManagerLocal::_default, empty);
    EquipSolution::_mercenaryDefault.Clear();
}

Solution EquipManager::GetSingleSolution(int pvpId, int CurrId, bool noRune) {
    Solution target = GetEquipSolution(pvpId);
    if (HasCaptain(*target)) return nullptr;

    Solution source = GetEquipSolution(CurrId);
    // With `CurrId` 3, the first group comes from formation 3 if that has a captain, and otherwise
    // from formation 1, whether or not that has one.
    if (!HasCaptain(*source)) source = GetEquipSolution(FirstFormation);

    const auto from = source->GetGroup(0);
    const auto to = target->GetGroup(0);
    // Null is kept for the case that a captain was there already, so a missing group returns the
    // target unchanged.
    if (!from || !to) return target;

    from->Copy(to);
    // This has to follow the copy, so that it also takes off the runes that came with it.
    if (noRune) to->RemoveAllRune();
    return target;
}

Solution EquipManager::GetChickenSolution(const std::shared_ptr<CharacterCard>& card, int id) {
    // The formation's own id is shifted by SolutionBegin and so differs from the `id` passed in.
    auto solution = std::make_shared<EquipSolution>(id + Online::FightConfig::SolutionBegin);
    solution->GetGroup(0)->MainCharacterCard = card;
    return solution;
}
} // namespace Game
