#pragma once
#include "protocol/ProtoMessage.h"

// Items, formations, and the best teams of a level.
namespace gsproto {
struct MiniSkill : ProtoMessage {
    MESSAGE(MiniSkill)
    REQUIRED(1, uint32, skillid)
    REQUIRED(2, uint32, skilllevel)
    OPTIONAL(3, int32, skilltype) // the slot that the skill fills, by the kind of item
};

// What is fitted into a weapon's four slots: guids, 0 for none.
struct WeaponRune : ProtoMessage {
    MESSAGE(WeaponRune)
    OPTIONAL(1, uint32, barrel)
    OPTIONAL(2, uint32, ammo)
    OPTIONAL(3, uint32, sight)
    OPTIONAL(4, uint32, grip)
};

struct BaseAttribute : ProtoMessage {
    MESSAGE(BaseAttribute)
    OPTIONAL(1, uint32, atype)
    OPTIONAL(2, int32, avalue)
};

// An item, and also its text form (the bytes in hexadecimal), which lacks `count`.
struct ItemInfo : ProtoMessage {
    MESSAGE(ItemInfo)
    REQUIRED(1, uint32, guid)  // its key in the player's inventory
    REQUIRED(2, uint32, genre) // 1 card, 2 weapon, 3 rune, 4 original item
    REQUIRED(3, uint32, detail)
    REQUIRED(4, uint32, particular)
    REQUIRED(5, uint32, level)
    REQUIRED(6, uint32, count)      // 0: the item is gone
    OPTIONAL(7, uint32, createtime) // by the server's clock
    OPTIONAL(8, uint32, enhancelevel)
    OPTIONAL(9, uint32, enhanceexp)
    OPTIONAL(10, uint32, breaklevel)
    REPEATED(11, MiniSkill, skillinfo)
    OPTIONAL(12, uint32, eatsame) // read by nobody
    OPTIONAL(13, uint32, lockon)
    OPTIONAL(14, uint32, flag)
    OPTIONAL(15, WeaponRune, weaponinlay)
    REPEATED(16, BaseAttribute, attrlist) // original items: three attributes, then levels of three slots
    OPTIONAL(17, uint32, ownguid)         // the weapon that carries this original item, or 0
    OPTIONAL(18, uint32, syncrate)
    OPTIONAL(19, uint32, refitnum)
};

// Names an item template.
struct GDPLItem : ProtoMessage {
    MESSAGE(GDPLItem)
    REQUIRED(1, uint32, genre)
    REQUIRED(2, uint32, detail)
    REQUIRED(3, uint32, particular)
    REQUIRED(4, uint32, level)
};

struct ItemList : ProtoMessage {
    MESSAGE(ItemList)
    REPEATED(1, ItemInfo, items)
};

// 1104: the inventory after a login, spread over several notices.
struct ItemNtf : ProtoMessage {
    MESSAGE(ItemNtf)
    REPEATED(1, ItemInfo, items)
    OPTIONAL(2, int32, itemnum) // of all these notices together
};

// 1031: changed items.
struct ItemUpdateNtf : ProtoMessage {
    MESSAGE(ItemUpdateNtf)
    REPEATED(1, ItemInfo, items)
};

// One girl of a formation. Items go by guid; 0 leaves a slot empty.
struct FightCard : ProtoMessage {
    MESSAGE(FightCard)
    REQUIRED(1, uint32, maincardguid)
    REPEATED(2, uint32, secondarycardguid) // by deputy slot
    OPTIONAL(3, uint32, usedcardguid)      // the card whose skill is used
    OPTIONAL(4, uint32, weaponguid)
    REPEATED(5, uint32, runeitem) // by rune slot
};

struct FormationInfo : ProtoMessage {
    MESSAGE(FormationInfo)
    REQUIRED(1, uint32, id)
    REPEATED(2, FightCard, fightcard)
    OPTIONAL(3, string, title) // absent: the old name stays
};

// 1033: a formation that changed.
struct FormationInfoUpdateNtf : ProtoMessage {
    MESSAGE(FormationInfoUpdateNtf)
    REQUIRED(1, FormationInfo, info)
};

// 1038: asks for the best teams of a level.
struct LvFirstSnapReq : ProtoMessage {
    MESSAGE(LvFirstSnapReq)
    REQUIRED(1, uint64, lvid)
};

// Names an item template; unlike GDPLItem, it may be incomplete.
struct SnapItemInfo : ProtoMessage {
    MESSAGE(SnapItemInfo)
    OPTIONAL(1, uint32, genre)
    OPTIONAL(2, uint32, detail)
    OPTIONAL(3, uint32, particular)
    OPTIONAL(4, uint32, level)
};

struct SnapFightCard : ProtoMessage {
    MESSAGE(SnapFightCard)
    OPTIONAL(1, SnapItemInfo, maincard)
    OPTIONAL(2, SnapItemInfo, weapon)
};

struct SnapSolution : ProtoMessage {
    MESSAGE(SnapSolution)
    OPTIONAL(1, uint64, timing)
    REPEATED(2, SnapFightCard, fightcard)
    OPTIONAL(3, uint64, eigenvalue)
};

// 1039
struct LvFirstSnapRsp : ProtoMessage {
    MESSAGE(LvFirstSnapRsp)
    OPTIONAL(1, uint64, lvid)
    REPEATED(2, SnapSolution, snapinfo)
    OPTIONAL(3, uint64, version)
};
} // namespace gsproto
