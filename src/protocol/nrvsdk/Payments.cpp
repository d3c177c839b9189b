/*
 * Defines the payment, order and mail messages; AddItemData is defined in Operations.cpp.
 */
#include "protocol/nrvsdk/Payments.h"
#include "protocol/ProtoLayout.h"

DEFINE_MESSAGES(nrvsdk, PayNtf, PayNtfTencent, PayRsp, TencentSendItemReq, TencentSendItemRsp, VerifyOrder,
                VerifyOrderData, VerifyOrderResp, SendMailReq, SendMailRsp)
