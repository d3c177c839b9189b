/*
 * Defines the mail, chat, phone and comment messages, and registers the answers and notices
 * together with the messages nested in them.
 */
#include "protocol/gsproto/Social.h"
#include "engine/reflect/Register.h"
#include "protocol/ProtoLayout.h"

// The six messages ending in Req are defined here but not registered. PetInfo and GachaInfo, which
// PhoneMsgNtf nests, belong to Girls.h and are not listed.
DEFINE_MESSAGES(gsproto, GetMailListReq, CMailItem, CMailInfo, CMailList, GetMailListRsp, AddMailNtf, GetMailItemsReq,
                GetMailItemsRsp, SetReadFlagReq, SetReadFlagRsp, DelMailReq, DelMailRsp, ChattingReq, ChattingRsp,
                NoticeChattingMsg, TopicInfo, LetterInfo, BBSInfo, PhoneMsgNtf, CommentReq, CommentItem, CommentList,
                CommentRsp)

// What scripts read or build.
REGISTER(gsproto::CMailItem, gsproto::CMailInfo, gsproto::CommentItem, gsproto::CommentList)

// What the handlers take that scripts can call.
REGISTER(gsproto::CMailList, gsproto::GetMailListRsp, gsproto::AddMailNtf, gsproto::GetMailItemsRsp,
         gsproto::SetReadFlagRsp, gsproto::DelMailRsp, gsproto::ChattingRsp, gsproto::NoticeChattingMsg,
         gsproto::TopicInfo, gsproto::LetterInfo, gsproto::BBSInfo, gsproto::PhoneMsgNtf, gsproto::CommentRsp)
