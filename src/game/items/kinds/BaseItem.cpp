/*
 * Holds the behaviour common to items: taking a template, expiring by the server's clock and
 * keeping the marks in Flag. It also answers whether a weapon part is in use, and describes both
 * classes for reflection. Template casts elsewhere in the item classes are unchecked and lean on
 * Init, which never swaps in a template of another item type.
 */
#include "game/items/kinds/BaseItem.h"
#include "core/Logger.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/inventory/EquipManager.h"
#include "game/net/ServerStatus.h"

namespace Game {
namespace {
constexpr int NewFlag = 1 << 0;
// Stored the other way round than it is read: a set bit means seen, so an item with Flag 0 counts
// as having an unseen story.
constexpr int StorySeenFlag = 1 << 1;

// Changes one bit and keeps the others: flags 3 without flag 1 gives 2.
int WithFlag(int flags, int flag, bool isSet) { return isSet ? flags | flag : flags & ~flag; }
} // namespace

template <class Reader>
void BaseItem::DescribeMembers(Reader& d) {
    MEMBERS(BaseItem, Init, GetItemType, GetEquipType, Guid, CreateTime, EnhanceLevel, CloseLimit, LockOn, bSolution,
            bGet, bSame, Flag)
    PROPERTIES(BaseItem, TemplateInfo, G, D, P, L, Name, ColorFlag, ExpiredDelete, IsLimit, RealCount)
    d.Property("Count", &BaseItem::Count, &BaseItem::SetCount);
    d.Property("bNew", &BaseItem::bNew, &BaseItem::SetNew);
    d.Property("bStoryNew", &BaseItem::bStoryNew, &BaseItem::SetStoryNew);
    // These properties are read from the template at each access, so they change as soon as Init
    // takes another one.
    d.Property("LimitTime", &BaseItem::FromTemplate<&ItemBaseInfo::LimitTime>);
    d.Property("Icon", &BaseItem::FromTemplate<&ItemBaseInfo::IconId>);
    d.Property("ExtParam1", &BaseItem::FromTemplate<&ItemBaseInfo::ExtParam1>);
    d.Property("ExtParam2", &BaseItem::FromTemplate<&ItemBaseInfo::ExtParam2>);
    d.Property("ExtParam3", &BaseItem::FromTemplate<&ItemBaseInfo::ExtParam3>);
    d.Property("ShowType", &BaseItem::FromTemplate<&ItemBaseInfo::ShowType>);
    d.Property("TagIcon", &BaseItem::FromTemplate<&ItemBaseInfo::TagIcon>);
    d.Property("SellPrice", &BaseItem::FromTemplate<&ItemBaseInfo::SellingPrice>);
    d.Property("DisableDropWay", &BaseItem::FromTemplate<&ItemBaseInfo::DisableDropWay>);
}

template <class Reader>
void OriginalItem::DescribeMembers(Reader& d) {
    MEMBERS(OriginalItem, Attack, CritRate, AttSpeed, Break, OrgAffixType, OrgAffixLevel, NewAffixType, NewAffixLevel,
            SpAffixType, SpAffixLevel, OwnGuid)
    PROPERTIES(OriginalItem, TemplateInfo, Rarity)
    d.Member("GetUsingState", &OriginalItem::GetUsingState);
}

REGISTER(BaseItem, OriginalItem)

void BaseItem::Init(Part g, Part d, Part p, Part l) {
    auto info = ItemMgr::GetItemInfo(g, d, p, l);
    // An unknown id leaves the item with the template it was constructed with.
    if (!info) return;

    if (info->GetItemType() == GetItemType())
        itemTemplate = std::move(info);
    else
        Logger::Error("item {0} can't become {1}, which is of another type", itemTemplate->StrID(), info->StrID());
}

bool BaseItem::IsLimit() const {
    // A limit below 1 means that the item never expires.
    if (itemTemplate->LimitTime < 1 || CloseLimit) return false;
    // The sum is made in 64 bits, as a creation time near the end of the 32-bit range would wrap
    // and look long past. An item created at 1000 with a limit of 60 still counts at 1060 and has
    // expired at 1061.
    return std::uint64_t{CreateTime} + itemTemplate->LimitTime < ServerStatus::Timestamp();
}

bool BaseItem::bNew() const { return Flag & NewFlag; }

void BaseItem::SetNew(bool value) { Flag = WithFlag(Flag, NewFlag, value); }

bool BaseItem::bStoryNew() const { return !(Flag & StorySeenFlag); }

void BaseItem::SetStoryNew(bool value) { Flag = WithFlag(Flag, StorySeenFlag, !value); }

bool OriginalItem::GetUsingState(std::uint32_t guid) {
    const auto part = EquipManager::GetOriginal(guid);
    // OwnGuid alone is not enough: a part that names a weapon the player doesn't have counts as
    // unused.
    return part && part->OwnGuid != 0 && EquipManager::GetWeapon(part->OwnGuid);
}

std::shared_ptr<OriginalTemplateInfo> OriginalItem::TemplateInfo() const {
    return std::static_pointer_cast<OriginalTemplateInfo>(itemTemplate);
}
} // namespace Game
