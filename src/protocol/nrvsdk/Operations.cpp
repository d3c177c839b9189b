/*
 * Defines the messages of Operations.h; unlike the gsproto sources, it registers none of them for
 * scripts.
 */
#include "protocol/nrvsdk/Operations.h"
#include "protocol/ProtoLayout.h"

DEFINE_MESSAGES(nrvsdk, AddItemData, AddItemInfo, AddItemReq, AddItemRsp, BindPhoneData, BindPhoneReq, BindPhoneRsp,
                GMOperateReq, GMOperateRsp, GmKickReq, GmKickRsp, RegisterReq, KeepAlive, QuestionGiftData,
                QuestionGift, RealTImeDataOnline, RealTImeDataLogin, RealTImeDataFill, RealTImeDataCustom)
