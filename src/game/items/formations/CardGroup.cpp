/*
 * Adds up what a girl's main card, weapon, deputies and runes give her, and manages the slots that
 * hold them. The statistics are computed anew on each call, so nothing needs updating when a slot
 * changes. Deputies and runes pass through WeightedSum, which looks at the main card's attribute.
 * Slots hold shared pointers: Copy shares the items, while GetInitCard builds separate ones from
 * the catalogue and fills in the levels that EquipManager has for the originals. The main card has
 * to be set before the setters accept deputies or runes.
 */
#include "game/items/formations/CardGroup.h"
#include "engine/reflect/Register.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"

namespace Game {
using namespace Engine;

namespace {
constexpr int DefaultMoveSpeed = 300;
constexpr float RuneValuesPerRate = 10000;

template <class Item>
using Slots = std::vector<std::shared_ptr<Item>>;

// Adds up one statistic of the items. Each counts with one of two factors, by whether it has the main card's attribute,
// and is cut to a whole number by itself.
template <class Item>
int WeightedSum(const Slots<Item>& slots, int (Item::*statistic)() const, const CardGroup::Card& mainCard,
                float sameFactor, float otherFactor) {
    int sum = 0;
    for (const auto& item : slots) {
        if (!item) continue;
        // Without a main card no item counts as the same, so all get `otherFactor`.
        const bool isSame = mainCard && item->AttributeType() == mainCard->AttributeType();
        // Cutting before adding can lose a fraction per item: two deputies with 333 at 0.3 give 99
        // + 99 = 198, not 199.
        sum += Cut((isSame ? sameFactor : otherFactor) * static_cast<float>(((*item).*statistic)()));
    }
    return sum;
}

int DeputySum(const CardGroup& group, int (CharacterCard::*statistic)() const) {
    return WeightedSum(group.DeputyCharacterCards, statistic, group.MainCharacterCard, CardGroup::SameRate,
                       CardGroup::NormalRate);
}

int RuneSum(const CardGroup& group, int (RuneItem::*statistic)() const) {
    return WeightedSum(group.Runes, statistic, group.MainCharacterCard, CardGroup::ExtraRate, 1);
}

// Turns ten-thousandths into fractions and adds them: 500 becomes 0.05. The main card's attribute
// plays no part here.
float RuneRate(const Slots<RuneItem>& runes, float RuneItem::TRuneMagic::*rate) {
    float sum = 0;
    for (const auto& rune : runes)
        if (rune) sum += rune->runeMagic.*rate / RuneValuesPerRate;
    return sum;
}

// Compares with the real number of slots, not with DeputyCardNum or RuneNum, since the slot lists
// are public and can be given another length.
template <class Item>
bool HasSlot(const Slots<Item>& slots, int idx) {
    return idx >= 0 && idx < std::ssize(slots);
}

// Works on its own copy of the list, so the group's slots stay. Positions in the result are no
// slot numbers: {null, a} becomes {a}.
template <class Item>
Slots<Item> Occupied(Slots<Item> slots) {
    std::erase(slots, nullptr);
    return slots;
}

template <class Item>
bool AnyItem(const Slots<Item>& slots, auto test) {
    return std::ranges::any_of(slots, [&](const auto& item) { return item && test(*item); });
}

// Returns a new item of the same template, or null if the catalogue no longer has that.
template <class Item>
std::shared_ptr<Item> NewLike(const Item& item) {
    // Only the four template numbers carry over; levels, skills and the rest are up to the caller.
    return ItemMgr::CreateItemAs<Item>(item.G(), item.D(), item.P(), item.L());
}

void CopySkillLevels(const CharacterCard& from, CharacterCard& to) {
    to.TacticalSkillLevel = from.TacticalSkillLevel;
    to.PassiveSkillLevel = from.PassiveSkillLevel;
    to.PassiveSkillLevel2 = from.PassiveSkillLevel2;
    to.ResistanceSkillLevel = from.ResistanceSkillLevel;
}

// A level is copied only if both cards have the same skill at the same place, as the two lists may
// differ. With owned {7, 9} and new {7, 8} just the first level moves over. A skill of 0 ends the
// list.
void CopyCaptainLevels(const CharacterCard& from, CharacterCard& to) {
    const std::vector<int> owned = from.CaptainSkill();
    const std::vector<int> skills = to.CaptainSkill();
    const std::size_t count =
        std::min({owned.size(), skills.size(), from.CaptainSkillLevel.size(), to.CaptainSkillLevel.size()});
    for (std::size_t i = 0; i < count && skills[i] != 0; ++i)
        if (skills[i] == owned[i]) to.CaptainSkillLevel[i] = from.CaptainSkillLevel[i];
}

// The copy isn't refreshed after it gets its skill levels: a deputy's skills add nothing to her statistics.
CardGroup::Card FightCopy(const CharacterCard& deputy) {
    auto copy = NewLike(deputy);
    if (!copy) return nullptr;

    // These are looked up by the guid of the original, as the copy is no item of the inventory.
    // Both are set before the level, and no RefreshLevelInfo follows as it does in GetMainCard, so
    // keep this order.
    copy->SyncRate = EquipManager::GetSyncRate(deputy.OwnedGuid());
    copy->RefitNum = EquipManager::GetRefit(deputy.OwnedGuid());
    copy->SetLevel(EquipManager::GetLevel(deputy.OwnedGuid()));
    copy->SetBreakthroughLevel(EquipManager::GetBreakLevel(deputy.OwnedGuid()));
    CopySkillLevels(deputy, *copy);
    return copy;
}

CardGroup::Rune FightCopy(const RuneItem& rune) {
    auto copy = NewLike(rune);
    if (!copy) return nullptr;

    copy->SetLevel(EquipManager::GetLevel(rune.OwnedGuid()));
    copy->breakLevel = EquipManager::GetBreakLevel(rune.OwnedGuid());
    copy->SubSkillID = rune.SubSkillID;
    copy->SubSkillLevel = rune.SubSkillLevel;
    copy->runeMagic = rune.runeMagic;
    return copy;
}

// Empty slots stay; an item that can't be copied leaves no slot.
template <class Item>
Slots<Item> FightCopies(const Slots<Item>& slots) {
    Slots<Item> copies;
    for (const auto& item : slots) {
        auto copy = item ? FightCopy(*item) : nullptr;
        // With {a, null, b} and an `a` that the catalogue lacks, the result is {null, b}: it is
        // shorter, and what follows moves forward.
        if (copy || !item) copies.push_back(std::move(copy));
    }
    return copies;
}
} // namespace

template <class Reader>
void CardGroup::DescribeMembers(Reader& d) {
    d.Constructor(Takes<>{});
    d.Constructor(Takes<Card, std::shared_ptr<WeaponItem>>{});
    MEMBERS(CardGroup, headframeId, MainCharacterCard, UseSkillCard, Weapon, DeputyCharacterCards, Runes)
    MEMBERS(CardGroup, GetMainAttack, GetDeputyAttack, GetWeaponAttack, GetRuneAttack, GetTotalAttack, GetMainDefence,
            GetDeputyDefence, GetWeaponDefence, GetRuneDefence, GetTotalDefence, GetMainHp, GetDeputyHp, GetWeaponHp,
            GetRuneHp, GetTotalHp, GetMainShield, GetDeputyShield, GetWeaponShield, GetRuneShield, GetTotalShield)
    MEMBERS(CardGroup, GetMoveSpeed, GetGirlBreakRate, GetTotalCritRate, GetTotalCritDamageRate, GetTotalHitRate,
            GetTotalRestrainRate, GetTotalRecoverRate, GetTotalDodgeRate)
    MEMBERS(CardGroup, SetDeputyCharacterCard, RemoveFromDeputyCard, Covering, RemoveAllDeputyCard, GetDeputyIdx,
            IsInDeputyCards, GirlIsInDeputyCards, WeaponTypeIsInDeputyCards, AttributeTypeIsInDeputyCards,
            ProTypeIsInDeputyCards, GetDeputyCardNum, SetRuneItem, RemoveFromRune, RemoveAllRune, GetRuneItemNum, Clear,
            IsEqual, Contain, GetWeapon, GetMainCard, GetInitCard, GetSubsidiarySkills)
    d.Member("Copy", &CardGroup::Copy, Defaults(nullptr));
    d.Member("GetDeputyCharacterCardCount", &CardGroup::GetDeputyCardNum);
    // Both forms share one script name, and Overload picks which of the C++ functions is meant:
    // with an index a single slot, without one the list of occupied slots.
    d.Member("GetDeputyCharacterCard", Overload<Card(int) const>(&CardGroup::GetDeputyCharacterCard));
    d.Member("GetDeputyCharacterCard", Overload<std::vector<Card>() const>(&CardGroup::GetDeputyCharacterCard));
    d.Member("GetRuneItem", Overload<Rune(int) const>(&CardGroup::GetRuneItem));
    d.Member("GetRuneItem", Overload<std::vector<Rune>() const>(&CardGroup::GetRuneItem));
    d.Constant("DeputyCardNum", DeputyCardNum);
    d.Constant("RuneNum", RuneNum);
    d.Constant("NormalRate", NormalRate);
    d.Constant("SameRate", SameRate);
    d.Constant("ExtraRate", ExtraRate);
}

REGISTER(CardGroup)

CardGroup::CardGroup(Card mainCard, std::shared_ptr<WeaponItem> weapon)
    : MainCharacterCard(std::move(mainCard)), Weapon(std::move(weapon)) {}

int CardGroup::GetMainAttack() const { return MainCharacterCard ? MainCharacterCard->Attack() : 0; }

int CardGroup::GetDeputyAttack() const { return DeputySum(*this, &CharacterCard::Attack); }

int CardGroup::GetWeaponAttack() const { return Weapon ? Weapon->baseAddAtk : 0; }

int CardGroup::GetRuneAttack() const { return RuneSum(*this, &RuneItem::AttackDamage); }

int CardGroup::GetTotalAttack() const {
    return GetMainAttack() + GetDeputyAttack() + GetWeaponAttack() + GetRuneAttack();
}

int CardGroup::GetMainDefence() const { return MainCharacterCard ? MainCharacterCard->Defense() : 0; }

int CardGroup::GetDeputyDefence() const { return DeputySum(*this, &CharacterCard::Defense); }

int CardGroup::GetWeaponDefence() const { return Weapon ? Weapon->baseAddDef : 0; }

int CardGroup::GetRuneDefence() const { return RuneSum(*this, &RuneItem::Defense); }

int CardGroup::GetTotalDefence() const {
    return GetMainDefence() + GetDeputyDefence() + GetWeaponDefence() + GetRuneDefence();
}

int CardGroup::GetMainHp() const { return MainCharacterCard ? MainCharacterCard->Hp() : 0; }

int CardGroup::GetDeputyHp() const { return DeputySum(*this, &CharacterCard::Hp); }

int CardGroup::GetWeaponHp() const { return Weapon ? Weapon->baseAddHp : 0; }

int CardGroup::GetRuneHp() const { return RuneSum(*this, &RuneItem::AddHp); }

int CardGroup::GetTotalHp() const { return GetMainHp() + GetDeputyHp() + GetWeaponHp() + GetRuneHp(); }

int CardGroup::GetMainShield() const { return MainCharacterCard ? MainCharacterCard->Shield() : 0; }

int CardGroup::GetDeputyShield() const { return DeputySum(*this, &CharacterCard::Shield); }

int CardGroup::GetWeaponShield() const { return Weapon ? Weapon->shield() : 0; }

int CardGroup::GetRuneShield() const { return RuneSum(*this, &RuneItem::Shield); }

int CardGroup::GetTotalShield() const {
    return GetMainShield() + GetDeputyShield() + GetWeaponShield() + GetRuneShield();
}

int CardGroup::GetMoveSpeed() const { return MainCharacterCard ? MainCharacterCard->MoveSpeed() : DefaultMoveSpeed; }

float CardGroup::GetGirlBreakRate() const {
    return MainCharacterCard ? MainCharacterCard->TemplateInfo()->BreakRate : 0;
}

float CardGroup::GetTotalCritRate() const { return RuneRate(Runes, &RuneItem::TRuneMagic::fCritRate); }

float CardGroup::GetTotalCritDamageRate() const { return RuneRate(Runes, &RuneItem::TRuneMagic::fCritDamageRate); }

float CardGroup::GetTotalHitRate() const { return RuneRate(Runes, &RuneItem::TRuneMagic::fHitRate); }

float CardGroup::GetTotalRestrainRate() const { return RuneRate(Runes, &RuneItem::TRuneMagic::fRestrainRate); }

float CardGroup::GetTotalRecoverRate() const { return RuneRate(Runes, &RuneItem::TRuneMagic::fRecoverRate); }

float CardGroup::GetTotalDodgeRate() const { return RuneRate(Runes, &RuneItem::TRuneMagic::fDodgeRate); }

CardGroup::Card CardGroup::GetDeputyCharacterCard(int idx) const {
    return HasSlot(DeputyCharacterCards, idx) ? DeputyCharacterCards[idx] : nullptr;
}

std::vector<CardGroup::Card> CardGroup::GetDeputyCharacterCard() const { return Occupied(DeputyCharacterCards); }

// Ignores a slot number out of range, and a card while there is no main card, without telling the
// caller. Null is accepted even then, so a slot can still be emptied.
void CardGroup::SetDeputyCharacterCard(int idx, const Card& card) {
    if (HasSlot(DeputyCharacterCards, idx) && (MainCharacterCard || !card)) DeputyCharacterCards[idx] = card;
}

// The card comes by value because a caller may pass one of the slots itself: a reference to it
// would turn null with the slot, and the loop would go on comparing with null.
void CardGroup::RemoveFromDeputyCard(Card card) {
    for (int slot = 0; slot < std::ssize(DeputyCharacterCards); ++slot) {
        if (DeputyCharacterCards[slot] != card) continue;

        DeputyCharacterCards[slot] = nullptr;
        // {a, b, c} without `a` becomes {b, c, null}, but {a, null, c} becomes {null, null, c}.
        // Behind the last slot the getter returns null, so no extra bounds check is needed.
        if (GetDeputyCharacterCard(slot + 1)) {
            Covering(slot);
            return;
        }
    }
}

void CardGroup::Covering(int i) {
    if (!HasSlot(DeputyCharacterCards, i)) return;
    // Whatever is in slot `i` is dropped, and the empty slot added at the end keeps the number of
    // slots the same: {a, b, c} with 1 becomes {a, c, null}.
    DeputyCharacterCards.erase(DeputyCharacterCards.begin() + i);
    DeputyCharacterCards.emplace_back();
}

void CardGroup::RemoveAllDeputyCard() { std::ranges::fill(DeputyCharacterCards, nullptr); }

int CardGroup::GetDeputyIdx(const Card& card) const {
    const auto slot = std::ranges::find(DeputyCharacterCards, card);
    // A null card would be found in the first empty slot, hence the test of `card`. Cards are
    // compared as pointers, so a copy of a deputy isn't found.
    return card && slot != DeputyCharacterCards.end() ? static_cast<int>(slot - DeputyCharacterCards.begin()) : -1;
}

bool CardGroup::IsInDeputyCards(const Card& card) const { return GetDeputyIdx(card) >= 0; }

bool CardGroup::GirlIsInDeputyCards(int girlIdx) const {
    return AnyItem(DeputyCharacterCards, [&](const CharacterCard& card) { return std::cmp_equal(card.D(), girlIdx); });
}

bool CardGroup::WeaponTypeIsInDeputyCards(int weaponType) const {
    return AnyItem(DeputyCharacterCards, [&](const CharacterCard& card) { return card.WeaponType() == weaponType; });
}

bool CardGroup::AttributeTypeIsInDeputyCards(emAttributeType attr) const {
    return AnyItem(DeputyCharacterCards, [&](const CharacterCard& card) { return card.AttributeType() == attr; });
}

bool CardGroup::ProTypeIsInDeputyCards(int pro) const {
    return AnyItem(DeputyCharacterCards, [&](const CharacterCard& card) { return card.RoleType() == pro; });
}

int CardGroup::GetDeputyCardNum() const { return static_cast<int>(GetDeputyCharacterCard().size()); }

CardGroup::Rune CardGroup::GetRuneItem(int idx) const { return HasSlot(Runes, idx) ? Runes[idx] : nullptr; }

std::vector<CardGroup::Rune> CardGroup::GetRuneItem() const { return Occupied(Runes); }

void CardGroup::SetRuneItem(int idx, const Rune& rune) {
    if (HasSlot(Runes, idx) && (MainCharacterCard || !rune)) Runes[idx] = rune;
}

// By value for the same reason as in RemoveFromDeputyCard: the slots are compared with `rune`
// while they are being emptied.
void CardGroup::RemoveFromRune(Rune rune) { std::ranges::replace(Runes, rune, nullptr); }

void CardGroup::RemoveAllRune() { std::ranges::fill(Runes, nullptr); }

int CardGroup::GetRuneItemNum() const { return static_cast<int>(GetRuneItem().size()); }

// Empties the slots but keeps their number, and leaves `headframeId` as it was.
void CardGroup::Clear() {
    UseSkillCard = nullptr;
    Weapon = nullptr;
    MainCharacterCard = nullptr;
    RemoveAllDeputyCard();
    RemoveAllRune();
}

// Both groups then share the items, so a level set through one shows in the other. `headframeId`
// isn't carried over.
std::shared_ptr<CardGroup> CardGroup::Copy(std::shared_ptr<CardGroup> group) const {
    if (!group) group = std::make_shared<CardGroup>();
    group->MainCharacterCard = MainCharacterCard;
    group->UseSkillCard = UseSkillCard;
    group->Weapon = Weapon;
    group->DeputyCharacterCards = DeputyCharacterCards;
    group->Runes = Runes;
    return group;
}

// `headframeId` doesn't count. Slot lists of different length are unequal even if the extra slots
// are empty.
bool CardGroup::IsEqual(const CardGroup& other) const {
    return MainCharacterCard == other.MainCharacterCard && UseSkillCard == other.UseSkillCard &&
           Weapon == other.Weapon && DeputyCharacterCards == other.DeputyCharacterCards && Runes == other.Runes;
}

bool CardGroup::Contain(std::uint32_t guid) const {
    const auto hasGuid = [guid](const BaseItem& item) { return item.OwnedGuid() == guid; };
    if (MainCharacterCard && hasGuid(*MainCharacterCard)) return true;
    if (Weapon && (hasGuid(*Weapon) || Weapon->CheckOriginalIn(guid))) return true;
    return AnyItem(DeputyCharacterCards, hasGuid) || AnyItem(Runes, hasGuid);
}

std::shared_ptr<WeaponItem> CardGroup::GetWeapon(bool bNew) {
    if (!Weapon) {
        // The default weapon is stored in the group, so this call changes the group, and later
        // calls find that weapon in place.
        if (MainCharacterCard && !bNew) Weapon = EquipManager::GetDefaultWeapon(MainCharacterCard->WeaponType());
        return Weapon;
    }
    if (!bNew) {
        Weapon->RefreshLevelInfo();
        return Weapon;
    }

    auto copy = NewLike(*Weapon);
    if (!copy) return nullptr;
    // The copy gets these four guids, but not the `parts` list.
    copy->BarrelGuid = Weapon->BarrelGuid;
    copy->AmmoGuid = Weapon->AmmoGuid;
    copy->SightGuid = Weapon->SightGuid;
    copy->GripGuid = Weapon->GripGuid;
    copy->SetBreakthroughLevel(EquipManager::GetBreakLevel(Weapon->OwnedGuid()));
    copy->SetLevel(EquipManager::GetLevel(Weapon->OwnedGuid()));
    return copy;
}

CardGroup::Card CardGroup::GetMainCard() const {
    auto copy = MainCharacterCard ? NewLike(*MainCharacterCard) : nullptr;
    if (!copy) return nullptr;

    const std::uint32_t guid = MainCharacterCard->OwnedGuid();
    copy->SetLevel(EquipManager::GetLevel(guid));
    copy->SetBreakthroughLevel(EquipManager::GetBreakLevel(guid));
    copy->RefitNum = EquipManager::GetRefit(guid);
    copy->SyncRate = EquipManager::GetSyncRate(guid);
    // CopySkillLevels leaves this one out, so it is copied for the main card alone.
    copy->TacticalSkill2Level = MainCharacterCard->TacticalSkill2Level;
    CopySkillLevels(*MainCharacterCard, *copy);
    CopyCaptainLevels(*MainCharacterCard, *copy);
    // Has to come last, so that the refresh takes in the sync rate, refit and skill levels set
    // after SetLevel.
    copy->RefreshLevelInfo();
    return copy;
}

// A main card with guid 0 isn't in the inventory, so there are no levels to look up and the group
// itself comes back, not a copy. shared_from_this needs a group that a shared_ptr holds and throws
// std::bad_weak_ptr otherwise.
std::shared_ptr<CardGroup> CardGroup::GetInitCard() {
    if (!MainCharacterCard || MainCharacterCard->OwnedGuid() == 0) return shared_from_this();

    auto copy = std::make_shared<CardGroup>(GetMainCard(), GetWeapon(/*bNew=*/true));
    // This card stays shared with the original group.
    copy->UseSkillCard = UseSkillCard;
    // Written straight into the lists, as SetDeputyCharacterCard would refuse the deputies if the
    // main card couldn't be copied.
    copy->DeputyCharacterCards = FightCopies(DeputyCharacterCards);
    copy->Runes = FightCopies(Runes);
    return copy;
}

SimpleDictionary<int, int> CardGroup::GetSubsidiarySkills() const {
    SimpleDictionary<int, int> skills;
    for (const Card& deputy : GetDeputyCharacterCard()) {
        const int skill = deputy->SubsidiarySkill();
        if (skill == 0) continue;

        // The reference points into the dictionary, so the assignment stores the level. Skill 7 at
        // level 2 from one deputy and at level 5 from another ends as 5.
        int& level = skills.GetOrAdd(skill);
        level = std::max(level, deputy->SubsidiarySkillLevel());
    }
    return skills;
}
} // namespace Game
