#include "protocol/gsproto/Social.h"
#include "engine/reflect/Register.h"
#include "net/ProtoLayout.h"

DEFINE_MESSAGES(gsproto, GetMailListReq, CMailItem, CMailInfo, CMailList, GetMailListRsp, AddMailNtf, GetMailItemsReq,
                GetMailItemsRsp, SetReadFlagReq, SetReadFlagRsp, DelMailReq, DelMailRsp, ChattingReq, ChattingRsp,
                NoticeChattingMsg, TopicInfo, LetterInfo, BBSInfo, PhoneMsgNtf, CommentReq, CommentItem, CommentList,
                CommentRsp)

// What scripts read or build.
REGISTER(gsproto::CMailItem, gsproto::CMailInfo, gsproto::CommentItem, gsproto::CommentList)
