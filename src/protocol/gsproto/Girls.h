#pragma once
#include "protocol/gsproto/Items.h"

// Girls, pledges, pets and gacha draws.
namespace gsproto {
struct GirlInfo : ProtoMessage {
    MESSAGE(GirlInfo)
    REQUIRED(1, uint32, girlid)
    REQUIRED(2, uint32, level)
    REQUIRED(3, uint32, exp)
    REQUIRED(4, uint32, modelid)
    OPTIONAL(5, uint32, moodvalue)
    OPTIONAL(6, uint32, vigor)
    OPTIONAL(7, uint32, flag)
};

struct GirlList : ProtoMessage {
    MESSAGE(GirlList)
    REPEATED(1, GirlInfo, girls)
};

// 1030: a girl that changed.
struct GirlDataNtf : ProtoMessage {
    MESSAGE(GirlDataNtf)
    REQUIRED(1, GirlInfo, girl)
};

struct PetInfo : ProtoMessage {
    MESSAGE(PetInfo)
    REQUIRED(1, uint32, petunique)  // the pet's own id
    REQUIRED(2, uint32, templateid) // its row in the configuration
    REQUIRED(3, uint32, level)
    REQUIRED(4, uint32, exp)
    REPEATED(5, MiniSkill, skilllist)
    OPTIONAL(6, int32, weaponstatus)
    OPTIONAL(7, uint32, talentpoint)
};

// 1063: pets that changed.
struct PetUpdateNtf : ProtoMessage {
    MESSAGE(PetUpdateNtf)
    REPEATED(1, PetInfo, pets)
};

// One draw and what it gave.
struct GachaInfo : ProtoMessage {
    MESSAGE(GachaInfo)
    REQUIRED(1, uint64, gachatime) // also the key of the draw
    REQUIRED(2, uint32, gachaid)
    REQUIRED(3, uint32, moneytype)
    REQUIRED(4, uint32, moneynum)
    REPEATED(5, GDPLItem, gachaitem)
    OPTIONAL(6, uint32, hedgepos)
};

// 1064: a new draw.
struct GachaUpdateNtf : ProtoMessage {
    MESSAGE(GachaUpdateNtf)
    REQUIRED(1, uint32, gachatype) // 1 cards, 2 weapons
    OPTIONAL(2, GachaInfo, gachainfo)
};

// A girl's pledge. No message carries it.
struct PldgeData : ProtoMessage {
    struct PldgeTaskData : ProtoMessage {
        MESSAGE(PldgeTaskData)
        OPTIONAL(1, uint32, id)
        OPTIONAL(2, uint32, count)
        OPTIONAL(3, uint32, status)
    };
    MESSAGE(PldgeData)
    REQUIRED(1, uint32, girlid)
    OPTIONAL(2, uint32, step)
    OPTIONAL(3, uint32, cardguid)
    OPTIONAL(4, uint32, rewardstep)
    REPEATED(5, PldgeTaskData, taskdatas)
};

// 1036: for all girls.
struct NoticeLive2dEnableLevel : ProtoMessage {
    MESSAGE(NoticeLive2dEnableLevel)
    REQUIRED(1, int32, level)
};

// 1037: for all girls.
struct NoticeLive2dHX : ProtoMessage {
    MESSAGE(NoticeLive2dHX)
    REQUIRED(1, bool, active)
};

// 1040: for one girl.
struct NoticeGirlEnableLevel : ProtoMessage {
    MESSAGE(NoticeGirlEnableLevel)
    OPTIONAL(1, int32, girlId)
    OPTIONAL(2, int32, level)
};

// 1041: for one girl.
struct NoticeGirlHX : ProtoMessage {
    MESSAGE(NoticeGirlHX)
    OPTIONAL(1, int32, girlId)
    OPTIONAL(2, bool, enable)
};
} // namespace gsproto
