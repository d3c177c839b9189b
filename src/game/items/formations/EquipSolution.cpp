/*
 * Searches, rearranges, edits and copies the list of card groups that makes up a formation.
 * Look-ups go through FindGroup and edits across the list through ForEachGroup, which both skip
 * null entries, so their callbacks can take a real group for granted. SetCaptain, ChangePosition
 * and ReadReasonableGroups move the group objects within the list, while Fixed moves their
 * contents; this matters to code that holds on to a group.
 */
#include "game/items/formations/EquipSolution.h"
#include "engine/reflect/Register.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/inventory/EquipManagerLocal.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"

namespace Game {
using namespace Engine;

namespace {
// The highest index, not a count: indexes 0 to 3 can be replaced, provided the list is that long.
// With the usual three groups, index 3 is refused.
constexpr int MaxReplaceableGroup = 3;
constexpr int MaxGroups = 100;

// Accepts a null group, so the result of GetGroup can be passed in without a check.
bool IsUsed(const EquipSolution::Group& group) { return group && group->MainCharacterCard; }

bool IsLedBy(const CardGroup& group, int girlId) {
    // Compares by value across signedness, so a negative id can't match an unsigned number through
    // conversion.
    return group.MainCharacterCard && std::cmp_equal(group.MainCharacterCard->D(), girlId);
}
} // namespace

template <class Reader>
void EquipSolution::DescribeMembers(Reader& d) {
    d.Constructor(Takes<int>{});
    d.Constant("GROUP_SIZE", GROUP_SIZE);
    MEMBERS(EquipSolution, _default, _mercenaryDefault, Id, Name, GetGroup, SetGroup, SetGroupSize, ReadGroups,
            ReadReasonableGroups, SetCaptain, ChangePosition, Fixed, GetDeputyCardGroup, GetCardGroup, GetRuneCardGroup,
            GetWeaponGroup, GirlBeUsedGroup, GirlBeUsed, Contain, GetDeputyCardGroupPos, GetCardGroupIndex,
            GetMainCardCount, IsValid, RemoveMainCard, Clone, Copy, IsEqual)
    d.Member("ClearMainCard", &EquipSolution::ClearMainCard, Defaults(nullptr));
    // Overloaded functions are registered one by one with their signature, since the bare name
    // would be ambiguous.
    d.Member("GetMainCardGroup", Overload<Group(int) const>(&EquipSolution::GetMainCardGroup));
    d.Member("GetMainCardGroup", Overload<Group(const Card&) const>(&EquipSolution::GetMainCardGroup));
    d.Member("Remove", Overload<void(Card)>(&EquipSolution::Remove));
    d.Member("Remove", Overload<void(Weapon)>(&EquipSolution::Remove));
    d.Member("Remove", Overload<void(Rune)>(&EquipSolution::Remove));
}

REGISTER(EquipSolution)

std::shared_ptr<EquipSolution> EquipSolution::_default = std::make_shared<EquipSolution>(0);
SimpleDictionary<int, std::shared_ptr<EquipSolution>> EquipSolution::_mercenaryDefault;

EquipSolution::EquipSolution(int id) : Id(id) { SetGroupSize(GROUP_SIZE); }

EquipSolution::Group EquipSolution::FindGroup(auto test) const {
    // The null check stands before the test, which receives a reference.
    const auto found = std::ranges::find_if(Groups, [&](const Group& group) { return group && test(*group); });
    return found == Groups.end() ? nullptr : *found;
}

void EquipSolution::ForEachGroup(auto change) {
    for (const Group& group : Groups)
        if (group) change(*group);
}

EquipSolution::Group EquipSolution::GetGroup(int idx) const {
    return idx >= 0 && idx < std::ssize(Groups) ? Groups[idx] : nullptr;
}

bool EquipSolution::SetGroup(int idx, const Group& group) {
    if (!group || idx < 0 || idx > MaxReplaceableGroup || idx >= std::ssize(Groups)) return false;
    Groups[idx] = group;
    return true;
}

void EquipSolution::SetGroupSize(int size) {
    Groups.clear();
    // Makes a separate object for each position; one shared group would show the same cards
    // everywhere. A size of 150 gives 100 groups, and zero or less leaves the list empty.
    for (int i = 0; i < std::min(size, MaxGroups); ++i) Groups.push_back(std::make_shared<CardGroup>());
}

std::vector<EquipSolution::Group>& EquipSolution::ReadReasonableGroups() {
    // A group without a main card goes even if it still holds other items. The list is padded but
    // never cut: '-1-' becomes '1--', while '1231' keeps its four groups.
    std::erase_if(Groups, std::not_fn(IsUsed));
    while (Groups.size() < GROUP_SIZE) Groups.push_back(std::make_shared<CardGroup>());
    return Groups;
}

void EquipSolution::SetCaptain(int idx) {
    // Rotating keeps the order of the groups that move back: index 2 turns '123' into '312', where
    // a swap would give '321'. An index outside the list does nothing.
    if (IsUsed(GetGroup(idx))) std::rotate(Groups.begin(), Groups.begin() + idx, Groups.begin() + idx + 1);
}

bool EquipSolution::ChangePosition(int a, int b) {
    if (!IsUsed(GetGroup(a)) || !IsUsed(GetGroup(b))) return false;
    std::swap(Groups[a], Groups[b]);
    return true;
}

void EquipSolution::Fixed() {
    // Fills each gap from the next used group. For '-1-2', group 1 moves to 0 giving '1--2', then
    // group 3 moves to 1 giving '12--', and the search from 2 finds nothing and ends the work.
    for (auto gap = Groups.begin(); gap != Groups.end(); ++gap) {
        if (IsUsed(*gap)) continue;
        const auto next = std::find_if(gap, Groups.end(), IsUsed);
        if (next == Groups.end()) return;

        *gap = (*next)->Copy(*gap);
        (*next)->Clear();
    }
}

EquipSolution::Group EquipSolution::GetMainCardGroup(int nD) const {
    return FindGroup([&](const CardGroup& group) { return IsLedBy(group, nD); });
}

EquipSolution::Group EquipSolution::GetMainCardGroup(const Card& card) const {
    // Without the check on the card, null would match the first group that has no main card.
    return FindGroup([&](const CardGroup& group) { return card && group.MainCharacterCard == card; });
}

EquipSolution::Group EquipSolution::GetDeputyCardGroup(const Card& card) const {
    return FindGroup([&](const CardGroup& group) { return group.IsInDeputyCards(card); });
}

EquipSolution::Group EquipSolution::GetCardGroup(const Card& card) const {
    if (!card) return nullptr;
    return FindGroup(
        [&](const CardGroup& group) { return group.MainCharacterCard == card || group.IsInDeputyCards(card); });
}

EquipSolution::Group EquipSolution::GetRuneCardGroup(const Rune& rune) const {
    // A null rune must not match an empty rune slot.
    return FindGroup([&](const CardGroup& group) { return rune && std::ranges::count(group.Runes, rune) > 0; });
}

EquipSolution::Group EquipSolution::GetWeaponGroup(const Weapon& item) const {
    if (!item) return nullptr;
    // Outside the girl test the very same weapon object is required; another one of its template
    // doesn't match.
    if (!EquipManagerLocal::Is_GirlTest())
        return FindGroup([&](const CardGroup& group) { return group.Weapon == item; });

    const std::uint64_t templateId = item->TemplateInfo()->TemplateId();
    return FindGroup([&](const CardGroup& group) {
        return group.Weapon && group.Weapon->TemplateInfo()->TemplateId() == templateId;
    });
}

bool EquipSolution::Contain(std::uint32_t guid) const {
    return FindGroup([&](const CardGroup& group) { return group.Contain(guid); }) != nullptr;
}

int EquipSolution::GetDeputyCardGroupPos(const Group& group, const Card& card) const {
    return group ? group->GetDeputyIdx(card) : -1;
}

int EquipSolution::GetCardGroupIndex(const Group& group) const {
    const auto found = std::ranges::find(Groups, group);
    // The list may contain null entries, so a null group could be found there; the check makes it
    // 0 as well. Callers who must tell "first" from "not found" have to check beforehand.
    return group && found != Groups.end() ? static_cast<int>(found - Groups.begin()) : 0;
}

int EquipSolution::GetMainCardCount() const { return static_cast<int>(std::ranges::count_if(Groups, IsUsed)); }

// The card is taken by value because a caller may pass a group's own MainCharacterCard. Clearing
// that group would empty a reference, and the remaining groups would be compared with null.
void EquipSolution::Remove(Card card) {
    // Null equals the main card of an empty group and would clear whatever else that group holds.
    if (!card) return;
    ForEachGroup([&](CardGroup& group) {
        if (group.MainCharacterCard == card)
            group.Clear();
        else
            group.RemoveFromDeputyCard(card);
    });
}

void EquipSolution::Remove(Weapon weapon) {
    ForEachGroup([&](CardGroup& group) {
        if (group.Weapon == weapon) group.Weapon = nullptr;
    });
}

void EquipSolution::Remove(Rune rune) {
    ForEachGroup([&](CardGroup& group) { group.RemoveFromRune(rune); });
}

void EquipSolution::RemoveMainCard(int nD) {
    ForEachGroup([&](CardGroup& group) {
        if (IsLedBy(group, nD)) group.Clear();
    });
}

void EquipSolution::ClearMainCard(const Card& card, const Group& except) {
    if (!card) return;
    // Read before the loop, since clearing a group may reset the pointer that `card` refers to.
    const int girlId = static_cast<int>(card->D());
    ForEachGroup([&](CardGroup& group) {
        if (&group != except.get() && IsLedBy(group, girlId)) group.Clear();
    });
}

std::shared_ptr<EquipSolution> EquipSolution::Clone(const EquipSolution& other) {
    // Cloning from itself would clear the groups before they are copied. Like the return below,
    // this needs the formation to be owned by a shared_ptr.
    if (&other == this) return shared_from_this();

    Id = other.Id;
    Name = other.Name;
    Groups.clear();
    // Null entries are carried over, so the positions stay the same.
    for (const Group& group : other.Groups) Groups.push_back(group ? group->Copy(nullptr) : nullptr);
    return shared_from_this();
}

std::shared_ptr<EquipSolution> EquipSolution::Copy(const EquipSolution& solution) {
    auto copy = std::make_shared<EquipSolution>(solution.Id);
    // Copies into the empty groups that the constructor made, and leaves out those past the third:
    // '1231' gives '123'.
    for (int i = 0; i < GROUP_SIZE; ++i)
        if (const Group group = solution.GetGroup(i)) group->Copy(copy->Groups[i]);
    return copy;
}

bool EquipSolution::IsEqual(const EquipSolution& other) const {
    // Compares contents when both groups exist. Two nulls are equal, but null and an empty group
    // are not.
    const auto holdSameItems = [](const Group& a, const Group& b) { return a && b ? a->IsEqual(*b) : a == b; };
    return Id == other.Id && Name == other.Name && std::ranges::equal(Groups, other.Groups, holdSameItems);
}
} // namespace Game
