#pragma once
#include "protocol/ProtoMessage.h"

// What a player brings into an online fight.
namespace pvpproto {
// `g`, `d`, `p`, `l` name the item template, here and below; `d` is the girl.
struct CardInfo : ProtoMessage {
    MESSAGE(CardInfo)
    OPTIONAL(1, uint32, g)
    OPTIONAL(2, uint32, d)
    OPTIONAL(3, uint32, p)
    OPTIONAL(4, uint32, l)
    OPTIONAL(5, uint32, level)
    OPTIONAL(6, uint32, breaklevel)
    OPTIONAL(7, uint32, lv1) // levels of her four skills
    OPTIONAL(8, uint32, lv2)
    OPTIONAL(9, uint32, lv3)
    OPTIONAL(10, uint32, lv4)
    OPTIONAL(11, uint32, syncrate)
    OPTIONAL(12, uint32, refitnum)
};

// Lists of pairs; use only what both lists of a pair hold.
struct WeaponPartInfo : ProtoMessage {
    MESSAGE(WeaponPartInfo)
    REPEATED(1, uint32, attributeType) // 1 attack, 2 critical rate, 3 attack speed, 4 break
    REPEATED(2, uint32, attributeVal)
    REPEATED(3, uint32, affixType)
    REPEATED(4, uint32, affixPoint)
};

struct WeaponInfo : ProtoMessage {
    MESSAGE(WeaponInfo)
    OPTIONAL(1, uint32, g)
    OPTIONAL(2, uint32, d)
    OPTIONAL(3, uint32, p)
    OPTIONAL(4, uint32, l)
    OPTIONAL(5, uint32, level)
    OPTIONAL(6, uint32, breaklevel)
    OPTIONAL(7, uint32, lv1)
    OPTIONAL(8, uint32, lv2)
    OPTIONAL(9, WeaponPartInfo, part1)
    OPTIONAL(10, WeaponPartInfo, part2)
    OPTIONAL(11, WeaponPartInfo, part3)
    OPTIONAL(12, WeaponPartInfo, part4)
};

struct RuneInfo : ProtoMessage {
    MESSAGE(RuneInfo)
    OPTIONAL(1, uint32, g)
    OPTIONAL(2, uint32, d)
    OPTIONAL(3, uint32, p)
    OPTIONAL(4, uint32, l)
    OPTIONAL(5, uint32, level)
    REPEATED(6, uint32, skills) // with level and type at the same place of the next two lists
    REPEATED(7, uint32, skilllevels)
    REPEATED(8, uint32, skillTypes)
    OPTIONAL(9, uint32, breaklevel)
};

struct SuitInfo : ProtoMessage {
    MESSAGE(SuitInfo)
    OPTIONAL(1, uint32, bodyId)
    OPTIONAL(2, uint32, hairId)
    OPTIONAL(3, uint32, cloakId)
};

// A girl with all that she brings. Without a main card she stays away.
struct CardGroup : ProtoMessage {
    MESSAGE(CardGroup)
    OPTIONAL(1, CardInfo, maincard)
    OPTIONAL(2, uint32, usedskill)
    OPTIONAL(3, WeaponInfo, weapon)
    OPTIONAL(4, CardInfo, deputy1)
    OPTIONAL(5, CardInfo, deputy2)
    OPTIONAL(6, CardInfo, deputy3)
    OPTIONAL(7, RuneInfo, rune1)
    OPTIONAL(8, RuneInfo, rune2)
    OPTIONAL(9, RuneInfo, rune3)
    OPTIONAL(10, RuneInfo, rune4)
    OPTIONAL(11, RuneInfo, rune5)
    OPTIONAL(12, RuneInfo, rune6)
    OPTIONAL(13, SuitInfo, suit)
};

// A loadout.
struct EquipSolution : ProtoMessage {
    MESSAGE(EquipSolution)
    REPEATED(1, CardGroup, groups)
    OPTIONAL(2, uint32, teampower)
    OPTIONAL(3, int32, headframe)
    OPTIONAL(4, int32, girl) // the girl shown for the player
    OPTIONAL(5, int32, solutionId)
    OPTIONAL(6, uint32, zan)
    OPTIONAL(7, int32, state)
    REPEATED(8, uint64, blackList)
    OPTIONAL(9, int32, activityId)
    REPEATED(10, uint32, fightBuffList) // buffs of pets
    OPTIONAL(11, uint32, pvpZan)
};

// A player of a room.
struct PlayerInfo : ProtoMessage {
    MESSAGE(PlayerInfo)
    OPTIONAL(1, uint32, index) // in the room, from 1
    OPTIONAL(2, string, name)
    OPTIONAL(4, uint32, camp)
    OPTIONAL(5, EquipSolution, solution)
    OPTIONAL(6, uint64, roleId)
    OPTIONAL(7, uint32, code, Secret) // proves to the room server who sends; show it to nobody
    OPTIONAL(8, uint64, serverid)     // 0: a robot
    OPTIONAL(9, uint32, level)
};

// A member of a team.
struct PlayerBaseInfo : ProtoMessage {
    MESSAGE(PlayerBaseInfo)
    OPTIONAL(1, string, name)
    OPTIONAL(2, uint32, level)
    OPTIONAL(3, EquipSolution, solution)
    OPTIONAL(4, uint64, roleId)
    OPTIONAL(5, bool, ready)
    OPTIONAL(6, bool, IsInFormation)
};

// All players of a room.
struct PlayerList : ProtoMessage {
    MESSAGE(PlayerList)
    REPEATED(1, PlayerInfo, list)
};
} // namespace pvpproto
