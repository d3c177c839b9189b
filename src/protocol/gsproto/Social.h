#pragma once
#include "protocol/gsproto/Girls.h"

// Mail, chat, the letters and boards of the in-game phone, comments.
namespace gsproto {
// 1013
struct GetMailListReq : ProtoMessage {
    MESSAGE(GetMailListReq)
};

// An attachment: an item template and how many.
struct CMailItem : ProtoMessage {
    MESSAGE(CMailItem)
    REQUIRED(1, uint32, g)
    REQUIRED(2, uint32, d)
    REQUIRED(3, uint32, p)
    REQUIRED(4, uint32, l)
    OPTIONAL(5, uint32, count)
};

struct CMailInfo : ProtoMessage {
    MESSAGE(CMailInfo)
    REQUIRED(1, int32, id)
    REQUIRED(2, int32, readflag) // 1: read
    REQUIRED(3, int32, color)
    REQUIRED(4, int64, recvtime)
    REQUIRED(5, string, title)
    REQUIRED(6, string, sender)
    REQUIRED(7, string, content)
    REPEATED(8, CMailItem, itemlist)
    OPTIONAL(9, int64, expirytime) // server time in seconds
};

struct CMailList : ProtoMessage {
    MESSAGE(CMailList)
    REPEATED(1, CMailInfo, maillist)
};

// 1014: a batch of mails.
struct GetMailListRsp : ProtoMessage {
    MESSAGE(GetMailListRsp)
    OPTIONAL(1, CMailList, mail)
    OPTIONAL(2, int32, flag) // bit 0: forget the older mails first; bit 1: tell the screens afterwards
};

// 1015: a new mail.
struct AddMailNtf : ProtoMessage {
    MESSAGE(AddMailNtf)
    OPTIONAL(1, CMailInfo, mail)
};

// 1016: takes what is attached to mails.
struct GetMailItemsReq : ProtoMessage {
    MESSAGE(GetMailItemsReq)
    REPEATED(1, int32, mailidlist)
    REQUIRED(2, int32, autodel) // 1: and deletes them
};

// 1017
struct GetMailItemsRsp : ProtoMessage {
    MESSAGE(GetMailItemsRsp)
    REPEATED(1, int32, mailidlist)
    REQUIRED(2, int32, autodel) // above 0: the mails are deleted
};

// 1018: marks mails as read.
struct SetReadFlagReq : ProtoMessage {
    MESSAGE(SetReadFlagReq)
    REPEATED(1, int32, mailidlist)
    REQUIRED(2, int32, autodel) // 1: and deletes them
};

// 1019
struct SetReadFlagRsp : ProtoMessage {
    MESSAGE(SetReadFlagRsp)
    REPEATED(1, int32, mailidlist)
    REQUIRED(2, int32, autodel) // exactly 1: the mails are deleted
};

// 1020
struct DelMailReq : ProtoMessage {
    MESSAGE(DelMailReq)
    REPEATED(1, int32, mailidlist)
};

// 1021
struct DelMailRsp : ProtoMessage {
    MESSAGE(DelMailRsp)
    REPEATED(1, int32, mailidlist)
};

// 1010: a line of chat.
struct ChattingReq : ProtoMessage {
    MESSAGE(ChattingReq)
    REQUIRED(1, uint32, type) // a ChattingType
    REQUIRED(2, uint64, target_id)
    REQUIRED(3, string, target_name)
    REQUIRED(4, string, message)
    OPTIONAL(5, uint32, channelid)
};

// 1011
struct ChattingRsp : ProtoMessage {
    MESSAGE(ChattingRsp)
};

// 1012: a line of chat for the player.
struct NoticeChattingMsg : ProtoMessage {
    MESSAGE(NoticeChattingMsg)
    REQUIRED(1, uint32, type) // a ChattingType
    REQUIRED(2, uint32, sender_id)
    REQUIRED(3, uint32, receiver_id)
    REQUIRED(4, string, sender_name)
    REQUIRED(5, string, receiver_name)
    REQUIRED(6, string, message)
    REQUIRED(7, uint32, time)
    REQUIRED(8, uint32, sender_level)
    OPTIONAL(9, uint32, girlid)
    OPTIONAL(10, uint32, headframe)
    OPTIONAL(11, uint32, channelid)
};

struct TopicInfo : ProtoMessage {
    MESSAGE(TopicInfo)
    REQUIRED(1, uint32, topicid)
    REPEATED(2, uint32, msgid)     // the replies that the player chose
    REPEATED(3, uint32, npcmsgpos) // the character's replies
    OPTIONAL(4, uint32, awardflag) // the reply that was rewarded, or 0
};

// Letters of one character.
struct LetterInfo : ProtoMessage {
    MESSAGE(LetterInfo)
    REQUIRED(1, uint32, initiator)
    OPTIONAL(2, string, msgtitle)
    OPTIONAL(3, uint64, createtime)
    REPEATED(4, TopicInfo, msginfo)
    OPTIONAL(5, uint32, replypos) // of the character's latest reply
};

// A topic of the board.
struct BBSInfo : ProtoMessage {
    MESSAGE(BBSInfo)
    REQUIRED(1, uint32, topicid)
    REQUIRED(2, uint64, createtime)
    OPTIONAL(3, uint32, replyinfo) // the reply that the player chose
};

// 1035: the whole state of the in-game phone. Each list replaces what was known.
struct PhoneMsgNtf : ProtoMessage {
    MESSAGE(PhoneMsgNtf)
    REPEATED(1, LetterInfo, letterlist)
    REPEATED(2, BBSInfo, bbsinfolist)
    REPEATED(3, PetInfo, petlist)
    REPEATED(4, GachaInfo, cardgacha)
    REPEATED(5, GachaInfo, weapongacha)
};

// 1060: reads or changes the comments on something.
struct CommentReq : ProtoMessage {
    MESSAGE(CommentReq)
    REQUIRED(1, uint64, commentid)
    REQUIRED(2, uint32, optiontype) // 0 to 3
    OPTIONAL(3, string, commentinfo)
    OPTIONAL(4, uint32, commentunique) // which comment
};

struct CommentItem : ProtoMessage {
    MESSAGE(CommentItem)
    REQUIRED(1, uint32, unique) // its number within the list
    OPTIONAL(2, uint64, roleid)
    OPTIONAL(3, string, rolename)
    OPTIONAL(4, int32, liked)
    OPTIONAL(5, int32, time)
    OPTIONAL(6, string, comment)
};

struct CommentList : ProtoMessage {
    MESSAGE(CommentList)
    REPEATED(1, CommentItem, itemlist)
    OPTIONAL(2, int32, commenttype)
    OPTIONAL(3, int32, support)
};

// 1061
struct CommentRsp : ProtoMessage {
    MESSAGE(CommentRsp)
    REQUIRED(1, uint64, commentid)
    REQUIRED(2, uint32, optiontype)
    OPTIONAL(3, string, commentitem)
    OPTIONAL(4, uint32, commentunique)
    OPTIONAL(5, CommentList, commentinfo)
};
} // namespace gsproto
