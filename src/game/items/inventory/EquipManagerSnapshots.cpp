/*
 * Writes weapons and character cards as hexadecimal text and makes new items from such text. On
 * the way out an item is copied into an ItemInfo record, which is serialized and turned into hex
 * digits. On the way in the text is decoded and parsed, and its levels and template are checked
 * before an item is created and the record applied to it. The writers give an empty string for
 * other kinds of item and the readers null for a text they refuse, so callers must test the
 * result.
 */
#include "engine/text/Text.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/inventory/ItemRecords.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "protocol/gsproto/Items.h"

namespace Game {
using gsproto::ItemInfo;

namespace {
// Snapshots come from other players. No real item is near this, and the statistics of one that is don't overflow.
constexpr std::uint32_t MaxSnapshotLevel = 10'000;

void AddSkill(ItemInfo& record, ItemRecords::SkillType type, int id, int level) {
    const auto skill = std::make_shared<gsproto::MiniSkill>();
    skill->set_skillid(id);
    skill->set_skilllevel(level);
    skill->set_skilltype(type);
    record.add_skillinfo(skill);
}

std::string SnapshotOf(const std::shared_ptr<BaseItem>& item) {
    if (const auto weapon = std::dynamic_pointer_cast<WeaponItem>(item))
        return Engine::Text::Hex(EquipManager::GetProtoItemInfo(weapon).Serialize());
    if (const auto card = std::dynamic_pointer_cast<CharacterCard>(item))
        return Engine::Text::Hex(EquipManager::GetProtoItemInfo(card).Serialize());
    return "";
}

bool HasPlausibleLevels(const ItemInfo& record) {
    const auto isPlausible = [](const auto& skill) { return skill->skilllevel() <= MaxSnapshotLevel; };
    return std::max({record.enhancelevel(), record.breaklevel(), record.refitnum()}) <= MaxSnapshotLevel &&
           std::ranges::all_of(record.skillinfo(), isPlausible);
}

// Reads the snapshot into `record` and returns a new item of its template, or null.
template <class Item>
std::shared_ptr<Item> CreateFromSnapshot(std::string_view text, ItemInfo& record) {
    // Snapshots lack the required field `count`.
    if (record.Read(EquipManager::GetBytes(text)) == ProtoMessage::eReading::Broken) return nullptr;
    // Has to precede the creation and the callers' casts: a skill level or refit number of at most
    // 10'000 fits an int.
    if (!HasPlausibleLevels(record)) return nullptr;
    if (!ItemMgr::IsItemExist(record.genre(), record.detail(), record.particular(), record.level())) return nullptr;

    auto item = ItemMgr::CreateItemAs<Item>(record.genre(), record.detail(), record.particular(), record.level());
    if (item) item->isFromSnapshot = true;
    return item;
}
} // namespace

std::string EquipManager::GetByteArrayByGuid(Guid guid) {
    if (const auto weapon = GetWeapon(guid)) return SnapshotOf(weapon);
    // A guid that is neither a weapon's nor a card's ends here as a null card, for which
    // SnapshotOf returns an empty string.
    return SnapshotOf(GetCharacterCard(guid));
}

std::string EquipManager::GetByteArrayByGDPL(Part g, Part d, Part p, Part l) {
    return SnapshotOf(ItemMgr::CreateItem(g, d, p, l));
}

ItemInfo EquipManager::GetProtoItemInfo(const std::shared_ptr<WeaponItem>& weapon) {
    if (!weapon) return {};

    ItemInfo record = ItemRecords::OfEquipItem(*weapon);
    if (weapon->MainSkillLevel > 0) AddSkill(record, ItemRecords::Main, weapon->MainSkill(), weapon->MainSkillLevel);
    // An entry carries no slot number, so a slot is known by its place among the passive skills.
    // Unused slots are therefore written too; skipping one would move the later skills forward
    // when GetWeaponByByteArray fills the slots in order.
    for (int slot = 0; slot < WeaponItem::SkillSlots; ++slot)
        AddSkill(record, ItemRecords::Passive, weapon->PassiveSkill.at(slot), weapon->PassiveSkillLevel.at(slot));
    return record;
}

ItemInfo EquipManager::GetProtoItemInfo(const std::shared_ptr<CharacterCard>& card) {
    if (!card) return {};

    ItemInfo record = ItemRecords::OfEquipItem(*card);
    record.set_syncrate(card->SyncRate);
    record.set_refitnum(card->RefitNum);

    const auto info = card->TemplateInfo();
    const auto add = [&](ItemRecords::SkillType type, int id, int level) {
        // Level 0 is still written here, unlike a weapon's main skill; only a negative level
        // leaves the skill out.
        if (level >= 0) AddSkill(record, type, id, level);
    };
    add(ItemRecords::Passive, info->PassiveSkill2, card->PassiveSkillLevel2);
    add(ItemRecords::Passive, info->PassiveSkill1, card->PassiveSkillLevel);
    add(ItemRecords::Tactical, info->TacticalSkill, card->TacticalSkillLevel);
    add(ItemRecords::Tactical, info->TacticalSkill2, card->TacticalSkill2Level);
    add(ItemRecords::Passive, info->ResistanceSkill, card->ResistanceSkillLevel);
    return record;
}

std::shared_ptr<CharacterCard> EquipManager::GetCharacterCardByByteArray(std::string_view text) {
    ItemInfo record;
    auto card = CreateFromSnapshot<CharacterCard>(text, record);
    if (card) ItemRecords::ApplyToCard(record, *card);
    return card;
}

std::shared_ptr<WeaponItem> EquipManager::GetWeaponByByteArray(std::string_view text) {
    ItemInfo record;
    auto weapon = CreateFromSnapshot<WeaponItem>(text, record);
    if (!weapon) return nullptr;

    ItemRecords::ApplyToEquipItem(record, *weapon);
    weapon->SyncRate = static_cast<int>(record.syncrate());
    weapon->RefitNum = static_cast<int>(record.refitnum());

    int slot = 0;
    for (const auto& skill : record.skillinfo()) {
        const int level = static_cast<int>(skill->skilllevel());
        if (skill->skilltype() == ItemRecords::Main) weapon->MainSkillLevel = level;
        if (skill->skilltype() != ItemRecords::Passive) continue;
        // One passive skill more than there are slots would be written past the end, so the whole
        // text is refused. Skills of other types take no slot.
        if (slot == WeaponItem::SkillSlots) return nullptr;

        weapon->PassiveSkill[slot] = static_cast<int>(skill->skillid());
        weapon->PassiveSkillLevel[slot] = level;
        ++slot;
    }
    weapon->RefreshLevelInfo();
    return weapon;
}

Engine::Bytes EquipManager::GetBytes(std::string_view text) {
    // Hex needs two digits a byte, so an odd last one is dropped: "0A1" becomes "0A", one byte of
    // value 10.
    text.remove_suffix(text.size() % 2);
    // Lower-case digits are refused like any other character, and the result is then no bytes at
    // all, not the part before the bad one.
    if (text.find_first_not_of("0123456789ABCDEF") != text.npos) return {};
    return Engine::Text::FromHex(text);
}
} // namespace Game
