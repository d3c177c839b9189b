/*
 * Lays out queries and their answers: a request names an account, a role or a session, and the
 * answer returns a code, a message and, in most cases, the data found. Account searches return
 * lists, while a role or session lookup returns at most one nested record. Ids are text
 * throughout. The code is an int32 in the search answers but a string in VerifySessionResp, so
 * shared result handling has to cover both.
 */
#pragma once
#include "protocol/ProtoMessage.h"

// The SDK's server: looking up accounts, roles and logs; verifying a session.
namespace nrvsdk {
// 35
struct SearchAccountReq : ProtoMessage {
    // Only the account is required; zoneId and serverId may be left out, so the receiver must
    // handle a search without them.
    MESSAGE(SearchAccountReq)
    REQUIRED(1, string, account, Secret)
    OPTIONAL(2, string, zoneId)
    OPTIONAL(3, string, serverId)
};

// One role found for the account. An account with roles in two zones can thus give two entries,
// told apart by zoneId, serverId and roleId.
struct SearchAccountData : ProtoMessage {
    MESSAGE(SearchAccountData)
    REQUIRED(1, string, zoneId)
    REQUIRED(2, string, serverId)
    REQUIRED(3, string, roleId)
    REQUIRED(4, string, roleName)
};

// 36
struct SearchAccountRsp : ProtoMessage {
    // An empty data list is a valid message, so code and msg are needed to tell a failure from a
    // search without hits.
    MESSAGE(SearchAccountRsp)
    REQUIRED(1, int32, code)
    REQUIRED(2, string, msg)
    REPEATED(3, SearchAccountData, data)
};

// 41
struct SearchAccountByRoleReq : ProtoMessage {
    // Searches by the role's name instead of its id, so the answer has room for several matches.
    MESSAGE(SearchAccountByRoleReq)
    REQUIRED(1, string, rolename)
    OPTIONAL(2, string, zoneId)
    OPTIONAL(3, string, serverId)
};

// The first four fields equal those of SearchAccountData in name, number and type. The account
// name is added because this search starts from the role.
struct SearchAccountRoleData : ProtoMessage {
    MESSAGE(SearchAccountRoleData)
    REQUIRED(1, string, zoneId)
    REQUIRED(2, string, serverId)
    REQUIRED(3, string, roleId)
    REQUIRED(4, string, roleName)
    REQUIRED(5, string, accountname, Secret)
    OPTIONAL(6, int32, level)
    OPTIONAL(7, int32, viplevel)
    OPTIONAL(8, int32, power)
};

// 42
struct SearchAccountByRoleRsp : ProtoMessage {
    MESSAGE(SearchAccountByRoleRsp)
    REQUIRED(1, int32, code)
    REQUIRED(2, string, msg)
    REPEATED(3, SearchAccountRoleData, data)
};

// 43
struct SearchLogReq : ProtoMessage {
    // Times, page and num are strings, so the receiver has to parse them and deal with text that
    // does not convert. All eight fields are required, including the paging.
    MESSAGE(SearchLogReq)
    REQUIRED(1, string, actionid)
    REQUIRED(2, string, zoneId)
    REQUIRED(3, string, serverId)
    REQUIRED(4, string, roleId)
    REQUIRED(5, string, starttime)
    REQUIRED(6, string, endtime)
    REQUIRED(7, string, page)
    REQUIRED(8, string, num)
};

// 44
struct SearchLogRsp : ProtoMessage {
    // Each entry is one unstructured string, and the answer has no total or page field.
    MESSAGE(SearchLogRsp)
    REQUIRED(1, int32, code)
    REQUIRED(2, string, msg)
    REPEATED(3, string, info)
};

// 45
struct SearchOperationReq : ProtoMessage {
    // Has an endtime but no matching start field; endtime itself is optional, unlike in
    // SearchLogReq.
    MESSAGE(SearchOperationReq)
    REQUIRED(1, string, roleId)
    REQUIRED(2, string, zoneId)
    REQUIRED(3, string, serverId)
    REQUIRED(4, string, op_type)
    OPTIONAL(5, string, endtime)
};

// 46
struct SearchOperationRsp : ProtoMessage {
    // Carries only the result code and text, with no field for records.
    MESSAGE(SearchOperationRsp)
    REQUIRED(1, int32, code)
    REQUIRED(2, string, msg)
};

// 30
struct SearchRoleInfoReq : ProtoMessage {
    // missionId may be left out, although the role, zone and server are required.
    MESSAGE(SearchRoleInfoReq)
    REQUIRED(1, string, roleId)
    REQUIRED(2, string, zoneId)
    REQUIRED(3, string, serverId)
    OPTIONAL(4, string, missionId)
};

// missionId and missionName are required here even though the request may omit missionId, so a
// sender must fill both in either case. isMissionPassed is optional: absent is not the same as
// false.
struct SearchRoleInfoData : ProtoMessage {
    MESSAGE(SearchRoleInfoData)
    REQUIRED(1, string, roleId)
    REQUIRED(2, string, roleName)
    REQUIRED(3, string, zoneId)
    REQUIRED(4, string, zoneName)
    REQUIRED(5, string, serverId)
    REQUIRED(6, string, serverName)
    REQUIRED(7, string, missionId)
    REQUIRED(8, string, missionName)
    REQUIRED(9, int32, level)
    OPTIONAL(10, bool, isMissionPassed)
    REQUIRED(11, string, uid)
    OPTIONAL(12, int32, vip_level)
    OPTIONAL(13, int32, vip_exp)
    OPTIONAL(14, string, channelid)
    OPTIONAL(15, int32, power)
    OPTIONAL(16, int32, gold)
};

// 31
struct SearchRoleInfoRsp : ProtoMessage {
    // The record is called item, not data as in the account searches, and is single: test that it
    // is present before use.
    MESSAGE(SearchRoleInfoRsp)
    REQUIRED(1, int32, code)
    REQUIRED(2, string, msg)
    OPTIONAL(3, SearchRoleInfoData, item)
};

// 13
struct VerifySessionReq : ProtoMessage {
    MESSAGE(VerifySessionReq)
    REQUIRED(1, string, authInfo, Secret)
    OPTIONAL(2, string, version)
};

// The user behind a session. Every field is optional text, including level and balance, so test
// for presence and convert before calculating.
struct VerifySessionData : ProtoMessage {
    MESSAGE(VerifySessionData)
    OPTIONAL(1, string, sessionId, Secret)
    OPTIONAL(2, string, uId)
    OPTIONAL(3, string, userName)
    OPTIONAL(4, string, nickName)
    OPTIONAL(5, string, state)
    OPTIONAL(6, string, deviceId, Secret)
    OPTIONAL(7, string, telephone, Secret)
    OPTIONAL(8, string, mail, Secret)
    OPTIONAL(9, string, sex)
    OPTIONAL(10, string, birthday)
    OPTIONAL(11, string, smallHeadIconUrl)
    OPTIONAL(12, string, bigHeadIconUrl)
    OPTIONAL(13, string, constellation)
    OPTIONAL(14, string, balance)
    OPTIONAL(15, string, level)
    OPTIONAL(16, string, channelId)
};

// 14
struct VerifySessionResp : ProtoMessage {
    // Unlike the search answers above, the code is a string; data may be absent and must be tested
    // first.
    MESSAGE(VerifySessionResp)
    REQUIRED(1, string, code)
    REQUIRED(2, string, msg)
    OPTIONAL(3, VerifySessionData, data)
};
} // namespace nrvsdk
