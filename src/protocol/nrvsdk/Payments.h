/*
 * Lays out payment notices, order queries and mails that carry items. Operations.h is included for
 * AddItemData, which SendMailReq nests. An order is queried by its tradeNo, and the answer wraps
 * the full record in an optional nested message. Amounts and quantities of payments are text, so
 * code that calculates with them must convert them first and handle text that is not a number.
 */
#pragma once
#include "protocol/nrvsdk/Operations.h"

// The SDK's server: payments, orders, mail with items. See Operations.h on `sign`.
namespace nrvsdk {
// 17
struct PayNtf : ProtoMessage {
    // All fields are optional, so even tradeNo and payStatus may be absent.
    MESSAGE(PayNtf)
    OPTIONAL(1, string, type)
    OPTIONAL(2, string, nrvAppId)
    OPTIONAL(3, string, channelId)
    OPTIONAL(4, string, uid)
    OPTIONAL(5, string, serverId)
    OPTIONAL(6, string, roleId)
    OPTIONAL(7, string, productId)
    OPTIONAL(8, string, productName)
    OPTIONAL(9, string, productDesc)
    OPTIONAL(10, string, productQuantity)
    OPTIONAL(11, string, totalAmount)
    OPTIONAL(12, string, paidAmount)
    OPTIONAL(13, string, customInfo)
    OPTIONAL(14, string, gameTradeNo)
    OPTIONAL(15, string, tradeNo)
    OPTIONAL(16, string, paidTime)
    OPTIONAL(17, string, payStatus)
};

// 49
struct PayNtfTencent : ProtoMessage {
    // Not interchangeable with PayNtf: roleId and serverId are 5 and 6 here, but 6 and 5 there.
    // Both are strings, so decoding one message as the other would swap them without a type error.
    MESSAGE(PayNtfTencent)
    OPTIONAL(1, string, type)
    OPTIONAL(2, string, nrvAppId)
    OPTIONAL(3, string, channelId)
    OPTIONAL(4, string, uid)
    OPTIONAL(5, string, roleId)
    OPTIONAL(6, string, serverId)
    OPTIONAL(7, string, currencyName)
    OPTIONAL(8, string, paidAmount)
    OPTIONAL(9, string, paidTime)
    OPTIONAL(10, string, payStatus)
    OPTIONAL(11, string, productQuantity)
    OPTIONAL(12, string, productUnitPrice)
    OPTIONAL(13, string, totalAmount)
    OPTIONAL(14, string, tradeNo)
    OPTIONAL(15, string, ts)
    OPTIONAL(16, string, sign, Secret)
};

// 18
struct PayRsp : ProtoMessage {
    // The code is text; compare it as a string, not as a number like the ret of
    // TencentSendItemRsp.
    MESSAGE(PayRsp)
    REQUIRED(1, string, code)
    REQUIRED(2, string, msg)
    OPTIONAL(3, string, orderId)
};

// 47
struct TencentSendItemReq : ProtoMessage {
    // Departs from the other requests here: the time is a uint64 named timestamp instead of a text
    // ts, and the signature field is sig.
    MESSAGE(TencentSendItemReq)
    OPTIONAL(1, string, openid, Secret)
    OPTIONAL(2, int32, taskid)
    OPTIONAL(3, int32, awardid)
    OPTIONAL(4, string, billno)
    OPTIONAL(5, uint64, timestamp)
    OPTIONAL(6, uint32, appid)
    OPTIONAL(7, string, action)
    OPTIONAL(8, string, area)
    OPTIONAL(9, string, pkey, Secret)
    OPTIONAL(10, string, sig, Secret)
};

// 48
struct TencentSendItemRsp : ProtoMessage {
    // Both fields are optional, so an absent ret has to be told apart from a ret of 0.
    MESSAGE(TencentSendItemRsp)
    OPTIONAL(1, int32, ret)
    OPTIONAL(2, string, msg)
};

// 15
struct VerifyOrder : ProtoMessage {
    // Asks about one order, named by tradeNo. All four fields are required, so a sender must fill
    // each of them.
    MESSAGE(VerifyOrder)
    REQUIRED(1, string, tradeNo)
    REQUIRED(2, string, sign, Secret)
    REQUIRED(3, string, ts)
    REQUIRED(4, string, type)
};

// The order as the answer describes it. It shares many names with PayNtf but not their numbers:
// tradeNo is 19 here and 15 there, paidAmount 5 and 12. Copy between the two by name. It also has
// ts, type and sign of its own, inside the nested message.
struct VerifyOrderData : ProtoMessage {
    MESSAGE(VerifyOrderData)
    OPTIONAL(1, string, channelId)
    OPTIONAL(2, string, currencyName)
    OPTIONAL(3, string, customInfo)
    OPTIONAL(4, string, gameTradeNo)
    OPTIONAL(5, string, paidAmount)
    OPTIONAL(6, string, paidTime)
    OPTIONAL(7, string, payStatus)
    OPTIONAL(8, string, productDesc)
    OPTIONAL(9, string, productId)
    OPTIONAL(10, string, productName)
    OPTIONAL(11, string, productQuantity)
    OPTIONAL(12, string, productUnitPrice)
    OPTIONAL(13, string, roleId)
    OPTIONAL(14, string, roleLevel)
    OPTIONAL(15, string, roleName)
    OPTIONAL(16, string, roleVipLevel)
    OPTIONAL(17, string, serverId)
    OPTIONAL(18, string, totalAmount)
    OPTIONAL(19, string, tradeNo)
    OPTIONAL(20, string, ts)
    OPTIONAL(21, string, type)
    OPTIONAL(22, string, uid)
    OPTIONAL(23, string, nrvAppId)
    OPTIONAL(24, string, zoneId)
    OPTIONAL(25, string, sign, Secret)
    OPTIONAL(26, string, payType)
    OPTIONAL(27, string, channelTradeNo)
    OPTIONAL(28, string, ext)
};

// 16
struct VerifyOrderResp : ProtoMessage {
    // data may be missing, so look at code and at the presence of data before reading the order.
    MESSAGE(VerifyOrderResp)
    REQUIRED(1, string, code)
    REQUIRED(2, string, msg)
    OPTIONAL(3, VerifyOrderData, data)
};

// 37
struct SendMailReq : ProtoMessage {
    // The items reuse AddItemData, an id and an amount for each entry. An empty list is valid and
    // means a mail without items, whereas title and content must be present.
    MESSAGE(SendMailReq)
    REQUIRED(1, string, roleId)
    REQUIRED(2, string, zoneId)
    REQUIRED(3, string, serverId)
    REQUIRED(4, string, title)
    REQUIRED(5, string, content)
    REQUIRED(6, string, sign, Secret)
    REPEATED(7, AddItemData, items)
    OPTIONAL(8, string, viplevel)
};

// 38
struct SendMailRsp : ProtoMessage {
    // Reports one result for the whole mail; there is no field for the outcome of a single item.
    MESSAGE(SendMailRsp)
    REQUIRED(1, string, code)
    REQUIRED(2, string, msg)
};
} // namespace nrvsdk
