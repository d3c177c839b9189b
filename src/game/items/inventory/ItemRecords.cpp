/*
 * Copies a game server record into a card, weapon, part, rune or plain item, and writes the state
 * that cards and weapons share back into a record. Each function first copies the fields common to
 * its kind, then sorts the record's single skill list into the item's own slots, by skill type or,
 * for cards, by skill id. Cards and weapons end with a refresh, which has to come after the fields
 * are set. Lists are rebuilt rather than extended, so a newer record can be applied to the same
 * item.
 */
#include "game/items/inventory/ItemRecords.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"
#include "protocol/ProtoLists.h"
#include "protocol/gsproto/Items.h"

namespace Game::ItemRecords {
using gsproto::ItemInfo;
using Proto::NonNull;

namespace {
// A part's record lists three attributes that it has, then three that a recast offers. Each is of one of four kinds.
constexpr int PartAttributes = 3;
// The place in this table is the attribute kind of the record minus one: kind 1 goes to Attack,
// kind 4 to Break. Reordering the entries would give parts the wrong values.
constexpr int OriginalItem::*PartValues[] = {&OriginalItem::Attack, &OriginalItem::CritRate, &OriginalItem::AttSpeed,
                                             &OriginalItem::Break};
constexpr std::size_t AttributeKinds = std::size(PartValues);

// Leaves the count and enhancement level alone, since the kinds differ there: plain items and
// runes take both from the record, while a part's count is fixed.
void ApplyToAnyItem(const ItemInfo& record, BaseItem& item) {
    item.Guid = record.guid();
    item.CreateTime = record.createtime();
    item.LockOn = static_cast<int>(record.lockon());
    item.Flag = static_cast<int>(record.flag());
}

// Records name a card's skills by the ids of its template, also when a refit has replaced them.
void SetCardSkillLevel(CharacterCard& card, int skillId, int level) {
    // Read from the template and not through PassiveSkill1() and its like, which return a refit's
    // skill once there is one. The record's id would then match no slot.
    const auto info = card.TemplateInfo();
    const std::pair<int, int*> slots[] = {{info->PassiveSkill1, &card.PassiveSkillLevel},
                                          {info->PassiveSkill2, &card.PassiveSkillLevel2},
                                          {info->TacticalSkill, &card.TacticalSkillLevel},
                                          {info->TacticalSkill2, &card.TacticalSkill2Level},
                                          {info->ResistanceSkill, &card.ResistanceSkillLevel}};
    for (const auto& [id, slotLevel] : slots) {
        if (id != skillId) continue;
        *slotLevel = level;
        // An id that stands in two slots sets the level of the first one only, and is not looked
        // for among the captain skills.
        return;
    }

    const std::vector<int> captain = card.CaptainSkill();
    // Levels are stored by place in the captain list. The search ends at the first id of 0 or at
    // the end of the shorter list, so a long template list can't write past the levels.
    for (std::size_t i = 0; i < std::min(captain.size(), card.CaptainSkillLevel.size()) && captain[i] != 0; ++i)
        if (captain[i] == skillId) card.CaptainSkillLevel[i] = level;
}

// Replaces two parallel lists by the record's skills of one type.
void CollectSkills(const ItemInfo& record, SkillType type, std::vector<int>& ids, std::vector<int>& levels) {
    ids.clear();
    levels.clear();
    for (const auto& skill : NonNull(record.skillinfo())) {
        if (skill->skilltype() != type) continue;
        ids.push_back(static_cast<int>(skill->skillid()));
        levels.push_back(static_cast<int>(skill->skilllevel()));
    }
}

// Gives both lists exactly SkillSlots entries. Missing skills become id 0 at level 0, and surplus
// ones are cut off.
void FillWeaponSlots(const ItemInfo& record, SkillType type, std::vector<int>& ids, std::vector<int>& levels) {
    CollectSkills(record, type, ids, levels);
    ids.resize(WeaponItem::SkillSlots);
    levels.resize(WeaponItem::SkillSlots);
}

// Returns the values, by kind, of the three attributes from `first` on.
std::array<int, AttributeKinds> AttributeValues(const ItemInfo& record, int first) {
    std::array<int, AttributeKinds> values{};
    // The upper bound copes with short lists: from 3 on, a record with five attributes yields only
    // those at 3 and 4.
    for (int i = first; i < std::min(first + PartAttributes, record.attrlist_size()); ++i) {
        const auto& attribute = record.attrlist(i);
        // Empty entries and unknown kinds are skipped, which keeps the index inside the array. A
        // kind that is not listed stays 0, and of two entries of one kind the later wins. For
        // example, kind 2 with value 300 ends up in values[1], which is CritRate.
        if (attribute && attribute->atype() >= 1 && attribute->atype() <= AttributeKinds)
            values[attribute->atype() - 1] = attribute->avalue();
    }
    return values;
}
} // namespace

void ApplyToEquipItem(const ItemInfo& record, EquipItem& item) {
    ApplyToAnyItem(record, item);
    item.CurrExp = static_cast<int>(record.enhanceexp());
    item.SetBreakthroughLevel(static_cast<int>(record.breaklevel()));
    item.SetLevel(static_cast<int>(record.enhancelevel()));
}

// Holds the common fields only. Skills, sync rate, refits and fitted parts are not written, so the
// result can't rebuild a whole card or weapon.
ItemInfo OfEquipItem(const EquipItem& item) {
    ItemInfo record;
    record.set_guid(item.Guid);
    record.set_genre(item.G());
    record.set_detail(item.D());
    record.set_particular(item.P());
    record.set_level(item.L());
    record.set_createtime(item.CreateTime);
    record.set_enhancelevel(item.Level());
    record.set_enhanceexp(item.CurrExp);
    record.set_breaklevel(item.BreakthroughLevel());
    record.set_lockon(item.LockOn);
    record.set_flag(item.Flag);
    return record;
}

void ApplyToCard(const ItemInfo& record, CharacterCard& card) {
    ApplyToEquipItem(record, card);
    card.SyncRate = static_cast<int>(record.syncrate());
    // Must be set before the skill loop, because SetCardSkillLevel asks CaptainSkill(), whose
    // answer depends on the number of refits.
    card.RefitNum = static_cast<int>(record.refitnum());

    // The skill type is not looked at, as the id alone finds the slot. A slot that the record
    // doesn't mention keeps its level.
    for (const auto& skill : NonNull(record.skillinfo()))
        SetCardSkillLevel(card, static_cast<int>(skill->skillid()), static_cast<int>(skill->skilllevel()));
    // Comes last because the statistics depend on the sync rate, the refits and the first passive
    // skill's level, all set above.
    card.RefreshLevelInfo();
}

void ApplyToWeapon(const ItemInfo& record, WeaponItem& weapon) {
    ApplyToEquipItem(record, weapon);

    FillWeaponSlots(record, Passive, weapon.PassiveSkill, weapon.PassiveSkillLevel);
    FillWeaponSlots(record, Recast, weapon.RecastSkill, weapon.RecastSkillLevel);
    // Without a main skill in the record the old level stays.
    for (const auto& skill : NonNull(record.skillinfo()))
        if (skill->skilltype() == Main) weapon.MainSkillLevel = static_cast<int>(skill->skilllevel());

    // A record without fitted parts runs through the same assignments with an empty message, so
    // guids of an earlier record don't linger.
    const gsproto::WeaponRune fitted = record.weaponinlay() ? *record.weaponinlay() : gsproto::WeaponRune();
    weapon.BarrelGuid = static_cast<int>(fitted.barrel());
    weapon.AmmoGuid = static_cast<int>(fitted.ammo());
    weapon.SightGuid = static_cast<int>(fitted.sight());
    weapon.GripGuid = static_cast<int>(fitted.grip());
    weapon.RefreshParts();
}

void ApplyToPart(const ItemInfo& record, OriginalItem& part) {
    ApplyToAnyItem(record, part);
    part.OwnGuid = record.ownguid();
    // A part is a single piece; the record's own count is not used.
    part.SetCount(1);

    // All four values are overwritten, so an attribute that the record no longer lists drops to 0.
    const auto values = AttributeValues(record, 0);
    for (std::size_t kind = 0; kind < AttributeKinds; ++kind) part.*PartValues[kind] = values[kind];

    CollectSkills(record, Affix, part.OrgAffixType, part.OrgAffixLevel);
    // NewAffixLevel ends up four entries longer than NewAffixType. With two offered affixes,
    // entries 0 and 1 are their levels and entries 2 to 5 are Attack, CritRate, AttSpeed and
    // Break. Use the length of NewAffixType to find where the levels end.
    CollectSkills(record, NewAffix, part.NewAffixType, part.NewAffixLevel);
    // The screens find the offered attributes behind the levels of the offered affixes.
    std::ranges::copy(AttributeValues(record, PartAttributes), std::back_inserter(part.NewAffixLevel));

    // Reset first, since the loop writes only if the record has a special affix, and an earlier
    // one would otherwise remain.
    part.SpAffixType = 0;
    part.SpAffixLevel = 0;
    for (const auto& skill : NonNull(record.skillinfo())) {
        if (skill->skilltype() != SpecialAffix) continue;
        part.SpAffixType = static_cast<int>(skill->skillid());
        part.SpAffixLevel = static_cast<int>(skill->skilllevel());
    }
}

void ApplyToRune(const ItemInfo& record, RuneItem& rune) {
    ApplyToPlainItem(record, rune);
    rune.CurrExp = static_cast<int>(record.enhanceexp());
    rune.breakLevel = static_cast<int>(record.breaklevel());

    rune.SubSkillID.clear();
    rune.SubSkillLevel.clear();
    rune.runeMagic.Clear();
    for (const auto& skill : NonNull(record.skillinfo())) {
        const bool isRate = skill->skilltype() == RuneItem::RateSkillType;
        // Both kinds of skill are listed for the rune, but only rate skills are also passed to
        // UseRuneSkill.
        if (!isRate && skill->skilltype() != RuneOther) continue;

        rune.SubSkillID.push_back(static_cast<int>(skill->skillid()));
        rune.SubSkillLevel.push_back(static_cast<int>(skill->skilllevel()));
        if (isRate) rune.UseRuneSkill(rune.SubSkillID.back(), rune.SubSkillLevel.back());
    }
}

void ApplyToPlainItem(const ItemInfo& record, BaseItem& item) {
    ApplyToAnyItem(record, item);
    item.SetCount(record.count());
    item.EnhanceLevel = record.enhancelevel();
}
} // namespace Game::ItemRecords
