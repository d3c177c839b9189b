/*
 * Lays out requests, answers and reports in which a nested data message often carries the payload
 * and the outer message adds type, ts and sign. Ids of roles, zones and servers are text here,
 * whereas gsproto carries roleid as a number. Answers pair a code with a message, but the type and
 * spelling of the code vary between them. As in Protocol Buffers, the number of a field identifies
 * it on the wire, so renumbering one breaks the exchange with a peer that keeps the old number.
 */
#pragma once
#include "protocol/ProtoMessage.h"

// The SDK's server: grants, phone binding, operators' commands, links, reports. Nothing here sends or receives these.
// Nobody forms or checks `sign`: connect no grant, kick or payment to them without that check.
namespace nrvsdk {
// One kind of item and its amount; SendMailReq in Payments.h nests it as well, so a change here
// alters both messages.
struct AddItemData : ProtoMessage {
    MESSAGE(AddItemData)
    REQUIRED(1, string, id)
    REQUIRED(2, int32, num)
};

// Names one role by text ids and lists what it gets. The list is repeated, so it may hold no
// entries at all.
struct AddItemInfo : ProtoMessage {
    MESSAGE(AddItemInfo)
    OPTIONAL(1, string, roleId)
    OPTIONAL(2, string, zoneId)
    OPTIONAL(3, string, serverId)
    OPTIONAL(4, string, channelId)
    REPEATED(5, AddItemData, items)
};

// 32
struct AddItemReq : ProtoMessage {
    // data is optional, so its presence has to be tested before the role or the items are read.
    MESSAGE(AddItemReq)
    OPTIONAL(1, AddItemInfo, data)
    OPTIONAL(2, string, type)
    OPTIONAL(3, string, ts)
    OPTIONAL(4, string, sign, Secret)
};

// 34
struct AddItemRsp : ProtoMessage {
    // Code and Msg are capitalised and Code is text, while GmKickRsp has a lower-case code that is
    // an int32.
    MESSAGE(AddItemRsp)
    REQUIRED(1, string, Code)
    REQUIRED(2, string, Msg)
};

// The payload of BindPhoneReq. Each field is optional, so a receiver must cope with a missing
// number or role.
struct BindPhoneData : ProtoMessage {
    MESSAGE(BindPhoneData)
    OPTIONAL(1, string, mobile, Secret)
    OPTIONAL(2, string, nrvAppId)
    OPTIONAL(3, string, channelId)
    OPTIONAL(4, string, deviceId, Secret)
    OPTIONAL(5, string, uid)
    OPTIONAL(6, string, serverId)
    OPTIONAL(7, string, zoneId)
    OPTIONAL(8, string, roleId)
    OPTIONAL(9, string, roleName)
};

// 39
struct BindPhoneReq : ProtoMessage {
    // Field numbers differ from AddItemReq: ts, sign and type are 2, 3 and 4 here, but 3, 4 and 2
    // there.
    MESSAGE(BindPhoneReq)
    OPTIONAL(1, BindPhoneData, data)
    OPTIONAL(2, string, ts)
    OPTIONAL(3, string, sign, Secret)
    OPTIONAL(4, string, type)
};

// 40
struct BindPhoneRsp : ProtoMessage {
    MESSAGE(BindPhoneRsp)
    REQUIRED(1, string, Code)
    REQUIRED(2, string, Msg)
};

// 19
struct GMOperateReq : ProtoMessage {
    // The command is a single bytes field, so its inner structure is not described by this layout
    // and has to be parsed separately.
    MESSAGE(GMOperateReq)
    OPTIONAL(1, bytes, json)
};

// 20
struct GMOperateRsp : ProtoMessage {
    MESSAGE(GMOperateRsp)
    OPTIONAL(1, bytes, json)
};

// 50
struct GmKickReq : ProtoMessage {
    // The order is role, zone, server; AddItemInfo has the same three first, but as optional
    // fields.
    MESSAGE(GmKickReq)
    REQUIRED(1, string, roleId)
    REQUIRED(2, string, zoneId)
    REQUIRED(3, string, serverId)
};

// 51
struct GmKickRsp : ProtoMessage {
    MESSAGE(GmKickRsp)
    REQUIRED(1, int32, code)
    REQUIRED(2, string, msg)
};

// 11
struct RegisterReq : ProtoMessage {
    // This id is a uint64, while the one in KeepAlive is an int32.
    MESSAGE(RegisterReq)
    REQUIRED(1, uint64, id)
};

// 21 and 22
struct KeepAlive : ProtoMessage {
    // Shares only its name with gsproto::KeepAlive, which carries an optional string; the
    // namespace keeps the two apart.
    MESSAGE(KeepAlive)
    REQUIRED(1, int32, id)
};

// One award for one role. Only time is a number; giftInfo is plain text whose format is not fixed
// here.
struct QuestionGiftData : ProtoMessage {
    MESSAGE(QuestionGiftData)
    OPTIONAL(1, string, roleId)
    OPTIONAL(2, string, serverId)
    OPTIONAL(3, string, zoneId)
    OPTIONAL(4, string, roleName)
    OPTIONAL(5, string, serverName)
    OPTIONAL(6, string, zoneName)
    OPTIONAL(7, string, partyName)
    OPTIONAL(8, string, channel)
    OPTIONAL(9, string, account, Secret)
    OPTIONAL(10, string, questionnaireId)
    OPTIONAL(11, string, giftInfo)
    OPTIONAL(12, string, groupId)
    OPTIONAL(13, int64, time)
};

// Wraps the awards in a list, so one message can serve many roles.
struct QuestionGift : ProtoMessage {
    MESSAGE(QuestionGift)
    REPEATED(1, QuestionGiftData, awardlist)
};

// 23
struct RealTImeDataOnline : ProtoMessage {
    MESSAGE(RealTImeDataOnline)
    REQUIRED(1, string, os)
    REQUIRED(2, string, dbname)
    REQUIRED(3, int32, online_num)
    REQUIRED(4, string, online_time)
};

// 24
struct RealTImeDataLogin : ProtoMessage {
    // Fields 1 to 5 match those of RealTImeDataFill and RealTImeDataCustom. From 6 on they part: 6
    // is stat_time here, paymoney in the second and roleid in the third.
    MESSAGE(RealTImeDataLogin)
    REQUIRED(1, string, os)
    REQUIRED(2, string, dbname)
    REQUIRED(3, string, channelcode)
    REQUIRED(4, string, accountid, Secret)
    REQUIRED(5, string, equdid, Secret)
    REQUIRED(6, string, stat_time)
    REQUIRED(7, string, roleid)
    REQUIRED(8, string, rolename)
    REQUIRED(9, string, mobilemodel)
    REQUIRED(10, string, idfa, Secret)
};

// 25
struct RealTImeDataFill : ProtoMessage {
    MESSAGE(RealTImeDataFill)
    REQUIRED(1, string, os)
    REQUIRED(2, string, dbname)
    REQUIRED(3, string, channelcode)
    REQUIRED(4, string, accountid, Secret)
    REQUIRED(5, string, equdid, Secret)
    REQUIRED(6, int32, paymoney)
    REQUIRED(7, int32, getgold)
    REQUIRED(8, string, stat_time)
    REQUIRED(9, string, roleid)
    REQUIRED(10, string, rolename)
    REQUIRED(11, string, mobilemodel)
    REQUIRED(12, string, idfa, Secret)
};

// 26
struct RealTImeDataCustom : ProtoMessage {
    // stat_time comes last, as 9; it is 6 in RealTImeDataLogin and 8 in RealTImeDataFill.
    MESSAGE(RealTImeDataCustom)
    REQUIRED(1, string, os)
    REQUIRED(2, string, dbname)
    REQUIRED(3, string, channelcode)
    REQUIRED(4, string, accountid, Secret)
    REQUIRED(5, string, equdid, Secret)
    REQUIRED(6, string, roleid)
    REQUIRED(7, int32, eventid)
    REQUIRED(8, string, msg)
    REQUIRED(9, string, stat_time)
};
} // namespace nrvsdk
