#pragma once
#include "protocol/ProtoMessage.h"

// Verification, login, keep-alive, server time, renaming.
namespace gsproto {
// 1102: asks to verify the account that the channel's SDK logged in.
struct VerifyReq : ProtoMessage {
    MESSAGE(VerifyReq)
    REQUIRED(1, string, platform)
    OPTIONAL(2, string, account, Secret)
    OPTIONAL(3, string, third_key, Secret) // what the SDK gave as proof
    OPTIONAL(4, sint32, version)
    OPTIONAL(6, int32, vantroplat) // the platform's number
    OPTIONAL(7, string, envir)
};

// 1103: the answer, which finds its way by the request's serial number.
struct VerifyRsp : ProtoMessage {
    MESSAGE(VerifyRsp)
    OPTIONAL(1, uint64, roleid)
    OPTIONAL(2, sint64, gs_id)
    OPTIONAL(3, bytes, key, Secret)
    OPTIONAL(4, string, client_key, Secret) // turns the payload cipher on
    OPTIONAL(5, sint32, aid)
    OPTIONAL(6, sint32, sid)
    OPTIONAL(8, int64, optime) // end of a ban, in seconds since 1970
    OPTIONAL(9, bool, createrole)
    OPTIONAL(10, string, account, Secret)
    OPTIONAL(11, string, ext)
    OPTIONAL(12, uint32, retid)
    OPTIONAL(13, string, strret)
};

// 1001: logs the verified account's role in.
struct LoginReq : ProtoMessage {
    MESSAGE(LoginReq)
    REQUIRED(1, string, account, Secret)
    REQUIRED(2, string, equdid, Secret)
    REQUIRED(3, string, iccid)
    REQUIRED(4, int32, platform) // as in VerifyReq.vantroplat
    OPTIONAL(5, bool, emulator)
    OPTIONAL(6, int32, version)
    OPTIONAL(7, string, devname)
    OPTIONAL(8, uint64, starttime)
    OPTIONAL(9, int32, userstate)
    OPTIONAL(10, string, channel)
    OPTIONAL(11, string, bindplatform)
    OPTIONAL(12, uint32, CRCValue) // over the recorded bundle checksums
    OPTIONAL(13, string, subplatform)
    OPTIONAL(14, string, clientver)
    OPTIONAL(15, string, gstime)
};

// 1002 and 1101: the answer to a login, and the notice that the server logs the player out.
struct LoginRsp : ProtoMessage {
    MESSAGE(LoginRsp)
    OPTIONAL(1, int64, optime)  // end of a ban, in seconds since 1970; below 1: it never ends
    OPTIONAL(2, uint32, retid)  // the reason's number
    OPTIONAL(3, string, strret) // the reason as text, if any
};

// 1008 and 1009: the same both ways.
struct KeepAlive : ProtoMessage {
    MESSAGE(KeepAlive)
    OPTIONAL(1, string, szData)
};

// 1105
struct TimeReq : ProtoMessage {
    MESSAGE(TimeReq)
};

// 1106
struct TimeRsp : ProtoMessage {
    MESSAGE(TimeRsp)
    OPTIONAL(1, uint64, servertime) // seconds since 1970
    OPTIONAL(2, int32, serverzone)  // whole hours
};

// 1006
struct RenameReq : ProtoMessage {
    MESSAGE(RenameReq)
    REQUIRED(3, string, strName)
};

struct RenameRsp : ProtoMessage {
    MESSAGE(RenameRsp)
};
} // namespace gsproto
