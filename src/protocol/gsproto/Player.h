#pragma once
#include "protocol/gsproto/Girls.h"
#include "protocol/gsproto/Items.h"

// The player's record and its changes, task values, levels and archive, calls between scripts and server.
namespace gsproto {
// How much the player has of one currency.
struct MoneyInfo : ProtoMessage {
    MESSAGE(MoneyInfo)
    REQUIRED(1, int32, id)
    REQUIRED(2, int32, curnum)
};

struct Level : ProtoMessage {
    MESSAGE(Level)
    REQUIRED(1, uint32, id) // chapter << 16 | index << 8 | difficulty
    REQUIRED(2, int32, star)
};

struct LevelList : ProtoMessage {
    MESSAGE(LevelList)
    REPEATED(1, Level, levels)
};

struct LimitInfo : ProtoMessage {
    MESSAGE(LimitInfo)
    REQUIRED(1, int32, id)
    REQUIRED(2, int32, curnum)
};

// What the player chose for showing to others.
struct VisitingCardData : ProtoMessage {
    MESSAGE(VisitingCardData)
    OPTIONAL(1, int32, visitingcardid)
    OPTIONAL(2, int32, playerlistskinid)
    OPTIONAL(3, int32, chatbubbleid)
};

// 1005: the whole record of a player who has just logged in.
struct PlayerNtf : ProtoMessage {
    MESSAGE(PlayerNtf)
    OPTIONAL(1, string, name)
    OPTIONAL(2, int32, level)
    OPTIONAL(3, int32, exp)
    OPTIONAL(4, int32, fightpower)
    REPEATED(5, MoneyInfo, moneyinfo)
    OPTIONAL(6, uint64, register_time)
    OPTIONAL(7, uint64, starttime)
    OPTIONAL(8, uint64, servertime) // seconds since 1970
    OPTIONAL(9, int32, serverzone)  // whole hours
    OPTIONAL(10, GirlList, girllist)
    REPEATED(11, FormationInfo, formationlist)
    OPTIONAL(12, LevelList, levellist)
    OPTIONAL(13, int32, headframe)
    REPEATED(14, LimitInfo, limitinfo)
    OPTIONAL(15, string, signinfo)
    REPEATED(16, uint32, exhibitionitem)
    OPTIONAL(17, uint32, chatchannelid)
    OPTIONAL(18, uint64, clubid) // 0 for none
    REPEATED(19, uint64, applyclubidlist)
    OPTIONAL(20, uint64, roleid)
    OPTIONAL(21, VisitingCardData, visitingCard)
    REPEATED(22, uint32, exhibitionweapon)
};

// 1029: changed values of the player, as pairs of type and value.
struct PlayerDataNtf : ProtoMessage {
    MESSAGE(PlayerDataNtf)
    REPEATED(1, int32, updatetype) // 1 level, 2 experience, 5 head frame, 6 club
    REPEATED(2, int64, updatevalue)
};

// 1032
struct MoneyUpdateNtf : ProtoMessage {
    MESSAGE(MoneyUpdateNtf)
    REQUIRED(1, MoneyInfo, info)
};

// 1022: calls a function of the server's scripts.
struct C2SCallReq : ProtoMessage {
    MESSAGE(C2SCallReq)
    REQUIRED(1, string, sFunction)
    OPTIONAL(2, string, sJsonParam)
    OPTIONAL(3, uint64, roleid)
    OPTIONAL(4, string, sParamStr) // filler of random length
};

// 1023
struct C2SCallRsp : ProtoMessage {
    MESSAGE(C2SCallRsp)
    OPTIONAL(1, string, sErrMsg)
};

// 1024: the server calls one of the commands that the client's scripts offer.
struct NtfS2CCall : ProtoMessage {
    MESSAGE(NtfS2CCall)
    REQUIRED(1, string, sFunction)
    OPTIONAL(2, string, sJsonParam)
};

struct TaskInt : ProtoMessage {
    MESSAGE(TaskInt)
    REQUIRED(1, uint32, id) // group << 16 | task
    REQUIRED(2, int32, value)
};

// 1027: new values of tasks, from the client.
struct TaskValueChangeReq : ProtoMessage {
    MESSAGE(TaskValueChangeReq)
    REPEATED(1, TaskInt, task)
};

// 1028: task values that changed.
struct TaskValueChangeRsp : ProtoMessage {
    MESSAGE(TaskValueChangeRsp)
    REPEATED(1, TaskInt, task)
};

struct TaskValueSyncReq : ProtoMessage {
    MESSAGE(TaskValueSyncReq)
};

// 1026: task values to take over.
struct TaskValueSyncRsp : ProtoMessage {
    MESSAGE(TaskValueSyncRsp)
    REPEATED(1, TaskInt, arr)
};

// 1114: an entry of the player's archive.
struct ZareData : ProtoMessage {
    MESSAGE(ZareData)
    REQUIRED(1, uint32, zareid)
};

// 1112: entries that the player has.
struct ZareList : ProtoMessage {
    MESSAGE(ZareList)
    REPEATED(1, ZareData, zaredata)
};

// 1116: empties the archive; the list says nothing.
struct ZareListClean : ProtoMessage {
    MESSAGE(ZareListClean)
    REPEATED(1, ZareData, zaredata)
};

// 1034: stars of levels that changed.
struct ChapterUpdateNtf : ProtoMessage {
    MESSAGE(ChapterUpdateNtf)
    REPEATED(1, Level, info)
};
} // namespace gsproto
